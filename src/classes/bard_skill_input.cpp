/*
 * Shows the energies given to a bard as notes on a staff, and plays them when a song is announced.
 * ProjectEnergy shows a hovering energy on the next free place, Tell makes the note solid and
 * announces it, and AfterConsumed moves currentIndex on; Tell has to run first, as it finds its
 * place by that index. PlaySong sounds or clears the notes but leaves the index alone. Only
 * OnExhausted, when the meter is usable again, sets it back to 0 for the next song.
 */
#include "classes/bard_skill_input.h"

#include "app/audio_system.h"
#include "app/hint.h"
#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_manager.h"
#include "classes/bard_skill.h"
#include "classes/skill_activation_progress.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"
#include "items/inventory.h"
#include "items/item.h"

REFLECTION_TYPE(BardSkillNote, Component, canvasGroup, noteImages, notePositions, NoteView)
REFLECTION_TYPE(BardSkillUIEnergyView, Component, note)
REFLECTION_TYPE(BardSkillUIInput, SkillEnergyInput, energiesViews)

// ---- A note

void BardSkillNote::StopTweens() {
    // The sequence is finished separately because it also fades canvasGroup, not just NoteView.
    playing.Complete();
    Tween::CompleteAll(NoteView);
}

// Needs a type that has an entry in notePositions, as at() throws for an index beyond the list;
// Proyect and TurnOff keep None away from here. An entry without an object leaves the note at its
// present height.
void BardSkillNote::ShowColour(EnergyType type) {
    if (auto& place = notePositions.at(size_t(type)))
        NoteView->GetTransform().SetLocalPosition(place->GetTransform().LocalPosition());
    auto colour = EnergyManager::Instance().GetEnergy(type, "")->EnergyMaterial->GetColor();
    for (auto& image : noteImages) image->color = colour;
    colorType = type;
}

// Switching off hides the note but keeps its last colorType.
void BardSkillNote::Active(bool active, EnergyType type) {
    StopTweens();
    canvasGroup->alpha = active ? 1.f : 0.f;
    if (!active) return;
    ShowColour(type);
    Tween::Scale(NoteView, 1, 0.2f).From(2).Ease(Ease::OutBounce);
}

void BardSkillNote::Proyect(EnergyType type) {
    StopTweens();
    canvasGroup->alpha = type == EnergyType::None ? 0 : 0.5f;
    if (type != EnergyType::None) ShowColour(type);
}

void BardSkillNote::NoteReady() {
    StopTweens();
    Tween::Scale(NoteView, 1.1f, 0.5f).From(1).Loops(Endless, Loop::YoYo);
}

void BardSkillNote::ProyectReadyToUse(bool proyecting) {
    if (!proyecting) return NoteReady();
    StopTweens();
    Tween::Scale(NoteView, 1.5f, 0.2f);
}

// Plays the note after the delay, then lets it grow, fade and rise together for half a second. The
// type must number 0 to 3, as there are four tones. The chord is held between 1 and 4: type 1 with
// chord 6 gives "BardFaQuadra", with chord 0 "BardFaSingle".
void BardSkillNote::TriggerNote(float delay, int chord) {
    static constexpr const char *tones[]{"Mi", "Fa", "Sol", "La"}, *chords[]{"Single", "Double", "Triple", "Quadra"};
    StopTweens();
    if (colorType == EnergyType::None) return;
    auto sound = std::string("Bard") + tones[size_t(colorType)] +
                 chords[size_t(std::clamp(chord, 1, int(std::size(chords)))) - 1];
    // Read after StopTweens, so it is the height at rest and not one from the middle of an earlier
    // rise.
    float height = NoteView->GetTransform().LocalPosition().y;
    playing = Sequence(this)
                  .Wait(delay)
                  .Call(this, [sound] { AudioSystem::TriggerEvent(sound); })
                  .Append(Tween::Scale(NoteView, 2, 0.5f).From(1))
                  .Join(Tween::Fade(canvasGroup, 0, 0.5f))
                  .Join(Tween::MoveLocalY(NoteView, height + 25, 0.5f).Ease(Ease::OutCubic))
                  .Call(this, [this] { TurnOff(); });
}

// Undoes what the sequence changed: hidden first, then scale 1, and ShowColour brings it back down
// from the 25 it rose.
void BardSkillNote::TurnOff() {
    canvasGroup->alpha = 0;
    NoteView->GetTransform().SetLocalScale(1);
    if (colorType != EnergyType::None) ShowColour(colorType);
}

void BardSkillUIEnergyView::Start() {
    // A song may already have begun when this component starts; its notes must not be cut off.
    if (!IsPlaying()) TurnOff();
}

// ---- The staff

BardSkill* BardSkillUIInput::Skill() const { return dynamic_cast<BardSkill*>(energyHost->Skill.get()); }
// Null for a place that does not exist. With three views that is the case once the staff is full
// and currentIndex is 3, so callers check the result. A negative index turns into a huge one and
// gives null too.
BardSkillUIEnergyView* BardSkillUIInput::View(int index) const {
    return size_t(index) < energiesViews.size() ? energiesViews[size_t(index)].Get() : nullptr;
}

void BardSkillUIInput::Setup(Character& host) {
    SkillEnergyInput::Setup(host);
    host.playerState->skillProgress->OnExhasuted.Add(this, &BardSkillUIInput::OnExhausted);
    // Only the items carried at this moment are listened to.
    for (auto& [slot, item] : host.inventory->currentItems)
        item->OnItemHoverEnergyWillActivate.Add(this, &BardSkillUIInput::WillItemActivate);
    LiveScene::Current()->GameEventSystem.AddEventListener(this, &BardSkillUIInput::PlaySong);
    CanBeUsed = true;
}

void BardSkillUIInput::OnDestroy() {
    if (auto* scene = LiveScene::Current())
        scene->GameEventSystem.RemoveEventListener(this, &BardSkillUIInput::PlaySong);
}

bool BardSkillUIInput::AddEnergy(Energy* energy, bool forcedAnimation) {
    if (!CanBeUsed) return false;
    // The hint is for an energy held by the player, not for one sent by code. The base class still
    // decides whether the energy is taken.
    if (!HasRoom() && energy && energy->Grabbed) Hint::Say(GetObject(), {"Classes", "BARD_skill_full"});
    return SkillEnergyInput::AddEnergy(energy, forcedAnimation);
}

void BardSkillUIInput::Tell(Energy& energy) {
    if (auto* view = View(currentIndex)) view->Active(energy.energyData->EnergyType);
    LiveScene::Tell(OnBardEnergyConsumedEvent{.playerID = energyHost->EventID(), .ConsumedEnergy = &energy});
}

void BardSkillUIInput::AfterConsumed(bool flown) {
    currentIndex++;
    // A full staff starts to pulse here only if the last note did not fly in. OnSkillCharged is
    // raised for each note, not just for the third.
    if (!HasRoom() && !flown)
        for (auto& view : energiesViews) view->ReadyToPlay();
    OnSkillCharged.Raise();
}

void BardSkillUIInput::OnTakenBack() { CanBeUsed = true; }

void BardSkillUIInput::ProjectEnergy(Energy* energy) {
    auto* view = View(currentIndex);
    if (!CanBeUsed || !view || energyHost->playerState->skillProgress->exhausted) return;
    view->Project(energy->energyData->EnergyType);
    Grow();
}

void BardSkillUIInput::ClearEnergies() {
    TurnOffEnergyProyection();
    // Asks for the same pulse again, which ends it if the staff has no room left.
    SetPulse(pulse);
}

// A note that is just being played goes on.
void BardSkillUIInput::TurnOffEnergyProyection() {
    if (auto* view = View(currentIndex); view && !view->IsPlaying()) view->TurnOff();
}

void BardSkillUIInput::SetPulse(bool on) {
    pulse = on && HasRoom();
    EnablePulse(pulse);
}

void BardSkillUIInput::OnExhausted(bool exhausted) {
    if (exhausted) return;
    // Set before the two calls below: both depend on the index, one to find the first note, the
    // other to see that there is room again.
    currentIndex = 0;
    TurnOffEnergyProyection();
    SetPulse(pulse);
}

void BardSkillUIInput::WillItemActivate(bool willActivate) {
    if (HasRoom() || energyHost->playerState->skillProgress->exhausted) return;
    for (auto& view : energiesViews) view->ProyectReadyToPlay(willActivate);
}

// The event reaches the staff of every bard, so the ID picks the right one. Without a song the
// notes vanish at once. Otherwise they sound one after another, at 0, 0.441 and 0.882 seconds,
// with the cost of the card as the chord.
void BardSkillUIInput::PlaySong(const OnBardSongPlayEvent& event) {
    if (event.playerID != energyHost->EventID()) return;
    if (!event.PlayedSong) {
        for (auto& view : energiesViews) view->TurnOff();
        AudioSystem::TriggerEvent("BardFailed");
        return;
    }
    int cost = Skill() ? Skill()->ItemCost() : 1;
    for (size_t i = 0; i < energiesViews.size(); i++) energiesViews[i]->Play(float(i) * 0.441f, cost);
}
