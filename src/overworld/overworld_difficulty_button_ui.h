// One zone in the row of times of day, with a tab that tells about it while a finger rests there.
#pragma once

#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/object.h"
#include "engine/text/texts.h"
#include "engine/ui/pointer.h"

class Button;
class Image;
class Label;
class ZoneDefinition;

class DifficultyInfo : public Component, public Pressable, public Hoverable {
public:
    REFLECTED_TYPE(DifficultyInfo)

    Event<bool> OnInfo;    // wanted, or not any more
    Ref<Object> infoPanel; // the row has one for all
    Ref<Label> descriptionLabel;

    void ActiveInfo(bool active, const std::string& description);

    void OnPointerEnter(PointerEvent&) override { Want(true); }
    void OnPointerUp(PointerEvent&) override { Want(false); }
    void OnPointerExit(PointerEvent&) override { Want(false); }

private:
    void Want(bool on) {
        if (isOn != on) OnInfo.Raise(on);
    }

    bool isOn = false;
    double opened = 0;
};

class OverworldDifficultyButtonUI : public Component {
public:
    REFLECTED_TYPE(OverworldDifficultyButtonUI)

    Ref<Button> button;
    Ref<DifficultyInfo> difficultyInfo;

    void SetupZone(const Shared<ZoneDefinition>& zone, const LocalizedText& title);
    void SetUnlockedState(bool isUnlocked);
    void Active(bool selected);

protected:
    void Awake() override;

private:
    // The button's pictures and the colour of what stands on it.
    struct ButtonLook {
        SpriteRef picture, pressed;
        Color content;
        float outline = 0;
        REFLECTED(ButtonLook)
    };

    void OnInfo(bool active);
    void Refresh();

    Ref<Image> lockImage, IconImage;
    Ref<Label> text;
    ButtonLook selectedLook, unlockedLook, lockedLook;
    Shared<ZoneDefinition> zoneDef;
    bool unlocked = false, selected = false;
};
