/*
 * Does by name what a person would do by hand. Press turns a name into a point on the screen,
 * checks that nothing hides or covers it, tells Input and runs a frame; Move and Release go on
 * from there, with the finger's place kept while it is down. Waiting runs frames until the game's
 * clock reaches a limit. Get and Set reach a component's field through its reflected type and run
 * no frame.
 */
#include "engine/script/scripted_player.h"

#include "engine/app.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/screen.h"
#include "engine/json.h"
#include "engine/rays.h"
#include "engine/scenes.h"
#include "engine/script/names.h"
#include "engine/ui/canvas.h"
#include "engine/ui/mask.h"

namespace {

// Climbs to the nearest object that is itself switched off, so that the error names the cause and
// not something below it.
void RequireActive(const Object& object) {
    if (object.IsActiveInTree()) return;
    auto* off = &object;
    while (off->IsActive() && off->Parent()) off = off->Parent();
    throw std::runtime_error("it is hidden: " + NumberedPath(*off) + " is inactive");
}

vec2 MiddleOf(const Object& object) {
    RequireActive(object);
    // An object with a rect uses only its own collider, others also one below them. Without a
    // collider or a camera, the middle of the rect in world coordinates is taken as the screen
    // point.
    if (auto* body = object.GetRect() ? object.Get<Collider>() : object.GetInChildren<Collider>())
        if (auto* camera = Camera::Main()) return camera->ToScreen(body->GetBounds().Center());
    auto* rect = object.GetRect();
    if (!rect) return vec2(object.GetTransform().Position());
    return vec2(rect->ToWorld(vec3(rect->LocalRect().Center(), 0)));
}

// Counts as something that can be hit for as long as this lives, so that one sees what lies before it.
class Touchable {
public:
    explicit Touchable(const Object& object) : graphic(object.Get<Graphic>()) {
        if (graphic) before = std::exchange(graphic->raycastTarget, true);
    }
    // Runs on a throw as well, so the flag is restored when RequireReachable fails.
    ~Touchable() {
        if (graphic) graphic->raycastTarget = before;
    }

private:
    Graphic* graphic;
    bool before = false;
};

void RequireInSight(const Object& object, vec2 point) {
    if (!Rect{vec2(0), Screen::Size()}.Contains(point)) throw std::runtime_error("it lies outside the screen");
    // Masks of ancestors count, not the object's own. A canvas with overrideSorting ends the
    // climb, so masks above it aren't asked.
    for (auto* each = &object; each; each = each->Parent()) {
        auto* mask = each == &object ? nullptr : each->Get<Mask>();
        if (mask && mask->IsActive() && !each->GetRect()->WorldBounds().Contains(point))
            throw std::runtime_error("it is scrolled out of " + NumberedPath(*each));
        if (auto* canvas = each->Get<Canvas>(); canvas && canvas->overrideSorting) return;
    }
}

void RequireReachable(const Object& object, vec2 point) {
    RequireInSight(object, point);
    Touchable touchable(object);
    // No hit at all passes. Otherwise the first one must lie below the object, as a label on its
    // button does.
    auto hits = Canvas::Raycast(point);
    if (!hits.empty() && !hits[0].object->IsBelow(object))
        throw std::runtime_error("it is covered by " + NumberedPath(*hits[0].object));
}

// A field of a component, as "Hud/Play.Button.interactable" names it.
struct FieldAddress {
    Component* component;
    void* value;
    const ValueType* type;
};

FieldAddress Locate(std::string_view text) {
    // Cuts off the part before the next dot: Hud/Play.Button.interactable gives Hud/Play, Button
    // and interactable. For a quoted text the search starts at the closing quote, so dots inside
    // it stay.
    auto next = [&](size_t from = 0) {
        auto dot = text.find('.', from);
        auto part = text.substr(0, dot);
        text = dot == text.npos ? "" : text.substr(dot + 1);
        return part;
    };
    auto& object = OnlyObjectCalled(next(text.starts_with('"') ? text.find('"', 1) : 0));
    auto typeName = next();
    for (auto& component : object.Components()) {
        if (component->GetType().name != typeName) continue;
        auto* type = &component->GetType();
        FieldAddress address{component.get(), component.get(), nullptr};
        // Each round moves the address on to a field inside the current record; a field whose type
        // has no record can't be entered further. The pointer leads into the component itself, so
        // it is good only while that lives.
        while (!text.empty()) {
            auto name = next();
            auto* field = type ? type->FindField(name) : nullptr;
            if (!field) throw std::runtime_error("there is no field " + std::string(name));
            address.value = field->at(address.value);
            address.type = field->type;
            type = field->type->record ? &field->type->record() : nullptr;
        }
        if (!address.type) throw std::runtime_error("expected OBJECT.Component.field");
        return address;
    }
    throw std::runtime_error(NumberedPath(object) + " has no component " + std::string(typeName));
}

void Describe(const Object& object, int depth, std::string indent, std::string& out) {
    out += indent + NumberedName(object);
    for (auto& component : object.Components())
        if (!component->GetType().Is(Transform::Type())) (out += ' ') += component->GetType().name;
    if (auto text = ShownText(object); !text.empty()) WriteText(text, out += ' ');
    if (!object.IsActive()) out += " (inactive)";
    out += '\n';
    if (depth > 0)
        for (auto* child : object.Children()) Describe(*child, depth - 1, indent + "  ", out);
}

} // namespace

Object& ScriptedPlayer::Find(std::string_view name) const { return OnlyObjectCalled(name); }

// Actions and waits advance through here, so after the end of the game or in a pause they fail
// instead of going on.
void ScriptedPlayer::NextFrame() {
    if (Application::quitting) throw std::runtime_error("the game has ended");
    if (App::IsPaused()) throw std::runtime_error("the game is paused");
    App::RunFrame();
}

void ScriptedPlayer::Press(std::string_view name) {
    auto& object = Find(name);
    vec2 point = MiddleOf(object);
    RequireReachable(object, point);
    if (finger) throw std::runtime_error("the finger is down already");
    Input::Press(0, point);
    finger = point;
    NextFrame();
}

void ScriptedPlayer::Release() {
    if (!finger) throw std::runtime_error("the finger isn't down");
    Input::Release(0);
    finger.reset();
    NextFrame();
}

void ScriptedPlayer::Tap(std::string_view name) {
    Press(name);
    Release();
}

void ScriptedPlayer::MoveTo(vec2 point, float seconds) {
    if (!finger) throw std::runtime_error("the finger isn't down");
    vec2 start = *finger;
    double began = Clock::unscaledTime;
    for (float share = 0; share < 1;) {
        // A sixtieth is added so that the first step already moves. With 0.1 seconds at 60 frames
        // a second the share is about 0.17, then 0.33, and is complete after about six frames.
        // With 0 seconds one step goes all the way.
        share = seconds > 0 ? std::min(1.f, float(Clock::unscaledTime - began + 1.0 / 60) / seconds) : 1;
        finger = glm::mix(start, point, share);
        Input::Move(0, *finger);
        NextFrame();
    }
}

// The target point is taken once, so an object that moves meanwhile isn't followed.
void ScriptedPlayer::Move(std::string_view name, float seconds) { MoveTo(MiddleOf(Find(name)), seconds); }

void ScriptedPlayer::Drag(std::string_view from, std::string_view to, float seconds) {
    Press(from);
    // Looks its target up after the press has run a frame, so it can be something that the press
    // brought up.
    Move(to, seconds);
    Release();
}

void ScriptedPlayer::PressKey(Key key) {
    Input::KeyDown(key);
    NextFrame();
}

void ScriptedPlayer::Type(std::string_view text) {
    Input::Type(text);
    NextFrame();
}

static bool IsThere(std::string_view name) {
    auto found = ObjectsCalled(name);
    // Active objects come back alone when there are any, so the first speaks for all.
    return !found.empty() && found[0]->IsActiveInTree();
}

void ScriptedPlayer::Wait(std::string_view name, float seconds) {
    for (double end = Clock::time + double(seconds); !IsThere(name); NextFrame()) {
        if (Clock::time < end) continue;
        // Time is up. An object that exists but is hidden gives the better reason, so these are
        // asked first.
        for (auto* hidden : ObjectsCalled(name)) RequireActive(*hidden);
        throw std::runtime_error("it didn't come");
    }
}

void ScriptedPlayer::Gone(std::string_view name, float seconds) {
    for (double end = Clock::time + double(seconds); IsThere(name); NextFrame())
        if (Clock::time >= end) throw std::runtime_error("it is still there");
}

void ScriptedPlayer::Run(float seconds) {
    for (double end = Clock::time + double(seconds); Clock::time < end;) NextFrame();
}

// Draws without running a frame, so a pause doesn't refuse it.
void ScriptedPlayer::Shot(const std::string& file) {
    DrawFrame();
    Screen::Read().SavePng(file);
}

std::string ScriptedPlayer::Tree(std::string_view name, int depth) const {
    std::string out;
    if (!name.empty()) Describe(Find(name), depth, "", out);
    else
        for (auto* root : Scenes::Roots()) Describe(*root, depth, "", out);
    return out;
}

std::string ScriptedPlayer::Get(std::string_view field) const {
    auto address = Locate(field);
    std::string out;
    address.type->write(address.value, out, JsonForm::Data);
    return out;
}

void ScriptedPlayer::Set(std::string_view field, const std::string& json) {
    auto address = Locate(field);
    address.type->read(address.value, Json::parse(json), JsonForm::Data);
    // The value was written past the component, which has to be told.
    address.component->Changed();
}
