#include "perks/statuses/status_icon.h"

#include "engine/ui/image.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(StatusIcon, BattleIcon)

void StatusIcon::Setup(std::shared_ptr<const StatusEffect> effect) {
    status = std::move(effect);
    if (auto* shape = Get<Image>()) shape->sprite = SpriteRef(status->isDebuff ? "status-bad" : "status-good");
    Show(status->Icon.Get(), status->IconCount());
}

void StatusIcon::Explain(bool show) {
    if (status) OnInfo.Raise(show, status->Tooltip(), status->Icon.Get());
}
