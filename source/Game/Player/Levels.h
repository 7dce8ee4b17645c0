#pragma once

#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

// What the player has achieved on one level. Times are Unix seconds.
class LevelData : public Norvex::IStateWrapper {
public:
    using IStateWrapper::IStateWrapper;

    // The best so far; above 0 once the level has been won.
    int32_t Score() const { return GetOrSetDefault<int32_t>("score", 0); }
    void SetScore(int32_t value) const { Set("score", value); }
    int32_t Stars() const { return GetOrSetDefault<int32_t>("stars", 0); }
    void SetStars(int32_t value) const { Set("stars", value); }

    int64_t FirstAttemptAt() const { return GetOrSetDefault<int64_t>("firstAttemptAt", 0); }
    void SetFirstAttemptAt(int64_t value) const { Set("firstAttemptAt", value); }
    int64_t LastAttemptAt() const { return GetOrSetDefault<int64_t>("lastAttemptAt", 0); }
    void SetLastAttemptAt(int64_t value) const { Set("lastAttemptAt", value); }
    int32_t Attempts() const { return GetOrSetDefault<int32_t>("attempts", 0); }
    void SetAttempts(int32_t value) const { Set("attempts", value); }

    // All attempts that were not won. Each counts as one from its start until it is won.
    int32_t FailedAttemptsToWin() const { return GetOrSetDefault<int32_t>("failedAttemptsToWin", 0); }
    void SetFailedAttemptsToWin(int32_t value) const { Set("failedAttemptsToWin", value); }
    int32_t FailedAttemptsSinceWin() const { return GetOrSetDefault<int32_t>("failedAttemptsSinceWin", 0); }
    void SetFailedAttemptsSinceWin(int32_t value) const { Set("failedAttemptsSinceWin", value); }
};

// The player's results on the main map.
class Levels final : public Norvex::StateDictionaryWrapper {
public:
    Levels() : StateDictionaryWrapper({"levels"}) {}

    // The record is made where there is none yet.
    LevelData operator[](int32_t id) const { return LevelData(dict, ToText(id)); }
};

}
