// Shows one skin on a plain slime: in the gumball machine, among gifts, where its colours are sold. One unit of the
// slime is one of the object that this stands on: scale it to the width that the slime should have.
#pragma once

#include "engine/object.h"

class SkinItem;

class GachaSkinPreview : public Component {
public:
    REFLECTED_TYPE(GachaSkinPreview)

    void Setup(const SkinItem& skinItem, int style = 0);
    Object* Slime() const { return slime.Get(); } // that wears it

private:
    Ref<Object> slime;
};
