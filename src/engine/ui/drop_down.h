// Shows one choice and opens a list to pick another.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"

// A row of the open list.
class DropDownEntry : public Button {
public:
    REFLECTED_TYPE(DropDownEntry)

    Ref<Label> label;
    Ref<Image> icon;
    Ref<Object> mark; // of the present choice
};

class DropDown : public Selectable, public Clickable {
public:
    struct Option {
        std::string text;
        SpriteRef picture;
        bool enabled = true;
        Color tint; // of its row
        REFLECTED(Option)
    };
    REFLECTED_TYPE(DropDown)

    Event<int> OnChanged; // with the index of the option

    const std::vector<Option>& Options() const { return options; }
    void AddOption(std::string_view text);
    int Value() const { return value; }
    void SetValue(int index);
    void SetValueSilently(int index);
    const Option* Chosen() const; // none when there is no such option

    void Open();
    void Close();
    bool IsOpen() const { return list && list->IsActive(); }
    DropDownEntry* Entry(int index) const; // while it is open

    void OnPointerClick(PointerEvent& event) override;
    REFLECT_METHODS(Open, Close)

protected:
    void OnDisable() override;
    void Refresh() override;

private:
    void FitList();

    std::vector<Option> options;
    int value = 0;
    Ref<Label> label;
    Ref<Image> icon;
    Ref<Object> list;  // hidden while it is closed
    Ref<Object> rows;  // where the entries go
    TemplateRef entry; // with a DropDownEntry
    float tallest = 0; // that the list may be: as it was designed
};
