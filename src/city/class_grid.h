// All classes of heroes to choose from; those still to be unlocked are only named.
#pragma once

#include "city/tile_dialog.h"
#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/text/texts.h"

class Button;
class ClassScriptable;
class Image;
class Label;
class PlayerViewLoader;

class ClassGridItem : public Component {
public:
    REFLECTED_TYPE(ClassGridItem)

    Event<PlayerClass> OnClassSelected;

    // Has to come before the first UpdateView, which reads playerClass, and only once for each
    // tile, since each call adds a listener to the button.
    void Setup(Shared<ClassScriptable> playerClass);
    void UpdateView();

private:
    void SelectClass();
    // Asked only for a locked class: names the first step still missing, or gives a general text
    // when there is none.
    LocalizedText WhyLocked() const;

    Ref<Image> classIcon;
    Ref<PlayerViewLoader> figure;
    Ref<Label> nameLabel;
    Ref<Button> selectButton;
    Shared<ClassScriptable> playerClass;
};

class ClassGrid : public TileDialog {
public:
    REFLECTED_TYPE(ClassGrid)

    Event<PlayerClass> OnClassSelected;

    void UpdateView() override;

protected:
    void Awake() override;

private:
    void OnClassChange(PlayerClass playerClass);

    // Filled once in Awake; UpdateView refreshes these tiles and makes no new ones.
    std::vector<Ref<ClassGridItem>> ClassGridItems;
};
