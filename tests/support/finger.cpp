/*
 * Plays the game through simulated touches: finds what lies in front, sends presses and moves to
 * the input, and steps the frames itself. Step is the heart of it: once the game waits for the
 * player, it picks the one deed that is due (lesson, open backpack, dialog, battle or map) and
 * lets Settle run until the game waits again. Deeds are built on Tap and Drag, and these on Reach,
 * which finds a point that nothing else covers. Since frames pass inside most deeds, objects that
 * are needed afterwards are held by Ref or looked up anew. Choices by chance come from one seeded
 * generator, and deeds are noted in a story for failure messages.
 */
#include "support/finger.h"

#include <cstdlib>
#include <iostream>

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/current_run.h"
#include "core/random_extensions.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/frame.h"
#include "engine/input.h"
#include "engine/rays.h"
#include "engine/script/names.h"
#include "engine/time.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_system.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "items/card_place.h"
#include "items/inventory.h"
#include "items/inventory_slot.h"
#include "items/item.h"
#include "items/map_inventory.h"
#include "map/map.h"
#include "tutorials/tutorial_popup.h"

namespace {

constexpr float longFrame = 0.1f; // the longest that a slow phone makes
// Finer than the frames of waiting, so that a drag is seen on its way: the five moves of MoveTo
// take a sixth of a second.
constexpr float touchFrame = 1 / 30.f;

// What a finger comes down on there: the interface, else the world.
const Object* FrontObjectAt(vec2 point) {
    if (auto hits = Canvas::Raycast(point); !hits.empty()) return hits[0].object;
    auto hit = Camera::Main() ? Rays::First(Camera::Main()->RayThrough(point)) : std::nullopt;
    return hit ? &hit->collider->GetObject() : nullptr;
}

bool IsOnScreen(vec2 point) { return Rect{vec2(0), Screen::Size()}.Contains(point); }

// None when the battle is over, or there is none.
Player* FightingHero() {
    auto* battle = BattleManager::Instance();
    // The outcome is asked too, because the battle manager can still be there when the battle is
    // decided.
    return battle && battle->GetOutcome() == BattleManager::Outcome::None ? battle->Player.Get() : nullptr;
}

bool IsHeroToMove() {
    auto* hero = FightingHero();
    // FightingHero comes first in the chain: once it answers, there is a battle, and the manager
    // can be read without a check further on.
    return hero && hero->IsAlive() && hero->isCurrentTurn && !hero->autoAttack && hero->CanEndTurn() &&
           !BattleManager::IsUndecided() && !BattleManager::Instance()->enemyBattleManager->AllEnemiesDied();
}

} // namespace

// ---- What is on top

Object* Finger::Find(std::string_view name, const Object* below) {
    for (auto* object : ObjectsCalled(name))
        if (object->IsActiveInTree() && (!below || object->IsBelow(*below))) return object;
    return nullptr;
}

bool Finger::TakesTouches(const Object& object) {
    return PointerSystem::Takes<Pressable>(object) || PointerSystem::Takes<Clickable>(object) ||
           PointerSystem::Takes<Draggable>(object) || PointerSystem::Takes<Holdable>(object);
}

// An interface object without a collider of its own is measured by its rectangle, whose world
// coordinates serve as screen coordinates. Otherwise the middle of the collider's bounds, or the
// bare position if there is none, is projected through the main camera. Objects of the world may
// have their collider on a child.
vec2 Finger::MiddleOf(const Object& object) {
    auto* rect = object.GetRect();
    auto* body = rect ? object.Get<Collider>() : object.GetInChildren<Collider>();
    if (rect && !body) return vec2(rect->ToWorld(vec3(rect->LocalRect().Center(), 0)));
    vec3 middle = body ? body->GetBounds().Center() : object.GetTransform().Position();
    return Camera::Main() ? Camera::Main()->ToScreen(middle) : vec2(middle);
}

std::optional<vec2> Finger::Reach(const Object& object) {
    if (!object.IsActiveInTree() || object.IsDying()) return std::nullopt;
    std::vector<vec2> points{MiddleOf(object)};
    // The middle may be covered while an edge is free, so four more points are tried on a
    // rectangle. On one of 200 by 100 they lie at (100, 15), (100, 85), (30, 50) and (170, 50)
    // from its minimum corner.
    if (auto* rect = object.Get<Collider>() ? nullptr : object.GetRect())
        for (vec2 share : {vec2(0.5f, 0.15f), vec2(0.5f, 0.85f), vec2(0.15f, 0.5f), vec2(0.85f, 0.5f)})
            points.emplace_back(rect->ToWorld(vec3(rect->LocalRect().min + share * rect->LocalRect().Size(), 0)));
    // A text is touched by touching the button that it stands on.
    auto* taker = &object;
    while (taker && !TakesTouches(*taker)) taker = taker->Parent();
    // Only a Selectable parent may take the touch in place of the object. If the nearest taker is
    // something else, such as a draggable, or there is none, the object itself has to be hit.
    if (!taker || !taker->Get<Selectable>()) taker = &object;
    for (vec2 point : points) {
        auto* front = IsOnScreen(point) ? FrontObjectAt(point) : nullptr;
        // Whatever is in front has to belong to the taker, or the touch would go to something that
        // covers it.
        if (!front || !front->IsBelow(*taker)) continue;
        auto* control = front->GetInParents<Selectable>(); // a button on a button takes the touch for itself
        // For a taker that isn't Selectable a hit on any of its parts is enough. For a Selectable
        // one, the control nearest to the hit has to be the taker itself.
        if (!taker->Get<Selectable>() || &control->GetObject() == taker) return point;
    }
    return std::nullopt;
}

std::vector<Object*> Finger::Controls(const Object* below) {
    std::vector<Object*> controls;
    for (auto* each : below ? below->GetAllInChildren<Selectable>() : Scenes::FindAll<Selectable>())
        if (each->IsUsable() && (dynamic_cast<Button*>(each) || dynamic_cast<Toggle*>(each)) &&
            Reach(each->GetObject()))
            controls.push_back(&each->GetObject());
    return controls;
}

BasePopUp* Finger::Dialog() {
    auto* dialogs = PopupManager::Instance();
    return dialogs ? dialogs->CurrentActivePopup() : nullptr;
}

std::string Finger::DialogName() { return Dialog() ? Dialog()->GetObject().name : ""; }

bool Finger::OnlyTells(const BasePopUp& dialog) {
    static const std::set<std::string> names{"RewardPopup", "ModifierRemovedPopup", "ModifierUpgradePopup"};
    return names.contains(dialog.GetObject().name);
}

TutorialPopup* Finger::Lesson() {
    // Lessons are looked for among the direct children of the scene roots and no deeper. Each has
    // to have a "Content" object, which is read without a check.
    for (auto* root : Scenes::Roots())
        for (auto* object : root->Children())
            if (auto* lesson = object->Get<TutorialPopup>())
                if (!lesson->IsClosing() && object->Find("Content")->IsActiveInTree()) return lesson;
    return nullptr;
}

std::vector<vec2> Finger::Fingertips() {
    std::vector<vec2> tips;
    for (auto* name : {"Hand", "Hand2", "Hand3"})
        if (auto* hand = Lesson() ? Lesson()->GetObject().FindBelow(name) : nullptr; hand && hand->IsActiveInTree())
            tips.emplace_back(hand->GetTransform().Position());
    return tips;
}

const PlayerStateData* Finger::HeroOnScreen() {
    // A playerState alone doesn't tell that the hero is out, so the place is asked as well.
    bool isOut = BattleManager::Instance() || Map::Instance() || Scenes::Active().name == "ArenaShop";
    return isOut && Game().playerState ? &Record() : nullptr;
}

bool Finger::IsBetweenScenes() {
    // The middle of the screen stands for the whole: if the transition's object is in front there,
    // scenes are changing.
    auto hits = Canvas::Raycast(Screen::Size() / 2.f);
    return !hits.empty() && hits[0].object->IsBelow(Game().sceneTrantitionManager->GetObject());
}

bool Finger::IsAwaited() {
    auto* dialogs = PopupManager::Instance();
    // Disabled touches, a closing dialog and a change of scene rule out everything below, even if
    // a lesson or dialog is already found.
    if (!PointerSystem::IsEnabled() || (dialogs && dialogs->IsAnyPopupBeingClosed()) || IsBetweenScenes()) return false;
    // Asked before the battle and the map, because a lesson or dialog lies over them and waits for
    // an answer even when the hero can't move.
    if (Lesson() || Dialog()) return true;
    if (BattleManager::Instance()) return IsHeroToMove();
    auto* map = Map::Instance();
    // A scene without a map counts as waiting. On a map, it has to be loaded and its input open.
    return !map || (map->currentMap && !map->BlockInput);
}

// ---- Time

void Finger::Frame(float seconds) {
    // Checked before each step, so that loops that wait for something end as soon as the game has
    // quit.
    if (Application::quitting) throw Stuck("the game has ended");
    ::Frame::Step(seconds);
    if (afterFrame) afterFrame();
}

void Finger::Wait(float seconds) {
    // The last frame takes the rest: 0.25 s becomes 0.1, 0.1 and 0.05. The small limit keeps a
    // rounding error from adding another frame.
    for (; seconds > 0.001f; seconds -= longFrame) Frame(std::min(seconds, longFrame));
}

bool Finger::WaitUntil(const std::function<bool()>& condition, float seconds) {
    // The condition is tested before the time, so the last frame still counts, and with 0 seconds
    // it is tested once without a frame.
    for (; !condition(); seconds -= longFrame) {
        if (seconds <= 0) return false;
        Frame(longFrame);
    }
    return true;
}

// A battle of the arena is watched to its end.
void Finger::Settle() {
    // Ten calm tests in a row are needed, and any unrest starts the count again. A short pause
    // between two animations therefore doesn't pass for the end.
    int calm = 0;
    Ref<BasePopUp> dialog;
    auto isCalm = [&] {
        // Compares the dialog of the last test with the present one and keeps the present one. A
        // dialog that has just opened or changed thus resets the count; without any dialog the
        // tenth test comes after nine frames, 0.9 s.
        bool isSame = std::exchange(dialog, Dialog()) == Dialog();
        calm = isSame && IsAwaited() ? calm + 1 : 0;
        return calm > 9;
    };
    if (!WaitUntil(isCalm, 900)) throw Stuck("the game never waits for the player in " + Scenes::Active().name);
}

// ---- Touches

void Finger::Press(vec2 point) {
    // The point is remembered, since MoveTo starts from it.
    Input::Press(0, at = point);
    Frame(touchFrame);
}

void Finger::MoveTo(vec2 point) {
    // Copied, because at changes with every step. From 0 to 100 the finger passes 20, 50 and 80,
    // then stays at 100 for two frames.
    vec2 from = at;
    for (float share : {0.2f, 0.5f, 0.8f, 1.f, 1.f}) { // it comes to rest
        Input::Move(0, at = glm::mix(from, point, share));
        Frame(touchFrame);
    }
}

void Finger::Release() {
    Input::Release(0);
    Frame(touchFrame);
}

// First lets time pass until a tap there no longer counts as the second of a double tap. The
// watcher is told before the press, while the control is still there: the tap may close or destroy
// it.
void Finger::Tap(vec2 point) {
    while (PointerSystem::IsSecondTap(point)) Frame(longFrame);
    auto* front = beforeTap ? FrontObjectAt(point) : nullptr;
    auto* control = front ? front->GetInParents<Selectable>() : nullptr;
    if (control && control->IsUsable()) beforeTap(control->GetObject());
    Press(point);
    Release();
}

bool Finger::Tap(const Object& object) {
    // Scrolling runs frames in which the object may be destroyed, hence the Ref. When ScrollTo
    // answers true, Reach has just succeeded and no frame has passed since, so its result can be
    // used unchecked below.
    Ref<Object> target = const_cast<Object*>(&object);
    if (!ScrollTo(object)) return false;
    Tell("taps " + NumberedPath(*target));
    Tap(*Reach(*target));
    return true;
}

bool Finger::Tap(std::string_view name, const Object* below) {
    // Several objects may share a name. One that is in reach already is preferred; failing that,
    // the first active one is scrolled to.
    for (auto* object : ObjectsCalled(name))
        if ((!below || object->IsBelow(*below)) && Reach(*object)) return Tap(*object);
    auto* hidden = Find(name, below);
    return hidden && Tap(*hidden);
}

void Finger::Drag(vec2 from, vec2 to) {
    Press(from);
    MoveTo(to);
    Release();
}

bool Finger::Drag(const Object& from, const Object& to) {
    auto point = Reach(from);
    // Only the start has to be in reach. The answer tells that the drag was made, not that
    // anything was accepted at its end.
    if (!point) return false;
    Tell("drags " + NumberedPath(from) + " to " + NumberedPath(to));
    Drag(*point, MiddleOf(to));
    return true;
}

bool Finger::Hold(const Object& object, float seconds) {
    auto point = Reach(object);
    if (!point) return false;
    Tell("holds " + NumberedPath(object));
    Press(*point);
    Wait(seconds);
    Release();
    return true;
}

// Drags the nearest ScrollView above the object, at most 40 times, and tests Reach before each
// drag. It gives up early when there is no list, when something covers the object or the list, or
// when a drag no longer moves it.
bool Finger::ScrollTo(const Object& object) {
    Ref<Object> target = const_cast<Object*>(&object);
    for (int drags = 0; drags < 40 && target; drags++) {
        if (Reach(*target)) return true;
        auto* list =
            target->IsActiveInTree() && target->Parent() ? target->Parent()->GetInParents<ScrollView>() : nullptr;
        if (!list) return false;
        Rect window = list->Viewport().WorldBounds();
        vec2 middle = MiddleOf(*target), from = window.Center();
        auto* front = FrontObjectAt(from);
        // An object whose middle is inside the window but out of reach has something over it, and
        // scrolling wouldn't help. The list also has to be in front at its own middle, where the
        // finger comes down.
        if (window.Contains(middle) || !front || !front->IsBelow(list->GetObject())) return false; // it is covered
        // Starting from the middle, 45 percent of the size keeps the finger inside the window.
        // With a window 400 high and the object 600 away, one drag moves it by 180.
        vec2 way = glm::clamp(from - middle, -0.45f * window.Size(), 0.45f * window.Size());
        Press(from);
        // The two flags count as 0 or 1 and cancel the direction in which the list doesn't scroll.
        MoveTo(from + way * vec2(list->horizontal, list->vertical));
        Wait(longFrame); // or the list would roll on
        Release();
        Wait(0.2f);
        // Moved by less than one unit: the list is at its end, and further drags would be in vain.
        if (target && glm::distance(MiddleOf(*target), middle) < 1) return false;
    }
    return false;
}

void Finger::Back() {
    Tell("goes back");
    Input::KeyDown(Key::Back);
    Frame(touchFrame);
}

void Finger::Type(std::string_view text) {
    Tell("types " + std::string(text));
    Input::Type(text);
    Frame(touchFrame);
}

// ---- Deeds

void Finger::Step() {
    // The deed waits for the next Step then; this one merely lets the game come to rest.
    if (!IsAwaited()) return Settle();
    auto* backpack = MapInventory::Instance();
    // The order follows what lies on top. An open backpack is closed before a dialog is answered,
    // but if its button can't be tapped, the chain goes on to the next case.
    if (Lesson()) FollowLesson();
    else if (backpack && backpack->IsOpen && Tap(backpack->closeButton->GetObject())) Wait(0.3f);
    else if (Dialog()) Answer();
    else if (BattleManager::Instance()) Fight();
    else if (Map::Instance()) WalkOn();
    else throw Stuck("there is no run to go on with in " + Scenes::Active().name);
    Settle();
}

void Finger::FollowLesson() {
    Tell("follows the lesson " + std::string(NameOf(Lesson()->Tutorial())));
    auto* step = Lesson()->CurrentStep();
    auto tips = Fingertips();
    // Without a visible hand the lesson is only speaking, and its arrow leads on.
    if (tips.empty()) return Tap(MiddleOf(*Lesson()->GetObject().FindBelow("Next")));
    if (!step->goal.empty()) return DragLikeTheHand();
    if (!step->hold) return Tap(tips[0]);
    Press(tips[0]);
    Wait(1);
    Release();
}

// The hand sweeps from the start to the goal and jumps back.
void Finger::DragLikeTheHand() {
    // The start and goal are read off the hand's own movement. During the sweep it moves little
    // from frame to frame; a leap of 100 or more is the jump back. If it goes 350, 400, 200, then
    // goal becomes 400 and start 200, and the finger drags from 200 to 400.
    vec2 start = Fingertips()[0], goal = start;
    for (int frames = 0; glm::distance(start, goal) < 100; frames++) {
        // About five seconds of watching.
        if (frames > 150) throw Stuck("the hand shows no way");
        Frame(touchFrame);
        // The lesson may end or hide its hand while it is watched.
        if (Fingertips().empty()) return;
        goal = std::exchange(start, Fingertips()[0]);
    }
    Drag(start, goal);
}

void Finger::Answer() {
    Ref<BasePopUp> dialog = Dialog();
    // With even chance a card is tried first. If there is nothing to move, the buttons get their
    // turn.
    if (chance.Next(2) && MoveCard(dialog->GetObject())) return;
    std::vector<Object*> choices;
    auto hasChoice = [&] {
        // The wait also ends when the dialog has gone or changed, or a lesson has come up. The
        // choices are empty in that case, so nothing is pressed below.
        if (!(dialog == Dialog()) || !dialog || Lesson()) return true;
        choices = Controls(&dialog->GetObject());
        if (avoids) std::erase_if(choices, [&](auto* choice) { return avoids(*choice); });
        return !choices.empty();
    };
    if (!WaitUntil(hasChoice, 2)) Tap(Screen::Size() / 2.f); // a capsule opens that way
    // When hasChoice has failed to the end, the dialog is still there, so it can be searched for
    // cards once more before giving up.
    if (!WaitUntil(hasChoice, 30) && !MoveCard(dialog->GetObject()))
        throw Stuck("nothing to choose in " + DialogName());
    if (!choices.empty()) Tap(*GetRandom(chance, choices));
}

bool Finger::MoveCard(const Object& dialog) {
    auto cards = dialog.GetAllInChildren<Item>();
    std::vector<Component*> goals;
    // Chance picks either cells or places, not both. If the dialog has none of the picked kind,
    // the answer is false even though the other kind may be there.
    if (chance.Next(2)) {
        for (auto* cell : dialog.GetAllInChildren<InventorySlot>())
            if (cell->Get<Image>()->IsEnabled()) goals.push_back(cell);
    } else {
        for (auto* place : dialog.GetAllInChildren<CardPlace>()) goals.push_back(place);
    }
    if (cards.empty() || goals.empty()) return false;
    auto& card = GetRandom(chance, cards)->GetObject();
    return Drag(card, GetRandom(chance, goals)->GetObject());
}

bool Finger::PlayEnergy() {
    auto* hero = FightingHero();
    if (!hero) return false;
    std::vector<Object*> cards;
    for (auto* card : hero->inventory->Items())
        if (!card->Exhausted() && card->CanBeFilled() && Reach(card->GetObject())) cards.push_back(&card->GetObject());
    if (cards.empty()) return false;
    // The first unused energy in reach goes onto the first card found. Both are looked up anew on
    // each call, because playing one may change the hand and the cards.
    for (auto* energy : hero->hand->energies)
        if (!energy->IsBeenUse && Reach(energy->GetObject())) return Drag(energy->GetObject(), *cards[0]);
    return false;
}

void Finger::PlayTurn() {
    // These end the turn's play at once; Step then deals with whatever came up.
    auto isInterrupted = [] { return !FightingHero() || Lesson() || Dialog(); };
    auto mayMove = [&] {
        if (!WaitUntil([&] { return isInterrupted() || IsHeroToMove(); }, 120))
            throw Stuck("the hero's turn never comes");
        return !isInterrupted();
    };
    // The limit of 30 ends a turn in which cards keep drawing new energies.
    for (int energies = 0; energies < 30 && mayMove() && PlayEnergy(); energies++) Wait(0.2f); // some cards draw more
    if (!mayMove() || !Tap("Hero/Tray/EndTurn")) return;
    if (DialogName() != "ConfirmEndTurnPopup") return;
    // The question has to fly in before its button can be tapped.
    Settle();
    Tap("Yes", &Dialog()->GetObject());
}

void Finger::HealHero() {
    auto* fighter = FightingHero();
    // In a battle the fighter's own stats count, outside it the base stats of the record. A hero
    // at 0 is left as he is, so a defeat isn't undone.
    auto* stats = fighter ? fighter->currentStats.get() : Game().playerState ? &Hero().baseStats : nullptr;
    if (!stats || stats->CurrentHP <= 0 || stats->CurrentHP >= stats->MaxHP()) return;
    stats->CurrentHP = stats->MaxHP();
    // Only the change to the lasting record is saved; the stats of a battle aren't.
    if (!fighter) Game().SavePlayerState();
}

void Finger::FellFoes() {
    Tell("fells the foes");
    for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive())
        enemy->CalculateAndApplyDamage(1e6f, Element::normal, false, true, false);
}

void Finger::FellHero() {
    Tell("falls");
    BattleManager::Instance()->Player->CalculateAndApplyDamage(1e6f, Element::normal, false, true, false);
}

void Finger::Fight() {
    HealHero();
    // Step comes here only when the hero is to move, so there is a fighting hero. With realTurns
    // at 1, a count of 0 or 1 is played out and from 2 on the foes are felled.
    if (FightingHero()->TurnsPlayed <= realTurns) PlayTurn();
    else FellFoes();
}

MapTile* Finger::NextTile() {
    auto* here = Map::Instance()->currentPlayerTile.Get();
    auto& map = *Map::Instance()->currentMap;
    // The highest worth wins: 4 for a tile not yet visited, 3 for the key, 2 for the door, 1 for
    // one that was visited but is still occupied, 0 for what is out of the question. The key and
    // the door thus wait until nothing new can be reached, and a shop that stays doesn't hold the
    // hero back from the door.
    auto worth = [&](MapTile* tile) {
        bool isDoor = dynamic_cast<DoorMapTile*>(tile);
        if (!tile->IsWorthAVisit()) return 0;
        // The hero's own tile is judged before a way is sought, since it needs none.
        if (tile == here) return isDoor ? 2 : tile->isOcupated || tile == map.keyMapTile ? 1 : 0;
        if (map.FindWay(*here, *tile).empty()) return 0;
        if (isDoor) return 2;
        if (tile == map.keyMapTile) return 3;
        return visited.contains(tile->Seed()) ? int(tile->isOcupated) : 4; // a shop stays
    };
    auto best = std::ranges::max_element(map.AllMapTiles(), {}, worth);
    return worth(*best) > 0 ? *best : nullptr;
}

void Finger::WalkTo(MapTile& tile) {
    Ref<MapTile> goal = &tile;
    // Noted before the tap, so that the tile loses its rank of 4 even if a dialog or lesson
    // interrupts the walk.
    visited.insert(tile.Seed());
    for (int drags = 0; drags < 12 && goal && !Dialog() && !Lesson(); drags++) {
        if (Tap(goal->GetObject())) return;
        vec2 from = Screen::Size() / 2.f;
        // The map is dragged against the direction of the tile, by at most 30 percent of the
        // screen each way. On a screen of 1000 by 2000 that is 300 and 600.
        vec2 way = glm::clamp(from - MiddleOf(goal->GetObject()), -0.3f * Screen::Size(), 0.3f * Screen::Size());
        if (glm::length(way) > 200) Drag(from, from + way); // a shorter one would be a tap
        Wait(0.3f);
    }
    // A tile that has vanished, a dialog or a lesson is no failure: the next Step goes on from
    // there.
    if (goal && !Dialog() && !Lesson()) throw Stuck("no finger reaches " + NumberedPath(goal->GetObject()));
}

void Finger::WalkOn() {
    if (!WaitUntil([&] { return !Map::Instance() || Dialog() || NextTile(); })) throw Stuck("there is no way on");
    // The wait may have ended because the map is gone or a dialog opened. If neither is so,
    // NextTile has just found a tile and isn't none.
    if (Map::Instance() && !Dialog()) WalkTo(*NextTile());
}

// ---- The story

void Finger::Tell(std::string deed) {
    static const bool isPrinted = std::getenv("STORY");
    if (isPrinted) std::cerr << deed << std::endl;
    story.push_back(std::move(deed));
    // The oldest deeds go first, so that a long run keeps just the last 50.
    if (story.size() > 50) story.pop_front();
}

std::string Finger::Story() const {
    std::string all;
    for (auto& deed : story) all += deed + "\n";
    return all;
}
