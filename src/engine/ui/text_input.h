// A field that the player types into.
#pragma once

#include "engine/ui/label.h"
#include "engine/ui/selectable.h"

class TextInput : public Selectable, public Clickable {
public:
    REFLECTED_TYPE(TextInput)

    Event<const std::string&> OnChanged; // a listener may set the text again
    Event<const std::string&> OnSubmit;  // the enter key
    Event<> OnEnd;                       // typing has ended, in whatever way

    const std::string& Text() const { return text; }
    void SetText(std::string_view text);
    int limit = 0; // in UTF-16 units, as services count; 0: none

    void Focus(); // opens the keyboard
    void Unfocus();
    bool IsFocused() const { return focused == this; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent&) override { Focus(); }

protected:
    void Update() override;
    void LateUpdate() override;
    void OnDisable() override;
    void Refresh() override;

private:
    void Insert(std::string_view typed);
    void Press(Key key);
    void SetTyped(std::string text);

    std::string text;
    Ref<Label> label;        // moves below a mask when the text is longer than the field
    Ref<Object> placeholder; // seen while there is no text
    Ref<Image> caret;        // beside the label
    size_t at = 0;           // where the caret is, in bytes
    vec2 shift{0};           // of the label
    double typedTime = 0;    // the caret doesn't blink while one types

    static inline Ref<TextInput> focused;
};
