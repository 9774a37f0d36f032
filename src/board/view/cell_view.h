// A cell as it is seen: floor, frame, walls and what lies on it, with the effects and sounds that damage sets off.
#pragma once

#include "board/model/cell.h"
#include "engine/drawing.h"
#include "engine/event.h"

#include <array>

template <class T> class Description;

class CellView final : public ICellView {
public:
    static constexpr int LIGHT_BACK_SORTING_ORDER = 1, BORDER_SORTING_ORDER = 9, WALL_SORTING_ORDER = 15;

    static constexpr float TIME_TO_DRAW_TOGETHER = 0.12f; // of the 0.2 s for which a match locks its cells

    void show(Cell& cell); // once the cell has all it begins with
    // One that has grown there in play: it unrolls from that side over the piece, which the board has lost already.
    void showAddedModifier(Modifier& modifier, GridPosition side, const Entity* covered);
    void updateModifierPoolAnimatorStates();
    float size() const override;

    void setSelected(bool isSelected);
    void tintView(bool isTinted); // while a booster sweeps others
    bool isTinted() const { return isTintShown; }
    void showGliderTargetEffect();
    void hideGliderTargetEffect();
    void highlight() override; // only from rest

    void setDestroyEffectGem();     // the piece goes to pieces
    void drawTogether(Vec3 middle); // as part of a match: it glows, leans towards that middle, and only then bursts
    void leaveWhole();              // it flies away: nothing of it bursts here
    void showDamageEntityEffect() override;
    void hearEntityDestroyed() override;
    void changeCellsEntityHP() override;
    void showGemBlasted() override { gemWasBlasted(); }
    void showWallDestroyed(Directions side) override;
    void showObstacleHit(CellModifierTypes type, bool isBroken) override;
    void showCoverHit(EntityModifierTypes type) override;
    void showKeyTurning() override;

    Event<void(Cell&)> entityLostHitPoint; // an effect is played for it
    Event<void()> gemWasBlasted;           // and for this a sound

    static void describe(Description<CellView>& description);

protected:
    void enabled() override;

private:
    void addWalls();
    void addModifierView(Modifier& modifier);
    void showInPlaceOfPiece(Object& remains);
    Sprite& addPicture(std::string name, const Picture* picture, Layer layer, int order);

    Ref<Cell> cell;
    bool isTintShown = false;
    std::array<Ref<Sprite>, 4> walls; // by Directions; none where no wall ever stood
    Ref<Sprite> touchBorder;
    Ref<Object> destroyEffectParent, gliderGoal, inGameBoosterTint;
    Ref<Object> particelEffect;               // the part of that effect that takes the piece's colour
    Ref<Object> lightCrumbs;                  // and the part that takes a lighter tone of it
    Ref<Object> gemDestroySprite, gemOfMatch; // they look like the piece, which is gone already
    double burstBegan = -1;
};

inline CellView* viewOf(const Cell& cell) { return static_cast<CellView*>(cell.view.get()); } // none on a board that isn't seen
