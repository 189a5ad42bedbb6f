// The lessons of the Long Clock and the Soup Bowl, and those that can be asked for again.
#include "app/popup_manager.h"
#include "engine/motion/tween.h"
#include "engine/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "items/inventory_backpack_ui.h"
#include "modes/tower_map_popup.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_flows.h"
#include "tutorials/tutorial_manager.h"
#include "tutorials/tutorial_popup.h"

using enum TutorialType;

namespace {

// In the order in which they are shown. Showing, completing and forgetting all walk through this
// one list, so a lesson added here takes part in all three.
constexpr TutorialType arenaLessons[] = {Arena_Intro_Step_1,  Arena_Intro_Step_2,  Arena_Intro_Step_3,
                                         Arena_Intro_Step_4,  Arena_Intro_Step_5,  Arena_Intro_Step_6,
                                         Arena_Intro_Step_7,  Arena_Intro_Step_8,  Arena_Intro_Step_9,
                                         Arena_Intro_Step_10, Arena_Intro_Step_11, Arena_Intro_Step_12};

TutorialManager& Lessons() { return *TutorialManager::Instance(); }

// All of it belongs together: whoever leaves in the middle begins anew.
Task<> ExplainTheArena() {
    // The first lesson stands for the whole row: once it is completed, none of the others is shown
    // from here.
    if (!Lessons().IsDue(Arena_Intro_Step_1)) co_return;
    auto* cards = Scenes::FindFirst<InventoryBackpackUI>();
    if (cards && !cards->IsMainInventoryShown()) cards->ChangeInventory(); // those that fight are spoken of
    for (auto lesson : arenaLessons) co_await Lessons().Show(lesson);
    // Show records nothing, so a task that ends before this loop leaves the whole row open.
    for (auto lesson : arenaLessons) Lessons().CompleteTutorial(lesson);
}

// The signs, the boss on top, and what nobody knows yet.
Task<> ExplainTheTowerMap() {
    Ref<TowerMapPopup> map = Scenes::FindFirst<TowerMapPopup>();
    // The wait ends for three reasons: the map is gone, a choice was made, or nothing covers it
    // any more. Only the last one leads on to the lesson, so the next line asks again.
    co_await Until([&] { return !map || map->HasChosen() || !Canvas::Cover(&map->GetObject()); });
    if (!map || map->HasChosen() || !Lessons().IsDue(Tower_Revamp_Step_1)) co_return;
    Ref<ScrollView> climb = map->GetObject().GetInChildren<ScrollView>();
    map->ShowLegend(true);
    Ref<TutorialPopup> lesson = Lessons().ShowTutorial(Tower_Revamp_Step_1);
    // Completed as soon as it is on the screen, unlike the arena: whoever chooses a sign in the
    // middle of it doesn't see it again.
    Lessons().CompleteTutorial(Tower_Revamp_Step_1);
    auto isAt = [&](std::string_view step) {
        // Also true once the lesson has ended. Both waits below then pass at once, and the legend
        // is hidden even if the player left early.
        return !lesson || lesson->IsClosing() || (lesson->CurrentStep() && lesson->CurrentStep()->name == step);
    };
    co_await Until([&] { return isAt("TowerBoss"); });
    if (map) map->ShowLegend(false);
    co_await Until([&] { return isAt("TowerSurprise"); });
    if (climb) Tween::Scroll(climb, vec2(0, 0), 0.3f);
}

} // namespace

Task<> TutorialFlows::Introduce(TutorialType lesson) {
    co_await Seconds(1); // it slides into sight
    // The tower map has a wait of its own and doesn't go through Calm.
    if (lesson == Tower_Revamp_Step_1) co_return co_await ExplainTheTowerMap();
    co_await Calm();
    if (lesson == Arena_Intro_Step_1) co_await ExplainTheArena();
    else co_await Lessons().ShowOnce(lesson);
}

void TutorialFlows::ReTriggerShrine() {
    // Must come first, since ShowOnce shows only what isn't completed.
    Lessons().Forget(City_ShrineUpgrade_Step_1);
    PopupManager::Instance()->StartTask(Lessons().ShowOnce(City_ShrineUpgrade_Step_1));
}

void TutorialFlows::ResetAndPlayArenaTutorial() {
    // Each one is forgotten, not just the first, because Show asks IsDue for every single lesson.
    for (auto lesson : arenaLessons) Lessons().Forget(lesson);
    PopupManager::Instance()->StartTask(ExplainTheArena());
}
