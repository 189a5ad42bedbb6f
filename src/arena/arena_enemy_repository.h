// Where the arena's opponents come from: builds of other players, and such as chance puts together.
#pragma once

#include "core/arena_records.h"

class PlayerState;

class IArenaEnemyRepository {
public:
    virtual ~IArenaEnemyRepository() = default;
    virtual ArenaSnapshot GetEnemy(int round) = 0; // from 1 on; none when it has nobody for that round
    virtual std::shared_ptr<PlayerState> GeneratePlayerState(const ArenaPlayerStateData& data) = 0;
};

// What the league has fetched.
class ArenaCloudEnemyRepository : public IArenaEnemyRepository {
public:
    ArenaSnapshot GetEnemy(int round) override;
    std::shared_ptr<PlayerState> GeneratePlayerState(const ArenaPlayerStateData& data) override;
};

// Somebody who has shopped as long as the player.
class ArenaRandomEnemyRepositorySO : public IArenaEnemyRepository {
public:
    // For his skill, in this round: always the same one, since builds are kept without it.
    static void MakePlan(PlayerState& rival);

    ArenaSnapshot GetEnemy(int round) override;
    std::shared_ptr<PlayerState> GeneratePlayerState(const ArenaPlayerStateData& data) override;
};
