#pragma once

#include "Game/Accounts/ICrossPlayManager.h"

#include "Engine/Social/CrossPlay.h"
#include "Foundation/Types.h"

#include <map>

namespace Tarrowby {

// Tells the phone's game platform what the player has achieved. What happens while nobody is signed in there, or while
// the configuration switches this off, is never reported.
class CrossPlayManager final : public Target, public ICrossPlayManager {
public:
    static void Describe(TypeDescription<CrossPlayManager> type);

    // Signs the player in; the platform may ask him first. Never calls back if the configuration disables cross-play.
    void Authenticate(Delegate<void(bool isSignedIn)> callback = {});
    // Signs the player in only if the platform knows him already, and never asks him.
    void AuthenticateSilently(Delegate<void(bool isSignedIn)> callback = {});
    // For developers: enables cross-play and the debug log until the configuration is read again.
    void ForceEnableAndAuthenticate();
    bool IsSignedIn() const;

    void UseCoins(int32_t amount) override { Report(Deed::UseCoins, amount); }
    void ChangeAirships() override { Report(Deed::ChangeAirships); }
    void TransitionToRainbowRun() override { Report(Deed::TransitionToRainbowRun); }
    void SendLife() override { Report(Deed::SendLife); }
    void ActivateSRC() override { Report(Deed::ActivateSRC); }
    void SpinDailySpinner() { Report(Deed::SpinDailySpinner); }
    void GetLastDailyRewardOfTheWeek() override { Report(Deed::GetLastDailyRewardOfTheWeek); }
    void LeaderboardFirstPlace() override { Report(Deed::LeaderboardFirstPlace); }
    void HintwordSolveWord() { Report(Deed::HintwordSolveWord); }

    void RecordGameStatsEvent(const std::string &eventName, const Norvex::GameStats::Configure &configure = {});
    void UploadGameStats();

    // Empty unless the configuration enables the log.
    const std::vector<std::string> &DebugLog() const { return debugLog; }

private:
    enum class Deed {
        UseCoins,
        ChangeAirships,
        TransitionToRainbowRun,
        SendLife,
        ActivateSRC,
        SpinDailySpinner,
        GetLastDailyRewardOfTheWeek,
        LeaderboardFirstPlace,
        HintwordSolveWord
    };

    Delegate<void(bool)> NotingAnswer(const Delegate<void(bool)> &callback);
    void OnAuthenticated(bool isSignedIn);
    void OnAchievementsLoaded(const std::optional<std::vector<Norvex::Achievement>> &achievements);
    void RefreshStatistics();
    void Report(Deed deed, int32_t count = 1);
    void Log(std::string line);

    bool hasStarted = false;
    // In percent, by the achievement's id.
    std::map<std::string, double> progress;
    int32_t reportedLevel = 0;
    std::vector<std::string> debugLog;
};

}
