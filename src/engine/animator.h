// An animator plays the clips of a controller file on its object and those below it. A controller looks like this:
//     { "parameters": { "Hide": "trigger", "hp": "number", "isOn": "switch" },        // 3 or true: a value to start with
//       "layers": [ { "name": "Base", "start": "show", "states": {
//         "show": { "clip": "show", "then": "rest", "when": { "Hide": "hide", "hp<2, !isOn": "weak" } }, ... } } ],
//       "clips": { "show": { "length": 0.28, "loop": false,
//         "keys": { "Panel:scale": [[0, 0.8], [0.2, 1.04, "OUT_SINE"], [0.28, 1]] },    // the easing towards that key
//         "calls": [[0.28, "BasePopup.appearanceComplete"], [0.1, "Panel.ring", 3]] }, ... } }
// "when" cuts to another state as soon as its condition holds, "then" at the clip's end: to a state, or by conditions like
// "when". A layer may have a "when" of its own, for all its states. "use" takes over another controller, to change parts of it.
// Keys: position x y angle angles scale scaleX scaleY size width height (a Rect's sizeDelta) colour alpha filled sprite active
// touches, or a component's name to switch it.
#pragma once

#include "object.h"

#include <memory>

struct Controller;

class Animator : public Component { // what is set while it doesn't run is dropped
public:
    static void describe(Description<Animator>& d);
    Animator();
    ~Animator() override;
    void setTrigger(std::string_view name); // stays set until a transition uses it
    void resetTrigger(std::string_view name);
    void set(std::string_view name, int value); // whole numbers and switches
    bool setController(std::string_view path);  // another one starts anew; false: there is none, and the old one stays
    std::string_view controller() const;        // its path
    std::string_view state(std::string_view layer) const;
    std::string_view clip(int layer) const; // empty when the state has none
    void bind();                            // finds what its clips move, and tells what isn't there; done at each start
protected:
    void enabled() override;
    void disabled() override;
private:
    friend struct Playback;
    void play(const Controller* controller);
    std::unique_ptr<struct Playback> playback;
};

namespace animators {
void update();                    // moves all clips on, then calls the marked moments that they passed
void pose();                      // before drawing: those that have become active take the first pose of their entry state
bool load(std::string_view path); // its mistakes are told; false: no such file
}
