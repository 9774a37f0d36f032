#include "board/refill/reshuffle_panel.h"

#include "board/refill/shuffle_entities_command.h"
#include "engine/animator.h"
#include "engine/templates.h"

void ReshufflePanel::describe(Description<ReshufflePanel>& d) {
    d.needs<Animator>();
    d.fields<&ReshufflePanel::noMovesText, &ReshufflePanel::reshuffleText, &ReshufflePanel::noPossibleMovesText>();
    d.operations<&ReshufflePanel::showReshuffleText, &ReshufflePanel::onShowReshuffleText, &ReshufflePanel::hideReshuffleText,
                 &ReshufflePanel::hideReshuffleEnded, &ReshufflePanel::noPossibleMovesEnded>();
}

void ReshufflePanel::created() {
    animator = get<Animator>();
    animator->setEnabled(false);
}

void ReshufflePanel::enabled() {
    ShuffleEntitiesCommand::needToShowNoMovesLabel.add(this, &ReshufflePanel::showNoMovesText);
    ShuffleEntitiesCommand::endReshuffle.add(this, &ReshufflePanel::onEndReshuffle);
    ShuffleEntitiesCommand::reshuffleCancelled.add(this, &ReshufflePanel::reset);
}

void ReshufflePanel::disabled() {
    ShuffleEntitiesCommand::needToShowNoMovesLabel.remove(this, &ReshufflePanel::showNoMovesText);
    ShuffleEntitiesCommand::endReshuffle.remove(this, &ReshufflePanel::onEndReshuffle);
    ShuffleEntitiesCommand::reshuffleCancelled.remove(this, &ReshufflePanel::reset);
}

void ReshufflePanel::showNoMovesText() {
    isSucessReshuffle = false;
    noMovesText->setActive(true);
    animator->setEnabled(true);
}

void ReshufflePanel::showReshuffleText() {
    noMovesText->setActive(false);
    reshuffleText->setActive(true);
    animator->setTrigger("Reshuffle");
}

void ReshufflePanel::hideReshuffleText() { animator->setTrigger("Hide"); }

void ReshufflePanel::hideReshuffleEnded() { isSucessReshuffle ? endAnimationSequence() : showNoPossibleMoves(); }

void ReshufflePanel::showNoPossibleMoves() {
    reshuffleText->setActive(false);
    noPossibleMovesText->setActive(true);
    animator->setTrigger("NoPossibleMoves");
}

void ReshufflePanel::endAnimationSequence() {
    reset();
    reshuffleAnimationEnded();
}

void ReshufflePanel::reset() { // the next reshuffle begins with the first words again
    animator->setEnabled(false);
    for (const Ref<Object>& text : {noMovesText, reshuffleText, noPossibleMovesText}) text->setActive(false);
    object().setActive(false);
    object().setActive(true);
}
