/*
 * Touches one thing after another in copies of the running game and gathers complaints about what
 * stays silent, looks wrong or loses something. Explore notes the scene and calls LookAround,
 * which reads the screen, tries the back key and hands the new things to Try. A deed runs through
 * Imagine inside a Trial, and once the screen is at rest GoOn calls LookAround again there, so the
 * search goes deep before it goes wide. Changes to trail, depth and wordsRead end with their
 * trial. The notebook carries results out: what was tried, what was seen, and the complaints.
 */
#include "players/curious_player.h"

#include <bit>
#include <cstdlib>
#include <iostream>
#include <sstream>

#include "app/hint.h"
#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "city/city_feature_panel.h"
#include "core/account.h"
#include "core/game_manager.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/screen.h"
#include "engine/log.h"
#include "engine/script/names.h"
#include "engine/time.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/pointer_system.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text_input.h"
#include "items/card_place.h"
#include "items/item.h"
#include "players/sight.h"

namespace {

// LookAround still reads at this depth but touches nothing more. Waiting and going back count as
// well, since they too run through Imagine.
constexpr int deepest = 8; // deeds in a row

// The rows of a list are of one kind, and so are "Place1" and "Place2".
std::string KindOf(const Object& object) {
    // With its digits gone, "List/Row12/Buy" becomes "List/Row/Buy", the same as for row 3, and
    // both share one mark in the notebook.
    auto path = object.Path();
    std::erase_if(path, [](char letter) { return letter >= '0' && letter <= '9'; });
    return path;
}

std::string Whereabouts() { return Finger::Dialog() ? Finger::DialogName() : Scenes::Active().name; }

// The dialog in front, else the panel or the scene that it is a part of.
std::string PlaceOf(const Object& object) {
    auto* panel = Finger::Dialog() ? nullptr : object.GetInParents<CityFeaturePanel>();
    return panel ? panel->GetObject().name : Whereabouts();
}

// With the dialog that it lies above, if it is no part of that.
std::string NameOf(const Object& object) {
    auto* dialog = Finger::Dialog();
    return object.Path() + (dialog && !object.IsBelow(dialog->GetObject()) ? " over " + Finger::DialogName() : "");
}

// As the backpack covers it.
bool IsCovered(const BasePopUp& dialog) {
    // One ray through the middle of the screen decides: the first hit must belong to the dialog.
    // With no hit at all the dialog counts as uncovered.
    auto hits = Canvas::Raycast(Screen::Size() / 2.f);
    return !hits.empty() && !hits[0].object->IsBelow(dialog.GetObject()) && !Finger::Lesson();
}

// Where a card would be dropped on it, rather than on another place that lies within.
std::optional<vec2> OwnPoint(const CardPlace& place) {
    Rect area = place.GetObject().GetRect()->WorldBounds();
    // Sixteen points, the middle first. A place with its corner at (100, 200) and a size of 400 by
    // 100 is probed at (300, 250) first and at (108, 202) last.
    for (float x : {0.5f, 0.2f, 0.8f, 0.02f})
        for (float y : {0.5f, 0.2f, 0.8f, 0.02f}) {
            vec2 point = area.min + vec2(x, y) * area.Size();
            if (!Rect{vec2(0), Screen::Size()}.Contains(point)) continue;
            auto hits = Canvas::Raycast(point);
            if (!hits.empty() && hits[0].object->GetInParents<CardPlace>() == &place) return point;
        }
    return std::nullopt;
}

// What stands beside it and could be chosen instead: another tab, another tile.
Object* OtherChoice(const Object& choice) {
    // Siblings match if their components have the same types in the same order, or if both are
    // Selectable, whatever else they carry.
    auto typeOf = [](auto& component) { return &component->GetType(); };
    for (auto* other : choice.Parent()->Children()) {
        auto* control = other->Get<Selectable>();
        bool isAlike = std::ranges::equal(other->Components(), choice.Components(), {}, typeOf, typeOf) ||
                       (control && choice.Get<Selectable>());
        if (other != &choice && isAlike && (!control || control->IsUsable()) && Finger::Reach(*other) &&
            (!choice.GetRect() || std::abs(other->GetRect()->Size().y - choice.GetRect()->Size().y) < 30))
            return other;
    }
    return nullptr;
}

// Where it would be reached if no group above it let fingers through.
std::optional<vec2> SeemingReach(const Object& object) {
    // Lets the permeable groups block for the length of one question and then turns back just
    // those, so the scene is left as it was. Without such a group the answer is none, as a plain
    // Reach has told the rest.
    std::vector<CanvasGroup*> permeable;
    for (auto* above = &object; above; above = above->Parent())
        if (auto* group = above->Get<CanvasGroup>(); group && !std::exchange(group->blocksRaycasts, true))
            permeable.push_back(group);
    auto point = permeable.empty() ? std::nullopt : Finger::Reach(object);
    for (auto* group : permeable) group->blocksRaycasts = false;
    return point;
}

// All that can be lost for good, with its amount.
std::map<std::string, float> Belongings() {
    auto& account = Account();
    // The running game counts as 1 until Application::quitting is set, so a back key that ends the
    // program shows up as a loss.
    std::map<std::string, float> all{{"gold", account.Gold}, {"the running game", !Application::quitting}};
    for (auto& [name, amount] : account.resources.ResourcesMap()) all[name] = amount;
    for (auto& famous : account.HallOfFameSlimes) all["a champion in the hall"] += !famous.hidden;
    for (auto* place : account.HeroesUnderWay()) {
        auto& hero = **place;
        // Amounts add up by class: two heroes of one class with 30 and 20 gold give a single entry
        // of 50.
        auto add = [&](const char* what, auto amount) { all[what + (" of the " + hero.Class)] += float(amount); };
        add("the run", 1);
        add("gold", hero.Gold);
        add("life", hero.currentStats.CurrentHP);
        // Cards are summed over the places they can be in, so moving one from the inventory to the
        // backpack loses nothing. A pending reward counts as one card, however many it offers to
        // choose from.
        add("a card", hero.Inventory.size() + hero.backPack.size() + hero.CardsWithoutRoom().size() +
                          !hero.pendingBattleItemRewardItemIDs.empty() + hero.pendingItemRewardPick);
        add("a perk",
            hero.CurrentPerks.size() + !hero.PendingPickPerkOptions.empty() + hero.HasPendingLevelUpSelection());
        add("a free upgrade", hero.pendingPerkSmithsHammerUpgradePopupCount);
        add("a curse to be lifted", hero.pendingModifiersToRemove);
    }
    return all;
}

} // namespace

// ---- Reading

bool CuriousPlayer::Read() {
    notebook.Add("seen\n" + Scenes::Active().name);
    notebook.Add("seen\n" + Whereabouts());
    Sight sight;
    for (auto* panel : Scenes::FindAll<CityFeaturePanel>())
        if (sight.Shows(panel->GetObject())) notebook.Add("seen\n" + panel->GetObject().name);

    // What flies in or out may be anywhere, and of any size: a flaw counts when it stays.
    std::set<std::pair<std::string, const Object*>> suspects;
    // Marked as a suspect even if it clears itself later, so the same flaw with the same detail is
    // waited for once.
    for (auto& flaw : sight.Flaws())
        if (!notebook.Has("complaint\n" + flaw.what + "\n" + flaw.where->Path()) &&
            notebook.Add("suspect\n" + flaw.what + flaw.where->Path() + flaw.detail))
            suspects.insert({flaw.what, flaw.where});
    if (!suspects.empty())
        Imagine("waits", [&] {
            auto isSuspect = [&](auto& flaw) { return suspects.contains({flaw.what, flaw.where}); };
            for (auto& flaw : sight.Flaws())
                if (flaw.what.starts_with("shows")) Complain(flaw.what, flaw.where->Path(), flaw.detail);
            finger.Wait(1.5f);
            for (auto& flaw : Sight().Flaws())
                if (isSuspect(flaw)) Complain(flaw.what, flaw.where->Path(), flaw.detail);
        });

    size_t known = wordsRead.size();
    for (auto& words : sight.Words()) wordsRead.insert(words);
    return wordsRead.size() > known;
}

// ---- Touching

void CuriousPlayer::Explore(const std::string& newOccasion) {
    scene = int(Game().sceneTrantitionManager->CurrentScene());
    // NewThings adds the occasion to the kinds found in this place, so a dialog looked at under
    // two occasions has its buttons tried twice.
    occasion = newOccasion;
    placeOfOccasion = Whereabouts();
    LookAround();
}

void CuriousPlayer::LookAround() {
    Read();
    // Comes after Read, so that the last screen of a chain is still searched for flaws.
    if (depth >= deepest) return;
    auto things = NewThings();
    if (!things.empty() || IsToBeTouched(Whereabouts())) GoBack();
    for (auto& thing : things) Try(thing);
}

// Whoever finds them tries them: the trials that follow leave them alone.
std::vector<CuriousPlayer::Thing> CuriousPlayer::NewThings() {
    Sight sight;
    auto* dialog = Finger::Dialog();
    std::map<std::string, std::vector<Thing>> kinds;
    bool isCovered = dialog && IsCovered(*dialog);
    for (auto* place : Scenes::FindAll<Transform>()) {
        auto& object = place->GetObject();
        if (!Finger::TakesTouches(object) || !IsToBeTouched(PlaceOf(object))) continue;
        auto* control = object.Get<Selectable>();
        auto point = Finger::Reach(object);
        // Out of reach is no flaw by itself. A lit, visible control is complained of if it would
        // be reached with the groups above it blocking: it looks usable, yet touches go through
        // it.
        if (!point) {
            if (control && control->IsInteractable() && SeemingReach(object) && sight.Shows(object))
                Complain("lets the finger through", NameOf(object));
            continue;
        }
        if (!control && !sight.Shows(object)) continue;
        bool isOver = dialog && !object.IsBelow(dialog->GetObject());
        if (isOver && !control) continue; // a counter says the same over every dialog
        // Lit and unlit are two kinds, so a button tried while unlit is tried again once it has
        // lit up.
        auto kind = KindOf(object) + (control && !control->IsInteractable() ? " unlit " : " ");
        // Over an uncovered dialog the name of the dialog is part of the kind, so the control is
        // tried anew over another dialog; over covered ones it shares a single mark.
        if (isOver) kind += isCovered ? "over a cover" : Finger::DialogName();
        else if (Whereabouts() == placeOfOccasion) kind += occasion;
        kinds[kind].push_back({&object, *point});
    }

    std::vector<Thing> things;
    for (auto& [kind, alike] : kinds) {
        if (!notebook.Add("tried\n" + kind)) continue;
        // Worked out before the loop, since alike shrinks with each pick. With ofEachKind at 1,
        // three buttons that differ by number are all tried, but of four just one.
        bool areFewButtons = alike.size() <= 3 && alike[0].object->Get<Button>(); // each with a meaning of its own
        for (int count = 0; (count < ofEachKind || areFewButtons) && !alike.empty(); count++) {
            auto picked = alike.begin() + finger.chance.Next(int(alike.size()));
            things.push_back(*picked);
            alike.erase(picked);
        }
    }
    return things;
}

// Stops at the first answer: a touch now, then after another choice, then after a wait. The
// complaint comes when none of these has helped. A ScrollView is scrolled and not judged, and a
// card is carried about before its own touches.
void CuriousPlayer::Try(const Thing& thing) {
    auto& object = *thing.object;
    if (object.Get<ScrollView>()) return Scroll(thing);
    if (object.Get<Item>()) CarryAround(thing);
    if (Answers(thing)) return;
    // It may be the one that is chosen already, or have to wait for something that is going on.
    if (auto* other = OtherChoice(object); other && AnswersAfter(thing, other)) return;
    if (AnswersAfter(thing, nullptr)) return;
    auto* control = object.Get<Selectable>();
    Complain(control && !control->IsInteractable() ? "doesn't say why not" : "does nothing", NameOf(object));
}

bool CuriousPlayer::AnswersAfter(const Thing& thing, const Object* tapped) {
    // Made before the trial so that both sides know it: with 57 entries it ends in 57. The number
    // tells it from keys made when the notebook was shorter.
    auto key = "answered\n" + std::to_string(notebook.All().size());
    Imagine(tapped ? "taps " + NumberedPath(*tapped) : "is patient", [&] {
        Ref<Object> object = thing.object;
        Ref<BasePopUp> dialog = Finger::Dialog();
        auto isLit = [&] { return object && object->Get<Selectable>() && object->Get<Selectable>()->IsInteractable(); };
        bool wasLit = isLit();
        if (tapped) finger.Tap(*tapped);
        auto hasLitUp = [&] { return !wasLit && isLit(); };
        finger.WaitUntil(hasLitUp, tapped ? 0.6f : 3);
        if (!tapped) finger.WaitUntil([&] { return hasLitUp() || Finger::IsAwaited(); }, 30);
        if (hasLitUp()) return void(notebook.Add(key));
        // None if the thing is gone or out of reach, the scene was left or another dialog is in
        // front. After a tap on the neighbour that proves nothing, and Try goes on to the patient
        // wait.
        auto point = object && !HasLeft() && dialog == Finger::Dialog() ? Finger::Reach(*object) : std::nullopt;
        bool hasPassed = !point && !tapped; // what time has taken away has nothing to answer for
        if (hasPassed || (point && Answers({object.Get(), *point}))) notebook.Add(key);
    });
    return notebook.Has(key);
}

bool CuriousPlayer::Answers(const Thing& thing) {
    auto& object = *thing.object;
    bool answers = Answers(thing, Gesture::Tap);
    // A card is held even if the tap was answered, because the trial also explores what holding
    // brings up. Other things are held after a vain tap, and only if they are no Selectable.
    if (object.Get<Item>() || (!answers && !object.Get<Selectable>())) answers |= Answers(thing, Gesture::Hold);
    if (answers) return true;
    if (PointerSystem::Takes<Draggable>(object)) return Answers(thing, Gesture::Swipe);
    return !PointerSystem::Takes<Clickable>(object) && Answers(thing, Gesture::DoubleTap);
}

// Returns a digest for each look, and a timeline with the bits of the frames' lengths and a 0 for
// each look. SeenUntouched replays that timeline to have something to compare the digests with.
CuriousPlayer::Outcome CuriousPlayer::Make(Gesture gesture, const Thing& thing) {
    vec2 point = thing.point;
    // That a button sinks, or shakes its head, is no answer: that is over before the first look.
    auto* control = thing.object->Get<Selectable>();
    float reflex = !control ? 0.1f : control->IsInteractable() ? 0.25f : 0.5f;
    Outcome outcome;
    // The hook from Imagine is still called, as it seeds chance by frame number just as in the
    // untouched copy, and it is put back before returning.
    auto eachFrame = finger.afterFrame;
    finger.afterFrame = [&] {
        eachFrame();
        // The bits, not the decimals, so the replay gets exactly the same length: 0.5 is written
        // as 1056964608.
        outcome.timeline += std::to_string(std::bit_cast<uint32_t>(Clock::unscaledDeltaTime)) + " ";
    };
    auto look = [&](float after) {
        if (HasLeft()) return;
        finger.Wait(after);
        outcome.timeline += "0 ";
        outcome.seen += std::to_string(Sight().Digest()) + " ";
    };
    switch (gesture) {
    case Gesture::DoubleTap: finger.Tap(point); [[fallthrough]];
    case Gesture::Tap: finger.Tap(point); break;
    // Heads sideways for the farther half: on a screen 1080 wide a swipe goes from x 100 to 300,
    // and from 900 to 700.
    case Gesture::Swipe: finger.Drag(point, point + vec2(point.x < Screen::Size().x / 2 ? 200 : -200, -200)); break;
    case Gesture::Hold:
        finger.Press(point);
        look(0.8f);
        Read();
        finger.Release();
    }
    // The second look comes 0.9 seconds after the gesture in total: for a lit control 0.25 and
    // then 0.65 more.
    look(reflex);
    look(0.9f - reflex);
    finger.afterFrame = eachFrame;
    return outcome;
}

// The same frames and looks, without a finger.
std::string CuriousPlayer::SeenUntouched(const std::string& timeline) {
    auto key = "untouched\n" + std::to_string(Clock::frame) + trail + timeline;
    if (!notebook.Has(key))
        Imagine("keeps still", [&] {
            std::string seen;
            std::istringstream frames(timeline);
            // Reads "1056964608 0" as a frame of half a second followed by one look.
            for (uint32_t frame; frames >> frame;)
                if (frame) finger.Wait(std::bit_cast<float>(frame));
                else seen += std::to_string(Sight().Digest()) + " ";
            notebook.Add(key, seen);
        });
    return notebook.Has(key) ? notebook.All().at(key) : "";
}

bool CuriousPlayer::Answers(const Thing& thing, Gesture gesture) {
    // Follows the order of Gesture, whose value is the index.
    std::string verb = std::array{"taps ", "holds ", "swipes ", "taps twice "}[size_t(gesture)];
    auto touched = "touched\n" + std::to_string(notebook.All().size());
    Imagine(verb + NumberedPath(*thing.object), [&] {
        Ref<Object> object = thing.object;
        bool isField = object->Get<TextInput>();
        auto* dialogs = PopupManager::Instance();
        auto before = dialogs ? dialogs->AllActivePopups() : std::vector<BasePopUp*>();
        Ref<BasePopUp> front = Finger::Dialog();
        auto outcome = Make(gesture, thing);
        if (HasLeft()) return;
        bool isSameDialog = front == Finger::Dialog();
        if (isSameDialog && Hint::CurrentlyAbout() != thing.object) {
            notebook.Add(touched, outcome.seen);
            notebook.Add(touched + " in", outcome.timeline);
        }
        if (Finger::Dialog() && !std::ranges::count(before, Finger::Dialog()) && IsCovered(*Finger::Dialog()))
            Complain("opens underneath something", Finger::DialogName());
        if (isField) finger.Type("Wow, what a word: WMWMWMWMWM");
        GoOn();
        if (gesture == Gesture::Tap && isSameDialog) TurnPages(object);
    });
    // Nothing is noted if the touch left the scene, changed the dialog in front, raised a hint
    // about the thing or ended its trial.
    if (!notebook.Has(touched)) return true; // beyond doubt
    return notebook.All().at(touched) != SeenUntouched(notebook.All().at(touched + " in"));
}

// An arrow is tapped for as long as it brings something new to read.
void CuriousPlayer::TurnPages(Ref<Object> control) {
    // At most 8 pages with ofEachKind at 1. The taps happen in this one trial, so depth stays as
    // it is and the trail gets its lines by hand.
    for (int page = 0; page < 8 * ofEachKind && control && control->Get<Selectable>() && !HasLeft(); page++) {
        auto point = Finger::Reach(*control);
        if (!point || !control->name.starts_with("Next")) return;
        trail += "\n    and again";
        finger.Tap(*point);
        finger.Wait(0.8f);
        if (HasLeft() || !Read()) return;
        GoOn();
    }
}

void CuriousPlayer::CarryAround(const Thing& card) {
    for (auto* place : Scenes::FindAll<CardPlace>()) {
        auto& goal = place->GetObject();
        if (!place->Takes(*card.object->Get<Item>()) || card.object->IsBelow(goal)) continue;
        auto point = OwnPoint(*place);
        if (!point) continue;
        Imagine("drags " + NumberedPath(*card.object) + " to " + NumberedPath(goal), [&] {
            finger.Press(card.point);
            finger.MoveTo(*point);
            finger.Release();
            finger.Wait(1);
            GoOn();
        });
    }
}

void CuriousPlayer::Scroll(const Thing& list) {
    Ref<ScrollView> view = list.object->Get<ScrollView>();
    vec2 axis(view->horizontal, view->vertical);
    Rect window = view->Viewport().WorldBounds();
    // Only the excess along the axis counts: content of 1000 by 2500 in a window of 1000 by 800
    // gives 1700 for a vertical list.
    if (glm::dot(view->Content()->WorldBounds().Size() - window.Size(), axis) <= 0) return; // all of it is seen
    Imagine("scrolls " + NumberedPath(*list.object), [&] {
        // For that window way is (0, 320), which makes a stroke of 640. Sideways the sign turns,
        // and the finger moves towards smaller x.
        vec2 way = 0.4f * window.Size() * axis * vec2(-1, 1);
        for (int page = 0; page < 4 * ofEachKind && view; page++) {
            vec2 before = view->Position();
            finger.Drag(window.Center() - way, window.Center() + way);
            finger.Wait(0.8f);
            if (!view || glm::distance(view->Position(), before) < 1e-3f) return;
            GoOn();
        }
    });
}

void CuriousPlayer::GoBack() {
    // Place and ways out make the key, so a dialog that comes back with other exits is tried
    // again.
    auto where = Whereabouts(), key = "back\n" + (Finger::Dialog() && IsCovered(*Finger::Dialog()) ? "" : where);
    std::vector<Ref<Object>> waysOut;
    auto controls = Finger::Controls();
    for (auto* control : controls) {
        bool isWayOut = (controls.size() == 1 && control->name == "Continue") ||
                        std::set<std::string>{"Back", "Close", "CloseButton", "Done"}.contains(control->name);
        if (isWayOut) waysOut.push_back(control);
        if (isWayOut ||
            std::ranges::any_of(control->Components(), [](auto& each) { return each->GetType().name == "BackKey"; }))
            key += control->Path();
    }
    if (!notebook.Add(key)) return;
    Imagine("goes back", [&] {
        auto before = Belongings();
        finger.Back();
        if (!Application::quitting) finger.Wait(2);
        auto after = Belongings();
        // after[what] is 0 for a name that is missing, so a hero who has vanished counts as lost
        // with all he had.
        for (auto& [what, amount] : before)
            if (after[what] < amount) Complain("lets the back key destroy", where, what);
        auto isStillThere = [](auto& control) { return control && Sight().Shows(*control); };
        if (!waysOut.empty() && std::ranges::all_of(waysOut, isStillThere))
            Complain("ignores the back key", waysOut.back()->Path());
        GoOn();
    });
}

// ---- Trials

void CuriousPlayer::Imagine(const std::string& deed, const std::function<void()>& doIt) {
    if (std::getenv("TRIALS")) std::cerr << std::string(size_t(2 * depth), ' ') << deed << std::endl;
    // An empty answer means that the trial ran to its end; anything else tells what broke it.
    // Trail and depth are raised in the copy, so nothing lowers them afterwards.
    auto grief = Trial::Run([&] {
        trail += "\n    " + deed;
        depth++;
        // Or a click, whose sound draws its pitch, would change all that moves by chance.
        finger.afterFrame = [] { Chance::Seed(int32_t(Clock::frame)); };
        // Set inside the trial, so that a logged error is noted with the trail that led to it.
        Log::SetListener([this](Log::Level level, std::string_view line) {
            if (level == Log::Level::Error || line.starts_with("there is no text")) Complain("logs", std::string(line));
        });
        doIt();
    });
    if (!grief.empty()) Complain("ends the game", deed, grief);
}

bool CuriousPlayer::HasLeft() const {
    return Application::quitting || int(Game().sceneTrantitionManager->CurrentScene()) != scene ||
           Finger::IsBetweenScenes();
}

// Another scene is another visit's.
void CuriousPlayer::GoOn() {
    auto isAtRest = [] {
        auto* dialogs = PopupManager::Instance();
        return PointerSystem::IsEnabled() && !(dialogs && dialogs->IsAnyPopupBeingClosed());
    };
    if (!finger.WaitUntil([&] { return HasLeft() || isAtRest(); }))
        return Complain("takes no more touches", Whereabouts());
    finger.WaitUntil([&] { return HasLeft() || !Finger::Controls().empty(); }, 5); // something is being shown
    if (!HasLeft()) LookAround();
}

void CuriousPlayer::Complain(const std::string& what, const std::string& where, const std::string& detail) {
    auto key = "complaint\n" + what + "\n" + where;
    if (notebook.Has(key)) return;
    auto story = detail + trail;
    if (auto* folder = std::getenv("PICTURES")) {
        auto file =
            std::string(folder) + "/" + std::to_string(std::hash<std::string>()(key + story) % 1000000) + ".png";
        story += "\n    " + file;
        Trial::Run([&] { // pictures are read by threads
            DrawFrame();
            Screen::Read().SavePng(file);
        });
    }
    notebook.Add(key, story);
}

std::vector<CuriousPlayer::Complaint> CuriousPlayer::Complaints() {
    std::vector<Complaint> all;
    for (auto& [key, story] : notebook.All()) {
        if (!key.starts_with("complaint\n")) continue;
        // In "complaint\ndoes nothing\nMapV2/Hud/Backpack" what is 10 and where is 23, so the
        // first part has 23 - 10 - 1 = 12 characters.
        size_t what = key.find('\n') + 1, where = key.find('\n', what) + 1;
        all.push_back({key.substr(what, where - what - 1), key.substr(where), story});
    }
    return all;
}
