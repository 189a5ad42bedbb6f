// A file of the game is damaged: what needs it is missing, and the rest can be played.
#include <fstream>

#include "core/set_up_game.h"
#include "engine/assets.h"
#include "engine/definition.h"
#include "support/battle_player.h"

namespace {

class DamagedFilesTest : public BattlePlayerTest {};

} // namespace

TEST_F(DamagedFilesTest, CostWhatNeedsThem) {
    const auto sound = AssetFolder() / "data", damaged = data / "damaged";
    for (auto* name : {"EnemyDrops", "Quests", "Skins", "Statuses", "Zones/Patch", "Zones/Tower"}) {
        SCOPED_TRACE(name);
        std::filesystem::create_directories(data);
        std::filesystem::copy(sound, damaged, std::filesystem::copy_options::recursive);
        auto file = damaged / (std::string(name) + ".json");
        std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
        Start([&] {
            Definitions::SetRoot(damaged);
            return SetUpGame();
        });
        Wait("TapToStart", 30);
        Run(3);
        Tap("TapToStart");
        Wait("MapV2/Hud", 30);
        Run(3);
        Tap("Tiles/1");
        Wait("EncounterPopup");
        Run(1);
        Tap("EncounterPopup/Panel/Content/Buttons/Fight");
        WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
        Kill();
        TakeErrors();                      // of what is missing
        std::filesystem::remove_all(data); // the next one begins anew
    }
}
