/*
 * Edits one line of text with a caret that is kept as a byte offset. While the field is focused,
 * Update hands typed characters to Insert and then keys to Press, and changes from both reach
 * listeners through SetTyped. LateUpdate afterwards slides the label and places the caret. The
 * static focused lets one field at a time have the keyboard. The caret has to stay within the text
 * and at the start of a character, or an insertion would split one.
 */
#include "engine/ui/text_input.h"

#include "engine/text/unicode.h"
#include "engine/time.h"

REFLECTION_TYPE(TextInput, Selectable, text, limit, label, placeholder, caret)

namespace {

// Takes one byte and then those that continue the same character: from the start of a three-byte
// one at 4 the caret goes to 7.
size_t Next(const std::string& text, size_t at) {
    if (at < text.size()) at++;
    while (at < text.size() && IsInsideCharacter(text[at])) at++;
    return at;
}
size_t Previous(const std::string& text, size_t at) {
    if (at > 0) at--;
    while (at > 0 && IsInsideCharacter(text[at])) at--;
    return at;
}

// Of one line.
std::string Cleaned(std::string_view text) {
    std::string clean(text);
    // Without the cast, bytes of characters beyond ASCII are negative where char is signed, and
    // would be erased as control characters.
    std::erase_if(clean, [](char byte) { return uint8_t(byte) < ' ' || byte == 127; });
    return clean;
}

} // namespace

void TextInput::SetText(std::string_view wanted) {
    auto clean = Cleaned(wanted);
    if (limit > 0) clean = CutToUtf16Length(clean, size_t(limit));
    if (clean == text) return;
    bool wasAtEnd = at >= text.size();
    text = std::move(clean);
    // A caret at the end stays at the end. Elsewhere it keeps its offset, which may lie inside a
    // character of the new text; the loop below moves it back to that one's start.
    if (wasAtEnd || at > text.size()) at = text.size();
    while (at < text.size() && IsInsideCharacter(text[at])) at--;
    Refresh();
    OnChanged.Raise(std::string(text)); // a copy: a listener may set it again
}

void TextInput::Insert(std::string_view typed) {
    auto clean = Cleaned(typed);
    // What is too much is cut off here, not from the end of what was there.
    if (limit > 0) clean = CutToUtf16Length(clean, size_t(std::max(0, limit - int(Utf16Length(text)))));
    auto longer = text;
    longer.insert(at, clean);
    // The caret moves before listeners are told, since one of them may set the text and with it
    // the caret.
    at += clean.size();
    SetTyped(std::move(longer));
}

void TextInput::SetTyped(std::string typed) {
    typedTime = Clock::unscaledTime;
    // Erasing at the very start or typing into a full field ends here: the blinking restarts, but
    // no change is reported.
    if (typed == text) return;
    text = std::move(typed);
    Refresh();
    OnChanged.Raise(std::string(text));
}

void TextInput::Press(Key key) {
    switch (key) {
    case Key::Left: at = Previous(text, at); break;
    case Key::Right: at = Next(text, at); break;
    case Key::Erase: {
        auto shorter = text;
        size_t start = Previous(text, at);
        shorter.erase(start, at - start);
        at = start;
        return SetTyped(std::move(shorter));
    }
    // OnSubmit comes before the OnEnd that Unfocus raises.
    case Key::Enter: OnSubmit.Raise(std::string(text)); return Unfocus();
    default: return;
    }
    typedTime = Clock::unscaledTime;
}

void TextInput::Focus() {
    if (IsFocused() || !IsUsable()) return;
    // The other field has to end first, as its Unfocus clears focused and closes the keyboard that
    // is opened below.
    if (focused) focused->Unfocus();
    focused = this;
    typedTime = Clock::unscaledTime;
    Input::OpenKeyboard(GetObject().GetRect()->WorldBounds());
    Refresh();
}

void TextInput::Unfocus() {
    if (!IsFocused()) return;
    // Cleared before Refresh, which hides the caret by it, and before OnEnd, so that a listener
    // that calls Unfocus again does nothing.
    focused = nullptr;
    Input::CloseKeyboard();
    Refresh();
    OnEnd.Raise();
}

void TextInput::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (IsPressed() && label) at = label->CharacterAt(vec2(label->GetTransform().ToLocal(vec3(event.position, 0))));
}

void TextInput::Update() {
    if (!IsFocused()) return;
    auto& touches = Input::Touches();
    bool touchedElsewhere = !IsPressed() && std::any_of(touches.begin(), touches.end(),
                                                        [](auto& touch) { return touch.phase == Touch::Phase::Began; });
    if (touchedElsewhere || !IsUsable()) return Unfocus();
    if (!Input::TypedText().empty()) Insert(Input::TypedText());
    // Enter takes the focus away, and the keys after it in the same frame are dropped.
    for (auto key : std::vector(Input::Keys()))
        if (IsFocused()) Press(key);
}

void TextInput::OnDisable() {
    Selectable::OnDisable();
    Unfocus();
}

void TextInput::Refresh() {
    Selectable::Refresh();
    at = std::min(at, text.size()); // a script may have set the text
    if (label) {
        label->richText = false;
        label->text = text;
    }
    if (placeholder) placeholder->SetActive(text.empty());
    if (caret) caret->GetObject().SetActive(IsFocused());
}

void TextInput::LateUpdate() {
    if (!label) return;
    auto& moved = label->GetTransform();
    // Takes off the shift of the last frame; otherwise shifts would add up.
    vec2 rest = vec2(moved.LocalPosition()) - shift;
    vec2 place = rest + label->CharacterPosition(at), end = rest + label->CharacterPosition(text.size());
    // The field shows the part of a long text that the caret is in.
    Rect field = label->GetObject().Parent()->GetRect()->LocalRect();
    float right = field.max.x - 4;
    // Lifts the label when the caret's line is too low: with the field's bottom at -30, size 40
    // and the caret at -50, by -30 + 12 + 50 = 32.
    vec2 wanted(0, std::max(0.f, field.min.y + 0.3f * label->size - place.y));
    // The old shift stays while the caret is in view, and no gap opens behind the end of the text.
    // With a field from 0 to 100, right is 96; a caret at 150 in a text ending at 200 gives -54.
    // Going back to 120 keeps -54.
    if (!label->wrap && end.x > right)
        wanted.x = std::max(std::clamp(shift.x, field.min.x - place.x, right - place.x), right - end.x);
    if (!IsFocused()) wanted = vec2(0);
    if (wanted != shift) moved.SetLocalPosition(vec3(rest + wanted, 0));
    shift = wanted;

    if (!caret || !IsFocused()) return;
    caret->GetTransform().SetLocalPosition(vec3(place + shift, 0));
    // Visible in the first half of each second since the last key.
    caret->color.a = std::fmod(Clock::unscaledTime - typedTime, 1.0) < 0.5 ? 1 : 0;
}
