#pragma once

#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// What the player has achieved on one level. Times are Unix seconds.
class LevelData : public Norvex::IStateWrapper {
public:
    using IStateWrapper::IStateWrapper;

    // The best so far; above 0 once the level has been won.
    STORED_KEY(Score, "score", int32_t, 0, WriteBack);
    STORED_KEY(Stars, "stars", int32_t, 0, WriteBack);

    STORED_KEY(FirstAttemptAt, "firstAttemptAt", int64_t, 0, WriteBack);
    STORED_KEY(LastAttemptAt, "lastAttemptAt", int64_t, 0, WriteBack);
    STORED_KEY(Attempts, "attempts", int32_t, 0, WriteBack);

    // All attempts that were not won. Each counts as one from its start until it is won.
    STORED_KEY(FailedAttemptsToWin, "failedAttemptsToWin", int32_t, 0, WriteBack);
    STORED_KEY(FailedAttemptsSinceWin, "failedAttemptsSinceWin", int32_t, 0, WriteBack);
    void IncrementFailedAttemptsToWin() const { AddFailedAttempts(1); }
    void DecrementFailedAttemptsToWin() const { AddFailedAttempts(-1); }

    STORED_KEY(Likes, "likes", int32_t, 0, WriteBack);
    void IncrementLikeCount() const { SetLikes(Likes() + 1); }
    STORED_KEY(GoldMedalState, "goldMedalState", GoldMedalStateEnum, GoldMedalStateEnum::NotAttempted, WriteBack);
    void ChangeGoldMedalState(GoldMedalStateEnum state) const { SetGoldMedalState(state); }
    STORED_KEY(DiamondStarsState, "diamondStarsState", DiamondStarsStateEnum, DiamondStarsStateEnum::NotAttempted,
               WriteBack);
    void ChangeDiamondStarsState(DiamondStarsStateEnum state) const { SetDiamondStarsState(state); }

    // All but the diamond stars.
    void Reset() const;

private:
    void AddFailedAttempts(int32_t count) const;
};

// The player's results in one world.
class ILevels {
public:
    virtual ~ILevels() = default;
    // The record is made where there is none yet.
    virtual LevelData GetLevelData(int32_t id) const = 0;
    LevelData operator[](int32_t id) const { return GetLevelData(id); }
    virtual void Reset() = 0;
};

// Those of the main map.
class Levels : public StateComponent, public ILevels {
public:
    Levels() : StateComponent("levels") {}

    LevelData GetLevelData(int32_t id) const override { return LevelData(dict, ToText(id)); }
    // The backend is told.
    void Reset() override;

protected:
    // Those of another world.
    Levels(std::string key, std::string innerKey) : StateComponent(std::move(key), std::move(innerKey)) {}
};

// For a world whose event keeps the progress: all levels share one record, which is not stored.
class UnstoredLevels final : public ILevels {
public:
    LevelData GetLevelData(int32_t) const override { return LevelData(record); }
    void Reset() override { record.Clear(); }

private:
    Dictionary record;
};

}
