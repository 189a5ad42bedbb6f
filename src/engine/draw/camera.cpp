/*
 * Projects the world into pixels and draws its renderers, the far ones before the near ones.
 * World::Now keeps one list of renderers and cameras for all cameras and makes it anew when the
 * version of the tree has changed. Look builds the matrix for ToScreen and DrawWorld, and
 * RayThrough goes the opposite way, from a pixel into the world. DrawTextures serves the cameras
 * with a target, DrawAll those without, so textures have to come first if the screen is to show
 * their new content.
 */
#include "engine/draw/camera.h"

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/log.h"
#include "engine/scenes.h"
#include "engine/ui/canvas.h"

REFLECTION_TYPE(Camera, Component, orthographic, fieldOfView, height, depth, layers, clears, background)

namespace {

// Everything that cameras are about, in the order of the tree; made anew when that has changed.
struct World {
    struct Item {
        Renderer* renderer;
        const SortingGroup* group;
        int sequence, groupSequence;
    };
    std::vector<Item> items;
    std::vector<Camera*> cameras;

    static const World& Now() {
        static World world;
        static uint32_t version = UINT32_MAX;
        // Stores the new version and compares the old one in a single step.
        if (std::exchange(version, Object::TreeVersion()) != Object::TreeVersion()) {
            world = {};
            for (auto* root : Scenes::Roots()) world.Walk(*root, nullptr, 0);
            std::stable_sort(world.cameras.begin(), world.cameras.end(),
                             [](auto* a, auto* b) { return a->depth < b->depth; });
        }
        return world;
    }

private:
    void Walk(const Object& object, const SortingGroup* group, int groupSequence) {
        // Leaves out the whole tree below as well.
        if (!object.IsActiveInTree() || object.IsDying()) return;
        for (auto& component : object.Components()) {
            if (!component->IsActive()) continue;
            auto& type = component->GetType();
            if (type.Is(Canvas::Type())) return; // draws what is below it
            int sequence = int(items.size());
            if (type.Is(Camera::Type())) cameras.push_back(static_cast<Camera*>(component.get()));
            else if (type.Is(SortingGroup::Type()) && !group) {
                group = static_cast<SortingGroup*>(component.get());
                // The number that the next renderer will get, so the group takes its place in the
                // tree among renderers without one.
                groupSequence = sequence;
            } else if (type.Is(Renderer::Type()))
                items.push_back(
                    {static_cast<Renderer*>(component.get()), group, sequence, group ? groupSequence : sequence});
        }
        for (auto& child : object.ChildList()) Walk(*child, group, groupSequence);
    }
};

constexpr float referenceHeight = 1920;

float OwnLight(const Renderer& renderer, const SortingGroup* group) {
    return group ? std::max(renderer.ownLight, group->ownLight) : renderer.ownLight;
}

} // namespace

vec2 Camera::PictureSize() const { return target ? vec2(target->width, target->height) : Screen::Size(); }

View Camera::Look() const {
    View view;
    auto rotation = GetTransform().Rotation();
    view.right = rotation * vec3(1, 0, 0);
    view.up = rotation * vec3(0, 1, 0);
    view.forward = rotation * vec3(0, 0, 1);
    view.hasAir = true;

    vec2 size = PictureSize(), middle = size * 0.5f;
    // On the screen the height of the view always covers 1920 units, so a taller screen shows more
    // of the world instead of a larger picture.
    float whole = target ? size.y : referenceHeight;
    vec3 eye = GetTransform().Position();
    // The rows of the matrix: right, up, distance and what to divide by.
    auto row = [&](vec3 axis) { return vec4(axis, -glm::dot(axis, eye)); };
    vec4 x = row(view.right), y = row(view.up), away = row(view.forward), one(0, 0, 0, 1);
    // With perspective the distance is the divisor, which makes far things small; otherwise
    // dividing by 1 changes nothing.
    vec4 w = orthographic ? one : away;
    // A field of 90 degrees gives 1920 / 2 / 1 = 960, so a point 5 up at distance 10 lands 960 * 5
    // / 10 = 480 above the middle.
    float scale = orthographic ? whole / height : whole / 2 / std::tan(glm::radians(fieldOfView) / 2);
    // The middle is multiplied by w so that it survives the division. glm takes columns, hence the
    // transpose of these rows.
    view.matrix = glm::transpose(mat4(x * scale + w * middle.x, y * scale + w * middle.y, away, w));
    return view;
}

vec2 Camera::ToScreen(vec3 world) const {
    vec4 place = Look().matrix * vec4(world, 1);
    // With perspective, w is the distance along the view, so the place only makes sense for points
    // in front of the eye.
    return vec2(place) / place.w;
}

Ray Camera::RayThrough(vec2 screen) const {
    auto view = Look();
    vec2 size = PictureSize();
    vec2 away = (screen - size * 0.5f) / (target ? size.y : referenceHeight);
    vec3 eye = GetTransform().Position();
    // Without perspective all rays are parallel: the start moves and the direction stays.
    if (orthographic) return {eye + (view.right * away.x + view.up * away.y) * height, view.forward};
    // At 90 degrees the factor is 2, so a point half the height above the middle gives 1, a ray 45
    // degrees upwards.
    away *= 2 * std::tan(glm::radians(fieldOfView) / 2);
    return {eye, glm::normalize(view.forward + view.right * away.x + view.up * away.y)};
}

void Camera::DrawWorld() const {
    auto view = Look();
    // Without named layers a camera sees all but the UI.
    uint32_t mask = layers.empty() ? ~Layers::Mask(Layers::UI) : 0;
    for (auto& layer : layers) mask |= Layers::Mask(Layers::Find(layer));

    struct Turn {
        const World::Item* item;
        int order;
        bool stands;
        float distance; // of what lies flat: how far below the eye
    };
    // Kept between calls to save allocations. A renderer's Draw must therefore not start another
    // DrawWorld, which would clear the list under this loop.
    static std::vector<Turn> turns;
    turns.clear();
    for (auto& item : World::Now().items) {
        if (!(Layers::Mask(item.renderer->GetObject().layer) & mask)) continue;
        // Members of a group are all measured at the group's place, so nothing from outside gets
        // between them by distance.
        auto& sorted = item.group ? item.group->GetTransform() : item.renderer->GetTransform();
        bool stands = item.group || !item.renderer->LiesFlat();
        turns.push_back({&item, item.group ? item.group->sortingOrder : item.renderer->sortingOrder, stands,
                         stands ? view.Distance(sorted.Position()) : -sorted.Position().y});
    }
    std::sort(turns.begin(), turns.end(), [](const Turn& a, const Turn& b) {
        auto key = [](const Turn& turn) {
            // After the order, what lies flat comes before what stands. Distances of 9 and 4
            // become -9 and -4, so the far one is drawn first; flat things go from low to high.
            // Within a group all this is equal, and the renderer's own order decides. The sequence
            // differs for each item, so there are no ties.
            return std::tuple(turn.order, turn.stands, -turn.distance, turn.item->groupSequence,
                              turn.item->group ? turn.item->renderer->sortingOrder : 0, turn.item->sequence);
        };
        return key(a) < key(b);
    });
    for (auto& turn : turns) {
        auto& renderer = *turn.item->renderer;
        view.ownLight = OwnLight(renderer, turn.item->group);
        try {
            renderer.Draw(view);
        } catch (...) {
            // A renderer that throws is reported, and the others are still drawn.
            Log::ReportException(renderer.GetObject().Path());
        }
    }
}

void Camera::Render() {
    if (!target) throw std::logic_error("a camera needs a texture to draw into");
    Draw::SetTarget(target.get(), PictureSize(), clears ? background : Color(0, 0, 0, 0));
    DrawWorld();
    Draw::Flush();
}

Camera* Camera::Main() {
    // The list is sorted by depth, so this is the lowest camera that draws to the screen, or the
    // first in the tree among equals.
    for (auto* camera : World::Now().cameras)
        if (!camera->target) return camera;
    return nullptr;
}

void Camera::DrawTextures() {
    for (auto* camera : World::Now().cameras)
        if (camera->target) camera->Render();
}

void Camera::DrawAll() {
    for (auto* camera : World::Now().cameras) {
        if (camera->target) continue;
        // The background is a quad over what cameras of lower depth have drawn. Without it, this
        // camera's picture is added on top of theirs.
        if (camera->clears) {
            vec2 size = Screen::Size();
            ::Look plain;
            plain.tint = camera->background;
            Draw::Quad(nullptr, plain, {{0, 0}, {0, size.y}, size, {size.x, 0}}, {});
        }
        camera->DrawWorld();
    }
}
