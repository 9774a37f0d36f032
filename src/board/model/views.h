// What the board tells those who show it. A board that nobody sees has none of them, and no rule waits for one.
#pragma once

#include "board/model/types.h"
#include "engine/object.h"

struct Modifier;

class ICellView : public Component {
public:
    virtual float size() const = 0; // the board's pitch
    virtual void highlight() = 0;   // it was hit
    virtual void showWallDestroyed(Directions side) = 0;
    virtual void showObstacleHit(CellModifierTypes type, bool isBroken) = 0;
    virtual void showCoverHit(EntityModifierTypes type) = 0; // of its piece
    virtual void showKeyTurning() = 0;                       // a chest opens

    virtual void showGemBlasted() = 0;         // by more than a plain match
    virtual void changeCellsEntityHP() = 0;    // the cookie shows what is left of it
    virtual void showDamageEntityEffect() = 0; // the piece goes
    virtual void hearEntityDestroyed() = 0;
};

class IEntityView : public Component {
public:
    // A request waits for the end of the step; one made while the piece is put away, until it is back.
    virtual void changeAnimatorState(EntityAnimationTypes state) = 0;
    virtual void changeAnimatorState(int hp) = 0;
    virtual void resetAllAnimationStates() = 0;
    virtual void entityWillAppear() = 0;
    virtual void resetScale() = 0;
};

class IModifierView : public Component {
public:
    virtual void showHit(const Modifier& modifier) = 0;
    virtual void stayBehind() = 0;         // the freed piece falls away without it
    virtual void leave(bool isAtOnce) = 0; // rather than after a clip of its breaking
};
