/*
 * Keeps the heroes who can go on the next run and turns their figures in a carousel. Nothing is
 * set up until the panel announces itself; then Setup builds `summons` from the account, or from
 * the current run alone. Between runs the list is written back to the account by SaveHeroes.
 * During a run it holds one hero only, so changes to the waiting heroes go to the account
 * directly.
 */
#include "city/shrine.h"

#include "city/armory_item_scriptable.h"
#include "city/city_bus.h"
#include "city/city_manager.h"
#include "city/shrine_ui.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/quest_events.h"
#include "core/save_manager.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/rays.h"
#include "engine/storage/preferences.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"

REFLECTION_TYPE(Shrine, Component, centerSummonContainer, leftSummonContainer, rightSummonContainer)

namespace {

constexpr float slideSeconds = 0.35f;
constexpr auto chosenKey = "ShrineChosenClass"; // stands in front again, wherever the player has been

} // namespace

std::vector<Shrine::Class> Shrine::UnlockedClassesData() {
    auto classes = Game().GetDeravClassesUnlocked();
    std::stable_sort(classes.begin(), classes.end(), [](auto& a, auto& b) { return a->Class < b->Class; });
    return classes;
}

void Shrine::Awake() {
    auto& bus = CityBus();
    bus.AddEventListener(this, &Shrine::OnShrineFeatureInitialized);
    bus.AddEventListener(this, &Shrine::OnArmoryUpgradePurchase);
    bus.AddEventListener(this, &Shrine::OnTownHallUpgraded);
    bus.AddEventListener<OnClassUnlockedEvent>(this, &Shrine::OnClassUnlocked);
}

void Shrine::OnShrineFeatureInitialized(const OnShrineFeatureInitializedEvent& event) {
    ui = event.shrineUI;
    ui->OnChangeClassRequest.Add(this, &Shrine::ChangeClass);
    // Comes after ui is set, because Setup already writes to the panel.
    Setup();
}

// ---- Who stands there

void Shrine::Setup() {
    // The hero on show is remembered by class, not by index, since a newly unlocked class can
    // shift the indices. It has to be read before the list is cleared. With an empty list, the
    // class stored in the preferences is taken.
    auto shown = summons.empty() ? PlayerClass(Preferences::GetInt(chosenKey)) : summons[current].playerClass;
    for (auto& summon : summons) summon.view->Destroy();
    summons.clear();
    current = 0;
    if (CityManager::IsRunInProgress()) SummonHero(Game().CurrentPlayerState());
    else {
        for (auto& hero : std::vector(Account().summonedSlimesByClass)) {
            auto playerClass = hero ? Game().GetDeravClass(hero->Class) : nullptr;
            // Empty entries and heroes of unknown classes are passed over. They leave the account
            // too, as SaveHeroes below writes only what is in summons.
            if (!playerClass) continue;
            // The look stored for the class wins over the one in the hero's record, and has to be
            // there before the figure is created from it.
            if (auto* look = Account().CosmeticsState.ShrineCosmeticsByClassTypeMap.Find(hero->Class))
                hero->playerDeravSkinSelection = *look;
            if (hero->CurrentPerks.empty()) GiveStartingPerk(*hero, *playerClass);
            SummonHero(hero);
        }
        // IndexOf gives the size of the list for a class without a hero, so exactly the missing
        // ones are created.
        for (auto& playerClass : UnlockedClassesData())
            if (IndexOf(playerClass->Class) == summons.size()) SummonHero(CreateNewDeravData(*playerClass));
        // Looked up only now, as each SummonHero sorts the list again. If the class is not there,
        // the first hero stays in front.
        if (size_t before = IndexOf(shown); before < summons.size()) current = before;
        SaveHeroes();
    }
    AcknowledgeItems(CurrentHero()->Inventory);
    ShowClass();
    UpdateView(0);
}

void Shrine::SummonHero(const Hero& hero) {
    summons.push_back({Game().GetDeravClass(hero->Class)->Class, hero, CreateView(hero)});
    // UpdateView takes left and right from the order of the list, so it is sorted after every
    // addition. An index taken before may then point to another hero.
    std::stable_sort(summons.begin(), summons.end(), [](auto& a, auto& b) { return a.playerClass < b.playerClass; });
}

Object* Shrine::CreateView(const Hero& hero) {
    auto* view = CharacterSkinVariation::CreateHero(hero->Class, hero->playerDeravSkinSelection, &GetObject());
    // UpdateView dereferences the view of every summon, so even a hero without a figure gets an
    // object.
    if (!view) return Object::Create(hero->Class, &GetObject());       // nothing to see, but he can be chosen
    if (auto* touch = view->Get<Collider>()) touch->SetEnabled(false); // it belongs to battles
    return view;
}

size_t Shrine::IndexOf(PlayerClass playerClass) const {
    auto found =
        std::find_if(summons.begin(), summons.end(), [&](auto& summon) { return summon.playerClass == playerClass; });
    return size_t(found - summons.begin());
}

// Replaces the whole list in the account, so it must not run during a run: summons then holds only
// that run's hero, and the others would be lost.
void Shrine::SaveHeroes() {
    auto& saved = Account().summonedSlimesByClass;
    saved.clear();
    for (auto& summon : summons) saved.push_back(summon.hero);
    Game().saveManager->SaveGameState();
}

// ---- The carousel

void Shrine::ChangeClass(PlayerClass playerClass) {
    if (CityManager::IsRunInProgress()) return;
    if (IndexOf(playerClass) == summons.size()) Setup(); // unlocked without a word
    size_t chosen = IndexOf(playerClass);
    // If Setup found no such class either, the index is still the size of the list and nothing
    // turns.
    if (chosen == current || chosen == summons.size()) return;
    current = chosen;
    Preferences::SetInt(chosenKey, int(playerClass));
    AcknowledgeItems(CurrentHero()->Inventory);
    ShowClass();
    UpdateView(slideSeconds);
    OnSummonUpdated.Raise();
}

void Shrine::ShowClass() {
    auto& playerClass = *Game().GetDeravClass(CurrentHero()->Class);
    ui->UpdateClassButton(playerClass);
}

// The chosen one stands in front, its neighbours on both sides. Who was out of sight comes in from its side.
void Shrine::UpdateView(float time) {
    for (size_t i = 0; i < summons.size(); i++) {
        auto& view = *summons[i].view;
        // Written as i + 1 >= current because current - 1 would wrap around at 0. With five heroes
        // and current 2, the heroes 1, 2 and 3 are seen, while 0 and 4 are hidden.
        bool isNear = i + 1 >= current && i <= current + 1;
        auto& place = i == current  ? *centerSummonContainer
                      : i < current ? *leftSummonContainer
                                    : *rightSummonContainer;
        // The side from which a hidden figure enters. The chosen one may come from either, so its
        // last position decides: if it was left of the centre, it comes from the left.
        auto& side = i < current || (i == current && view.GetTransform().Position().x < place.Position().x)
                         ? *leftSummonContainer
                         : *rightSummonContainer;
        // Moves of an earlier turn would otherwise go on against the new ones when the player
        // turns quickly.
        Tween::KillAll(&view);
        // Only hidden figures are put at the side first; those in sight glide on from where they
        // are.
        if (isNear && !view.IsActive()) view.GetTransform().SetPosition(side.Position());
        view.SetActive(isNear);
        Tween::Move(&view, place.Position(), time);
        Tween::Scale(&view, place.LocalScale(), time);
        // A time of 0 comes from Setup, where nobody has walked, so the animation is left out.
        if (auto* figure = view.GetInChildren<Animator>(); figure && i == current && time > 0)
            figure->SetTrigger("meleeToIdle");
    }
    ui->RefreshCurrentSummonUI(*CurrentHero());
}

void Shrine::ReRollDerav(PlayerClass playerClass) {
    if (CityManager::IsRunInProgress()) {
        // Its hero is on the way; only the one who waits for the next run is drawn anew.
        for (auto& hero : Account().summonedSlimesByClass)
            if (auto definition = Game().GetDeravClass(hero->Class); definition && definition->Class == playerClass)
                hero = CreateNewDeravData(*definition, &hero->Inventory);
        return Game().saveManager->SaveGameState();
    }
    // A class without a hero gives the size of the list, and then none is drawn. The old inventory
    // goes along so that other items are preferred.
    size_t index = playerClass == PlayerClass::NONE ? current : IndexOf(playerClass);
    if (index < summons.size()) {
        auto& summon = summons[index];
        summon.hero = CreateNewDeravData(*Game().GetDeravClass(summon.playerClass), &summon.hero->Inventory);
        if (index == current) UpdateView(0.2f);
    }
    SaveHeroes();
    OnSummonUpdated.Raise();
}

// Changes the record and the figure together, so the view need not be created again.
void Shrine::UpdateCurrentHeroSkins(const PlayerDeravSkinSelection& look) {
    CurrentHero()->playerDeravSkinSelection = look;
    CharacterSkinVariation::Dress(*summons[current].view, CurrentHero()->Class, look);
}

// ---- What is bought and unlocked meanwhile

void Shrine::OnArmoryUpgradePurchase(const OnArmoryUpgradePurchaseEvent& event) {
    for (auto playerClass : event.armoryItemScriptable->ClassesWithBetterItems()) ReRollDerav(playerClass);
    // Runs after the redraw, so the new heroes are checked as well. The records are shared
    // pointers: between runs the heroes in summons change with those in the account.
    for (auto& hero : Account().summonedSlimesByClass)
        if (auto playerClass = Game().GetDeravClass(hero->Class)) CheckArmoryUpgrades(*hero, *playerClass);
}

void Shrine::OnTownHallUpgraded(const OnTownHallUpgradedFeature& event) {
    bool isDeeper = event.upgrade->GetType().Is(TownHallShrineUpgradeScriptable::Type());
    // During a run the only summon is the hero on the way, who gets nothing here. Setup gives the
    // waiting heroes their perk when it next runs between runs.
    if (isDeeper && !CityManager::IsRunInProgress()) {
        for (auto& summon : summons)
            if (summon.hero->CurrentPerks.empty())
                GiveStartingPerk(*summon.hero, *Game().GetDeravClass(summon.playerClass));
        SaveHeroes();
    }
    ui->RefreshCurrentSummonUI(*CurrentHero());
}

void Shrine::OnClassUnlocked() {
    if (ui && !CityManager::IsRunInProgress()) Setup(); // without its panel it is yet to begin
}

void Shrine::AcknowledgeItems(const std::vector<ItemSerializableData>& items) {
    auto* quests = QuestEvents::Instance();
    for (auto& item : items) {
        quests->OnItemAcknowledged.Raise(item.id, Calendar::Now());
        // An item counts as known together with its whole family. For an id without a definition
        // only the id itself is reported.
        if (auto definition = ItemManager::GetClone(item.id))
            for (auto& member : definition->familyItems)
                quests->OnItemAcknowledged.Raise(member->ItemID, Calendar::Now());
    }
}
