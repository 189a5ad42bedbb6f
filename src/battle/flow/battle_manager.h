// A battle, from its encounter to victory or defeat: it makes the hero, the enemies and the first ally,
// lets one combatant after the other take its turn, and hands over what was won or lost.
//
// It needs no pictures: on a scene without views, cameras and dialogs the same battle is played.
#pragma once

#include <deque>

#include "battle/flow/victory_popup_data.h"
#include "core/common_types.h"
#include "core/item_records.h"
#include "core/live_scene.h"
#include "core/seeded_systems.h"
#include "engine/scenes.h"

class AllyScriptable;
class BasePopUp;
class BattleCamera;
class BattleEvents;
class BattlePurpose;
class Button;
class CanvasGroup;
class Character;
class Enemy;
class EncounterData;
class EnemyBattleManager;
class Energy;
class InteractableButtonsController;
class Label;
class Perk;
class Player;
class SpawnPosition;
class StatusEffect;
struct AddSkillProgressEvent;
struct LocalizedText;

class BattleManager : public Component, public Single<BattleManager>, public LiveScene {
public:
    REFLECTED_TYPE(BattleManager)
    BattleManager();
    ~BattleManager() override;

    Event<> OnBeforeSetup; // nobody listens yet
    Event<> OnAfterSetup, OnBattleStart, OnBeforeBattleEnd, OnBattleEnd;

    Ref<::Player> Player;
    Ref<EnemyBattleManager> enemyBattleManager;
    std::vector<Character*> Allies; // the hero's side, the hero first; the dead leave it
    ::Enemy* Enemy() const;         // in focus
    SeedSubSystem& BattleRandom();
    int roundCount = 0; // turns of the hero, the current one included

    Ref<Transform> playerPosition, PlayerTurnPosition, EnemyTurnPosition;
    std::vector<Ref<SpawnPosition>> playerAllyPositions, enemySpawnPositions;
    TemplateRef allyTemplate;
    Ref<Object> battleAllyContainer;
    Ref<BattleCamera> battleCamera;

    std::vector<NecronomiconCapturedSoulData> CapturedSoulsToConfirm; // trapped in this battle
    std::vector<NecronomiconCapturedSoulData> ChosenCapturedSouls;
    VictoryPopupData rewards;
    Shared<AllyScriptable> paladinAllyDefinition; // the friend whose help is counted

    // ---- What it is made from: the game's next battle, unless it is given another one before it wakes
    std::shared_ptr<EncounterData> encounter;
    std::shared_ptr<const ::PlayerState> entrant; // the hero as he comes; Player fights with a copy
    std::shared_ptr<BattlePurpose> purpose;       // what it is fought for
    mutable std::optional<SeededRandom> chance;   // none: the game's

    ::PlayerState* LiveState() const override; // that copy, until the purpose has booked the end
    SeededRandom* RunChance() const override;

    // ---- Turns
    void Begin();           // the first one, once; the scene's first frame does it
    void ProcessNextTurn(); // the next living combatant acts
    void FocusCharacter(Character& character);
    void ShowItemsOf(const Character* shown);     // of the hero's side, or of nobody there
    void OnCharacterTapped(Character& character); // does that when the hero is about to act

    Ref<Component> heldUpBy;   // what lies over the battle without being a dialog: a lesson
    static bool IsHeldUp();    // by that or by a dialog: whoever acts by themselves waits
    static bool IsUndecided(); // a blow is still to land, or a death may bring others: whoever acts waits
    void GoOn();               // after the last enemy has fallen and another one has risen

    void Announce(const LocalizedText& news); // rises over the battlefield

    // ---- The end
    void TryStartWinCondition();
    void Lose();
    void OnReturnedToMenu(); // the player quits

    enum class Outcome { None, Won, Lost };
    Outcome GetOutcome() const { return outcome; }

protected:
    void Awake() override;
    void Start() override { Begin(); }
    void OnDestroy() override;

private:
    void ShowBackdrop(std::string path);
    void TellCrashReports();
    void SpawnForcedAlly();
    void LetEnemiesStrikeFirst();
    void DropTeamShields(bool ofEnemies);
    void CountRound();
    void OnExtraEnemySpawnedHandler(::Enemy* enemy, bool goesNext);
    void OnExtraAllySpawnedHandler(Character* ally, bool goesNext);
    void AddSkillProgress(const AddSkillProgressEvent& event);
    void UnbindTurns();

    void OpenSettings();
    void OnSettingsClose(BasePopUp* popup);
    void OnEnergyGrabbed(Energy* energy);
    void OnEnergyReleased(Energy* energy);

    void Win();
    void OnDefeat(Character* hero);
    Task<> DieAndShowResurrectPopup();
    void ResurrectPlayer(float healthToResurrectWith);
    Task<> EndBattle(bool win);
    void CloseFight(); // what the end and the quit have in common
    void CloseDialogs();
    Task<> SlowmotionRoutine();
    void HideSlowmotionEffect();

    std::deque<Character*> CharactersTurnOrder;          // still to act in this pass
    std::vector<Character*> OriginalCharactersTurnOrder; // everybody
    std::optional<SeedSubSystem> battleRandom;
    std::unique_ptr<BattleEvents> battleEvents;
    bool battleStarted = false; // the set-up is over
    bool begun = false;
    bool halted = false; // there was nobody left to fight when the last turn ended
    bool PlayerShieldRemoved = false, EnemyShieldRemoved = false; // whose shields were dropped last
    Outcome outcome = Outcome::None;
    bool isBooked = false; // by the purpose: what happens to the copy of the hero from here on is lost
    TaskHandle resurrection;

    Ref<Object> backdropContainer; // none: no backdrop
    Ref<Button> settingsButton;
    Ref<InteractableButtonsController> buttonsToBlockOnEnergyDrag;
    Ref<Energy> energyGrabbed;
    Ref<Label> towerStrengthText; // and other news
    Ref<CanvasGroup> slomotionEffect;
    bool slowmotionEffectShowed = false; // in this life of the hero
    Shared<StatusEffect> fatigueStatus, strengthStatus;
};
