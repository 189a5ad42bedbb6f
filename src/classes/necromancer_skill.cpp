// Good Host: stronger helpers, and whoever falls to the Guest Book comes along afterwards.
#include "app/audio_system.h"
#include "battle/combatants/character.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "classes/skill_definition.h"
#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/motion/tween.h"
#include "items/item.h"
#include "items/item_scriptable.h"

namespace {

// Raises the stats that concern allies, and in the player's battles waits for the host's targets
// to be killed. If the book did it and the foe can be captured, an entry goes to the battle's
// CapturedSoulsToConfirm and a soul is shown flying to the host. Targets come and go, so the
// listeners are set after the battle's setup and again at each spawn.
class NecromancerSkill : public SkillDefinition {
public:
    Shared<ItemScriptable> necronomiconItemScriptable;
    float summonsExtraHealth = 0; // as a fraction
    int summonsExtraLevels = 0, summonsExtraEnergies = 0;
    float capturedEnemiesExtraHp = 0;
    TemplateRef soul; // flies into the book

    void ApplySkillBonuses(CharacterStats& stats) const override {
        // Adds to what is there, so bonuses from elsewhere survive, but a second call on the same
        // stats would count these twice.
        stats.AlliesExtraHealthPercentage += summonsExtraHealth;
        stats.AlliesExtraEnergiesDrawCount += summonsExtraEnergies;
        stats.AlliesExtraLevel += summonsExtraLevels;
    }

    void Bind(Character& character) override {
        SkillDefinition::Bind(character);
        // For anyone but the player the skill is bound without listening to the battle, so nobody
        // else captures.
        if (!character.IsPlayer) return;
        auto& battle = *BattleManager::Instance();
        battle.OnAfterSetup.Add(this, &NecromancerSkill::BindCurrentTargets);
        battle.enemyBattleManager->OnEnemySpawn.Add(this, &NecromancerSkill::OnEnemySpawnedHandler);
    }
    void Unbind() override {
        // The battle may be gone by now, hence the check that Bind does without.
        if (auto* battle = BattleManager::Instance()) {
            battle->OnAfterSetup.RemoveAllOf(this);
            battle->enemyBattleManager->OnEnemySpawn.RemoveAllOf(this);
        }
        UnbindCurrentTargets();
    }

    REFLECT_TYPE(NecromancerSkill, SkillDefinition, necronomiconItemScriptable, summonsExtraHealth, summonsExtraLevels,
                 summonsExtraEnergies, capturedEnemiesExtraHp, soul)

private:
    TextArguments Numbers() const override {
        // The fraction is turned into per cent for the text: 0.25 becomes 25.
        return {summonsExtraHealth * 100, summonsExtraLevels, summonsExtraEnergies};
    }
    void OnEnemySpawnedHandler(Enemy*, bool) { BindCurrentTargets(); }
    void BindCurrentTargets() {
        // Old targets are still listened to when a new foe spawns. Without taking them off first
        // they would be added again, and one death would run the handler twice.
        UnbindCurrentTargets();
        for (auto* target : SkillHost->targets)
            target->OnKilledByItem.Add(this, &NecromancerSkill::OnTargetKilledByItemHandler);
    }
    void UnbindCurrentTargets() {
        for (auto* target : SkillHost->targets) target->OnKilledByItem.RemoveAllOf(this);
    }

    bool IsNecronomicon(const Item& item) const {
        int id = item.itemInfo->ItemID;
        auto& book = *necronomiconItemScriptable;
        // The upgraded book has an ID of its own and counts as well. Only one step of Upgrade is
        // followed.
        return id == book.ItemID || (book.Upgrade && id == book.Upgrade->ItemID);
    }

    void OnTargetKilledByItemHandler(Character* character, Item* item) {
        auto* enemy = dynamic_cast<Enemy*>(character);
        auto& record = Game().CurrentPlayerState(); // none: there is no way to go on together
        // The order counts: item has to be checked before IsNecronomicon dereferences it. Past
        // this line record and enemy are known to be there too, which the entry below relies on.
        if (SkillHost->playerState->Rules().fightsFresh || !record || !enemy || !item || !IsNecronomicon(*item)) return;
        auto& fallen = *enemy->Brain();
        if (!fallen.canBeCaptured) return;
        // A foe can stand in for another. The invitation and the enemy ID then come from that
        // other one, while the level is still that of the foe who fell.
        auto& source = fallen.enemyToCapture ? *fallen.enemyToCapture : fallen;
        auto invitation = AssetDataManager::Instance()->GetNecronomiconItemByEnemy(source);
        if (!invitation) return;
        enemy->OnKilledByItem.RemoveAllOf(this); // the rest of the card's actions may hit it again
        BattleManager::Instance()->CapturedSoulsToConfirm.push_back({invitation->ItemID, enemy->currentStats->Level - 1,
                                                                     source.enemyID, record->zoneLevel,
                                                                     capturedEnemiesExtraHp});
        ShowCaught(*enemy);
    }

    void ShowCaught(const Character& fallen) const {
        AudioSystem::TriggerEvent("OnSoulCaught");
        ShowEffect(*SkillHost);
        auto *from = fallen.View.Get(), *to = SkillHost->View.Get();
        // The flight is only for show. The capture is already noted, so a lacking view, pivot or
        // soul just leaves it out.
        auto* flying = from && to && to->itemPivot ? soul.TryInstantiate() : nullptr;
        if (!flying) return;
        constexpr float seconds = 0.9f; // real ones: the last foe falls in slow motion
        // The goal is read once, at the start, so a pivot that moves meanwhile isn't followed. The
        // soul sets out from half a unit up the fallen one's own y axis and is destroyed on
        // arrival.
        Tween::Move(flying, to->itemPivot->GetTransform().Position(), seconds)
            .From(from->GetTransform().ToWorld(vec3(0, 0.5f, 0)))
            .Jump(0.6f)
            .Unscaled()
            .OnComplete(flying, [flying] { flying->Destroy(); });
    }
};

} // namespace
