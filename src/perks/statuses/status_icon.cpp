/*
 * Draws a status effect as a battle icon and tells about it on request. Setup stores the effect
 * and hands over its picture and count, while the explanation is built from the stored effect each
 * time it is wanted.
 */
#include "perks/statuses/status_icon.h"

#include "battle/flow/battle_manager.h"
#include "engine/ui/image.h"
#include "perks/statuses/paladin_blessing_status.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(StatusIcon, BattleIcon)

void StatusIcon::Setup(std::shared_ptr<const StatusEffect> effect) {
    status = std::move(effect);
    if (auto* shape = Get<Image>()) shape->sprite = SpriteRef(status->isDebuff ? "status-bad" : "status-good");
    Show(status->Icon.Get(), status->IconCount());
}

std::string StatusIcon::Explanation() const { return status ? status->Name() + ": " + status->Tooltip() : ""; }

void StatusIcon::Explain(bool show) {
    if (auto blessing = std::dynamic_pointer_cast<const PaladinBlessingStatus>(status)) {
        // More than a sentence can say.
        BattleManager::Instance()->GameEventSystem.Dispatch(
            OnPaladinBlessingStatusEffectInfoTappedEvent{{}, blessing, show});
        // Without this return a blessing would raise OnInfo as well, both when shown and when
        // hidden.
        return;
    }
    // Before Setup the cast above yields null too, so control gets here and must not touch the
    // icon.
    if (status) OnInfo.Raise(show, Explanation(), status->Icon.Get());
}
