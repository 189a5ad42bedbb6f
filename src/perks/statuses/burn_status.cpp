/*
 * Spreads fire over item cards and turns an energy spent on them into damage for the bearer.
 * OnUseEnergy only subscribes to the energy; being used or dropped, whichever comes first, ends
 * both subscriptions, and only use leads on to the spark and the Burn task. That task deals its
 * damage after the spark's flight. When too few cards are free, the status ends and a
 * MegaBurnStatus takes its place.
 */
#include "perks/statuses/burn_status.h"

#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "core/quest_events.h"
#include "engine/motion/tween.h"
#include "items/item_action.h"

REFLECTION_TYPE(BurnStatus, CardStatus, burnDamage, MegaBurnStatus)
REFLECTION_TYPE(MegaBurnStatus, BurnStatus)

namespace {

constexpr float flight = 1 / 3.f; // of the spark, in seconds

// Keeps its combatant from using the next item and from ending its turn.
class ItemLock {
public:
    explicit ItemLock(Character& character) : character(&character) { character.LockItemUses(this); }
    ~ItemLock() {
        if (character) character->UnlockItemUses(this);
    }
    // A copy would have its own address and so unlock with a key that was never locked.
    ItemLock(const ItemLock&) = delete;

private:
    Ref<Character> character;
};

} // namespace

TextArguments BurnStatus::DescriptionArguments(const std::string& efficency) const {
    return {WithEfficency(CardCount(), efficency)};
}

// All cards burn as long as the last fire that came.
TextArguments BurnStatus::MarkArguments(const Item& card) const {
    auto& held = card.Host->currentStats->statusEffects;
    // The duration comes from the first status of this type that the card's host holds, since the
    // card may carry an older one; the damage stays this object's own.
    auto last = std::ranges::find(held, StatusType(), &StatusEffect::StatusType);
    return {burnDamage, last == held.end() ? Duration : (*last)->Duration};
}

void BurnStatus::ApplyInventory(Inventory& cards, Character& from) {
    auto free = FreeCards(cards, {::StatusType::Burn, ::StatusType::MegaBurn});
    // The test is strict: with 2 to apply, 3 free cards are enough, but exactly 2 already make the
    // fire grow.
    if (itemsToApply < int(free.size())) return ApplyToSome(std::move(free), itemsToApply);

    // Nothing is left to spread to: the fire grows.
    Duration = 0;
    for (auto* card : cards.Items()) card->RemoveStatusEffect(::StatusType::Burn);
    // MegaBurnStatus is the member here, a status object made ready beforehand, not the class.
    cards.Host->ApplyStatusEffect({MegaBurnStatus}, &from);
}

void BurnStatus::OnUseEnergy(Character& character, Item&, Energy& energy) {
    bearer = &character;
    // Old subscriptions go first, so an energy that comes by twice still burns once.
    ForgetEnergy(&energy);
    energy.OnEnergyUsed.Add(this, &BurnStatus::OnEnergyUsed);
    energy.OnDropEnergy.Add(this, &BurnStatus::ForgetEnergy);
}

void BurnStatus::ForgetEnergy(Energy* energy) {
    energy->OnEnergyUsed.Remove(this, &BurnStatus::OnEnergyUsed);
    energy->OnDropEnergy.Remove(this, &BurnStatus::ForgetEnergy);
}

void BurnStatus::OnEnergyUsed(Energy* energy) {
    ForgetEnergy(energy);
    if (!bearer) return;
    ShowSpark(*energy);
    // The shared pointer keeps this status alive during the wait, even if it is taken off
    // meanwhile.
    bearer->StartTask(Burn(std::static_pointer_cast<BurnStatus>(shared_from_this()), *bearer));
}

void BurnStatus::ShowSpark(const Energy& energy) const {
    if (!bearer->UIView || !bearer->UIView->statusUI) return;
    auto* spark = Object::TryInstantiate("Battle/BurnSpark", &bearer->UIView->GetObject());
    if (!spark) return;
    spark->GetTransform().SetPosition(energy.GetTransform().Position());
    Tween::Move(spark, vec2(bearer->UIView->statusUI->GetTransform().Position()), flight)
        .Ease(Ease::InOutQuad)
        .OnComplete(spark, [spark] {
            // The burst takes its parent and place from the spark, so it must come before Destroy.
            if (auto* burst = Object::TryInstantiate("Battle/BurnBurst", spark->Parent()))
                burst->GetTransform().SetPosition(spark->GetTransform().Position());
            spark->Destroy();
        });
}

Task<> BurnStatus::Burn(std::shared_ptr<BurnStatus> status, Character& character) {
    {
        // The inner block ends the lock before the damage is dealt.
        ItemLock lock(character);
        co_await Seconds(flight);
    }
    // Listening only around this one call keeps other damage out of the quests' burn count.
    if (!character.IsPlayer) character.OnTakeDamage.Add(status.get(), &BurnStatus::OnEnemyTakeDamageByBurn);
    character.TakeDamageByStatusEffect(*status, status->burnDamage, Element::fire, false, false);
    character.OnTakeDamage.Remove(status.get(), &BurnStatus::OnEnemyTakeDamageByBurn);
    AudioSystem::TriggerEvent("OnBurnDamage");
}

void BurnStatus::OnEnemyTakeDamageByBurn(float change) { QuestEvents::Instance()->OnBurnDamage.Raise(-change); }
