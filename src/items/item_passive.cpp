/*
 * Lets an item bring an ally into battle and go when that ally is lost. At battle start the shared
 * base checks for room, asks GetAlly for a freshly built fighter, lets BeforeSummon change its
 * stats, spawns it and listens for its death, which leads to RemoveItem. Captured souls and pets
 * differ in where the ally comes from and in when the item goes. Setup has to run before a battle
 * starts, since the holder is reached through Item. Passives are read and written as copies of
 * their own type.
 */
#include "items/item_passive.h"

#include "app/popup_manager.h"
#include "battle/combatants/character.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "core/asset_data_manager.h"
#include "core/player_state.h"
#include "engine/draw/material.h"
#include "engine/json.h"
#include "items/ally_info_popup.h"
#include "items/item.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "zones/zone_manager.h"

REFLECTION(ItemPassive, void, localizedDescription)
REFLECTION(ItemSummonAllyPassive, ItemPassive)
REFLECTION_TYPE(ItemSummonCapturedEnemyPassive, ItemSummonAllyPassive, CaptureSoulPerk, captureSoulMaterial)
REFLECTION_TYPE(ItemSummonPetPassive, ItemSummonAllyPassive)
REFLECTION_TYPE(ItemSummonDoesNothing, ItemPassive)
REFLECTION(PetItemData, void, IsDead)

void ReadCustom(const Json& json, std::shared_ptr<ItemPassive>& passive, JsonForm form) {
    Owned<ItemPassive> read;
    ReadValue(json, read, form);
    // Held by a shared pointer from here on, which RemoveItem needs for shared_from_this.
    passive = read ? read->GetClone() : nullptr;
}
void WriteCustom(const std::shared_ptr<ItemPassive>& passive, std::string& out, JsonForm form) {
    // Owned takes over what it is given, so it gets a copy; the passive itself still belongs to
    // the shared pointer.
    auto* copy = passive ? passive->GetType().copy(passive.get()) : nullptr;
    out += WriteValue(Owned<ItemPassive>(static_cast<ItemPassive*>(copy)), form);
}

std::shared_ptr<ItemPassive> ItemPassive::GetClone() const {
    return std::shared_ptr<ItemPassive>(static_cast<ItemPassive*>(GetType().copy(this)));
}

void ItemPassive::Setup(::Item& item) { Item = &item; }

// ---- Allies

const CharacterStats* ItemSummonAllyPassive::HolderStats() const { return Item ? Item->HostStats.get() : nullptr; }

void ItemSummonAllyPassive::OnBattleStart() {
    auto& holder = *Item->Host;
    // Two allies are the limit even where MaxAlliesCount is higher: with a count of 3, one ally
    // leaves room and two don't.
    if (holder.Allies.size() > 1 || int(holder.Allies.size()) >= holder.currentStats->MaxAlliesCount()) return;
    auto ally = GetAlly();
    if (!ally) return;
    BeforeSummon(*ally->stats);

    auto* battle = BattleManager::Instance();
    if (auto* run = battle ? battle->LiveState() : nullptr) {
        // A holder who fights beside the hero counts as his side, so what that holder summons gets
        // the player's perks as well.
        bool ofHero = holder.IsPlayer || std::any_of(holder.Allies.begin(), holder.Allies.end(),
                                                     [](auto* other) { return other->IsPlayer; });
        ally->stats->AddTemporalPerks(ofHero ? run->GetPlayerPerksModifiers() : run->GetEnemyPerksModifiers());
    }

    auto* summoned = holder.SpawnAlly(ally->id, ally->name, ally->allyClass, ally->stats, ally->inventory, false);
    // Spawning may bring nobody; then nothing is hooked up and the item stays.
    if (summoned) OnSummoned(*summoned);
}

void ItemSummonAllyPassive::OnInfoTapped() {
    // Built anew, so what these stats are given for the popup doesn't reach an ally that is
    // already in battle.
    auto ally = GetAlly();
    if (!ally) return;
    BeforeSummon(*ally->stats); // its cards speak as those of a helper
    PopupManager::Instance()
        ->OpenPopup<AllyInfoPopup>("AllyInfoPopup")
        ->Setup(ally->stats, *ally->inventory, ally->localizedName, ally->name, ally->level);
}

void ItemSummonAllyPassive::OnSummoned(Character& ally) {
    ally.ItemFrom = this;
    ally.OnDie.Add(this, &ItemSummonAllyPassive::OnAllyDied);
}

void ItemSummonAllyPassive::OnAllyDied(Character* ally) {
    // Unhooked first, so a further OnDie of this ally doesn't deplete the item again.
    ally->OnDie.Remove(this, &ItemSummonAllyPassive::OnAllyDied);
    RemoveItem();
}

void ItemSummonAllyPassive::RemoveItem() {
    auto self = shared_from_this(); // it goes with its item
    if (Item) Item->Deplete();
}

// ---- Captured souls

void ItemSummonCapturedEnemyPassive::Setup(::Item& item) {
    ItemPassive::Setup(item);
    // Emptied first, so nothing of an earlier item stays when the text gives no soul.
    CapturedSoulData = {};
    FromSaveText(item.persistanData().metadata, CapturedSoulData);
}

static Shared<EnemyAIBase> EnemyOf(const NecronomiconCapturedSoulData& soul) {
    auto* definitions = AssetDataManager::Instance();
    return definitions ? definitions->GetEnemy(soul.MonsterID) : nullptr;
}

std::string ItemSummonCapturedEnemyPassive::GetLocalizedDescription() const {
    auto enemy = EnemyOf(CapturedSoulData);
    return enemy ? localizedDescription.With({enemy->localizedEnemyName}).Text() : localizedDescription.Text();
}

std::optional<ItemSummonAllyPassive::Ally> ItemSummonCapturedEnemyPassive::GetAlly() const {
    auto enemy = EnemyOf(CapturedSoulData);
    auto* zones = ZoneManager::Instance();
    auto zone = zones ? zones->GetZoneByName(CapturedSoulData.ZoneID) : nullptr;
    // The soul needs its enemy, its zone and at least one step of stats; the loop below starts
    // from the first step.
    if (!enemy || !zone || enemy->baseStatsPerLevel.empty()) return std::nullopt;

    auto* holder = HolderStats();
    // A soul caught at level 4 comes at 6 when its holder's allies have 2 extra levels, and at 4
    // without a holder.
    int level = CapturedSoulData.CapturedLevel + (holder ? holder->AlliesExtraLevel : 0);
    auto* step = &enemy->baseStatsPerLevel[0];
    // Takes the last step whose Level isn't above the ally's, or the first when none fits: with
    // steps at 1, 5 and 10, level 7 gets the one of 5. This counts on steps in rising order.
    for (auto& next : enemy->baseStatsPerLevel)
        if (next.Level <= level) step = &next;

    // The zone works with the ally's full level, 7 in that example, and not with the step's 5.
    // What the item adds is applied to the zone's result.
    auto stats = step->stats.CloneApplyZoneDefinition(*zone, level).CloneAndApplyStatsFromItem(this);
    return Ally{enemy->enemyID,
                enemy->enemyName,
                enemy->localizedEnemyName,
                enemy->enemyClass,
                std::make_shared<CharacterStats>(stats),
                ItemData::CreateInstance({3, 2}, step->currentInventory),
                level};
}

void ItemSummonCapturedEnemyPassive::BeforeSummon(CharacterStats& stats) const {
    if (CaptureSoulPerk) stats.AddPerk(CaptureSoulPerk);
}

void ItemSummonCapturedEnemyPassive::OnSummoned(Character& ally) {
    ItemSummonAllyPassive::OnSummoned(ally);
    Dress(ally);
    // The passive may serve in several battles, so the mark of an earlier one is taken back.
    removed = false;
    if (auto* battle = BattleManager::Instance())
        battle->OnBeforeBattleEnd.Add(this, &ItemSummonCapturedEnemyPassive::OnBeforeBattleEnd);
}

void ItemSummonCapturedEnemyPassive::Dress(Character& ally) const {
    if (ally.View && captureSoulMaterial) ally.View->SetupNewMaterial(captureSoulMaterial);
}

void ItemSummonCapturedEnemyPassive::OnBeforeBattleEnd() {
    auto& battle = *BattleManager::Instance();
    battle.OnBeforeBattleEnd.Remove(this, &ItemSummonCapturedEnemyPassive::OnBeforeBattleEnd);
    // A soul goes with a dead hero even if its ally still stands; removed keeps an item whose ally
    // fell before him from being depleted twice.
    if (!removed && battle.Player && battle.Player->IsDead) RemoveItem();
}

void ItemSummonCapturedEnemyPassive::RemoveItem() {
    // Under rules with fightsFresh the item stays, even when its ally has died.
    if (Item && Item->Host->playerState && Item->Host->playerState->Rules().fightsFresh) return;
    removed = true;
    ItemSummonAllyPassive::RemoveItem();
}

// ---- Pets

void ItemSummonPetPassive::Setup(::Item& item) {
    ItemPassive::Setup(item);
    PetItemData = {};
    FromSaveText(item.persistanData().metadata, PetItemData);
    // Last, so that the card is drawn with the state just read.
    item.UpdateView();
}

void ItemSummonPetPassive::OnBattleStart() {
    // A dead pet's item may still lie in the grid, but it calls nobody.
    if (!PetItemData.IsDead) ItemSummonAllyPassive::OnBattleStart();
}

Shared<PetScriptable> ItemSummonPetPassive::Pet() const {
    auto* definitions = AssetDataManager::Instance();
    // Without Item there is no number to look up. Whoever gets a pet from here can therefore count
    // on Item being set.
    if (!definitions || !Item) return nullptr;
    auto& pets = definitions->AllPetsByItemID();
    auto pet = pets.find(Item->itemInfo->ItemID);
    return pet == pets.end() ? nullptr : pet->second;
}

std::string ItemSummonPetPassive::GetLocalizedDescription() const {
    auto pet = Pet();
    return pet ? localizedDescription.With({pet->localizedName}).Text() : localizedDescription.Text();
}

std::optional<ItemSummonAllyPassive::Ally> ItemSummonPetPassive::GetAlly() const {
    auto pet = Pet();
    if (!pet || pet->allyLevelDefinitions.empty()) return std::nullopt;
    auto* holder = HolderStats();
    // Counts from 0: a holder of level 1 without extra levels gives 0, one of level 3 with 1 extra
    // level gives 3.
    int level = holder ? holder->Level + holder->AlliesExtraLevel - 1 : 0;
    auto& step = pet->LevelDefinition(level);
    // A copy of the step's stats, so the upgrades below don't change the definition that other
    // allies are built from.
    auto stats = std::make_shared<CharacterStats>(step.Stats().CloneAndApplyStatsFromItem(this));
    pet->ApplyUpgrades(*stats);
    return Ally{pet->id, pet->deravName, pet->localizedName, pet->allyClass, stats, step.Inventory(), level};
}

void ItemSummonPetPassive::RemoveItem() {
    // Announced before the item goes, since both the pet and the host are reached through it.
    if (auto pet = Pet(); pet && Item->Host->IsPlayer) // his reflection has one, too
        BattleManager::Instance()->Announce({"Pets", "pet_rests", {pet->localizedName}});
    ItemSummonAllyPassive::RemoveItem();
}
