// The town hall's panel: what can be built, what it costs, and what has to wait.
#pragma once

#include "city/activity_trackers.h"
#include "city/city_feature_panel.h"
#include "core/game_events.h"
#include "engine/definition.h"

class Button;
class Image;
class Label;

// A row of it. One that may not be shown yet is a shadow with a padlock.
class TownHallUpgradeItem : public Component {
public:
    REFLECTED_TYPE(TownHallUpgradeItem)

    Event<TownHallUpgradeItem&> OnUpgradePurchased; // its button was pressed
    Shared<TownHallUpgradeScriptable> Upgrade;

    void Setup(Shared<TownHallUpgradeScriptable> upgrade);
    void UpdateView();
    bool IsOpen() const { return open; }
    void Close(); // shrinks away, and the rows below close up

private:
    Ref<Object> openView, lockedView;
    Ref<Label> titleLabel, descriptionLabel, priceLabel, reasonLabel;
    Ref<Image> icon, chip, shadow;
    Ref<Button> buyButton;
    Ref<Object> notificationIcon;
    bool open = false, closed = false;
};

class CityTownHallUI
    : public VisitedFeatureUI<OnTownHallPanelOpenedEvent, OnTownHallPanelClosedEvent, TownHallActivityTracker> {
public:
    REFLECTED_TYPE(CityTownHallUI)

    Event<const TownHallUpgradeScriptable&> OnUpgradePurchasedEvent; // paid, not yet saved; nobody listens yet

    // Offered now: nothing forbids it, and somebody lives in what it builds.
    static bool IsOffered(const TownHallUpgradeScriptable& upgrade);

protected:
    void Start() override;

private:
    void ShowWhatHasOpened();
    void OnUpgradePurchased(TownHallUpgradeItem& item);

    Ref<Object> noUpgradesLabel;
    Ref<Object> itemsParent;
    TemplateRef upgradeItemTemplate;
    std::vector<Ref<TownHallUpgradeItem>> items;
    bool leaving = false; // to watch a way being opened
};
