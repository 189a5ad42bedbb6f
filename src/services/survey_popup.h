// Asks how the player likes the game: stars, and a few words with them.
#pragma once

#include "app/base_pop_up.h"
#include "engine/motion/tween.h"
#include "engine/ui/pointer.h"

class Button;
class TextInput;

class RateStar : public Component, public Clickable {
public:
    REFLECTED_TYPE(RateStar)

    Event<> OnClick;

    void SetActive(bool active, float strength);
    void OnPointerClick(PointerEvent&) override { OnClick.Raise(); }

private:
    Ref<Object> starOnImage; // the lit one
};

class SurveyPopup : public BasePopUp {
public:
    REFLECTED_TYPE(SurveyPopup)

    static inline bool feedbackSent = false; // since the game was started
    static bool IsOffered();                 // there is an address, and nothing was sent yet

protected:
    void Start() override;

private:
    void SelectStar(int index);
    void SendFeedback();
    Task<> Send();

    Ref<TextInput> inputText;
    Ref<Button> sendButton;
    std::vector<Ref<RateStar>> starsComponents;
    int stars = 0; // none chosen yet

    // What could not be sent waits for another try.
    static inline std::string keptWords;
    static inline int keptStars = 0;
};
