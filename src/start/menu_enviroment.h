// The last battle as a picture behind the title: its place, and the hero who fought there.
#pragma once

#include "engine/object.h"

// A place for the title, and the battles that happened there.
struct MenuEnviromentData {
    std::vector<std::string> enviromentIDs;
    TemplateRef EnviromentTemplate;
    REFLECTED(MenuEnviromentData)
};

class MenuEnviroment : public Component {
public:
    REFLECTED_TYPE(MenuEnviroment)

    void LoadDeravViewMenu(const std::string& playerClass);

protected:
    void Start() override;

private:
    Ref<Object> defaultCharacterView, defaultEnviroment;
    std::vector<MenuEnviromentData> menuEnviromentDatas;
};

// In a battle: notes what the title will show.
class MenuEnviromentInfoGatherer : public Component {
public:
    REFLECTED_TYPE(MenuEnviromentInfoGatherer)

protected:
    void Start() override;
};
