// Tells once, when a player has filled a slot with another colour, what that is worth.
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "core/game_events.h"
#include "engine/motion/tween.h"
#include "engine/storage/preferences.h"
#include "engine/ui/canvas_group.h"
#include "items/item.h"
#include "items/item_energy.h"

namespace {

// Listens for used energies until one half-filled slot has taken another colour, then fades its
// CanvasGroup in and out.
class HalfSlotHint : public Component {
    REFLECT_TYPE(HalfSlotHint, Component)

protected:
    void Start() override {
        auto* battle = BattleManager::Instance();
        // Once the hint has been shown, later battles don't even listen.
        if (battle && !Preferences::GetInt(shown))
            battle->GameEventSystem.AddEventListener(this, &HalfSlotHint::OnEnergyUsed);
    }

private:
    static constexpr const char* shown = "HalfSlotHintShown";

    void OnEnergyUsed(const OnPlayerUseEnegyOnAnItem& event) {
        auto& battle = *BattleManager::Instance();
        auto wasted = [&](auto* slot) {
            // The slot is exactly half full, and neither it nor the energy is white. A red energy
            // in a blue slot at 0.5 counts; a white one there doesn't.
            return slot->percent == 0.5f && slot->type != event.usedEnergy && slot->type != EnergyType::WhiteEnergy &&
                   event.usedEnergy != EnergyType::WhiteEnergy;
        };
        auto& slots = event.item->currentCost;
        if (event.item->Host != battle.Player || std::none_of(slots.begin(), slots.end(), wasted)) return;
        // Stops listening before the hint appears, so a second such energy can't start another
        // fade over the first.
        battle.GameEventSystem.RemoveEventListener(this, &HalfSlotHint::OnEnergyUsed);
        Preferences::SetInt(shown, 1);

        auto* group = Get<CanvasGroup>();
        Sequence(group).Append(Tween::Fade(group, 1, 0.2f)).Wait(4).Append(Tween::Fade(group, 0, 0.4f));
        // It lies in the hero's tray, which gives way to those of the enemies.
        battle.Player->OnEndTurn.Add(this, [group] {
            // Without this the sequence would go on and might fade the hint in again after the
            // turn.
            Tween::KillAll(group);
            Tween::Fade(group, 0, 0.2f);
        });
    }
};

} // namespace
