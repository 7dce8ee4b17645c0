#pragma once

#include "Game/Player/ISessionCounts.h"
#include "Game/Player/StateComponent.h"

#include "Engine/State/IUserStateService.h"

namespace Tarrowby {

// The starts of the app, the levels loaded in them, and when the player was last asked for something. Creating this
// object counts a start. Times are Unix seconds, days those of UTC.
class Sessions final : public StateComponent, public Norvex::ISessions, public ISessionCounts {
public:
    Sessions();

    static bool AreTimestampsInSameDay(int64_t first, int64_t second);

    // --- Starts. Counts include this one. ---

    Norvex::SessionType SessionType() const override { return sessionType; }
    bool FirstSession() override { return SessionCount() == 1; }
    int64_t InstallDate() override { return ReadStored<int64_t>(dict, "installDate", 0, IfMissing::WriteBack); }
    void SetInstallDate(int64_t date) const { Set("installDate", date); }
    int32_t SessionCount() override { return ReadStored<int32_t>(dict, "sessionCount", 0, IfMissing::WriteBack); }
    void SetSessionCount(int32_t count) const { Set("sessionCount", count); }
    STORED_GETTER(SessionsPerDay, "sessionsPerDay", int32_t, 0, WriteBack, override);
    void SetSessionsPerDay(int32_t count) const { Set("sessionsPerDay", count); }
    STORED_KEY(LastStartAt, "lastStartAt", int64_t, 0, WriteBack);
    STORED_KEY(CurrentStartAt, "currentStartAt", int64_t, 0, WriteBack);
    std::string LastAppVersion() const override { return Version("lastAppVersion"); }
    void SetLastAppVersion(const std::string &version) override { Set("lastAppVersion", version); }

    // --- Levels loaded ---

    // The number of levels that were loaded since the app was started. Not stored.
    int32_t RoundsPerSession() const override { return roundsPerSession; }
    void SetRoundsPerSession(int32_t count) { roundsPerSession = count; }
    STORED_KEY(RoundsToday, "roundsToday", int32_t, 0, WriteBack);
    STORED_KEY(LastRoundStartAt, "lastRoundStartAt", int64_t, 0, WriteBack);
    void OnLevelLoadComplete();

    // --- A player who has come back after a long absence counts as reactivated for some days ---

    STORED_KEY(IsReactivatedUser, "reactivatedUser", bool, false, WriteBack);
    STORED_KEY(ReactivationTimestampSeconds, "reactivationTimestampSeconds", int64_t, 0, WriteBack);
    // Both are -1 for a player who doesn't count as reactivated.
    STORED_KEY(LapsedDaysAtReactivation, "lapsedDaysAtReactivation", int32_t, -1, WriteBack);
    int32_t DaysSinceReactivation() const;

    // --- What the player was asked for, or shown ---

    bool HasRated() const override;
    std::string LastRatedVersion() const override { return Version("lastRatedVersion"); }
    void SetLastRatedVersion(const std::string &version) override { Set("lastRatedVersion", version); }
    STORED_OVERRIDE(LastRateRequestDate, "lastRateRequestDate", int64_t, 0, WriteBack);
    STORED_OVERRIDE(LastRateRequestSession, "lastRateRequestSession", int64_t, 0, WriteBack);
    STORED_KEY(LastDailyPageSeenDate, "lastDailyPageSeenDate", int64_t, 0, WriteBack);
    STORED_KEY(TimesDailyPageReminderSeen, "timesDailyPageReminderSeen", int32_t, 0, WriteBack);
    // The backend is told whenever this date or the count below is set.
    STORED_GETTER(LastSocialConnectRequestDate, "lastSocialConnectRequestDate", int64_t, 0, WriteBack, override);
    void SetLastSocialConnectRequestDate(int64_t date) override;
    STORED_GETTER(SocialConnectSurfaceCount, "socialConnectSurfaceCount", int32_t, 0, WriteBack);
    void SetSocialConnectSurfaceCount(int32_t count) const;

private:
    // Reads the version under the key. If the key is missing, stores null under it.
    std::string Version(std::string_view key) const;
    void CountStart(int64_t now);
    void CompareVersions();
    void UpdateReactivation(int64_t now) const;
    void ReportRoundsToday() const;

    Norvex::SessionType sessionType = Norvex::SessionType::Normal;
    int32_t roundsPerSession = 0;
};

}
