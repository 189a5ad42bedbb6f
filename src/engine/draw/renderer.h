// What stands in the world and is seen by cameras: sprites, grounds, roads, particles.
#pragma once

#include "engine/draw/material.h"
#include "engine/ui/graphic.h"

class View;

// Below a canvas it is a graphic like any other, one unit of the world being one of the interface:
// a slime in a dialog is the same slime, only scaled.
class Renderer : public Graphic {
public:
    REFLECTED(Renderer)
    Renderer() { raycastTarget = false; }

    int sortingOrder = 0; // higher ones cover lower ones; else the nearer one covers the farther

    // How much it shines by itself: at 0 it has the light of the place, at 1 it is as bright by night as by day.
    float ownLight = 0;

    // The shape is drawn once for each material; without any, plainly.
    std::vector<Shared<Material>> materials;
    void SetMaterial(Shared<Material> material, size_t index = 0);

    // This renderer's own values; they win over those of its materials.
    NamedValues values;
    vec4 Value(std::string_view name, vec4 otherwise = vec4(0), size_t material = 0) const;

    virtual void Draw(const View& view) = 0;
    virtual bool LiesFlat() const { return false; } // on the ground: under all that stands
    void DrawGraphic(float alpha) override;

protected:
    // With every value that colours:
    //     "_Color", "_BodyColor"  tints, above 1 towards white
    //     "_ColorAlpha"           how opaque it is
    //     "_DesaturateProgress"   how far from "_DesaturateCenter" there is colour
    Look LookOf(size_t material, vec3 at) const;
    float GreyAt(size_t material, vec3 at) const;
    template <class Call> void ForEachMaterial(Call&& call) const {
        for (size_t i = 0; i < std::max<size_t>(1, materials.size()); i++) call(i);
    }
};

// What lies below it covers others, or is covered by them, as one thing: a slime with its hat.
class SortingGroup : public Component {
public:
    REFLECTED_TYPE(SortingGroup)
    int sortingOrder = 0;
    float ownLight = 2 / 3.f; // of all that is in it, at least: whoever moves has to be seen by night, too
};
