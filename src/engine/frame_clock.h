// When the next frame is due, and what the display shows until then.
#pragma once

#include <functional>
#include <utility>

// Frames are whole thirtieths of a second. The display asks for more pictures than that; in each, things are as far on their way
// between two frames as belongs to the moment at which it is seen. So they move evenly, however the two rates go together.
class FrameClock {
public:
    static constexpr int FRAMES = 30; // a second
    struct Time {                     // in seconds
        std::function<double()> now;
        std::function<void(double)> wait;
    };
    explicit FrameClock(Time time) : time(std::move(time)) {}
    // Until the next picture needs another frame; `show` draws those that don't, with the share of the way. Tells how many
    // frames have passed.
    int wait(const std::function<void(float)>& show);
    void restart() { last = seen = time.now(); }
    float nextShare() { return shareAt(afterNow()); }
    void shownNow();         // displays that set the pace take a picture at the very moment at which they show it
    double period = 1 / 60.; // of the display's pictures, in seconds
    bool hasDropped = false; // time that nobody played, in the last wait
private:
    double awaitDisplay(); // until it has shown the last picture; tells when it will show another one
    double afterNow() const;
    float shareAt(double moment);
    Time time;
    double last = time.now(), seen = last; // frame; picture
};
