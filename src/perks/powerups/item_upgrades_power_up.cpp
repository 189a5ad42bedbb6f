#include "app/popup_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/reward_dialogs.h"
#include "perks/powerups/power_up.h"

namespace {

// The hero may upgrade so many items right away, one dialog after the other. What is still owed
// stands in the run's record: the map offers the rest after a restart.
class ItemUpgradesPowerUp : public InstantPowerUp {
public:
    int upgradesCount = 0;

    void OnPowerUpAcquired() const override {
        auto* hero = GameManager::Instance() ? Game().RealCurrentPlayerState() : nullptr;
        if (!hero) return; // a hero that nobody plays yet
        // Saved together with the perk, by whoever gives it.
        hero->PendingPerkSmithsHammerUpgradePopupCount += upgradesCount;
        if (auto* popups = PopupManager::Instance()) popups->StartTask(OfferUpgrades(*popups, upgradesCount));
    }

    REFLECT_TYPE(ItemUpgradesPowerUp, InstantPowerUp, upgradesCount)

private:
    static Task<> OfferUpgrades(PopupManager& popups, int count) {
        co_await Until([&popups] { return !popups.ArePopupsOpen(); });
        constexpr auto dialog = "UpgradePopup No Ignore";
        if (count > 0) popups.OpenPopup<IUpgradeDialog>(dialog)->SetupOwed(dialog, count);
    }
};

} // namespace
