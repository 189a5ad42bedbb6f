/*
 * Renders pictures without showing them and writes them as PNG files. With a file name set, it
 * takes one picture of what the camera sees; otherwise it puts up a preview of each skin in turn
 * and takes that. An error is logged for its picture alone, and the remaining skins still get
 * theirs.
 */
#include "devtools/screenshot_skins.h"

#include "cosmetics/gacha_skin_preview.h"
#include "engine/draw/camera.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"

REFLECTION_TYPE(ScreenshotSkins, Component, resWidth, resHeight, camObj, skinPosition, gachaSkinPreviewTemplate, skins,
                fileName)

static std::filesystem::path Folder() { return Preferences::GetSaveFile().Folder() / "screenshots"; }

// Letters that file systems may refuse become underscores, so "a/b:c" is saved as "a_b_c.png" and
// can't lead into another folder.
std::string ScreenshotSkins::ScreenShotName(const std::string& name) {
    auto file = name;
    for (char& letter : file)
        if (strchr("/\\:*?\"<>|", letter)) letter = '_';
    return (Folder() / (file + ".png")).string();
}

void ScreenshotSkins::Start() {
    std::filesystem::create_directories(Folder());
    StartTask(CaptureRoutine());
}

Task<> ScreenshotSkins::CaptureRoutine() {
    if (!fileName.empty()) TakeHiResShot();
    else
        for (auto& variation : skins)
            for (auto& skin : variation->skins) {
                TakeHiResShot(skin);
                // Lets frames go by between two pictures, so that used previews are really
                // removed.
                co_await Seconds(0.1f);
            }
    Log::Info("TERMINE!");
}

void ScreenshotSkins::TakeHiResShot(const SkinItem& itemToTake) const {
    auto* preview = gachaSkinPreviewTemplate.Instantiate(skinPosition.Get());
    // Errors are caught here so that the preview is taken away below in either case.
    try {
        preview->Need<GachaSkinPreview>().Setup(itemToTake, 0);
        Save(itemToTake.itemID);
    } catch (const std::exception& error) {
        Log::Error(std::string("Error ") + error.what());
    }
    preview->SetActive(false); // it is gone with the frame, and the next picture may come before
    preview->Destroy();
}

void ScreenshotSkins::TakeHiResShot() const {
    try {
        Save(fileName);
    } catch (const std::exception& error) {
        Log::Error(std::string("Error ") + error.what());
    }
}

void ScreenshotSkins::Save(const std::string& name) const {
    auto texture = std::make_shared<Texture>(resWidth, resHeight, Texture::Use::Target);
    camObj->SetTarget(texture);
    camObj->Render();
    // Otherwise the camera would go on drawing into this picture in later frames.
    camObj->SetTarget(nullptr);
    auto path = ScreenShotName(name);
    texture->Read().SavePng(path);
    Log::Info("Took screenshot to: " + path);
}
