// Which music is heard in and after battles.
#include "app/audio_system.h"
#include "engine/sound/audio_source.h"
#include "support/battle_player.h"
#include "zones/zone_manager.h"

namespace {

class BattleMusicTest : public BattlePlayerTest {
protected:
    // Names are kept in a set, so two sources playing the same clip count as one, while a
    // cross-fade between two clips shows up as two.
    static std::set<std::string> Music() {
        std::set<std::string> heard;
        for (auto* source : AudioSystem::Instance()->GetObject().Find("Music")->GetAllInChildren<AudioSource>())
            if (source->IsPlaying()) heard.insert(source->clip.Name());
        return heard;
    }
    // Puts a new hero on the last level of the zone: mapLevel equals the number of its maps. The
    // state is saved and set up before the encounter is replaced, and StartBattle comes last
    // because it uses both.
    void FightBossOf(const ZoneDefinition& zone) {
        auto hero = Account().currentDeravState = NewHero();
        hero->zoneLevel = zone.zoneName;
        hero->mapLevel = int(zone.mapDefinitions.size());
        Saves().InitBaseState(hero);
        Game().SetupState(hero);
        Game().EncounterData = Meet({"GnomeKing"}, false);
        SeedManager::Instance()->StartNewRun(hero->GameSeed);
        Game().StartBattle();
        Run(0.5f);
        WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
    }
};

TEST_F(BattleMusicTest, OfBossesAndOfTheRestAfterThemBelongsToTheLand) {
    StartGame();
    std::set<std::string> bosses, rests;
    auto& lands = ZoneManager::Instance()->allZones;
    for (auto& land : lands) {
        FightBossOf(*land->zones[0]);
        auto music = Music();
        ASSERT_EQ(music.size(), 1u) << land->zoneGroupName;
        bosses.merge(music);
        for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive())
            enemy->CalculateAndApplyDamage(10000, Element::normal, false, true, false);
        Wait("VictoryPopup", 20);
        EXPECT_EQ(Music(), std::set<std::string>{"victory"});
        // Leaves time for the victory music to finish and the music of the rest to take over.
        Run(8);
        rests.merge(Music());
    }
    // A clip shared by two lands would be merged into one entry and leave the set smaller than the
    // number of lands.
    EXPECT_EQ(bosses.size(), lands.size());
    EXPECT_EQ(rests.size(), lands.size());
}

} // namespace
