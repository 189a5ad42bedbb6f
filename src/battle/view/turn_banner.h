// "Your turn", or who acts now, slides through the sky with a sound of its own.
#pragma once

#include "engine/object.h"

class Character;
class Label;

class TurnBanner : public Component {
public:
    REFLECTED_TYPE(TurnBanner)

protected:
    void Update() override;

private:
    void Announce(const Character& acting);
    void Slide(const std::string& text, std::string_view color);

    Ref<Label> label;
    Ref<Character> announced;
    bool toldEnd = false;
};
