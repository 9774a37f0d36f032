#pragma once

#include "ui/binding/data_context.h"

// "groupConfirmation": a question with yes and no. Its popup closes with either.
class GroupConfirmationContext : public DataContext {
public:
    static void ask(std::string question, std::function<void()> onYes);
};
