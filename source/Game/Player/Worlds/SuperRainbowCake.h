#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// What the events say about the portal to the super rainbow cake. Without them it is closed.
struct SuperRainbowCakeHelper {
    static constexpr std::string_view PORTAL_KEY = "doubleRainbowCake";

    // Whether a live event has opened its portal to the super rainbow cake (SRC). IsSRCActiveInCurrentLevel is false in
    // side worlds if the event doesn't run there.
    static bool IsSRCActive();
    static bool IsSRCActiveInCurrentLevel();
    static bool WillLoseSRCOnLoss();
};

// The player's wins in a row while the portal to the super rainbow cake was open.
class SuperRainbowCake final : public StateComponent {
public:
    static constexpr size_t KEPT_STREAKS = 10;

    SuperRainbowCake();
    void Initialize() override { UpdateAnalyticParam(); }
    void UpdateStateDictionary(const Dictionary &state) override { UpdateAnalyticParam(); }

    static bool IsSRCPortalOpen() { return SuperRainbowCakeHelper::IsSRCActive(); }
    static bool WillLoseSRCOnLoss() { return SuperRainbowCakeHelper::WillLoseSRCOnLoss(); }

    // -1 while the portal is closed. This call also begins or ends a streak if the portal has opened or closed.
    int32_t CurrentWinStreak();
    void SetCurrentWinStreak(int32_t value) const { Set("currentWinStreak", value); }
    // The lengths of the last streaks, the newest first.
    std::vector<int32_t> PreviousWinStreaks() const;
    void SetPreviousWinStreaks(const std::vector<int32_t> &streaks) const;
    // The average length of the last streaks, to two decimal places. The configuration says how many count.
    float AverageWinStreak() const;

private:
    void RefreshCurrentWinStreak() { CurrentWinStreak(); }
    void OnLevelLoad();
    void OnLevelWin();
    void UpdateAnalyticParam() const;

    // Whether a win of this level adds to the streak. Only levels count in which a loss would close the portal to the
    // cake.
    bool canIncreaseWinStreakOnWin = false;
};

}
