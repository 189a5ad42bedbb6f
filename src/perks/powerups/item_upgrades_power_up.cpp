#include "app/popup_manager.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "perks/powerups/power_up.h"

namespace {

// The hero may upgrade so many items right away, one dialog after the other. What is still owed
// stands in the run's record: the map offers the rest after a restart.
class ItemUpgradesPowerUp : public InstantPowerUp {
public:
    int upgradesCount = 0;

    void OnPowerUpAcquired() const override {
        if (!Run()) return; // a hero that nobody plays yet
        Owe(upgradesCount);
        if (auto* popups = PopupManager::Instance()) popups->StartTask(OfferUpgrades(*popups, upgradesCount));
    }

    REFLECT_TYPE(ItemUpgradesPowerUp, InstantPowerUp, upgradesCount)

private:
    // Level-ups after a battle are made on the run, not on the copy that fought.
    static PlayerState* Run() {
        auto* game = GameManager::Instance();
        if (!game) return nullptr;
        return LiveScene::Find(LiveScene::Kind::Battle) ? game->playerState.get() : game->RealCurrentPlayerState();
    }
    static void Owe(int more) {
        int& owed = Run()->PendingPerkSmithsHammerUpgradePopupCount;
        owed = std::max(0, owed + more);
        GameManager::Instance()->SavePlayerState();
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
