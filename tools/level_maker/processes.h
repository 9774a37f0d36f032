// A process holds one game, so each level is played in one of its own.
#pragma once

#include <functional>
#include <string>

// As many jobs at once as the computer has cores. What a job returns reaches `ended` in the order in which jobs end; a job
// that throws or dies ends with no text.
void inProcesses(int count, const std::function<std::string(int)>& job, const std::function<void(int, std::string)>& ended);
