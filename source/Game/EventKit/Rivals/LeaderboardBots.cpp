/*
 * Moves the simulated rivals of a leaderboard and keeps their values in the event's state, under
 * each bot's own index. One of the two InitializeFrom methods must run first, since they set the
 * pointers through which everything else reads and writes. MakeProgress then drives each update:
 * it lets the subclass raise the score and notes when the goal is reached. The shadow bot takes
 * its pace from the player's sessions, and picks a session again on the first update after a load
 * or a new session.
 */
#include "Game/EventKit/Rivals/LeaderboardBots.h"

#include "Game/Player/Sessions/SessionData.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Format.h"
#include "Foundation/Math.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Tarrowby {

using namespace Norvex;
using BotKeys = LeaderboardUpdateKeys;

// --- All bots ---

template <typename T>
T AbstractLeaderboardBot::GetUpdateData(const Dictionary &updateData, std::string_view key,
                                        const std::type_identity_t<T> &defaultValue) {
    return UntypedDictionaryHelper::Get<T>(updateData, key, defaultValue);
}

void AbstractLeaderboardBot::Initialize(IBotState &newState, int32_t newStateIndex,
                                        const ILeaderboardConfig &newLeaderboardConfig) {
    state = &newState;
    stateIndex = newStateIndex;
    leaderboardConfig = &newLeaderboardConfig;
}

void AbstractLeaderboardBot::InitializeFromConfig(const IBotConfig &, IBotState &newState,
                                                  const ILeaderboardConfig &newLeaderboardConfig, int32_t,
                                                  int32_t newStateIndex) {
    // Must come first, because the checks below already read through the state pointer.
    Initialize(newState, newStateIndex, newLeaderboardConfig);
    if (CompletionTimestamp() > 0)
        SetStateData("completionTime", int64_t(0));
    // The stored score is tested, not the field: this object may be new while the state still
    // holds the score of an earlier race.
    if (GetStateData<int32_t>("score", 0) != 0)
        SetScore(0, maxScoreLimit);
    else
        score = 0;
}

void AbstractLeaderboardBot::InitializeFromState(IBotState &newState, const ILeaderboardConfig &newLeaderboardConfig,
                                                 int32_t newStateIndex) {
    Initialize(newState, newStateIndex, newLeaderboardConfig);
    score = float(GetStateData<int32_t>("score", 0)) / scoreResolution;
}

void AbstractLeaderboardBot::SetScore(float value, float scoreLimit) {
    score = std::min(value, scoreLimit);
    // Only the state is rounded to hundredths; the field keeps the finer value until the next
    // load. A score of 12.346 is stored as 1235 and comes back as 12.35.
    SetStateData("score", Math::RoundToInt(score * scoreResolution));
}

void AbstractLeaderboardBot::MakeProgress(const Dictionary &updateData) {
    const auto goal = GetUpdateData<int32_t>(updateData, BotKeys::GOAL, 0);
    if (Completed(goal))
        return;
    MakeProgressInternal(updateData);
    // Reached only by a bot that was below the goal before, so the time is written once. It is the
    // time of this update, even if the score passed the goal somewhere within a long interval.
    if (Completed(goal))
        SetStateData("completionTime", TimeFormat::NowCached());
}

void AbstractLeaderboardBot::DebugSetScore(float newScore, int32_t goal, float scoreLimit) {
    const bool wasCompleted = Completed(goal);
    SetScore(newScore, scoreLimit);
    // Keeps the time in step with the score in both directions: crossing the goal upwards stamps
    // it, and falling back below clears it.
    if (Completed(goal) != wasCompleted)
        SetStateData("completionTime", wasCompleted ? int64_t(0) : TimeFormat::NowCached());
}

void AbstractLeaderboardBot::DebugPassTime(int64_t seconds, int32_t goal, float scoreLimit) {
    MakeProgress(
        {{BotKeys::TIME_SINCE_LAST_UPDATE, seconds}, {BotKeys::GOAL, goal}, {BotKeys::SCORE_LIMIT, scoreLimit}});
}

// --- The player's shadow ---

void PlayerShadowLeaderboardBot::InitializeFromConfig(const IBotConfig &config, IBotState &state,
                                                      const ILeaderboardConfig &leaderboardConfig, int32_t configIndex,
                                                      int32_t stateIndex) {
    AbstractLeaderboardBot::InitializeFromConfig(config, state, leaderboardConfig, configIndex, stateIndex);
    // SessionIndex() is later cast to size_t, where a negative offset would become a huge index.
    SetStateData("sessionOffset", std::max(0, config.BotConfigData<int32_t>(configIndex, "sessionOffset", 0)));
    SetStateData("floorLevels", config.BotConfigData<int32_t>(configIndex, "floorLevels", 0));
    SetStateData("floorSeconds", config.BotConfigData<int32_t>(configIndex, "floorSeconds", 1800));
    if (CeilingActive())
        SetStateData("ceilActive", false);
    // Must follow the lines that store the settings, as it reads them back from the state.
    SetDataFromSessions();
}

void PlayerShadowLeaderboardBot::InitializeFromState(IBotState &state, const ILeaderboardConfig &leaderboardConfig,
                                                     int32_t stateIndex) {
    AbstractLeaderboardBot::InitializeFromState(state, leaderboardConfig, stateIndex);
    shouldFastForward = true;
}

void PlayerShadowLeaderboardBot::SetPace(int64_t millisecondsPerPoint, int64_t secondsLeft) {
    SetStateData("millisecondsPerPoint", int32_t(millisecondsPerPoint));
    SetStateData("secondsLeft", std::max<int64_t>(0, secondsLeft));
}

// Converts to whole milliseconds per point: a pace of 0.5 becomes 2000. Zero or less gives 0,
// which means standing still, and the upper bound keeps a tiny pace within int32_t.
void PlayerShadowLeaderboardBot::DebugSetPointsPerSecond(float pace) {
    const double milliseconds = pace > 0 ? std::floor(1000.0 / double(pace)) : 0;
    SetStateData("millisecondsPerPoint", int32_t(std::min<double>(milliseconds, std::numeric_limits<int32_t>::max())));
}

// Returns the player's sessions: those with the most wins first, and the shorter one of two with equal wins.
static std::vector<SessionStats> BestSessions() {
    const ServiceRef<User> user;
    const auto *data = user ? user->GetComponent<SessionData>() : nullptr;
    std::vector<SessionStats> sessions = data ? data->GetSessions(false, true) : std::vector<SessionStats>();
    std::ranges::stable_sort(sessions, [](const SessionStats &a, const SessionStats &b) {
        // The wins are negated so that ascending order puts the most wins first. Sessions of 5
        // wins in 600 s, 3 in 100 s and 5 in 400 s end up as 5 in 400, 5 in 600, 3 in 100.
        return std::pair(-a.Wins(), a.DurationInSeconds()) < std::pair(-b.Wins(), b.DurationInSeconds());
    });
    return sessions;
}

static int64_t MillisecondsFor(int32_t points, int32_t seconds) {
    // Without points there is no pace, and 0 also avoids the division. 5 points in 600 seconds
    // give 120000.
    return points == 0 ? 0 : int64_t(std::floor(1000.0 * seconds / points));
}

void PlayerShadowLeaderboardBot::SetDataFromSessions() {
    const int32_t floorLevels = FloorLevelsCompleted();
    const int32_t floorSeconds = FloorTimeSeconds();
    const std::vector<SessionStats> sessions = BestSessions();
    // If the player has too few sessions for the offset, the floor below applies.
    if (size_t(SessionIndex()) < sessions.size()) {
        const SessionStats &session = sessions[size_t(SessionIndex())];
        const int32_t wins = session.Wins();
        const int32_t seconds = session.DurationInSeconds();
        // More wins than the floor count however long they took; equal wins must be at least as
        // fast. With a floor of 3 wins in 1800 s, 3 wins in 1200 s are used, but 3 in 2000 s are
        // not.
        if (wins > floorLevels || (wins == floorLevels && seconds <= floorSeconds))
            return SetPace(MillisecondsFor(wins, seconds), seconds);
    }
    SetPace(MillisecondsFor(floorLevels, floorSeconds), floorSeconds);
}

void PlayerShadowLeaderboardBot::MakeProgressInternal(const Dictionary &updateData) {
    const auto playerScore = float(GetUpdateData<int32_t>(updateData, BotKeys::PLAYER_SCORE, 0));
    if (CeilingActive()) {
        // The wait ends only when the lead drops below the ceiling. With a ceiling of 5 and a
        // player at 10, a bot at 15 still waits. The update that ends the wait doesn't move the
        // bot yet.
        if (Score() - Ceiling() < playerScore)
            SetStateData("ceilActive", false);
    } else if (const int32_t pace = MillisecondsPerPoint(); pace > 0) {
        // The bot plays no longer than the session it repeats. At 120000 ms per point with 600 s
        // left, an update of 900 s counts as 600 s and adds 5 points.
        const int64_t time =
            std::min(SecondsLeft(), GetUpdateData<int64_t>(updateData, BotKeys::TIME_SINCE_LAST_UPDATE, 0));
        if (time > 0) {
            SetScore(Score() + 1000.f / float(pace) * float(time),
                     GetUpdateData<float>(updateData, BotKeys::SCORE_LIMIT, maxScoreLimit));
            SetStateData("secondsLeft", SecondsLeft() - time);
        }
    }

    if (!std::exchange(shouldFastForward, false))
        return;
    // Comes after the movement, so the time that has passed is still counted at the old pace, and
    // the new one starts with the next update. The lead is then checked once, with the limit that
    // also ends the wait.
    SetDataFromSessions();
    if (Score() - playerScore >= Ceiling())
        SetStateData("ceilActive", true);
}

std::string PlayerShadowLeaderboardBot::GetStateString() const {
    return Format("{{Type: playerShadowBot, Score: {0}, MsPerPoint: {1}, MsLeft: {2}}}", Score(),
                  MillisecondsPerPoint(), SecondsLeft() * 1000);
}

}
