/*
 * Places objects in rows, columns, grids and rings, and fits sizes to contents or to a ratio.
 * UpdateAll runs a list of steps found in the object tree and builds it anew only when the tree's
 * version has changed. A step either fits one ratio or runs a pass over connected groups: for
 * width and then for height, Ask gathers wishes from the children up and Arrange hands out places
 * from the top down. LineLayout and GridLayout work out lengths and places, and LayoutPass writes
 * them to the rectangles. RadialLayoutGroup stands apart and moves its children itself.
 */
#include "engine/ui/layout.h"

#include <glm/gtc/constants.hpp>

#include "engine/scenes.h"
#include "engine/ui/graphic.h"

REFLECTION_TYPE(LayoutElement, Component, minSize, preferredSize, flexibleSize, ignoreLayout)
REFLECTION(LayoutGroup, Component, padding, align)
REFLECTION(LineLayout, LayoutGroup, spacing, controlWidth, controlHeight, expandWidth, expandHeight)
REFLECTION_TYPE(HorizontalLayout, LineLayout)
REFLECTION_TYPE(VerticalLayout, LineLayout)
REFLECTION_TYPE(GridLayout, LayoutGroup, cellSize, spacing, constraint, count, upwards)
REFLECTION_TYPE(ContentFitter, Component, width, height)
REFLECTION_TYPE(AspectFitter, Component, mode, ratio)
REFLECTION_TYPE(RadialLayoutGroup, Component, radius, startAngle, totalAngle, clockwise, rotationMode, autoUpdate,
                updateInterval)

// An object within a layout, with what counts for it.
struct LayoutGroup::Item {
    RectTransform* rect = nullptr;
    const LayoutElement* element = nullptr;
    const Graphic* graphic = nullptr;
    LayoutGroup* group = nullptr;
    ContentFitter* fitter = nullptr;
    std::vector<Item> children; // that its group places

    Wish wish;                   // along the axis at work
    bool silent = true;          // wishes for nothing
    float start = 0, length = 0; // from the left or from the top of its parent

    bool Fits(int axis) const { return fitter && (axis == 0 ? fitter->width : fitter->height); }
    // Where no layout decides.
    float OwnLength(int axis) const { return Fits(axis) ? wish.preferred : rect->Size()[axis]; }
};

// One pass over layouts that are connected: for each axis wishes go up, then places go down.
// The heights come second, as that of a text hangs on its width.
struct LayoutPass {
    using Item = LayoutGroup::Item;

    static Item Collect(const Object& object) {
        Item item;
        item.rect = object.GetRect();
        for (auto& component : object.Components()) {
            if (!component->IsActive()) continue;
            if (auto* graphic = dynamic_cast<Graphic*>(component.get())) item.graphic = graphic;
            else if (auto* group = dynamic_cast<LayoutGroup*>(component.get())) item.group = group;
            else if (auto* fitter = dynamic_cast<ContentFitter*>(component.get())) item.fitter = fitter;
            else if (auto* element = dynamic_cast<LayoutElement*>(component.get())) item.element = element;
        }
        // Without a group the pass ends here; Find starts another one for groups further down.
        if (!item.group) return item;
        for (auto& child : object.ChildList()) {
            if (!child->IsActive() || child->IsDying() || !child->GetRect()) continue;
            auto below = Collect(*child);
            // One that ignores the layout is left out here, and Find gives it a pass of its own if
            // it needs one.
            if (!below.element || !below.element->ignoreLayout) item.children.push_back(std::move(below));
        }
        return item;
    }

    static void Run(Item& top) {
        for (int axis : {0, 1}) {
            Ask(top, axis);
            Arrange(top, axis);
        }
    }

    static void Ask(Item& item, int axis) {
        item.wish = {};
        for (auto& child : item.children) Ask(child, axis);
        // A group's wish hides that of a graphic on the same object, such as a background image.
        if (item.group) item.wish = item.group->Ask(item.children, axis);
        else if (item.graphic) item.wish.preferred = item.graphic->PreferredSize()[axis];
        if (item.element) {
            auto say = [&](float& wish, vec2 said) {
                // A negative number says nothing; 0 is a wish like any other.
                if (said[axis] >= 0) wish = said[axis];
            };
            say(item.wish.least, item.element->minSize);
            say(item.wish.preferred, item.element->preferredSize);
            say(item.wish.flexible, item.element->flexibleSize);
        }
        item.wish.preferred = std::max(item.wish.preferred, item.wish.least);
        item.silent = !item.group && item.wish.preferred <= 0;
    }

    static void Arrange(Item& item, int axis) {
        // Written only when the wish differs from the one fitted last; a size set from outside
        // stays until then. It must come before the group's work, which reads the new size.
        if (item.Fits(axis) && std::exchange(item.fitter->fitted[axis], item.wish.preferred) != item.wish.preferred) {
            vec2 size = item.rect->Size();
            size[axis] = item.wish.preferred;
            item.rect->SetSize(size);
        }
        if (!item.group) return;
        item.group->Arrange(item.children, axis, item.rect->Size()[axis]);
        std::vector<LayoutGroup::Place> places;
        for (auto& child : item.children)
            places.push_back({child.rect, child.rect->GetObject().Arrival(), child.start, child.length});
        // Rectangles are written only if the outcome changed. The children are still visited
        // below, as a deeper group can change on its own.
        if (places != item.group->placed[axis]) {
            for (auto& child : item.children) Put(*child.rect, axis, child.start, child.length);
            item.group->placed[axis] = std::move(places);
        }
        for (auto& child : item.children) Arrange(child, axis);
    }

    static void Put(RectTransform& rect, int axis, float start, float length) {
        constexpr vec2 upperLeft{0, 1};
        vec2 size = rect.Size(), pivot = rect.Pivot();
        size[axis] = length;
        if (rect.AnchorMin() != upperLeft || rect.AnchorMax() != upperLeft) rect.SetAnchors(upperLeft, upperLeft);
        rect.SetSizeDelta(size);
        vec2 at = rect.AnchoredPosition();
        // Start 10 and length 100 with the pivot at 0.5 give x 60; downwards y is negative, so
        // start 10 and length 40 give -30.
        at[axis] = axis == 0 ? start + pivot.x * length : -start - (1 - pivot.y) * length;
        rect.SetAnchoredPosition(at);
    }

    // What is done at the end of each frame, from the top of the tree down. It holds as long as
    // the tree stays the same.
    struct Step {
        Item layout;
        AspectFitter* aspect;
    };
    // placed: a group right above has this object in its own pass, so it gets no layout step here.
    // Parents come before children in the list, so an inner pass sees the size that the outer one
    // gave.
    static void Find(const Object& object, bool placed, std::vector<Step>& steps) {
        if (!object.IsActiveInTree() || object.IsDying()) return;
        AspectFitter* aspect = nullptr;
        bool places = false, fits = false;
        for (auto& component : object.Components()) {
            if (!object.GetRect() || !component->IsActive()) continue;
            auto& type = component->GetType();
            if (type.Is(AspectFitter::Type())) aspect = static_cast<AspectFitter*>(component.get());
            places |= type.Is(LayoutGroup::Type());
            fits |= type.Is(ContentFitter::Type());
        }
        if (aspect) steps.push_back({{}, aspect});
        if (!placed && (places || fits)) steps.push_back({Collect(object), nullptr});
        for (auto& child : object.ChildList()) {
            auto* element = places ? child->Get<LayoutElement>() : nullptr;
            Find(*child, places && !(element && element->IsActive() && element->ignoreLayout), steps);
        }
    }
    static void RunAll(std::vector<Step>& steps) {
        for (auto& step : steps) {
            if (step.aspect) step.aspect->Fit();
            else Run(step.layout);
        }
    }
};

void LayoutGroup::UpdateAll() {
    static uint32_t version = UINT32_MAX;
    static std::vector<LayoutPass::Step> steps;
    // Items hold bare pointers into the tree, so a changed tree must replace the list before it
    // runs.
    if (std::exchange(version, Object::TreeVersion()) != Object::TreeVersion()) {
        steps.clear();
        for (auto* root : Scenes::Roots()) LayoutPass::Find(*root, false, steps);
    }
    LayoutPass::RunAll(steps);
}

// Lays out this object and what is below it at once, with a list of its own; groups above it are
// not run.
void LayoutGroup::Rebuild(Object& object) {
    for (auto* group : object.GetAllInChildren<LayoutGroup>()) group->OnEnable();
    for (auto* fitter : object.GetAllInChildren<ContentFitter>()) fitter->OnEnable();
    std::vector<LayoutPass::Step> steps;
    LayoutPass::Find(object, false, steps);
    LayoutPass::RunAll(steps);
}

LayoutGroup::Wish LineLayout::WishOf(const Item& item, int axis) const {
    float own = item.OwnLength(axis);
    // A length that is not controlled is fixed: least and preferred are both the item's own.
    Wish wish = Controls(axis) ? item.wish : Wish{own, own};
    if (Expands(axis)) wish.flexible = std::max(wish.flexible, 1.f);
    // Without this an object that wishes for nothing would shrink to 0 when controlled.
    if (Controls(axis) && item.silent && wish.flexible <= 0) return {own, own};
    return wish;
}

LayoutGroup::Wish LineLayout::Ask(const std::vector<Item>& items, int axis) const {
    Wish all;
    for (auto& item : items) {
        auto wish = WishOf(item, axis);
        // Along the line lengths add up, across it the largest counts: 100x20 and 60x50 in a row
        // give 160x50.
        auto add = [&](float& sum, float one) { sum = axis == Along() ? sum + one : std::max(sum, one); };
        add(all.least, wish.least);
        add(all.preferred, wish.preferred);
        add(all.flexible, wish.flexible);
    }
    float around = padding.Size()[axis];
    if (axis == Along() && !items.empty()) around += spacing * float(items.size() - 1);
    return {all.least + around, all.preferred + around, all.flexible};
}

void LineLayout::Arrange(std::vector<Item>& items, int axis, float room) const {
    float start = axis == 0 ? padding.left : padding.top, share = axis == 0 ? align.x : 1 - align.y;
    room -= padding.Size()[axis];
    auto put = [&](Item& item, float from, float slot) {
        // An item that keeps its own length is aligned within its slot: 60 in a slot of 100 at 0.5
        // starts 20 in.
        item.length = Controls(axis) && !item.Fits(axis) ? slot : item.OwnLength(axis);
        item.start = from + (slot - item.length) * share;
    };
    if (axis != Along()) {
        for (auto& item : items) {
            auto wish = WishOf(item, axis);
            float slot = wish.flexible > 0 ? room : std::clamp(wish.preferred, wish.least, std::max(wish.least, room));
            put(item, start + (room - slot) * share, slot);
        }
        return;
    }
    // Also keeps size() - 1 below from wrapping round.
    if (items.empty()) return;
    Wish all;
    for (auto& item : items) {
        auto wish = WishOf(item, axis);
        all.least += wish.least, all.preferred += wish.preferred, all.flexible += wish.flexible;
    }
    room -= spacing * float(items.size() - 1);
    // In want of room all give way towards the least that they need; what is left over is shared out.
    float want =
        all.preferred > all.least ? std::clamp((all.preferred - room) / (all.preferred - all.least), 0.f, 1.f) : 0;
    float surplus = std::max(0.f, room - all.preferred);
    // Nobody takes the surplus, so the row moves as a whole. If even the least is too much, this
    // goes negative: 200 in a room of 150 at 0.5 starts 25 early.
    if (all.flexible <= 0) start += (room - Lerp(all.preferred, all.least, want)) * share;
    for (auto& item : items) {
        auto wish = WishOf(item, axis);
        // Preferred 300, least 200 and room 250 make want 0.5: each item gives up half of what it
        // can.
        float slot = Lerp(wish.preferred, wish.least, want);
        if (all.flexible > 0) slot += surplus * wish.flexible / all.flexible;
        put(item, start, slot);
        start += slot + spacing;
    }
}

int GridLayout::Columns(int items, float width) const {
    int most = std::max(items, 1);
    if (constraint == Constraint::Columns) return std::max(count, 1);
    if (constraint == Constraint::Rows) return (most + std::max(count, 1) - 1) / std::max(count, 1);
    // The last cell has no gap after it, so one is added to the width: cells of 100 with gaps of
    // 10 fit 3 times into 320. The 0.01 guards that exact fit against rounding.
    float fitting = (width - padding.Size().x + spacing.x + 0.01f) / std::max(cellSize.x + spacing.x, 1.f);
    return std::clamp(int(fitting), 1, most);
}

LayoutGroup::Wish GridLayout::Ask(const std::vector<Item>& items, int axis) const {
    // Heights are asked for after widths are arranged, so the rows then follow the new width.
    int all = int(items.size()), columns = Columns(all, GetObject().GetRect()->Size().x);
    int lines = axis == 0 ? columns : (all + columns - 1) / columns;
    float length = padding.Size()[axis] + float(lines) * (cellSize[axis] + spacing[axis]) - (lines ? spacing[axis] : 0);
    bool free = axis == 0 && constraint == Constraint::Flexible;
    // A flexible grid can go down to one column, so its least width is one cell.
    return {free ? padding.Size().x + cellSize.x : length, length, 0};
}

void GridLayout::Arrange(std::vector<Item>& items, int axis, float room) const {
    int columns = Columns(int(items.size()), GetObject().GetRect()->Size().x);
    float share = axis == 0 ? align.x : 1 - align.y;
    float first = (axis == 0 ? padding.left : padding.top) + (room - Ask(items, axis).preferred) * share;
    for (int i = 0; i < int(items.size()); i++) {
        int cell = axis == 0 ? i % columns : i / columns;
        // Turns the rows over: of 7 items in 3 columns the first three go to row 2, the bottom
        // one.
        if (axis == 1 && upwards) cell = (int(items.size()) - 1) / columns - cell;
        items[size_t(i)].start = first + float(cell) * (cellSize[axis] + spacing[axis]);
        items[size_t(i)].length = cellSize[axis];
    }
}

void AspectFitter::Fit() {
    auto& rect = *GetObject().GetRect();
    vec2 size = rect.Size();
    if (mode == Mode::HeightFromWidth) size.y = size.x / ratio;
    else if (mode == Mode::WidthFromHeight) size.x = size.y * ratio;
    else {
        auto* parent = GetObject().Parent();
        if (!parent || !parent->GetRect()) return;
        vec2 room = parent->GetRect()->Size();
        bool narrow = room.x < room.y * ratio;
        // In a 100x100 parent a ratio of 2 gives 100x50 inside it, or else 200x100, which covers
        // it.
        size = narrow == (mode == Mode::InsideParent) ? vec2(room.x, room.x / ratio) : vec2(room.y * ratio, room.y);
    }
    if (size != rect.Size()) rect.SetSize(size);
}

void RadialLayoutGroup::UpdateLayout() {
    auto& children = GetObject().ChildList();
    count = GetObject().ChildCount();
    // The first and the last child stand at the ends: 5 over 180 degrees are 45 apart. A single
    // one stands at startAngle.
    float step = count > 1 ? totalAngle / float(count - 1) : 0, angle = startAngle;
    if (clockwise) step = -step;
    auto* own = GetObject().GetRect();
    vec2 center = own ? own->LocalRect().Center() : vec2(0);
    for (auto& child : children) {
        if (child->IsDying()) continue;
        // Moved on before the test below, so an inactive child keeps its gap; a dying one leaves
        // none.
        float radians = glm::radians(std::exchange(angle, angle + step));
        if (!child->GetRect() || !child->IsActive()) continue;
        float turn = rotationMode == RotationMode::None ? 0 : radians;
        if (rotationMode == RotationMode::FaceCenter) turn += glm::pi<float>();
        child->GetTransform().SetLocalPosition(vec3(center + radius * vec2(std::cos(radians), std::sin(radians)), 0));
        child->GetTransform().SetLocalRotation(glm::angleAxis(turn, vec3(0, 0, 1)));
    }
}

void RadialLayoutGroup::Update() {
    if (!autoUpdate || (timer += Clock::deltaTime) < updateInterval) return;
    timer = 0;
    // Only another number of children leads to a new layout here; a changed radius or angle does
    // not.
    if (GetObject().ChildCount() != count) UpdateLayout();
}
