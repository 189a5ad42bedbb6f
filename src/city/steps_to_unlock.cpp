#include "city/steps_to_unlock.h"

REFLECTION_TYPE(StepsToUnlock, Definition, description)
