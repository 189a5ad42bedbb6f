/*
 * Enters Component into the reflection, with no base and no fields.
 */
#include "engine/component.h"

REFLECTION(Component, void)
