// Layouts: objects that place those below them. At the end of a frame, before what waits for it
// goes on, each one works out where its children belong, and moves them when that has changed:
// in between they are free for tweens. Switched off and on again, it places them anew.
#pragma once

#include "engine/object.h"

// What an object says about its size in a layout; -1: nothing, then what it shows decides.
class LayoutElement : public Component {
public:
    REFLECTED_TYPE(LayoutElement)

    vec2 minSize{-1}, preferredSize{-1};
    vec2 flexibleSize{-1}; // its share of the room that is left
    bool ignoreLayout = false;
};

class LayoutGroup : public Component {
public:
    REFLECTED(LayoutGroup)

    Insets padding;
    vec2 align{0, 1}; // where the children stand in too much room: (0, 1) is the upper left corner

    static void UpdateAll();             // at the end of each frame
    static void Rebuild(Object& object); // at once, it and all below it

    // What a child would like along one axis: 0 is the width, 1 the height.
    struct Wish {
        float least = 0, preferred = 0, flexible = 0;
    };
    struct Item;

protected:
    void OnEnable() override { placed[0].clear(), placed[1].clear(); }

private:
    friend struct LayoutPass;
    struct Place {
        const RectTransform* rect;
        uint32_t arrival;    // who left and came back stands somewhere else
        float start, length; // from the left or from the top
        bool operator==(const Place&) const = default;
    };

    virtual Wish Ask(const std::vector<Item>& items, int axis) const = 0;
    virtual void Arrange(std::vector<Item>& items, int axis, float room) const = 0;

    std::vector<Place> placed[2]; // the last time, by axis
};

// Children in a line.
class LineLayout : public LayoutGroup {
public:
    REFLECTED(LineLayout)

    float spacing = 0;
    bool controlWidth = true, controlHeight = true; // off: children keep their sizes
    bool expandWidth = false, expandHeight = false; // children share all the room that there is

private:
    virtual int Along() const = 0; // the axis of the line

    Wish Ask(const std::vector<Item>& items, int axis) const override;
    void Arrange(std::vector<Item>& items, int axis, float room) const override;
    Wish WishOf(const Item& item, int axis) const;
    bool Controls(int axis) const { return axis == 0 ? controlWidth : controlHeight; }
    bool Expands(int axis) const { return axis == 0 ? expandWidth : expandHeight; }
};

class HorizontalLayout : public LineLayout {
public:
    REFLECTED_TYPE(HorizontalLayout)

private:
    int Along() const override { return 0; }
};

class VerticalLayout : public LineLayout {
public:
    REFLECTED_TYPE(VerticalLayout)

private:
    int Along() const override { return 1; }
};

// Children of one size in rows, from the upper left corner.
class GridLayout : public LayoutGroup {
public:
    enum class Constraint { Flexible, Columns, Rows }; // as many as fit, or a fixed count
    REFLECTED_TYPE(GridLayout)

    vec2 cellSize{100}, spacing{0};
    Constraint constraint = Constraint::Flexible;
    int count = 1;        // of columns or rows
    bool upwards = false; // the first row is the lowest

private:
    Wish Ask(const std::vector<Item>& items, int axis) const override;
    void Arrange(std::vector<Item>& items, int axis, float room) const override;
    int Columns(int items, float width) const;
};
REFLECT_ENUM(GridLayout::Constraint, Flexible, Columns, Rows)

// As large as its content would like to be: a layout, a text, a picture.
class ContentFitter : public Component {
public:
    REFLECTED_TYPE(ContentFitter)

    bool width = false, height = true; // which of them it sets

protected:
    void OnEnable() override { fitted = vec2(-1); }

private:
    friend class LayoutGroup;
    friend struct LayoutPass;
    vec2 fitted{-1}; // the last time
};

// Keeps its proportion whatever room there is.
class AspectFitter : public Component {
public:
    enum class Mode { HeightFromWidth, WidthFromHeight, InsideParent, AroundParent };
    REFLECTED_TYPE(AspectFitter)

    Mode mode = Mode::InsideParent;
    float ratio = 1; // width / height

    void Fit();
};
REFLECT_ENUM(AspectFitter::Mode, HeightFromWidth, WidthFromHeight, InsideParent, AroundParent)

// Children on a circle, or a part of one. Hidden children keep their place on it.
class RadialLayoutGroup : public Component {
public:
    enum class RotationMode { None, FaceCenter, FaceOutward };
    REFLECTED_TYPE(RadialLayoutGroup)

    float radius = 100;
    float startAngle = 0,
          totalAngle = 360; // degrees; 0 is to the right. The first and the last child stand at its ends
    bool clockwise = true;
    RotationMode rotationMode = RotationMode::None;
    bool autoUpdate = true;       // after the number of children has changed
    float updateInterval = 0.25f; // seconds

    void UpdateLayout();

protected:
    void OnEnable() override { UpdateLayout(); }
    void Update() override;
    void Changed() override { UpdateLayout(); }

private:
    int count = 0;
    float timer = 0;
};
REFLECT_ENUM(RadialLayoutGroup::RotationMode, None, FaceCenter, FaceOutward)
