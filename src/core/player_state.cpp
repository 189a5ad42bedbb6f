/*
 * Keeps a hero in play in two forms: a record of ids and plain values, and live objects such as
 * perks, modifiers, item grids and the energy deck. MakeObjects builds the objects from the record
 * and WriteObjects puts them back, so a change to a grid or a perk list reaches the record only
 * when that runs. Loading and copying both end in Init, which needs the perks and modifiers in
 * place. Changes to perks and modifiers save at once through WriteBack, while most other changes
 * leave saving to the caller.
 */
#include "core/player_state.h"

#include "app/popup_manager.h"
#include "battle/energy/energy_manager.h"
#include "classes/class_scriptable.h"
#include "classes/skill_activation_progress.h"
#include "classes/skill_definition.h"
#include "core/arena_records.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/purse.h"
#include "core/reward_dialogs.h"
#include "core/save_manager.h"
#include "engine/log.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up.h"

namespace {

// Battles are also fought where nothing can be shown.
template <class Dialog> Dialog* OpenDialog(std::string_view name) {
    auto* popups = PopupManager::Instance();
    return popups ? popups->OpenPopup<Dialog>(name) : nullptr;
}

// An id that the game doesn't know any more is forgotten.
template <class T> std::vector<Shared<T>> Resolve(const std::vector<int>& ids, const std::map<int, Shared<T>>& all) {
    std::vector<Shared<T>> found;
    for (int id : ids)
        if (auto definition = all.find(id); definition != all.end()) found.push_back(definition->second);
    return found;
}

template <class T> std::vector<int> Ids(const std::vector<Shared<T>>& definitions, const char* complaint) {
    std::vector<int> ids;
    for (auto& definition : definitions)
        if (definition) ids.push_back(definition->ID);
    // Fewer ids than definitions means that nulls were left out.
    if (ids.size() < definitions.size()) Log::Error(complaint);
    return ids;
}

template <class T> std::vector<Shared<T>> ModifiersOfKind(const std::vector<Shared<Modifier>>& modifiers) {
    std::vector<Shared<T>> found;
    for (auto& modifier : modifiers)
        if (auto fitting = std::dynamic_pointer_cast<const T>(modifier)) found.push_back(fitting);
    return found;
}

} // namespace

// An empty hero with a record of his own and grids of full size, ready to be loaded or overridden.
PlayerState::PlayerState()
    : record(std::make_shared<PlayerStateData>()), currentInventory(ItemData::CreateInstance(inventorySize, {})),
      currentBackpack(ItemData::CreateInstance(backpackSize, {})),
      skillProgress(std::make_shared<SkillActivationProgress>()) {}
// Plays on the given record itself, not on a copy, so its owner sees what changes. The grids get
// their sizes in MakeObjects, through Init.
PlayerState::PlayerState(HeroRecord played)
    : record(std::move(played)), currentInventory(std::make_shared<ItemData>()),
      currentBackpack(std::make_shared<ItemData>()) {
    MakeObjects();
}
PlayerState::~PlayerState() = default;

Shared<ClassScriptable> PlayerState::currentClassData() const {
    return Definitions::Find<ClassScriptable>("ClassData/" + playerClass);
}

// Returns 0 when there is no class or no threshold, which GainExperience takes as no further
// levels.
int PlayerState::ExperienceToLevelUp() const {
    auto definition = currentClassData();
    if (!definition || definition->LevelThresholds.empty()) return 0;
    auto& thresholds = definition->LevelThresholds;
    // Level 1 reads the first threshold, and levels beyond the list keep the last. With 10, 20 and
    // 30, level 2 needs 20, level 7 needs 30, and level 0 counts as 1.
    return thresholds[std::min(thresholds.size(), size_t(std::max(baseStats.Level, 1))) - 1];
}

// Grants one level at the most per call and keeps the rest: 90 held plus 30 earned against a
// threshold of 100 leaves 20. A rest that would reach the next threshold too waits for the next
// call.
bool PlayerState::GainExperience(int earned) {
    EXP += earned;
    int threshold = ExperienceToLevelUp();
    if (threshold == 0 || EXP < threshold) return false;
    EXP -= threshold;
    baseStats.Level++;
    PendingLevelUpSelectionCount++;
    return true;
}

bool PlayerState::HasSpareDrop() const {
    return Rules().hasMap && baseStats.HasGuardianAngelPerk() && !HasResurrectedGuardianAngelPerk;
}

// Marks the chosen way of rising as used and forgets the defeat. Health is not restored here.
void PlayerState::Rise(Rising by) {
    (by == Rising::BySpareDrop ? HasResurrectedGuardianAngelPerk : hasResurrected) = true;
    DefeatedReason.clear();
}

void PlayerState::TakeDamage(float damage, const std::string& reason) {
    // Health stays between 0 and the maximum, so negative damage heals but can't overfill, and it
    // doesn't count as damage taken.
    baseStats.CurrentHP = std::clamp(baseStats.CurrentHP - damage, 0.f, baseStats.MaxHP());
    if (damage > 0) HasTakenDamage = true;
    if (baseStats.CurrentHP <= 0) DefeatedReason = reason;
}

LocalizedText PlayerState::WarnOf(float damage, LocalizedText cost) const {
    // Damage equal to the health left is already deadly: with 10 health a cost of 9 is shown
    // plainly, one of 10 with the warning.
    if (damage < baseStats.CurrentHP) return cost;
    return {"Popups", "cost_deadly", {std::move(cost)}};
}

std::vector<Shared<BattleModifier>> PlayerState::BattleModifiers() const {
    return ModifiersOfKind<BattleModifier>(AllModifiers);
}
std::vector<Shared<MapModifier>> PlayerState::MapModifiers() const {
    return ModifiersOfKind<MapModifier>(AllModifiers);
}

// The first such modifier in the list counts; null when the hero has none.
Shared<MapModifier> PlayerState::FloorDamageModifier() const {
    for (auto& modifier : MapModifiers())
        if (modifier->modifierType == ModifierType::MAP_FLOOR_DAMAGE) return modifier;
    return nullptr;
}

bool PlayerState::HasUnknownModifier() const {
    auto modifiers = MapModifiers();
    return std::any_of(modifiers.begin(), modifiers.end(),
                       [](auto& modifier) { return modifier->modifierType == ModifierType::MAP_UNKNOWN; });
}

std::vector<Shared<PowerUp>> PlayerState::allPowerUps() const { return baseStats.PowerUpsOfPerks(); }

std::shared_ptr<PlayerState> PlayerState::NewHero(const ClassScriptable& heroClass) {
    auto record = SaveManager::CreateStateData(heroClass);
    auto skill = heroClass.GetCurrentSkill(0);
    // Progress starts at 0, and the target is 0 for a class without a first skill.
    record->skillActivationProgress = {0, skill ? float(skill->targetDamageToActivate) : 0};
    return CopyOf(*record);
}

void PlayerState::LoadState(const PlayerStateData& state) {
    *record = state;
    MakeObjects();
}

// Perks and modifiers are resolved before Init, which adds the perks that battle modifiers bring
// and works out the items with the resulting stats. Ids that could not be resolved also leave the
// record at the next WriteObjects.
void PlayerState::MakeObjects() {
    auto& registry = *AssetDataManager::Instance();
    baseStats = baseStats.Clone();
    baseStats.allCurrentPerks = Resolve(record->CurrentPerks, registry.AllPerksByID());
    AllModifiers = Resolve(record->CurrentModifiers, registry.AllModifiersByID());
    skillProgress = std::make_shared<SkillActivationProgress>(record->skillActivationProgress);
    Init(record->Inventory, record->backPack, ItemData::ToShared(record->itemPersistantData),
         record->ItemPriorityOrder);
}

void PlayerState::WriteObjects() const {
    record->CurrentPerks = Ids(baseStats.allCurrentPerks, "User had a null in their perk list");
    record->CurrentModifiers = Ids(AllModifiers, "User had a null in their modifier list");
    record->Inventory = currentInventory->itemData;
    record->backPack = currentBackpack->itemData;
    // The inventory's states must come before the backpack's, because Init tells them apart by the
    // number of inventory items alone.
    record->itemPersistantData = currentInventory->CopyOfStates();
    auto inBackpack = currentBackpack->CopyOfStates();
    record->itemPersistantData.insert(record->itemPersistantData.end(), inBackpack.begin(), inBackpack.end());
    record->ItemPriorityOrder = currentInventory->OrderSlots;
    record->skillActivationProgress = *skillProgress;
}

void PlayerState::LoadState(const ArenaPlayerStateData& state) {
    auto definition = Definitions::Find<ClassScriptable>("ArenaClassData/" + state.Class);
    // Checked before anything is changed, so the hero is still whole when this throws.
    if (!definition) throw std::runtime_error("a hero of the unknown class \"" + state.Class + "\"");
    *record = {};
    AllModifiers.clear();
    id = state.id;
    record->eloRating = state.eloRating;
    playerClass = state.Class;
    // A snapshot carries no full stats. They come from the arena's class definition, and the
    // level, the deck and the perks of the snapshot are laid over them.
    baseStats = definition->baseStats.Clone();
    baseStats.Level = state.Level;
    baseStats.EnergyDeckStored = state.EnergyDeckStored;
    baseStats.allCurrentPerks = Resolve(state.CurrentPerks, AssetDataManager::Instance()->AllPerksByID());
    PlayerDeravSkinSelection = state.playerDeravSkinSelection;
    HasReRolledPerksOnLevelUp = state.hasReRolledPerksOnLevelUp;
    HasRerolledEnergiesOnLevelUp = state.hasRerolledEnergiesOnLevelUp;
    skillProgress =
        std::make_shared<SkillActivationProgress>(float(definition->GetCurrentSkill(0)->targetDamageToActivate));
    Init(state.Inventory, {}, ItemData::ToShared(state.itemPersistantData), state.ItemPriorityOrder);
}

// Takes over the other hero's state but keeps this one's record object, of which only the
// HeroState part is overwritten.
void PlayerState::OverrideState(const PlayerState& newState) {
    auto inventory = newState.currentInventory, backpack = newState.currentBackpack;
    // These are pointers, so the states of the items are shared with the other hero unless the
    // caller separates them, as CloneFrom does.
    auto itemStates = inventory->allPersistantItemData;
    itemStates.insert(itemStates.end(), backpack->allPersistantItemData.begin(), backpack->allPersistantItemData.end());
    static_cast<HeroState&>(*record) = *newState.record;
    baseStats = newState.baseStats.Clone();
    AllModifiers = newState.AllModifiers;
    skillProgress = newState.skillProgress->Clone();
    Init(inventory->itemData, backpack->itemData, itemStates, inventory->OrderSlots);
}

std::shared_ptr<PlayerState> PlayerState::CloneFrom(const PlayerState& state) {
    auto clone = std::make_shared<PlayerState>();
    clone->OverrideState(state);
    // Gives the clone item states of its own, so that uses spent in a battle on the clone don't
    // show on the original.
    for (auto* grid : {&clone->currentInventory, &clone->currentBackpack})
        (*grid)->allPersistantItemData = ItemData::ToShared((*grid)->CopyOfStates());
    return clone;
}

void PlayerState::Init(const std::vector<ItemSerializableData>& inventory,
                       const std::vector<ItemSerializableData>& backpack, const ItemStates& itemStates,
                       const std::vector<ivec2>& orderSlots) {
    // Comes before the items are refreshed, because their values are worked out from these stats.
    baseStats.AddTemporalPerks(GetPlayerPerksModifiers());
    // Splits the states by the number of inventory items: of 5 states with 3 items there, 3 go to
    // the inventory and 2 to the backpack. With fewer states than items the inventory gets them
    // all.
    auto middle = itemStates.begin() + long(std::min(inventory.size(), itemStates.size()));
    currentInventory->Init(inventorySize, inventory, {itemStates.begin(), middle}, orderSlots);
    currentBackpack->Init(backpackSize, backpack, {middle, itemStates.end()}, orderSlots);
    // Goes last, since it also refreshes the items that the grids have just received.
    InitEnergyDeck();
}

void PlayerState::InitEnergyDeck() {
    EnergyDeck.clear();
    // The test fills the deck as it goes, so the stored types and the built energies stay in step.
    std::erase_if(baseStats.EnergyDeckStored, [this](auto type) { // as perks are that the game doesn't know
        auto energy = EnergyManager::Instance().FindEnergy(type, playerClass);
        if (energy) EnergyDeck.push_back(energy);
        return !energy;
    });
    for (auto& item : currentInventory->itemData) RefreshItem(item, true);
    for (auto& item : currentBackpack->itemData) RefreshItem(item, false);
}

// Changes the definition that the item points to, although the item itself is const; itemInfo must
// be set.
void PlayerState::RefreshItem(const ItemSerializableData& item, bool mainInventory) const {
    item.itemInfo->WorkOutFor(&baseStats, mainInventory);
}

bool PlayerState::CheckIfCanAddItem(const ItemScriptable& item, const ItemData& inventory, vec2& slot) {
    auto place = inventory.FirstFreePlace(item.size, ItemData::Search::ByColumns);
    // Without a free place slot keeps its value, which lets callers try a second grid with the
    // same variable.
    slot = place.value_or(slot);
    return place.has_value();
}

// Returns true only when the card was placed. False with showNoSpacePopup set means that the card
// waits in the record; without it the card stays with the caller.
bool PlayerState::AddItem(const WholeCard& card, bool showReward, bool showNoSpacePopup) {
    auto item = card.MakeItem();
    if (!item) throw std::runtime_error("there is no item " + std::to_string(card.id));
    vec2 slot{0};
    bool mainInventory = CheckIfCanAddItem(*item, *currentInventory, slot);
    if (mainInventory || CheckIfCanAddItem(*item, *currentBackpack, slot)) {
        AddItem(card, slot, mainInventory);
        if (auto* dialog = showReward ? OpenDialog<IRewardDialog>("RewardPopup") : nullptr) dialog->Setup(item);
        return true;
    }
    if (!showNoSpacePopup) return false;
    // Recorded before any dialog, so the card is kept even in battle or where no dialog can open.
    record->WaitForRoom(card);
    auto* dialog = GameManager::InBattle() ? nullptr : OpenDialog<INoSpaceDialog>("NoSpacePopup");
    if (dialog) dialog->SetupItem(card, *this);
    return false;
}

bool PlayerState::AddItem(const ItemScriptable& item, bool showReward, bool showNoSpacePopup,
                          const std::string& persistantMetadata) {
    return AddItem(WholeCard{.id = item.ItemID, .metadata = persistantMetadata}, showReward, showNoSpacePopup);
}

// Puts the card at the given cells without looking for room; the caller has to know that they are
// free.
void PlayerState::AddItem(const WholeCard& card, vec2 slot, bool mainInventory) {
    auto item = ItemSerializableData::Create(slot, card.id);
    RefreshItem(item, mainInventory);
    (mainInventory ? currentInventory : currentBackpack)->AddItem(std::move(item), card.MakeState());
}

void PlayerState::AddItem(const ItemScriptable& item, vec2 slot, bool mainInventory) {
    AddItem(WholeCard{item.ItemID}, slot, mainInventory);
}

WholeCard PlayerState::RemoveItem(vec2 slot, bool mainInventory) {
    auto& grid = mainInventory ? *currentInventory : *currentBackpack;
    // The card is read first, because its uses and metadata can't be had from the grid after the
    // removal.
    auto card = grid.CardAt(slot);
    grid.RemoveItem(slot);
    return card;
}

void PlayerState::UpgradeItem(const ItemData& grid, vec2 slot, UpgradeGoes where) {
    // Compares addresses, so the grid must be one of this hero's live grids; an equal copy is
    // refused.
    bool mainInventory = &grid == currentInventory.get();
    if (!mainInventory && &grid != currentBackpack.get()) throw std::logic_error("that card is not this hero's");
    auto better = grid.CardAt(slot).Upgraded();
    // The old card leaves first, so its cells count as free when the better one looks for a place.
    RemoveItem(slot, mainInventory);
    // The same cells are taken without a check. The other way searches both grids, and a card that
    // fits in neither waits for room.
    if (where == UpgradeGoes::ToSameCells) AddItem(better, slot, mainInventory);
    else AddItem(better, false, true);
}

// A battle plays on a copy, which is written back when it is won.
void PlayerState::WriteBack() const {
    WriteObjects();
    Game().saveManager->SaveGameState();
}

void PlayerState::AddPerk(const Shared<Perk>& perk, bool showReward) {
    // Has to be read before AddPerk, which can raise the health.
    bool hasFallen = baseStats.CurrentHP <= 0;
    baseStats.AddPerk(perk);
    if (hasFallen) baseStats.CurrentHP = 0; // the life that it brings doesn't get him up
    WriteBack();
    if (auto* dialog = showReward ? OpenDialog<IRewardDialog>("RewardPopup") : nullptr) dialog->Setup(perk);
}

void PlayerState::AddModifier(int modID) {
    auto& known = AssetDataManager::Instance()->AllModifiersByID();
    auto modifier = known.find(modID);
    if (modifier == known.end()) {
        Log::Error("User could not add modifier with ID: " + std::to_string(modID) +
                   " because it does not exist in the database.");
        return;
    }
    // The same modifier can be added twice. The perks that a battle modifier gives the hero are
    // not added here but in Init.
    AllModifiers.push_back(modifier->second);
    WriteBack();
}

void PlayerState::RemoveModifier(int modID) {
    // Removes all modifiers with this id, not just one; an unknown id still writes and saves.
    std::erase_if(AllModifiers, [&](auto& modifier) { return modifier->ID == modID; });
    WriteBack();
}

void PlayerState::ReplaceModifiers(std::vector<Shared<Modifier>> modifiers) {
    AllModifiers = std::move(modifiers);
    WriteBack();
}

std::vector<Shared<Perk>> PlayerState::GetPlayerPerksModifiers() const {
    std::vector<Shared<Perk>> perks;
    for (auto& modifier : BattleModifiers())
        perks.insert(perks.end(), modifier->perksToApplyToAllies.begin(), modifier->perksToApplyToAllies.end());
    return perks;
}
std::vector<Shared<Perk>> PlayerState::GetEnemyPerksModifiers() const {
    std::vector<Shared<Perk>> perks;
    for (auto& modifier : BattleModifiers())
        perks.insert(perks.end(), modifier->perksToApplyToEnemies.begin(), modifier->perksToApplyToEnemies.end());
    return perks;
}

void PlayerState::AddEnergyToDeckState(EnergyType energyType, bool rebuild) {
    baseStats.EnergyDeckStored.push_back(energyType);
    // Without the rebuild EnergyDeck lags behind the stored types until InitEnergyDeck runs, which
    // spares the work when several energies are added in a row.
    if (rebuild) InitEnergyDeck();
}

void PlayerState::AddResources(const std::vector<ResourceRequirement>& resourcesRequirement, float goldCount,
                               float extraGoldCount, bool showRewardPopup) {
    auto& game = Game();
    auto purse = Purse::OfRun();
    std::vector<float> before;
    for (auto& found : resourcesRequirement) {
        // Read just before each earning, so a resource listed twice continues from its first gain:
        // with 5 held and gains of 3 and 2, the amounts are 5 and 8.
        before.push_back(purse.Amount(*found.resourceDefinition));
        purse.Earn({.resources = {found}});
    }
    // Extra gold comes only on top of some gold: 20 and 5 earn 25, but 0 and 5 earn nothing.
    if (goldCount > 0) purse.Earn({.gold = goldCount + extraGoldCount});
    // Saved before the dialog opens, so the reward doesn't depend on how or whether it is closed.
    game.SavePlayerState();

    auto* dialog = showRewardPopup ? OpenDialog<IRewardDialog>("RewardPopup") : nullptr;
    if (!dialog) return;
    dialog->Setup(resourcesRequirement, goldCount, extraGoldCount);
    auto* popup = dynamic_cast<BasePopUp*>(dialog);
    // Displays hear of the gain when the popup closes. By then this method has returned, so the
    // lists are captured as copies.
    popup->OnBeforeClose.Add(popup, [=, &game](BasePopUp*) {
        // Asked for at closing time, because the scene may have changed since; without a bus no
        // event is sent.
        auto* bus = game.GameEventSystem();
        for (size_t i = 0; bus && i < resourcesRequirement.size(); i++) {
            auto& [resource, quantity] = resourcesRequirement[i];
            bus->Dispatch(OnResourcesAddedUIEvent{{}, resource.get(), before[i], quantity});
        }
    });
}
