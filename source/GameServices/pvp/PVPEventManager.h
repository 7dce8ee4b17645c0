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

// Each reason has an error class of its own, so the error's Code() is always 0.
class PvpError : public APIError {
public:
    explicit PvpError(PvpErrorCode code);
    // Returns null for an unknown code.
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
// The last known data of each competition is kept on the device. An operation returns a copy of it at once, with
// "group", "opponents" and "eventId". Its success callback gets the backend's current data.
class PVPEventManager {
public:
    using Success = async::Success;
    using Failure = async::Failure;

    virtual ~PVPEventManager() = default;

    // If the id has changed since the last call, the stored groups are deleted.
    virtual OptionalText UserId() = 0;
    Signal<PVPEventManager> OnUserIdChange;

    // Returns the last known configurations of all events, as {"events": {...}}, and passes the current ones to
    // success: at once while the known ones are fresh.
    virtual Dictionary getEvents(Success success, Failure failure) = 0;
    virtual Dictionary getCachedInfo(std::string_view eventId) = 0;
    // getGroup joins a group if necessary; fetchGroupInfo only reads it.
    virtual Dictionary getGroup(std::string_view eventId, Success success, Failure failure) = 0;
    virtual Dictionary fetchGroupInfo(std::string_view eventId, Success success, Failure failure) = 0;

    // updateScore sends the player's score, which the event's expression computes from his state.
    virtual Dictionary updateScore(std::string_view eventId, int64_t levelId, Success success, Failure failure) = 0;
    Dictionary updateScore(std::string_view eventId, Success success, Failure failure) {
        return updateScore(eventId, NO_LEVEL, std::move(success), std::move(failure));
    }
    // Rewards are claimed in one step by claimReward, or in two: calculateReward, then ackReward once the reward was
    // granted.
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
