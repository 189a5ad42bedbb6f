/*
 * Keeps the options and the chosen index, and shows the choice in label and icon through
 * Refresh(). Open() makes one entry per option from the template and then fits the list; a click
 * on an entry closes the list and goes through SetValue(), which tells the listeners.
 */
#include "engine/ui/drop_down.h"

#include "engine/ui/canvas.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"

REFLECTION_TYPE(DropDownEntry, Button, label, icon, mark)
REFLECTION(DropDown::Option, void, text, picture, enabled, tint)
REFLECTION_TYPE(DropDown, Selectable, options, value, label, icon, list, rows, entry)

const DropDown::Option* DropDown::Chosen() const {
    // An index outside the options is allowed and means no choice. The pointer holds only until
    // the options change.
    return value >= 0 && value < int(options.size()) ? &options[size_t(value)] : nullptr;
}

void DropDown::AddOption(std::string_view text) {
    options.push_back({std::string(text)});
    Refresh();
}

void DropDown::SetValue(int index) {
    if (index == value) return;
    SetValueSilently(index);
    OnChanged.Raise(value);
}

void DropDown::SetValueSilently(int index) {
    value = index;
    Refresh();
}

void DropDown::Open() {
    if (IsOpen() || !list || !rows || !IsUsable()) return;
    // Rows are made anew at each opening, so options added meanwhile appear and the mark is right.
    rows->DestroyChildren();
    for (size_t index = 0; index < options.size(); index++) {
        auto& option = options[index];
        auto* made = entry.Instantiate<DropDownEntry>(rows.Get());
        if (!made) continue;
        if (made->label) made->label->text = option.text;
        if (made->icon) {
            made->icon->sprite = option.picture;
            made->icon->GetObject().SetActive(bool(option.picture));
        }
        if (made->mark) made->mark->SetActive(int(index) == value);
        if (made->picture) made->picture->color = option.tint;
        made->SetInteractable(option.enabled);
        made->OnClick.Add(this, [this, index] {
            // Closes first, so that listeners of OnChanged find the list closed and may open it
            // again.
            Close();
            SetValue(int(index));
        });
    }
    list->SetActive(true);
    FitList();
}

// Over the sheet that it belongs to, and no higher than its rows need.
void DropDown::FitList() {
    if (auto* canvas = list->Get<Canvas>()) {
        int order = 0;
        // Passes canvases that lie within another's order and ends at the one that sets it, or at
        // the outermost. On a sheet of order 5 the list gets 6.
        for (auto* above = &GetObject(); above; above = above->Parent())
            if (auto* sheet = above->Get<Canvas>()) {
                order = sheet->order;
                if (sheet->overrideSorting) break;
            }
        canvas->order = order + 1;
    }
    auto* view = rows->GetInParents<ScrollView>();
    if (!view) return;
    // The new rows need their layout before anything is measured.
    LayoutGroup::Rebuild(*list);
    float border = list->GetRect()->Size().y - view->Viewport().Size().y;
    // Kept from the first opening, since the height set below would otherwise become the next
    // limit. With 600 here and a border of 20, rows of 300 give 320 and rows of 900 give 600.
    if (!tallest) tallest = list->GetRect()->Size().y;
    list->GetRect()->SetHeight(std::min(tallest, rows->GetRect()->Size().y + border));
    // Scrolls to the choice: of 5 options the first gives 1, the third 0.5, the last 0. The 1 in
    // max avoids a division by zero with a single option.
    view->SetVerticalPosition(1 - float(value) / float(std::max(int(options.size()) - 1, 1)));
}

void DropDown::Close() {
    if (list) list->SetActive(false);
}

DropDownEntry* DropDown::Entry(int index) const {
    auto* row = IsOpen() ? rows->Child(index) : nullptr;
    return row ? row->Get<DropDownEntry>() : nullptr;
}

void DropDown::OnPointerClick(PointerEvent&) {
    if (IsOpen()) Close();
    else Open();
    Button::OnSound.Raise("");
}

void DropDown::OnDisable() {
    Selectable::OnDisable();
    // The list is a separate object, so it is closed explicitly when the control goes.
    Close();
}

void DropDown::Refresh() {
    Selectable::Refresh();
    auto* chosen = Chosen();
    if (label) label->text = chosen ? chosen->text : "";
    if (!icon) return;
    icon->sprite = chosen ? chosen->picture : SpriteRef();
    icon->GetObject().SetActive(bool(icon->sprite));
}
