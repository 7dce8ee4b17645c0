/*
 * Passes sign-in, achievement, leaderboard and statistics calls to the native side, and converts
 * its answers into the types of CrossPlay. The native object and the last known sign-in state are
 * kept together for the whole process. Initialize and SignIn wrap the caller's callback so that
 * each answer updates this state first. Here only the two statistics calls depend on it, and they
 * are skipped unless the player is signed in; the others reach the native side in any state.
 */
#include "Engine/Social/GooglePlayGames.h"

#include "Engine/Native/FindPlugin.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

namespace {

// The pointer may be null. AuthState() and SetAuthState() work even then, while Platform() throws.
struct OpenedPlayGames {
    std::shared_ptr<IPlayGamesSdk> sdk = FindPlugin<IPlayGamesSdk>();
    GooglePlayGamesAuthState authState = GooglePlayGamesAuthState::Unknown;
};
constinit ProcessWide<OpenedPlayGames> openedPlayGames;

IPlayGamesSdk::Callback NotingAuthState(const IPlayGamesSdk::Callback &callback) {
    return [callback](bool isSignedIn) {
        // Noted before the callback runs, so the caller can record statistics from inside it.
        GooglePlayGames::SetAuthState(isSignedIn);
        callback(isSignedIn);
    };
}

// Unknown counts as not signed in. Calls made before the first sign-in is answered are therefore
// dropped with a warning, not kept for later.
bool IsSignedInFor(std::string_view operation) {
    if (GooglePlayGames::AuthState() == GooglePlayGamesAuthState::SignedIn)
        return true;
    Console::Warning(Format("GooglePlayGames.{0}: skipped (not signed in).", operation));
    return false;
}

// Brings a property into a type that RecordEvent is given: a float such as 0.5f becomes the double
// 0.5, while the other permitted types pass unchanged. Null and anything else, such as a nested
// dictionary, throws.
Value StatsProperty(std::string_view key, const Value &value) {
    if (value.IsNull())
        throw ArgumentError(Format("Game Stats property '{0}' cannot be null.", key));
    if (value.Is<float>())
        return double(value.Get<float>());
    if (value.Is<int32_t>() || value.Is<int64_t>() || value.Is<double>() || value.Is<bool>() || value.IsText())
        return value;
    throw ArgumentError(
        Format("Unsupported Game Stats property type for '{0}': {1}. Use int, long, float, double, bool, or string.",
               key, Foundation::Detail::KindName(value.Kind())));
}

}

IPlayGamesSdk &GooglePlayGames::Platform() { return Require(openedPlayGames.Get().sdk, "game platform"); }

GooglePlayGamesAuthState GooglePlayGames::AuthState() { return openedPlayGames.Get().authState; }

void GooglePlayGames::SetAuthState(bool signedIn) {
    using enum GooglePlayGamesAuthState;
    openedPlayGames.Get().authState = signedIn ? SignedIn : SignedOut;
}

void GooglePlayGames::Initialize(Callback callback) {
    Platform().Activate();
    Platform().Authenticate(NotingAuthState(callback));
}

void GooglePlayGames::SignIn(Callback callback) { Platform().ManuallyAuthenticate(NotingAuthState(callback)); }

void GooglePlayGames::RequestServerSideAccess(const std::string &oauthClientId, IPlayGamesSdk::CodeCallback callback,
                                              bool forceRefreshToken) {
    // An empty id leaves the client id as it was. A given one must be set first, because the
    // request itself doesn't carry it.
    if (!oauthClientId.empty())
        Platform().SetWebClientId(oauthClientId);
    Platform().RequestServerSideAccess(forceRefreshToken, callback);
}

void GooglePlayGames::LoadAchievements(ICrossPlayPlatform::AchievementsCallback callback) {
    Platform().LoadAchievements(
        [callback](const IPlayGamesSdk::PlatformAchievements &given) { callback(MapAchievements(given)); });
}

std::optional<std::vector<Achievement>>
GooglePlayGames::MapAchievements(const IPlayGamesSdk::PlatformAchievements &given) {
    // No answer stays distinct from an empty list, so the caller can tell a failure from a player
    // without achievements.
    if (!given)
        return std::nullopt;
    std::vector<Achievement> mapped;
    for (const IPlayGamesSdk::PlatformAchievement &each : *given)
        mapped.push_back({each.id, each.percentCompleted, each.completed, each.hidden, each.lastReportedDate});
    return mapped;
}

void GooglePlayGames::LoadScoreForLocalPlayer(const std::string &leaderboardId,
                                              ICrossPlayPlatform::ScoreCallback callback) {
    const auto onScores = [leaderboardId, callback](const std::optional<IPlayGamesSdk::ScoreData> &answer) {
        // A missing answer becomes a default ScoreData, which is not valid and so counts as a
        // failure. Success also needs a score to be present: a stored score of 0 gives true and 0,
        // while no score gives false and 0.
        const IPlayGamesSdk::ScoreData data = answer.value_or(IPlayGamesSdk::ScoreData());
        callback(data.valid && data.playerScore, leaderboardId, data.playerScore.value_or(0));
    };
    // Only the player's own score is read from the answer, so one row is enough.
    Platform().LoadScores(
        {.leaderboardId = leaderboardId, .isCentredOnPlayer = true, .rows = 1, .isPublic = true, .isOfAllTime = true},
        onScores);
}

void GooglePlayGames::RecordGameStatsEvent(const std::string &eventName, const Dictionary &properties) {
    // Checked before the properties are, so an unsupported property throws only while the player
    // is signed in.
    if (!IsSignedInFor("RecordGameStatsEvent"))
        return;
    // Every property is converted into this new dictionary before anything is sent, so a bad one
    // stops the whole event, and the caller's dictionary stays unchanged. Null properties are
    // treated as none.
    const Dictionary checked;
    for (const auto &[key, value] : properties ? properties : Dictionary())
        checked.Set(key, StatsProperty(key, value));
    Platform().RecordEvent(eventName, checked);
}

void GooglePlayGames::RequestGameStatsUpload() {
    if (IsSignedInFor("RequestGameStatsUpload"))
        Platform().RequestEventsUpload();
}

}
