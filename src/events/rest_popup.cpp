/*
 * Offers a rest, which changes health by a share of the maximum, or a change of the maximum
 * itself; the signs of healPercent and maxHp decide whether they help or hurt. Open wires the
 * buttons and writes the amounts. Both choices end in ChangeHealth, which applies the change, ends
 * the option, saves and closes, while ClosePopup changes no health.
 */
#include "events/rest_popup.h"

#include "app/hint.h"
#include "app/localize_smart_text.h"
#include "app/percent_text.h"
#include "core/current_run.h"
#include "engine/ui/button.h"
#include "events/event_run.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(RestPopup, OptionPopup, maxHpButton, restButton, laterButton, healPercent, maxHp, healDescriptionLabel,
                maxHealDescriptionLabel)

void RestPopup::Open() {
    OptionPopup::Open();
    restButton->OnClick.Add(this, &RestPopup::OnRestButton);
    maxHpButton->OnClick.Add(this, &RestPopup::OnMaxHp);
    if (laterButton) laterButton->OnClick.Add(this, &RestPopup::ClosePopup);
    // The label gets the amount without its sign: a maximum of 80 gives 24 for both 0.3 and -0.3.
    // Only the loss passed to WarnOf tells them apart.
    float health = std::abs(float(Round(Hero().baseStats.MaxHP() * healPercent)));
    auto tell = [](LocalizeSmartText& label, TextArguments numbers, float loss) {
        label.text = Hero().WarnOf(loss, label.text.With(std::move(numbers)));
        label.Changed();
    };
    tell(*healDescriptionLabel, {LocalizedPercent(std::abs(healPercent) * 100), health}, healPercent < 0 ? health : 0);
    tell(*maxHealDescriptionLabel, {std::abs(maxHp)}, float(-maxHp));
    auto& stats = Hero().baseStats;
    // Only a rest that heals is locked at full health; one that hurts stays open.
    if (healPercent > 0 && stats.CurrentHP >= stats.MaxHP()) LockWith(*restButton, {"Popups", "why_healthy"});
}

void RestPopup::OnRestButton() {
    if (IsClosing()) return;
    auto& stats = Hero().baseStats;
    float change = float(Round(stats.MaxHP() * healPercent));
    // Healing is cut to what is missing: with 70 of 80 and a share of 24 it is 10. Damage isn't
    // cut.
    if (change > 0) change = std::clamp(stats.MaxHP() - stats.CurrentHP, 0.f, change);
    Hero().HasTakenAnyCampfire = true;
    ChangeHealth(change, healPercent < 0 ? "damage" : "heal", "Died by Cursed Rest Popup: Taken % Damage");
}

void RestPopup::OnMaxHp() {
    if (IsClosing()) return;
    // The maximum changes first, then the health by the same amount: -5 lowers the base by 5 and
    // also deals 5 damage.
    Hero().baseStats.BaseMaxHp += float(maxHp);
    if (maxHp > 0) Hero().HasTakenAnyCampfire = true;
    ChangeHealth(float(maxHp), maxHp > 0 ? "max_hp" : "max_hp_reduce", "Died by Cursed Rest Popup: Max HP Reduced");
}

void RestPopup::ChangeHealth(float change, const char* decision, const char* defeatedReason) {
    if (change < 0) {
        Hero().TakeDamage(-change, defeatedReason);
        EventRun::ShowLostLife(-change);
    } else {
        EventRun::Heal(change);
    }
    GameAnalyticsManager::TriggerDecisions(change < 0 ? "CursedRestPopup" : "RestPopup", decision);
    EndOption(true);
    Game().SavePlayerState(); // also sees to a hero who has fallen
    Close();
}

void RestPopup::ClosePopup() {
    if (IsClosing()) return;
    EndOption(false);
    Close();
}
