/*
 * Turns discarded items into progress towards the hero's next absorb level. Drop asks the player
 * and listens for the item's discard, DropItem then adds the item's share to the bar, and LevelUp
 * hands out the perks for each full bar. The lasting values are AbsorbEXP and AbsorbLvl in the
 * player state; percent is a working copy that UpdateView reads back from there. So DropItem has
 * to store percent before it saves and before it updates the view.
 */
#include "items/absorb_slot.h"

#include "app/audio_system.h"
#include "app/localize_smart_text.h"
#include "classes/class_scriptable.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "engine/motion/animator.h"
#include "engine/palette.h"
#include "engine/text/letter_case.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(AbsorbSlot, CardPlace, fillBar, futureBar, background, slime, futureColorOnLevelUp, futureStartColor,
                levelLabel, maxHPLabel, anim)

static PlayerState* Run() {
    // Null without a game manager or a player state. UpdateView checks for that; NextPerks,
    // DropItem and LevelUp don't, and need a run in progress.
    auto* game = GameManager::Instance();
    return game ? game->playerState.get() : nullptr;
}

static int ExtraHP(const std::vector<Shared<Perk>>& perks) {
    int sum = 0;
    for (auto& perk : perks) sum += perk->ExtraFlatHP();
    return sum;
}

// "WARRIOR" and "WARRIOR_TUTORIAL" look like "Warrior" of the palette.
static Color ClassColor(const std::string& playerClass) {
    auto name = playerClass.substr(0, playerClass.find('_'));
    // An empty name has to be caught first: it has no first letter, and substr(1) on it would
    // throw. It gets the default colour.
    return name.empty() ? Color() : Palette::Get(name[0] + LowerCase(name.substr(1)));
}

// Draws the state as it is now, then again at each change of the state that the scene reports.
void AbsorbSlot::Awake() {
    UpdateView();
    if (auto* scene = LiveScene::Current())
        scene->GameEventSystem.AddEventListener<OnStateModificatedEvent>(this, &AbsorbSlot::UpdateView);
}

// Past the last level that the class names, each further one brings the same as that.
std::vector<Shared<Perk>> AbsorbSlot::NextPerks() const {
    auto classData = Run()->currentClassData();
    if (!classData || classData->StatsPerAbsorbLevel.empty()) return {};
    auto& levels = classData->StatsPerAbsorbLevel;
    // AbsorbLvl counts from 0 and is the index of the level to come. With three levels named, 0, 1
    // and 2 take their own perks, and 3 or 5 take those of index 2 again.
    return levels[std::min(size_t(Run()->AbsorbLvl), levels.size() - 1)].perksToAdd;
}

void AbsorbSlot::UpdateView() {
    if (!Run()) return;
    percent = Run()->AbsorbEXP;
    fillBar->fillAmount = percent;
    slime->color = ClassColor(Run()->playerClass);
    // Stored from 0, shown from 1.
    levelLabel->UpdateText(Run()->AbsorbLvl + 1);
    maxHPLabel->text = "+" + std::to_string(ExtraHP(NextPerks()));
}

// Five common items fill an empty bar, or two rare ones; a legendary one does it alone.
float AbsorbSlot::GetPercent(Rarity rarity) {
    switch (rarity) {
    case Rarity::COMMON: return 0.2f;
    case Rarity::UNCOMMON: return 0.3f;
    case Rarity::RARE: return 0.5f;
    case Rarity::EPIC: return 0.7f;
    case Rarity::LEGENDARY: return 1;
    }
    return 0;
}

// In whole tenths: what adds up to a level is one.
float AbsorbSlot::PercentWith(const Item& card) const {
    // Rounding also removes what floats leave behind: after 1.3 - 1 the bar holds slightly less
    // than 0.3, and the next item brings it back to a whole tenth.
    return float(Round((percent + GetPercent(card.itemInfo->rarity)) * 10)) / 10;
}

// An item still on offer in a shop isn't the hero's yet, so it can't be absorbed.
bool AbsorbSlot::Takes(const Item& card) const { return !card.InShop(); }

void AbsorbSlot::Drop(Item& card) {
    // The listener is in place before the question is asked, so that a discard following the
    // answer is heard.
    Expect(&card);
    AskAbout(card, "ConfirmDiscardPopup");
}

// Previews the bar as it would be with this card, in another colour if that reaches a level. Null
// ends the preview.
void AbsorbSlot::Hover(Item* card) {
    float brightness = card ? 1.3f : 1;
    futureBar->GetObject().SetActive(card);
    background->color = {brightness, brightness, brightness, 1};
    if (!card) return;
    float future = PercentWith(*card);
    futureBar->color = future < 1 ? futureStartColor : futureColorOnLevelUp;
    futureBar->fillAmount = future;
}

void AbsorbSlot::Expect(Item* item) {
    // The same item dropped twice must not be listened to twice, or it would be absorbed twice.
    if (currentItem == item) return;
    if (currentItem) currentItem->OnItemDiscarded.Remove(this, &AbsorbSlot::DropItem);
    currentItem = item;
    if (item) item->OnItemDiscarded.Add(this, &AbsorbSlot::DropItem);
}

void AbsorbSlot::DropItem(Item* item) {
    Expect(nullptr);
    // The sum may pass 1 here: 0.8 and a rare item's 0.5 give 1.3, which the loop below turns into
    // one level and 0.3 of the next bar.
    percent = PercentWith(*item);
    Hover(nullptr);
    // Only without a level, since LevelUp triggers an animation of its own.
    if (percent < 1) anim->SetTrigger("drop");
    for (; percent >= 1; percent -= 1) LevelUp();
    Run()->AbsorbEXP = percent;
    AudioSystem::TriggerEvent("OnAbsorbItem");
    Game().SavePlayerState();
    UpdateView();
    OnAbsorb.Raise();
}

Tween AbsorbSlot::PullIn(Item& card, float delay) {
    constexpr float time = 0.7f;
    Tween::Scale(card, card.GetTransform().LocalScale() * 0.3f, time).Ease(Ease::InBack).Delay(delay);
    // Shrinking and moving share time, easing and delay, so a caller who waits for the returned
    // move has waited for both.
    return Tween::Move(card, vec2(slime->GetTransform().Position()), time).Ease(Ease::InBack).Delay(delay);
}

void AbsorbSlot::LevelUp() {
    // The perks are fetched before AbsorbLvl goes up; afterwards NextPerks would give those of the
    // following level.
    auto perks = NextPerks();
    for (auto& perk : perks) {
        Run()->baseStats.AddPerk(perk);
        CrashReportContext::TrackActionPerkAdded(perk.get(), "Absorb Level Up");
    }
    Run()->AbsorbLvl++;
    anim->SetTrigger("levelUp");
    // Health rises by as much as the perks add to the maximum, so the new points aren't left
    // empty.
    LiveScene::Tell(PlayerReceivedMapEventHealth{.HealAmount = float(ExtraHP(perks))});
}
