// What the account must have reached, or not yet. Data files name these kinds.
#include "battle/combatants/pet_scriptable.h"
#include "city/pets_manager.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "engine/date.h"
#include "engine/text/letter_case.h"
#include "modes/daily_challenge_manager.h"
#include "quests/quest_manager.h"
#include "zones/zone_manager.h"

namespace {

class Built : public Condition {
    REFLECT_TYPE(Built, Condition, upgrade)

    Shared<TownHallUpgradeScriptable> upgrade;

    bool Holds() const override { return upgrade->IsUnlocked(); }
    LocalizedText Description() const override { return description.With({upgrade->Title}); }
};

class ZonesWon : public Condition {
    REFLECT_TYPE(ZonesWon, Condition, zones)

    std::vector<Shared<ZoneDefinition>> zones; // all of them

    static bool IsWon(const Shared<ZoneDefinition>& zone) { return ZoneManager::IsZoneCompleted(*zone); }

    // An empty list holds, but Description needs at least one zone, as at(0) throws without one.
    bool Holds() const override { return std::ranges::all_of(zones, IsWon); }
    LocalizedText Description() const override {
        // Names the first zone still to be won: with A won and B and C open, that is B. When all
        // are won it falls back to the first of the list.
        auto missing = std::ranges::find_if_not(zones, IsWon);
        auto& zone = missing == zones.end() ? zones.at(0) : *missing;
        if (description) return description.With({zone->zoneTitle});
        // Without a description of its own the condition uses a text for each zone: a zoneName of
        // "Forest" gives the key "unlock_zone_forest".
        return {"Overworld", "unlock_zone_" + LowerCase(zone->zoneName)};
    }
};

class ClassUnlocked : public Condition {
    REFLECT_TYPE(ClassUnlocked, Condition, heroClass)

    PlayerClass heroClass = PlayerClass::NONE;

    bool Holds() const override { return Game().IsClassUnlocked(heroClass); }
};

class PetTamed : public Condition {
    REFLECT_TYPE(PetTamed, Condition, pet, zones)

    Shared<PetScriptable> pet;
    std::vector<Shared<ZoneDefinition>> zones; // where it lives

    // Either source is enough: the account's list of unlocked ids, or the manager's answer for
    // this pet.
    bool Holds() const override {
        return std::ranges::count(Account().PetsState.AllUnlockedPetsIDs, pet->id) > 0 ||
               PetsManager::Instance()->IsPetUnlocked(*pet); // one comes with the pet house
    }
    LocalizedText Description() const override {
        // The lists must match as a whole and in order. Some of a land's zones, or the same ones
        // in another order, are listed one by one below.
        for (auto& land : ZoneManager::Instance()->allZones) // at every hour: the land says it all
            if (land->zones == zones) return description.With({land->zoneGroupNameLocalizedString});
        LocalizedText places;
        // Nests the texts from the left: zones A, B and C become step_or(step_or(A, B), C). A
        // single zone is shown by its title alone.
        for (auto& zone : zones)
            places = places ? LocalizedText{"Bestiary", "step_or", {places, zone->zoneTitle}} : zone->zoneTitle;
        return description.With({places});
    }
};

class QuestsDone : public Condition {
    REFLECT_TYPE(QuestsDone, Condition, quests)

    std::vector<Shared<QuestDefinition>> quests; // all of them

    bool Holds() const override {
        return std::ranges::all_of(quests, [](auto& quest) { return quest->IsSettled(); });
    }
    // Shows the first quest, whichever of them is still open. The list must not be empty, though
    // Holds is true for an empty one.
    LocalizedText Description() const override { return quests.at(0)->Description(); }
};

class QuestProgress : public Condition {
    REFLECT_TYPE(QuestProgress, Condition, quest, progress, exactly)

    Shared<QuestDefinition> quest;
    int progress = 0;
    bool exactly = false; // else at least

    bool Holds() const override {
        int current = quest->CurrentProgress();
        // With a progress of 3, a current value of 4 holds, unless exactly is set: then it must be
        // 3.
        return exactly ? current == progress : current >= progress;
    }
};

// Somebody is about who becomes a hero once the tavern's quest is done, until it is. On a run that is the same for all
// nobody meets more than others, and up the clock nobody tells a story.
class ClassWanted : public Condition {
    REFLECT_TYPE(ClassWanted, Condition, quest, metBy)

    Shared<QuestDefinition> quest;
    PlayerClass metBy = PlayerClass::NONE; // none: by every hero

    bool Holds() const override {
        auto& hero = Game().CurrentPlayerState();
        if (hero && (hero->Rules().sameForEverybody || hero->Kind() == RunKind::Tower)) return false;
        // Without a current hero, a condition with metBy set fails, while one without it goes on
        // to the checks of the quest.
        if (metBy != PlayerClass::NONE && (!hero || hero->Class != NameOf(metBy))) return false;
        auto* quests = QuestManager::Instance();
        // The quest must be among the active ones, so one that is merely not completed yet isn't
        // enough. Without a quest manager nobody is wanted.
        return TownHall().isTavernUnlocked() && quests && !quest->IsCompleted() &&
               std::ranges::count(quests->activeQuests, quest) > 0;
    }
};

class DojoOpenQuestRequirement : public Condition {
    REFLECT_TYPE(DojoOpenQuestRequirement, Condition)

    bool Holds() const override {
        // Without a manager the challenge counts as not active, so the condition fails instead of
        // reading through null.
        auto* dojo = DailyChallengeManager::Instance();
        return dojo && dojo->DailyChallengeActive();
    }
};

class TimeBoundaryQuestRequirement : public Condition {
public:
    REFLECT_TYPE(TimeBoundaryQuestRequirement, Condition, deadlineString)

    void AfterRead() const {
        // A default Date stands for a text that could not be read. Throwing here reports the
        // broken data at once, before Holds compares with a meaningless deadline.
        if (Deadline() == Date()) throw std::runtime_error("deadlineString: expected a date like 2026-01-10 00:00");
    }

private:
    Date Deadline() const { return ParseDate(deadlineString, "yyyy-MM-dd HH:mm"); }
    // The deadline itself still counts. The text is parsed anew on each call, so nothing has to be
    // kept in step with deadlineString.
    bool Holds() const override { return Calendar::Now() <= Deadline(); }

    std::string deadlineString = "2026-01-10 00:00"; // the device's time
};

class TowerDifficultyUnlockedQuestRequirement : public Condition {
    REFLECT_TYPE(TowerDifficultyUnlockedQuestRequirement, Condition, difficultyLevel)

    int difficultyLevel = 0;

    bool Holds() const override {
        auto& town = TownHall();
        // Zero or less asks only whether the tower is open. A higher level looks only at the
        // highest one unlocked, which may be one lower: level 3 holds from 2 on, level 1 already
        // from 0.
        if (difficultyLevel <= 0) return town.isEndlessTowerUnlocked;
        return town.maxTowerDifficultyLevelUnlocked >= difficultyLevel - 1;
    }
};

} // namespace
