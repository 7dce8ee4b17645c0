#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Time.h"
#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <vector>

// The game services of the phone's platform, whichever that is: the signed-in player, achievements, leaderboards and
// statistics.
namespace Norvex {

struct Achievement {
    std::string Id;
    double PercentCompleted = 0;
    bool Completed = false;
    bool Hidden = false;
    DateTime LastReportedDate;

    std::string ToString() const;
};

// The texts about an achievement that players read.
struct AchievementDescription {
    std::string Id;
    std::string Title;

    std::string ToString() const;
};

// The platform's proof of who the player is, for the game's backend.
struct ServerSideAccessResponse {
    static ServerSideAccessResponse FromGoogleResponse(const std::optional<std::string> &token);
    // For logs: the token is left out.
    std::string ToString() const;

    bool Result = false;
    std::string Url, Sig, Salt, GamePlayerId, TeamPlayerId;
    uint64_t Timestamp = 0;
    std::string Token;
};

class ICrossPlayLocalUser {
public:
    virtual ~ICrossPlayLocalUser() = default;
    virtual bool authenticated() const = 0;
    // The platform may show the player a dialog.
    virtual void Authenticate(Delegate<void(bool isSignedIn)> callback) = 0;
};

class ICrossPlayPlatform {
public:
    using Callback = Delegate<void(bool hasSucceeded)>;
    // Empty if the platform has no answer.
    using AchievementsCallback = Delegate<void(const std::optional<std::vector<Achievement>> &achievements)>;
    using DescriptionsCallback = Delegate<void(const std::optional<std::vector<AchievementDescription>> &descriptions)>;
    using ScoreCallback = Delegate<void(bool valid, const std::string &leaderboardId, int64_t score)>;

    virtual ~ICrossPlayPlatform() = default;
    virtual ICrossPlayLocalUser &LocalUser() = 0;
    virtual void ShowAchievementsUI() = 0;
    virtual void LoadAchievements(AchievementsCallback callback) = 0;
    virtual void LoadAchievementDescriptions(DescriptionsCallback callback) = 0;
    // In percent.
    virtual void ReportProgress(const std::string &achievementId, double progress, Callback callback) = 0;
    virtual void ResetAchievements() = 0;
    virtual void ShowLeaderboardUI() = 0;
    virtual void LoadScoreForLocalPlayer(const std::string &leaderboardId, ScoreCallback callback) = 0;
    virtual void ReportScore(int64_t score, const std::string &leaderboardId, Callback callback) = 0;
};

// Gives access to the platform's game services. The first use signs the player in without asking him.
class CrossPlay {
public:
    using Callback = ICrossPlayPlatform::Callback;

    static ICrossPlayLocalUser &LocalUser() { return Platform().LocalUser(); }
    static void ShowAchievementsUI() { Platform().ShowAchievementsUI(); }
    static void LoadAchievements(ICrossPlayPlatform::AchievementsCallback callback) {
        Platform().LoadAchievements(callback);
    }
    static void LoadAchievementDescriptions(ICrossPlayPlatform::DescriptionsCallback callback) {
        Platform().LoadAchievementDescriptions(callback);
    }
    static void ReportProgress(const std::string &achievementId, double progress, Callback callback = {}) {
        Platform().ReportProgress(achievementId, progress, callback);
    }
    static void ResetAchievements() { Platform().ResetAchievements(); }
    static void ShowLeaderboardUI() { Platform().ShowLeaderboardUI(); }
    static void LoadScoreForLocalPlayer(const std::string &leaderboardId, ICrossPlayPlatform::ScoreCallback callback) {
        Platform().LoadScoreForLocalPlayer(leaderboardId, callback);
    }
    static void ReportScore(int64_t score, const std::string &leaderboardId, Callback callback = {}) {
        Platform().ReportScore(score, leaderboardId, callback);
    }
    // Requests the platform's proof of who the player is. An empty client id stands for the platform's own setting.
    static void RequestServerSideAccess(const std::string &googleOauthClientId,
                                        Delegate<void(const ServerSideAccessResponse &)> callback);

private:
    static ICrossPlayPlatform &Platform();
};

// Gameplay events, which the platform keeps until they are uploaded. Ignored while nobody is signed in.
struct GameStats {
    class Builder {
    public:
        // Throws an ArgumentError if the name is empty.
        explicit Builder(std::string eventName);

        // A later value replaces an earlier one.
        Builder &AddProperty(std::string_view key, int32_t value) { return Set(key, value); }
        Builder &AddProperty(std::string_view key, int64_t value) { return Set(key, value); }
        Builder &AddProperty(std::string_view key, std::string_view value) { return Set(key, value); }

        const std::string &EventName() const { return eventName; }
        const Dictionary &Properties() const { return properties; }

    private:
        Builder &Set(std::string_view key, const Value &value);

        std::string eventName;
        Dictionary properties;
    };
    using Configure = Delegate<void(Builder &builder)>;

    static void Record(const Builder &builder);
    static void Record(const std::string &eventName, const Configure &configure = {});
    static void RecordProgressUpdate(int32_t currentProgress, const Configure &additionalProperties = {});
    static void Upload();
};

}
