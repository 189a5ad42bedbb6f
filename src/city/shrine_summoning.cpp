// How the Basin makes new heroes.
#include "city/armory_item_scriptable.h"
#include "city/shrine.h"
#include "classes/class_scriptable.h"
#include "classes/class_upgrades.h"
#include "classes/skill_definition.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/quest_events.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/random.h"
#include "items/item_data.h"
#include "perks/powerups/perk.h"
#include "services/crash_report_context.h"

namespace {

// Looks up the inventories for the class at its weapon tier under a key such as "X_2" and draws
// one of them. The list is a local copy, so erasing from it leaves the game's own lists alone.
Shared<ItemData> DrawInventory(const ClassScriptable& playerClass, const std::vector<ItemSerializableData>* old) {
    auto key = std::string(NameOf(playerClass.Class)) + "_" + std::to_string(playerClass.WeaponTierLevel());
    auto candidates = Game().GetInventories(key);
    // A lone candidate is kept even if it equals the old one, so that something is left to draw.
    // With two candidates a match leaves exactly one, and the draw is no longer random.
    if (old && candidates.size() > 1) {
        auto& pets = AssetDataManager::Instance()->AllPetsByItemID(); // who came along was no part of it
        std::vector<int> ids;
        for (auto& item : *old)
            if (!pets.contains(item.id)) ids.push_back(item.id);
        auto same = std::find_if(candidates.begin(), candidates.end(), [&](auto& each) { return each->Equals(ids); });
        if (same != candidates.end()) candidates.erase(same);
    }
    return Chance::Of(candidates);
}

} // namespace

Shrine::Hero Shrine::CreateNewDeravData(const ClassScriptable& playerClass,
                                        const std::vector<ItemSerializableData>* oldInventory) {
    // The drawn deck and inventory go into a copy, because the class definition is shared and
    // later draws start from it. Without starting decks, the energy deck of the class itself
    // stays.
    auto drawn = Copy(playerClass);
    if (!playerClass.allPosibleStartingDecks.empty())
        drawn->baseStats.EnergyDeckStored = Chance::Of(playerClass.allPosibleStartingDecks).startingEnergies;
    drawn->startingInventory = DrawInventory(playerClass, oldInventory);
    AcknowledgeItems(drawn->startingInventory->itemData);

    // The order matters. The armory step overwrites maximum health, energy draw and the ally
    // bonuses with values worked out from the class, so a perk added before it could lose its
    // effect.
    auto hero = SaveManager::CreateStateData(*drawn);
    CheckArmoryUpgrades(*hero, playerClass);
    GiveStartingPerk(*hero, playerClass);
    auto& looks = Account().CosmeticsState.ShrineCosmeticsByClassTypeMap;
    if (auto* look = looks.Find(hero->Class)) hero->playerDeravSkinSelection = *look;
    // The seed is drawn together with the hero; ShrineUI::GoToZoneSelection later starts the run
    // from it.
    hero->GameSeed = SeedManager::GenerateRandomRunKey();
    return hero;
}

// A skill's own bonuses are those of its level, never added to the last one's.
static void ApplySkill(PlayerStateData& hero, const ClassScriptable& playerClass) {
    auto& stats = hero.currentStats;
    auto& base = playerClass.baseStats;
    // Set back to the values of the class first, so that a second call, perhaps at another skill
    // level, does not build on the bonuses of the first.
    stats.AlliesExtraHealthPercentage = base.AlliesExtraHealthPercentage;
    stats.AlliesExtraEnergiesDrawCount = base.AlliesExtraEnergiesDrawCount;
    stats.AlliesExtraLevel = base.AlliesExtraLevel;
    auto skill = playerClass.GetCurrentSkill(stats.SkillLevel);
    skill->ApplySkillBonuses(stats);
    // Comes after the bonuses and after the callers have written BaseMaxHp, since it fills health
    // up to the resulting maximum.
    stats.CurrentHP = stats.MaxHP();
    hero.skillActivationProgress = {0, float(skill->targetDamageToActivate)};
}

void Shrine::CheckArmoryUpgrades(PlayerStateData& hero, const ClassScriptable& playerClass) {
    auto& stats = hero.currentStats;
    auto& base = playerClass.baseStats;
    if (auto* upgrades = ClassUpgrades::Of(playerClass.Class)) {
        auto& bought = Account().ArmoryUpgrades;
        // Assigned from the class's values, not added to the hero's: a base of 50 with 10 bought
        // gives 60 however often this runs. The upgrades entry holds member pointers, which pick
        // the class's own fields out of the account.
        stats.BaseMaxHp = base.MaxHP() + float(bought.*upgrades->extraHP);
        stats.BaseEnergyDraw = base.EnergyDraw() + bought.*upgrades->extraEnergies;
        stats.SkillLevel = bought.*upgrades->skillLevel;
    }
    ApplySkill(hero, playerClass);
}

// For runs that are the same for everybody.
void Shrine::FullArmoryUpgradedPlayer(PlayerStateData& hero, const ClassScriptable& playerClass) {
    auto& stats = hero.currentStats;
    // Takes every upgrade defined for the class, whatever the account has bought. These are added
    // to the hero's present stats: upgrades of 5, 5 and 10 health raise BaseMaxHp by 20, and a
    // second call would raise it again, so call it once on a fresh hero.
    for (auto& upgrade : Definitions::Folder<ArmoryClassUpgrade>("ArmoryUpgrades")) {
        if (upgrade->Class() != playerClass.Class) continue;
        stats.BaseEnergyDraw += upgrade->extraEnergy;
        stats.BaseMaxHp += float(upgrade->extraHP);
        stats.SkillLevel += upgrade->extraSkillLevel;
    }
    ApplySkill(hero, playerClass);
}

void Shrine::GiveStartingPerk(PlayerStateData& hero, const ClassScriptable& playerClass) {
    auto& perks = playerClass.allPosibleStartingPerks;
    if (!Account().TownHallUpgrades.isShrineUpgraded() || perks.empty()) return;
    auto& perk = Chance::Of(perks);
    hero.currentStats.AddPerk(perk);
    hero.currentStats.CurrentHP = hero.currentStats.MaxHP(); // nobody sets out wounded
    // AddPerk changes the stats, while this list is what the shrine panel searches for a perk to
    // show.
    hero.CurrentPerks.push_back(perk->ID);
    CrashReportContext::TrackActionPerkAdded(perk.get(), "Run Starting Perk");
    QuestEvents::Instance()->OnPerkAcknowledged.Raise(perk->ID, Calendar::Now());
}
