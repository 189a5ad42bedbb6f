// TasksApart: while it exists, all running tasks are suspended and only those started since are stepped. So an
// AutomaticBattle can run through minutes of game time within one frame of the rest.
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
