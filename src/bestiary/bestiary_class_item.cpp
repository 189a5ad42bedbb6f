/*
 * Shows one hero class: how to unlock it, its health and skill, its stories, and the starting kits
 * and decks, which can be leafed through. Setup sets the class and loads its kits before anything
 * is drawn, since the update methods read both. The page reached is kept in the preferences for
 * each class by name, separately for kits and decks. Turning a page only changes the stored
 * number, and the matching update method then reads it back and redraws.
 */
#include "bestiary/bestiary_class_item.h"

#include "app/popup_manager.h"
#include "battle/view/energy_count_view.h"
#include "bestiary/bestiary_events.h"
#include "bestiary/bestiary_lore_quest_item.h"
#include "bestiary/bestiary_manager.h"
#include "bestiary/bestiary_steps_to_unlock_item.h"
#include "bestiary/discoveries.h"
#include "classes/class_scriptable.h"
#include "classes/skill_activation_progress.h"
#include "classes/skill_definition.h"
#include "classes/skill_preview_popup.h"
#include "core/account.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "cosmetics/player_view_loader.h"
#include "engine/storage/preferences.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "items/inventory.h"
#include "items/item_data.h"

REFLECTION_TYPE(BestiaryClassItem, Component, lockedView, unlockedView, npcRender, classNameLabel, classMaxHPLabel,
                currentClassSkillNameLabel, skillDescriptionLabel, skillInfoButton, currentSelectedInventoryLabel,
                currentSelectedEnergiesLabel, nextInventoryButton, previousInventoryButton, nextEnergiesButton,
                previousEnergiesButton, inventory, energyCountView, howToUnlockMessageLabel, unlockMessages,
                stepsToUnlockItemContainter, questItemsContainer)

// ---- Pages

BestiaryClassItem::Pages::Map BestiaryClassItem::Pages::Read() const {
    Map pages;
    FromSaveText(Preferences::GetText(key), pages);
    return pages;
}

size_t BestiaryClassItem::Pages::Current(const std::string& className, size_t count) const {
    auto pages = Read();
    auto* page = pages.Find(className);
    // The sign is tested before the cast, as a negative number would become a huge size_t. A
    // stored 4 with three pages left gives page 0.
    return page && *page >= 0 && size_t(*page) < count ? size_t(*page) : 0; // there may be fewer by now
}

void BestiaryClassItem::Pages::Turn(const std::string& className, size_t count, int by) {
    // Without pages the modulo below would divide by zero.
    if (!count) return;
    auto pages = Read();
    // Adding count keeps the sum from going negative, so leafing wraps around both ways: with
    // three pages, one back from page 0 is (0 + 3 - 1) % 3 = 2, and one on from page 2 is (2 + 3 +
    // 1) % 3 = 0.
    pages[className] = (int(Current(className, count)) + int(count) + by) % int(count);
    Preferences::SetText(key, ToSaveText(pages));
}

static std::string PageOf(size_t page, size_t count) {
    // Pages are counted from 0 inside and from 1 on screen: the first of three reads "1/3", and an
    // empty list reads "0/0".
    return std::to_string(count ? page + 1 : 0) + "/" + std::to_string(count);
}

// ---- The class

void BestiaryClassItem::Awake() {
    // One handler serves all four arrows. The class and its number of pages are looked up at the
    // tap, so the buttons are wired once and work for whichever class Setup shows later.
    auto turns = [this](Button& button, int by, bool isInventory) {
        button.OnClick.Add(this, [this, by, isInventory] {
            if (isInventory) inventoryPages.Turn(ClassName(), AllStartingInventoriesForClass.size(), by);
            else energiesPages.Turn(ClassName(), ClassScriptable->allPosibleStartingDecks.size(), by);
            isInventory ? UpdateInventory() : UpdateEnergies();
        });
    };
    turns(*nextInventoryButton, 1, true);
    turns(*previousInventoryButton, -1, true);
    turns(*nextEnergiesButton, 1, false);
    turns(*previousEnergiesButton, -1, false);
    skillInfoButton->OnClick.Add(this, [this] {
        // The button is wired before any class is set, hence the test.
        if (ClassScriptable) OpenSkillClassInfo();
    });
}

// This name is the key for the saved pages and part of the key for the kits, so a change to it
// loses the one and misses the other.
std::string BestiaryClassItem::ClassName() const { return std::string(NameOf(ClassScriptable->Class)); }

void BestiaryClassItem::Setup(Shared<::ClassScriptable> heroClass) {
    ClassScriptable = std::move(heroClass);
    auto tier = std::to_string(ClassScriptable->WeaponTierLevel());
    // Kits depend on the weapon tier as well as on the class, with keys like the class name
    // followed by "_2". Their number can therefore differ from when a page was saved, which
    // Current allows for.
    AllStartingInventoriesForClass = Game().GetInventories(ClassName() + "_" + tier);
    UpdateLabels();
    UpdateInventory();
    UpdateEnergies();
    PopulateQuestItems();
    questItemsContainer->GetInParents<ScrollView>()->SetVerticalPosition(1);
    npcRender->LoadView(ClassName(), ClassScriptable->playerDeravSkinSelection);
    BestiaryStepsToUnlockItem::ShowAll(ClassScriptable->StepsToUnlockClass, *stepsToUnlockItemContainter);
    auto* state = Discoveries::Of(*ClassScriptable);
    // The sheet of a locked class isn't marked, so it can still count as new once the class is
    // unlocked.
    if (state && ClassScriptable->IsUnlocked()) state->HasSeenClassSheet = true;
    // Sent last, so that listeners find the sheet and its stories already marked as seen.
    CityBus().Dispatch(OnBestiaryOpenedAnyClassTabEvent{{}, ClassScriptable});
}

void BestiaryClassItem::UpdateLabels() {
    bool isUnlocked = ClassScriptable->IsUnlocked();
    lockedView->SetActive(!isUnlocked);
    unlockedView->SetActive(isUnlocked);
    LocalizedLabel::Show(*classNameLabel, ClassScriptable->localizedClassName);
    LocalizedLabel::Show(*howToUnlockMessageLabel, {"Bestiary", "book_how", {ClassScriptable->localizedClassName}});
    // The item is reused for other classes, so the messages of the previous one have to go first.
    unlockMessages->DestroyChildren();
    for (auto& message : ClassScriptable->howToUnlockClassStepMessages)
        LocalizedLabel::Show(*Object::Instantiate<Label>("Bestiary/Message", unlockMessages.Get()), message);
    // Nobody is wounded here, so the maximum stands on both sides: 40 reads "40/40".
    auto health = NumberText(ClassScriptable->TotalMaxHPWithUpgrades());
    classMaxHPLabel->text = health + "/" + health;
    if (auto skill = ClassScriptable->GetCurrentSkill(ClassScriptable->SkillLevel())) {
        LocalizedLabel::Show(*currentClassSkillNameLabel, {"Bestiary", "book_skill", {skill->Name}});
        LocalizedLabel::Show(*skillDescriptionLabel, skill->Explanation());
    }
}

// As a hero who sets out today would have it.
void BestiaryClassItem::OpenSkillClassInfo() const {
    int level = ClassScriptable->SkillLevel();
    auto skill = ClassScriptable->GetCurrentSkill(level);
    if (!skill) return;
    // A hero made just for this preview, so that preparing the meter doesn't touch a real run.
    auto hero = PlayerState::NewHero(*ClassScriptable);
    hero->baseStats.SkillLevel = level;
    hero->skillProgress = std::make_shared<SkillActivationProgress>();
    // Level and a fresh progress are put on the hero first, because the skill prepares its meter
    // on that hero and the popup then receives it ready.
    skill->PrepareMeter(*hero);
    PopupManager::Instance()
        ->OpenPopup<SkillPreviewPopup>(SkillPreviewPopup::NameFor(ClassScriptable->Class, level))
        ->Setup(*hero, skill->Name, skill->Explanation(), skill->ProgressDescription);
}

void BestiaryClassItem::UpdateInventory() {
    size_t count = AllStartingInventoriesForClass.size(), page = inventoryPages.Current(ClassName(), count);
    LocalizedLabel::Show(*currentSelectedInventoryLabel, {"Bestiary", "book_kit", {PageOf(page, count)}});
    // The label is set before this, so an empty list still reads "0/0". Page 0 doesn't exist then
    // and must not be indexed.
    if (!count) return;
    // The stats are handed over as a constant copy, so the kit on display can't alter those of the
    // class.
    inventory->Setup(*AllStartingInventoriesForClass[page], nullptr,
                     std::make_shared<const CharacterStats>(ClassScriptable->baseStats), false);
    // The kit is there to be looked at, not rearranged.
    inventory->SetItemsGrabbeable(false);
    inventory->SetItemsEnergyType(ClassName());
}

void BestiaryClassItem::UpdateEnergies() {
    auto& decks = ClassScriptable->allPosibleStartingDecks;
    size_t page = energiesPages.Current(ClassName(), decks.size());
    LocalizedLabel::Show(*currentSelectedEnergiesLabel, {"Bestiary", "book_deck", {PageOf(page, decks.size())}});
    // As with the kits, page 0 is returned for an empty list too, so the list is tested before it
    // is indexed.
    if (!decks.empty()) energyCountView->Setup(decks[page].startingEnergies, ClassName());
}

// What is new is marked once more, though from now on it has been seen.
void BestiaryClassItem::PopulateQuestItems() {
    auto& stories = BestiaryManager::Instance()->StoriesOf(*ClassScriptable);
    BestiaryLoreQuestItem::ShowAll(stories, ClassName(), *questItemsContainer);
    // The stories of a locked class are listed but stay new, and are marked on the first visit
    // after it is unlocked.
    if (ClassScriptable->IsUnlocked())
        for (auto& story : stories) story->SetSeenByTheUser(true);
}
