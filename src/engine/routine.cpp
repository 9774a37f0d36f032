#include "routine.h"

#include "frame.h"
#include "services.h"

#include <algorithm>
#include <vector>

struct RunningRoutine {
    std::uint32_t id;
    const Component* owner;
    Routine routine;
    std::coroutine_handle<> waiting = {}; // where it goes on
    Wait* wait = nullptr;                 // lives in the routine while that waits
    double due = 0;
    std::uint64_t begun = 0; // the frame, or the end of frame, in which it began to wait
    bool isOver = false, isMarked = false;

    void await(Wait& next, std::coroutine_handle<> from);
    bool isDue() const;
    bool isDueAtEnd() const { return wait && wait->what == Wait::For::END_OF_FRAME && begun < frameEnds; }
    static inline std::uint64_t frames = 0, frameEnds = 0;
};

namespace {
std::vector<RunningRoutine> all; // in the order in which they were started
std::uint32_t lastId = 0;

RunningRoutine* find(std::uint32_t id) {
    const auto found = std::ranges::lower_bound(all, id, {}, &RunningRoutine::id);
    return found == all.end() || found->id != id ? nullptr : &*found;
}

void goOn(std::uint32_t id, std::coroutine_handle<> from) {
    try {
        from.resume();
    } catch (...) {
        find(id)->isOver = true;
        throw;
    }
}

template <class Due> void resumeAll(Due isDue) {
    for (std::size_t i = 0; i < all.size(); ++i) {                 // it grows while they run
        if (all[i].isOver || !isDue(i) || all[i].isOver) continue; // its own condition may have ended it
        all[i].wait = nullptr;
        goOn(all[i].id, std::exchange(all[i].waiting, {}));
    }
}
}

void RunningRoutine::await(Wait& next, std::coroutine_handle<> from) {
    waiting = from;
    wait = &next;
    due = engine().clock.time + double{next.time} - TIME_TOLERANCE;
    begun = next.what == Wait::For::END_OF_FRAME ? frameEnds : frames;
}

bool RunningRoutine::isDue() const {
    if (!wait || wait->what == Wait::For::END_OF_FRAME) return false;
    if (wait->what == Wait::For::CONDITION) return wait->condition();
    return begun < frames && engine().clock.time >= due;
}

std::coroutine_handle<> Routine::promise_type::Last::await_suspend(Frame ended) const noexcept {
    if (const Frame outer = ended.promise().outer) return outer;
    find(ended.promise().started)->isOver = true;
    return std::noop_coroutine();
}
void Wait::await_suspend(Routine::Frame routine) { find(routine.promise().started)->await(*this, routine); }

bool Running::isRunning() const {
    const RunningRoutine* routine = find(id);
    return routine && !routine->isOver;
}
void Running::stop() {
    if (RunningRoutine* routine = find(id)) routine->isOver = true;
}

std::uint32_t routines::start(Component& owner, Routine routine) {
    const std::uint32_t id = ++lastId;
    const std::coroutine_handle<> beginning = routine.begin(id);
    all.push_back({id, &owner, std::move(routine)});
    goOn(id, beginning);
    return id;
}

void routines::beginFrame() { ++RunningRoutine::frames; }
void routines::resume() {
    resumeAll([](std::size_t i) { return all[i].isDue(); });
}
void routines::endFrame() {
    ++RunningRoutine::frameEnds;
    resumeAll([](std::size_t i) { return all[i].isDueAtEnd(); });
}

void routines::free() {
    while (std::ranges::any_of(all, &RunningRoutine::isOver)) { // what they held may stop others while it goes
        std::vector<RunningRoutine> ended;
        for (RunningRoutine& routine : all)
            if (routine.isOver) ended.push_back(std::move(routine));
        std::erase_if(all, [](const RunningRoutine& routine) { return routine.isOver; });
    }
}

void routines::markInactive() {
    for (RunningRoutine& routine : all) routine.isMarked |= !routine.isOver && !routine.owner->object().isActive();
}
void routines::stopMarked() {
    for (RunningRoutine& routine : all) routine.isOver |= routine.isMarked;
}
void routines::stop(const Component& owner) {
    for (RunningRoutine& routine : all) routine.isOver |= routine.owner == &owner;
}
