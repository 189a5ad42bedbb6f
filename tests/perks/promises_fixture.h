// Perks, curses and statuses do what their texts say: each is played in a battle without pictures, and the
// numbers that come out are those that players read, in their order.
#pragma once

#include "battle/energy/hand.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "engine/assets.h"
#include "items/item_scriptable.h"
#include "perks/perks_fixture.h"

using Numbers = std::vector<float>;

inline Numbers NumbersIn(const std::string& text) {
    Numbers numbers;
    for (size_t i = 0; i < text.size(); i++) {
        if (!std::isdigit(text[i])) continue;
        size_t length = 0;
        numbers.push_back(std::stof(text.substr(i), &length));
        i += length;
    }
    return numbers;
}

// The hero has 1000 health and hits for 100, so that a point of either is a tenth of a percent, or one.
class PromisesTest : public PerksTest {
protected:
    void Begin(const std::function<void(PlayerState&)>& prepare) {
        auto hero = MakeHero({knife, lid, knife, sugarCube});
        hero->baseStats.BaseMaxHp = hero->baseStats.CurrentHP = 1000;
        prepare(*hero);
        SetUpBattle(hero, MeetOnRun(hero, {"TeddyBaron", "Dummy"}));
        for (size_t i : {0u, 1u}) {
            auto& stats = *Foe(i).currentStats;
            stats.weakElements = stats.strongElements = {};
            stats.CurrentHP = stats.BaseMaxHp = 100'000;
        }
        Battle().Begin();
        Hero().SetTarget(&Foe(0));
    }

    // ---- What one can do

    float Deal(float damage, Element element = Element::normal) { return Strike(Hero(), Foe(0), Hit(damage, element)); }
    float Suffer(float damage, Element element = Element::normal) {
        return Strike(Foe(0), Hero(), Hit(damage, element));
    }
    float Extra(Element element = Element::normal) { return Deal(100, element) - 100; } // percent
    std::shared_ptr<StatusEffect> Status(Character& to, const char* name, Character& from) {
        to.ApplyStatusEffect({Definitions::Find<StatusEffect>("Statuses/" + std::string(name))->Clone()}, &from);
        return to.currentStats->statusEffects.empty() ? nullptr : to.currentStats->statusEffects.back();
    }
    void HitWith(const char* status, Element element) {
        auto action = Hit(1, element);
        action.debuffs = {Definitions::Find<StatusEffect>("Statuses/" + std::string(status))->Clone()};
        Strike(Hero(), Foe(0), action);
    }
    // A moment of the power-ups of one side.
    template <class... Args, class... Given>
    void Moment(Character& of, void (BattlePowerUp::*hook)(Args...), Given&&... arguments) {
        for (auto& powerUp : std::vector(of.battlePowerups)) (powerUp.get()->*hook)(arguments...);
    }
    void Moment(void (BattlePowerUp::*hook)(Character&)) { Moment(Hero(), hook, Hero()); }
    Item& Card(size_t index = 0) { return *Hero().inventory->Items().at(index); }
    void QueueCard() { Moment(Hero(), &BattlePowerUp::OnItemEnqueued, Card(), Hero()); }
    void UseCard() {
        Moment(Hero(), &BattlePowerUp::OnItemUse, Card(), Hero());
        Run(1);
    }
    void UseEnergy(Item& card) {
        Hero().OnEnergyUsed(&card, EnergyType::RedEnergy, 1);
        Run(0.5f);
    }

    // ---- What comes of it

    static StatusEffect* Held(Character& by, StatusType type) {
        for (auto& status : by.currentStats->statusEffects)
            if (status->StatusType() == type) return status.get();
        return nullptr;
    }
    static float Count(StatusEffect* status) {
        auto numbers = NumbersIn(status ? status->IconCount() : "");
        return numbers.empty() ? 0 : numbers.front();
    }
    static int Marked(Character& who, StatusType type) {
        auto cards = who.inventory->Items();
        return int(std::count_if(cards.begin(), cards.end(), [&](auto* card) {
            auto& statuses = card->statusEffects;
            return std::any_of(statuses.begin(), statuses.end(),
                               [&](auto& each) { return each->StatusType() == type; });
        }));
    }
    template <class Do> float Healed(Do act) {
        Health(Hero()) = 500;
        act();
        return Health(Hero()) - 500;
    }
    template <class Do> float Lost(Character& who, Do act) {
        float before = Health(who);
        act();
        return before - Health(who);
    }
    template <class Do> float Drawn(Do act) {
        int before = Hero().hand->cardsInHand();
        act();
        return float(Hero().hand->cardsInHand() - before);
    }
    float DrawnMore() { return float(Hero().hand->cardsInHand() - 3); } // than other heroes, in the first turn
    // How often one does it until that is true.
    template <class Do, class Until> static float Times(Do act, Until done) {
        for (int times = 1; times < 50; times++) {
            act();
            if (done()) return float(times);
        }
        return 0;
    }
    float TimesUntilHeld(Character& who, StatusType type, const std::function<void()>& act) {
        return Times(act, [&] { return Held(who, type); });
    }
};

// The names of all definitions of a kind, to play each.
template <class T> std::vector<std::string> NamesIn(const char* folder) {
    Scenes::SetAssets(AssetFolder());
    Definitions::SetRoot(AssetFolder() / "data");
    std::vector<std::string> names;
    for (auto& definition : Definitions::Folder<T>(folder)) names.push_back(definition->name);
    return names;
}
