// The picture of a gift, and how much of it: in a list of prizes, on a raft of the daily gifts.
#pragma once

#include "engine/object.h"

class Image;
class Label;
class PlayerViewLoader;
struct GiftableItemDefinition;

class GiftView : public Component {
public:
    REFLECTED_TYPE(GiftView)

    void Setup(const GiftableItemDefinition& gift);

private:
    Ref<Image> icon;
    Ref<PlayerViewLoader> hero; // for a class; none: its sign is shown
    Ref<Label> amountLabel;     // hidden for a single one
    Ref<Label> nameLabel;       // or none
};
