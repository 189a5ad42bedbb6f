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
REFLECTION_TYPE(EnemyUIView, CharacterUIView, focusScale, defaultScale, focusInfoScale, defaultInfoScale)

static float HealthShare(const CharacterStats& stats) { return std::max(0.f, stats.CurrentHP / stats.MaxHP()); }

void CharacterUIView::Setup(Character& owner) {
    character = &owner;
    owner.OnStartTurn.Add(this, [this] { OnStartTurn(); });
    owner.OnEndTurn.Add(this, [this] { OnEndTurn(); });
    owner.OnBreakShield.Add(this, &CharacterUIView::OnBreakShield);
    owner.OnShieldDamage.Add(this, &CharacterUIView::OnShieldDamage);
    owner.OnShield.Add(this, &CharacterUIView::UpdateShieldView);
    auto& stats = *owner.currentStats;
    shieldActive = stats.CurrentShield > 0;
    if (!statusUI) return;
    if (auto* battle = BattleManager::Instance())
        battle->GameEventSystem.AddEventListener(this, &CharacterUIView::OnBlessingInfo);
    if (elementalIcon && !(stats.weakElements.empty() && stats.strongElements.empty()))
        if (auto* made = elementalIcon.Instantiate(PowerUpsParent.Get())) {
            auto* icon = made->Get<ElementalWeaknessResistanceIcon>();
            icon->Setup(owner);
            icon->OnInfo.Add(this, &CharacterUIView::OnStatusInfo);
        }
    statusUI->hpFillBar->fillAmount = statusUI->hpDamageBar->fillAmount = HealthShare(stats);
    for (auto* box : {PowerUpContainer(), TowerPowerUpContainer()})
        if (box) box->Setup(owner);
    UpdateView(stats);
    if (shieldActive) UpdateShieldView(stats.CurrentShield);
}

PowerUpInfoUI* CharacterUIView::PowerUpContainer() const {
    return statusUI ? statusUI->powerUpContainer.Get() : nullptr;
}
PowerUpInfoUI* CharacterUIView::TowerPowerUpContainer() const {
    return statusUI ? statusUI->towerPowerUpContainer.Get() : nullptr;
}

// ---- health and shield

void CharacterUIView::UpdateView(const CharacterStats& stats) {
    if (!statusUI) return;
    auto* game = GameManager::Instance();
    auto* run = game ? game->RealCurrentPlayerState() : nullptr;
    bool hidden = run && run->HasUnknownModifier(); // a curse keeps all of it secret
    statusUI->hpLabel->text =
        hidden ? "?\?/?\?" : NumberText(std::max(0.f, stats.CurrentHP)) + "/" + NumberText(stats.MaxHP());
    statusUI->shieldLabel->text = hidden ? "?\?" : NumberText(stats.CurrentShield);
    ShowHealth(HealthShare(stats));
    ShowBackground(shieldActive);
}

void CharacterUIView::ShowHealth(float share) {
    auto& bar = *statusUI->hpFillBar;
    auto& trail = *statusUI->hpDamageBar;
    Tween::KillAll(trail);
    bar.fillAmount = share;
    bar.color = LifeColor(share, redLifeColor, yellowLifeColor, greenLifeColor);
    Tween::Fill(trail, share, 0.5f).Ease(AnimationCurve::EaseInOut());
}

void CharacterUIView::ShowBackground(bool shielded) {
    if (!statusUI) return;
    if (statusUI->shieldBkg) statusUI->shieldBkg->SetActive(shielded);
    if (statusUI->defaultBkg) statusUI->defaultBkg->SetActive(!shielded);
}

void CharacterUIView::UpdateShieldView(float) {
    if (!statusUI || !statusUI->shieldAnim) return;
    auto& badge = *statusUI->shieldAnim;
    bool shielded = character->currentStats->CurrentShield > 0;
    if (shielded) {
        badge.ResetTrigger("despawn");
        badge.SetTrigger(shieldActive ? "add" : "spawn");
        hasAddedShield = true;
    } else if (std::exchange(hasAddedShield, false)) {
        badge.SetTrigger("despawn");
    }
    shieldActive = shielded;
    ShowBackground(shielded);
}

void CharacterUIView::OnBreakShield(float) {
    hasAddedShield = shieldActive = false;
    if (statusUI && statusUI->shieldAnim) statusUI->shieldAnim->SetTrigger("break");
}

void CharacterUIView::OnShieldDamage() {
    if (statusUI && statusUI->shieldAnim) statusUI->shieldAnim->SetTrigger("hit");
}

// ---- statuses and power-ups

void CharacterUIView::UpdateStatus(const CharacterStats& stats) {
    if (!statusUI) return;
    auto& held = stats.statusEffects;
    std::erase_if(statusIconMap, [&](auto& entry) {
        if (std::find(held.begin(), held.end(), entry.first) != held.end()) return false;
        if (entry.second) entry.second->GetObject().Destroy();
        if (entry.first->StatusType() == StatusType::PaladinBlessing) ShowBlessing(false); // no finger lets go of it
        return true;
    });
    for (auto& effect : held)
        if (auto* icon = IconOf(effect)) icon->Setup(effect);
}

StatusIcon* CharacterUIView::IconOf(const std::shared_ptr<StatusEffect>& effect) {
    if (auto found = statusIconMap.find(effect); found != statusIconMap.end()) return found->second.Get();
    auto* made = Object::Instantiate(StatusIcon::Template, statusUI->statusGrid.Get());
    auto* icon = made ? made->Get<StatusIcon>() : nullptr;
    if (!icon) return nullptr;
    made->SetSiblingIndex(int(statusIconMap.size())); // power-ups stand behind them
    statusIconMap[effect] = icon;
    icon->OnInfo.Add(this, [this, explained = Ref<StatusEffect>(effect.get())](
                               bool shown, const std::string& description, const Sprite* picture) {
        statusEffectInfoActive = explained;
        OnStatusInfo(shown, description, picture);
    });
    // An explanation ends with what it explains.
    effect->OnEffectEnded_EV.Add(this, [this, ended = effect.get()] {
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

void CharacterUIView::OnBlessingInfo(const OnPaladinBlessingStatusEffectInfoTappedEvent& event) {
    auto& held = character->currentStats->statusEffects;
    if (std::find(held.begin(), held.end(), event.PaladinBlessingStatus) != held.end()) ShowBlessing(event.Show);
}

void CharacterUIView::ShowBlessing(bool show) {
    if (auto* blessing = dynamic_cast<PaladinSkill*>(character->Skill.get()))
        statusUI->ShowPaladinBlessingInfoUI(show, *blessing);
}

void CharacterUIView::UpdatePowerUpToolTip(bool active, const std::string& description, const Sprite* icon,
                                           PowerUpInfoUI& box) {
    box.UpdateInfo(icon, description);
    box.Show(active);
}

ItemCriticalChallenge* CharacterUIView::ShowChallenge(const TemplateRef& challenge) {
    auto* made = ChallengeParent ? challenge.Instantiate(ChallengeParent.Get()) : nullptr;
    return made ? made->Get<ItemCriticalChallenge>() : nullptr;
}

// ---- the tray

void CharacterUIView::ShowUI(bool) { ShowTray("show"); }

void CharacterUIView::ShowTray(const char* motion) {
    if (std::exchange(inventoryActive, true)) return;
    MoveTray(motion);
    latest = this;
    trayShownAt = Clock::time;
    trayLies = false;
    if (tray) tray->order = 2;
}

void CharacterUIView::HideUI(bool) {
    if (!std::exchange(inventoryActive, false)) return;
    MoveTray("hide");
    trayLies = true;
    if (tray) tray->order = 1;
}

void CharacterUIView::MoveTray(const char* motion) {
    if (!anim) return;
    for (auto* other : {"hide", "show", "forceHide", "forceShow"}) anim->ResetTrigger(other);
    anim->SetTrigger(motion);
}

void CharacterUIView::LeaveTrayToOthers() {
    constexpr double slide = 0.3;
    if (!trayLies || !latest || latest == this || Clock::time < latest->trayShownAt + slide) return;
    trayLies = false;
    MoveTray("forceHide");
}

void CharacterUIView::OnStartTurn() {
    ShowBackground(false);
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
    PlacePanel();
}

void CharacterUIView::PlacePanel() {
    auto* camera = Camera::Main();
    if (!camera || !statusUI || !character || !character->View) return;
    vec3 offset = statsHpOffset;
    if (aboveHead) offset.y += character->View->Height();
    vec3 place = character->View->GetTransform().ToWorld(offset);
    // All of it stays on the screen: its heart, its shield, and the icons above it.
    auto& panel = *statusUI->GetObject().GetRect();
    vec2 scale(panel.LocalScale()), lower = (panel.Size() / 2.f + vec2(46, 0)) * scale;
    auto& icons = *statusUI->statusGrid->Get<GridLayout>();
    int rows = std::max(2, (statusUI->statusGrid->ChildCount() + icons.count - 1) / icons.count);
    vec2 upper = (panel.Size() / 2.f + vec2(72, 14 + float(rows) * (icons.cellSize.y + icons.spacing.y))) * scale;
    vec2 point = camera->ToScreen(place), screen = Screen::Size();
    point = glm::clamp(point, vec2(lower.x, 0), glm::max(screen - upper, lower));
    panel.SetPosition(vec3(point, 0));
}

// ---- enemies

void EnemyUIView::Setup(Character& owner) {
    CharacterUIView::Setup(owner);
    auto* panel = statusUI ? statusUI->Get<PointerTrigger>() : nullptr;
    if (!panel) return;
    panel->OnDown.Add(this, [this](PointerEvent&) {
        if (auto* enemy = dynamic_cast<Enemy*>(character.Get())) OnEnemySelected.Raise(enemy);
    });
}

void EnemyUIView::LateUpdate() {
    CharacterUIView::LateUpdate();
    if (!Camera::Main() || !statusUI || !character || !character->View) return; // it was not placed

    constexpr float speed = 14; // per second, of the way that is left
    auto& panel = statusUI->GetTransform();
    homeX = panel.Position().x;
    float wanted = std::min(RoomNeeded(), std::max(PanelParts()[0].min.x, 0.f));
    aside = glm::mix(aside, wanted, std::min(Clock::unscaledDeltaTime * speed, 1.f));
    panel.SetPosition(panel.Position() - vec3(aside, 0, 0));
}

std::vector<Rect> EnemyUIView::PanelParts() const {
    constexpr float heart = 34, shield = 50, rise = 18; // by which they stand out of the bar
    auto& panel = *statusUI->GetObject().GetRect();
    auto bar = panel.WorldBounds();
    vec2 scale(panel.LocalScale());
    bool isShielded = character->currentStats->CurrentShield > 0;
    std::vector<Rect> parts{
        {bar.min - vec2(heart, rise) * scale, bar.max + vec2(isShielded ? shield : 0, rise) * scale}};
    for (auto* icon : statusUI->statusGrid->Children())
        if (icon->IsActive()) parts.push_back(icon->GetRect()->WorldBounds());
    return parts;
}

float EnemyUIView::RoomNeeded() const {
    auto* battle = BattleManager::Instance();
    if (!battle) return 0;
    float room = 0;
    auto own = PanelParts();
    for (auto* enemy : battle->enemyBattleManager->EnemiesAlive()) {
        auto* other = enemy->EnemyUI();
        if (!other || !other->statusUI || !other->character || other->homeX <= homeX) continue;
        for (auto& theirs : other->PanelParts())
            for (auto& mine : own)
                if (mine.min.y < theirs.max.y && theirs.min.y < mine.max.y)
                    room = std::max(room, mine.max.x - theirs.min.x);
    }
    return room;
}

void EnemyUIView::ShowUI(bool runAnim) { ShowTray(runAnim ? "show" : "forceShow"); }

void EnemyUIView::EndBattle() {
    if (statusUI && statusUI->status) statusUI->status->SetActive(false);
}

void EnemyUIView::SetViewPosition(bool focused, bool invOpen) {
    if (!statusUI) return;
    bool away = invOpen && !focused; // only the one whose items are seen
    constexpr float seconds = 0.2f;
    Tween::Scale(statusUI, away ? 0 : focused ? focusScale : defaultScale, seconds);
    if (statusUI->statusInfo)
        Tween::Scale(statusUI->statusInfo, away ? 0 : focused ? focusInfoScale : defaultInfoScale, seconds);
    if (focused) statusUI->GetObject().SetAsLast();
}
