// A question that is answered with yes or no. A template made from "Ui/Question" holds the words:
//
//     {"template": "Ui/Question", "LocalizedTexts": {"texts": {"Title": "Popups/quit_title", "Text": ...}}}
//
//     bool confirmed = co_await Ask("ConfirmDeleteChampionPopup");
#pragma once

#include <optional>

#include "app/base_pop_up.h"
#include "engine/task.h"
#include "engine/text/texts.h"
#include "engine/ui/pointer_system.h"

class Button;
class Label;
class Toggle;

class QuestionPopup : public BasePopUp {
public:
    REFLECTED_TYPE(QuestionPopup)

    Event<> OnConfirmedClicked, OnCancelClicked; // once, then the dialog closes

    void Fill(std::vector<TextArgument> arguments); // for {0} ... in the question
    bool IsConfirmed() const { return confirmed; }

    // Whether the player has said "do not ask again" to the question that keeps it under this name.
    static bool IsSpared(std::string_view preference);

protected:
    void Start() override;
    virtual void Answered(bool yes) { (yes ? OnConfirmedClicked : OnCancelClicked).Raise(); }

    Ref<Button> confirm;
    Ref<Label> question;

private:
    void Answer(bool yes);

    Ref<Button> cancel;
    Ref<Toggle> doNotAsk;           // only of a question that can be spared ...
    std::string preference;         // ... and where that is kept
    bool sparedByAnyAnswer = false; // a no is enough, too
    bool confirmed = false;
    std::optional<PointerSystem::Pause> pause; // once answered, or a quick finger could use what is about to go
};

// Opens the question and waits for its end. No, when it closes without an answer or there is nothing to show it on.
Task<bool> Ask(std::string popupName, std::vector<TextArgument> arguments = {});
