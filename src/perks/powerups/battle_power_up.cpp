/*
 * Carries a power-up's icon through a battle. OnIconCreation hangs it beside the combatant, ties
 * its info event to the tooltip of the view and fills it in. Activate animates it while it exists,
 * and RemoveIcon takes it away together with its explanation, at the end of the battle or earlier.
 */
#include "perks/powerups/battle_power_up.h"

#include "battle/combatants/character.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/power_up_info_ui.h"
#include "perks/powerups/power_up_status_icon.h"

REFLECTION(BattlePowerUp, PowerUp, TriggerOrderNumber)
REFLECTION(ItemPowerUp, BattlePowerUp)
REFLECTION_TYPE(EnergizedStatPowerUp, StatPowerUp)

void IPowerUpBattleIcon::OnIconCreation(Character& character) {
    // Without a view or a picture the reference to the icon stays empty, and Activate and
    // RemoveIcon then do nothing.
    if (!character.UIView || !AsPowerUp().icon) return;
    infoUIToUse = InfoPanel(*character.UIView);
    auto* icon = Object::Instantiate(PowerUpStatusIcon::Template, character.UIView->PowerUpsParent.Get());
    currentStatusIconInstance = icon->Get<PowerUpStatusIcon>();
    auto* view = character.UIView.Get();
    currentStatusIconInstance->OnInfo.Add(
        view, [view](bool show, const std::string& description, const Sprite* picture, PowerUpInfoUI* box) {
            if (box) view->UpdatePowerUpToolTip(show, description, picture, *box);
        });
    currentStatusIconInstance->UpdatePowerUpIcon(*this, character);
}

PowerUpInfoUI* IPowerUpBattleIcon::InfoPanel(CharacterUIView& view) const { return view.PowerUpContainer(); }

void IPowerUpBattleIcon::OnBattleEnd(Character&) { RemoveIcon(); }

void IPowerUpBattleIcon::RemoveIcon() {
    // Makes a repeat do nothing, as when a power-up has removed its icon before the battle ends.
    if (!currentStatusIconInstance) return;
    if (infoUIToUse) infoUIToUse->Show(false); // an explanation ends with what it explains
    currentStatusIconInstance->GetObject().Destroy();
    currentStatusIconInstance = nullptr;
}

void IPowerUpBattleIcon::Activate(float delay, bool loop) const {
    if (currentStatusIconInstance) currentStatusIconInstance->Activate(delay, loop);
}
