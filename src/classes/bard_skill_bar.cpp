// The bar of a bard: the staff, and the list of songs, from which the missing notes can be called.
#include "app/audio_system.h"
#include "app/hint.h"
#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_manager.h"
#include "battle/energy/hand.h"
#include "battle/flow/battle_events.h"
#include "classes/bard_skill.h"
#include "classes/bard_skill_input.h"
#include "classes/bard_skill_song.h"
#include "classes/battle_skill_ui.h"
#include "classes/skill_activation_progress.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "engine/motion/animator.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"

namespace {

// A row of the song list. It neither checks the hand nor plays anything: a tap only raises
// OnSongTaped with the row itself, and BardSkillbarUI decides in AutoCompleteSong what comes of
// it.
class BardSkillSongInfo : public Component, public Pressable {
public:
    Event<BardSkillSongInfo*> OnSongTaped;
    const BardSkillSong& SongData() const { return *songData; }

    // A song that is not among the skill's recipes loses its whole row. A known one stays, and is
    // marked unavailable once the notes on the staff are no longer the start of its recipe: for A
    // B A the note A leaves it open, the note B marks it. The hand is not looked at, so an
    // unmarked song may still lack energies.
    void CanTriggerSong(const BardSkill& skill) {
        auto& known = skill.allRecipes;
        GetObject().SetActive(std::find(known.begin(), known.end(), songData) != known.end());
        songNotAvailableImage->SetActive(!songData->EvaluateRecipe(skill.energyTypes));
    }
    // Tweens left from an earlier tap are finished first, so that two taps do not pull at the same
    // scale. The loop counts are even, so the yoyo ends where it began, at scale 1 and rotation 0.
    void ButtonFeedback(bool canTriggerSong) {
        AudioSystem::TriggerButtonSFX();
        Tween::CompleteAll(this);
        Tween::Scale(this, 0.9f, 0.1f).From(1).Ease(Ease::Linear).Loops(2, Loop::YoYo);
        if (!canTriggerSong) Tween::Rotate(this, 5, 0.05f).From(0).Ease(Ease::InOutBounce).Loops(6, Loop::YoYo);
    }
    void OnPointerDown(PointerEvent& event) override {
        if (event.IsFirst()) OnSongTaped.Raise(this);
    }

    REFLECT_TYPE(BardSkillSongInfo, Component, descriptionLabel, songNameLabel, note1Images, note2Images, note3Images,
                 songNotAvailableImage, songData)

protected:
    void Start() override {
        if (!songData) return; // the template that the rows are made from
        const std::vector<Ref<Image>>* notes[]{&note1Images, &note2Images, &note3Images};
        // Bounded by the shorter of the two: a recipe of two notes leaves the third group of
        // images as it is, and a fourth note would not be drawn.
        for (size_t i = 0; i < std::min(std::size(notes), songData->recipe.size()); i++)
            for (auto& image : *notes[i])
                image->sprite = EnergyManager::Instance().GetEnergy(songData->recipe[i], "")->Background;
        LocalizedLabel::Show(*songNameLabel, songData->songName);
        if (descriptionLabel) LocalizedLabel::Show(*descriptionLabel, songData->Explanation());
    }

private:
    Ref<Label> descriptionLabel, songNameLabel;
    std::vector<Ref<Image>> note1Images, note2Images, note3Images;
    Ref<Object> songNotAvailableImage;
    Shared<BardSkillSong> songData;
};

class BardSkillbarUI : public BattleSkillUI {
public:
    // Calls Follow instead of the Setup of the base, so the buttons for firing the skill get no
    // handlers here; a bard's song is played by a card. Follow has to come first, because
    // CheckProgress reads the skill and the meter that it stores.
    void Setup(Character& host, const std::shared_ptr<SkillDefinition>& newSkill,
               const std::shared_ptr<SkillActivationProgress>& progress) override {
        Follow(host, newSkill, progress);
        CheckProgress();
        auto& bus = LiveScene::Current()->GameEventSystem;
        bus.AddEventListener(this, &BardSkillbarUI::OnEnergyGrabbed);
        bus.AddEventListener(this, &BardSkillbarUI::OnEnergyReleased);
        songContainer->SetActive(false);
        songHelper->OnClick.Add(this, &BardSkillbarUI::OpenCloseHelper);
        // Rows are listened to only for a player who fights by hand. For others the list still
        // opens, but a tap on a song has no effect.
        if (!host.IsPlayer || host.autoAttack) return;
        for (auto& row : songInfo) row->OnSongTaped.Add(this, &BardSkillbarUI::AutoCompleteSong);
    }

    REFLECT_TYPE(BardSkillbarUI, BattleSkillUI, bardInput, songHelper, songContainer, songInfo, border, notesAnimator)

protected:
    void OnExhaustedChanged(bool exhausted) override {
        if (!exhausted) Show(true);
        else if (notesAnimator) notesAnimator->SetTrigger("Use");
    }
    void OnSkillReset() override { CheckProgress(); }
    void OnSkillProgressChange(float) override { CheckProgress(); }
    void OnSkillProgressComplete() override {
        Show(false);
        CloseHelper(); // it covers the foes
    }
    void OnCharacterTurnEndedHandler() override { CloseHelper(); }
    void OnCharacterTurnStartedHandler() override {
        if (!skillProgress->IsFulfilled()) Show(true);
    }

private:
    BardSkill& Bard() const { return static_cast<BardSkill&>(*skill); }

    // Runs at setup and whenever the meter changes or resets, so the rows and the title follow the
    // notes. SongOfNotes is asked only when the meter is full; until then the title is the name of
    // the skill.
    void CheckProgress() {
        for (auto& row : songInfo) row->CanTriggerSong(Bard());
        if (name)
            LocalizedLabel::Show(*name, skillProgress->IsFulfilled() ? Bard().SongOfNotes().songName : skill->Name);
    }

    // The container is switched on after CompleteAll, so it is visible for the new fold whatever
    // the finished one left behind. When closing, it is switched off only at the end, or the
    // shrinking would not be seen.
    void OpenCloseHelper() {
        songHelperIsOn = !songHelperIsOn;
        Tween::CompleteAll(songContainer);
        songContainer->SetActive(true);
        auto folding = Tween::Scale(songContainer, songHelperIsOn ? 1 : 0, 0.3f).From(songHelperIsOn ? 0 : 1);
        folding.Ease(Ease::InSine);
        if (!songHelperIsOn) folding.OnComplete(this, [this] { songContainer->SetActive(false); });
    }
    void CloseHelper() {
        // OpenCloseHelper toggles, so without this check a closed list would open.
        if (songHelperIsOn) OpenCloseHelper();
    }

    void OnEnergyGrabbed(const OnEnergyGrabbedEvent&) {
        if (skillProgress->exhausted || skillProgress->IsFulfilled()) return;
        bardInput->SetPulse(true);
        // The tween below never ends by itself; the old one is killed so that a second grab does
        // not stack another on the border.
        Tween::KillAll(border);
        Tween::Scale(border, 1.06f, 0.3f).From(1).Ease(Ease::Linear).Loops(Endless, Loop::YoYo);
    }
    // Has no check of the meter, unlike the grab, so the pulse also stops when the staff filled
    // while the energy was held. A killed tween leaves the border at whatever scale it had, hence
    // the reset to 1.
    void OnEnergyReleased(const OnEnergyReleasedEvent&) {
        bardInput->SetPulse(false);
        Tween::KillAll(border);
        border->GetTransform().SetLocalScale(1);
    }

    // The first energies of the hand that make the rest of the song; none when they don't suffice.
    std::vector<Energy*> MissingNotes(const BardSkillSong& song) const {
        std::vector<Energy*> found;
        if (!song.EvaluateRecipe(Bard().energyTypes)) return found;
        // Starts behind the notes already on the staff: with A placed and the recipe A B A, it
        // looks for B and then A. A song that is already complete runs no round and gives an empty
        // list, which the caller treats like a failure.
        for (size_t i = Bard().energyTypes.size(); i < song.recipe.size(); i++) {
            auto& hand = character->hand->energies;
            auto fits = std::find_if(hand.begin(), hand.end(), [&](auto* energy) {
                return !energy->IsBeenUse && energy->energyData->EnergyType == song.recipe[i] &&
                       std::find(found.begin(), found.end(), energy) == found.end();
            });
            // All or nothing: the energies found so far are dropped, so no half song is ever sent
            // to the staff.
            if (fits == hand.end()) return {};
            found.push_back(*fits);
        }
        return found;
    }

    // Fills the staff with the rest of a tapped song. It acts only in the bard's own turn, while
    // the staff accepts notes and is not full; otherwise the tap passes without feedback. Missing
    // energies give a shake and a hint, and leave the hand untouched.
    void AutoCompleteSong(BardSkillSongInfo* row) {
        if (!bardInput->CanBeUsed || skillProgress->IsFulfilled() || !character->isCurrentTurn) return;
        auto notes = MissingNotes(row->SongData());
        row->ButtonFeedback(!notes.empty());
        if (notes.empty())
            return Hint::Say(row->GetObject(), {"Classes", "song_lacks", {row->SongData().Explanation()}});
        CloseHelper(); // it covers the foes
        // The list is a copy of pointers, so the hand may change while its energies are handed
        // over.
        for (auto* energy : notes) {
            auto& token = energy->GetObject();
            if (auto* above = token.Parent()->Parent()) token.SetParent(above);
            bardInput->AddEnergy(energy, true);
        }
        // Must follow the loop, since AddEnergy refuses everything while CanBeUsed is false.
        bardInput->CanBeUsed = false;
        bardInput->OnSkillCharged.Add(this, &BardSkillbarUI::OnBardSkillCharge);
    }
    // Takes itself off at the first OnSkillCharged, so notes dropped by hand later do not call it.
    void OnBardSkillCharge() {
        bardInput->OnSkillCharged.RemoveAllOf(this);
        bardInput->CanBeUsed = true;
    }

    Ref<BardSkillUIInput> bardInput;
    Ref<Button> songHelper; // folds the list of songs
    Ref<Object> songContainer;
    bool songHelperIsOn = false;
    std::vector<Ref<BardSkillSongInfo>> songInfo;
    Ref<Image> border;
    Ref<Animator> notesAnimator;
};

} // namespace
