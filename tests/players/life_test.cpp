// A life: somebody plays the game from an empty folder on, by touch, day after day. He follows the hand, builds what
// he can pay, collects what is given, takes up each class and mode as it opens, leaves runs and comes back, and now
// and then his phone ends the game. After every step he checks his own sums and his memory against the game.
//
// LIVES, RUNS and SEED in the environment make it long or different; see docs/scripts.md.
#include <regex>

#include "app/popup_manager.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "bestiary/bestiary_grid_item.h"
#include "city/armory_ui.h"
#include "city/change_class_button.h"
#include "city/city_feature.h"
#include "city/city_manager.h"
#include "city/city_town_hall_ui.h"
#include "city/city_ui.h"
#include "city/class_grid.h"
#include "city/notification_icons.h"
#include "city/resource_trades.h"
#include "classes/class_scriptable.h"
#include "core/game_test.h"
#include "core/random_extensions.h"
#include "engine/draw/screen.h"
#include "engine/json.h"
#include "engine/script/names.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "items/inventory_slot.h"
#include "items/item.h"
#include "map/map.h"
#include "modes/challenge_item.h"
#include "modes/daily_challenge_manager.h"
#include "modes/daily_run_manager.h"
#include "overworld/select_zone_button.h"
#include "platform/local/local_backend.h"
#include "players/life_accounts.h"
#include "players/life_memory.h"
#include "services/authorization_manager.h"
#include "support/finger.h"
#include "zones/zone_manager.h"

namespace {

int LifeSetting(const char* name, int otherwise) {
    // A value that isn't a number gives 0, as atoi does, and not the default.
    auto* number = std::getenv(name);
    return number ? std::atoi(number) : otherwise;
}

// Plays one life and checks it as it goes. Live runs the whole of it: open the game, play the
// first run, then sleep, run errands, set out and play until home, again and again. Touches mostly
// go through Touch, which ends in Check, and there the sums of accounts and what memory holds are
// set against the game. Choices come from finger.chance, so the seed decides them. Stuck is thrown
// where the life can't go on; anything else is a complaint, and he plays on.
class Life : public GameTest, public testing::WithParamInterface<int> {
protected:
    enum class Mode { Story, Doorstep, Climb, Daily, Seeded, Arena, Riddle };

    Life() {
        TutorialManager::isOn = true;
        options.seed = GetParam();
        // The game reads its calendar from now, so the date moves only where this class moves it,
        // in Check and Sleep.
        Calendar::SetSource([this] { return now; });
        finger.beforeTap = [this](Object& control) { accounts.Reckon(control); };
        finger.afterFrame = [this] {
            // Frames pass during the start as well, and the books and the memory need a game that
            // is initialized.
            if (!Game().Initialized()) return;
            accounts.Watch();
            memory.Watch();
        };
    }
    // The source holds a pointer to this life and would dangle after it.
    ~Life() override { Calendar::SetSource(nullptr); }

    void Live(int runs) {
        OpenTheGame();
        // A new game starts outside the city, so the first run comes before any errand.
        PlayUntilHome();
        for (int run = 1; run <= runs; run++) {
            finger.Tell("---- run " + std::to_string(run));
            // He sleeps before the first errands whatever the chance, which brings the first
            // gifts.
            if (run == 1 || OneIn(2)) Sleep();
            RunErrands();
            SetOut();
            finger.realTurns = 1 + finger.chance.Next(3);
            PlayUntilHome();
        }
        RunErrands();
        finger.Tell("has played " + std::to_string(classesPlayed.size()) + " classes and " +
                    std::to_string(modesPlayed.size()) + " modes, and won " +
                    std::to_string(Account().zonesCompleted.size()) + " lands");
    }

    // ---- After every step

    void Check() {
        // The order counts: the screen must be at rest before dots and sums are compared, or a
        // change still under way would read as an error.
        finger.Settle();
        now += 5s;
        if (!finger.WaitUntil([] { return !StaleDot(); }, 2)) Complain(StaleDot()->Path() + " was not refreshed");
        for (auto& difference : accounts.Differences()) Complain(difference);
        for (auto& complaint : memory.Complaints()) Complain(complaint);
        for (auto& error : TakeErrors()) Complain("in the log: " + error);
    }
    static Object* StaleDot() {
        for (auto* dot : Scenes::FindAll<NotificationIconBase>(true)) {
            auto& object = dot->GetObject();
            // The parent has to be on the screen, but the dot itself may be hidden: a dot that
            // should show and doesn't is as stale as one that lingers.
            if (object.Parent()->IsActiveInTree() && object.IsActive() != dot->NotificationIconActive()) return &object;
        }
        return nullptr;
    }
    // He lives on, so that one life tells of all that it meets.
    void Complain(const std::string& complaint) {
        finger.Tell("!! " + complaint);
        // The failure isn't fatal, and the set lets the same words fail the test only once, while
        // the story tells of them each time.
        if (complaints.insert(complaint).second) ADD_FAILURE() << complaint << ", after\n" << finger.Story();
    }

    // Answers whether it was there and lit.
    bool Touch(const Object* object) {
        // The object may be a label inside a button, so the control that it belongs to decides
        // whether it is lit. Without a control it is tapped as it is. A false answer means that
        // nothing was checked either.
        auto* control = object ? object->GetInParents<Selectable>() : nullptr;
        if (!object || (control && !control->IsUsable()) || !finger.Tap(*object)) return false;
        Check();
        return true;
    }
    bool Touch(std::string_view name, const Object* below = nullptr) { return Touch(Finger::Find(name, below)); }
    bool Choose(std::string_view name) { return Finger::Dialog() && Touch(name, &Finger::Dialog()->GetObject()); }
    void Insist(std::string_view name) {
        if (!Touch(name)) throw Finger::Stuck(std::string(name) + " can't be touched");
    }

    bool OneIn(int cases) { return finger.chance.Next(cases) == 0; }
    static bool IsIn(std::string_view scene) { return Scenes::Active().name == scene; }

    // ---- The phone

    void OpenTheGame() {
        Start();
        if (!finger.WaitUntil([] { return Game().Initialized(); }, 60)) throw Finger::Stuck("the game doesn't start");
        Check();
        Insist("TapToStart");
    }

    void Restart() {
        bool isKilled = !OneIn(3);
        finger.Tell(isKilled ? "the game is killed" : "closes the game");
        // Has to come before the game goes down, because BreaksOff needs the scene alive to forget
        // its unfinished lessons.
        memory.BreaksOff();
        if (isKilled) PlayerTest::Kill();
        else Quit();
        OpenTheGame();
    }

    // Now, or by scrolling.
    static bool CanBeSeen(const Component& part) {
        auto& object = part.GetObject();
        if (!object.GetRect() || CanvasGroup::AlphaOf(object) <= 0) return false;
        Rect place = object.GetRect()->WorldBounds();
        return place.Size().x > 0 && (object.GetInParents<ScrollView>() || place.Overlaps({vec2(0), Screen::Size()}));
    }
    // Texts, pictures and dead buttons, without what tells the time.
    static std::multiset<std::string> Sight(const Object& screen) {
        // Takes out "12:30", "5h" and "3 m", but keeps "10 minutes", where no word ends after the
        // m.
        static const std::regex time(R"(\d+(:\d\d| ?[hms]\b))");
        // A multiset, since several parts can share a path and a look, and it matters how many
        // there are.
        std::multiset<std::string> sight;
        auto note = [&](const Component& part, const std::string& look) {
            auto path = part.GetObject().Path();
            // The server is asked for gifts when the game starts, and rumours are heard on entering a map.
            bool isNews = path.find("/Gifts") != path.npos || path.find("/Rumours") != path.npos;
            if (!isNews && CanBeSeen(part)) sight.insert(path + ": " + look);
        };
        for (auto* label : screen.GetAllInChildren<Label>())
            if (label->color.a > 0 && !std::regex_search(label->text, time)) note(*label, label->text);
        for (auto* picture : screen.GetAllInChildren<Image>())
            if (picture->color.a > 0) note(*picture, picture->sprite.Name());
        for (auto* control : screen.GetAllInChildren<Selectable>())
            if (!control->IsInteractable()) note(*control, "dead");
        return sight;
    }

    // A restart changes nothing that can be seen: whatever it does change was not refreshed.
    void RestartAndCompare(std::string_view screen, const std::function<bool()>& comeBack) {
        finger.Wait(4); // counters and hints come to rest
        if (Finger::Dialog() || Finger::Lesson()) return;
        auto before = Sight(Find(screen));
        EXPECT_FALSE(before.empty());
        Restart();
        // Without the way back to the same screen there is nothing to set beside the first sight.
        if (!comeBack()) return;
        finger.Wait(4);
        auto after = Sight(Find(screen));
        std::vector<std::string> gone, come;
        // Both sets are sorted, which set_difference needs. A label that goes from 50 to 60 comes
        // out as one line gone and one line come.
        std::ranges::set_difference(before, after, std::back_inserter(gone));
        std::ranges::set_difference(after, before, std::back_inserter(come));
        std::string changes;
        for (auto& each : gone) changes += "\n    - " + each;
        for (auto& each : come) changes += "\n    + " + each;
        if (!changes.empty()) Complain("a restart changes what is seen:" + changes);
    }

    // A night passes, with the game closed or asleep. Sometimes the server has sent something meanwhile.
    void Sleep() {
        finger.Tell("sleeps");
        // Must be said before the clock moves, as the next Check may already miss the hero.
        for (auto* hero : Account().HeroesUnderWay()) // the league's week may come to an end
            if ((*hero)->Kind() == RunKind::Arena && Account().arenaState.isRanked) memory.Expires((*hero)->id);
        bool isAwaited = giftsSent == 0 || OneIn(2);
        if (isAwaited) SendGifts();
        App::Pause(true);
        // More than a day, so that the date changes whatever the hour was.
        now += 25h;
        App::Pause(false);
        Check();
        // Gifts are fetched as the game starts, so a night that brought some ends in a restart,
        // without comparing what is seen.
        if (isAwaited) Restart();
        else RestartInTheCity();
    }

    // Enough to see all of the city within a few runs.
    void SendGifts() {
        auto send = [&](const char* type, const char* id, int amount, bool toAccount) {
            // The running number keeps the messages of different nights apart, though their
            // amounts are the same.
            GiftMessage gift{id, type, amount, false, toAccount, "gift " + std::to_string(++giftsSent)};
            LocalBackend::SendGift(AuthorizationManager::PlayerId(), Json::parse(ToSaveText(gift)));
        };
        send("coin", "coin", 1500, true);
        send("resource", "Wood", 120, true);
        send("resource", "Stone", 90, true);
        send("coin", "coin", -500, true); // by mistake
        send("coin", "coin", 7, false);
        // Kept apart because the gold in the gift dialog is booked to the account as a whole;
        // CollectGifts passes this part on to the waiting hero.
        goldForTheRun += 7;
    }

    // ---- The city

    // Follows the hand, takes what is given and closes the rest. Answers whether he is still in the city then.
    bool Calm() {
        for (int steps = 0; IsIn("City") && (Finger::Lesson() || Finger::Dialog()); steps++) {
            // A limit against dialogs that keep coming back, which would otherwise hang the test.
            if (steps > 100) throw Finger::Stuck("the city doesn't calm down");
            if (Finger::Lesson()) finger.FollowLesson();
            else if (Finger::DialogName() == "ChooseYourNamePopup") TakeAName();
            else if (Choose("Collect") || Choose("Close") || Choose("CloseButton")) continue;
            else finger.Answer();
            // Not reached after a Choose that worked, which has checked already.
            Check();
        }
        return IsIn("City");
    }
    void TakeAName() {
        if (Finger::DialogName() != "ChooseYourNamePopup") return;
        Choose("Content/Name");
        finger.Type("Crumb");
        Check();
        Choose("Take");
    }

    static std::string OpenTab() { return CityManager::Instance()->UI().CurrentOpenFeature()->name; }
    static bool IsBuilt(const std::string& tab) {
        return CityDefinitionScriptable::IsOpen(*Definitions::Find<CityFeatureDefinition>("CityFeatures/" + tab));
    }
    bool Visit(const std::string& tab) {
        if (!Calm()) return false;
        if (OpenTab() == "Stylist") Insist("StylistPanel/Safe/Close");
        if (OpenTab() != tab && IsBuilt(tab)) Insist("Bar/" + tab);
        if (!Calm()) return false;
        // A lesson may have opened the stylist on the way, so this closes it and tries once more.
        // False means that the tab isn't built or the city was left.
        return OpenTab() == tab || (OpenTab() == "Stylist" && Visit(tab)); // where a lesson has led
    }

    // In any order, and never all of them: much must count without its panel being opened.
    void RunErrands() {
        using Errand = void (Life::*)();
        std::vector<Errand> errands{&Life::Build,       &Life::Build,        &Life::Grind,       &Life::Arm,
                                    &Life::ClaimQuests, &Life::GoToTheStall, &Life::ReadWhosWho, &Life::DressUp};
        CollectGifts();
        while (!errands.empty()) {
            auto errand = errands.begin() + finger.chance.Next(int(errands.size()));
            // Build stands in the list twice and is never skipped; any other errand is left out
            // one time in three.
            if (*errand == &Life::Build || !OneIn(3)) (this->**errand)();
            errands.erase(errand);
            if (OneIn(2)) Visit("Shrine");
            if (OneIn(4)) RestartInTheCity();
        }
    }

    void RestartInTheCity() {
        if (!Calm() || OpenTab() == "Armory" || OpenTab() == "Stylist") return; // these keep what was selected
        // The tab is noted before the restart, as Visit has to bring him back to the same one for
        // the comparison to hold.
        RestartAndCompare("Town/Hud", [this, tab = OpenTab()] { return Visit(tab); });
    }

    void CollectGifts() {
        if (!Visit("Shrine")) return;
        if (Finger::Find("DailyGifts/News") && Touch("Around/DailyGifts") && !Calm()) return;
        if (!Finger::Find("Around/Gifts") || (giftsTaken && OneIn(2))) return;
        giftsTaken = true;
        // Moves the hero's gold ahead of the dialog, whose whole sum is booked to the account when
        // it is tapped. With nobody waiting, the sums leave it with the account.
        if (auto hero = Account().currentDeravState; hero && goldForTheRun > 0) {
            accounts.PassOn({{"gold", goldForTheRun}}, hero->id);
            memory.MayChange(hero->id);
        }
        goldForTheRun = 0;
        Insist("Around/Gifts");
    }

    // The first of its kind in which that button is lit.
    template <class Row> static Object* Lit(std::string_view button) {
        // A row's button may be there but dead, so the search goes on to the next row. Null makes
        // Touch answer false, which ends the loop in Build.
        for (auto* row : Scenes::FindAll<Row>())
            if (auto* found = row->GetObject().FindBelow(button))
                if (found->template Get<Selectable>()->IsUsable()) return found;
        return nullptr;
    }

    void Build() {
        // Looks anew in each round, since a purchase can leave the next one too dear or open
        // another.
        while (Visit("TownHall") && Touch(Lit<TownHallUpgradeItem>("Build")))
            if (!IsIn("City")) PlayUntilHome(); // a new way is shown on the story map
    }

    void Grind() {
        if (!Visit("Refinery")) return;
        for (auto* row : Scenes::FindAll<ResourceTradeRow>()) {
            // The taps for the amount go past Touch and its Check, as nothing is booked before
            // Yes.
            int amount = dynamic_cast<ResourceRefinementCoins*>(row) ? 2 : 12;
            while (amount-- > 0) finger.Tap("More", &row->GetObject());
            if (Touch("Go", &row->GetObject())) Choose("Yes");
        }
    }

    void Arm() {
        if (!Visit("Armory")) return;
        TakeAnyClass();
        for (auto* tile : Scenes::FindAll<ArmoryUpgradeItem>())
            if (tile->State() == UpgradeItemState::Unlocked && OneIn(2) && Touch(&tile->GetObject()))
                Touch("ArmoryPanel/Buttons/Buy");
    }

    void ClaimQuests() {
        while (Visit("Tavern")) {
            finger.Wait(3); // the rows come one by one
            if (!Touch("\"Collect\"")) return;
        }
    }

    void GoToTheStall() {
        for (auto* offer : {"Token/Claim", "Video/Claim"})
            if (Visit("Store")) Touch(offer);
        if (!Calm() || !Touch("Counter/Gumballs/Go")) return;
        if (Touch("Roll/Button")) finger.Wait(1);
        if (auto* lever = Finger::Find("LeverHint/Hand")) {
            finger.Drag(Finger::MiddleOf(*lever), Finger::MiddleOf(*Finger::Find("LeverHint/Ribbon/Title")));
            finger.WaitUntil(Finger::Dialog);
            // A drag doesn't go through Touch, so the check has to follow by hand, after the wait
            // for a dialog.
            Check();
        }
        Visit("Shrine");
    }

    void DressUp() {
        if (!Visit("Shrine") || !Touch("NewHero/DressUp")) return;
        for (int tries = 0; tries < 6 && Calm() && OpenTab() == "Stylist"; tries++) {
            // Any control may be hit, and if that closes the stylist, the loop's condition notices
            // it.
            Touch(GetRandom(finger.chance, Finger::Controls(&Find("StylistPanel"))));
            Choose("Buttons/Buy");
        }
    }

    // The pages that have a dot.
    void ReadWhosWho() {
        if (!Visit("Shrine") || !Touch("Around/Book")) return;
        for (int pages = 0; pages < 30; pages++) {
            auto foes = Scenes::FindAll<BestiaryGridItem>();
            auto news = std::ranges::find_if(foes, [](auto* foe) { return Finger::Find("News", &foe->GetObject()); });
            // If the foe has no control, Touch gets null and answers false, and the loop ends, as
            // it does when no foe has news.
            if (news == foes.end() ||
                !Touch(Finger::Controls(&(*news)->GetObject()).empty() ? nullptr
                                                                       : Finger::Controls(&(*news)->GetObject())[0]))
                break;
            if (Choose("\"Collect\""))
                while (Finger::DialogName() == "GiftPopup") Step();
            Touch("EnemySheet/Content/Back");
        }
        for (auto* tab : {"Tabs/Heroes", "Tabs/Cards", "Tabs/Perks", "Tabs/Pets"})
            if (OneIn(2)) Touch(tab);
    }

    // One that he hasn't played yet, where there is one.
    void TakeAnyClass() {
        auto classes = Game().GetDeravClassesUnlocked();
        auto* button = Scenes::FindFirst<ChangeClassButton>();
        if (classes.size() < 2 || !button || !Touch(&button->GetObject())) return;
        auto fresh = std::ranges::find_if(classes, [&](auto& each) { return !classesPlayed.contains(each->Class); });
        auto& chosen = fresh != classes.end() ? *fresh : GetRandom(finger.chance, classes);
        // Choices in the armory don't count as played, since Arm uses this method too without
        // setting out.
        if (OpenTab() == "Shrine") classesPlayed.insert(chosen->Class);
        if (!Touch('"' + chosen->localizedClassName.Text() + '"', &Scenes::FindFirst<ClassGrid>()->GetObject()))
            throw Finger::Stuck("a class can't be chosen");
    }

    void TakeAnyPet() {
        if (!Touch("Pet/Change")) return;
        for (auto* pets = Finger::Find("ShrinePanel/Pets"); pets && !Finger::Controls(pets).empty();)
            Touch(GetRandom(finger.chance, Finger::Controls(pets))); // until one closes them
    }

    // ---- Setting out

    // For a mode that he hasn't played yet, where one has opened; else by chance, mostly for the story.
    void SetOut() {
        using enum Mode;
        // Tried in order: modes not yet played, then one by chance, 5 times in 12 the story, and
        // last the story itself, which IsOpen holds to be open, so the loop ends in a run or
        // throws.
        std::vector<Mode> wishes;
        for (auto each : {Story, Riddle, Arena, Seeded, Daily, Climb})
            if (!modesPlayed.contains(each)) wishes.push_back(each);
        wishes.push_back(GetRandom(finger.chance, std::vector{Story, Story, Story, Story, Story, Doorstep, Climb, Climb,
                                                              Daily, Seeded, Arena, Riddle}));
        wishes.push_back(Story);
        for (auto wish : wishes) {
            mode = wish;
            // If Calm answers no, he has already been led out of the city, and that counts as
            // setting out.
            if (!Calm() || Enter(OneIn(3))) {
                modesPlayed.insert(mode);
                return;
            }
            // A closed mode is passed over for the next wish; only an open one has to let him in.
            if (IsOpen()) throw Finger::Stuck("a mode is open, but can't be entered");
        }
    }

    bool IsOpen() const {
        switch (mode) {
        case Mode::Story:
        case Mode::Doorstep: return true;
        case Mode::Climb: return !Account().AllTowerStates.empty();
        case Mode::Daily:
        case Mode::Seeded: return DailyRunManager::Instance()->IsFeatureUnlocked();
        case Mode::Arena: return IsBuilt("Arena");
        case Mode::Riddle: return DailyChallengeManager::Instance()->DailyChallengeActive();
        }
        return false;
    }

    // Goes on with the run that waits in the mode, or begins one. Answers whether he has left the city.
    bool Enter(bool givesUp) {
        // A break means only that the way ends here; the answer is taken at the bottom from
        // whether the city was left, not from any touch.
        switch (mode) {
        case Mode::Story:
        case Mode::Doorstep:
            if (!Visit("Shrine")) break;
            if (givesUp || mode == Mode::Doorstep) GiveUp("Run/StartAnew", {RunKind::Story, RunKind::Tutorial});
            // Giving up may bring dialogs, so the shrine is visited again to clear them before its
            // buttons are used.
            if (!Visit("Shrine")) break;
            if (Touch("Run/GoOn")) break;
            TakeAnyClass();
            if (OneIn(3)) Touch("NewHero/ReRoll");
            if (OneIn(2)) TakeAnyPet();
            Insist("NewHero/Go");
            break;
        case Mode::Climb:
            if (!Visit("EndlessTower")) break;
            if (OneIn(3)) Touch("Some/Next");
            if (givesUp) GiveUp("Some/Delete", {RunKind::Tower});
            Touch("Some/Climb");
            break;
        case Mode::Daily:
            if (Visit("Shrine") && Touch("Modes/DailyRun")) EnterBySeed(givesUp, RunKind::Daily);
            break;
        case Mode::Seeded:
            if (!Visit("Shrine") || !Touch("Modes/Seeds") || !Choose("Content/Word")) break;
            // The word stays the same until PlayUntilHome raises wordsUsed, so a seed can be
            // played again. With parameter 3 and none used it is "word3x0".
            finger.Type("word" + std::to_string(GetParam()) + "x" + std::to_string(wordsUsed));
            Check();
            if (Choose("Plant")) EnterBySeed(givesUp, RunKind::Custom);
            break;
        case Mode::Arena:
            if (!Visit("Arena")) break;
            if (givesUp) GiveUp("Run/GiveUp", {RunKind::Arena});
            if (Visit("Arena") && !Touch("Run/GoOn")) Touch(OneIn(3) ? "Start/Practice" : "Start/Ranked");
            TakeAName();
            finger.WaitUntil([] { return !IsIn("City"); }); // for an opponent
            break;
        case Mode::Riddle:
            if (!Visit("Shrine") || !Touch("Modes/Dojo")) break;
            if (auto classes = Scenes::FindAll<ChallengeClassItem>(); !classes.empty())
                Touch(&GetRandom(finger.chance, classes)->GetObject());
            if (!Touch(Lit<ChallengeItem>("Play"))) Touch(Lit<ChallengeItem>("Again"));
            break;
        }
        Check();
        return !IsIn("City");
    }

    void EnterBySeed(bool givesUp, RunKind kind) {
        TakeAName();
        if (givesUp) GiveUp("Onward/GiveUp", {kind});
        if (!Choose("Onward/GoOn")) Choose("Setout/Start");
    }

    void GiveUp(std::string_view button, const std::set<RunKind>& kinds) {
        if (!Touch(button)) return;
        // Has to stand between the two touches: the check after the first one clears all excuses,
        // and the check after Yes must find these.
        for (auto* hero : Account().HeroesUnderWay())
            if (kinds.contains((*hero)->Kind())) memory.MayChange((*hero)->id);
        Choose("Yes");
    }

    // The first land that he hasn't won; else any.
    void ChooseALand() {
        auto stones = Scenes::FindAll<SelectZoneButton>();
        std::erase_if(stones, [&](auto* stone) {
            bool isDoorstep = stone->zoneDefinition->name == "TutorialZoneDefinition";
            // In the story the doorstep is struck out, at the doorstep all else is, and on a climb
            // only what is locked.
            return !stone->Unlocked() || (mode != Mode::Climb && isDoorstep != (mode == Mode::Doorstep));
        });
        auto fresh = std::ranges::find_if(
            stones, [](auto* stone) { return !ZoneManager::IsZoneCompleted(*stone->zoneDefinition); });
        if (!stones.empty()) {
            auto& stone = (fresh != stones.end() ? *fresh : GetRandom(finger.chance, stones))->GetObject();
            // A stone on another tab can't be tapped, so the tabs are turned from the first on
            // until it can, or until no tab is left.
            for (int tab = 1; !Touch(&stone) && Touch("Lands/Tab#" + std::to_string(tab)); tab++) finger.Wait(1);
        }
        if (mode == Mode::Doorstep) {
            Touch("Lands/Tab#1");
            finger.Wait(1);
            Touch("Row/First");
            memory.BeginsAtTheDoorstep();
        }
        Insist("Start");
    }

    // ---- A run

    void PlayUntilHome() {
        for (int steps = 0; !IsIn("City"); steps++) {
            if (steps > 5000) throw Finger::Stuck("the run doesn't end");
            // Not while a dialog still has to pay: its gold could miss the books, and the
            // comparison would go wrong after the restart.
            if (Finger::HeroOnScreen() && !LifeAccounts::IsBeingPaid() && OneIn(60)) BreakOff();
            else Step();
        }
        if (mode == Mode::Seeded && OneIn(2)) wordsUsed++;
    }

    void Step() {
        if (!Finger::Lesson() && !Finger::Dialog()) {
            // The branches that return have checked already, in Touch or on their own; the rest
            // reach the Check at the end.
            if (IsIn("Overworld")) return ChooseALand();
            if (IsIn("ArenaShop")) return ShopAndFight();
            if (IsIn("Menu")) return Insist("TapToStart");
            if (IsIn("OverworldTownHallUpgrade")) finger.Wait(1);
            else if (IsIn("Battle") && Finger::IsAwaited() && OneIn(50)) finger.FellHero();
            else finger.Step();
        } else if (!Finger::Lesson() && Finger::DialogName() == "ShopPopup" && !OneIn(6)) { // he takes his time there
            if (Choose("Anvil/Upgrade") || (OneIn(8) && Choose("AnvilTab"))) return;
            finger.MoveCard(Finger::Dialog()->GetObject());
        } else {
            finger.Step();
        }
        Check();
    }

    void ShopAndFight() {
        for (int deeds = 0; deeds < 3 && !Finger::Dialog(); deeds++) {
            // Read afresh each time, since a purchase can change both lists.
            auto offers = Find("Screen/Goods").GetAllInChildren<Item>();
            auto cells = Find("Own/Items").GetAllInChildren<InventorySlot>();
            if (offers.empty()) break;
            auto& offer = GetRandom(finger.chance, offers)->GetObject();
            finger.Drag(offer, GetRandom(finger.chance, cells)->GetObject());
            Check();
        }
        if (OneIn(2)) Touch("Buys/Experience");
        if (!Finger::Dialog() && !Finger::Lesson()) Touch("Ways/Fight");
        Check();
    }

    // He leaves the run, or the game ends. Mostly he goes on at once; else the hero waits.
    void BreakOff() {
        // A riddle isn't resumed, and from other modes the hero is left waiting one time in four;
        // then the answer is false and nothing is compared.
        auto comeBack = [this] {
            if (!IsIn("City")) return true; // the first run knows no city
            return mode != Mode::Riddle && !OneIn(4) && Resume();
        };
        bool isFree = !Finger::Dialog() && !Finger::Lesson();
        if (isFree && OneIn(3) && Touch("Settings")) {
            memory.BreaksOff();
            if (Choose("Leave")) Choose("Yes");
            if (IsIn("City")) comeBack();
        } else if (isFree && IsIn("MapV2")) {
            // The id is copied before the restart, and the sight is compared only if the same hero
            // stands on the map again with nothing in the way.
            RestartAndCompare("MapV2/Hud", [&, id = Record().id] {
                return comeBack() && IsIn("MapV2") && Record().id == id && !Finger::Dialog() && !Finger::Lesson();
            });
        } else {
            Restart();
            comeBack();
        }
    }
    bool Resume() {
        // Enter gives up the waiting run in Doorstep mode, so he goes on under Story, where
        // Run/GoOn is tried first.
        if (mode == Mode::Doorstep) mode = Mode::Story;
        return Enter(false);
    }

    Finger finger{GetParam()};
    LifeAccounts accounts;
    LifeMemory memory;
    std::set<std::string> complaints;

    // The seed shifts the first day within a year, and seeds that differ by 365 share one.
    Date now = ParseDate("03/01/2027 09:00:00") + 24h * (GetParam() % 365);
    Mode mode = Mode::Story;
    std::set<Mode> modesPlayed;
    std::set<PlayerClass> classesPlayed{PlayerClass::WARRIOR};
    int wordsUsed = 0, giftsSent = 0;
    bool giftsTaken = false;
    float goldForTheRun = 0; // among the gifts that wait
};

TEST_P(Life, AddsUpAfterEveryStep) {
    // Stuck ends the life here; complaints made before it have already been added as failures.
    try {
        Live(LifeSetting("RUNS", 10));
    } catch (const Finger::Stuck& stuck) {
        FAIL() << stuck.what() << ", after\n" << finger.Story();
    }
}

// Range leaves out its end: SEED 5 and LIVES 3 give the lives 5, 6 and 7.
INSTANTIATE_TEST_SUITE_P(Players, Life,
                         testing::Range(LifeSetting("SEED", 1), LifeSetting("SEED", 1) + LifeSetting("LIVES", 1)),
                         testing::PrintToStringParamName());

} // namespace
