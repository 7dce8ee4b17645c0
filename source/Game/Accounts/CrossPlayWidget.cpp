/*
 * Builds a debug menu page with one group of buttons for signing in and looking at achievements,
 * and one for statistics. Some buttons go through the manager and so obey its checks, while others
 * call the platform directly, past the game's configuration. Answers come in callbacks that write
 * to the console or open a popup. The lines of the manager's own debug log close the page.
 */
#include "Game/Accounts/CrossPlayManager.h"
#include "Game/Accounts/SignIn/SignInButtons.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Hostside/Device/Platform.h"
#include "Hostside/Frames/Console.h"

// A debug page for the phone's game platform, whose answers are logged.
namespace Tarrowby {

using namespace Norvex;

namespace {

// Logs the title, in which {0} stands for the number of items, and the items. A missing answer counts as no items.
template <typename Item>
void LogAll(std::string_view title, const std::optional<std::vector<Item>> &items) {
    const std::vector<Item> all = items.value_or(std::vector<Item>());
    // With three items, "Achievements Loaded: {0}" becomes "Achievements Loaded: 3".
    Console::Log(Format(title, all.size()));
    for (const Item &item : all)
        Console::Log(item.ToString());
}

void LogAuthStatus() { Console::Log(Format("Social auth status: {0}", CrossPlay::LocalUser().authenticated())); }

// Signs in to the platform directly, which doesn't enable the game's own cross-play features.
void OnAuthenticateClicked() {
    // Logged here and again in the callback, so the console shows the status before and after the
    // attempt.
    LogAuthStatus();
    CrossPlay::LocalUser().Authenticate([](bool isSignedIn) {
        Console::Log(Format("Authentication Success: {0}", isSignedIn));
        LogAuthStatus();
        if (!isSignedIn)
            return;
        // Both lists are logged under the same title, so only their items tell achievements from
        // descriptions.
        CrossPlay::LoadAchievements([](const auto &loaded) { LogAll("Achievements Loaded: {0}", loaded); });
        CrossPlay::LoadAchievementDescriptions([](const auto &loaded) { LogAll("Achievements Loaded: {0}", loaded); });
    });
}

void OnLoadAchievementsClicked() {
    CrossPlay::LoadAchievements(
        [](const auto &loaded) { LogAll("CrossPlay.LoadAchievements: {0} achievements loaded", loaded); });
}

// Both calls to the manager return without effect while it isn't signed in, but the console line
// below is written all the same.
void OnRecordSampleGameStatsClicked(CrossPlayManager &manager) {
    manager.RecordGameStatsEvent("debugSampleEvent", [](GameStats::Builder &event) {
        event.AddProperty("source", "CrossPlayWidget").AddProperty("timestamp", DateTime::UtcNow().UnixSeconds());
    });
    manager.UploadGameStats();
    Console::Log("Recorded sample Game Stats event and requested upload. Event must match a Play Console schema or it "
                 "will be rejected.");
}

}

MENU_TOOL(CrossPlayWidget, "Default/CrossPlay") {
    // On the web the page consists of this one text, and the return keeps the buttons off it.
    if (Platform::IsWeb) {
        page.Text("CrossPlay not supported on this platform");
        return;
    }
    const auto manager = page.First<CrossPlayManager>();
    const auto signIn = manager.AddChildBox("Authentication");
    signIn.Button("Force Enable Config and Authenticate", &CrossPlayManager::ForceEnableAndAuthenticate);
    signIn.Button("Authenticate (does not enable CrossPlay features or change config)", &OnAuthenticateClicked);
    signIn.Button("Show Leaderboards", &CrossPlay::ShowLeaderboardUI);
    signIn.Button("Show Achievements", &CrossPlay::ShowAchievementsUI);
    // The page is captured by value, here and in the inner callback, because both run after this
    // function has returned.
    signIn.Button("Request Server Side Access", [page] {
        CrossPlay::RequestServerSideAccess(GoogleClientId::Id(), [page](const ServerSideAccessResponse &answer) {
            // Tells only whether a token came, and keeps the token itself off the screen.
            page.ShowModalScrollableTextPopup(
                "Request Server Side Access Result",
                Format("Result: {0}\nAccess token: {1}", answer.Result, answer.Token.empty() ? "absent" : "present"));
        });
    });
    signIn.Button("Load and Log Achievements", &OnLoadAchievementsClicked);

    const auto statistics = manager.AddChildBox("Game Stats");
    statistics.Button("Record Sample Event + Upload", &OnRecordSampleGameStatsClicked);
    statistics.Button("Upload Pending Game Stats", &CrossPlayManager::UploadGameStats);
    // The manager may be absent, and then there is no log to read. The lines are those present
    // when this code runs.
    if (manager.Get())
        for (const std::string &line : manager.Get()->DebugLog())
            page.Text(line);
}

}
