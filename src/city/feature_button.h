// The tabs of the bottom bar, and the small ones that a tab may carry. The chosen one is honey and says its name.
#pragma once

#include "engine/draw/texture.h"
#include "engine/object.h"
#include "engine/text/texts.h"

class FeatureSubtabButton;
class Image;
class Label;
class LayoutElement;
class NotificationIconBase;

class BarButton : public Component {
public:
    REFLECTED(BarButton)

    Event<> OnSelected;
    LocalizedText localizedStringTitle;
    LocalizedText lockedReason; // told by a tap while it is locked

    bool Locked() const { return locked; }
    virtual void SetLocked(bool nowLocked);
    virtual void Select();
    virtual void UnSelect();

protected:
    bool blockInput = false; // keeps its look

private:
    void MoveIcon(vec2 place, float scale, Color color);

    Ref<Object> chosen; // the look of the chosen one, before its own
    Ref<Object> icon, lockedIcon;
    vec2 selectedIconPos{0}, unselectedIconPos{0};
    float selectedIconScale = 1;
    Color selectedIconColor, unselectedIconColor;
    float transitionDuration = 0.15f;
    bool locked = false;
};

class FeatureButton : public BarButton {
public:
    REFLECTED_TYPE(FeatureButton)

    std::vector<Ref<FeatureSubtabButton>> allSubMenuButtons;
    Ref<Object> subTabContainer;

    void Setup(const SpriteRef& picture, const LocalizedText& title);
    void ShowTitle(const LocalizedText& title); // its own, or that of the small tab chosen on it
    void SetLocked(bool nowLocked) override;
    void Select() override;
    void UnSelect() override;
    void BlockInput(bool block);
    void CheckNotificationIcon();
    void ShowNews(bool show); // that somebody else knows of

private:
    void ShowSubFeatures(bool show);
    void ShowNewsOfSubtabs();

    Ref<Label> titleLabel;
    Ref<Image> picture, shadow; // what is still to come
    Ref<LayoutElement> layoutElement;
    float selectedWidth = 2;      // of those of the others
    Ref<Object> notificationIcon; // news behind its small tabs
    Ref<Object> chosenNews;       // the same on the look of the chosen one, which covers that; or none
};

// A small tab above the one of a feature. No feature of the city has any yet.
class FeatureSubtabButton : public BarButton {
public:
    REFLECTED_TYPE(FeatureSubtabButton)

    Ref<FeatureButton> featureButton; // that it stands on

    void Select() override;
    void UnSelect() override;
    void BlockInput(bool block) { blockInput = block; }
    void CheckNotificationIcon();
    bool HasNews() const;

private:
    Ref<NotificationIconBase> notificationIcon; // or none
};
