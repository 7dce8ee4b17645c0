#pragma once

#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// What the player has achieved on one level. Times are Unix seconds.
class LevelData : public Norvex::IStateWrapper {
public:
    static constexpr std::string_view SCORE = "score";
    static constexpr std::string_view STARS = "stars";
    static constexpr std::string_view FIRST_ATTEMPT_AT = "firstAttemptAt";
    static constexpr std::string_view LAST_ATTEMPT_AT = "lastAttemptAt";
    static constexpr std::string_view ATTEMPTS = "attempts";
    static constexpr std::string_view FAILED_ATTEMPTS_TO_WIN = "failedAttemptsToWin";
    static constexpr std::string_view FAILED_ATTEMPTS_SINCE_WIN = "failedAttemptsSinceWin";
    static constexpr std::string_view LIKES = "likes";
    static constexpr std::string_view GOLD_MEDAL_STATE = "goldMedalState";
    static constexpr std::string_view DIAMOND_STARS_STATE = "diamondStarsState";

    using IStateWrapper::IStateWrapper;

    // The best so far; above 0 once the level has been won.
    STORED_KEY(Score, SCORE, int32_t, 0, WriteBack);
    STORED_KEY(Stars, STARS, int32_t, 0, WriteBack);

    STORED_KEY(FirstAttemptAt, FIRST_ATTEMPT_AT, int64_t, 0, WriteBack);
    STORED_KEY(LastAttemptAt, LAST_ATTEMPT_AT, int64_t, 0, WriteBack);
    STORED_KEY(Attempts, ATTEMPTS, int32_t, 0, WriteBack);

    // The attempts that were not won: in all, and since the last win. An attempt counts as failed from its start until
    // it is won.
    STORED_KEY(FailedAttemptsToWin, FAILED_ATTEMPTS_TO_WIN, int32_t, 0, WriteBack);
    STORED_KEY(FailedAttemptsSinceWin, FAILED_ATTEMPTS_SINCE_WIN, int32_t, 0, WriteBack);
    void IncrementFailedAttemptsToWin() const { AddFailedAttempts(1); }
    void DecrementFailedAttemptsToWin() const { AddFailedAttempts(-1); }

    STORED_KEY(Likes, LIKES, int32_t, 0, WriteBack);
    void IncrementLikeCount() const { SetLikes(Likes() + 1); }
    STORED_KEY(GoldMedalState, GOLD_MEDAL_STATE, GoldMedalStateEnum, GoldMedalStateEnum::NotAttempted, WriteBack);
    void ChangeGoldMedalState(GoldMedalStateEnum state) const { SetGoldMedalState(state); }
    STORED_KEY(DiamondStarsState, DIAMOND_STARS_STATE, DiamondStarsStateEnum, DiamondStarsStateEnum::NotAttempted,
               WriteBack);
    void ChangeDiamondStarsState(DiamondStarsStateEnum state) const { SetDiamondStarsState(state); }

    // Resets everything but the diamond stars.
    void Reset() const;

private:
    void AddFailedAttempts(int32_t count) const;
};

// The player's results in one world.
class ILevels {
public:
    virtual ~ILevels() = default;
    // Creates the record if it is missing.
    virtual LevelData GetLevelData(int32_t id) const = 0;
    LevelData operator[](int32_t id) const { return GetLevelData(id); }
    virtual void Reset() = 0;
};

// The results on the main map.
class Levels : public StateComponent, public ILevels {
public:
    Levels() : StateComponent("levels") {}

    // Creates the record if it is missing, with the stars, the medal and the score that LevelStars has kept from an
    // earlier record.
    LevelData GetLevelData(int32_t id) const override;
    // Removes all results, and tells the backend.
    void Reset() override;

protected:
    // For subclasses, which hold the results of other worlds.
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
