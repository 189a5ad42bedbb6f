// The end of a row in a list: it shrinks away, the rows below close up, and it is gone.
#pragma once

#include "engine/task.h"

class Component;

namespace LeavingRow {
void Start(Component& row); // with a LayoutElement beside it
}
