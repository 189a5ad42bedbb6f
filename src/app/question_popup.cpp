/*
 * Turns a click on one of two buttons into a single answer, which is recorded, announced through
 * an event and followed by closing. Ask wraps this in a coroutine that opens the dialog, waits for
 * its end and reads the answer.
 */
#include "app/question_popup.h"

#include "app/popup_manager.h"
#include "engine/storage/preferences.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"

REFLECTION_TYPE(QuestionPopup, BasePopUp, confirm, cancel, question, doNotAsk, preference, sparedByAnyAnswer)

bool QuestionPopup::IsSpared(std::string_view preference) { return Preferences::GetInt(preference) == 1; }

void QuestionPopup::Start() {
    confirm->OnClick.Add(this, [this] { Answer(true); });
    cancel->OnClick.Add(this, [this] { Answer(false); });
}

void QuestionPopup::Fill(std::vector<TextArgument> arguments) {
    // The pattern with its placeholders is taken from the LocalizedLabel beside the label.
    auto* localized = question->GetObject().Get<LocalizedLabel>();
    if (!localized) throw std::runtime_error("the question has no text");
    LocalizedLabel::Show(*question, localized->text.With(std::move(arguments)));
}

void QuestionPopup::Answer(bool yes) {
    // A further click during closing must neither change the answer nor raise an event again.
    if (IsClosing()) return;
    confirmed = yes;
    // A no is stored only with sparedByAnyAnswer; the 1 is what IsSpared looks for.
    if ((yes || sparedByAnyAnswer) && doNotAsk && doNotAsk->IsOn()) Preferences::SetInt(preference, 1);
    Answered(yes);
    pause.emplace();
    Close();
}

Task<bool> Ask(std::string popupName, std::vector<TextArgument> arguments) {
    auto* popups = PopupManager::Instance();
    if (!popups) co_return false;
    // Held as a Ref, since the dialog may be destroyed during the wait and the condition has to
    // notice it.
    Ref<QuestionPopup> popup = popups->OpenPopup<QuestionPopup>(popupName);
    if (!arguments.empty()) popup->Fill(std::move(arguments));
    co_await Until([&] { return !popup || popup->HasClosed(); });
    co_return popup && popup->IsConfirmed();
}
