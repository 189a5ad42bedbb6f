/*
 * Writes the version into the label once: 1.2 shows as v1.2.
 */
#include "services/version_label.h"

#include "engine/device.h"
#include "engine/object.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(VersionLabel, Component)

void VersionLabel::Start() { Need<Label>().text = "v" + Device::Version(); }
