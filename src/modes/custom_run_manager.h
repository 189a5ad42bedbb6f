// Runs that grow from a text: everybody who has the same one gets the same hero, land and chance. The player types
// one, and there is one for each day. The account keeps the runs of the days apart from the others.
#pragma once

#include <optional>

#include "core/run_mode_records.h"
#include "engine/date.h"

class CustomRunManager {
public:
    static void OpenCustomRunPopup(const std::string& seed);

    // Who would set out. All chance begins anew from the text, so it is always the same one.
    static HeroRecord CreateDeravData(const std::string& seed, bool isDailyRun);

    // ---- What the account knows of the run that this hero stands for

    static HeroRecord RunInProgress(const PlayerStateData& hero); // or none
    static std::optional<TimeSpan> BestTime(const PlayerStateData& hero);
    static bool PaysOnlyWins(const PlayerStateData& hero); // it has paid for a loss

    static void StartRun(const HeroRecord& newHero); // in place of one that is in progress
};
