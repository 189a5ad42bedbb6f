/*
 * Shows one player's league standing from a record: the name, the points, the tier looked up by
 * those points and, where there is a report button, whom a report would come from and be about.
 */
#include "arena/arena_player_info.h"

#include "arena/arena_tier_info_asset.h"
#include "core/account.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "platform/platform.h"
#include "services/report_button.h"

REFLECTION_TYPE(ArenaPlayerInfo, Component, playerNameLabel, playerRatingLabel, tierLabel, tierIcon, reportButton)

void ArenaPlayerInfo::Setup(const ArenaPlayerStateData& player) {
    auto& name = player.playerName.empty() ? Account().PlayerArenaName : player.playerName;
    auto& tier = ArenaTierInfoAsset::Of(player.eloRating);
    // Cuts at the first '#', so "Raven#12" shows as "Raven"; without one, find gives npos and the
    // whole name stays.
    playerNameLabel->text = name.substr(0, name.find('#'));
    playerRatingLabel->text = NumberText(player.eloRating);
    tierIcon->sprite = tier.tierIcon;
    LocalizedLabel::Show(*tierLabel, tier.Name());
    auto& accounts = *Platform::Get().accounts;
    if (reportButton) reportButton->Setup(accounts.PlayerId(), player.id, accounts.PlayerName(), player.playerName);
}
