// The first thing on the screen: fills its bar while the title is loaded, and makes way for it.
#pragma once

#include "engine/object.h"

class Animator;
class Image;

class LoadMainMenuScene : public Component {
public:
    REFLECTED_TYPE(LoadMainMenuScene)

protected:
    void Start() override;
    void OnDestroy() override;

private:
    Task<> LoadMenu();
    void Show(float progress);

    Ref<Image> loadingProgressBar;
    Ref<Animator> anim;
    bool covering = false; // it has asked for the cover, and must let it go
};
