// The goals of a level as its popups list them.
#pragma once

#include "engine/widgets.h"

#include <memory>

class Target;
struct LevelVO;
struct Picture;

class StartLevelTarget : public Component { // one row
public:
    static void describe(Description<StartLevelTarget>& d);
    Ref<Sprite> targetImage, checkMark;
    Ref<Text> targetName, targetCount; // a small row has no name
    void initialize(std::string name, std::string count, const Picture* view, bool isCompleted);
};

std::string_view verbFor(const Target& target);               // "Collect" or "Remove"
void showTargetRows(Object& container, const LevelVO& level); // in place of those that it holds
void removeRows(Object& container);
void addTargetRow(Object& container, std::string_view rowTemplate, const Target& target, int count, bool isCompleted);
