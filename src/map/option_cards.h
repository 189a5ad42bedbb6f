// A step of a run as a choice between cards: a fight, an event, a rest, a shop. Nothing in the game uses this yet.
#pragma once

#include "engine/definition.h"
#include "engine/draw/texture.h"
#include "engine/object.h"

class Animator;
class Button;
class Image;

enum class OptionType { Encounter, Boss, Event, Rest, Shop };
REFLECT_ENUM(OptionType, Encounter, Boss, Event, Rest, Shop)
enum class OptionPosition { TOP, BOT, CENTER };
REFLECT_ENUM(OptionPosition, TOP, BOT, CENTER)
enum class OptionMapSize { Small, Large };
REFLECT_ENUM(OptionMapSize, Small, Large)
enum class OptionMapState { Off, On, Current };

class OptionData : public Definition {
public:
    REFLECTED_TYPE(OptionData)

    OptionType type = OptionType::Encounter;
    OptionPosition position = OptionPosition::TOP;
    std::vector<TemplateRef> popups;
    SpriteRef icon;

    TemplateRef PopUp() const; // any of them, by the run's chance: each call may give another; none without any
};

struct OptionDataList {
    std::vector<Shared<OptionData>> options;

    REFLECTED(OptionDataList)
};

// What each step offers.
class OptionDeck : public Definition {
public:
    REFLECTED_TYPE(OptionDeck)

    std::vector<OptionDataList> options;

    const std::vector<Shared<OptionData>>& GetOption(int index) const { return options.at(size_t(index)).options; }
};

class Option : public Component {
public:
    REFLECTED_TYPE(Option)

    Event<const Shared<OptionData>&> OnEnterButton;

    virtual void Setup(Shared<OptionData> data);
    void UpdateView();
    void ActiveButton(bool active);
    void OnTapButton() { OnEnterButton.Raise(optionData); }

private:
    Shared<OptionData> optionData;
    Ref<Image> type;
    Ref<Button> enterButton;
};

class OptionMapIcon : public Component {
public:
    REFLECTED_TYPE(OptionMapIcon)

    OptionMapSize size = OptionMapSize::Small;

    void Setup(const OptionData& data, OptionMapState state);

private:
    Ref<Animator> anim;
    Ref<Image> icon;
};
