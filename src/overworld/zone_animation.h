// The colours of a land: they spread from its middle when it is opened.
#pragma once

#include "engine/draw/material.h"
#include "engine/object.h"

class ZoneAnimation : public Component {
public:
    REFLECTED_TYPE(ZoneAnimation)

    float progress = 0; // from grey to full colour

    void SetCenter(vec3 point);
    void SetProgression(float distance); // how far from the middle there is colour
    void SetUnlockedState();
    void SetLockedState();
    void Unlock(std::function<void()> callback = nullptr);

protected:
    void Awake() override;

private:
    Ref<Object> center;
    float maxDistance = 100;
    std::vector<Shared<Material>> desaturateMaterials; // that the things of the land wear
};
