/*
 * Fills the widgets that describe an item: a row of effect icons, a titled text and a panel that
 * breaks down energy efficiency. UpdateView gathers the distinct icons of all actions first and
 * then fits the child objects to them. For the efficiency panel Setup writes the numbers and notes
 * in canBeActive whether there is anything to show; Active reads that flag, so Setup has to run
 * before it.
 */
#include "items/item_detail_widgets.h"

#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/item_action_effects.h"
#include "items/item_scriptable.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(ConsumableQuantity, Component, activeColor, inactiveColor, image)
REFLECTION_TYPE(ItemEffectsView, Component, pierceShieldIcon, shieldIcon, healIcon, iconTemplate)
REFLECTION_TYPE(CustomInfo, Component, icon, title, description)
REFLECTION_TYPE(EfficencyInfo, Component, totalRedEnergies, totalGreenEnergies, totalBlueEnergies, totalWhiteEnergies,
                totalEnergiesLabel, redMultiplierLabel, greenMultiplierLabel, blueMultiplierLabel, whiteMultiplierLabel,
                redEfficiencyEnergiesLabel, greenEfficiencyEnergiesLabel, blueEfficiencyEnergiesLabel,
                whiteEfficiencyEnergiesLabel, allStatusEfficency, group)

void ConsumableQuantity::Setup(bool active) { image->color = active ? activeColor : inactiveColor; }

void ItemEffectsView::UpdateView(const ItemScriptable& item) {
    // Points at icons owned by the item's data and by this view, so the list must not be kept
    // beyond this call.
    std::vector<const SpriteRef*> icons;
    auto add = [&](const SpriteRef& icon) {
        auto same = [&](auto* other) { return other->Get() == icon.Get(); };
        // Empty icons are skipped, and a picture shared by several actions or statuses appears
        // once, at its first position.
        if (icon && std::none_of(icons.begin(), icons.end(), same)) icons.push_back(&icon);
    };
    for (auto& action : item.currentStats.actions) {
        if (action.pierceDamage) add(pierceShieldIcon);
        if (action.ShieldAmount() > 0) add(shieldIcon);
        if (action.Heal() > 0) add(healIcon);
        for (auto& status : action.buffs) add(status->Icon);
        for (auto& status : action.debuffs) add(status->Icon);
        for (auto& effect : action.CustomEffects) add(effect->Icon);
    }
    while (GetObject().ChildCount() < int(icons.size())) iconTemplate.Instantiate(&GetObject());
    // Children are reused from item to item: the loop above has added the lacking ones, and this
    // one hides the surplus. With five children and three icons the last two go inactive.
    size_t index = 0;
    for (auto* child : GetObject().Children()) {
        child->SetActive(index < icons.size());
        if (index < icons.size()) child->Need<Image>().sprite = *icons[index];
        index++;
    }
}

void CustomInfo::Setup(const std::string& newTitle, const std::string& newDescription, const SpriteRef& picture) {
    icon->sprite = picture;
    title->text = newTitle;
    description->text = newDescription;
}

void EfficencyInfo::Setup(const EfficencyFormulaData& data) {
    // Starts out false on each call, so that a panel filled earlier doesn't stay showable when the
    // new data has no row.
    canBeActive = false;
    // As exact as it takes for the sum to add up.
    auto factor = [](float value) { return " * " + NumberText(value, 3); };
    for (auto& label : allStatusEfficency) {
        label->GetObject().SetActive(data.StatusMultiplier > 0);
        label->text = factor(data.StatusMultiplier);
    }

    auto showRow = [&](Label& efficiency, int points, Label& total, int energies, Label& multiplier, float cost) {
        // Switches the label's parent, not only the label. A colour without a cost returns before
        // its texts are touched and doesn't make the panel showable.
        efficiency.GetObject().Parent()->SetActive(cost > 0);
        if (cost <= 0) return;
        total.text = std::to_string(energies);
        // With 2 points and a StatusAmount of 3 the bracket holds +2 and a factor of 3; an amount
        // of 0 or 1 adds no factor.
        efficiency.text =
            "(+" + std::to_string(points) + (data.StatusAmount > 1 ? factor(float(data.StatusAmount)) : "") + ")";
        multiplier.text = factor(cost);
        canBeActive = true;
    };
    showRow(*redEfficiencyEnergiesLabel, data.RedEfficiency, *totalRedEnergies, data.TotalRedEnergy,
            *redMultiplierLabel, data.CostRedEfficiency);
    showRow(*greenEfficiencyEnergiesLabel, data.GreenEfficiency, *totalGreenEnergies, data.TotalGreenEnergy,
            *greenMultiplierLabel, data.CostGreenEfficiency);
    showRow(*blueEfficiencyEnergiesLabel, data.BlueEfficiency, *totalBlueEnergies, data.TotalBlueEnergy,
            *blueMultiplierLabel, data.CostBlueEfficiency);
    showRow(*whiteEfficiencyEnergiesLabel, data.WhiteEfficiency, *totalWhiteEnergies, data.TotalWhiteEnergy,
            *whiteMultiplierLabel, data.CostWhiteEfficiency);
    // A white slot counts the average of the colours besides the white ones.
    int coloured = data.TotalRedEnergy + data.TotalGreenEnergy + data.TotalBlueEnergy;
    // Red 4, green 2 and blue 1 make 7 / 3, shown to two decimals as 2.33 and a plus sign.
    totalEnergiesLabel->text = NumberText(float(coloured) / 3, 2) + "+";
}

void EfficencyInfo::Active(bool active) {
    // A fade still waiting from an earlier call would otherwise hide the panel while it is held
    // open.
    Tween::KillAll(group);
    // Runs for a release as well, so the panel is at full strength again before its delayed fade.
    group->alpha = canBeActive ? 1.f : 0.f;            // at once: a tap is short
    if (!active) Tween::Fade(group, 0, 0.1f).Delay(2); // time to read it
}
