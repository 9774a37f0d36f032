#pragma once

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <functional>
#include <type_traits>

class Routine { // what a function returns that waits
public:
    struct promise_type {
        struct Last {
            bool await_ready() const noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> ended) const noexcept;
            void await_resume() const noexcept {}
        };
        Routine get_return_object();
        std::suspend_always initial_suspend() const noexcept { return {}; }
        Last final_suspend() const noexcept { return {}; }
        void return_void() {}
        void unhandled_exception();
        std::coroutine_handle<promise_type> outer; // the routine that waits for this one
        std::uint32_t started = 0;                 // the Running both belong to
    };
    Routine(Routine&& other) noexcept;
    ~Routine();
    bool await_ready() const noexcept { return false; } // a routine can wait for another
    std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> outer);
    void await_resume() const noexcept {}
private:
    std::coroutine_handle<promise_type> frame;
};
template <class First, class... Rest> struct std::coroutine_traits<Routine, First, Rest...> {
    static_assert((!std::is_reference_v<Rest> && ...), "a routine takes its arguments by value: references die while it waits");
    using promise_type = Routine::promise_type;
};
class Wait {
public:
    enum class For { TIME, CONDITION, END_OF_FRAME };
    Wait(For what, float seconds, std::function<bool()> condition = {});
    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> routine);
    void await_resume() const noexcept {}
private:
    For what;
    float time;
    std::function<bool()> condition;
};
inline Wait seconds(float time) { return {Wait::For::TIME, time}; } // the first frame in which they have passed, at least one
inline Wait nextFrame() { return seconds(0); }
inline Wait endOfFrame() { return {Wait::For::END_OF_FRAME, 0}; } // after this frame's animators
template <std::predicate C> Wait until(C condition) {             // tested once a frame, never inside the starting call
    static_assert(std::is_trivially_destructible_v<C>, "capture by reference: a routine's locals outlive its waits");
    return {Wait::For::CONDITION, 0, condition};
}
class Running { // a started routine; harmless once that has ended
public:
    bool isRunning() const;
    void stop();
private:
    std::uint32_t id = 0;
};
