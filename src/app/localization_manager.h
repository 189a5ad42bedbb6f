// The player's language, and the texts of the game's tables by their names in code.
#pragma once

#include "engine/scenes.h"
#include "engine/text/texts.h"

enum class Element;

enum class LocalizationTable {
    Items,
    Enemies,
    Popups,
    Classes,
    Events,
    StatusEffects,
    ItemEffects,
    Quests,
    SkinItems,
    Overworld,
    ChatBubbles,
    Arena,
    Bestiary,
    Pets
};
REFLECT_ENUM(LocalizationTable, Items, Enemies, Popups, Classes, Events, StatusEffects, ItemEffects, Quests, SkinItems,
             Overworld, ChatBubbles, Arena, Bestiary, Pets)

class LocalizationManager : public Component, public Single<LocalizationManager> {
public:
    REFLECTED_TYPE(LocalizationManager)

    // What is written in a table, or the key itself. These work without a scene, too.
    static std::string LocalizeKey(const std::string& key, LocalizationTable table);
    static LocalizedText GetLocalizedString(const std::string& key, LocalizationTable table);
    static std::string GetDamageDescriptionFormat(int damage, Element element);

    static int CurrentLocaleID();     // as the player chose it, an index into Texts::Locales(); -1: not yet
    static void ChangeLocale(int id); // one after the last is the first, one before the first the last

    static inline bool keepsTold = false; // until the player changes it: the language that this start was told

protected:
    void Awake() override;
};
