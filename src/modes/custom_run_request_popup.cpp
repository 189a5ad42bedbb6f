/*
 * Takes a seed from the player and opens the run window for it. Each change of the text decides
 * whether the button is locked and the sprout shown; an empty field stands for the seed of the run
 * listed last, if there is one.
 */
#include "modes/custom_run_request_popup.h"

#include "app/hint.h"
#include "core/account.h"
#include "core/seed_manager.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/text_input.h"
#include "modes/custom_run_manager.h"

REFLECTION_TYPE(CustomRunRequestPopup, BasePopUp, seedInputField, continueButton, closeButton, sprout, description,
                hint)

static LocalizedText WhyNot(bool hasSeed) {
    return hasSeed ? LocalizedText() : LocalizedText{"Popups", "seed_missing"};
}

void CustomRunRequestPopup::Start() {
    seedInputField->OnChanged.Add(this, &CustomRunRequestPopup::OnSeedUpdatedHandler);
    seedInputField->OnSubmit.Add(this, [this](const std::string&) { continueButton->Click(); });
    continueButton->OnClick.Add(this, &CustomRunRequestPopup::OnContinue);
    closeButton->OnClick.Add(this, &CustomRunRequestPopup::Close);
    LockWith(*continueButton, WhyNot(false));
    sprout->GetTransform().SetLocalScale(vec3(0));
    // Sets latest, which the check on the next line falls back on when the field is empty.
    ShowRunsUnderWay();
    OnSeedUpdatedHandler(seedInputField->Text());
}

void CustomRunRequestPopup::ShowRunsUnderWay() {
    std::string words; // the one played last comes first
    for (auto& [word, run] : Account().CustomRunStates.CustomRunsStatesBySeed) {
        // Seeds a, b, c become "c, b, a", and latest ends as c.
        words = words.empty() ? word : word + ", " + words;
        latest = word;
    }
    if (words.empty()) return;
    LocalizedLabel::Show(*description, {"Popups", "seed_under_way", {words}});
    hint->text = latest;
}

void CustomRunRequestPopup::OnSeedUpdatedHandler(const std::string& seed) {
    bool valid = SeedManager::IsSeedValid(seed.empty() ? latest : seed);
    // Goes on only when validity flips, so typing more of a valid seed does not restart the
    // sprout's tween.
    if (valid == continueButton->IsInteractable()) return;
    LockWith(*continueButton, WhyNot(valid));
    Tween::KillAll(sprout);
    Tween::Scale(sprout, valid ? 1 : 0, 0.4f).Ease(valid ? Ease::OutBack : Ease::InSine);
}

void CustomRunRequestPopup::OnContinue() {
    Close();
    auto& typed = seedInputField->Text();
    CustomRunManager::OpenCustomRunPopup(typed.empty() ? latest : typed);
}
