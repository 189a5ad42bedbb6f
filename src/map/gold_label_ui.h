// How much gold there is: the hero's during a run, else the account's.
#pragma once

#include "engine/object.h"

class Label;

class GoldLabelUI : public Component {
public:
    REFLECTED_TYPE(GoldLabelUI)

    void UpdateView();
    void UpdateView(int value);

protected:
    void Start() override;

private:
    Ref<Label> goldLabel;
};
