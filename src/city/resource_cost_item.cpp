/*
 * Shows one resource as a tinted picture with its number. Setup writes the text anew, so whatever
 * AppendText adds must come after it.
 */
#include "city/resource_cost_item.h"

#include "core/resource_definition.h"
#include "engine/numbers.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ResourceCostItem, Component, icon, description)

void ResourceCostItem::Setup(const ResourceDefinition& resource, float count) {
    icon->sprite = resource.image;
    icon->color = resource.imageTint;
    description->text = NumberText(count);
}

void ResourceCostItem::AppendText(const std::string& text) { description->text += text; }
