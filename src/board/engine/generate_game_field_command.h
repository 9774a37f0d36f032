// Sets the level's document up as a board, with its moves and goals and with all that is seen of it.
#pragma once

#include "board/engine/command.h"

class GenerateGameFieldCommand : public BaseCommand { // takes std::shared_ptr<const LevelVO>, checked
public:
    void initialize(ILevelController& levelController) override;
    void executeExt(const std::any& data, Success success) override;

private:
    void generateIngredientArrows();
};
