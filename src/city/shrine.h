// The Basin, where the hero of the next run is chosen. Between runs it keeps one hero of every unlocked class;
// during a run only that run's hero stands there.
#pragma once

#include "core/game_events.h"
#include "core/item_records.h"
#include "engine/definition.h"
#include "engine/object.h"

class ClassScriptable;
class ShrineUI;
struct PlayerDeravSkinSelection;

class Shrine : public Component {
public:
    REFLECTED_TYPE(Shrine)

    using Hero = std::shared_ptr<PlayerStateData>;
    using Class = Shared<ClassScriptable>;

    Event<> OnSummonUpdated; // another hero on show, or a new one of that class

    static std::vector<Class> UnlockedClassesData(); // in the order of their classes
    const Hero& CurrentHero() const { return summons.at(current).hero; }

    void Setup();
    void ReRollDerav(PlayerClass playerClass = PlayerClass::NONE); // none: the one on show
    void ChangeClass(PlayerClass playerClass);                     // turns the carousel
    void UpdateCurrentHeroSkins(const PlayerDeravSkinSelection& look);

    // ---- New heroes

    // oldInventory: not to be drawn again, as far as there is another one.
    static Hero CreateNewDeravData(const ClassScriptable& playerClass,
                                   const std::vector<ItemSerializableData>* oldInventory = nullptr);
    static void CheckArmoryUpgrades(PlayerStateData& hero, const ClassScriptable& playerClass);      // that were bought
    static void FullArmoryUpgradedPlayer(PlayerStateData& hero, const ClassScriptable& playerClass); // bought or not
    static void GiveStartingPerk(PlayerStateData& hero, const ClassScriptable& playerClass); // once the Basin is deeper

protected:
    void Awake() override;

private:
    struct Summon {
        PlayerClass playerClass;
        Hero hero;
        Ref<Object> view;
    };

    void OnShrineFeatureInitialized(const OnShrineFeatureInitializedEvent& event);
    void OnArmoryUpgradePurchase(const OnArmoryUpgradePurchaseEvent& event);
    void OnTownHallUpgraded(const OnTownHallUpgradedFeature& event);
    void OnClassUnlocked();

    void SummonHero(const Hero& hero);
    Object* CreateView(const Hero& hero);
    void UpdateView(float time); // everybody goes to their place
    void ShowClass();
    static void AcknowledgeItems(const std::vector<ItemSerializableData>& items);
    void SaveHeroes();
    size_t IndexOf(PlayerClass playerClass) const; // the number of heroes when there is none

    Ref<Transform> centerSummonContainer, leftSummonContainer, rightSummonContainer;
    Ref<ShrineUI> ui;

    std::vector<Summon> summons; // in the order of their classes
    size_t current = 0;
};
