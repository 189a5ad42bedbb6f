/*
 * Fills the dialog that closes a riddle's battle: the result text, the hero's figure in a matching
 * pose and, only if this battle has paid, one entry per reward of the challenge.
 */
#include "modes/daily_challenge_tally_popup.h"

#include "core/player_state.h"
#include "cosmetics/character_skin_variation.h"
#include "engine/text/localized_label.h"
#include "engine/ui/label.h"
#include "modes/challenge_item.h"
#include "modes/daily_challenge_data.h"

REFLECTION_TYPE(DailyChallengeTallyPopup, BasePopUp, winLocalization, loseLocalization, resultLabel, figurePlace,
                reward, rewards)

void DailyChallengeTallyPopup::Setup(const DailyChallengeData& challenge, const PlayerState& hero, bool won,
                                     bool paid) {
    LocalizedLabel::Show(*resultLabel, won ? winLocalization : loseLocalization);
    CharacterSkinVariation::CreateHero(hero.playerClass, hero.PlayerDeravSkinSelection, figurePlace.Get(),
                                       won ? "win" : "stunned");
    rewards->SetActive(paid);
    if (!paid) return;
    // Entries are only added here, so a popup expects a single Setup.
    for (auto& each : challenge.challengeRewards)
        reward.Instantiate<DailyChallengeReward>(rewards.Get())->Setup(each, false);
}
