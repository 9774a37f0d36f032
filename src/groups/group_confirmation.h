#pragma once

#include "ui/binding/data_context.h"

// "groupConfirmation": a question with yes and no, or words that need none. Its popup closes with each answer.
class GroupConfirmationContext : public DataContext {
public:
    static void ask(std::string title, std::string question, std::function<void()> onYes);
    static void tell(std::string title, std::string words);

private:
    static void show(bool isQuestion, std::string title, std::string text, std::function<void()> onYes);
};
