#pragma once

#include <ctime>

inline double threadSeconds() { // of work: the machine may be busy with others, and drivers draw in threads of their own
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
