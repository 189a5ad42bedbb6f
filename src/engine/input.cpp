#include "engine/input.h"

namespace {

std::vector<Touch> touches;
std::vector<Key> keys, comingKeys;
std::string text, comingText;

Touch* Find(int finger) {
    for (auto& touch : touches)
        if (touch.finger == finger) return &touch;
    return nullptr;
}

struct Happening {
    Touch::Phase phase;
    int finger;
    vec2 position;
};
std::vector<Happening> happenings;

bool IsOver(const Touch& touch) { return touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled; }

} // namespace

const std::vector<Touch>& Input::Touches() { return touches; }
std::optional<Touch> Input::FirstTouch() { return touches.empty() ? std::nullopt : std::optional(touches[0]); }
bool Input::IsDown(Key key) { return std::find(keys.begin(), keys.end(), key) != keys.end(); }
const std::string& Input::TypedText() { return text; }

void Input::Press(int finger, vec2 position) { happenings.push_back({Touch::Phase::Began, finger, position}); }
void Input::Move(int finger, vec2 position) { happenings.push_back({Touch::Phase::Moved, finger, position}); }
void Input::Release(int finger) { happenings.push_back({Touch::Phase::Ended, finger, {}}); }
void Input::Cancel(int finger) { happenings.push_back({Touch::Phase::Cancelled, finger, {}}); }
void Input::KeyDown(Key key) { comingKeys.push_back(key); }
void Input::Type(std::string_view typed) { comingText += typed; }

void Input::BeginFrame() {
    keys = std::exchange(comingKeys, {});
    text = std::exchange(comingText, {});
    std::erase_if(touches, IsOver);
    for (auto& touch : touches) {
        touch.phase = Touch::Phase::Still;
        touch.delta = vec2(0);
    }
    // A finger begins and ends in different frames, however fast it was: the rest waits.
    size_t taken = 0;
    for (; taken < happenings.size(); taken++) {
        auto& next = happenings[taken];
        auto* touch = Find(next.finger);
        if (next.phase == Touch::Phase::Began) {
            if (touch && IsOver(*touch)) break;
            if (touch || (!multiTouch && !touches.empty())) continue;
            touches.push_back({next.finger, Touch::Phase::Began, next.position, vec2(0)});
            continue;
        }
        if (!touch || IsOver(*touch)) continue;
        if (next.phase == Touch::Phase::Moved) {
            touch->delta += next.position - touch->position;
            touch->position = next.position;
            if (touch->phase != Touch::Phase::Began) touch->phase = Touch::Phase::Moved;
            continue;
        }
        if (touch->phase == Touch::Phase::Began) break;
        touch->phase = next.phase;
    }
    happenings.erase(happenings.begin(), happenings.begin() + long(taken));
}

void Input::Clear() {
    touches.clear();
    happenings.clear();
    keys.clear();
    comingKeys.clear();
    text.clear();
    comingText.clear();
}
