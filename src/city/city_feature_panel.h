// The panel of a building: slides in when its tab is chosen, and out for the next one.
#pragma once

#include "city/city_bus.h"
#include "engine/object.h"

class Animator;

class CityFeaturePanel : public Component {
public:
    REFLECTED_TYPE(CityFeaturePanel)
    REFLECT_METHODS(OnTransitionAnimEnded, OnTransitionAnimShowEnded)

    Event<> OnOpenedFeaturePanel;
    Event<bool> OnClosedFeaturePanel; // forced: the city has tidied up, nobody has left it

    bool Focused() const { return focused; } // open, or opening
    bool InShowAnimTransition() const { return showing; }

    void Open();
    void Close() {
        if (focused) ClosePanel(false);
    }
    void ClosePanel(bool forced); // whether it is open or not
    void ForceClose() { ClosePanel(true); }
    void Leave(); // closes together with the city: everything stays in sight until the cover has come
    bool Left() const { return left; }

    // Called by its clips.
    void OnTransitionAnimEnded();
    void OnTransitionAnimShowEnded() { showing = false; }

protected:
    void Awake() override;

private:
    Ref<Animator> animator;
    bool focused = false, showing = false, left = false;
};

// What a building offers, on its panel.
class CityFeatureUI : public Component {
public:
    REFLECTED(CityFeatureUI)

    CityFeaturePanel& FeaturePanel() const { return *cityFeaturePanel; }

protected:
    void Awake() override; // an override calls this one, and so do those of the next two
    virtual void OnPanelOpenedHandler();
    virtual void OnPanelCloseHandler(bool forced);

    static GameEventSystem& PersistentBus();

private:
    Ref<CityFeaturePanel> cityFeaturePanel;
    bool showsGold = true, showsResources = true; // what can be spent here
    bool fillsScreen = false;                     // the bottom bar and the settings make room
};

// One that tells the game of each visit, and the analytics what was done during it. A panel that the city closes
// by itself was no visit.
template <class Opened, class Closed, class Tracker> class VisitedFeatureUI : public CityFeatureUI {
public:
    Tracker CurrentActivityTracker;

protected:
    void OnPanelOpenedHandler() override {
        CityFeatureUI::OnPanelOpenedHandler();
        CurrentActivityTracker = {};
        CityBus().Dispatch(Opened());
    }
    void OnPanelCloseHandler(bool forced) override {
        CityFeatureUI::OnPanelCloseHandler(forced);
        if (!forced) PersistentBus().Dispatch(Closed{{}, &CurrentActivityTracker});
    }
};
