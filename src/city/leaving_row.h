// Removes a row from a list with an animation: it shrinks, and the rows below close up.
#pragma once

#include "engine/task.h"

class Component;

namespace LeavingRow {
void Start(Component& row); // with a LayoutElement beside it
}
