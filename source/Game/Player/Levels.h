#pragma once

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
};

// The player's results on the main map.
class Levels : public StateComponent {
public:
    Levels() : StateComponent("levels") {}

    // The record is made where there is none yet.
    LevelData operator[](int32_t id) const { return LevelData(dict, ToText(id)); }

protected:
    // Those of another world.
    Levels(std::string key, std::string innerKey) : StateComponent(std::move(key), std::move(innerKey)) {}
};

}
