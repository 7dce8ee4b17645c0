/*
 * Turns the player's deeds into achievement progress, scores and statistics for the platform. A
 * sign-in answer passes through NotingAnswer to OnAuthenticated, which on the first success sets
 * hasStarted, loads the achievements and starts the level statistics. From then on Report looks
 * each deed up in a table and adds to the progress kept by achievement. The methods that send
 * something ask IsSignedIn first, and deeds they turn away are not queued.
 */
#include "Game/Accounts/CrossPlayManager.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Social/GooglePlayGames.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::CrossPlay;
using Norvex::Services;

namespace {

// How one deed of the player is reported to the phone's game platform, which defines the ids.
struct PlatformReport {
    const char *inLog;
    // Null if the deed counts towards no achievement.
    const char *achievement = nullptr;
    // What one unit of the deed adds, in percent. At 100.0 / 5000 for a coin, 250 coins add 5
    // percent; the default completes the achievement at once.
    double percent = 100;
    // Points for one unit of the deed; with 0 no score is sent.
    int64_t score = 0;
    const char *statistic = nullptr;
};
// In the order of the enum Deed.
constexpr PlatformReport platformReports[] = {
    {.inLog = "Use Coins", .achievement = "spend_coins", .percent = 100.0 / 5000, .score = 10},
    {.inLog = "Change Airships", .achievement = "change_airship"},
    {.inLog = "Reach Riruriz Ida", .score = 500},
    {.inLog = "Send Life", .achievement = "send_life"},
    {.inLog = "Activate SRC", .achievement = "super_rainbow_cake"},
    {.inLog = "Spin Daily Spinner", .achievement = "daily_spinner"},
    {.inLog = "Last Daily Reward Of The Week", .achievement = "full_week"},
    {.inLog = "Leaderboard First Place", .achievement = "first_place"},
    {.inLog = "Solve Word", .achievement = "solve_words", .percent = 10, .statistic = "wordSolved"},
};
constexpr const char *platformLeaderboard = "points";

// Returns the configuration itself and not a copy, so the flags that ForceEnableAndAuthenticate
// sets are seen by later calls.
WendalSmallFeatureConfig &CrossPlaySettings() {
    return Require(Services::Config()->Get<WendalSmallFeatureConfig>(), "wendalSmallFeature");
}

}

void CrossPlayManager::Authenticate(Delegate<void(bool)> callback) {
    if (!CrossPlaySettings().enableCrossPlay)
        return;
    CrossPlay::LocalUser().Authenticate(NotingAnswer(callback));
}

void CrossPlayManager::AuthenticateSilently(Delegate<void(bool)> callback) {
    if (CrossPlaySettings().enableCrossPlay)
        Norvex::GooglePlayGames::Initialize(NotingAnswer(callback));
}

// Wraps the caller's callback so that OnAuthenticated runs first. By the time the caller hears of
// a first success, hasStarted is set and IsSignedIn can be true.
Delegate<void(bool)> CrossPlayManager::NotingAnswer(const Delegate<void(bool)> &callback) {
    const auto onAnswer = [this, callback](bool isSignedIn) {
        OnAuthenticated(isSignedIn);
        callback(isSignedIn);
    };
    return {this, onAnswer};
}

void CrossPlayManager::ForceEnableAndAuthenticate() {
    // Has to come before the call below, which returns at once while cross-play is disabled.
    CrossPlaySettings().enableCrossPlay = CrossPlaySettings().allowDebugWithCrossPlay = true;
    Authenticate();
}

// Checks hasStarted first, since the first use of CrossPlay signs the player in, and he may be a child.
bool CrossPlayManager::IsSignedIn() const {
    return hasStarted && CrossPlaySettings().enableCrossPlay && CrossPlay::LocalUser().authenticated();
}

void CrossPlayManager::OnAuthenticated(bool isSignedIn) {
    Log(isSignedIn ? "Signed in" : "Not signed in");
    CrossPlayLoginAttemptEvent attempt;
    attempt.LoginResult = isSignedIn;
    Services::Event()->Dispatch(attempt);
    // The exchange returns the old value, so only the first success goes on. A second pass would
    // add the event handler again and count the platform's progress twice. A failure stops before
    // the exchange and leaves hasStarted as it was.
    if (!isSignedIn || std::exchange(hasStarted, true))
        return;
    Services::Event()->AddEventHandler<MapReady>(this, &CrossPlayManager::RefreshStatistics);
    CrossPlay::LoadAchievements(Delegate(this, &CrossPlayManager::OnAchievementsLoaded));
    // Sends the level now instead of waiting for the next MapReady.
    RefreshStatistics();
}

// Adds the platform's progress to what was counted while the achievements were loading.
void CrossPlayManager::OnAchievementsLoaded(const std::optional<std::vector<Norvex::Achievement>> &achievements) {
    // If the platform says 40 percent and one solved word added 10 meanwhile, the entry becomes
    // 50. A missing answer changes nothing.
    for (const Norvex::Achievement &achievement : achievements.value_or(std::vector<Norvex::Achievement>()))
        progress[achievement.Id] += achievement.PercentCompleted;
}

void CrossPlayManager::RefreshStatistics() {
    const int32_t level = Norvex::ServiceRef<User>()->UnlockedLevel();
    // The order matters: the exchange stores the level as reported, which must not happen while
    // nobody is signed in. If 12 was reported last, another 12 stops here and 13 goes on.
    if (!IsSignedIn() || std::exchange(reportedLevel, level) == level)
        return;
    Norvex::GameStats::RecordProgressUpdate(level);
    UploadGameStats();
}

void CrossPlayManager::Report(Deed deed, int32_t count) {
    if (!IsSignedIn())
        return;
    const PlatformReport &report = platformReports[size_t(deed)];
    Log(report.inLog);
    if (report.achievement) {
        double &percent = progress[report.achievement];
        // Capped at 100: a word solved at 95 percent gives 105, which becomes 100. The platform
        // gets this total, not the step.
        percent = std::min(percent + report.percent * count, 100.0);
        CrossPlay::ReportProgress(report.achievement, percent);
        CrossPlayAchievementEvent event;
        event.AchievementID = report.achievement;
        event.Score = percent;
        Services::Event()->Dispatch(event);
    }
    // The score is 64 bits wide, so the product is too. Using 250 coins at 10 points each sends
    // 2500.
    if (report.score > 0)
        CrossPlay::ReportScore(report.score * count, platformLeaderboard);
    if (report.statistic)
        RecordGameStatsEvent(report.statistic);
}

void CrossPlayManager::RecordGameStatsEvent(const std::string &eventName,
                                            const Norvex::GameStats::Configure &configure) {
    if (!IsSignedIn())
        return;
    Log("RecordGameStatsEvent: " + eventName);
    Norvex::GameStats::Record(eventName, configure);
}

void CrossPlayManager::UploadGameStats() {
    if (!IsSignedIn())
        return;
    Log("UploadGameStats");
    Norvex::GameStats::Upload();
}

void CrossPlayManager::Log(std::string line) {
    if (CrossPlaySettings().allowDebugWithCrossPlay)
        debugLog.push_back(std::move(line));
}

void CrossPlayManager::Describe(TypeDescription<CrossPlayManager> type) { type.Interface<ICrossPlayManager>(); }
DESCRIBED_TYPE(CrossPlayManager, "Tarrowby.CrossPlayManager")

}
