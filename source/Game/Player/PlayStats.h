#pragma once

#include "Game/Player/Days/AverageWinsData.h"
#include "Game/Player/StateComponent.h"

namespace MatchGame {
struct LevelLoadComplete;
struct LevelLoseEvent;
struct LevelPreWinEvent;
}

namespace Tarrowby {

class BaseUser;

// The player's recent form, by which the difficulty is tuned. Counts the levels by itself, once the app is initialised:
// on the main map only the highest unlocked one, in the rainbow run all of them.
class PlayStats final : public StateComponent {
public:
    explicit PlayStats(BaseUser &user) : StateComponent("playStats"), user(user) {}
    void Initialize() override;

    STORED_KEY(ConsecutiveWins, "consecutiveWins", int32_t, 0, WriteBack);
    STORED_KEY(ConsecutiveLosses, "consecutiveLosses", int32_t, 0, WriteBack);
    STORED_KEY(RoundsAfterLastPurchase, "roundsAfterLastPurchase", int32_t, 0, WriteBack);
    // Whether the player was at the end of the content: at his last win, and when the tuning last looked.
    STORED_KEY(ReachEOC, "reachEOC", bool, false, WriteBack);
    STORED_KEY(TuningEOC, "tuningEOC", bool, false, WriteBack);
    // When the tuning began to treat the player as lapsed, in Unix seconds.
    STORED_KEY(EHDLapsedModifierActivateTime, "EHDLapsedModifierActivateTime", int64_t, 0, WriteBack);
    Tarrowby::AverageWinsData AverageWinsData() const { return Tarrowby::AverageWinsData(dict); }

private:
    void AddWinsOfToday(int32_t count) const;
    void SetupEventCallbacks();
    bool Counts(int32_t level) const;

    void OnLevelLoadComplete(MatchGame::LevelLoadComplete &event);
    void OnLevelPreWin(MatchGame::LevelPreWinEvent &event);
    void OnLevelWin();
    void OnLevelLose(MatchGame::LevelLoseEvent &event);
    void OnRoundStart() { SetRoundsAfterLastPurchase(RoundsAfterLastPurchase() + 1); }
    void OnPurchaseSuccess() { SetRoundsAfterLastPurchase(0); }

    BaseUser &user;
    // The unlocked level when this level was loaded: by the time a win is counted, the next one is unlocked.
    int32_t cachedUnlockedLevel = 0;
};

}
