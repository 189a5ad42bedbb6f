#include "app/popup_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "perks/powerups/power_up.h"

namespace {

// The hero may upgrade so many items right away, one dialog after the other. What is still owed
// stands in the run's record: the map offers the rest after a restart.
class ItemUpgradesPowerUp : public InstantPowerUp {
public:
    int upgradesCount = 0;

    void OnPowerUpAcquired() const override {
        auto* game = GameManager::Instance();
        if (!game || !game->RealCurrentPlayerState()) return; // a hero that nobody plays yet
        Owe(upgradesCount);
        if (auto* popups = PopupManager::Instance()) popups->StartTask(OfferUpgrades(*popups, upgradesCount));
    }

    REFLECT_TYPE(ItemUpgradesPowerUp, InstantPowerUp, upgradesCount)

private:
    static void Owe(int more) {
        auto& game = *GameManager::Instance();
        int& owed = game.RealCurrentPlayerState()->PendingPerkSmithsHammerUpgradePopupCount;
        owed = std::max(0, owed + more);
        game.SavePlayerState();
    }
    static Task<> OfferUpgrades(PopupManager& popups, int count) {
        for (; count > 0; count--) {
            co_await Until([&popups] { return !popups.ArePopupsOpen(); });
            Ref<BasePopUp> dialog = popups.OpenPopup("UpgradePopup");
            co_await Until([&] { return !dialog; });
            Owe(-1);
        }
    }
};

} // namespace
