// Dialogs in front of each other, opened and closed as players and other dialogs do it.
#include "app/popup_manager.h"

#include "app/confirm_leave_game_popup.h"
#include "core/game_manager.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/templates.h"
#include "engine/ui/canvas_group.h"
#include "support/player.h"

namespace {

class PopupManagerTest : public PlayerTest {
protected:
    // A sheet for dialogs and nothing else.
    void SetUp() override {
        Start("Ui/PopupCanvas");
        Run(0.1f);
        // Added before a test opens anything, so the record starts with the first dialog.
        Popups().OnPopupOpen.Add(&Popups(), [this](BasePopUp* popup) { events.push_back("open " + Name(popup)); });
    }

    static PopupManager& Popups() { return *PopupManager::Instance(); }
    BasePopUp* Open(const char* name) {
        auto* popup = Popups().OpenPopup("ConfirmLeaveGamePopup");
        // The name is given after OpenPopup has returned. The open event is raised before that, so
        // it is recorded under the template's name, while closing and closed carry the new one.
        popup->GetObject().name = name;
        popup->OnBeforeClose.Add(popup, [this](BasePopUp* closing) { events.push_back("closing " + Name(closing)); });
        popup->OnClose.Add(popup, [this](BasePopUp* closed) { events.push_back("closed " + Name(closed)); });
        return popup;
    }
    static std::string Name(BasePopUp* popup) { return popup->GetObject().name; }
    static bool IsUsable(BasePopUp* popup) { return popup->CanvasGroup->interactable; }
    std::vector<std::string> events;
};

TEST_F(PopupManagerTest, TheOneInFrontIsUsable) {
    EXPECT_FALSE(Popups().ArePopupsOpen());
    auto *below = Open("Below"), *front = Open("Front");
    EXPECT_FALSE(IsUsable(below));
    // The list begins with the dialog in front, which is the one opened last.
    EXPECT_THAT(Popups().AllActivePopups(), testing::ElementsAre(front, below));

    bool wasReady = false;
    // Looks from inside the event: by the time a closing dialog announces itself, the one below
    // must already be current and usable, so that listeners can work with it.
    front->OnBeforeClose.Add(front,
                             [&](BasePopUp*) { wasReady = Popups().CurrentActivePopup() == below && IsUsable(below); });
    front->Close();
    EXPECT_TRUE(wasReady);
    EXPECT_FALSE(IsUsable(front));
    // Close returns while the dialog is still on its way out; it is no longer current, but its
    // closed event comes only later.
    EXPECT_TRUE(Popups().IsAnyPopupBeingClosed());
    // The record at the end shows a single closing and a single closed for it.
    front->Close(); // twice: nothing more
    EXPECT_EQ(Popups().CurrentActivePopup(), below);

    Gone("Front", 1);
    EXPECT_FALSE(Popups().IsAnyPopupBeingClosed());
    EXPECT_THAT(events, testing::ElementsAre("open ConfirmLeaveGamePopup", "open ConfirmLeaveGamePopup",
                                             "closing Front", "closed Front"));
}

TEST_F(PopupManagerTest, OneThatClosesBelowOthersLeavesThemAsTheyAre) {
    auto *below = Open("Below"), *middle = Open("Middle"), *front = Open("Front");
    middle->Close();
    EXPECT_THAT(Popups().AllActivePopups(), testing::ElementsAre(front, below));
    EXPECT_TRUE(IsUsable(front));
    // The dialog in the middle is gone, but another still covers this one, so it must not become
    // usable.
    EXPECT_FALSE(IsUsable(below));
}

TEST_F(PopupManagerTest, TheOneBelowMayStayUsable) {
    auto* below = Open("Below");
    // The last argument leaves the dialog below usable; the plain Open in the other tests takes
    // that away.
    Popups().OpenPopup(TemplateRef{"Popups/ConfirmLeaveGamePopup"}, nullptr, true);
    EXPECT_TRUE(IsUsable(below));
}

// A dialog at the end of a run closes all others and goes on to close itself.
TEST_F(PopupManagerTest, ADialogMayCloseAllOthersWhileItCloses) {
    Open("Below");
    auto* last = Open("Last");
    // Closes everything from within the closing of the last dialog, which is then on both ways out
    // at once. Each of the two may still report closed only once.
    last->OnBeforeClose.Add(last, [](BasePopUp*) { Popups().CloseAllPopups(true); });
    last->Close();
    EXPECT_FALSE(Popups().ArePopupsOpen());
    Gone("Last", 1);
    EXPECT_EQ(std::count(events.begin(), events.end(), "closed Below"), 1);
    EXPECT_EQ(std::count(events.begin(), events.end(), "closed Last"), 1);
}

TEST_F(PopupManagerTest, AllClosedWithTheirAnimationAreGoneAfterIt) {
    Open("Below");
    Open("Front");
    Popups().CloseAllPopups(false);
    EXPECT_FALSE(Popups().ArePopupsOpen() || Popups().IsAnyPopupBeingClosed());
    // With their animation both leave the list at once, but their objects stay until it has run.
    // The list alone therefore doesn't tell when they are gone.
    EXPECT_EQ(Popups().GetObject().ChildCount(), 2);
    Run(1);
    EXPECT_EQ(Popups().GetObject().ChildCount(), 0);
}

TEST_F(PopupManagerTest, WhatIsNoDialogIsAnErrorAndLeavesNothingOpen) {
    EXPECT_THROW(Popups().OpenPopup("NoSuchPopup"), std::runtime_error);
    // The first name has no template at all, this one has a template that isn't a dialog. Both
    // throw, and neither may remain in the list.
    EXPECT_THROW(Popups().OpenPopup(TemplateRef{"Ui/Button"}), std::runtime_error);
    EXPECT_FALSE(Popups().ArePopupsOpen());
}

TEST_F(PopupManagerTest, AConfirmationTellsTheAnswerAndCloses) {
    auto* popup = Popups().OpenPopup<ConfirmLeaveGamePopup>("ConfirmLeaveGamePopup");
    int confirmed = 0, cancelled = 0;
    popup->OnConfirmedClicked.Add(popup, [&] { confirmed++; });
    popup->OnCancelClicked.Add(popup, [&] { cancelled++; });
    // Gives the dialog time to open before it is tapped.
    Run(0.5f);
    Tap("\"Stay\"");
    Gone("ConfirmLeaveGamePopup", 1);
    EXPECT_EQ(confirmed, 0);
    EXPECT_EQ(cancelled, 1);
}

// What is wrong with a dialog is told in the log. Many of them show the hero of a run.
TEST_F(PopupManagerTest, EveryDialogOpensAndCloses) {
    auto& game = Game();
    while (!game.Initialized()) Run(0.1f);
    // The hero gets its zone and the run its seed before the state is set up, and all of that
    // comes before the first dialog.
    auto hero = SaveManager::CreateStateData(*game.GetDeravClass(PlayerClass::WARRIOR));
    hero->zoneLevel = "Ruins_Easy";
    SeedManager::Instance()->StartNewRun("1");
    game.saveManager->InitBaseState(hero);
    game.SetupState(hero);
    for (auto& path : Templates::All()) {
        if (!path.starts_with("Popups/")) continue;
        // Names the dialog in a failure, as they all pass through the same loop.
        SCOPED_TRACE(path);
        Popups().OpenPopup(TemplateRef{path});
        // Half a second open lets the dialog's own updates run, not just its creation.
        Run(0.5f);
        Popups().CloseAllPopups(true);
        Run(0.1f);
    }
}

TEST_F(PopupManagerTest, AQuestionIsAnsweredOnce) {
    std::vector<bool> answers;
    // The vector comes as a parameter and not as a capture: a coroutine keeps its parameters in
    // its own frame, but captures stay in the lambda object.
    auto ask = [](std::vector<bool>& given) -> Task<> { given.push_back(co_await Ask("ConfirmEndTurnPopup")); };
    for (const char* button : {"Yes", "No"}) {
        Tasks::Start(nullptr, ask(answers));
        Wait("ConfirmEndTurnPopup");
        Run(0.5f);
        // The second tap meets a question already answered, and must not add another answer or
        // change the first.
        for (int tap = 0; tap < 2; tap++) Tap(std::string("ConfirmEndTurnPopup/Panel/Content/") + button);
        Gone("ConfirmEndTurnPopup", 1);
        Run(0.1f);
    }
    EXPECT_THAT(answers, testing::ElementsAre(true, false));
}

} // namespace
