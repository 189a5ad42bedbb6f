/*
 * Collects a star rating and a few words and posts them as a web form. Start restores what an
 * earlier attempt couldn't send, SelectStar lights the stars, and SendFeedback hands over to Send.
 * The static fields outlast the popup, but not the program.
 */
#include "services/survey_popup.h"

#include "app/popup_manager.h"
#include "engine/log.h"
#include "engine/net/http.h"
#include "engine/ui/button.h"
#include "engine/ui/text_input.h"
#include "services/service_settings.h"

REFLECTION_TYPE(RateStar, Component, starOnImage)
REFLECTION_TYPE(SurveyPopup, BasePopUp, inputText, sendButton, starsComponents)

void RateStar::SetActive(bool active, float strength) {
    // Finishes a punch that is still running, so that quick clicks don't start the next one from a
    // distorted scale.
    Tween::CompleteAll(starOnImage);
    if (active) Tween::PunchScale(starOnImage, 0.5f * strength, 0.4f);
    starOnImage->SetActive(active);
}

void SurveyPopup::Start() {
    for (size_t i = 0; i < starsComponents.size(); i++)
        starsComponents[i]->OnClick.Add(this, [this, i] { SelectStar(int(i)); });
    sendButton->OnClick.Add(this, &SurveyPopup::SendFeedback);
    inputText->SetText(keptWords);
    if (keptStars > 0) SelectStar(keptStars - 1);
}

bool SurveyPopup::IsOffered() { return !feedbackSent && !ServiceSettings::Get().surveyAddress.empty(); }

void SurveyPopup::SelectStar(int index) {
    stars = index + 1;
    for (int k = 0; k < int(starsComponents.size()); k++) {
        // The chosen star jumps most and those before it rise towards it: for the third star the
        // strengths are 1/3, 2/3 and 1.4.
        float strength = k == index ? 1.4f : float(k + 1) / float(index + 1);
        starsComponents[size_t(k)]->SetActive(k <= index, strength);
    }
}

void SurveyPopup::SendFeedback() {
    // Blocks a second click while the request runs. Without words nothing is sent, even if stars
    // were chosen.
    sendButton->SetInteractable(false);
    if (inputText->Text().empty()) return Close();
    StartTask(Send());
}

Task<> SurveyPopup::Send() {
    auto& settings = ServiceSettings::Get();
    Http::Request request{
        .address = settings.surveyAddress,
        .form = {{settings.surveyCommentField, inputText->Text()}, {settings.surveyStarsField, std::to_string(stars)}},
        .timeout = 5};
    auto answer = co_await Http::Send(request);
    // Set before Close, since the settings ask IsOffered again when this popup closes.
    feedbackSent = answer.result == Http::Result::Success;
    if (!feedbackSent) Log::Warning("The survey could not be sent: " + answer.error);
    keptWords = feedbackSent ? "" : inputText->Text();
    keptStars = feedbackSent ? 0 : stars;
    sendButton->SetInteractable(true);
    Close();
    PopupManager::Instance()->OpenPopup(feedbackSent ? "SurveyThanksPopup" : "SurveyFailedPopup");
}
