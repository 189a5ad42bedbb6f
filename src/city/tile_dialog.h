// Base of the grids that open over a panel to choose one tile from. A tap beside them closes it.
#pragma once

#include "engine/object.h"

class Button;
class Image;

class TileDialog : public Component {
public:
    REFLECTED(TileDialog)

    void Open();
    void Close();
    virtual void UpdateView() = 0; // whenever it opens, and after every change of the account

protected:
    void Awake() override;

    TemplateRef tileTemplate;
    Ref<Object> tiles; // they are made there

private:
    Ref<Image> overlay;
    Ref<Button> closeButton;
    Ref<Object> frame;
};
