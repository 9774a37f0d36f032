/*
 * Forwards a named trigger to the Animator of the same object, which describe declares as needed,
 * and logs the name first; setActive switches the whole object rather than the animator.
 */
#include "board/view/animation_trigger_sender.h"

#include "engine/animator.h"
#include "engine/services.h"
#include "engine/templates.h"

void AnimationTriggerSender::describe(Description<AnimationTriggerSender>& description) {
    description.needs<Animator>().operations<&AnimationTriggerSender::sendTrigger, &AnimationTriggerSender::setActive>();
}

void AnimationTriggerSender::sendTrigger(const std::string& name) {
    engine().log.info("Send trigger :" + name);
    get<Animator>()->setTrigger(name);
}

void AnimationTriggerSender::setActive(bool isActive) { object().setActive(isActive); }
