/*
 * Connects the game's calls for achievements, leaderboards, sign-in and statistics to Google Play
 * Games. The calls of CrossPlay go through one process-wide platform object, whose constructor
 * initializes Google Play Games and whose methods pass arguments and callbacks on. GameStats talks
 * to GooglePlayGames directly: a Builder collects the properties of an event, Record hands it
 * over, and Upload separately requests the sending.
 */
#include "Engine/Social/CrossPlay.h"

#include "Engine/Social/GooglePlayGames.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"

namespace Norvex {

namespace {

class CrossPlayAndroidUser final : public ICrossPlayLocalUser {
public:
    // Reads the state anew at each call, so the result follows later sign-ins and sign-outs.
    bool authenticated() const override { return GooglePlayGames::AuthState() == GooglePlayGamesAuthState::SignedIn; }
    void Authenticate(Delegate<void(bool)> callback) override { GooglePlayGames::SignIn(callback); }
};

class CrossPlayAndroid final : public ICrossPlayPlatform {
public:
    // Runs when the process-wide object below is built, which ties the initialization to the first
    // call of Platform().
    CrossPlayAndroid() { GooglePlayGames::Initialize(); }

    ICrossPlayLocalUser &LocalUser() override { return localUser; }
    void ShowAchievementsUI() override { GooglePlayGames::ShowAchievementsUI(); }
    void LoadAchievements(AchievementsCallback callback) override { GooglePlayGames::LoadAchievements(callback); }
    void LoadAchievementDescriptions(DescriptionsCallback callback) override {
        GooglePlayGames::Platform().LoadAchievementDescriptions(callback);
    }
    void ReportProgress(const std::string &achievementId, double progress, Callback callback) override {
        GooglePlayGames::ReportAchievementProgress(achievementId, progress, callback);
    }
    // This platform can't reset achievements.
    void ResetAchievements() override {}
    void ShowLeaderboardUI() override { GooglePlayGames::ShowLeaderboardUI(); }
    void LoadScoreForLocalPlayer(const std::string &leaderboardId, ScoreCallback callback) override {
        GooglePlayGames::LoadScoreForLocalPlayer(leaderboardId, callback);
    }
    void ReportScore(int64_t score, const std::string &leaderboardId, Callback callback) override {
        GooglePlayGames::ReportScore(score, leaderboardId, callback);
    }

private:
    CrossPlayAndroidUser localUser;
};
constinit ProcessWide<CrossPlayAndroid> crossPlayAndroid;

}

std::string Achievement::ToString() const {
    return Format("Id: [{0}], PercentCompleted: {1}, Completed: {2}, Hidden: {3}", Id, PercentCompleted, Completed,
                  Hidden);
}

std::string AchievementDescription::ToString() const { return Format("Id: [{0}], Title: {1}", Id, Title); }

// Only Result and Token are filled in; the other members keep their defaults. Success depends on
// whether a token was delivered at all, so nullopt gives a Result of false.
ServerSideAccessResponse ServerSideAccessResponse::FromGoogleResponse(const std::optional<std::string> &token) {
    return {.Result = token.has_value(), .Token = token.value_or("")};
}

// The token shows up only as "present" or "absent", which is enough to tell a missing one from the
// log.
std::string ServerSideAccessResponse::ToString() const {
    return Format("Result: [{0}], Url: {1}, Sig: {2}, Salt: {3}, Timestamp: {4}, Token: {5}", Result, Url, Sig, Salt,
                  Timestamp, Token.empty() ? "absent" : "present");
}

ICrossPlayPlatform &CrossPlay::Platform() { return crossPlayAndroid.Get(); }

void CrossPlay::RequestServerSideAccess(const std::string &googleOauthClientId,
                                        Delegate<void(const ServerSideAccessResponse &)> callback) {
    // Called for its side effect only: it makes sure that Google Play Games has been initialized
    // before the request below.
    Platform();
    // Holds a copy of the callback, since the answer may come after this function has returned.
    const auto onCode = [callback](const std::optional<std::string> &code) {
        callback(ServerSideAccessResponse::FromGoogleResponse(code));
    };
    GooglePlayGames::RequestServerSideAccess(googleOauthClientId, onCode, true);
}

GameStats::Builder::Builder(std::string name) : eventName(std::move(name)) {
    // Checks the member, because the parameter has already been moved from at this point.
    if (eventName.empty())
        throw ArgumentError("eventName cannot be null or empty");
}

// All overloads of AddProperty end here. Returning the builder lets calls be chained, as
// RecordProgressUpdate does.
GameStats::Builder &GameStats::Builder::Set(std::string_view key, const Value &value) {
    properties.Set(key, value);
    return *this;
}

void GameStats::Record(const Builder &builder) {
    GooglePlayGames::RecordGameStatsEvent(builder.EventName(), builder.Properties());
}

void GameStats::Record(const std::string &eventName, const Configure &configure) {
    Builder builder(eventName);
    configure(builder);
    Record(builder);
}

// A progress of 40 records the event "progressUpdate" with currentProgress set to 40. The property
// is added first, so additionalProperties can still replace it by using the same key. Capturing by
// reference works because Record runs the function before it returns.
void GameStats::RecordProgressUpdate(int32_t currentProgress, const Configure &additionalProperties) {
    Record("progressUpdate",
           [&](Builder &builder) { additionalProperties(builder.AddProperty("currentProgress", currentProgress)); });
}

void GameStats::Upload() { GooglePlayGames::RequestGameStatsUpload(); }

}
