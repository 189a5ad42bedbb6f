// The icon of a status effect beside the combatant that carries it.
#pragma once

#include "battle/view/battle_icon.h"

class StatusEffect;

class StatusIcon : public BattleIcon {
public:
    REFLECTED_TYPE(StatusIcon)
    static constexpr const char* Template = "Battle/StatusIcon";

    Event<bool, const std::string&, const Sprite*> OnInfo; // to show or hide this text and picture

    void Setup(std::shared_ptr<const StatusEffect> effect); // again at each change

protected:
    void Explain(bool show) override;
    std::string Explanation() const override;

private:
    std::shared_ptr<const StatusEffect> status;
};
