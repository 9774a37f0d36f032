// Functions that wait:
//     Routine WinFlow::showReceiver() {
//         co_await seconds(1.3f);
//         receiver->show();
//         co_await until([&] { return receiver->isHidden(); });
//     }
// Component::start runs one. A plain object that must live until its last routine has ended hands itself over as a shared pointer.
#pragma once

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <functional>
#include <string_view>
#include <type_traits>
#include <utility>

class Routine { // what a function returns that waits
public:
    struct promise_type {
        struct Last {
            bool await_ready() const noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> ended) const noexcept;
            void await_resume() const noexcept {}
        };
        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() const noexcept { return {}; }
        Last final_suspend() const noexcept { return {}; }
        void return_void() {}
        [[noreturn]] void unhandled_exception() { throw; } // out of the frame, or of the call that started it
        std::coroutine_handle<promise_type> outer;         // the routine that waits for this one
        std::uint32_t started = 0;                         // the Running both belong to
    };
    using Frame = std::coroutine_handle<promise_type>;
    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Routine() {
        if (frame) frame.destroy();
    }
    bool await_ready() const noexcept { return false; } // a routine can wait for another, which begins at once
    std::coroutine_handle<> await_suspend(Frame outer) const {
        frame.promise().outer = outer;
        frame.promise().started = outer.promise().started;
        return frame;
    }
    void await_resume() const noexcept {}
    std::coroutine_handle<> begin(std::uint32_t started) const {
        frame.promise().started = started;
        return frame;
    }
private:
    explicit Routine(Frame frame) : frame(frame) {}
    Frame frame;
};

template <class First, class... Rest> struct std::coroutine_traits<Routine, First, Rest...> { // First: often the object itself
    template <class A> static constexpr bool isView = std::same_as<std::remove_cvref_t<A>, std::string_view>;
    static_assert((!std::is_reference_v<Rest> && ...) && !std::is_rvalue_reference_v<First> &&
                      (!std::is_reference_v<First> || std::is_class_v<std::remove_reference_t<First>>),
                  "a routine takes its arguments by value: references die while it waits");
    static_assert(!isView<First> && (!isView<Rest> && ...),
                  "a routine takes texts as std::string: what a view shows dies while it waits");
    using promise_type = Routine::promise_type;
};

class Wait {
public:
    enum class For { TIME, CONDITION, END_OF_FRAME };
    Wait(For what, float seconds, std::function<bool()> condition = {})
        : what(what), time(seconds), condition(std::move(condition)) {}
    bool await_ready() const noexcept { return false; }
    void await_suspend(Routine::Frame routine);
    void await_resume() const noexcept {}
private:
    friend struct RunningRoutine;
    For what;
    float time;
    std::function<bool()> condition;
};

inline Wait seconds(float time) { return {Wait::For::TIME, time}; } // the first frame in which they have passed, at least one
inline Wait nextFrame() { return seconds(0); }
inline Wait endOfFrame() { return {Wait::For::END_OF_FRAME, 0}; } // after this frame's animators
template <std::predicate C> Wait until(C condition) {             // tested once a frame, never inside the starting call
    return {Wait::For::CONDITION, 0, std::move(condition)};
}
class Running { // a started routine; harmless once that has ended
public:
    bool isRunning() const;
    void stop(); // one that stops itself runs on to its next wait
private:
    friend class Component;
    std::uint32_t id = 0;
};
