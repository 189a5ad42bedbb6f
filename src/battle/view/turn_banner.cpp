/*
 * Each frame this looks for the fighter whose turn it is, compares it with the one announced last,
 * and slides a banner across the screen with a sound when the two differ. Once the battle has an
 * outcome, turns are no longer followed, and an arena battle gets one closing banner instead. Both
 * paths end in Slide, which replaces whatever slide is still running.
 */
#include "battle/view/turn_banner.h"

#include "app/audio_system.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "classes/class_scriptable.h"
#include "core/player_state.h"
#include "engine/draw/screen.h"
#include "engine/motion/tween.h"
#include "engine/palette.h"
#include "engine/text/texts.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(TurnBanner, Component, label)

static std::string NameOfFoeOrFriend(const Character& one) {
    auto name = one.CharacterName();
    // The first table that has the key wins: a character named "wolf" is looked up as "wolf" among
    // the enemies, then as "wolf_name" among the pets.
    for (auto& [table, key] : {std::pair("Enemies", name), std::pair("Pets", name + "_name")})
        if (Texts::Has(table, key)) return Texts::Get(table, key);
    auto heroClass = one.playerState ? one.playerState->currentClassData() : nullptr; // a rival in the arena
    return heroClass ? heroClass->localizedClassName.Text() : "";
}

void TurnBanner::Update() {
    auto* battle = BattleManager::Instance();
    if (!battle) return;
    if (battle->GetOutcome() != BattleManager::Outcome::None) {
        // The exchange stands behind the arena test, so the flag is set on the first arena frame
        // with an outcome and later frames fall through to the return.
        if (battle->encounter->arenaMode && !std::exchange(toldEnd, true)) { // elsewhere a dialog tells it
            bool won = battle->GetOutcome() == BattleManager::Outcome::Won;
            Slide(Texts::Get("Hud", won ? "battle_round_won" : "battle_round_lost"), won ? "Number" : "Coral");
        }
        return;
    }
    // A copy, because the enemies are appended to it and the battle's own list of allies has to
    // stay as it is.
    auto fighters = battle->Allies;
    auto& enemies = battle->enemyBattleManager->Enemies;
    fighters.insert(fighters.end(), enemies.begin(), enemies.end());
    auto acting = std::find_if(fighters.begin(), fighters.end(), [](auto* one) { return one->isCurrentTurn; });
    auto* now = acting == fighters.end() ? nullptr : *acting;
    if (now == announced) return;
    announced = now; // nobody while a fallen hero is asked: then it is his turn anew
    if (now) Announce(*now);
}

void TurnBanner::Announce(const Character& acting) {
    bool foe = dynamic_cast<const Enemy*>(&acting);
    AudioSystem::TriggerEvent(foe ? "OnFoeTurn" : "OnHeroTurn");
    if (acting.IsPlayer) Slide(Texts::Get("Hud", "battle_your_turn"), "Number");
    else Slide(NameOfFoeOrFriend(acting), foe ? "Coral" : "Text");
}

void TurnBanner::Slide(const std::string& text, std::string_view color) {
    label->text = text;
    label->color = Palette::Get(color);
    if (text.empty()) return;
    auto* banner = GetObject().GetRect();
    // On a screen 1080 wide a banner of 600 starts 840 from the middle, so its near edge lies at
    // 540, just at the border.
    float beyond = (Screen::Size().x + banner->Size().x) / 2;
    // A turn may pass on before the slide of about one second is over. Without this, the old
    // sequence would pull at the same banner, and its last step would hide the new text.
    Tween::KillAll(banner);
    Need<CanvasGroup>().alpha = 1;
    Sequence(banner)
        .Append(Tween::MoveAnchoredX(banner, 0, 0.22f).From(beyond).Ease(Ease::OutCubic))
        .Append(Tween::MoveAnchoredX(banner, -40, 0.6f).Ease(Ease::Linear))
        .Append(Tween::MoveAnchoredX(banner, -beyond, 0.2f).Ease(Ease::InCubic))
        .Call(this, [this] { Need<CanvasGroup>().alpha = 0; }); // the window may become wider
}
