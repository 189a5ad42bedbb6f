// The hall of fame: a picture of every champion who has reached the top of the Long Clock.
#pragma once

#include "app/base_pop_up.h"

class Button;
class ChampionView;
class Image;
class Label;
class LocalizeSmartText;
class MapPlayerStatsUI;
class PlayerMapCharacterView;
class PlayerViewLoader;
class RecyclingList;
class Toggle;
struct HallOfFameState;

class HallOfFameUI : public Component {
public:
    REFLECTED_TYPE(HallOfFameUI)

    void Setup(); // favourites first

private:
    Ref<RecyclingList> portraits;
    Ref<Object> hasNotHallOfFameSlimesView;
};

class HallOfFamePortrait : public Component {
public:
    REFLECTED_TYPE(HallOfFamePortrait)

    void Setup(HallOfFameState* shown); // none: an empty frame

protected:
    void Awake() override;

private:
    void OnPortraitTapped();
    void OnDeleteRequest();
    Task<> Hide();
    void OnFavoriteChanged(bool isFavorite);

    HallOfFameState* state = nullptr;
    Ref<Object> content; // all but the frame
    Ref<PlayerViewLoader> playerUICharacterView;
    Ref<Image> difficultyIcon;
    Ref<Toggle> favoriteToggle;
    Ref<Button> deleteButton, portraitButton;
};

// One of them in detail.
class HallOfFameDeravInfoViewPopup : public BasePopUp {
public:
    REFLECTED_TYPE(HallOfFameDeravInfoViewPopup)

    void Setup(const HallOfFameState& shown);

private:
    Ref<MapPlayerStatsUI> stats;
    Ref<PlayerMapCharacterView> deravPortrait;
    Ref<Label> classLabel;
    Ref<ChampionView> champion;
    Ref<LocalizeSmartText> totalResetsLabel;
};
