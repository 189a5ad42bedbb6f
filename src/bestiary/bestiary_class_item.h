// The page of a class: its hero, its skill, what it may start with and its stories; or how it is met.
#pragma once

#include "core/serializable_dictionary.h"
#include "engine/definition.h"
#include "engine/object.h"

class Button;
class ClassScriptable;
class EnergyCountView;
class Inventory;
class ItemData;
class Label;
class PlayerViewLoader;

class BestiaryClassItem : public Component {
public:
    REFLECTED_TYPE(BestiaryClassItem)

    void Setup(Shared<::ClassScriptable> heroClass);

protected:
    void Awake() override;

private:
    // Which page of something was looked at last, by class.
    class Pages {
    public:
        explicit Pages(const char* key) : key(key) {}
        size_t Current(const std::string& className, size_t count) const;
        void Turn(const std::string& className, size_t count, int by);

    private:
        using Map = SerializableDictionary<std::string, int>;
        Map Read() const;
        const char* key; // of the preferences
    };

    void UpdateLabels();
    void UpdateInventory();
    void UpdateEnergies();
    void PopulateQuestItems();
    void OpenSkillClassInfo() const;
    std::string ClassName() const;

    Shared<::ClassScriptable> ClassScriptable;
    std::vector<Shared<ItemData>> AllStartingInventoriesForClass;
    Pages inventoryPages{"SavedStartingInventoryIndexMapByClass"};
    Pages energiesPages{"SavedStartingEnergiesIndexMapByClass"};

    Ref<Object> lockedView, unlockedView;
    Ref<PlayerViewLoader> npcRender;
    Ref<Label> classNameLabel, classMaxHPLabel, currentClassSkillNameLabel, skillDescriptionLabel;
    Ref<Label> currentSelectedInventoryLabel, currentSelectedEnergiesLabel;
    Ref<Button> nextInventoryButton, previousInventoryButton, nextEnergiesButton, previousEnergiesButton;
    Ref<Button> skillInfoButton;
    Ref<Inventory> inventory;
    Ref<EnergyCountView> energyCountView;
    Ref<Label> howToUnlockMessageLabel;
    Ref<Object> unlockMessages; // what people say about it, a line each
    Ref<Object> stepsToUnlockItemContainter, questItemsContainer;
};
