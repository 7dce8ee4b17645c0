/*
 * Counts starts of the app and loaded levels, and works out from the dates of the last two starts
 * whether the player has come back after a long absence. A start is counted at once with the time
 * known then, while the absence is judged only when the state is fresh. If the servers' time
 * becomes known later, the dates are corrected and the absence is judged again. PlayerReturned
 * goes through the same steps as a start, except for the version check. LastStartAt and
 * CurrentStartAt carry the result from one step to the next, so the order in which they are
 * written matters.
 */
#include "Game/Player/Sessions/Sessions.h"

#include "Game/Configuration/SessionsConfig.h"
#include "Game/Events/PresenceEvents.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/Sessions/FirstStart.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigRootCache.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/RunMoment.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"
#include "Hostside/Device/AppVersion.h"

namespace Tarrowby {

using Norvex::DateTimeUtil;
using Norvex::Services;

namespace {

// Unix time gives each day this many seconds, so plain division yields UTC days.
constexpr int64_t secondsOfADay = 86400;

// Corrects the dates of this start and of the installation, which may come from a device's clock that was wrong.
void MoveStart(Sessions &sessions, const RunMoment &startedAt) {
    const int64_t before = sessions.CurrentStartAt();
    const int64_t start = startedAt.UnixSeconds();
    // Equal dates mean that the installation was dated by this very start, so both move together.
    // An installation after the start is impossible and is moved as well.
    if (sessions.InstallDate() == before || sessions.InstallDate() > start)
        sessions.SetInstallDate(start);
    sessions.SetCurrentStartAt(start);
    sessions.SetLastStartAt(std::min(sessions.LastStartAt(), start));
}

SessionsConfig Settings() {
    // Without a configuration the defaults of SessionsConfig apply.
    const auto *configured = Norvex::ServiceRef<Norvex::ConfigRootCache>()->TryGet<SessionsConfig>();
    return configured ? *configured : SessionsConfig();
}

int32_t DaysAway(const Sessions &sessions) {
    const int64_t last = sessions.LastStartAt();
    // Whole days only: 200000 seconds make 2. Without an earlier start the result is 0, not the
    // days since 1970.
    return last > 0 ? int32_t((sessions.CurrentStartAt() - last) / secondsOfADay) : 0;
}

// Whether the last start followed a long absence, but the game ended before that absence was counted.
bool IsAbsenceOpen(const Sessions &sessions) {
    // UpdateReactivation stores the start's own time as the timestamp, so a different value means
    // that this absence hasn't been counted.
    return DaysAway(sessions) >= Settings().MinDaysLapsedForReactivation &&
           sessions.ReactivationTimestampSeconds() != sessions.CurrentStartAt();
}

}

Sessions::Sessions() : StateComponent("sessions") {
    CountStart(DateTimeUtil::GetUnixTime());
    // Both handlers below share this moment, so a correction that comes after a return applies to
    // the newest start.
    const auto startedAt = std::make_shared<RunMoment>();
    CompareVersions();
    // The absence is judged once the state is fresh, because the player may have played on other devices all the time.
    const Action compareAbsence(this,
                                [this] { WhenStateIsFresh({this, [this] { UpdateReactivation(CurrentStartAt()); }}); });
    compareAbsence();
    ReportRoundsToday();
    if (!ServersTime::IsKnown())
        ServersTime::BecameKnown().Add({this, [this, compareAbsence, startedAt](TimeSpan) {
                                            MoveStart(*this, *startedAt);
                                            compareAbsence();
                                        }});
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &Sessions::OnLevelLoadComplete);
    // A player who comes back to the open game begins a new session.
    Services::Event()->AddEventHandler<PlayerReturned>(Action(this, [this, compareAbsence, startedAt] {
        *startedAt = RunMoment();
        // A return is neither an installation nor an update, whatever the type was at the launch.
        sessionType = Norvex::SessionType::Normal;
        roundsPerSession = 0;
        CountStart(DateTimeUtil::GetUnixTime());
        compareAbsence();
        ReportRoundsToday();
        Norvex::ServiceRef<BaseUser>()->ApplyChanges();
    }));
}

bool Sessions::AreTimestampsInSameDay(int64_t first, int64_t second) {
    // Division rounds towards zero, so times before 1970 need one day less: -1 gives day -1, not
    // 0. Otherwise -1 and 1 would fall on the same day.
    const auto dayOf = [](int64_t time) { return time / secondsOfADay - (time % secondsOfADay < 0); };
    return dayOf(first) == dayOf(second);
}

void Sessions::CountStart(int64_t now) {
    if (InstallDate() == 0)
        SetInstallDate(now);
    // This has to be asked before the count goes up, as only the first start finds 0.
    if (SessionCount() == 0)
        Set(INSTALL_REWARD_DUE, true);
    SetSessionCount(SessionCount() + 1);
    // A start can't be earlier than the one before it, whatever the clock said.
    const int64_t last = std::max(LastStartAt(), CurrentStartAt());
    // This must run before CurrentStartAt is overwritten, as it judges the previous start. If the
    // player was away from day 0 to day 30 and that start ended too early, LastStartAt stays at
    // day 0, and a start on day 31 still sees the long absence.
    if (!IsAbsenceOpen(*this))
        SetLastStartAt(last);
    SetCurrentStartAt(now);
    if (AreTimestampsInSameDay(last, now))
        return SetSessionsPerDay(SessionsPerDay() + 1);
    SetSessionsPerDay(1);
    SetRoundsToday(0);
}

void Sessions::CompareVersions() {
    // Read before the current version overwrites it below. An equal or newer stored version leaves
    // the session type as it is.
    const std::string last = LastAppVersion();
    if (last.empty()) {
        sessionType = Norvex::SessionType::Install;
    } else if (AppVersion::IsOlder(last, AppVersion::Current())) {
        sessionType = Norvex::SessionType::Update;
        Set(UPDATE_REWARD_DUE, AppVersion::Current());
    }
    SetLastAppVersion(AppVersion::Current());
}

void Sessions::UpdateReactivation(int64_t now) const {
    if (LastStartAt() <= 0)
        return;
    const SessionsConfig config = Settings();
    const int32_t daysAway = DaysAway(*this);
    const bool hasComeBack = daysAway >= config.MinDaysLapsedForReactivation;
    if (!hasComeBack) {
        const int32_t daysSince = DaysSinceReactivation();
        // With a duration of 7 days, the status holds on day 6 and ends on day 7. A negative
        // number comes from a timestamp in the future, and ends it too.
        if (!IsReactivatedUser() || (daysSince >= 0 && daysSince < config.ReactivatedDurationDays))
            return;
    }
    // From here on the player has either just come back or just lost the status, and the three
    // values change together. The event comes last, so its handlers find the new values.
    SetIsReactivatedUser(hasComeBack);
    SetLapsedDaysAtReactivation(hasComeBack ? daysAway : -1);
    SetReactivationTimestampSeconds(hasComeBack ? now : 0);
    StateSegmentationManager::Push(&StateSegmentationManager::ReactivatedUser,
                                   &StateSegmentationManager::DaysSinceReactivation,
                                   &StateSegmentationManager::LapsedDaysAtReactivation);
    Services::Client()->Update();
    Services::Event()->Dispatch<ReactivationChanged>();
}

int32_t Sessions::DaysSinceReactivation() const {
    if (!IsReactivatedUser())
        return -1;
    return int32_t((DateTimeUtil::GetUnixTime() - ReactivationTimestampSeconds()) / secondsOfADay);
}

void Sessions::OnLevelLoadComplete() {
    const int64_t now = DateTimeUtil::GetUnixTime();
    ++roundsPerSession;
    // LastRoundStartAt must still be that of the previous level here: after 3 rounds yesterday,
    // the first one today gives 1.
    SetRoundsToday(AreTimestampsInSameDay(LastRoundStartAt(), now) ? RoundsToday() + 1 : 1);
    SetLastRoundStartAt(now);
    StateSegmentationManager::Push(&StateSegmentationManager::RoundsToday);
    ReportRoundsToday();
}

// Called after each step that may change RoundsToday, so that the analytics parameter agrees with
// the stored number.
void Sessions::ReportRoundsToday() const {
    Services::Client()->Analytics().PushGlobalParameter("roundsToday", RoundsToday());
}

std::string Sessions::Version(std::string_view key) const {
    // A version that was never stored comes back as empty text, which CompareVersions takes for an
    // installation and HasRated for no rating.
    return ReadStored<StoredText>(dict, key, std::nullopt, IfMissing::WriteBack).value_or("");
}

bool Sessions::HasRated() const {
    const std::string rated = LastRatedVersion();
    // A rating counts for one version only, so after an update the player counts as not having
    // rated.
    return !rated.empty() && rated == LastAppVersion();
}

void Sessions::SetLastSocialConnectRequestDate(int64_t date) {
    Set("lastSocialConnectRequestDate", date);
    Services::Client()->Update();
}

void Sessions::SetSocialConnectSurfaceCount(int32_t count) const {
    Set("socialConnectSurfaceCount", count);
    Services::Client()->Update();
}

}
