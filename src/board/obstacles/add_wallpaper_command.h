// Wallpaper that a whole move left alone grows by a cell, and its goal with it.
#pragma once

#include "board/command.h"

class PAddWallpaperCommand final : public Command<CommandTypes::P_ADD_WALLPAPER> {
public:
    using Command::Command;
    void execute(Done done) override;

private:
    bool addOneMoreWallpaperOnField() const;
    std::vector<Cell*> getSuitableNeigbourCells() const; // one beside two wallpapers stands there twice
    void changeWallPaperAtTargets() const;
};
