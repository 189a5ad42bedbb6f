// Takes a picture of everything that slimes can wear, for the game's page in a store. They are PNG files in the folder
// "screenshots" beside the saved game.
#pragma once

#include "cosmetics/skin_item.h"

class Camera;

class ScreenshotSkins : public Component {
public:
    REFLECTED_TYPE(ScreenshotSkins)

    int resWidth = 256, resHeight = 256;
    std::vector<Shared<ClassSkinsVariation>> skins;
    std::string fileName; // instead of the skins: what the camera sees now, under this name

    static std::string ScreenShotName(const std::string& name);
    void TakeHiResShot(const SkinItem& itemToTake) const;
    void TakeHiResShot() const;

protected:
    void Start() override;

private:
    Task<> CaptureRoutine();
    void Save(const std::string& name) const;

    Ref<Camera> camObj;
    Ref<Object> skinPosition;
    TemplateRef gachaSkinPreviewTemplate;
};
