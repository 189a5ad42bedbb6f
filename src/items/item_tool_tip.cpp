/*
 * Writes out what an item does, as lines with a picture, coloured numbers and the bonuses from the
 * hero's energies. AddBlocks makes a block for each action, or for each passive if there are no
 * actions, and the action blocks first pass their action through AsUsed so that the numbers
 * include power-ups. In battle the numbers come from the host; outside, from the holder's stats or
 * the run's hero. Fill uses these blocks for the small bubble and then hides the marks and buttons
 * that can't be tapped there.
 */
#include "items/item_tool_tip.h"

#include "app/hint.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/palette.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/item.h"
#include "items/item_action_effects.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/status_effect.h"

REFLECTION_TYPE(ItemToolTipAction, Component, descriptionLabel, icon, infoMark)
REFLECTION_TYPE(ItemToolTipActionContainer, Component, LocalizedDamageDescription, LocalizedHealDescription,
                LocalizedShieldDescription, localizedIgnoreShieldLabel, localizedChallengeLabel, redEnergyColor,
                greenEnergyColor, blueEnergyColor, whiteEnergyColor, numberColor, pierceColor, itemActionTemplate,
                aoeEnemy, aoeAlly, ofFoe, lines)
REFLECTION_TYPE(ItemToolTipPassiveAction, Component, descriptionLabel)
REFLECTION_TYPE(ItemToolTipPassiveActionAlly, ItemToolTipPassiveAction, allyInfoButton)
REFLECTION_TYPE(ItemToolTip, Component, ItemNameLabel, itemUsesLabel, lines, statusLabel, more)

void ItemToolTipAction::Setup(const std::string& text, const EfficencyFormulaData& data, const Picture& picture) {
    descriptionLabel->text = text;
    // A picture without a name switches the icon off, and its old sprite and colour are then left
    // as they were.
    icon->SetEnabled(!picture.name.empty());
    if (icon->IsEnabled()) {
        icon->sprite = SpriteRef("sticker:" + std::string(picture.name));
        icon->color = Palette::Get(picture.color);
    }
    // Kept with the line, because the mark shown here depends on whether there is a formula to
    // explain.
    efficencyData = data;
    infoMark->SetActive(data.Explains());
}

// Strips the prefix that ItemToolTipAction::Setup puts back: "sticker:flame" becomes "flame".
// Without a colon find gives npos, npos + 1 wraps to 0, and the whole name stays.
static ItemToolTipAction::Picture MagicPicture(const SpriteRef& icon) {
    std::string_view name = icon.Name();
    return {name.substr(name.find(':') + 1), "Magic"};
}

static std::string InColor(const std::string& text, const std::string& color) {
    return "<color=" + color + ">" + text + "</color>";
}

// Writes a label such as " (+3)" for each colour at work, in the order red, green, blue, white.
// The effectiveness decides, not the increase, so a colour that is at work but adds nothing yet
// still shows " (+0)". Heal and shield lines pass false for alsoWhite and so leave white out.
template <class Stat> std::string ItemToolTipActionContainer::BonusLabels(const Stat& stat, bool alsoWhite) const {
    std::string labels;
    auto add = [&](float effectiveness, int increase, const std::string& color) {
        if (effectiveness > 0) labels += InColor(" (+" + std::to_string(increase) + ")", color);
    };
    add(stat.RedEnergyStatEffectiveness, stat.RedEnergyStatIncrease, redEnergyColor);
    add(stat.GreenEnergyStatEffectiveness, stat.GreenEnergyStatIncrease, greenEnergyColor);
    add(stat.BlueEnergyStatEffectiveness, stat.BlueEnergyStatIncrease, blueEnergyColor);
    if (alsoWhite) add(stat.WhiteEnergyStatEffectiveness, stat.WhiteEnergyStatIncrease, whiteEnergyColor);
    return labels;
}

// Lines appear in the order of the calls. The OnInfoView of each is passed on to the container, so
// a listener needs to know the block and not its single lines.
void ItemToolTipActionContainer::AddLine(const std::string& text, const ItemToolTipAction::Picture& picture,
                                         const EfficencyFormulaData& data) {
    auto* line = itemActionTemplate.Instantiate<ItemToolTipAction>(lines.Get());
    line->Setup(text, data, picture);
    line->OnInfoView.Add(this, &ItemToolTipActionContainer::InfoView);
}

// What all lines of an item have in common: the hero's energies, and how much of each the item asks for.
static EfficencyFormulaData FormulaOf(const ItemScriptable& item, const CharacterStats* stats) {
    EfficencyFormulaData data;
    auto count = [](auto& energies, EnergyType type) {
        return int(std::count(energies.begin(), energies.end(), type));
    };
    // Without stats the totals are left at their defaults, while the shares of the cost below are
    // still worked out.
    if (stats) {
        data.TotalRedEnergy = count(stats->EnergyDeckStored, EnergyType::RedEnergy);
        data.TotalGreenEnergy = count(stats->EnergyDeckStored, EnergyType::GreenEnergy);
        data.TotalBlueEnergy = count(stats->EnergyDeckStored, EnergyType::BlueEnergy);
        data.TotalWhiteEnergy = count(stats->EnergyDeckStored, EnergyType::WhiteEnergy);
    }
    // The item's share of a colour, already scaled by its multiplier: a cost of one red and one
    // blue with a multiplier of 0.4 gives 0.2 for each of the two.
    auto share = [&](EnergyType type) {
        if (item.cost->empty()) return 0.f;
        return float(count(*item.cost, type)) / float(item.cost->size()) * item.energyInfluenceMultiplier;
    };
    data.CostRedEfficiency = share(EnergyType::RedEnergy);
    data.CostGreenEfficiency = share(EnergyType::GreenEnergy);
    data.CostBlueEfficiency = share(EnergyType::BlueEnergy);
    data.CostWhiteEfficiency = share(EnergyType::WhiteEnergy);
    return data;
}

// Colours that add nothing to the line are left out; until the Basin is deeper that is each of them.
template <class Stat> static EfficencyFormulaData With(EfficencyFormulaData data, const Stat& stat) {
    // data is a copy, so the caller can use the same common formula again for its next line.
    data.RedEfficiency = stat.RedEnergyStatIncrease;
    data.GreenEfficiency = stat.GreenEnergyStatIncrease;
    data.BlueEfficiency = stat.BlueEnergyStatIncrease;
    data.WhiteEfficiency = stat.WhiteEnergyStatIncrease;
    if (stat.RedEnergyStatEffectiveness <= 0) data.CostRedEfficiency = 0;
    if (stat.GreenEnergyStatEffectiveness <= 0) data.CostGreenEfficiency = 0;
    if (stat.BlueEnergyStatEffectiveness <= 0) data.CostBlueEfficiency = 0;
    if (stat.WhiteEnergyStatEffectiveness <= 0) data.CostWhiteEfficiency = 0;
    return data;
}

// Outside battles: of whoever the card belongs to, or else of the run's hero.
static std::vector<Shared<PowerUp>> PowerUpsOf(const CharacterStats* owner) {
    if (owner) return owner->PowerUpsOfPerks();
    auto* game = GameManager::Instance();
    return game && game->playerState ? game->playerState->allPowerUps() : std::vector<Shared<PowerUp>>();
}

// Gives the action as it would really be used, on a copy, so the item's own action stays as
// written. With a host the fighter prepares it and its battle power-ups strengthen the statuses;
// without one the power-ups from perks are applied here by hand.
ItemAction ItemToolTip::AsUsed(const ItemAction& written, Character* host, const CharacterStats* hostStats) {
    if (host) {
        auto action = host->Prepared(written);
        for (auto& powerUp : host->battlePowerups) powerUp->StrengthenStatuses(action);
        return action;
    }
    auto action = written.GetClone();
    for (auto& powerUp : PowerUpsOf(hostStats)) {
        // Two separate checks, since one power-up may be of both kinds; it then rewrites the
        // action before it strengthens the statuses.
        if (auto* rewrites = dynamic_cast<const ItemPowerUp*>(powerUp.get())) rewrites->ModificateItemAction(action);
        if (auto* inBattle = dynamic_cast<const BattlePowerUp*>(powerUp.get())) inBattle->StrengthenStatuses(action);
    }
    // Counted into the hit so that multipliers in DamageText work on the whole of it. DamageText
    // takes the extra part out again at its end.
    action.DamageStat.CurrentValue += action.ExtraDamage(nullptr, hostStats);
    return action;
}

// Elements that aren't listed share the picture of a plain blow.
static ItemToolTipAction::Picture PictureOf(Element element) {
    switch (element) {
    case Element::fire: return {"flame", "Fire"};
    case Element::thunder: return {"lightning-trio", "Thunder"};
    case Element::ice: return {"snowflake-1", "Ice"};
    case Element::earth: return {"stone-block", "Earth"};
    default: return {"punch", "Attack"};
    }
}

// Needs a host, because piercing depends on the shield of the target. A host that has no target
// yet is judged as if facing a shield of 0.
static bool PiercesNow(const ItemAction& action, const Character* host) {
    return host &&
           Character::Pierces(action.pierceDamage, host, host->Target ? host->Target->currentStats->CurrentShield : 0);
}

std::string ItemToolTipActionContainer::DamageText(const ItemAction& action, Character* host,
                                                   const CharacterStats* hostStats) const {
    float amount = host ? host->DamageOf(action) : action.Damage();
    // With a host DamageOf gives the amount; outside battles the multipliers of the power-ups have
    // to be applied here.
    if (!host)
        for (auto& powerUp : PowerUpsOf(hostStats))
            if (auto* inBattle = dynamic_cast<const BattlePowerUp*>(powerUp.get()))
                inBattle->DamageMultiplier(nullptr, action, amount);
    bool pierces = PiercesNow(action, host);
    // Must come before the extra damage is taken off, as piercing strengthens the whole hit. The
    // result is rounded and gets its own colour.
    if (pierces) amount = float(Round(amount * ItemAction::PIERCE_EXTRA_DAMAGE));
    amount -= action.ExtraDamage(host, hostStats); // lines of their own tell that; together they are the hit
    return InColor(NumberText(amount), pierces ? pierceColor : numberColor);
}

// Before a fight: a reflection has the hero's cards.
static bool IsOfWhoWaits(const CharacterStats* stats) {
    // Compares the stats objects themselves, so stats with equal values but of somebody else don't
    // match.
    auto* game = GameManager::Instance();
    return game && game->EncounterData &&
           std::ranges::any_of(game->EncounterData->EnemyBrainInstance,
                               [stats](auto& foe) { return foe->baseStats.get() == stats; });
}

// Outside battles cards of foes are theirs, unless the foe has become a guest.
static bool IsOfFoe(const ItemScriptable& item, const Character* host, const CharacterStats* stats) {
    if (host) return dynamic_cast<const Enemy*>(host);
    // Has to stand before the look at the path: a guest's items may still lie under
    // Items/Enemies/.
    if (stats && stats->IsGuest()) return false;
    return item.path.starts_with("Items/Enemies/") || IsOfWhoWaits(stats);
}

// Else its effects speak of somebody else's life and shield.
static bool IsOfHero(const ItemScriptable& item, const Character* host, const CharacterStats* stats) {
    // Not simply the opposite of IsOfFoe: items under Items/Friends/ belong to neither.
    if (host) return host->IsPlayer;
    return !item.path.starts_with("Items/Enemies/") && !item.path.starts_with("Items/Friends/") && !IsOfWhoWaits(stats);
}

// Who gets what an action does. Of a foe's that is always told, as the hero sees it.
void ItemToolTipActionContainer::ShowReceivers(const ItemAction& action, bool byFoe) {
    // An action for many picks the mark of its side, one for a single receiver picks ofFoe. It is
    // a reference because the loop below compares addresses to find the chosen mark.
    auto& shown = action.aoe ? action.self ? aoeAlly : aoeEnemy : ofFoe;
    // A hero's action with a single receiver therefore shows none of the three, while a foe's
    // always shows one.
    for (auto* receivers : {&aoeAlly, &aoeEnemy, &ofFoe})
        (*receivers)->SetActive(receivers == &shown && (action.aoe || byFoe));
    if (!byFoe) return;
    // Said from the hero's side: a foe's area attack reads "item_your_side", and what a foe does
    // to itself reads "item_itself".
    const char* key = action.self  ? action.aoe ? "item_its_side" : "item_itself"
                      : action.aoe ? "item_your_side"
                                   : "item_you";
    LocalizedLabel::Show(shown->Need<Label>(), {"ItemEffects", key});
}

// Writes one action in a fixed order: damage and piercing, debuffs, buffs, other effects, heal,
// shield and the challenge. Parts that do nothing get no line. The action from AsUsed supplies the
// numbers, and one common formula is narrowed down for each line by With.
void ItemToolTipActionContainer::Setup(const ItemAction& written, Character* host, const CharacterStats* hostStats,
                                       const ItemScriptable& itemInfo) {
    auto action = ItemToolTip::AsUsed(written, host, hostStats);
    auto formula = FormulaOf(itemInfo, hostStats);
    ShowReceivers(action, IsOfFoe(itemInfo, host, hostStats));

    if (action.Damage() > 0) {
        auto element = LocalizedText{"ItemEffects", std::string(NameOf(action.element))};
        auto amount = DamageText(action, host, hostStats) + BonusLabels(action.DamageStat, true);
        AddLine(LocalizedDamageDescription.With({amount, element}).Text(), PictureOf(action.element),
                With(formula, action.DamageStat));
        if (action.pierceDamage) {
            // If the shield is being pierced right now, the damage above already contains the
            // bonus, so this line says so instead of promising it.
            bool isDoubled = PiercesNow(action, host); // in the line above
            AddLine(isDoubled ? Texts::Get("ItemEffects", "item_is_doubled") : localizedIgnoreShieldLabel.Text(),
                    {"broken-shield", "Coral"});
        }
    }
    // Pointers to members let one loop serve both lists, debuffs first.
    for (auto statuses : {&ItemAction::debuffs, &ItemAction::buffs})
        for (auto& status : ItemAction::MergeStatusEffects(action.*statuses)) {
            auto first = std::ranges::find(written.*statuses, status->StatusType(), &StatusEffect::StatusType);
            EfficencyFormulaData data; // of one that energies don't strengthen there is nothing to explain
            if (status->EfficiencyMultiplier > 0) data = With(formula, *status);
            data.StatusMultiplier = status->EfficiencyMultiplier;
            data.StatusAmount = (*first)->AmountOfOne();
            // The increases count for one unit of the status, so they are multiplied on a copy for
            // the label: an increase of 2 with an amount of 3 reads (+6). The status and the
            // formula in data keep the value for one. The effectiveness isn't multiplied, as the
            // label only asks whether it is above 0.
            EnergyInfluence bonus = *status;
            for (auto* increase : {&bonus.RedEnergyStatIncrease, &bonus.GreenEnergyStatIncrease,
                                   &bonus.BlueEnergyStatIncrease, &bonus.WhiteEnergyStatIncrease})
                *increase *= data.StatusAmount;
            AddLine(status->GetLocalizedDescriptionWithEfficency(BonusLabels(bonus, true)), MagicPicture(status->Icon),
                    data);
        }
    for (auto& effect : action.CustomEffects)
        if (effect->WorksWith(action))
            AddLine(effect->GetDescription(host, hostStats, IsOfHero(itemInfo, host, hostStats)),
                    MagicPicture(effect->Icon));

    // Debuffs that it is sure to wash off first lessen nothing any more.
    auto held = host && action.self ? host->currentStats->statusEffects : Character::StatusEffects();
    // held is a copy of the list, so erasing from it takes nothing off the fighter. It is empty
    // without a host or when the action is for somebody else.
    auto isWashed = [](auto& status) { return status->isDebuff && status->CanBeWashedOff(); };
    for (auto& effect : action.CustomEffects)
        if (auto* wash = dynamic_cast<const ItemActionRemoveDebuffEffect*>(effect.get()))
            if (std::ranges::count_if(held, isWashed) <= wash->totalToRemove) std::erase_if(held, isWashed);
    if (action.Heal() > 0) {
        float amount = host ? host->HealOf(action) : action.Heal();
        // host can be dereferenced because held has entries only when there is one.
        for (auto& status : held) status->OnPreHeal(*host, amount);
        AddLine(LocalizedHealDescription
                    .With({InColor(NumberText(amount), numberColor) + BonusLabels(action.HealStat, false)})
                    .Text(),
                {"heart-plus", "Heal"}, With(formula, action.HealStat));
    }
    if (action.ShieldAmount() > 0) {
        float amount = host ? host->ShieldOf(action) : action.ShieldAmount();
        // The same remaining statuses get their say on the shield, after the host has worked out
        // its amount.
        for (auto& status : held) status->OnPreShield(*host, amount);
        AddLine(LocalizedShieldDescription
                    .With({InColor(NumberText(amount), numberColor) + BonusLabels(action.ShieldStat, false)})
                    .Text(),
                {"bordered-shield", "Guard"}, With(formula, action.ShieldStat));
    }
    if (action.challenge) AddLine(localizedChallengeLabel.Text(), {"stopwatch", "Gold"});
}

// Called after Setup, so that this note becomes the last line of the block. Both notes share that
// line, parted by a comma, and an item with no limits gets none.
void ItemToolTipActionContainer::ShowUses(const Item& card) {
    auto& info = *card.itemInfo;
    std::string text;
    auto add = [&](const char* key, int count) {
        text += (text.empty() ? "" : ", ") + Texts::Get("ItemEffects", key, {count});
    };
    if (info.isConsumable()) {
        auto& memory = card.persistanData();
        // Uses that are queued count as spent already: of 3 uses, 1 spent and 1 in the queue leave
        // 1.
        int left = info.currentStats.Uses - memory.currentUses - memory.inQueueCount;
        // With the perk the line appears even when nothing is left; without it a used up item says
        // nothing here.
        if (card.HostStats && card.HostStats->HasUnlimitedConsumablesPerk()) add("item_refills", left);
        else if (left > 0) add("item_gone_after", left);
    }
    if (info.UsesPerTurn > 0) add("item_uses_a_turn", info.UsesPerTurn);
    if (!text.empty()) AddLine(text, {"cycle", "Magic"});
}

void ItemToolTipPassiveAction::Setup(const std::shared_ptr<ItemPassive>& itemPassive) {
    passive = itemPassive;
    descriptionLabel->text = passive->GetLocalizedDescription();
}

void ItemToolTipPassiveActionAlly::Setup(const std::shared_ptr<ItemPassive>& itemPassive) {
    ItemToolTipPassiveAction::Setup(itemPassive);
    // Cleared first, so that a second Setup doesn't make one tap open the information twice.
    allyInfoButton->OnClick.Clear();
    allyInfoButton->OnClick.Add(this, [this] {
        // Looks at the passive when tapped, so it follows the latest Setup.
        if (auto* ally = dynamic_cast<ISummonableAllyPassive*>(passive.get())) ally->OnInfoTapped();
    });
}

// ---- the bubble

void ItemToolTip::OpenFor(Item& card) {
    // If no hint opens there is nothing to fill.
    if (auto* hint = Hint::Open(card.GetObject(), "Items/ToolTip")) hint->Need<ItemToolTip>().Fill(card);
}

void ItemToolTip::Fill(const Item& card) {
    auto& itemInfo = *card.itemInfo;
    ItemNameLabel->text = itemInfo.LocalizedName();
    // UsesPerTurn of 0 means no limit, so a counter such as 1/0 must not be seen.
    itemUsesLabel->GetObject().SetActive(itemInfo.UsesPerTurn > 0);
    itemUsesLabel->text = std::to_string(itemInfo.currentTurnUses) + "/" + std::to_string(itemInfo.UsesPerTurn);
    // Must come before the lines and buttons are gathered below, since it creates them.
    AddBlocks(*lines, card, card.Host.Get(), card.HostStats.get());
    auto told = lines->GetAllInChildren<ItemToolTipAction>(true);
    for (auto* line : told) line->HideMark();
    // The bubble lets every finger through; the preview has these buttons.
    for (auto* button : lines->GetAllInChildren<Button>(true)) button->GetObject().SetActive(false);

    std::string statuses; // why the card looks so
    // One row for each status of the card, as name and explanation; without any the label is
    // hidden.
    for (auto& status : card.statusEffects)
        statuses += (statuses.empty() ? "" : "\n") + status->Name() + ": " + status->Tooltip(&card);
    statusLabel->text = statuses;
    statusLabel->GetObject().SetActive(!statuses.empty());

    // The preview also has a note, and says what words mean and what energies add.
    more->SetActive(itemInfo.ExtraDescription || std::ranges::any_of(told, &ItemToolTipAction::Explains) ||
                    std::ranges::any_of(itemInfo.currentStats.actions, [](auto& action) {
                        return action.pierceDamage || !action.buffs.empty() || !action.debuffs.empty();
                    }));
}

// Puts the blocks under parent and returns those of actions, so that the caller can reach them.
// Passives are written only if the item has no actions, and the returned list is then empty.
std::vector<ItemToolTipActionContainer*> ItemToolTip::AddBlocks(Object& parent, const Item& card, Character* host,
                                                                const CharacterStats* hostStats) {
    auto& itemInfo = *card.itemInfo;
    auto add = [&](const char* kind) {
        // A plus goes between two blocks. It depends on what parent already holds, so leftover
        // children would put one before the first block too.
        if (parent.ChildCount() > 0) Object::Instantiate("Items/Preview/Plus", &parent);
        return Object::Instantiate(kind, &parent);
    };
    std::vector<ItemToolTipActionContainer*> blocks;
    for (auto& action : itemInfo.currentStats.actions) {
        blocks.push_back(add("Items/Preview/Action")->Get<ItemToolTipActionContainer>());
        blocks.back()->Setup(action, host, hostStats, itemInfo);
    }
    if (!blocks.empty()) {
        // The uses belong to the whole item, so they are told once, under its last action.
        blocks.back()->ShowUses(card);
        return blocks;
    }
    for (auto& passive : itemInfo.currentStats.Passives) {
        // A passive that summons an ally gets the template with the button for information about
        // that ally.
        bool summons = dynamic_cast<ISummonableAllyPassive*>(passive.get());
        add(summons ? "Items/Preview/AllyPassive" : "Items/Preview/Passive")
            ->Need<ItemToolTipPassiveAction>()
            .Setup(passive);
    }
    return blocks;
}
