/*
 * Starts the game in earnest and checks what a launch leaves behind, above all the player's saved
 * state. NextStartTest ends the running game, changes its files while nothing runs, and launches
 * again. The tests for damaged, old and unwritable saves build on this: they win a level, restart,
 * and compare the unlocked level. A restart returns the errors of the run that it ended, so a test
 * reads the errors of a launch with the restart after it.
 */
#include "Game/GameFixture.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/State/DeviceLocalStore.h"
#include "Engine/State/FileStoreV3.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "GameServices/Client.h"
#include "GameServices/GS.h"
#include "GameServices/currency/Wallet.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/system/SystemServices.h"

namespace Tarrowby {

using namespace Norvex;
using Kelvane::CommonSdk::LoggerManager;
using testing::HasSubstr;

namespace {

// Restarts the game with the files that its last run has left.
struct NextStartTest : GameTest {
    ~NextStartTest() override { End(); }

    // Quitting comes first, as the services save and hear of the end then. The reset throws them
    // away afterwards.
    void End() {
        Stage::Current().Quit();
        ResetProcessState();
    }
    // Ends the game, and launches it again with the changed files. Returns the errors that were reported before.
    std::vector<std::string> Restart(const Action &changeFiles = {}) {
        End();
        // The files have to change between the two runs: before, the quitting game could write
        // over them, and later the launch would have read them already.
        changeFiles();
        // Taken after End(), so errors from quitting are included. The first call returns an empty
        // list, since the handler below has not listened to the run before it.
        const std::vector<std::string> reported = std::exchange(errors, {});
        // The handler and the frame step are added for each run, before the launch, so that they
        // also notice what happens during it.
        Console::AddHandler([this](const ConsoleEntry &entry) {
            if (entry.kind != ConsoleKind::Log && entry.kind != ConsoleKind::Warning)
                errors.push_back(entry.text);
        });
        messages = 0;
        FrameLoop::Current().AddStep(FramePhase::Input, [this] { ReadMessage(); });
        Launch();
        return reported;
    }
    // Closes the message if there is one, as the game waits for that.
    void ReadMessage() {
        // The step already runs during the launch, when there may be no popup service yet.
        const IPopupService *popups = FindService<IPopupService>();
        AbstractPopup *popup = popups ? popups->CurrentPopup() : nullptr;
        // A popup that is still opening or already closing is left alone. Otherwise one message
        // would be answered and counted in several frames.
        if (popup && popup->Config()->type == CanvasViewType::BASIC_MESSAGE && popup->IsShowing() && !popup->Hiding()) {
            ++messages;
            popup->Affirmative();
        }
    }
    // Wins the level that the player has come to, and returns its number.
    int32_t Win() {
        Play();
        // Read before the win, which unlocks the next level.
        const int32_t level = ServiceRef<ILevelDataPayload>()->CurrentLevel();
        Services::Event()->Dispatch<MatchGame::QuickWinLevel>();
        Answer(CanvasViewType::WIN_LEVEL, false);
        Step(2);
        return level;
    }

    // The folder in which the game keeps its state. Tests may remove it or put a file in its place
    // between two runs.
    const std::filesystem::path store = FileStoreV3::FolderIn(Folders::PersistentData());
    int32_t messages = 0;

private:
    // Filled by the console handler of the current run and emptied by Restart().
    std::vector<std::string> errors;
};

// Each parameter is the name of a file that stores the player's state, and the state's key in it. The second file is
// from before the game went online.
struct DamagedStateTest : NextStartTest, testing::WithParamInterface<std::pair<std::string, std::string>> {};
INSTANTIATE_TEST_SUITE_P(Entries, DamagedStateTest,
                         testing::Values(std::pair("gs.state.LocalState", R"("s")"),
                                         std::pair("LocalClient", R"("state")")));

}

TEST_F(GameTest, TheLaunchEndsOnTheMapAlsoAfterARestartWithinTheApp) {
    for (int launch = 1; launch <= 2; ++launch) {
        EXPECT_EQ(DeviceLocalStore::LaunchCount(), launch);
        EXPECT_FALSE(LoggerManager::GetLogger("audit.currency").IsWarnEnabled()) << "Players see errors only";
        EXPECT_EQ(SceneObject::Find("Splash"), nullptr);
        EXPECT_EQ(SceneObject::Find("TitleScreen(Clone)"), nullptr);

        // The object of the root context goes before the context is reset, and then the game
        // launches in the same process. The launch count must go up by one all the same.
        DestroyImmediate(RootProjectContext::Instance()->Host());
        RootProjectContext::Reset();
        Launch();
    }
}

TEST_F(GameTest, TimesAreToldInTheGamesOwnWords) {
    using namespace TimeFormatTranslation;
    for (const std::string_view key :
         {EXPIRED_TRANSLATION_KEY, DAYS_LEFT_TRANSLATION_KEY, HOURS_LEFT_TRANSLATION_KEY, MINUTES_LEFT_TRANSLATION_KEY,
          SECONDS_LEFT_TRANSLATION_KEY, MINUTE_ABBREVIATION_TRANSLATION_KEY, DAY_ABBREVIATION_TRANSLATION_KEY,
          HOUR_ABBREVIATION_TRANSLATION_KEY, MINUTE_NON_ABBREVIATION_TRANSLATION_KEY,
          HOUR_NON_ABBREVIATION_TRANSLATION_KEY, STD_DAY_ABBREVIATION, STD_HOUR_ABBREVIATION, STD_MINUNTE_ABBREVIATION,
          STD_SECOND_ABBREVIATION, STD_ENDED, X_DAYS, ONE_DAY, UNDER_A_DAY})
        EXPECT_NE(Services::Translation()->Translate(key), key);
    // 90,000 seconds are a day of 86,400 and an hour of 3,600.
    EXPECT_EQ(TimeFormat::SecondsToStandardizedHumanReadable(90'000), "1d 1h");
    EXPECT_EQ(TimeFormat::SecondsToHumanReadable(3 * TimeFormat::DayInSeconds), "3 days left");
}

TEST_F(GameTest, TheStoreLearnsOfItsDomainsAndOfTheEnd) {
    const auto injector = gs::GS::GetInjector();
    const Dictionary &startupInfo = injector->GetService<gs::environment::Environment>().StartupInfo();
    EXPECT_EQ(Json::Stringify(startupInfo["storeDomains"]),
              R"({"former":"kelvane.example","current":"tarrowby.example"})");
    int quits = 0;
    auto &onQuit = injector->GetService<gs::system::SystemServices>().OnQuit;
    const Connection counter = onQuit.Add([&] { ++quits; });
    Stage::Current().Quit();
    EXPECT_EQ(quits, 1);
    // The handler refers to a local variable, so it must be gone before the test returns.
    onQuit.Remove(counter);
}

TEST_P(DamagedStateTest, ThePlayerPlaysOnAndKeepsWhatFollows) {
    const auto &[name, treeKey] = GetParam();
    EXPECT_EQ(Win(), 1);
    // Taken after the first win, so a game that reads this state goes on at level 2.
    const std::string saved = Json::Stringify(Services::Client()->State());
    const struct {
        std::string entry;
        std::string backup;
        int32_t level;
        bool isReported;
    } cases[] = {
        {"{$:" + saved.substr(0, saved.size() / 2), "{$:" + saved + "}", 2, false},
        {"none", "{$:" + saved + "}", 2, false},
        {"{}", "{$:" + saved + "}", 2, false},
        {"{$:", "", 1, true},
        // States of another version of the game.
        {R"({$:{"unlockedLevel":"2","levels":{},"wallet":null,"gone":[1,{}]},"!v!":99})", "", 2, false},
        {R"({$:{"unlockedLevel":-3,"levels":5,"wallet":[1],"stats":"x","inventory":7}})", "", 1, false},
    };
    for (const auto &[entry, backup, level, isReported] : cases) {
        SCOPED_TRACE(entry.substr(0, 80));
        Restart([&] {
            // Removes the other files as well, so that the game can't read its state from one that
            // the case doesn't name.
            remove_all(store);
            // The "$" stands for the state's key, quotes included: "{$:" becomes the start of an
            // object with the key "s" or "state".
            WriteFile(store / (name + ".bak"), Replace(backup, "$", treeKey));
            if (entry != "none")
                WriteFile(store / (name + ".json"), Replace(entry, "$", treeKey));
        });
        EXPECT_EQ(Win(), level);
        // Ends the run that read the damaged files, and so returns its errors. The new run shows
        // that the win after the damage was saved.
        const std::vector<std::string> errors = Restart();
        EXPECT_EQ(!errors.empty(), isReported) << testing::PrintToString(errors);
        EXPECT_EQ(Player().UnlockedLevel(), level + 1);
    }
}

TEST_F(NextStartTest, TheSaveFromBeforeTheGameWentOnlineStaysUntilTheNewOneHasBeenRead) {
    const auto leaveOldSave = [&] {
        remove_all(store);
        for (const char *file : {"LocalClient.json", "LocalClient.bak"})
            WriteFile(store / file, R"({"state":{"unlockedLevel":7,"wallet":{"SpoonBooster":{"soft":1}}},"!v!":1})");
    };
    const auto has = [&](const char *currency) { return Services::Client()->Wallet().GetCurrency(currency).Balance(); };
    // The old save can be read, but the new one can't be written.
    Restart([&] {
        leaveOldSave();
        // With something inside it, the folder can't simply be replaced by the file that the game
        // wants to write under this name.
        create_directories(store / "gs.state.LocalState.new" / "in the way");
    });
    EXPECT_EQ(Player().UnlockedLevel(), 7);
    Restart([&] { remove_all(store / "gs.state.LocalState.new"); });
    EXPECT_EQ(Win(), 7);
    // The new save is written by now but has not been read by any launch, so the old one must
    // stay.
    EXPECT_TRUE(exists(store / "LocalClient.json"));

    Restart();
    EXPECT_EQ(Player().UnlockedLevel(), 8);
    // The wallet of the old save has come along. The other booster isn't in that save, and the
    // player has three of it.
    EXPECT_EQ(has("SpoonBooster"), 1);
    EXPECT_EQ(has("OvenMittBooster"), 3);
    EXPECT_FALSE(exists(store / "LocalClient.json") || exists(store / "LocalClient.bak"));

    Restart([&] {
        leaveOldSave();
        // With this file in the folder, the old save isn't taken over and the player begins at
        // level 1.
        WriteFile(store / "__resetSentry.json", "true");
    });
    EXPECT_EQ(Player().UnlockedLevel(), 1);
}

TEST_F(NextStartTest, WithoutRoomForTheStateTheGameGoesOnAndSavesItLater) {
    Restart([&] {
        remove_all(store);
        // No folder can be made in place of this file.
        WriteFile(store, "");
    });
    // The player sees only one message about the failure.
    EXPECT_EQ(messages, 1);
    // Both wins happen while nothing can be saved, so until the file is gone the progress exists
    // in memory alone.
    EXPECT_EQ(Win(), 1);
    EXPECT_EQ(Win(), 2);
    // In the background, the state is written without delay.
    Stage::Current().SetPaused(true);
    // The file goes before Restart() ends the game, so that the state can be saved then. Levels 1
    // and 2 are won, which makes 3 the next one, and the failure was reported once.
    remove(store);
    EXPECT_THAT(Restart(), testing::ElementsAre(HasSubstr("Unable to write to store")));
    EXPECT_EQ(Player().UnlockedLevel(), 3);
}

}
