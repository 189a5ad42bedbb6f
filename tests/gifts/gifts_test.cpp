// Gifts from whoever gives them: what they bring, that they are seen, and that each comes once, whatever happens.

#include "app/amount_counter.h"
#include "app/popup_manager.h"
#include "core/game_test.h"
#include "core/resource_definition.h"
#include "core/resources_manager.h"
#include "engine/json.h"
#include "engine/ui/scroll_view.h"
#include "gifts/daily_reward_manager.h"
#include "gifts/gift_manager.h"
#include "gifts/gift_popup.h"
#include "gifts/gifts_messages_manager.h"
#include "platform/local/local_backend.h"
#include "platform/local/local_phone.h"
#include "platform/platform.h"
#include "services/authorization_manager.h"

// Gives gifts through the manager, quests, the local backend and the daily reward, and checks what
// reaches the account and what is shown. SetClock decides what time the game believes it is, while
// Run only lets frames pass, so waits of a day are made by setting the clock. Kill followed by
// StartGame or EnterCity reloads the account, which shows whether a gift was saved and is not
// given twice. A callback passed to EnterCity prepares the account before the city is entered.
class GiftsTest : public GameTest {
protected:
    // The time source is shared by the whole program, so a clock left behind would hold for the
    // tests that follow.
    ~GiftsTest() override { Calendar::SetSource(nullptr); }

    static void SetClock(std::string_view date) {
        // The date is parsed once and kept by value, so the clock stands still until it is set
        // again. Dates are written month first.
        Calendar::SetSource([now = ParseDate(date)] { return now; });
    }

    static float Tokens() { return ResourcesManager::Instance()->gachaCoinDefinition->GameStateAmount(); }
};

TEST_F(GiftsTest, BringWhatTheySay) {
    EnterCity();
    auto& account = Account();
    GiftManager::Gift({"coin", "coin", 30});
    EXPECT_EQ(account.Gold, 30);
    GiftManager::Gift({"resource", "GachaCoin", 2}, false); // nobody is on the road
    EXPECT_EQ(Tokens(), 2);
    account.unlockedSkinDictonary["headgear_ghost"].styleIndexUnlocks = {1};
    GiftManager::Gift({"stylist", "headgear_ghost"});
    EXPECT_EQ(account.unlockedSkinDictonary["headgear_ghost"].styleIndexUnlocks, std::vector{1}); // its colours stay
    GiftManager::Gift({"character", "paladin"});
    EXPECT_TRUE(account.PaladinUnlocked);

    // A gift is refused when its type is unknown, even with a known id such as "coin", and also
    // when its type is known but the id is not one it can give. The warrior belongs to the second
    // kind.
    for (GiftableItemDefinition unknown : {GiftableItemDefinition{"resource", "Soap"},
                                           {"stylist", "crown"},
                                           {"character", "none"},
                                           {"character", "warrior"},
                                           {"money", "coin"}}) {
        GiftManager::Gift(unknown);
        // The message is the same for these types and names only the itemId. Comparing the whole
        // list also proves that one error was logged, not several.
        EXPECT_EQ(TakeErrors(), std::vector{"Resource Gift not found. ID: " + unknown.itemId});
        GiftPopup::Show({unknown}); // has nothing to show
        Gone("GiftPopup", 1);
    }
}

TEST_F(GiftsTest, AHatComesInACapsule) {
    EnterCity([](GameState& account) {
        account.TownHallUpgrades.PurchasedUpgrades = {38620}; // the tavern
        account.QuestsState.ProgressQuests = {{"Quest_OneHP", 1}};
    });
    Tap("Hud/Bar/Tavern");
    Run(1);
    Find("TavernPanel/List").Get<ScrollView>()->SetVerticalPosition(0); // what is finished comes last
    Run(0.1f);
    Wait("\"Tiny Moustache\"");
    Tap("\"Collect\"");
    Run(1);
    Tap("GiftPopup/Prize");
    Run(2);
    Tap("\"Continue\"");
    Gone("GiftPopup");
    Kill();
    StartGame();
    // Read after a restart, so the unlock must have been saved. The key has to match letter for
    // letter, odd spelling included.
    EXPECT_TRUE(Account().unlockedSkinDictonary.Contains("face_accesory_Moustach_small"));
}

TEST_F(GiftsTest, WhatTheServerSendsComesOnce) {
    StartGame();
    Json gift{{"itemId", "coin"}, {"rewardType", "coin"}, {"amount", 70}, {"gameState", true}, {"giftID", "thanks"}};
    // The same giftID is sent and fetched twice, and the count below must stay at one.
    for (int times = 0; times < 2; times++) {
        LocalBackend::SendGift(AuthorizationManager::PlayerId(), gift);
        GiftsMessagesManager::Instance()->CheckForGiftMessages();
        Run(1);
    }
    EXPECT_EQ(GiftsMessagesManager::Instance()->GetMessageGiftCount(), 1);
    Kill();

    EnterCity();
    Tap("Around/Gifts");
    // The gold must be saved by the tap itself, because nothing runs between it and the end of the
    // game.
    Kill(); // before anything of it is seen
    EnterCity();
    EXPECT_EQ(Account().Gold, 70);
    EXPECT_FALSE(Find("Around/Gifts").IsActiveInTree());
    // The id is still known after the gift was claimed and the game restarted, so a late repeat is
    // turned down.
    EXPECT_FALSE(GiftsMessagesManager::Instance()->TryAddMessageGift({"coin", "coin", 70, false, true, "thanks"}));
}

TEST_F(GiftsTest, TheWaterBringsOneADay) {
    SetClock("05/04/2027 10:00:00");
    // With no claim on record the first gift is due at once, without a day's wait.
    EnterCity([](GameState& account) { account.lastDailyRewardClaimTime = ""; });
    Wait("DailyRewardPopup"); // by itself
    Run(2);
    // Gives the time from now to the first planned notification; at(0) throws if none is planned.
    auto reminder = [] {
        return static_cast<LocalNotifications&>(*Platform::Get().notifications).Scheduled().at(0).time -
               Calendar::UtcNow();
    };
    Application::ChangeFocus(false); // without having taken it
    // While a gift lies unclaimed the reminder comes after half an hour; once it is collected, it
    // comes when the next one is due.
    EXPECT_EQ(reminder(), 30min);
    Application::ChangeFocus(true);
    Tap("DailyRewardPopup/Panel/Content/Collect");
    EXPECT_EQ(reminder(), 24h);
    Kill();
    const struct {
        const char* date;
        bool isReady;
    } visits[]{{"05/05/2027 09:59:59", false}, {"05/05/2027 10:01:00", true}};
    // Claimed at 10:00:00, so 23:59:59 later is too early and 24:01:00 later is enough. Nothing is
    // collected on these visits, hence the gold and the index stay as the first day left them.
    for (auto& [date, isReady] : visits) {
        SetClock(date);
        StartGame();
        EXPECT_EQ(Account().Gold, 50);
        EXPECT_EQ(Account().dailyRewardIndexToClaim, 1);
        Tap("TapToStart");
        Wait("ShrinePanel");
        Run(3);
        EXPECT_EQ(PopupManager::Instance()->ArePopupsOpen(), isReady);
        Kill();
    }
}

// A computer may sleep without a word to its windows.
TEST_F(GiftsTest, TheWaterBringsThemThroughASleepNobodyTellsOf) {
    SetClock("05/04/2027 10:00:00");
    EnterCity();
    Run(5);
    // The clock jumps by 26 hours without a pause or a change of focus, so the running game has to
    // notice the new day by itself.
    SetClock("05/05/2027 12:00:00");
    Wait("Content/Collect"); // in a dialog that opens by itself
    Run(1);
    Tap("Content/Collect");
    EXPECT_EQ(Account().dailyRewardIndexToClaim, 1);
}

TEST_F(GiftsTest, AClockThatWasAheadHoldsThemBackForADay) {
    SetClock("05/04/2028 10:00:00");
    EnterCity();
    Kill();
    // The last time on record lies a year ahead. The first visit with the earlier clock starts the
    // wait afresh: 23 hours after it nothing is due, 24 hours after it the gift is.
    for (auto [date, isReady] :
         {std::pair{"05/04/2027 10:00:00", false}, {"05/05/2027 09:00:00", false}, {"05/05/2027 10:00:00", true}}) {
        SetClock(date);
        StartGame();
        Tap("TapToStart");
        Wait("ShrinePanel");
        Run(3);
        EXPECT_EQ(PopupManager::Instance()->ArePopupsOpen(), isReady) << date;
        Kill();
    }
}

TEST_F(GiftsTest, TheWaterBringsThemToASleepingPhoneToo) {
    SetClock("05/04/2027 10:00:00");
    EnterCity();
    Tap("Around/DailyGifts");
    Wait("DailyRewardPopup");
    Run(1);
    // A new account has to wait a day for its first gift, so the dialog can be opened but offers
    // nothing to collect.
    EXPECT_FALSE(Find("Content/Collect").IsActive());
    Wait("\"Next\"");
    App::Pause(true);
    // Exactly 24 hours pass with the dialog open, which must turn from "Next" to "Today" without
    // being reopened.
    SetClock("05/05/2027 10:00:00");
    App::Pause(false);
    Run(3);
    Wait("\"Today\"");
    Tap("Content/Collect");
    EXPECT_EQ(Account().Gold, 50);
    auto& counter = *Find("Purse/Gold/Counter").Get<AmountCounter>();
    // 80 steps of 0.05 make 4 seconds. The account holds 50 from the start of the flight, so a
    // counter that showed the total and then added the coins would pass 50 on the way.
    for (int moment = 0; moment < 80; moment++) { // the coins fly there
        Run(0.05f);
        EXPECT_LE(counter.Shown(), 50);
    }
    EXPECT_EQ(counter.Shown(), 50);
}

TEST_F(GiftsTest, OneThatWaitedThroughASleepIsTheOnlyOneOfItsDay) {
    SetClock("05/04/2027 10:00:00");
    EnterCity([](GameState& account) { account.lastDailyRewardClaimTime.clear(); });
    Wait("Content/Collect");
    Run(1);
    App::Pause(true);
    SetClock("05/06/2027 10:00:00");
    App::Pause(false);
    Tap("Content/Collect");
    Run(1);
    EXPECT_EQ(Account().dailyRewardIndexToClaim, 1);
    // The time of collecting is kept, not the time the gift fell due, so the two days slept
    // through do not leave a second gift to claim.
    EXPECT_EQ(Account().lastDailyRewardClaimTime, "05/06/2027 10:00:00");
}

TEST_F(GiftsTest, TheLastDayBringsTheSorcerer) {
    EnterCity();
    auto& daily = *DailyRewardManager::Instance();
    for (int day = 0; day < 7; day++) {
        EXPECT_FALSE(Account().sorcererUnlocked);
        // Marking does not ask the clock, so seven days can be claimed in a row. The check before
        // it proves that the sorcerer comes with the seventh and no sooner.
        EXPECT_EQ(daily.MarkIndexAsClaimed(), ClaimRewardResult::CLAIMED);
    }
    EXPECT_TRUE(Account().sorcererUnlocked);
    EXPECT_EQ(daily.MarkIndexAsClaimed(), ClaimRewardResult::NO_MORE_REWARDS);
    EXPECT_EQ(Account().Gold, 150);
    EXPECT_EQ(Tokens(), 5);
}

TEST_F(GiftsTest, WhoMissedTheSorcererGetsHimAfterwards) {
    for (int visit = 0; visit < 2; visit++) {
        // The index counts from 0, so 7 lies just past the last day: everything was claimed, yet
        // the sorcerer is still locked.
        EnterCity([](GameState& account) { account.dailyRewardIndexToClaim = 7; });
        EXPECT_TRUE(Account().sorcererUnlocked);
        EXPECT_FALSE(Find("Around/DailyGifts").IsActiveInTree());
        // The first visit unlocks him and shows it; on the second he is already in the save, so
        // nothing opens.
        EXPECT_EQ(PopupManager::Instance()->ArePopupsOpen(), visit == 0);
        Kill();
    }
}

TEST_F(GiftsTest, TheServerIsAskedEveryFiveMinutes) {
    SetClock("05/04/2027 10:00:00");
    StartGame();
    int calls = 0;
    // Stands in for the server's answer and counts the requests. It is set after StartGame, so a
    // request made during the start is not counted.
    static_cast<LocalBackend&>(*Platform::Get().backend).Provide("ClaimGifts", [&](auto&, auto&) {
        calls++;
        return Json::array();
    });
    auto& gifts = *GiftsMessagesManager::Instance();
    // Less than five minutes brings no request, and five minutes exactly brings one. A clock set
    // back brings one at once; otherwise the game would stay silent until the old time came round
    // again.
    for (auto [date, expected] : {std::pair{"05/04/2027 10:04:59", 0},
                                  {"05/04/2027 10:05:00", 1},
                                  {"05/03/2027 10:00:00", 2}}) { // the clock was set back
        SetClock(date);
        gifts.CheckForMessageGiftIfNecessary();
        Run(0.1f);
        EXPECT_EQ(calls, expected) << date;
    }
}
