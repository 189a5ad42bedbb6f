/*
 * Keeps row objects only for the indexes in sight of a ScrollView. Each LateUpdate runs Fill,
 * which works out that range from the scroll position, gives the rest back to the source and asks
 * it for objects for the new ones. The map "shown" says which object stands for which index. The
 * source is the caller's own or OwnRows, which ShowRows sets up over the row template.
 */
#include "engine/ui/recycling_list.h"

REFLECTION_TYPE(RecyclingList, Component, row, columns, cellSize, spacing, padding)

struct RecyclingList::OwnRows final : Referable, RecyclingListSource {
    RecyclingList& list;
    std::function<void(Object& row, int index)> fill;
    std::vector<Ref<Object>> spare;

    explicit OwnRows(RecyclingList& list) : list(list) {}

    Object* GetObject(int) override {
        // A spare may have been destroyed while it was kept; its Ref is empty then, and the next
        // one is tried.
        while (!spare.empty()) {
            auto kept = spare.back();
            spare.pop_back();
            if (kept) return kept.Get();
        }
        return list.row.Instantiate(&list.Need<ScrollView>().Content()->GetObject());
    }
    void ReturnObject(Transform* item) override {
        item->GetObject().SetActive(false);
        spare.push_back(&item->GetObject());
    }
    void ProvideData(Transform* item, int index) override {
        item->GetObject().SetActive(true);
        fill(item->GetObject(), index);
    }
};

void RecyclingList::ShowRows(int number, std::function<void(Object& row, int index)> fill) {
    if (!ownRows) ownRows = std::make_shared<OwnRows>(*this);
    SetSource(ownRows.get());
    // SetSource gives rows back only when the source changes. Without this a second Show would
    // leave the old data in sight, since Fill skips what is shown.
    GiveBack(0, -1);
    ownRows->fill = std::move(fill);
    SetCount(number);
    Fill();
}

void RecyclingList::SetCount(int newCount) { count = std::max(newCount, 0); }

void RecyclingList::Refill() {
    GiveBack(0, -1);
    auto& view = Need<ScrollView>();
    if (!view.Content()) return;
    view.Content()->SetHeight(Height());
    view.SetVerticalPosition(1);
    Fill();
}

void RecyclingList::Refresh() {
    for (auto& [index, item] : std::map(shown))
        if (item && source) source->ProvideData(&item->GetTransform(), index);
}

Object* RecyclingList::Shown(int index) const {
    auto found = shown.find(index);
    return found == shown.end() ? nullptr : found->second.Get();
}

void RecyclingList::LateUpdate() { Fill(); }

// Rounded up: 7 things in 3 columns make (7 + 2) / 3 = 3 rows.
int RecyclingList::Rows() const { return (count + columns - 1) / columns; }

float RecyclingList::Height() const {
    return padding.top + padding.bottom + float(Rows()) * (cellSize.y + spacing.y) - (count ? spacing.y : 0);
}

void RecyclingList::Fill() {
    auto& view = Need<ScrollView>();
    auto* content = view.Content();
    if (!content || !source) return;
    if (content->Size().y != Height()) {
        content->SetHeight(Height());
        view.SetPosition(view.Position()); // it may have shrunk away from the window
    }

    Rect window = view.Viewport().LocalRect();
    // The length of rows hidden above the window. With a step of 100, 250 hidden and a window of
    // 400, rows 2 to 6 are in sight.
    float above = view.ContentArea().max.y - window.max.y - padding.top, step = cellSize.y + spacing.y;
    int firstRow = std::clamp(int(std::floor(above / step)), 0, Rows());
    int lastRow = std::clamp(int(std::floor((above + window.Size().y) / step)), -1, Rows() - 1);
    // The last row may be incomplete, so count limits it. With nothing to show, last is -1 and
    // GiveBack keeps nothing.
    int first = firstRow * columns, last = std::min((lastRow + 1) * columns, count) - 1;
    GiveBack(first, last);
    for (int index = first; index <= last; index++) {
        if (Shown(index)) continue;
        auto* item = source->GetObject(index);
        if (!item) continue;
        shown[index] = item;
        item->SetParent(&content->GetObject(), false);
        Place(*item->GetRect(), index);
        source->ProvideData(&item->GetTransform(), index);
    }
}

void RecyclingList::GiveBack(int first, int last) {
    // Walks a copy, because entries are erased on the way. The range 0 to -1 holds no index, so it
    // returns everything.
    for (auto& [index, item] : std::map(shown)) {
        if (index >= first && index <= last) continue;
        shown.erase(index);
        if (item && source) source->ReturnObject(&item->GetTransform());
    }
}

void RecyclingList::Place(RectTransform& item, int index) const {
    vec2 cell = cellSize;
    float room = Need<ScrollView>().Content()->Size().x - padding.left - padding.right;
    if (cell.x <= 0) cell.x = (room - spacing.x * float(columns - 1)) / float(columns);
    vec2 corner = vec2(index % columns, index / columns) * (cell + spacing);
    item.SetLocalScale(1); // whatever scale it had where it was kept
    item.SetAnchors({0, 1}, {0, 1});
    item.SetSize(cell);
    // The corner is the cell's upper left one, but the position is that of the pivot: a centered
    // pivot in a cell of 100 by 100 adds (50, -50).
    item.SetAnchoredPosition(vec2(padding.left + corner.x, -padding.top - corner.y) +
                             cell * vec2(item.Pivot().x, item.Pivot().y - 1));
}
