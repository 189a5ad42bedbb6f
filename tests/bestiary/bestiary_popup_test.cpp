// Who's Who, as a player turns its pages.
#include "bestiary/bestiary_popup.h"

#include "app/popup_manager.h"
#include "bestiary/bestiary_adventure_tab_content.h"
#include "bestiary/bestiary_manager.h"
#include "city/chat_bubble.h"
#include "classes/class_scriptable.h"
#include "classes/class_upgrades.h"
#include "classes/skill_preview_popup.h"
#include "core/game_events.h"
#include "core/game_test.h"
#include "core/quest_events.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/texture.h"
#include "engine/scenes.h"
#include "engine/script/names.h"
#include "engine/ui/label.h"

namespace {

// The book is worked as a player would, through taps on object paths and on quoted label texts, so
// those names and texts are part of what is checked. What has been met is raised as quest events
// and not written into the account.
class BestiaryPopupTest : public GameTest {
protected:
    // A test that passes no meet goes on with what the account already holds. That matters after
    // Kill: seeding again would raise the kills anew and hide whether the first visit had been
    // saved.
    void OpenBook(const std::function<void()>& meet = nullptr) {
        EnterCity([&](GameState&) {
            if (meet) meet();
        });
        Tap("Around/Book");
        Run(1);
    }
    // The enemy is made known first and its kills are counted afterwards, one event for each. With
    // kills left at 0 it is met but not beaten.
    static void Meet(const std::string& enemy, int kills = 0) {
        auto& moments = *QuestEvents::Instance();
        moments.OnMonsterAcknowledged.Raise(enemy, Calendar::Now());
        for (int i = 0; i < kills; i++) moments.OnMosterKilled.Raise(enemy);
    }
    // A substring is enough, so "2 damage (fire)" is found in the middle of a longer sentence.
    static bool Says(const std::string& words) {
        return std::ranges::any_of(Scenes::FindAll<Label>(),
                                   [&](auto* label) { return label->text.find(words) != std::string::npos; });
    }
    // Find's result is dereferenced unchecked, so the snail needs an entry in the account before
    // this is called. Call it anew after a restart instead of keeping the reference, which belongs
    // to the account loaded before.
    static auto& Snail() {
        auto& zones = Account().BestiaryGameState.BestiaryAdventureZonesGameState;
        return *zones.EnemiesDatabaseByEnemyIDMap.Find("MossSnail");
    }
};

TEST_F(BestiaryPopupTest, AStoryPaysOnceWhateverHappens) {
    OpenBook([] { Meet("MossSnail", 12); });
    // Gold is read once the city stands, so the check below measures the difference and doesn't
    // depend on what a new account starts with.
    float gold = Account().Gold;
    Tap("\"Moss Snail\"");
    Run(1);
    EXPECT_TRUE(Snail().HasSeenEnemySheet);
    Tap("\"Collect\"");
    // The gold has to be booked and saved by the tap itself. If it came with the unwrapping, a
    // player who leaves here would lose it; if only the gold were saved and not the mark on the
    // story, the story would pay again.
    Kill(); // before the gift is unwrapped

    OpenBook();
    EXPECT_EQ(Account().Gold, gold + 100);
    Tap("\"Moss Snail\"");
    Run(1);
    // Tap throws when it finds nothing to tap, which shows that the story is no longer on offer
    // after the restart.
    EXPECT_THROW(Tap("\"Collect\""), std::exception);
    Tap("EnemySheet/Content/Next");
    Run(0.2f);
    EXPECT_NO_THROW(Find("\"Level 2\""));
    EXPECT_NO_THROW(Find("\"34/34\"")) << "what it has on the second map";
    PressKey(Key::Back); // to the list, not out of the book
    Run(0.2f);
    // The sheet is hidden and not destroyed, so Find still returns it and the test has to ask
    // whether it is active.
    EXPECT_FALSE(Find("EnemySheet").IsActive());
}

TEST_F(BestiaryPopupTest, MarksOnlyWhatCanBeLookedAt) {
    EnterCity([](GameState& account) {
        account.TownHallUpgrades.PurchasedUpgrades = {5102}; // the way to the Patch: the Cellar is known
        Meet("JamGhoul");
    });
    // The ghoul has been met, yet it must not raise the mark. The snail below turns the same
    // question to true, which proves that this false is not simply the answer to everything.
    EXPECT_FALSE(BestiaryAdventureTabContent::HasPendingChanges());
    Meet("MossSnail");
    EXPECT_TRUE(BestiaryAdventureTabContent::HasPendingChanges());
}

TEST_F(BestiaryPopupTest, TellsWhatWasLookedAt) {
    std::vector<std::vector<std::string>> visits;
    struct Listener : Referable {
        // A local class can't use the variables of the function around it, hence the pointer that
        // is set by hand after the declaration.
        std::vector<std::vector<std::string>>* visits;
        void OnClosed(const OnBestiaryPanelClosedEvent& event) {
            // The log is copied while the event is being handled, so the test doesn't depend on
            // how long the tracker lives.
            visits->push_back(event.BestiaryActivityTracker->ActivityLog);
        }
    } listener;
    listener.visits = &visits;
    OpenBook([] {
        Meet("MossSnail");
        QuestEvents::Instance()->OnItemAcknowledged.Raise(1, Calendar::Now());
    });
    // It has to be in place before the first close: one entry is added per close, and two closes
    // are expected below.
    Game().persistentEventSystem.AddEventListener(&listener, &Listener::OnClosed);
    Tap("\"Moss Snail\"");
    Run(1);
    Tap("EnemySheet/Content/Back");
    for (auto* tab : {"Tabs/Heroes", "Tabs/Cards", "Tabs/Perks", "Tabs/Pets"}) {
        Run(0.5f);
        Tap(tab);
    }
    Run(0.5f);
    Tap("BestiaryPopup/Panel/CloseButton");
    Run(1);
    Tap("Around/Book");
    Run(1);
    Tap("BestiaryPopup/Panel/CloseButton");
    Run(1);
    ASSERT_EQ(visits.size(), 2u);
    // The tap on Heroes yields two entries. The page shows its first class while it is being
    // built, so "Opened Class Info: WARRIOR" stands before the entry of the tab itself, though no
    // hero was tapped.
    EXPECT_THAT(visits[0],
                testing::ElementsAre("Opened Tab: BestiaryAdventureTabContent", "Opened Extra NPC Info: MossSnail",
                                     "Opened Class Info: WARRIOR", "Opened Tab: BestiaryClassesTabContent",
                                     "Opened Tab: BestiaryItemsTabContent", "Opened Tab: BestiaryPerksTabContent",
                                     "Opened Tab: BestiaryPetsTabContent"));
    // The second visit starts with an empty log: nothing of the first may be carried over, and the
    // tab that opens by itself is the one entry.
    EXPECT_THAT(visits[1], testing::ElementsAre("Opened Tab: BestiaryAdventureTabContent"));
    // The qualified name picks PlayerTest's own Kill. StartGame then loads the account without
    // entering the city, so the mark can come from nowhere but the save.
    PlayerTest::Kill();
    StartGame();
    EXPECT_TRUE(Snail().HasSeenEnemySheet);
}

TEST_F(BestiaryPopupTest, ExplainsTheSkillOfEveryHero) {
    OpenBook();
    Tap("Tabs/Heroes");
    Run(1);
    auto heroes = BestiaryManager::Instance()->AllClassesInBestiaryData();
    ASSERT_EQ(heroes.size(), 8u);
    // One set for each skill level, used as the index below. No single hero has to say all of a
    // set; the texts are gathered over the eight dialogs.
    const std::set<std::string> numbers[]{
        {"0/26", "at most 1 a turn", "0/10", "2 damage (fire)", "adds 1% fury", "20% more HP"},
        {"0/22", "at most 2 a turn", "0/12", "4 damage (fire)", "adds 2% fury", "30% more HP"}};
    for (int level : {0, 1}) {
        std::set<std::string> left;
        std::set<std::string> told;
        for (auto& hero : heroes) {
            // The arrow binds more tightly than .*, so Of(...)->skillLevel yields a pointer to a
            // member first, which is then applied to ArmoryUpgrades. All heroes get the level
            // before the first dialog opens.
            Account().ArmoryUpgrades.*ClassUpgrades::Of(hero->Class)->skillLevel = level;
            // These are the dialogs that have to turn up. Each one that opens is struck off, so a
            // name that remains belongs to a hero whose skill showed a different dialog.
            left.insert(SkillPreviewPopup::NameFor(hero->Class, level));
        }
        for (size_t i = 0; i < heroes.size(); i++) {
            // Tiles are taken by position, and at() throws if there are fewer tiles than heroes.
            Tap(NumberedPath(*Find("Heroes/Classes").Children().at(i)));
            Run(0.5f);
            Tap("Skill/More");
            Run(1);
            auto dialogs = PopupManager::Instance()->AllActivePopups();
            // The book and the dialog on top of it. The newest comes first, so front() is the
            // dialog.
            ASSERT_EQ(dialogs.size(), 2u);
            std::string dialog = dialogs.front()->GetObject().name;
            left.erase(dialog);
            for (auto& number : numbers[level])
                if (Says(number)) told.insert(number);
            Tap(dialog + "/Panel/Close");
            Run(1);
        }
        EXPECT_THAT(left, testing::IsEmpty());
        EXPECT_EQ(told, numbers[level]);
    }
}

TEST_F(BestiaryPopupTest, TellsWhereAFoeIsMetFromNowOn) {
    OpenBook([] {
        for (auto* enemy : {"Magpie", "Dummy"}) Meet(enemy);
    });
    // Opens the page of a foe, puts what it says into one line and goes back to the list, so that
    // it can be called again at once. The two additions depend on whether their part of the page
    // is active.
    auto page = [&](const std::string& name) {
        Tap('"' + name + '"');
        Run(1);
        auto read = [&](const char* label) {
            return Find("EnemySheet/Content/" + std::string(label)).Get<Label>()->text;
        };
        auto shown = read("Land/Name") + ", " + read("Level") + ", " + read("Life/Text");
        if (Find("EnemySheet/Content/Times").IsActive()) shown += ", other times";
        if (Find("EnemySheet/Content/StoriesTitle").IsActive()) shown += ", stories";
        Tap("EnemySheet/Content/Back");
        Run(0.5f);
        return shown;
    };
    EXPECT_EQ(page("Cork Dummy"), "The Doorstep, Level 1, 14/14");
    EXPECT_EQ(page("Masked Magpie"), "The Broken Wall · Morning, Level 1, 36/36, other times, stories");
    // Changed while the book stays open, so the page has to work out land and level when it is
    // opened. The same foe moves from Level 1 with 36 life to Level 6 with 89, and the other times
    // vanish.
    Account().thiefUnlocked = true;
    EXPECT_EQ(page("Masked Magpie"), "The Long Clock · Dawn, Level 6, 89/89, stories");
}

TEST_F(BestiaryPopupTest, LeavesNothingBehindHoweverOftenItOpens) {
    OpenBook([] { Meet("MossSnail"); });
    // The objects are counted while the book is closed, the textures after it has been opened
    // again. Each visit ends with the book open, which is where the next one begins.
    auto visit = [&] {
        Tap("\"Moss Snail\"");
        Run(0.5f);
        Tap("EnemySheet/Content/Back");
        Run(0.5f);
        for (auto* tab : {"Heroes", "Cards", "Perks", "Pets"}) {
            Tap("Tabs/" + std::string(tab));
            Run(0.2f);
            DrawFrame();
        }
        Tap("BestiaryPopup/Panel/CloseButton");
        Run(1);
        size_t objects = 0;
        for (auto* root : Scenes::Roots())
            objects += size_t(std::ranges::count_if(root->GetAllInChildren<Transform>(true), [](auto* each) {
                return !each->GetObject().template GetInParents<ChatBubble>(); // the neighbours talk as they like
            }));
        Tap("Around/Book");
        Run(1);
        return std::pair(objects, TexturePool::Out());
    };
    // The first visit isn't measured, because things that are made once and then kept would look
    // like a leak. The second is the measure; after three more, the sixth has to match it in both
    // numbers.
    visit();
    auto before = visit();
    for (int i = 0; i < 3; i++) visit();
    EXPECT_EQ(visit(), before);
}

TEST_F(BestiaryPopupTest, BearsTheClumsiestPlayer) {
    OpenBook([] {
        for (auto* enemy : {"MossSnail", "PantryAnt", "Thistlebur"}) Meet(enemy, 11);
        for (auto& [id, item] : Account().BestiaryGameState.BestiaryItemsGameState.ItemsStateByItemID)
            item.IsKnown = true;
    });
    PlayRestlessly(5, 30);
}

} // namespace
