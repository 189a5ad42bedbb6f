// Sets all tasks aside for as long as it lives. Those that are started meanwhile are by themselves: what takes minutes
// in its own time, a battle without pictures say, passes within one frame of all the others.
#pragma once

#include <vector>

#include "engine/task.h"

class TasksApart {
public:
    TasksApart();
    ~TasksApart();

private:
    std::vector<std::shared_ptr<RunningTask>> others;
};
