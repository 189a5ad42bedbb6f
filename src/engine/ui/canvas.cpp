/*
 * Flattens the tree of interface objects into one list, back to front, which drawing, touch tests
 * and the search for covers share. Each of these first calls Update() on the one shared picture,
 * which walks the tree again only after a change and otherwise just refreshes groups and masks.
 * Items refer to their group and mask by index, and these to the ones above them. Apart from that,
 * canvases and safe areas are fitted to the screen here.
 */
#include "engine/ui/canvas.h"

#include <deque>

#include "engine/draw/screen.h"
#include "engine/log.h"
#include "engine/scenes.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/mask.h"
#include "engine/ui/world_canvas.h"

REFLECTION_TYPE(Canvas, Component, order, overrideSorting)
REFLECTION_TYPE(SafeArea, Component)

namespace {

// All graphics in the order in which they are drawn, made anew when the tree has changed.
// Groups and masks come before what lies below them, so that one pass brings them up to date.
struct Picture {
    static constexpr int none = -1;
    struct Group {
        const CanvasGroup* group;
        int above;
        float alpha = 1;
        bool blocksRaycasts = true;
    };
    struct Cut {
        const Mask* mask;
        int above;
        Rect area;
    };
    struct Place { // what holds at some place of the tree
        Canvas* canvas = nullptr;
        int group = none, cut = none;
    };
    struct Item : Place {
        Graphic* graphic;
    };
    struct Sheet { // a canvas that is sorted by its order
        int order;
        std::vector<Item> items;
    };

    std::vector<Group> groups;
    std::vector<Cut> cuts;
    std::vector<Item> items;

    void Update() {
        // Stores the new version while comparing the old one. The order of the two tests matters:
        // OrdersChanged() follows stored canvas pointers, so it runs only while the tree is the
        // same.
        if (std::exchange(version, Object::TreeVersion()) != Object::TreeVersion() || OrdersChanged()) Collect();
        for (auto& each : groups) {
            // Read anew at each update, so a fade needs no new walk. The group above has a lower
            // index and is finished already: 0.5 below 0.5 gives 0.25.
            each.alpha = each.group->alpha;
            each.blocksRaycasts = each.group->blocksRaycasts;
            if (each.above == none || each.group->ignoreParentGroups) continue;
            each.alpha *= groups[size_t(each.above)].alpha;
            each.blocksRaycasts &= groups[size_t(each.above)].blocksRaycasts;
        }
        for (auto& each : cuts) {
            each.area = each.mask->GetObject().GetRect()->WorldBounds();
            // An area holds the masks above it as well, so a single clip is enough when drawing.
            if (each.above != none) each.area = each.area.Intersect(cuts[size_t(each.above)].area);
        }
    }

    bool TakesTouches(const Item& item) const {
        return item.graphic->raycastTarget && (item.group == none || groups[size_t(item.group)].blocksRaycasts);
    }

private:
    uint32_t version = UINT32_MAX;
    std::vector<std::pair<const Canvas*, int>> orders; // that the list was sorted by
    // A deque, because Walk() keeps a pointer to its sheet while deeper canvases add more; a
    // vector would move the sheets as it grows.
    std::deque<Sheet> sheets;

    // order is a plain field that anyone can set, so a change is found by comparing it with the
    // value used for sorting.
    bool OrdersChanged() const {
        return std::any_of(orders.begin(), orders.end(), [](auto& each) { return each.first->order != each.second; });
    }

    void Collect() {
        groups.clear();
        cuts.clear();
        items.clear();
        orders.clear();
        sheets.clear();
        for (auto* root : Scenes::Roots()) Walk(*root, {}, nullptr);
        // Stable, so that sheets of equal order stay in the order of the tree.
        std::stable_sort(sheets.begin(), sheets.end(), [](auto& a, auto& b) { return a.order < b.order; });
        for (auto& sheet : sheets) items.insert(items.end(), sheet.items.begin(), sheet.items.end());
    }

    // place and sheet are passed by value: what an object changes holds for itself and those
    // below, not for its siblings.
    void Walk(const Object& object, Place place, Sheet* sheet) {
        if (!object.IsActiveInTree() || object.IsDying()) return;
        Canvas* canvas = nullptr;
        const CanvasGroup* group = nullptr;
        const Mask* mask = nullptr;
        std::vector<Graphic*> graphics;
        for (auto& component : object.Components()) {
            auto& type = component->GetType();
            // Leaves out the whole branch, whatever else hangs on this object.
            if (type.Is(WorldCanvas::Type())) return;
            // Noted before the test for activity, since a canvas that is off hides its whole
            // branch below, while other components that are off are merely skipped.
            if (type.Is(Canvas::Type())) canvas = static_cast<Canvas*>(component.get());
            if (!component->IsActive()) continue;
            if (type.Is(Graphic::Type())) graphics.push_back(static_cast<Graphic*>(component.get()));
            else if (type.Is(CanvasGroup::Type())) group = static_cast<CanvasGroup*>(component.get());
            else if (type.Is(Mask::Type())) mask = static_cast<Mask*>(component.get());
        }
        if (canvas) {
            if (!canvas->IsActive()) return;
            if (!place.canvas || canvas->overrideSorting) {
                sheet = &sheets.emplace_back(Sheet{canvas->order, {}});
                // A sheet of its own isn't clipped by masks above it. The group stays, so it still
                // fades with the groups there.
                place.cut = none;
                orders.emplace_back(canvas, canvas->order);
            }
            place.canvas = canvas;
        }
        // Comes before the graphics, so a group also counts for those on its own object.
        if (group) {
            groups.push_back({group, place.group});
            place.group = int(groups.size()) - 1;
        }
        if (sheet)
            for (auto* graphic : graphics) sheet->items.push_back({place, graphic});
        // Comes after the graphics, so a mask clips what lies below its object but not the
        // object's own graphics.
        if (mask && object.GetRect()) {
            cuts.push_back({mask, place.cut, {}});
            place.cut = int(cuts.size()) - 1;
        }
        for (auto& child : object.ChildList()) Walk(*child, place, sheet);
    }
};

Picture picture;
vec2 fittedSize{0};
Insets fittedArea;

void Fill(RectTransform& rect, vec2 size) {
    // Joined anchors make the size independent of a parent, and the pivot in the corner puts (0,
    // 0) at the lower left.
    rect.SetAnchors(vec2(0), vec2(0));
    rect.SetPivot(vec2(0));
    rect.SetAnchoredPosition(vec2(0));
    rect.SetSize(size);
}

} // namespace

// FitToScreen() calls this again after a change of the screen, so it must stay repeatable.
void Canvas::Awake() {
    auto* parent = GetObject().Parent();
    bool fillsScreen = GetObject().GetRect() && !(parent && parent->GetInParents<Canvas>());
    if (fillsScreen) Fill(*GetObject().GetRect(), Screen::Size());
}

void Canvas::FitToScreen() {
    if (fittedSize == Screen::Size() && fittedArea == Screen::SafeArea()) return;
    fittedSize = Screen::Size();
    fittedArea = Screen::SafeArea();
    for (auto* canvas : Scenes::FindAll<Canvas>(true)) canvas->Awake();
    for (auto* area : Scenes::FindAll<SafeArea>(true)) area->Fit();
}

void Canvas::DrawAll(int lowestOrder) {
    picture.Update();
    int cut = Picture::none;
    for (auto& item : picture.items) {
        float alpha = item.group == Picture::none ? 1 : picture.groups[size_t(item.group)].alpha;
        if (alpha <= 0 || item.canvas->order < lowestOrder) continue;
        // The clip changes only between items of different masks, and the old one is taken off
        // before the next is set, so at most one is pushed here at a time.
        if (item.cut != cut) {
            if (cut != Picture::none) Draw::PopClip();
            cut = item.cut;
            if (cut != Picture::none) Draw::PushClip(picture.cuts[size_t(cut)].area);
        }
        // One graphic that throws is reported and the rest are still drawn, with the clip taken
        // off as usual.
        try {
            item.graphic->DrawGraphic(alpha);
        } catch (...) {
            Log::ReportException(item.graphic->GetObject().Path());
        }
    }
    if (cut != Picture::none) Draw::PopClip();
}

std::vector<Canvas::Hit> Canvas::Raycast(vec2 screenPoint) {
    picture.Update();
    std::vector<Hit> hits;
    // Backwards through the drawing order, so the first hit is the frontmost. Alpha isn't tested
    // here.
    for (auto item = picture.items.rbegin(); item != picture.items.rend(); ++item) {
        auto& graphic = *item->graphic;
        if (!picture.TakesTouches(*item)) continue;
        if (item->cut != Picture::none && !picture.cuts[size_t(item->cut)].area.Contains(screenPoint)) continue;
        if (graphic.Hits(screenPoint)) hits.push_back({&graphic, &graphic.GetObject(), item->canvas});
    }
    return hits;
}

// Goes from back to front and keeps the last item that takes touches and spans the whole place. A
// covered object must have a rectangle.
Object* Canvas::Cover(const Object* covered, const Object* except) {
    picture.Update();
    Rect screen{vec2(0), Screen::Size()};
    Rect place = covered ? covered->GetRect()->WorldBounds().Intersect(screen) : screen;
    Object* cover = nullptr;
    // Without a covered object, a full background comes first and doesn't count, a small button
    // then sets this to true, and a full veil after it is the cover.
    bool hasSomethingBehind = covered; // a backdrop covers nothing
    for (auto& item : picture.items) {
        auto& object = item.graphic->GetObject();
        bool isPart = covered && object.IsBelow(*covered);
        if (isPart) cover = nullptr; // that lay behind it
        if (isPart || !picture.TakesTouches(item) || (except && object.IsBelow(*except))) continue;
        Rect area = object.GetRect()->WorldBounds();
        if (item.cut != Picture::none) area = area.Intersect(picture.cuts[size_t(item.cut)].area);
        // Both rectangles are upright, so two opposite corners are enough.
        bool isAllOver = area.Contains(place.min) && area.Contains(place.max);
        if (isAllOver && hasSomethingBehind) cover = &object;
        hasSomethingBehind |= !isAllOver;
    }
    return cover;
}

void SafeArea::Fit() {
    auto* rect = GetObject().GetRect();
    auto area = Screen::SafeArea();
    rect->SetAnchors(vec2(0), vec2(1));
    rect->SetPivot(vec2(0.5f));
    // Insets move the middle by half their difference: 40 at the bottom and 100 at the top give
    // (40 - 100) * 0.5 = -30. They are those of the screen, so the parent has to fill it.
    rect->SetAnchoredPosition(vec2(area.left - area.right, area.bottom - area.top) * 0.5f);
    rect->SetSizeDelta(-area.Size());
}
