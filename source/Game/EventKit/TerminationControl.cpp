/*
 * Decides when an event that is over may be removed, by levels loaded since then, by time in play
 * or by a final time limit. TerminationControl also acts on the answer: CheckTermination ends the
 * event through its layer at once, or starts a routine that keeps asking until it can.
 * TerminationRequirementsChecker only answers, from values that its info object supplies, and
 * offers the same rules as texts for debugging. Both measure time in play with PlayTimeSince.
 */
#include "Game/EventKit/TerminationControl.h"

#include "Game/Player/Sessions/Presence.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"

namespace Tarrowby {

using namespace Norvex;
using MatchGame::LevelLoadComplete;

// How many milliseconds the player has played since the event's end. Only his current session counts, so that a player
// who comes back is told of the end before the event is removed.
static int64_t PlayTimeSince(int64_t end) {
    const ServiceRef<User> user;
    const int64_t start = std::max(end, user->Sessions().CurrentStartAt() * 1000);
    // The smaller value counts. With an end at 10,000, a session begun at second 20 and a current
    // time of 50,000, the difference is 30,000; if Presence reports 25,000, the result is 25,000.
    // Before the end, the result is negative.
    return std::min(DateTimeUtil::GetUnixTimeInMilliseconds() - start,
                    int64_t(user->GetComponent<Presence>()->Duration().TotalMilliseconds()));
}

TerminationControl::TerminationControl(const IEventModel &model, const IStandardizedEventConfig &config,
                                       IStandardizedState &state, IStandardizedEventLayer *layer)
    : model(model), config(config), state(state), layer(layer) {
    // Levels are counted from construction on, whether or not CheckTermination has been called.
    handlers.Add<LevelLoadComplete>(this, &TerminationControl::OnLevelLoadComplete);
}

// The routine works on this object's members, so it must not outlive it.
TerminationControl::~TerminationControl() { StopTerminationChecker(); }

bool TerminationControl::CheckTermination() {
    StopTerminationChecker();
    // Kept in a variable because Terminate can change what CanTerminate looks at; the caller gets
    // the answer that chose the branch.
    const bool canTerminate = CanTerminate();
    if (canTerminate)
        Terminate();
    else
        StartTerminationChecker();
    return canTerminate;
}

bool TerminationControl::CanTerminate() const {
    // An expired event that was never started needs neither a layer nor a check for blockers.
    // Otherwise blockers hold the removal back even after the time limit; StandardizedTasks, for
    // one, reports one while rewards wait to be claimed.
    return IsExpiredAndNeverStarted() || (InternalShouldTerminate() && layer && !layer->HasTerminationBlockers());
}

void TerminationControl::Terminate() {
    if (layer)
        layer->TerminateEvent();
}

bool TerminationControl::InternalShouldTerminate() const {
    if (!IsEventOnDeactivatedState())
        return false;
    // Comes before the check for an untold player, so enough levels suffice even if he hasn't been
    // told of the end.
    if (state.TerminateLevelsPlayed() >= config.LevelsToTerminate())
        return true;
    // A player who took part, but was away at the end, must first be told that the event is over; until then, his time
    // in play doesn't count.
    const bool isUntold = state.EventWasStarted() && layer && layer->MustPopOnDeactivate();
    const int64_t playTime = CanGetEndTime() && !isUntold ? PlayTimeSince(GetEndTime()) : 0;
    // An end at 1,000,000 with a maximum of 600,000 gives 1,600,000, and this limit holds for an
    // untold player too. Without an end time the limit is 0, which the current time has long
    // passed, so being deactivated is enough.
    const int64_t terminationTime = CanGetEndTime() ? GetEndTime() + config.TimeToTerminateMax() : 0;
    return playTime >= config.TimeToTerminateInPlay() || DateTimeUtil::GetUnixTimeInMilliseconds() >= terminationTime;
}

void TerminationControl::OnLevelLoadComplete() {
    if (state.IsTerminated())
        handlers.Remove();
    else if (IsEventOnDeactivatedState())
        state.SetTerminateLevelsPlayed(state.TerminateLevelsPlayed() + 1);
}

void TerminationControl::StartTerminationChecker() {
    // Keeps at most one routine running, even if this is called twice in a row.
    StopTerminationChecker();
    terminationChecker = Services::Async()->StartRoutine(WatchForTermination());
}

void TerminationControl::StopTerminationChecker() {
    terminationChecker.Stop();
    terminationChecker = {};
}

// Once the event is over, checks in every frame whether it can be removed: WaitForSeconds would come late after a
// return from the background, as it goes by game time.
Routine TerminationControl::WatchForTermination() {
    while (!CanTerminate())
        co_await (IsEventOnDeactivatedState() ? NextFrame() : WaitForSeconds(1));
    // CanTerminate has just passed, with no wait in between, so the answer is still current.
    Terminate();
}

struct TerminationRequirementsChecker::Rules {
    bool levels, session, overall;
    // Both are in milliseconds, but the first is a length and the second a point in time. They are
    // kept for the debug texts; ShouldTerminate needs only the flags.
    int64_t sessionDuration, terminationTime;
};

TerminationRequirementsChecker::TerminationRequirementsChecker(ITerminationRequirementsCheckerInfo &info) : info(info) {
    Services::Event()->AddEventHandler<LevelLoadComplete>(this, &TerminationRequirementsChecker::OnLevelLoadComplete);
}

void TerminationRequirementsChecker::OnLevelLoadComplete() {
    if (info.IsEventOver() && info.IsEventActive())
        info.SetPersistedLevelsPlayedAfterEventOver(info.PersistedLevelsPlayedAfterEventOver() + 1);
}

TerminationRequirementsChecker::Rules TerminationRequirementsChecker::RulesNow() const {
    const int64_t duration = PlayTimeSince(info.EventOverTimestampMs());
    const int64_t termination = info.EventOverTimestampMs() + info.SettingsTimeToTerminateMax();
    return {info.PersistedLevelsPlayedAfterEventOver() >= info.SettingsLevelsToTerminate(),
            duration >= info.SettingsTimeToTerminateInPlay(), DateTimeUtil::GetUnixTimeInMilliseconds() >= termination,
            duration, termination};
}

bool TerminationRequirementsChecker::ShouldTerminate() const {
    // Two of the rules depend on the clock, so nothing is decided until the server's time is
    // known. The rule on levels waits for it as well.
    if (!info.IsEventOver() || !ServersTime::IsKnown())
        return false;
    const Rules rules = RulesNow();
    return rules.levels || rules.session || rules.overall;
}

static constexpr const char *notOverYet = "not over yet";
static std::string TrueOrFalse(bool value) { return value ? "True" : "False"; }

// The debug texts don't ask whether the server's time is known, so one can read "True" while
// ShouldTerminate still returns false.
std::string TerminationRequirementsChecker::DebugCheckTerminateOnLevelsPlayedString() const {
    return info.IsEventOver() ? TrueOrFalse(RulesNow().levels) : notOverYet;
}
std::string TerminationRequirementsChecker::DebugCheckTerminateOnSessionDurationString() const {
    return info.IsEventOver() ? TrueOrFalse(RulesNow().session) : notOverYet;
}
std::string TerminationRequirementsChecker::DebugCheckTerminateOnOverallTimeString() const {
    return info.IsEventOver() ? TrueOrFalse(RulesNow().overall) : notOverYet;
}
std::string TerminationRequirementsChecker::DebugGetSessionDurationInMillisecondsString() const {
    return info.IsEventOver() ? ToText(TimeSpan::FromMilliseconds(RulesNow().sessionDuration)) : notOverYet;
}
std::string TerminationRequirementsChecker::DebugGetTerminationTimeInMillisecondsString() const {
    // The division turns milliseconds into whole seconds for GetDateTimeOf.
    return info.IsEventOver()
               ? ToText(DateTimeUtil::GetDateTimeOf(RulesNow().terminationTime / 1000), "MM/dd/yyyy HH:mm:ss")
               : notOverYet;
}

}
