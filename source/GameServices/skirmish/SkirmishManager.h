/*
 * Defines the interface for skirmish scores and challengers, whose results arrive through
 * callbacks, and its error type.
 */
#pragma once

#include "GameServices/async/AsyncOpHelper.h"

namespace gs::skirmish {

// An error that the backend has answered with.
class SkirmishError final : public APIError {
public:
    // Counts on from 1, so SET_FAILURE is 2 and REM_FAILURE 3; inserting a value would shift the
    // later codes.
    enum class SkirmishErrorCode : int32_t { NO_CHALLENGER = 1, SET_FAILURE, REM_FAILURE };
    explicit SkirmishError(int32_t code) : APIError(code) {}
};

// Short contests between players.
class SkirmishManager {
public:
    virtual ~SkirmishManager() = default;
    virtual void setScore(std::string_view challengeId, int32_t score, std::string_view scoreType,
                          async::Success success, async::Failure failure) = 0;
    virtual void getChallenger(std::string_view challengeId, std::string_view scoreType, float competitiveness,
                               async::Success success, async::Failure failure) = 0;
};

}
