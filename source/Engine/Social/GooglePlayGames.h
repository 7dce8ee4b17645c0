#pragma once

#include "Engine/Social/CrossPlay.h"

#include <memory>

// The game services of the Android platform, which CrossPlay uses there.
namespace Norvex {

// The native side of this platform, created by FindPlugin. It calls back on the main thread.
class IPlayGamesSdk {
public:
    static constexpr std::string_view ClassName = "phone.GamePlatform";
    using Callback = Delegate<void(bool hasSucceeded)>;
    using CodeCallback = Delegate<void(const std::optional<std::string> &code)>;

    struct PlatformAchievement {
        std::string id;
        double percentCompleted = 0;
        bool completed = false;
        bool hidden = false;
        DateTime lastReportedDate;
    };
    using PlatformAchievements = std::optional<std::vector<PlatformAchievement>>;
    struct ScoreQuery {
        std::string leaderboardId;
        bool isCentredOnPlayer;
        int32_t rows;
        bool isPublic;
        bool isOfAllTime;
    };
    struct ScoreData {
        bool valid = false;
        std::optional<int64_t> playerScore;
    };

    virtual ~IPlayGamesSdk() = default;

    virtual void Activate() = 0;
    // Only ManuallyAuthenticate may show the player a dialog.
    virtual void Authenticate(Callback callback) = 0;
    virtual void ManuallyAuthenticate(Callback callback) = 0;
    virtual void SetWebClientId(const std::string &clientId) = 0;
    virtual void RequestServerSideAccess(bool forceRefreshToken, CodeCallback callback) = 0;

    virtual void ShowAchievementsUI() = 0;
    virtual void LoadAchievements(Delegate<void(const PlatformAchievements &)> callback) = 0;
    virtual void LoadAchievementDescriptions(ICrossPlayPlatform::DescriptionsCallback callback) = 0;
    virtual void ReportProgress(const std::string &achievementId, double progress, Callback callback) = 0;
    virtual void ShowLeaderboardUI() = 0;
    virtual void LoadScores(const ScoreQuery &query, Delegate<void(const std::optional<ScoreData> &)> callback) = 0;
    virtual void ReportScore(int64_t score, const std::string &leaderboardId, Callback callback) = 0;

    virtual void RecordEvent(const std::string &eventName, const Dictionary &properties) = 0;
    virtual void RequestEventsUpload() = 0;
};

enum class GooglePlayGamesAuthState : int32_t { Unknown, SignedIn, SignedOut };

// Passes calls to the native side, and knows whether the player is signed in there.
struct GooglePlayGames {
    using Callback = IPlayGamesSdk::Callback;

    // Throws if the program has no native side.
    static IPlayGamesSdk &Platform();
    // Whether the last attempt to sign in has succeeded. Unknown until the first one is answered.
    static GooglePlayGamesAuthState AuthState();
    static void SetAuthState(bool signedIn);

    // Signs in without showing the player a dialog.
    static void Initialize(Callback callback = {});
    static void SignIn(Callback callback);
    static void RequestServerSideAccess(const std::string &oauthClientId, IPlayGamesSdk::CodeCallback callback,
                                        bool forceRefreshToken);

    static void ShowAchievementsUI() { Platform().ShowAchievementsUI(); }
    static void LoadAchievements(ICrossPlayPlatform::AchievementsCallback callback);
    static std::optional<std::vector<Achievement>> MapAchievements(const IPlayGamesSdk::PlatformAchievements &given);
    static void ReportAchievementProgress(const std::string &achievementId, double progress, Callback callback) {
        Platform().ReportProgress(achievementId, progress, callback);
    }

    static void ShowLeaderboardUI() { Platform().ShowLeaderboardUI(); }
    static void LoadScoreForLocalPlayer(const std::string &leaderboardId, ICrossPlayPlatform::ScoreCallback callback);
    static void ReportScore(int64_t score, const std::string &leaderboardId, Callback callback) {
        Platform().ReportScore(score, leaderboardId, callback);
    }

    // Throws an ArgumentError, and records nothing, if a property is no number, bool or text.
    static void RecordGameStatsEvent(const std::string &eventName, const Dictionary &properties);
    static void RequestGameStatsUpload();
};

}
