/*
 * Launches the game twice on one data folder and plays each launch up to the click on the title's
 * play button. The folder is emptied once before the loop, so the launch count starts at 1 and
 * reaches 2 because the data outlives the restart. Between launches the process stays the same, so
 * global state has to be taken down by hand.
 */
#include "CommonSdk/Logging/LoggerManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/State/DeviceLocalStore.h"
#include "Game/Launch/LaunchEvents.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"

#include <filesystem>

namespace Tarrowby {

using namespace Norvex;
using Kelvane::CommonSdk::LoggerManager;

TEST_F(StageTest, TheGameStartsWithItsTitleScreenAndDoesSoAgainAfterARestart) {
    const auto data = std::filesystem::path(testing::TempDir()) / "TarrowbyLaunch";
    std::filesystem::remove_all(data);
    Folders::SetRoot(data);
    Stage::Current().SetSceneOrder({"Start"});
    for (int launch = 1; launch <= 2; ++launch) {
        Stage::Current().LoadScene(0);
        Step(60);
        EXPECT_EQ(DeviceLocalStore::LaunchCount(), launch);
        EXPECT_FALSE(LoggerManager::GetLogger("audit.currency").IsWarnEnabled()) << "Players see errors only";
        EXPECT_EQ(SceneObject::Find("Splash"), nullptr);
        const SceneObject *play = SceneObject::Find("TitleScreen(Clone)/Play");
        ASSERT_NE(play, nullptr);
        int clicks = 0;
        Services::Event()->AddEventHandler<TitlePlayButtonClicked>([&] { ++clicks; });
        play->GetComponent<Button>()->Click();
        EXPECT_EQ(clicks, 1);

        // Takes the place of ending the process: without removing the project's root, the old
        // title and the remembered context, the second launch would meet leftovers of the first.
        DestroyImmediate(RootProjectContext::Instance()->Host());
        DestroyImmediate(SceneObject::Find("TitleScreen(Clone)"));
        RootProjectContext::Reset();
    }
    std::filesystem::remove_all(data);
}

}
