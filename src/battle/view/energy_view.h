// What an energy token looks like, as its rules see it.
#pragma once

#include "engine/object.h"

class EnergyScriptable;
enum class StatusType;

class EnergyView : public Component {
public:
    virtual void Setup(const EnergyScriptable& energy, bool interactable, bool sideMovement, float drawDelay) = 0;
    virtual void SetDouble() = 0;
    virtual void AutoplayView(bool on) = 0;
    virtual void TurnOnStatusType(const std::vector<StatusType>& statuses) = 0;
    virtual void PlayExplosion() = 0;
    virtual void Reset() = 0; // back into the pool
};
