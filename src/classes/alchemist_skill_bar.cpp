// The bar of an alchemist: three places for what was played last. The third one decides.
#include "app/particle_ui_manager.h"
#include "battle/combatants/character.h"
#include "battle/energy/energy_manager.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "classes/alchemist_skill.h"
#include "classes/battle_skill_ui.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "engine/motion/tween.h"
#include "engine/ui/image.h"
#include "items/item.h"

namespace {

Color ColourOf(EnergyType type) { return EnergyManager::Instance().GetEnergy(type, "")->EnergyMaterial->GetColor(); }

// One place of the bar: an orb with its connectors. It remembers the type it shows, so that a
// redraw only animates what is new.
class AlchemistEnergyLoad : public Component {
public:
    // None empties it.
    void LoadEnergy(EnergyType type, bool animateScale) {
        // The bar is redrawn as a whole with each energy; places that stay the same stop here and
        // keep their colours without popping again.
        if (current == type) return;
        current = type;
        bool full = type != EnergyType::None;
        orb->GetObject().SetActive(full);
        // Back to the empty colour first, for a full place too: the bar then colours the
        // connectors that lead to a loaded one.
        Tint(connectorTop, emptyColor);
        Tint(connectorBottom, emptyColor);
        if (!full) return;
        orb->sprite = EnergyManager::Instance().GetEnergy(type, "")->Background;
        if (!animateScale) return;
        // Ends a running tween of the orb before the new one sets its scale.
        Tween::CompleteAll(orb);
        Tween::Scale(orb, 1, 0.2f).From(0.5f).Ease(Ease::InOutBack);
    }
    void UpdateTopGradientColor() { Tint(connectorTop, ColourOf(current)); }
    void UpdateBottomGradientColor() { Tint(connectorBottom, ColourOf(current)); }
    Image& Orb() const { return *orb; }

    REFLECT_TYPE(AlchemistEnergyLoad, Component, orb, connectorTop, connectorBottom, emptyColor)

protected:
    void Awake() override { orb->GetObject().SetActive(false); }

private:
    static void Tint(const Ref<Image>& connector, Color color) {
        // A place may have no connector on one side.
        if (connector) connector->color = color;
    }

    Ref<Image> orb;
    Ref<Image> connectorTop, connectorBottom; // towards the ones before and after it
    Color emptyColor;
    EnergyType current = EnergyType::None;
};

// Shows the brew that an AlchemistSkill fills. Changes of progress redraw the places from
// LoadedEnergies, OnBrewed starts the farewell of a finished brew, and OnLaunched sends a particle
// to whoever receives an effect. The skill empties its list at once, while the bar shows the old
// brew for about a second more; animating marks that time.
class AlchemistSkillbarUI : public BattleSkillUI {
public:
    void Setup(Character& host, const std::shared_ptr<SkillDefinition>& newSkill,
               const std::shared_ptr<SkillActivationProgress>& progress) override {
        Follow(host, newSkill, progress);
        LiveScene::Current()->GameEventSystem.AddEventListener(this, &AlchemistSkillbarUI::OnEnergyUse);
        auto* recipe = dynamic_cast<AlchemistSkill*>(newSkill.get());
        // Without an alchemist's skill there are no brew events to listen to.
        if (!recipe) return;
        recipe->OnBrewed.Add(this, &AlchemistSkillbarUI::TriggerResetAnimation);
        recipe->OnLaunched.Add(this, &AlchemistSkillbarUI::OnLaunched);
    }

    REFLECT_TYPE(AlchemistSkillbarUI, BattleSkillUI, allLoadedEnergies, fillOrbVfxs, curve)

protected:
    void OnExhaustedChanged(bool) override {}
    // Empty, as the skill resets right after the third energy, while the places must stay filled
    // for their animation. Clear empties them later.
    void OnSkillReset() override {}
    void OnSkillProgressComplete() override {}
    void OnSkillProgressChange(float) override { SetupBar(); }
    void OnCharacterTurnEndedHandler() override { Show(false); }
    void OnCharacterTurnStartedHandler() override { Show(true); }

private:
    const std::vector<EnergyType>& Loaded() const {
        // Unchecked: the progress must be the one that AlchemistSkill::PrepareMeter makes.
        return static_cast<AlchemistSkillActivationProgress&>(*skillProgress).LoadedEnergies;
    }

    void OnEnergyUse(const OnPlayerUseEnegyOnAnItem& event) {
        // Remembered because the particle of a new energy starts from this card.
        if (event.playerID == character->EventID()) lastItemUsed = event.item;
    }

    void SetupBar() {
        // An energy may come while the last brew is still spinning. Without this, a new red in a
        // place that still shows the old red would count as unchanged and not pop.
        EndAnimation();
        auto& loaded = Loaded();
        for (size_t i = 0; i < allLoadedEnergies.size(); i++) {
            auto& place = *allLoadedEnergies[i];
            place.LoadEnergy(i < loaded.size() ? loaded[i] : EnergyType::None, true);
            if (i >= loaded.size()) continue;
            // The first place has none before it. With two energies loaded, the first is coloured
            // towards the next, and the second on both sides.
            if (i > 0) place.UpdateTopGradientColor();
            place.UpdateBottomGradientColor();
        }
        // Only the newest energy flies in. There must be as many places as a brew has energies,
        // which is three.
        if (!loaded.empty()) PlayFillVfx(allLoadedEnergies[loaded.size() - 1]->Orb(), loaded.back());
    }

    void EndAnimation() {
        if (!animating) return;
        // Otherwise the old task would wake later and empty places that already belong to the next
        // brew.
        StopTask(resetting);
        Clear();
    }
    void Clear() {
        animating = false;
        for (auto& place : allLoadedEnergies) {
            // Completed, not just stopped, so that no place is left half turned or enlarged. It
            // comes before the emptying, which shows at once.
            Tween::CompleteAll(&place->GetObject());
            place->LoadEnergy(EnergyType::None, false);
        }
    }

    // A recipe spins and flashes before it is gone, a mess only shakes.
    void TriggerResetAnimation(bool hasActivateSkill) {
        animating = true;
        for (auto& place : allLoadedEnergies) {
            if (hasActivateSkill) {
                // Two loops of half a second: up to 1.2 and back to 1.
                Tween::Scale(place, 1.2f, 0.5f).From(1).Loops(2, Loop::YoYo);
                // Four quarter turns of 0.26 seconds make a full circle in 1.04, the time that
                // ClearLater waits.
                Tween::Turn(place, 90, 0.26f).Ease(Ease::Linear).Loops(4, Loop::Incremental);
            } else {
                Tween::PunchRotation(place, 30, 1, 10, 1);
            }
        }
        resetting = StartTask(ClearLater());
    }
    Task<> ClearLater() {
        co_await Seconds(1.04f);
        Clear();
    }

    void Fly(const RectTransform& from, RectTransform& to, EnergyType type, float height) {
        auto* flights = Game().particleUIManager.Get();
        // Types without an entry in fillOrbVfxs, and scenes without a particle manager, simply
        // have no flight.
        if (flights && size_t(type) < fillOrbVfxs.size())
            flights->PlayParticle(fillOrbVfxs[size_t(type)], from, to, curve, height, 1);
    }
    void PlayFillVfx(Image& target, EnergyType type) {
        // The card may be gone, or none may have been played yet; the orb then fills without a
        // particle.
        auto* card = lastItemUsed ? lastItemUsed->GetObject().GetRect() : nullptr;
        if (card) Fly(*card, *target.GetObject().GetRect(), type, 300);
    }
    void OnLaunched(EnergyType type, Character* receiver) {
        if (!receiver->UIView || !receiver->UIView->statusUI) return;
        auto& panel = receiver->UIView->statusUI->GetObject();
        // Starts from the middle of the three places, whichever energy it is, and flies lower than
        // the fill particles: 100 against 300.
        Fly(*allLoadedEnergies[1]->GetObject().GetRect(), *panel.GetRect(), type, 100);
    }

    std::vector<Ref<AlchemistEnergyLoad>> allLoadedEnergies;
    std::vector<TemplateRef> fillOrbVfxs; // by EnergyType
    AnimationCurve curve;
    Ref<Item> lastItemUsed;
    bool animating = false; // until the last brew has left the bar
    TaskHandle resetting;
};

} // namespace
