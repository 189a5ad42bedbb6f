// Knows which pets the player may take along.
#pragma once

#include "engine/scenes.h"
#include "engine/text/texts.h"

class PetScriptable;

class PetsManager : public Component, public Single<PetsManager> {
public:
    REFLECTED_TYPE(PetsManager)

    bool IsPetUnlocked(const PetScriptable& petScriptable) const; // never without the pet house
    LocalizedText WhyLocked(const PetScriptable& pet) const;      // the next step to it; none once it is there
    bool IsNew(const std::string& petID) const;                   // tamed, and never taken along yet
    bool HasNew() const;
    bool IsPetInvalid(const std::string& selectedPetID) const;
    static void ShowFreed(const std::vector<std::string>& ids); // by a run that was won
    void SanitizePetsState();                                   // forgets pets that the game doesn't know any more

protected:
    void Awake() override;
};
