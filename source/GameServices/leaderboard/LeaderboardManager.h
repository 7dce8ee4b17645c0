#pragma once

#include "GameServices/async/ErrorFamily.h"

namespace gs::leaderboard {

enum class LeaderboardErrorCode : int32_t {
    INVALID_LEADERBOARD,
    NOT_STARTED,
    OVER,
    NOT_REWARD_TIME,
    NOT_CALCULATED,
    ALREADY_ACKED,
    SERVER_SCORE_MISSING,
    SCORE_MISMATCH,
    NOT_OVER,
};

class LeaderboardError : public APIError {
public:
    explicit LeaderboardError(LeaderboardErrorCode code);
    // Returns null for an unknown code.
    static async::APIErrorPtr create(int32_t code);
};
using InvalidLeaderboardError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::INVALID_LEADERBOARD>;
using NotStartedError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::NOT_STARTED>;
using OverError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::OVER>;
using NotRewardTimedError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::NOT_REWARD_TIME>;
using NotCalculatedError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::NOT_CALCULATED>;
using AlreadyAckedError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::ALREADY_ACKED>;
using ServerScoreMissingError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::SERVER_SCORE_MISSING>;
using ScoreMismatchError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::SCORE_MISMATCH>;
using NotOverError = async::ErrorOf<LeaderboardError, LeaderboardErrorCode::NOT_OVER>;

// Rankings of players. The player's own score is calculated on the device, by the expression in the leaderboard's
// configuration.
class LeaderboardManager {
public:
    using Success = async::Success;
    using Failure = async::Failure;

    virtual ~LeaderboardManager() = default;
    virtual OptionalText UserId() const = 0;

    // Fetches the configurations of all leaderboards. Returns the last ones at once while they are fresh.
    virtual void getLeaderboards(Success success, Failure failure) = 0;
    virtual void fetchTopUsers(std::string_view leaderboardId, int32_t size, int32_t offset, Success success,
                               Failure failure) = 0;
    virtual void fetchMultipleTopUsers(const List &leaderboardsIds, int32_t size, int32_t offset, Success success,
                                       Failure failure) = 0;
    virtual void fetchUsers(std::string_view leaderboardId, const List &ids, Success success, Failure failure) = 0;
    virtual void fetchMultipleUsers(const List &leaderboardsIds, const List &ids, Success success, Failure failure) = 0;
    virtual void updateUser(std::string_view leaderboardId, Success success, Failure failure) = 0;
    virtual void updateUserLeaderboards(const List &leaderboardsIds, Success success, Failure failure) = 0;
    virtual void getReward(std::string_view leaderboardId, Success success, Failure failure) = 0;
    virtual void ackReward(std::string_view leaderboardId, Success success, Failure failure) = 0;

    // For configurations that come from elsewhere than getLeaderboards. The time is in epoch milliseconds.
    virtual void SetLeaderboards(const Dictionary &configs) = 0;
    virtual void SetLastConfigRefresh(int64_t time) = 0;
};

}
