/*
 * Runs the shop screen between two rounds and decides how it is left: into a fight, through the
 * final tally, or back to the city. Awake makes the run's hero the current one, and Start relies
 * on that when it fills the views. A finished run goes straight to the tally; otherwise the player
 * shops until the battle button starts AskAndFight. Fight and OnLeagueReset share isLeaving, so
 * only the first of them takes the screen away.
 */
#include "arena/arena_shop_main_ui.h"

#include "app/popup_manager.h"
#include "app/question_popup.h"
#include "arena/arena_economy_so.h"
#include "arena/arena_end_popup.h"
#include "arena/arena_manager.h"
#include "arena/arena_shop_ui.h"
#include "battle/view/energy_count_view.h"
#include "core/account.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/quest_events.h"
#include "engine/motion/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "events/event_run.h"
#include "items/inventory_backpack_ui.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "map/character_info.h"
#include "map/map_player_stats_ui.h"
#include "map/player_map_character_view.h"
#include "run/owed_choices.h"
#include "tutorials/tutorial_flows.h"
#include "tutorials/tutorial_manager.h"

REFLECTION_TYPE(ArenaShopMainUI, Component, arenaShopUI, inventoryBackpackUI, controls, playerInfoButton, battleButton,
                tutorialButton, energyCountView, mapPlayerStatsUI, playerView)

void ArenaShopMainUI::Awake() {
    ClaimInstance(this);
    if (ArenaManager::HasStateData()) ArenaManager::Instance()->ResumeHero();
}

void ArenaShopMainUI::Start() {
    if (!ArenaManager::HasStateData()) return ArenaManager::ReturnToCity(); // the league's week has just ended
    inventoryBackpackUI->ShowItems(Hero());
    playerView->LoadView(Hero().playerClass, Hero().PlayerDeravSkinSelection);
    arenaShopUI->Open();
    ShowHero();
    // Returns before the listeners are added, so on a finished run neither the battle button nor a
    // league reset acts on this screen.
    if (ArenaManager::IsOver()) return ShowTally();

    GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &ArenaShopMainUI::ShowHero);
    GameEventSystem.AddEventListener<OnItemGrabbedEvent>(this, &ArenaShopMainUI::OnItemGrabbed);
    GameEventSystem.AddEventListener<OnItemReleasedEvent>(this, &ArenaShopMainUI::OnItemReleased);
    GameEventSystem.AddEventListener<OnItemInfoOpenEvent>(this, &ArenaShopMainUI::OnItemReleased);
    GameEventSystem.AddEventListener<OnArenaEloReset>(this, &ArenaShopMainUI::OnLeagueReset);
    Hero().currentInventory->OnChanged.Add(this, &ArenaShopMainUI::OnCardsMoved);
    playerInfoButton->OnClick.Add(this, &ArenaShopMainUI::OpenCharacterInfo);
    battleButton->OnClick.Add(this, &ArenaShopMainUI::StartBattle);
    tutorialButton->OnClick.Add(this, [] { TutorialFlows::ResetAndPlayArenaTutorial(); });
    Game().SavePlayerState(); // the offers of this visit
    StartTask(OwedChoices::Ask(OwedChoices::When::OnMap));
    TutorialManager::Introduce(TutorialType::Arena_Intro_Step_1);
}

void ArenaShopMainUI::ShowHero() {
    mapPlayerStatsUI->UpdateView(Hero());
    energyCountView->Setup(Hero().baseStats.EnergyDeckStored, Hero().playerClass);
}

void ArenaShopMainUI::LockControls(bool locked) {
    for (auto& group : controls) group->interactable = !locked;
}

// The order in which they are used was made for other cards.
void ArenaShopMainUI::OnCardsMoved() { Hero().currentInventory->OrderSlots.clear(); }

void ArenaShopMainUI::OpenCharacterInfo() {
    PopupManager::Instance()->OpenPopup<CharacterInfo>("CharacterInfo")->Setup(Game().playerState);
}

// ---- The fight

void ArenaShopMainUI::StartBattle() {
    if (!isLeaving) StartTask(AskAndFight());
}

// Without cards the question comes each time; with cards but no order, only if IsSpared doesn't
// rule it out. A set order leads straight to the fight. A no leaves isLeaving unset, so the player
// can go on shopping.
Task<> ArenaShopMainUI::AskAndFight() {
    constexpr const char* question = "ConfirmFightInArenaPopup"; // and where the answer is kept
    if (Hero().currentInventory->itemData.empty()) {
        bool confirmed = co_await Ask("ConfirmFightWithoutCardsPopup");
        if (!confirmed) co_return;
    } else if (Hero().currentInventory->OrderSlots.empty() && !QuestionPopup::IsSpared(question)) {
        bool confirmed = co_await Ask(question);
        if (!confirmed) co_return PointAtOrder();
    }
    Fight();
}

void ArenaShopMainUI::PointAtOrder() {
    auto& button = inventoryBackpackUI->itemOrderButton;
    // Two yoyo loops bring the button back to the scale they started from. An earlier pointing is
    // finished first, or a half-grown button would pass for its normal size.
    Tween::CompleteAll(button);
    Tween::ShakeRotation(button, vec3(0, 0, 10), 0.2f, 5).Loops(5, Loop::Restart).Delay(0.8f);
    Tween::Scale(button, 1.5f, 0.5f).Loops(2, Loop::YoYo).Delay(0.8f);
}

void ArenaShopMainUI::Fight() {
    // While a question is open the run can end or a second press can arrive, so both are checked
    // here. HasStateData stands first: if the run is gone, isLeaving stays false and OnLeagueReset
    // can still leave.
    if (!ArenaManager::HasStateData() || std::exchange(isLeaving, true)) return;
    inventoryBackpackUI->Lock();
    LockControls(true);
    auto enemy = ArenaManager::ChooseOpponent();
    for (auto& item : enemy->currentInventory->itemData) EventRun::Acknowledge(*item.itemInfo, true);
    Game().SavePlayerState();
    ArenaManager::LoadBattle(enemy);
}

// ---- The end

// The run is closed at once: whoever leaves now has got everything.
void ArenaShopMainUI::ShowTally() {
    inventoryBackpackUI->Lock();
    arenaShopUI->Close();
    LockControls(true);
    QuestEvents::Instance()->OnRankedColosseumMatchEnded.Raise();
    // Opened while the run still stands, since EndArenaRun below closes it. The city follows only
    // once the popup is closed.
    ArenaEndPopup::OpenForRun()->OnClose.Add(this, [](BasePopUp*) { ArenaManager::ReturnToCity(); });
    ArenaManager::EndArenaRun(false);
}

void ArenaShopMainUI::OnLeagueReset() {
    // A run that still stands is not affected by the reset, so the player stays. If Fight has
    // already set isLeaving, the battle is on its way and a return to the city would cut across
    // it.
    if (ArenaManager::HasStateData() || std::exchange(isLeaving, true)) return;
    PopupManager::Instance()->CloseAllPopups(true);
    ArenaManager::ReturnToCity();
}
