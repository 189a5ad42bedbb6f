/*
 * Walks the tree of objects once, in the constructor, and lists the graphics that are visible
 * enough, with their place on the screen and the window that screen and masks leave them. What is
 * asked later (is it shown, which words, has anything changed, what is wrong) goes through that
 * list and doesn't walk the tree again. The list holds plain pointers and the places of that
 * moment, while texts and colours are read when asked. So a Sight may be used only while those
 * objects live, and once something has moved a new one is needed.
 */
#include "players/sight.h"

#include <algorithm>
#include <cctype>

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/numbers.h"
#include "engine/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/mask.h"
#include "engine/ui/rich_text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/selectable.h"
#include "engine/ui/text_input.h"

namespace {

constexpr float tolerance = 4; // of the screen's 1080

// Edges that merely touch don't count as meeting.
bool Meet(Rect one, Rect other) {
    return one.min.x < other.max.x && other.min.x < one.max.x && one.min.y < other.max.y && other.min.y < one.max.y;
}

// Where its letters are, in the label's own measures.
Rect InkOf(const Label& label) {
    Rect ink{label.CharacterPosition(0), label.CharacterPosition(0)};
    // It goes one position past the last letter, so that the far end of the text counts too.
    for (size_t i = 1; i <= label.text.size(); i++) {
        vec2 foot = label.CharacterPosition(i);
        ink = {glm::min(ink.min, foot), glm::max(ink.max, foot)};
    }
    // The positions are at the letters' feet, so the box has to be raised by about the height of a
    // capital.
    ink.max.y += 0.7f * label.ShownSize();
    return ink;
}

// The corners are sorted again after the transform, because a mirrored or turned object may swap
// them.
Rect OnScreen(const Object& object, Rect local, bool isInterface) {
    auto& place = object.GetTransform();
    if (isInterface) {
        vec2 one(place.ToWorld(vec3(local.min, 0))), other(place.ToWorld(vec3(local.max, 0)));
        return {glm::min(one, other), glm::max(one, other)};
    }
    // In the world it faces the camera.
    auto& camera = *Camera::Main();
    vec2 foot = camera.ToScreen(place.Position());
    // The camera's own right, as long as the object's x axis: projected, it tells how much of the
    // screen one local unit takes. If it covers 40 there, a rectangle from -0.5 to 0.5 reaches 20
    // to either side of the foot.
    vec3 right = glm::normalize(vec3(camera.GetTransform().Matrix()[0])) * glm::length(vec3(place.Matrix()[0]));
    float scale = glm::distance(camera.ToScreen(place.Position() + right), foot);
    return {foot + local.min * scale, foot + local.max * scale};
}

// What was never meant for a player's eyes, or "".
std::string SlipIn(const Label& label) {
    auto& text = label.text;
    // At the first letter, at - 1 wraps round to the largest size_t, which the range check turns
    // into "no letter".
    auto isLetter = [&](size_t index) { return index < text.size() && std::isalpha(uint8_t(text[index])); };
    for (auto& letter : RichText(text, label.weight, label.richText).letters) {
        // Tags that RichText has understood aren't ink. A '<' that is still ink was therefore not
        // taken for markup and stands on the screen as it is.
        if (letter.kind != RichText::Letter::Ink) continue;
        size_t at = letter.index;
        if (text[at] == '{' || text[at] == '}') return "shows a placeholder";
        if (text[at] == '<' && (isLetter(at + 1) || text[at + 1] == '/')) return "shows markup";
        if (text[at] == '_' && (isLetter(at - 1) || isLetter(at + 1))) return "shows a key";
        if (letter.glyph == 0) return "shows a letter that the typeface lacks";
    }
    return "";
}

} // namespace

Sight::Sight() {
    for (auto* root : Scenes::Roots()) Collect(*root, {.window = {vec2(0), Screen::Size()}});
}

// The place comes by value: what an object changes in it holds for itself and what is below, not
// for its siblings.
void Sight::Collect(const Object& object, Place place) {
    if (!object.IsActiveInTree() || object.IsDying()) return;
    auto* rect = object.GetRect();
    const Mask* mask = nullptr;
    const LayoutGroup* layout = nullptr;
    std::vector<const Graphic*> graphics;
    for (auto& component : object.Components()) {
        auto& type = component->GetType();
        // A canvas comes before the general check for inactive components, since one that is
        // switched off hides the whole branch and not just itself. One with its own sorting
        // escapes the masks above it and gets the full screen back.
        if (type.Is(Canvas::Type())) {
            if (!component->IsActive()) return;
            if (static_cast<Canvas&>(*component).overrideSorting) place.window = {vec2(0), Screen::Size()};
            place.isInterface = true;
        }
        if (!component->IsActive()) continue;
        if (type.Is(Graphic::Type())) {
            graphics.push_back(static_cast<Graphic*>(component.get()));
        } else if (type.Is(CanvasGroup::Type())) {
            auto& group = static_cast<CanvasGroup&>(*component);
            // Alphas multiply on the way down: 0.5 within 0.5 leaves 0.25.
            place.alpha = group.alpha * (group.ignoreParentGroups ? 1 : place.alpha);
        } else if (type.Is(ScrollView::Type())) {
            place.scrollsX |= static_cast<ScrollView&>(*component).horizontal;
            place.scrollsY |= static_cast<ScrollView&>(*component).vertical;
        } else if (type.Is(TextInput::Type())) {
            place.scrollsX = place.scrollsY = true;
        } else if (type.Is(Mask::Type())) {
            mask = static_cast<Mask*>(component.get());
        } else if (type.Is(LayoutGroup::Type())) {
            layout = static_cast<LayoutGroup*>(component.get());
        }
    }
    // The graphics wait until all components are read, because a group that comes later in the
    // list still fades them.
    for (auto* graphic : graphics) {
        if (place.alpha * graphic->color.a < 0.05f || (!place.isInterface && !Camera::Main())) continue;
        if (glm::length(vec3(object.GetTransform().Matrix()[0])) < 1e-4f) continue; // shrunk to nothing
        Rect area = OnScreen(object, rect ? rect->LocalRect() : Rect{vec2(-0.5f), vec2(0.5f)}, place.isInterface);
        all.push_back({place, graphic, area});
    }
    // Mask and layout are applied after the object's own graphics are noted, so they hold for its
    // children alone.
    if (mask && rect) place.window = place.window.Intersect(rect->WorldBounds());
    if (layout) place.row = &object;
    for (auto& child : object.ChildList()) Collect(*child, place);
}

// One unit of grace on all sides: an area that ends at -0.5 still counts as seen at the window's
// edge 0, one that ends at -1 doesn't.
bool Sight::IsInSight(const Seen& seen) { return Meet({seen.area.min - 1.f, seen.area.max + 1.f}, seen.window); }

bool Sight::Shows(const Object& object) const {
    return std::ranges::any_of(
        all, [&](auto& seen) { return seen.graphic->GetObject().IsBelow(object) && IsInSight(seen); });
}

std::vector<std::string> Sight::Words() const {
    std::vector<std::string> words;
    for (auto& seen : all)
        if (auto* label = dynamic_cast<const Label*>(seen.graphic); label && IsInSight(seen))
            words.push_back(label->text);
    return words;
}

size_t Sight::Digest() const {
    size_t digest = 0;
    // The order counts, so two graphics that swap places in the list change the digest. std::hash
    // promises equal results only within one run of the program: compare digests there, don't
    // store them.
    auto add = [&](auto value) { digest = digest * 1000003 + std::hash<decltype(value)>()(value); };
    for (auto& seen : all) {
        if (!IsInSight(seen)) continue;
        auto& type = seen.graphic->GetType();
        if (type.Is(Label::Type())) {
            add(std::string_view(static_cast<const Label*>(seen.graphic)->text));
        } else if (type.Is(Image::Type())) {
            add(static_cast<const Image*>(seen.graphic)->Shown());
            add(static_cast<const Image*>(seen.graphic)->fillAmount);
        } else if (type.Is(SpriteRenderer::Type())) {
            add(static_cast<const SpriteRenderer*>(seen.graphic)->sprite.Get());
        }
        auto color = seen.graphic->color;
        // Colours go in steps of 1/32, so a faint flicker passes: 0.50 and 0.51 both give 16.
        for (float share : {color.r, color.g, color.b, color.a * seen.alpha}) add(std::lround(share * 32));
        for (float edge : {seen.area.min.x, seen.area.min.y, seen.area.max.x, seen.area.max.y})
            add(std::lround(edge + 0.137f)); // off the halves, where a hair would tip it
    }
    return digest;
}

// Negative if there is room to spare. The height comes from the count of lines, not from the ink:
// size 20, three lines and a lineHeight of 1.2 take 18 * 3.4 = 61.2, which is 11.2 too much for a
// rectangle of 50. The label's object must have a rect.
float Sight::Excess(const Label& label) {
    Rect place = label.GetObject().GetRect()->LocalRect(), ink = InkOf(label);
    float height = label.ShownSize() * 0.9f * (1 + float(label.LineCount() - 1) * label.lineHeight);
    return std::max({place.min.x - ink.min.x, ink.max.x - place.max.x, height - place.Size().y});
}

// How far it reaches out of its window, where no finger can bring it in.
float Sight::Overhang(const Seen& seen, Rect area) {
    // For each axis the worse of its two sides, negative while inside: an area from 1900 to 1950
    // in a window that ends at 1920 is out by 30.
    vec2 out = glm::max(seen.window.min - area.min, area.max - seen.window.max);
    return std::max(seen.scrollsX ? 0 : out.x, seen.scrollsY ? 0 : out.y);
}

std::vector<Sight::Flaw> Sight::Flaws() const {
    std::vector<Flaw> flaws;
    for (auto& seen : all) {
        auto& object = seen.graphic->GetObject();
        // What waits wholly outside is nobody's business, unless the row that it belongs to is seen.
        bool isRowSeen = seen.isInterface && seen.row && Meet(seen.row->GetRect()->WorldBounds(), seen.window);
        if (!IsInSight(seen) && !isRowSeen) continue;
        auto complainIfCut = [&](Rect area, float allowed, const std::string& detail) {
            if (float out = seen.isInterface ? Overhang(seen, area) : 0; out > allowed)
                flaws.push_back({"runs out of sight", &object, "by " + NumberText(out, 0) + " " + detail});
        };

        auto* label = dynamic_cast<const Label*>(seen.graphic);
        if (!label) {
            // Backdrops and ornaments may: what counts is touched, or one of a row. A tab may stand on the edge.
            float rim = std::max(tolerance, std::min(seen.area.Size().x, seen.area.Size().y) / 5);
            if (object.Get<Selectable>() || (seen.row && object.Parent() == seen.row))
                complainIfCut(seen.area, rim, "");
            continue;
        }
        if (label->text.empty()) continue;
        auto quoted = '"' + label->text + '"';
        if (auto slip = SlipIn(*label); !slip.empty()) flaws.push_back({slip, &object, quoted});
        complainIfCut(OnScreen(object, InkOf(*label), seen.isInterface), tolerance, quoted);
        // A level line as long as the type size, measured on the screen, so scaled parents count:
        // size 30 at half scale is 15, and too small.
        float size = glm::length(OnScreen(object, {vec2(0), vec2(label->ShownSize(), 0)}, seen.isInterface).Size());
        if (size < leastTypeSize - 0.5f) flaws.push_back({"is too small", &object, NumberText(size, 1) + " " + quoted});
        vec2 room = object.GetRect()->Size();
        // A label without width or height has no place to run over, and one that scrolls sideways
        // may be longer than its place.
        if (float excess = room.x > 0 && room.y > 0 && !seen.scrollsX ? Excess(*label) : 0; excess > tolerance)
            flaws.push_back({"runs over its place", &object, "by " + NumberText(excess, 0) + " " + quoted});
    }
    return flaws;
}
