// A scrolling list of thousands of rows of which only those in sight exist.
#pragma once

#include "engine/ui/scroll_view.h"

// Who has the rows. A component that implements it says "using Component::GetObject;" as well.
class RecyclingListSource {
public:
    virtual Object* GetObject(int index) = 0;                 // to show that row: a spare one or a new one
    virtual void ReturnObject(Transform* item) = 0;           // out of sight: to be kept for another row
    virtual void ProvideData(Transform* item, int index) = 0; // shows the row's content in it

protected:
    ~RecyclingListSource() = default;
};

// Beside a ScrollView, whose content it fills from the top, row by row: "Ui/LongList" has both.
class RecyclingList : public Component {
public:
    REFLECTED_TYPE(RecyclingList)

    TemplateRef row; // of what Show makes
    int columns = 1;
    vec2 cellSize{0, 100}; // a width of 0 shares out the row
    vec2 spacing{0};
    Insets padding;

    // A row for each thing; fill(Object& row, T& thing) shows it there, in a row that may have shown
    // another one before. What is in sight stays so: shown again after a change, nothing jumps.
    template <class T, class Fill> void Show(std::vector<T> things, Fill fill) {
        int number = int(things.size());
        ShowRows(number, [things = std::move(things), fill = std::move(fill)](Object& filled, int index) mutable {
            fill(filled, things[size_t(index)]);
        });
    }

    // For those who keep the rows themselves.
    template <class T> void SetSource(T* newSource) {
        if (source == newSource) return;
        GiveBack(0, -1);
        source = newSource;
    }
    int Count() const { return count; }
    void SetCount(int count); // shown at the next refill or scrolling
    void Refill();            // anew, from the first one
    void Refresh();           // the data of what is in sight

    Object* Shown(int index) const; // none when it is out of sight

protected:
    void LateUpdate() override;

private:
    struct OwnRows;

    void ShowRows(int number, std::function<void(Object& row, int index)> fill);
    int Rows() const;
    float Height() const; // of the content
    void Fill();
    void GiveBack(int first, int last); // all but these
    void Place(RectTransform& item, int index) const;

    std::shared_ptr<OwnRows> ownRows;
    Ref<RecyclingListSource> source;
    int count = 0;
    std::map<int, Ref<Object>> shown;
};
