/*
 * Fills a panel with the life, experience, level and key of the state it is given, and draws
 * attention to the key when a door stays shut. UpdateView sets everything afresh from that state
 * and keeps nothing between calls. Apart from life, parts may be missing from a panel and are then
 * skipped.
 */
#include "map/map_player_stats_ui.h"

#include "app/hint.h"
#include "app/localize_smart_text.h"
#include "core/current_run.h"
#include "core/life_color.h"
#include "engine/numbers.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(MapPlayerStatsUI, Component, HpBar, expBar, HpLabel, expLabel, keyLabel, levelLabel, keySprite, isOfRun,
                missingKeyColor, greenLifeColor, yellowLifeColor, redLifeColor)

static std::string Of(float amount, float whole) { return NumberText(amount) + " / " + NumberText(whole); }

void MapPlayerStatsUI::UpdateView(const PlayerState& state) {
    float life = state.baseStats.CurrentHP, whole = state.baseStats.MaxHP();
    HpBar->fillAmount = life / whole;
    HpBar->color = LifeColor(life / whole, redLifeColor, yellowLifeColor, greenLifeColor);
    auto& run = Game().playerState; // its curse may hide the numbers of its hero
    // Only the hero of the current run is hidden, recognized by his id; the bar still shows his
    // share of life.
    bool isHidden = isOfRun && run && run->id == state.id && run->HasUnknownModifier();
    HpLabel->text = isHidden ? "?\?/?\?" : Of(std::max(life, 0.f), whole);

    // At least 1, since the bar divides by it.
    float threshold = float(std::max(state.ExperienceToLevelUp(), 1));
    if (expBar) expBar->fillAmount = float(state.EXP) / threshold;
    if (expLabel) expLabel->text = Of(float(state.EXP), threshold);
    if (levelLabel) levelLabel->Setup(state.baseStats.Level);
    if (!keyLabel) return;
    keyLabel->GetObject().Parent()->SetActive(state.Rules().hasMap && !state.isChampion);
    keyLabel->text = state.hasKey ? "1 / 1" : "0 / 1";
}

void MapPlayerStatsUI::PingKeyMissing() {
    for (auto* part : {static_cast<Component*>(keySprite.Get()), static_cast<Component*>(keyLabel.Get())}) {
        if (!part) continue;
        // Ends an earlier ping first, so the new one does not start from a half-changed color.
        Tween::CompleteAll(part->GetObject());
        Tween::Tint(part, missingKeyColor, 0.3f).Loops(2, Loop::YoYo);
    }
    if (!keySprite) return;
    // With the key in hand something else keeps the door shut, so the hint gives another text.
    bool isForOthers = Hero().hasKey; // a door of the clock
    Hint::Say(keySprite->GetObject(),
              isForOthers ? LocalizedText{"Overworld", "tower_easier_lock"} : LocalizedText{"Hud", "map_no_key"});
    Tween::PunchRotation(keySprite->GetObject(), 35, 0.3f);
    Tween::Scale(keySprite->GetObject(), 1.1f, 0.3f).Loops(2, Loop::YoYo);
}
