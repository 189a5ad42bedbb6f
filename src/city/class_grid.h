// All classes of heroes to choose from; those still to be unlocked are only named.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/object.h"

class Button;
class ClassScriptable;
class Image;
class Label;

class ClassGridItem : public Component {
public:
    REFLECTED_TYPE(ClassGridItem)

    Event<PlayerClass> OnClassSelected;

    void Setup(Shared<ClassScriptable> playerClass);
    void UpdateView();

private:
    void SelectClass();

    Ref<Image> classIcon;
    Ref<Label> nameLabel;
    Ref<Button> selectButton;
    Shared<ClassScriptable> playerClass;
};

class ClassGrid : public Component {
public:
    REFLECTED_TYPE(ClassGrid)

    Event<PlayerClass> OnClassSelected;

    void Open();
    void Close();
    void UpdateView();

protected:
    void Start() override;

private:
    void OnClassChange(PlayerClass playerClass);

    TemplateRef shrineClassItemTemplate;
    std::vector<Ref<ClassGridItem>> ClassGridItems;
    Ref<Image> overlay; // a tap beside the grid closes it
    Ref<Object> grid;   // with its frame
    Ref<Object> gridItemContainer;
};
