// An amount of one resource, as a picture with its number.
#pragma once

#include "engine/object.h"

class Image;
class Label;
class ResourceDefinition;

class ResourceCostItem : public Component {
public:
    REFLECTED_TYPE(ResourceCostItem)

    void Setup(const ResourceDefinition& resource, float count);
    void AppendText(const std::string& text);

private:
    Ref<Image> icon;
    Ref<Label> description;
};
