// A copy of the test that is killed at its work, after a number of its own reports rather than after some time.
#pragma once

#include <gtest/gtest.h>

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

// The child does the work for 0, 1, 2 ... and reports each time that it is done; it dies somewhere in the one that follows.
template <class Work> void killAfterReports(int reports, Work work) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const pid_t child = fork();
    if (child == 0)
        for (int report = 0;; ++report) {
            work(report);
            if (write(ends[1], "", 1) != 1) _exit(1);
        }
    ASSERT_GT(child, 0); // -1, where none could begin, means all
    close(ends[1]);      // else a child that fails would be waited for without end
    for (char report; reports > 0; --reports) ASSERT_EQ(read(ends[0], &report, 1), 1);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    close(ends[0]);
}
