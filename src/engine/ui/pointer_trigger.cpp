/*
 * Registers PointerTrigger, whose handlers live in its header, with reflection.
 */
#include "engine/ui/pointer_trigger.h"

REFLECTION_TYPE(PointerTrigger, Component)
