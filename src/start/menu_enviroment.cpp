/*
 * Carries the look of a battle over to the title by way of Preferences. MenuEnviromentInfoGatherer
 * writes the place, the class and the skin when a battle starts, and MenuEnviroment reads them
 * when the title does. The two share nothing but the names of the keys, which must be the same on
 * both sides. Whatever can't be found leaves the default place or figure standing.
 */
#include "start/menu_enviroment.h"

#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/log.h"
#include "engine/storage/preferences.h"

REFLECTION(MenuEnviromentData, void, enviromentIDs, EnviromentTemplate)
REFLECTION_TYPE(MenuEnviroment, Component, defaultCharacterView, defaultEnviroment, menuEnviromentDatas)
REFLECTION_TYPE(MenuEnviromentInfoGatherer, Component)

namespace {

// On what is too small or too large for its place: it is scaled until it covers all of it.
class CoversParent : public Component {
    REFLECT_TYPE(CoversParent, Component, size)

protected:
    // Scales at once, so that it isn't seen in its old size before the first Update.
    void OnEnable() override { Update(); }
    void Update() override {
        // The larger ratio wins and serves both directions, so the shape is kept: a size of 100 by
        // 100 in a parent of 200 by 100 gives 2 and 1, and is scaled by 2. What juts out is
        // accepted.
        vec2 scale = GetObject().Parent()->GetRect()->Size() / size;
        GetTransform().SetLocalScale(std::max(scale.x, scale.y));
    }

private:
    vec2 size{1};
};

} // namespace

void MenuEnviroment::Start() {
    auto place = Preferences::GetText("menuEnviroment");
    auto found = std::find_if(menuEnviromentDatas.begin(), menuEnviromentDatas.end(), [&](auto& each) {
        return std::find(each.enviromentIDs.begin(), each.enviromentIDs.end(), place) != each.enviromentIDs.end();
    });
    // A place that no entry lists, or none noted yet, keeps the default one.
    if (found != menuEnviromentDatas.end()) {
        defaultEnviroment->SetActive(false);
        // Put first among its siblings, so that the others come after it in order.
        found->EnviromentTemplate.Instantiate(defaultEnviroment->Parent())->SetAsFirst();
    }
    LoadDeravViewMenu(Preferences::GetText("menuClass"));
}

void MenuEnviroment::LoadDeravViewMenu(const std::string& playerClass) {
    // No battle has been noted yet, so the default figure stays.
    if (playerClass.empty()) return;
    auto& place = *defaultCharacterView->GetRect();
    auto* stand = Object::CreateRect("DeravView", defaultCharacterView->Parent());
    PlayerDeravSkinSelection look(Preferences::GetText("menuBodyID"), Preferences::GetText("menuBodyColorID"),
                                  Preferences::GetText("menuFaceAccessoryID"), Preferences::GetText("menuHeadgearID"),
                                  Preferences::GetInt("menuHeadgearStyle"),
                                  Preferences::GetInt("menuFaceAccessoryStyle"));
    // The stand has to exist before the picture can be made on it. If that fails it is removed
    // again, and the default figure, not yet hidden, remains.
    if (!CharacterSkinVariation::CreateHero(playerClass, look, stand)) {
        stand->Destroy();
        return Log::Error("the title has no picture of a hero of the class " + playerClass);
    }
    // The new figure takes over the default one's place and scale, so moving the default in the
    // scene moves both.
    stand->GetRect()->SetAnchors(place.AnchorMin(), place.AnchorMax());
    stand->GetRect()->SetAnchoredPosition(place.AnchoredPosition());
    stand->GetRect()->SetLocalScale(place.LocalScale());
    defaultCharacterView->SetActive(false);
}

void MenuEnviromentInfoGatherer::Start() {
    auto& player = *BattleManager::Instance()->Player;
    auto& place = Game().EncounterData->Enviroment; // with its folder
    // "Forest/Cave" becomes "Cave". Without a slash, rfind gives npos, and adding 1 wraps it to 0,
    // so the whole name is kept.
    Preferences::SetText("menuEnviroment", place.substr(place.rfind('/') + 1));
    Preferences::SetText("menuClass", player.className);
    auto& skin = player.playerState->PlayerDeravSkinSelection;
    Preferences::SetText("menuBodyID", skin.bodyID);
    Preferences::SetText("menuBodyColorID", skin.bodyColorID);
    Preferences::SetText("menuFaceAccessoryID", skin.faceAccessoryID);
    Preferences::SetText("menuHeadgearID", skin.headgearID);
    Preferences::SetInt("menuHeadgearStyle", skin.headgearStyle);
    Preferences::SetInt("menuFaceAccessoryStyle", skin.faceAccesoryStyle);
}
