// The developer's panel. It lies in front of every scene once its own one was opened, and folds away to a small button:
//     ./play --scene BattleDebug
#pragma once

#include "engine/scenes.h"

class CheckBoxOption;
class Label;
class NumberSliderOption;
class OptionsSliderOption;
enum class Scene;

class DebugManager : public Component, public Single<DebugManager> {
public:
    REFLECTED_TYPE(DebugManager)
    REFLECT_METHODS(OpenClose, GoToMenu, ShowRuns, LevelUp, WeighPerks, CopyNews, TakeSkinPictures)

    void OpenClose();

    void GoToMenu();
    void ShowRuns();
    void LevelUp(); // in the older dialog of a single page
    void WeighPerks();
    void CopyNews();
    void TakeSkinPictures();

protected:
    void Awake() override;
    void Start() override;
    void Update() override;

private:
    void GoTo(Scene scene);

    Ref<Object> panelsObject;
    Ref<Label> fpsCounter;
    Ref<NumberSliderOption> giveCoinsSlider;
    Ref<OptionsSliderOption> eventOption;
    Ref<CheckBoxOption> offlineOption;
    TemplateRef skinCamera;
};
