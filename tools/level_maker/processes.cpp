#include "level_maker/processes.h"

#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <map>
#include <optional>

#include <poll.h>
#include <sched.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

struct Running {
    int job = 0;
    pid_t process = 0;
    std::string text;
};

bool write(int to, std::string_view text) {
    while (!text.empty()) {
        const ssize_t written = ::write(to, text.data(), text.size());
        if (written <= 0) return false;
        text.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
}

[[noreturn]] void work(int to, const std::function<std::string(int)>& job, int number) {
    bool isDone = false;
    try {
        isDone = write(to, job(number));
    } catch (const std::exception& fault) { std::cerr << fault.what() << '\n'; }
    std::cerr.flush();
    _exit(isDone ? EXIT_SUCCESS : EXIT_FAILURE); // what the parent has opened is not this process's to close
}

// With the end of the pipe that is read here; none: the system has no process left.
std::optional<std::pair<int, Running>> begin(const std::function<std::string(int)>& job, int number) {
    int ends[2];
    if (pipe(ends) != 0) return {};
    std::cout.flush();
    const pid_t process = fork();
    if (process == 0) {
        close(ends[0]);
        work(ends[1], job, number);
    }
    close(ends[1]);
    if (process > 0) return {{ends[0], {number, process, {}}}};
    close(ends[0]);
    return {};
}

bool takeText(int from, Running& job) { // false: it has ended
    char buffer[65536];
    const ssize_t size = read(from, buffer, sizeof buffer);
    if (size > 0) job.text.append(buffer, static_cast<std::size_t>(size));
    return size > 0;
}

}

void inProcesses(int count, const std::function<std::string(int)>& job, const std::function<void(int, std::string)>& ended) {
    cpu_set_t ours; // fewer than the machine has, when it was started with taskset
    const auto most = static_cast<std::size_t>(sched_getaffinity(0, sizeof ours, &ours) == 0 ? CPU_COUNT(&ours) : 1);
    std::map<int, Running> running; // by the end of the pipe that is read here
    int next = 0;
    while (next < count || !running.empty()) {
        while (next < count && running.size() < most) {
            if (const auto begun = begin(job, next))
                running.insert(*begun), ++next;
            else if (running.empty())
                ended(next++, {});
            else
                break; // until one of them has ended
        }
        if (running.empty()) return; // the last ones couldn't begin

        std::vector<pollfd> waiting;
        for (const auto& [end, one] : running) waiting.push_back({end, POLLIN, 0});
        poll(waiting.data(), waiting.size(), -1);
        for (const pollfd& pipe : waiting) {
            if (!pipe.revents || takeText(pipe.fd, running[pipe.fd])) continue;
            const Running done = std::move(running.extract(pipe.fd).mapped());
            close(pipe.fd);
            int status = 0;
            waitpid(done.process, &status, 0);
            ended(done.job, status == 0 ? done.text : std::string());
        }
    }
}
