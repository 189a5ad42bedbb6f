// Shows a class and opens the choice of another one.
#pragma once

#include "core/common_types.h"
#include "engine/object.h"

class Button;
class ClassGrid;
class ClassScriptable;
class Image;
class Label;
struct LocalizedText;

class ChangeClassButton : public Component {
public:
    REFLECTED_TYPE(ChangeClassButton)

    Event<PlayerClass> OnClassSelected;

    void EnableButton(bool active);
    void LockWith(const LocalizedText& reason); // none: it can be used
    void UpdateState(const ClassScriptable& playerClass);

protected:
    void Awake() override;

private:
    void OpenSelectionClassGrid();
    void ClassGridOnClassSelected(PlayerClass playerClass) { OnClassSelected.Raise(playerClass); }

    Ref<Button> classChangeButton;
    Ref<Label> classLabel;
    Ref<Image> classIcon;
    Ref<ClassGrid> classGrid;
};
