/*
 * Checks the records of the game's data for mistakes that loading them wouldn't show, such as
 * names that lead nowhere, missing texts, reversed ranges and shares written in the wrong scale.
 * Inspect walks the fields of a record's type and its base types, and hands each to InspectField,
 * which decides by the field's type and name what to expect. Then an inspector for the whole
 * record runs if there is one for its type. Findings gather in one Mistakes object that is told at
 * the very end, so a single look shows them together.
 */
#include "support/inspector.h"

#include <set>

#include "battle/combatants/enemy_ai_base.h"
#include "city/armory_item_scriptable.h"
#include "core/common_types.h"
#include "cosmetics/portrait.h"
#include "cosmetics/skin_item.h"
#include "engine/json.h"
#include "engine/object.h"
#include "engine/palette.h"
#include "engine/templates.h"
#include "engine/text/letter_case.h"
#include "engine/text/texts.h"
#include "engine/ui/label.h"
#include "events/map_event_asset.h"
#include "gifts/giftable_item_definition.h"
#include "perks/powerups/perk.h"
#include "zones/weighted_tiles.h"

namespace {

Shared<MapEventAsset> FindEvent(const std::string& name) {
    for (auto& event : Definitions::Folder<MapEventAsset>("MapEvents"))
        if (event->name == name) return event;
    return nullptr;
}

bool IsDialog(const std::string& name) { return Templates::Exists("Popups/" + name); }
bool IsEvent(const std::string& name) { return bool(FindEvent(name)); }
bool HoldsEvents(const std::string& folder) { return !Definitions::Folder<MapEventAsset>(folder).empty(); }
bool IsSkin(const std::string& id) {
    auto sets = Definitions::Folder<ClassSkinsVariation>("Skins");
    return std::ranges::any_of(sets, [&](auto& set) {
        return std::ranges::any_of(set->skins, [&](auto& skin) { return skin.itemID == id; });
    });
}

bool IsFoe(const std::string& id) {
    auto foes = Definitions::Folder<EnemyAIBase>("Enemies");
    return std::ranges::any_of(foes, [&](auto& foe) { return foe->enemyID == id; });
}
bool IsClass(const std::string& name) { return FromName<PlayerClass>(name).has_value(); }
bool IsPictured(const std::string& name) { return bool(PortraitOf(name)); }
bool IsColor(const std::string& name) { return Definitions::Find<Palette>("Palette")->colors.contains(name); }
// The lines of a chat are numbered from 1, and the first one stands for the rest: for the key
// "hello" the text "hello1" has to exist.
bool IsSaid(const std::string& key) { return Texts::Has("ChatBubbles", key + "1"); }

// Pairs a check with the words for its message: with "skin" the report reads: there is no skin
// "abc".
struct Kind {
    const char* name;
    bool (*exists)(const std::string& name);
};
constexpr Kind dialog{"dialog", IsDialog}, event{"event", IsEvent}, folder{"folder with events", HoldsEvents},
    skin{"skin", IsSkin}, foe{"foe", IsFoe}, heroClass{"class", IsClass}, figure{"picture of", IsPictured},
    color{"colour", IsColor}, chat{"chat", IsSaid};

// Fields that hold a name as a plain text.
const std::map<std::string_view, Kind> names{
    {"chestPopUp", dialog},     {"restPopup", dialog},       {"cursedRestPopup", dialog},
    {"shopPopup", dialog},      {"customPopup", dialog},     {"EventPopupTemplate", dialog},
    {"dialog", dialog},         {"popupToOpen", dialog},     {"itemPreviewPopup", dialog},
    {"event", event},           {"eventTitle", event},       {"eventFolders", folder},
    {"bodyID", skin},           {"bodyColorID", skin},       {"faceAccessoryID", skin},
    {"headgearID", skin},       {"skinsIdsToUnlock", skin},  {"styleItemID", skin},
    {"deravName", figure},      {"redEnergyColor", color},   {"greenEnergyColor", color},
    {"blueEnergyColor", color}, {"whiteEnergyColor", color}, {"numberColor", color},
    {"placeTextKey", chat},     {"monstersToKill", foe},     {"classesToTrack", heroClass}};

// Wherever else "percent" stands in the name of a field, 0.1 is a tenth.
const std::set<std::string_view> ofHundred{"ItemActionLifeStealEffect.lifeStealDamagePercent",
                                           "ElementsDamageIncreasePowerUp.DamageIncreasePercent",
                                           "PercentDamagePowerUp.percent", "ResistancePowerUp.percent"};

// Answers null unless the field has exactly the type T, so a caller can try one type after
// another. The const_cast is there because the field takes a plain pointer; the value is handed
// out as const.
template <class T> const T* ValueOf(const Field& field, const void* record) {
    return field.type == &typeOfValue<T> ? static_cast<const T*>(field.at(const_cast<void*>(record))) : nullptr;
}

std::string MistakeInShare(float share, bool isOfHundred) {
    // In hundredths, 10 passes and 0.1 is reported, while 0 is fine. As a fraction, 0.1 passes and
    // 10 is reported; up to 2 is allowed, for twice the whole.
    if (isOfHundred ? share == 0 || std::abs(share) >= 1 : std::abs(share) <= 2) return "";
    return NumberText(share) + " is no share; a tenth is written " + (isOfHundred ? "10" : "0.1") + " here";
}

void InspectField(const Field& field, const std::string& place, const void* record, reflection::Mistakes& found) {
    auto expectText = [&](const LocalizedText& text) {
        // A text that isn't set is passed over; only one that is set has to exist in its table.
        if (text && !Texts::Has(text.table, text.key))
            found.Add("there is no text " + text.table + "/" + text.key, place);
    };
    if (auto* text = ValueOf<LocalizedText>(field, record)) expectText(*text);
    if (auto* texts = ValueOf<std::vector<LocalizedText>>(field, record)) std::ranges::for_each(*texts, expectText);

    // Found by the field's name alone, whatever record it belongs to. A new field that reuses one
    // of these names is checked in the same way.
    if (auto kind = names.find(field.name); kind != names.end()) {
        auto expectName = [&, &kind = kind->second](const std::string& name) {
            // An empty name means that none was chosen, and is no mistake.
            if (!name.empty() && !kind.exists(name))
                found.Add("there is no " + std::string(kind.name) + " \"" + name + "\"", place);
        };
        if (auto* name = ValueOf<std::string>(field, record)) expectName(*name);
        if (auto* all = ValueOf<std::vector<std::string>>(field, record)) std::ranges::for_each(*all, expectName);
    }

    auto* range = ValueOf<RangeValue>(field, record);
    auto* gold = field.name == "goldReward" ? ValueOf<ivec2>(field, record) : nullptr;
    // Equal ends are allowed: a gold reward of (5, 5) passes, (8, 3) is reported.
    if ((range && range->min > range->max) || (gold && gold->x > gold->y)) found.Add("ends before it starts", place);

    auto* share = ValueOf<float>(field, record);
    // Without its first letter the word matches "Percent" and "percent" alike.
    if (!share || field.name.find("ercent") == field.name.npos) return;
    // The place starts with "Type.field:", and what stands before the colon is looked up in
    // ofHundred. The type is that of the inspected record, not of the base that declares the
    // field, so a derived type needs an entry of its own there.
    auto mistake = MistakeInShare(*share, ofHundred.contains(place.substr(0, place.find(':'))));
    if (!mistake.empty()) found.Add(mistake, place);
}

// ---- What a record says as a whole

void InspectEvent(const MapEventAsset& asset, reflection::Mistakes& found) {
    auto decisions = asset.DesicionID.size();
    // Actions and labels belong to decisions, so there may be fewer of them but not more. Two
    // decisions with three labels are reported as 2 that have 3.
    if (asset.ActionList.size() > decisions || asset.ButtonsLabels.size() > decisions)
        found.Add("DesicionID: " + std::to_string(decisions) + " decisions have " +
                  std::to_string(std::max(asset.ActionList.size(), asset.ButtonsLabels.size())) + " actions or labels");
    if (!decisions) found.Add("DesicionID: without a decision nobody gets out of it");
    for (auto& [name, decision] : asset.eventData.eventsRequirements) {
        // The event is looked up first; its decisions can be searched only if it exists.
        auto earlier = FindEvent(name);
        if (!earlier) found.Add("eventsRequirements: there is no event \"" + name + "\"");
        else if (std::ranges::find(earlier->DesicionID, decision) == earlier->DesicionID.end())
            found.Add("eventsRequirements: " + name + " has no decision \"" + decision + "\"");
    }
}

void InspectPerk(const Perk& perk, reflection::Mistakes& found) {
    bool isNamed = !perk.path.empty(); // a curse has its own where it stands
    // Reported only when nothing explains the lack of classes: a hidden perk, or one for every
    // class, may have an empty list.
    if (isNamed && !perk.Hidden && !perk.forEveryClass && perk.classes.empty())
        found.Add("no class may get it: it has neither classes nor forEveryClass, and isn't Hidden");
}

void InspectArmoryItem(const ArmoryItemScriptable& item, reflection::Mistakes& found) {
    if (item.armoryUpgradeType == ArmoryUpgradeType::PET && !item.Pet()) found.Add("pet: it is for none");
}

void InspectGift(const GiftableItemDefinition& gift, reflection::Mistakes& found) {
    auto &kind = gift.rewardType, &id = gift.itemId;
    // Each kind has its own place to look up the id; coins need none. An unknown kind fits no
    // branch and is reported as well. The id of a character is put in upper case first, so
    // "warrior" finds WARRIOR.
    bool exists = kind == "coin" || (kind == "stylist" && IsSkin(id)) ||
                  (kind == "resource" && Definitions::FindAny("ResourcesTypes/" + id)) ||
                  (kind == "character" && FromName<PlayerClass>(UpperCase(id))) ||
                  (kind == "pets" && Definitions::FindAny("Pets/" + id));
    if (!exists) found.Add("rewardType, itemId: there is no " + kind + " \"" + id + "\" to give");
}

// The words of a dialog, by the objects that show them.
void InspectTexts(const Component& texts, const Field& field, reflection::Mistakes& found) {
    // The field is read as a map without a check, so the caller has to pass the one that holds the
    // texts.
    for (auto& [name, text] : *ValueOf<std::map<std::string, LocalizedText>>(field, &texts)) {
        // The name is sought below the object that carries the texts, and a Label has to be on
        // what is found or beneath it.
        auto* shown = texts.GetObject().FindBelow(name);
        if (!shown || !shown->GetInChildren<Label>(true))
            found.Add("LocalizedTexts.texts: nothing here shows a text for \"" + name + "\"");
    }
}

} // namespace

void Inspect(const TypeInfo& type, const void* record) {
    reflection::Mistakes found(JsonForm::Data);
    // Fields are listed with the type that declares them, so the bases are walked too. The place
    // still names the record's own type.
    for (auto* part = &type; part; part = part->Base())
        for (auto& field : part->fields)
            InspectField(field, std::string(type.name) + "." + std::string(field.name) + ": ", record, found);
    // T is taken from the parameter of the inspector that is passed in. A new one therefore needs
    // just another line below, provided that its type has Type().
    auto as = [&]<class T>(void (*inspect)(const T&, reflection::Mistakes&)) {
        if (type.Is(T::Type())) inspect(*static_cast<const T*>(record), found);
    };
    as(InspectEvent);
    as(InspectPerk);
    as(InspectArmoryItem);
    as(InspectGift);
    // Known by its name instead of its type, and the map has to stay the first field of
    // LocalizedTexts, since it is fetched by position.
    if (type.name == "LocalizedTexts") InspectTexts(*static_cast<const Component*>(record), type.fields[0], found);
    found.Tell();
}
