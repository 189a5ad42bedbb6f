/*
 * Closes an arena run with its result, reward and change of rating. OpenForRun opens the popup and
 * fills it through Setup, which starts TextAnimation only if the rating changes. ShowElo writes
 * both numbers, for the first picture as well as for each frame of the animation.
 */
#include "arena/arena_end_popup.h"

#include "app/audio_system.h"
#include "app/popup_manager.h"
#include "arena/arena_manager.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(ArenaEndPopup, BasePopUp, continueButton, ClassLabel, WinsLabel, RewardLabel, eloLabel, yourEloLabel,
                eloView, winMessageGO, antiCheatMessageGO, heroPlace, winColor, loseColor)

static constexpr float leastElo = 10;

ArenaEndPopup* ArenaEndPopup::OpenForRun() {
    auto* popup = PopupManager::Instance()->OpenPopup<ArenaEndPopup>("ArenaEndPopup");
    popup->Setup();
    return popup;
}

void ArenaEndPopup::Setup() {
    auto& arena = ArenaManager::ArenaState();
    auto& hero = *arena.playerStateData;
    int wins = ArenaManager::CurrentWins(), defeats = ArenaManager::CurrentDefeats();
    if (auto heroClass = Game().GetDeravClass(hero.Class))
        LocalizedLabel::Show(*ClassLabel, heroClass->localizedClassName);
    WinsLabel->text = std::to_string(wins) + " - " + std::to_string(defeats);
    RewardLabel->text = "+" + NumberText(ArenaManager::Share());
    // 5 wins to 3 defeats are praised, 2 to 3 or an even score count as some, and no wins as none.
    auto* verdict = wins > defeats ? "arena_end_text" : wins > 0 ? "arena_end_some" : "arena_end_none";
    LocalizedText message{"Arena", verdict};
    int roundsLeft = ArenaManager::TOTAL_ROUNDS - int(arena.enemyResults.size());
    // The first message becomes an argument of the second, so the verdict stays and the rounds
    // left are added to it.
    if (arena.isRanked && roundsLeft > 0) message = {"Arena", "arena_end_left", {message, roundsLeft}};
    LocalizedLabel::Show(winMessageGO->Need<Label>(), message);
    // Exactly one of the two messages is visible.
    winMessageGO->SetActive(!arena.hasCheated);
    antiCheatMessageGO->SetActive(arena.hasCheated);
    CharacterSkinVariation::CreateHero(hero.Class, hero.playerDeravSkinSelection, heroPlace.Get(),
                                       wins > defeats ? "win" : "stunned");
    continueButton->OnClick.Add(this, &ArenaEndPopup::Close);
    if (wins > defeats) AudioSystem::TriggerEvent("OnGreatMoment");

    // Unranked runs have no change, which hides the rating and ends Setup before the animation.
    float change = arena.isRanked ? ArenaManager::CalculateEloRating() : 0;
    eloView->SetActive(change != 0);
    if (change == 0) return;
    eloLabel->color = change > 0 ? winColor : loseColor;
    // Needed at once, since the animation waits two seconds before it writes anything.
    ShowElo(change, float(Account().currentElo));
    StartTask(TextAnimation(change, float(Account().currentElo)));
}

void ArenaEndPopup::ShowElo(float change, float elo) {
    eloLabel->text = (change > 0 ? "+" : "") + NumberText(std::nearbyint(change));
    yourEloLabel->text = NumberText(std::nearbyint(elo));
}

// The change flows into the points, of which nobody has less than the least.
Task<> ArenaEndPopup::TextAnimation(float change, float before) {
    co_await Seconds(2);
    // The floor applies to the points, not to the change shown: 15 points and a change of -20 end
    // at 10, while the label still starts at -20.
    float after = std::max(leastElo, before + change);
    for (float passed = 0; passed < 1; passed += Clock::deltaTime) {
        // Halfway through a gain of 20 on 100 points, the labels read +10 and 110.
        ShowElo(change * (1 - passed), before + passed * (after - before));
        co_await NextFrame();
    }
    // The loop rarely stops exactly at 1, so the final values are written once more.
    ShowElo(0, after);
    eloLabel->GetObject().SetActive(false);
}
