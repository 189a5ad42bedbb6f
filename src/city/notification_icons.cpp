/*
 * Switches each dot on or off by the answer to one virtual question. The base class settles when
 * it is asked: after a change of the account, and again on a short timer. The classes below hold
 * one rule each and are looked up by reflection, so nothing else here names them.
 */
#include "city/notification_icons.h"

#include "city/city_bus.h"
#include "city/city_town_hall_ui.h"
#include "city/pets_manager.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "quests/quest_manager.h"

REFLECTION(NotificationIconBase, Component)

void NotificationIconBase::Start() {
    CityBus().AddEventListener<OnStateModificatedEvent>(this, &NotificationIconBase::UpdateView);
    StartTask(KeepUpToDate());
}

// A task, since a hidden dot gets no Update.
Task<> NotificationIconBase::KeepUpToDate() {
    // The wait stands in the step of the loop, so the first check comes before any waiting.
    for (;; co_await UnscaledSeconds(refreshInterval)) UpdateView();
}

void NotificationIconBase::UpdateView() { GetObject().SetActive(NotificationIconActive()); }

namespace {

// Something can be built.
class NotificationIconTownHall : public NotificationIconBase {
    REFLECT_TYPE(NotificationIconTownHall, NotificationIconBase)

    bool NotificationIconActive() const override {
        auto& upgrades = AssetDataManager::Instance()->townhallUpgradeScriptables;
        return std::any_of(upgrades.begin(), upgrades.end(), [](auto& upgrade) {
            // One and the same upgrade must meet all three: not yet owned, on offer, and
            // affordable by its own account.
            return !upgrade->IsUnlocked() && CityTownHallUI::IsOffered(*upgrade) && upgrade->CanBePurchased();
        });
    }
};

// A quest is new, or is to be paid.
class NotificationIconTavern : public NotificationIconBase {
    REFLECT_TYPE(NotificationIconTavern, NotificationIconBase)

    bool NotificationIconActive() const override {
        // Without the tavern no quest counts, not even a new one.
        if (!TownHall().isTavernUnlocked()) return false;
        return std::ranges::any_of(QuestManager::Instance()->activeQuests, [](auto& quest) {
            // An unseen quest lights the dot whatever its progress. A seen one does so once it is
            // completed and its reward can be paid.
            return !quest->HasBeenSeenByTheUser() || (quest->IsCompleted() && quest->Reward()->CanBePaid());
        });
    }
};

// A pet waits to be taken along for the first time.
class NotificationIconPetSelection : public NotificationIconBase {
    REFLECT_TYPE(NotificationIconPetSelection, NotificationIconBase)

    bool NotificationIconActive() const override { return PetsManager::Instance()->HasNew(); }
};

} // namespace
