// The bar of a sorcerer: how much charge the cards have left, and where an energy lets it out.
#include "app/audio_system.h"
#include "app/particle_ui_manager.h"
#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_manager.h"
#include "battle/flow/battle_events.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "classes/battle_skill_ui.h"
#include "classes/skill_activation_progress.h"
#include "classes/sorcerer_skill.h"
#include "classes/sorcerer_skill_input.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/item.h"
#include "items/item_energy.h"

namespace {

// Shows skillProgress and keeps no charge of its own: OnUpdateFillBar reads the label and the fill
// anew. After a card is used, sparksFly delays that reading until a spark lands. Grabbing and
// releasing an energy only switch the input and its indicator.
class SorcererSkillbarUI : public BattleSkillUI {
public:
    // Follow comes first, as the calls after it read skillProgress and the listeners compare ids
    // with those of character. The input stays hidden until an energy is grabbed while there is
    // charge.
    void Setup(Character& host, const std::shared_ptr<SkillDefinition>& newSkill,
               const std::shared_ptr<SkillActivationProgress>& progress) override {
        Follow(host, newSkill, progress);
        sorcererInput->GetObject().SetActive(false);
        CheckProgress(progress->currentDamageProgress);
        OnUpdateFillBar();
        auto& bus = LiveScene::Current()->GameEventSystem;
        bus.AddEventListener(this, &SorcererSkillbarUI::OnItemUse);
        bus.AddEventListener(this, &SorcererSkillbarUI::OnEnergyGrabbed);
        bus.AddEventListener(this, &SorcererSkillbarUI::OnEnergyReleased);
        // Only a SorcererSkill has OnAttack; with another kind of skill the bar still shows the
        // charge but sends no sparks to targets.
        if (auto* sorcery = dynamic_cast<SorcererSkill*>(newSkill.get()))
            sorcery->OnAttack.Add(this, &SorcererSkillbarUI::OnAttack);
    }

    REFLECT_TYPE(SorcererSkillbarUI, BattleSkillUI, energyActiveContainer, energyInactiveContainer, progressBar,
                 chargeLabel, sorcererInput, chargeSFX, fillVfx, fillVfxCurve, placeEnergyIndicator)

protected:
    void OnExhaustedChanged(bool) override {}
    void OnSkillProgressComplete() override {}
    void OnSkillReset() override { CheckProgress(skillProgress->currentDamageProgress); }
    void OnSkillProgressChange(float charge) override {
        CheckProgress(charge);
        // While sparks are under way the number and the fill keep their old value. A charge of
        // zero doesn't wait, since CheckProgress has refreshed the bar by then.
        if (!sparksFly) OnUpdateFillBar();
    }
    void OnCharacterTurnEndedHandler() override { Show(false); }
    void OnCharacterTurnStartedHandler() override { Show(skillProgress->currentDamageProgress > 0); }
    void Update() override {
        if (placeEnergyIndicator->color.a > 0) Turn(*placeEnergyIndicator, 5 * Clock::deltaTime);
    }

private:
    static constexpr float arcHeight = 250;

    static void Turn(Image& image, float degrees) {
        auto& place = image.GetTransform();
        place.SetLocalRotation(place.LocalRotation() * glm::angleAxis(glm::radians(degrees), vec3(0, 0, 1)));
    }

    void CheckProgress(float charge) {
        Show(charge > 0);
        energyActiveContainer->SetActive(charge > 0);
        energyInactiveContainer->SetActive(charge <= 0);
        if (charge <= 0) OnUpdateFillBar();
    }

    void OnUpdateFillBar() {
        // Cleared first, so that of several sparks from one card only the first to land refreshes
        // the bar.
        sparksFly = false;
        float charge = skillProgress->currentDamageProgress;
        chargeLabel->GetObject().SetActive(charge > 0);
        chargeLabel->text = NumberText(charge);
        if (charge <= 0) {
            // A tint still running would bring the indicator back after its alpha is set to zero,
            // so it is stopped before.
            Tween::KillAll(placeEnergyIndicator);
            placeEnergyIndicator->color.a = 0;
            sorcererInput->SetColor({});
        }
        Tween::KillAll(progressBar);
        Tween::Fill(progressBar, skillProgress->Percentage(), 0.2f);
    }

    // Without the particle manager or a template nothing flies and onReach is never called, so a
    // caller that waits for it has to check both.
    void Fly(const TemplateRef& particles, const RectTransform& from, RectTransform& to, int count,
             std::function<void()> onReach = nullptr) {
        if (auto* flights = Game().particleUIManager.Get(); flights && particles)
            flights->PlayParticle(particles, from, to, fillVfxCurve, arcHeight, count, nullptr, std::move(onReach));
    }

    // A spark from each slot; the bar fills with the first one that arrives.
    void OnItemUse(const OnPlayerUseItemEvent& event) {
        if (event.playerID != character->EventID()) return;
        auto& flights = Game().particleUIManager;
        // The same two conditions that Fly checks: with either missing no spark would end the
        // wait, so the bar then follows the charge at once.
        sparksFly = bool(flights) && fillVfx;
        // The third value rises with the fill: 1.6 at a Percentage of 0, 1.8 at 0.5 and 2 at 1.
        AudioSystem::Play(chargeSFX, 1, 1.6f + 0.4f * skillProgress->Percentage(), false);
        for (auto* slot : event.item->currentCost)
            if (auto* from = slot->GetObject().GetRect())
                Fly(fillVfx, *from, *progressBar->GetObject().GetRect(), 1, [bar = Ref<SorcererSkillbarUI>(this)] {
                    // The bar may be gone before its spark lands, hence the Ref in place of a bare
                    // pointer.
                    if (bar && bar->sparksFly) bar->OnUpdateFillBar();
                });
    }

    void OnAttack(EnergyType type, int charge, const std::vector<Character*>& at) {
        auto fly = [&](Character& to, int count) {
            if (to.UIView && to.UIView->statusUI)
                Fly(fillVfx, *progressBar->GetObject().GetRect(), *to.UIView->statusUI->GetObject().GetRect(), count);
        };
        // A green attack with a charge of 4 sends four sparks to each target, with MAX_PARTICLES
        // as the limit; the other colours send one.
        for (auto* target : at)
            fly(*target, type == EnergyType::GreenEnergy ? std::min(charge, ParticleUIManager::MAX_PARTICLES) : 1);
        if (type == EnergyType::WhiteEnergy) fly(*character, 1);
    }

    void OnEnergyGrabbed(const OnEnergyGrabbedEvent& event) {
        if (event.playerID != character->EventID()) return;
        bool charged = skillProgress->currentDamageProgress > 0;
        sorcererInput->GetObject().SetActive(charged);
        // Without charge the input has just been hidden, and the indicator must not invite a drop
        // there.
        if (!charged) return;
        auto type = event.energy->energyData->EnergyType;
        Color colour = EnergyManager::Instance().GetEnergy(type, "")->EnergyMaterial->GetColor();
        sorcererInput->SetPulse(true);
        sorcererInput->SetColor(colour);
        // A fade left over from the last release would pull against the new tint.
        Tween::KillAll(placeEnergyIndicator);
        Tween::Tint(placeEnergyIndicator, colour, 0.2f).Ease(Ease::InExpo);
    }

    void OnEnergyReleased(const OnEnergyReleasedEvent& event) {
        if (event.playerID != character->EventID()) return;
        sorcererInput->SetPulse(false);
        sorcererInput->SetColor({});
        sorcererInput->GetObject().SetActive(false);
        Tween::KillAll(placeEnergyIndicator);
        Tween::Fade(placeEnergyIndicator, 0, 0.2f).Ease(Ease::InExpo);
    }

    Ref<Object> energyActiveContainer, energyInactiveContainer;
    Ref<Image> progressBar;
    Ref<Label> chargeLabel;
    Ref<SorcererSkillUIInput> sorcererInput;
    AudioClip chargeSFX; // higher the more there is
    TemplateRef fillVfx;
    AnimationCurve fillVfxCurve;
    Ref<Image> placeEnergyIndicator;
    bool sparksFly = false; // the bar waits for them
};

} // namespace
