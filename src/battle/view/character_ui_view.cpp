/*
 * Mirrors a combatant's stats onto its panel by polling: each LateUpdate settles the tray,
 * refreshes health, shield and status icons, then pins the panel to the slime's place on the
 * screen. Setup must come first, since it supplies the character that the rest reads. The views
 * share the static latest, so opening one tray puts away the one before it. An enemy's view then
 * shifts its panel to the left, judging by the places that the other enemies' views measured in
 * their own LateUpdate.
 */
#include "battle/view/character_ui_view.h"

#include "battle/combatants/enemy.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/elemental_weakness_resistance_icon.h"
#include "battle/view/power_up_info_ui.h"
#include "battle/view/status_ui.h"
#include "classes/paladin_skill.h"
#include "core/game_manager.h"
#include "core/life_color.h"
#include "core/player_state.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/motion/animator.h"
#include "engine/numbers.h"
#include "engine/time.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/pointer_trigger.h"
#include "items/item_critical_challenge.h"
#include "perks/statuses/paladin_blessing_status.h"
#include "perks/statuses/status_effect.h"
#include "perks/statuses/status_icon.h"

REFLECTION_TYPE(CharacterUIView, Component, PowerUpsParent, skillContainer, statusUI, anim, ChallengeParent,
                greenLifeColor, yellowLifeColor, redLifeColor, elementalIcon, statsHpOffset, aboveHead, tray)
REFLECTION_TYPE(EnemyUIView, CharacterUIView, focusScale, defaultScale, focusInfoScale, defaultInfoScale, returnToYou)

static float HealthShare(const CharacterStats& stats) { return std::max(0.f, stats.CurrentHP / stats.MaxHP()); }

// One of several motions: those that were asked for before, and have not begun, no longer count.
static void SetOff(Animator& animator, const char* motion, std::initializer_list<const char*> all) {
    for (auto* each : all) animator.ResetTrigger(each);
    animator.SetTrigger(motion);
}

void CharacterUIView::Setup(Character& owner) {
    character = &owner;
    owner.OnStartTurn.Add(this, [this] { OnStartTurn(); });
    owner.OnEndTurn.Add(this, [this] { OnEndTurn(); });
    // Only noted here; the next UpdateShieldView chooses the motion and clears the note.
    owner.OnBreakShield.Add(this, [this](float) { hasShieldBroken = true; });
    // A view without a panel still moves its tray with the turns; all that follows needs statusUI.
    if (!statusUI) return;
    auto& stats = *owner.currentStats;
    if (auto* battle = BattleManager::Instance())
        battle->GameEventSystem.AddEventListener(this, &CharacterUIView::OnBlessingInfo);
    if (elementalIcon && !(stats.weakElements.empty() && stats.strongElements.empty()))
        if (auto* made = elementalIcon.TryInstantiate(PowerUpsParent.Get())) {
            auto* icon = made->Get<ElementalWeaknessResistanceIcon>();
            icon->Setup(owner);
            icon->OnInfo.Add(this, &CharacterUIView::OnStatusInfo);
        }
    // Both bars start at the present share, so the first UpdateView finds no change and starts no
    // trail from whatever fill the bars had.
    statusUI->hpFillBar->fillAmount = statusUI->hpDamageBar->fillAmount = HealthShare(stats);
    for (auto* box : {PowerUpContainer(), TowerPowerUpContainer()})
        if (box) box->Setup(owner);
    // Fills the panel before its first LateUpdate. Since shownShield starts at 0, a shield held
    // from the beginning already plays "spawn" here.
    Follow();
}

PowerUpInfoUI* CharacterUIView::PowerUpContainer() const {
    return statusUI ? statusUI->powerUpContainer.Get() : nullptr;
}
PowerUpInfoUI* CharacterUIView::TowerPowerUpContainer() const {
    return statusUI ? statusUI->towerPowerUpContainer.Get() : nullptr;
}

// ---- what it shows

void CharacterUIView::Follow() {
    if (!statusUI || !character) return;
    auto& stats = *character->currentStats;
    UpdateView(stats);
    UpdateShieldView(stats.CurrentShield);
    UpdateStatus(stats);
    statusUI->FoldIcons();
}

void CharacterUIView::UpdateView(const CharacterStats& stats) {
    auto* game = GameManager::Instance();
    auto* run = game ? game->RealCurrentPlayerState() : nullptr;
    bool hidden = run && run->HasUnknownModifier(); // a curse keeps all of it secret
    statusUI->hpLabel->text =
        hidden ? "?\?/?\?" : NumberText(std::max(0.f, stats.CurrentHP)) + "/" + NumberText(stats.MaxHP());
    statusUI->shieldLabel->text = hidden ? "?\?" : NumberText(stats.CurrentShield);

    auto& bar = *statusUI->hpFillBar;
    auto& trail = *statusUI->hpDamageBar;
    float share = HealthShare(stats);
    bar.color = LifeColor(share, redLifeColor, yellowLifeColor, greenLifeColor);
    // The fill jumps to the new share, and the trail glides after it for half a second. From 60 to
    // 45 of 100 health, the fill goes from 0.6 to 0.45 at once. A frame without change must leave
    // here, or the tween would be killed and begun again every frame and the trail would hardly
    // move.
    if (std::exchange(bar.fillAmount, share) == share) return;
    Tween::KillAll(trail);
    Tween::Fill(trail, share, 0.5f).Ease(AnimationCurve::EaseInOut());
}

// Several things may have happened to it since the last frame: the badge moves once, for what came of them.
void CharacterUIView::UpdateShieldView(float shield) {
    if (statusUI->shieldBkg) statusUI->shieldBkg->SetActive(shield > 0);
    if (statusUI->defaultBkg) statusUI->defaultBkg->SetActive(shield <= 0);
    // Both are taken before the early return, so a break that leaves the shield at the same value
    // is not remembered for a later change.
    bool broken = std::exchange(hasShieldBroken, false);
    float before = std::exchange(shownShield, shield);
    if (before == shield || !statusUI->shieldAnim) return;
    // From 0 to 5 gives "spawn", 5 to 8 "add", 8 to 3 "hit", 3 to 0 "despawn". If a break was
    // noted, 8 to 0 plays "break" instead; a shield broken and raised again within the frame, from
    // 8 to 4, shows only as "hit".
    const char* motion = before <= 0 ? "spawn" : shield > before ? "add" : shield > 0 ? "hit" : "despawn";
    SetOff(*statusUI->shieldAnim, broken && shield <= 0 ? "break" : motion,
           {"spawn", "add", "hit", "break", "despawn"});
}

void CharacterUIView::UpdateStatus(const CharacterStats& stats) {
    auto& held = stats.statusEffects;
    // Icons of statuses no longer held go first, so that IconOf counts only those that remain. The
    // map's key shares ownership of the effect, which is why an ended one can still be asked for
    // its type.
    std::erase_if(statusIconMap, [&](auto& entry) {
        if (std::find(held.begin(), held.end(), entry.first) != held.end()) return false;
        if (entry.second) entry.second->GetObject().Destroy();
        if (entry.first->StatusType() == StatusType::PaladinBlessing) ShowBlessing(false); // no finger lets go of it
        return true;
    });
    // Old and new icons alike are set up again in every frame. An effect whose icon could not be
    // made is not entered in the map, so it is tried again next time.
    for (auto& effect : held)
        if (auto* icon = IconOf(effect)) icon->Setup(effect);
}

StatusIcon* CharacterUIView::IconOf(const std::shared_ptr<StatusEffect>& effect) {
    if (auto found = statusIconMap.find(effect); found != statusIconMap.end()) return found->second.Get();
    auto* made = Object::TryInstantiate(StatusIcon::Template, statusUI->statusGrid.Get());
    auto* icon = made ? made->Get<StatusIcon>() : nullptr;
    if (!icon) return nullptr;
    // Has to run before the map takes the new icon: with three icons known it gets index 3, right
    // behind them.
    made->SetSiblingIndex(int(statusIconMap.size())); // power-ups stand behind them
    statusIconMap[effect] = icon;
    icon->OnInfo.Add(this, [this, explained = Ref<StatusEffect>(effect.get())](
                               bool shown, const std::string& description, const Sprite* picture) {
        statusEffectInfoActive = explained;
        OnStatusInfo(shown, description, picture);
    });
    // An explanation ends with what it explains.
    effect->OnEffectEnded_EV.Add(this, [this, ended = effect.get()] {
        // The bare pointer is only compared, not followed. When another status ends than the one
        // last explained, the open bubble stays.
        if (statusEffectInfoActive.Get() == ended && statusUI) statusUI->ShowStatusInfo(false, false);
    });
    OnStatusIconCreated.Raise();
    return icon;
}

void CharacterUIView::OnStatusInfo(bool shown, const std::string& description, const Sprite* picture) {
    statusUI->ShowStatusInfo(shown, !character->IsPlayer && inventoryActive);
    if (statusUI->statusEffectDescription) statusUI->statusEffectDescription->text = description;
    if (statusUI->statusEffectIcon) statusUI->statusEffectIcon->sprite = picture;
}

// Each view with a panel listens to the whole battle, so it answers only if its own combatant
// holds the tapped status.
void CharacterUIView::OnBlessingInfo(const OnPaladinBlessingStatusEffectInfoTappedEvent& event) {
    auto& held = character->currentStats->statusEffects;
    if (std::find(held.begin(), held.end(), event.PaladinBlessingStatus) != held.end()) ShowBlessing(event.Show);
}

void CharacterUIView::ShowBlessing(bool show) {
    // A combatant whose skill is of another kind, or who has none, gives null here and shows
    // nothing.
    if (auto* blessing = dynamic_cast<PaladinSkill*>(character->Skill.get()))
        statusUI->ShowPaladinBlessingInfoUI(show, *blessing);
}

void CharacterUIView::UpdatePowerUpToolTip(bool active, const std::string& description, const Sprite* icon,
                                           PowerUpInfoUI& box) {
    box.UpdateInfo(icon, description);
    box.Show(active);
}

// Answers null without a ChallengeParent or when the template yields no challenge, so callers have
// to check.
ItemCriticalChallenge* CharacterUIView::ShowChallenge(const TemplateRef& challenge) {
    auto* made = ChallengeParent ? challenge.TryInstantiate(ChallengeParent.Get()) : nullptr;
    return made ? made->Get<ItemCriticalChallenge>() : nullptr;
}

// ---- the tray

void CharacterUIView::ShowUI(bool) { ShowTray("show"); }

void CharacterUIView::ShowTray(const char* motion) {
    // Asking again while the tray is open changes nothing, so trayShownAt keeps the moment it
    // really came.
    if (std::exchange(inventoryActive, true)) return;
    if (latest && latest != this) latest->HideUI(true); // there is room for one
    MoveTray(motion);
    latest = this;
    trayShownAt = Clock::time;
    trayLies = false;
    // Above the 1 that HideUI gives to a tray left behind, so that the newcomer covers it.
    if (tray) tray->order = 2;
}

void CharacterUIView::HideUI(bool) {
    if (!std::exchange(inventoryActive, false)) return;
    MoveTray("hide");
    trayLies = true;
    if (tray) tray->order = 1;
}

void CharacterUIView::MoveTray(const char* motion) {
    if (anim) SetOff(*anim, motion, {"hide", "show", "forceHide", "forceShow"});
}

void CharacterUIView::LeaveTrayToOthers() {
    constexpr double slide = 0.3;
    // A tray left behind waits until another has had 0.3 seconds to slide over it: if that one
    // came at 10.0, this one leaves from 10.3 on. While no other has come, latest is still this
    // view and the tray stays.
    if (!trayLies || !latest || latest == this || Clock::time < latest->trayShownAt + slide) return;
    trayLies = false;
    MoveTray("forceHide");
}

void CharacterUIView::OnStartTurn() {
    if (character->IsAlive()) ShowUI(true);
}

void CharacterUIView::OnEndTurn() { HideUI(true); }

void CharacterUIView::EndBattle() {
    if (statusUI && statusUI->status) statusUI->status->SetActive(false);
    HideUI(true);
}

void CharacterUIView::HideHP() {
    if (statusUI) statusUI->GetObject().SetActive(false);
}

void CharacterUIView::LateUpdate() {
    LeaveTrayToOthers();
    // Comes before PlacePanel, which measures the rows of icons that were just added, removed and
    // folded.
    Follow();
    PlacePanel();
}

void CharacterUIView::PlacePanel() {
    auto* camera = Camera::Main();
    if (!camera || !statusUI || !character || !character->View) return;
    vec3 offset = statsHpOffset;
    if (aboveHead) offset.y += character->View->Height() + character->View->Leap();
    vec3 place = character->View->GetTransform().ToWorld(offset);
    // All of it stays on the screen: its heart, its shield, the icons above it, and the mark of who is chosen.
    auto& panel = statusUI->GetTransform();
    auto& icons = statusUI->statusGrid->Need<GridLayout>();
    bool hasMark = aboveHead && !character->Allies.empty(); // as high as a row of icons
    // Room for two rows is kept even with fewer icons, so the upper limit doesn't jump as the
    // first ones come and go. One row and the mark make 2, two rows and the mark make 3.
    int rows = std::max(2, statusUI->RowsOfIcons() + hasMark);
    auto outline = statusUI->Outline(true);
    // The top of the outline becomes the top of those rows: two rows of cells 40 high with a
    // spacing of 5 reach 90 above the grid's own position.
    outline.max.y = icons.GetTransform().LocalPosition().y + float(rows) * (icons.cellSize.y + icons.spacing.y);
    // These are limits for the panel's origin, not for its edges. At scale 1, an outline from -80
    // to 120 on a screen 1000 wide lets x run from 80 to 880.
    vec2 scale(panel.LocalScale()), lower(-outline.min.x * scale.x, 0), upper = Screen::Size() - outline.max * scale;
    // The camera sinks in the foes' turn, but the hero's icons and their counters stay above the bar of his skill.
    constexpr float counters = 8;
    // With the bar's top at 200 and the icons 30 above the panel's origin, the panel may not sink
    // below 200 + 8 - 30 = 178.
    if (character->IsPlayer && skillContainer)
        lower.y = skillContainer->GetRect()->WorldBounds().max.y + counters - icons.GetTransform().LocalPosition().y;
    // A clamp whose upper limit is below its lower one is undefined, so where the room is too
    // small the lower limit wins.
    panel.SetPosition(vec3(glm::clamp(camera->ToScreen(place), lower, glm::max(upper, lower)), 0));
}

// ---- enemies

void EnemyUIView::Setup(Character& owner) {
    CharacterUIView::Setup(owner);
    if (returnToYou)
        returnToYou->OnClick.Add(this, [] { BattleManager::Instance()->enemyBattleManager->ToggleInventory(); });
    auto* panel = statusUI ? statusUI->Get<PointerTrigger>() : nullptr;
    if (!panel) return;
    panel->OnDown.Add(this, [this](PointerEvent&) {
        if (auto* enemy = dynamic_cast<Enemy*>(character.Get())) OnEnemySelected.Raise(enemy);
    });
}

void EnemyUIView::LateUpdate() {
    CharacterUIView::LateUpdate();
    // The same conditions under which PlacePanel leaves the panel alone. Going on would take aside
    // off a place that is already shifted, and the panel would creep further left with every
    // frame.
    if (!Camera::Main() || !statusUI || !character || !character->View) return; // it was not placed

    constexpr float speed = 14; // per second, of the way that is left
    auto& panel = statusUI->GetTransform();
    // Taken before the shift, so that who stands to the right of whom doesn't depend on how far
    // anybody has been pushed.
    homeX = panel.Position().x;
    parts = PanelParts();
    // The bar isn't pushed over the left edge of the screen: with 50 needed and only 30 free, it
    // moves 30.
    float wanted = std::min(RoomNeeded(), std::max(parts[0].min.x, 0.f));
    // A frame of 0.016 seconds covers about 22% of the way that is left; the min keeps a long
    // frame from overshooting. Unscaled time lets it move even when the game's time is slowed.
    aside = glm::mix(aside, wanted, std::min(Clock::unscaledDeltaTime * speed, 1.f));
    panel.SetPosition(panel.Position() - vec3(aside, 0, 0));
    // The views further left read these shifted places, so a push is handed on from right to left.
    // A view that updates earlier than its neighbour works with the neighbour's places of the
    // frame before.
    for (auto& part : parts) part.min.x -= aside, part.max.x -= aside;
}

std::vector<Rect> EnemyUIView::PanelParts() const {
    auto& panel = statusUI->GetTransform();
    auto bar = statusUI->Outline(character->currentStats->CurrentShield > 0);
    // The bar has to stay first, for LateUpdate takes the left edge from parts[0].
    std::vector<Rect> found{{vec2(panel.ToWorld(vec3(bar.min, 0))), vec2(panel.ToWorld(vec3(bar.max, 0)))}};
    for (auto* icon : statusUI->statusGrid->Children())
        if (icon->IsActive()) found.push_back(icon->GetRect()->WorldBounds());
    return found;
}

float EnemyUIView::RoomNeeded() const {
    auto* battle = BattleManager::Instance();
    if (!battle) return 0;
    constexpr float gap = 6;
    float room = 0;
    for (auto* enemy : battle->enemyBattleManager->EnemiesAlive()) {
        auto* other = enemy->EnemyUI();
        // Only a panel whose home is further right can push, so of two panels one gives way at
        // most. This also leaves out the view itself.
        if (!other || !other->statusUI || !other->character || other->homeX <= homeX) continue;
        // Only boxes that overlap in height count. If mine ends at 300 and theirs begins at 280,
        // 300 + 6 - 280 = 26 is needed; the largest need wins, and boxes far enough apart give a
        // negative number that changes nothing.
        for (auto& theirs : other->parts)
            for (auto& mine : parts)
                if (mine.min.y < theirs.max.y && theirs.min.y < mine.max.y)
                    room = std::max(room, mine.max.x + gap - theirs.min.x);
    }
    return room;
}

void EnemyUIView::ShowUI(bool runAnim) {
    ShowTray(runAnim ? "show" : "forceShow");
    // Renewed even when the tray was already open and ShowTray did nothing, because whose turn it
    // is may have changed since.
    if (returnToYou) returnToYou->GetObject().SetActive(!BattleManager::Instance()->enemyBattleManager->enemiesTurn);
}

// Unlike the base version, this leaves the tray as it is.
void EnemyUIView::EndBattle() {
    if (statusUI && statusUI->status) statusUI->status->SetActive(false);
}

void EnemyUIView::SetViewPosition(bool focused, bool invOpen) {
    if (!statusUI) return;
    // With the items open, an enemy out of focus shrinks to nothing; the one in focus has its
    // larger scale whether they are open or not.
    bool away = invOpen && !focused; // only the one whose items are seen
    constexpr float seconds = 0.2f;
    Tween::Scale(statusUI, away ? 0 : focused ? focusScale : defaultScale, seconds);
    if (statusUI->statusInfo)
        Tween::Scale(statusUI->statusInfo, away ? 0 : focused ? focusInfoScale : defaultInfoScale, seconds);
    if (focused) statusUI->GetObject().SetAsLast();
}
