#pragma once

#include "GameServices/async/ErrorFamily.h"

namespace gs::pvp {

enum class PvpErrorCode : int32_t {
    UNKNOWN,
    EVENT_NOT_OVER,
    EVENT_OVER,
    EXCEEDED_MAX_GROUP_SIZE,
    GROUP_ASSIGNMENT_OVER,
    INVALID_EVENT,
    MAX_RETRIES_REACHED,
    REWARD_ALREADY_CALCULATED,
    REWARD_TIME_NOT_REACHED,
    USER_ALREADY_IN_GROUP,
    USER_NOT_IN_GROUP,
    FINAL_REWARD_NOT_CALCULATED,
    FINAL_REWARD_ALREADY_ACKED,
    USER_NOT_QUALIFIED,
    REDIS_ERROR,
    THRESHOLD_NOT_MET,
    EVENT_NOT_STARTED,
    HMAC_MISMATCH,
    EMPTY_HMAC_NOT_ALLOWED,
};

// Its class says what it is; its code is 0.
class PvpError : public APIError {
public:
    explicit PvpError(PvpErrorCode code);
    // None for an unknown code.
    static async::APIErrorPtr create(int32_t code);
};
using UnknownError = async::ErrorOf<PvpError, PvpErrorCode::UNKNOWN>;
using EventNotOverError = async::ErrorOf<PvpError, PvpErrorCode::EVENT_NOT_OVER>;
using EventOverError = async::ErrorOf<PvpError, PvpErrorCode::EVENT_OVER>;
using ExceededMaxGroupSizeError = async::ErrorOf<PvpError, PvpErrorCode::EXCEEDED_MAX_GROUP_SIZE>;
using GroupAssignmentOverError = async::ErrorOf<PvpError, PvpErrorCode::GROUP_ASSIGNMENT_OVER>;
using InvalidEventError = async::ErrorOf<PvpError, PvpErrorCode::INVALID_EVENT>;
using MaxRetriesReachedError = async::ErrorOf<PvpError, PvpErrorCode::MAX_RETRIES_REACHED>;
using RewardAlreadyCalculatedError = async::ErrorOf<PvpError, PvpErrorCode::REWARD_ALREADY_CALCULATED>;
using RewardTimeNotReachedError = async::ErrorOf<PvpError, PvpErrorCode::REWARD_TIME_NOT_REACHED>;
using UserAlreadyInGroupError = async::ErrorOf<PvpError, PvpErrorCode::USER_ALREADY_IN_GROUP>;
using UserNotInGroupError = async::ErrorOf<PvpError, PvpErrorCode::USER_NOT_IN_GROUP>;
using FinalRewardNotCalculatedError = async::ErrorOf<PvpError, PvpErrorCode::FINAL_REWARD_NOT_CALCULATED>;
using FinalRewardAlreadyAckedError = async::ErrorOf<PvpError, PvpErrorCode::FINAL_REWARD_ALREADY_ACKED>;
using UserNotQualifiedError = async::ErrorOf<PvpError, PvpErrorCode::USER_NOT_QUALIFIED>;
using RedisError = async::ErrorOf<PvpError, PvpErrorCode::REDIS_ERROR>;
using ThresholdNotMetError = async::ErrorOf<PvpError, PvpErrorCode::THRESHOLD_NOT_MET>;
using EventNotStartedError = async::ErrorOf<PvpError, PvpErrorCode::EVENT_NOT_STARTED>;
using HmacMismatchError = async::ErrorOf<PvpError, PvpErrorCode::HMAC_MISMATCH>;
using EmptyHmacNotAllowedError = async::ErrorOf<PvpError, PvpErrorCode::EMPTY_HMAC_NOT_ALLOWED>;

// Timed competitions, in which the backend puts players into groups that race for a score.
//
// What was last heard of each is kept on the device. An operation returns a copy of that at once, with "group",
// "opponents" and "eventId"; its success brings what the backend says now.
class PVPEventManager {
public:
    using Success = async::Success;
    using Failure = async::Failure;

    virtual ~PVPEventManager() = default;

    // Asking may find another one than before. Then what was kept of the groups is gone.
    virtual OptionalText UserId() = 0;
    Signal<PVPEventManager> OnUserIdChange;

    // Their configurations, under "events". While those that it has are fresh, the success comes at once.
    virtual Dictionary getEvents(Success success, Failure failure) = 0;
    virtual Dictionary getCachedInfo(std::string_view eventId) = 0;
    // The first one joins a group if need be; the second only looks.
    virtual Dictionary getGroup(std::string_view eventId, Success success, Failure failure) = 0;
    virtual Dictionary fetchGroupInfo(std::string_view eventId, Success success, Failure failure) = 0;

    // These send the score that the event's expression makes of the player's state.
    virtual Dictionary updateScore(std::string_view eventId, int64_t levelId, Success success, Failure failure) = 0;
    Dictionary updateScore(std::string_view eventId, Success success, Failure failure) {
        return updateScore(eventId, NO_LEVEL, std::move(success), std::move(failure));
    }
    // In one step, or in two: calculate, and acknowledge when it was granted.
    virtual Dictionary claimReward(std::string_view eventId, Success success, Failure failure) = 0;
    virtual Dictionary calculateReward(std::string_view eventId, Success success, Failure failure) = 0;
    virtual Dictionary ackReward(std::string_view eventId, Success success, Failure failure) = 0;

    // Takes over what the player had under an earlier social id.
    virtual void migrate(std::string_view fromSocialId, Success success, Failure failure) = 0;

protected:
    static constexpr int64_t NO_LEVEL = -1;

    void RaiseUserIdChange() { OnUserIdChange.Raise(); }
};

}
