/*
 * Runs the soak tester widget inside a running game and checks which levels it plays, what it
 * reports and that the game's state comes back afterwards. The fixture instantiates the widget,
 * waits until it is inactive and keeps pointers to it and to its runner. A test sets options,
 * calls Start and steps frames while the session runs. Results come from the tab-separated
 * summary, and texts from StateOfGame are compared across the session.
 */
#include "Game/GameFixture.h"
#include "Game/LevelNumbers.h"
#include "LevelEditor/DeviceSoak/SoakTesterDebugWidget.h"
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers_SoakTester.h"

#include "BoardPowers/PowerEvents.h"
#include "Foundation/Text.h"
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace LevelEditor {
namespace {

using SoakStatus = SoakTesterDebugWidget::SoakStatus;
using SoakType = SoakTesterDebugWidget::SessionType;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

// The soak tester by itself, without the debug canvas from which testers open it. The game is on the map.
struct SoakTesterOnDeviceTest : Tarrowby::GameTest {
    SoakTesterOnDeviceTest() {
        Norvex::Services::Config()->Get<Tarrowby::CRMConfig>()->enabled = true;
        // The scale, the switch above and the unlocked level are all part of StateOfGame, so a
        // session that fails to put one back shows up as a changed text.
        FrameTime::SetScale(2);
        Player().SetUnlockedLevel(8);
        tester = Instantiate(ContentLoader::Current().Load<SceneObject>("pexlar/SoakTesterOnDevice"))
                     ->GetComponent<SoakTesterDebugWidget>();
        tester->Host()->SetActive(true);
        StepUntil(SoakStatus::Inactive);
        runner = tester->GetComponent<SoakTesterPlayerDevice>();
    }

    void StepUntil(SoakStatus status) {
        // Gives up after 12,000 steps of 50 ms, which is 600 seconds, and the assertion below then
        // reports the status that was reached.
        for (int frame = 0; frame < 12'000 && tester->Status() != status; ++frame)
            Step(1, TimeSpan::FromMilliseconds(50));
        ASSERT_EQ(tester->Status(), status);
    }
    void Start(SoakType type, const std::string &levels) {
        tester->OnChangeSessionType(type);
        tester->OnSearchStringChanged(levels);
        tester->OnStartSoakTest();
    }
    // The second column of the summary.
    std::vector<std::string> Results() const {
        std::vector<std::string> results;
        for (const std::string &line : Split(tester->Summary(), '\n')) {
            // A line needs at least three cells to count. The head of the table passes too, so its
            // title Mapped Level is the first result, while an empty last line is dropped.
            const std::vector<std::string> cells = Split(line, '\t');
            if (cells.size() > 2)
                results.push_back(cells[1]);
        }
        return results;
    }
    std::string StateOfGame() {
        return Format("{0} {1} {2} {3} {4}", FrameTime::Scale(),
                      Norvex::ServiceRef<Norvex::ITutorialManager>()->Enabled(),
                      Tarrowby::SwapBlockController::ENABLE_DETECTION(),
                      Norvex::Services::Config()->Get<Tarrowby::CRMConfig>()->enabled, Player().UnlockedLevel());
    }
    // Replaces the runner's list and returns the names in it. A refused search gives an empty
    // vector, the same as a search that matches nothing.
    std::vector<std::string> LevelsOf(const std::string &search) const {
        std::vector<std::string> names;
        if (runner->SetLevelsToPlay(search, true))
            for (const SoakTesterLevelLoadInfo &level : runner->LevelsToPlay())
                names.push_back(level.BundleName());
        return names;
    }

    SoakTesterDebugWidget *tester = nullptr;
    SoakTesterPlayerDevice *runner = nullptr;
};

}

TEST_F(SoakTesterOnDeviceTest, FindsLevelsByTheirNumbers) {
    const int32_t last = Player().MaxLevel();
    // Ranges include both ends, and one that runs backwards is empty. A range is cut at the last
    // level, yet the single number 2147483647 is kept above it. A number too large for 32 bits and
    // level 0 give nothing, and a level named twice is listed once. Play all starts with just the
    // first level.
    const std::pair<std::string, std::vector<std::string>> searches[] = {
        {"lv1d", {"001"}},
        {"lv1|lv5", {"001", "005"}},
        {"lv3 | lv3", {"003"}},
        {"lv10>lv12", {"010", "011", "012"}},
        {"lv5>lv3", {}},
        {Format("lv{0}>lv999999", last), {Format("{0:D3}", last)}},
        {"lv99999999999|lv0", {}},
        {"lv2147483647", {"2147483647"}},
        {"LV12|spoon", {}},
        {"epid1|epid0", {"001", "002", "003", "004", "005"}},
        {"lv50d-new|lv2", {"002", "050-new"}},
        {"Play all", {"001"}},
    };
    for (const auto &[search, levels] : searches)
        EXPECT_EQ(LevelsOf(search), levels) << search;
    TakeErrors();
    EXPECT_EQ(LevelsOf("(lv1"), std::vector<std::string>());
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Soak Test had invalid search string!")));

    // Without a mapping, "All" means the levels on the device.
    tester->CurrentSoakTest()->tryLevelMapping = false;
    EXPECT_EQ(LevelsOf("All"), std::vector<std::string>{"001"});
    EXPECT_GT(runner->LastLevelWhenPlayingAll, LevelNumbers().size()) << "Variants count too";

    tester->CurrentSoakTest()->shuffleLevels = true;
    // With the seed fixed, both calls must give the same order. Names padded to three digits sort
    // as text just as their numbers do, so an unshuffled 001 to 020 would count as sorted.
    tester->CurrentSoakTest()->shuffleLevelSeed = 5;
    const std::vector<std::string> shuffled = LevelsOf("lv1>lv20");
    EXPECT_EQ(LevelsOf("lv1>lv20"), shuffled);
    EXPECT_FALSE(std::ranges::is_sorted(shuffled));
}

TEST_F(SoakTesterOnDeviceTest, PlaysBlindAndLeavesTheGameAsItWas) {
    const std::string before = StateOfGame();
    tester->CurrentSoakTest()->minAttemptsPerLevel = tester->CurrentSoakTest()->maxAttemptsPerLevel = 2;
    const Norvex::ServiceRef<Tarrowby::ILevelDataPayload> chosen;
    chosen->SetCurrentLevel(7);
    std::atomic<int> powersOfGame = 0;
    Norvex::Services::Event()->AddEventHandler<BoardPowers::PowerReadyEvent>([&] { ++powersOfGame; });
    Start(SoakType::BlindPlay, "lv1|lv300|lv2");
    EXPECT_NE(StateOfGame(), before);
    // Checked on each frame, since blind play of other levels must not touch the level the player
    // has chosen.
    for (; tester->Status() == SoakStatus::Playing; Step())
        ASSERT_EQ(chosen->CurrentLevel(), 7) << "The player may go on";
    EXPECT_EQ(tester->Status(), SoakStatus::Summarize);
    EXPECT_EQ(powersOfGame, 0) << "Pets act only beside it";
    EXPECT_EQ(StateOfGame(), before);
    // One head, two attempts at 001, one row for 300 because a level that fails to load isn't
    // tried again, and two attempts at 002. The order is that of the search text.
    EXPECT_THAT(Results(), ElementsAre("Mapped Level", "001", "001", "300", "002", "002"));
    EXPECT_THAT(tester->Summary(), HasSubstr("300\t300\tError Loading!\n"));
    TakeErrors();

    // Without a search text, all levels are tested. The runner's list never holds more than two of them.
    tester->CurrentSoakTest()->minAttemptsPerLevel = tester->CurrentSoakTest()->maxAttemptsPerLevel = 1;
    Start(SoakType::BlindTestLoad, "");
    size_t longest = 0;
    for (; tester->Status() == SoakStatus::Playing; Step())
        longest = std::max(longest, runner->LevelsToPlay().size());
    EXPECT_EQ(longest, 2);
    EXPECT_EQ(Results().size(), Player().MaxLevel() + 1) << "with the head of the table";
    EXPECT_EQ(StateOfGame(), before);
}

TEST_F(SoakTesterOnDeviceTest, CanBeStoppedAtAnyTime) {
    const std::string before = StateOfGame();
    for (const SoakType type : {SoakType::BlindPlay, SoakType::LivePlay}) {
        for (const int frames : {0, 1, 2, 5, 400}) {
            SCOPED_TRACE(Format("{0} {1}", int32_t(type), frames));
            // So many attempts keep the session from ending by itself within 400 frames, which the
            // check for Playing relies on.
            tester->CurrentSoakTest()->maxAttemptsPerLevel = 100'000;
            tester->CurrentSoakTest()->minAttemptsPerLevel = 100'000;
            Start(type, "lv2");
            Step(frames, TimeSpan::FromMilliseconds(50));
            ASSERT_EQ(tester->Status(), SoakStatus::Playing);
            tester->OnStopSoakTest();
            // The summary is on the clipboard as soon as the stop returns, while the status may
            // take further frames to reach Summarize.
            EXPECT_THAT(Device::Clipboard(), StartsWith("Level Number"));
            StepUntil(SoakStatus::Summarize);
            EXPECT_EQ(StateOfGame(), before);
            StepToMap();
        }
    }

    // The debug tools are locked during the test.
    Start(SoakType::BlindPlay, "lv2");
    Step(5);
    // Switching the object off ends the session at once, without a call to stop it, and puts back
    // the scale of 2 from the constructor.
    tester->Host()->SetActive(false);
    EXPECT_EQ(tester->Status(), SoakStatus::Inactive);
    EXPECT_EQ(FrameTime::Scale(), 2);
}

TEST_F(SoakTesterOnDeviceTest, TellsWhichLevelsThereAre) {
    auto *const mapping = Norvex::Services::Config()->Get<Tarrowby::LevelMappingConfig>();
    // Leaves out later episodes, whose levels may not exist yet.
    Norvex::Services::Config()->Get<Tarrowby::GameConfig>()->SetMaxEpisodes(8);
    mapping->DefaultProgression = {{"1", "lv57d"}, {"2", "levels/none"}};
    // The gap at 3 is reported as a missing index, while the key x, which is no number, adds no
    // line to the missing ones.
    mapping->RainbowRunProgression = {
        {"1", "levels/001"}, {"2", "levels/002"}, {"4", "levels/004"}, {"x", "levels/005"}};
    const std::string before = StateOfGame();
    Start(SoakType::ValidateLevelMappings, "");
    EXPECT_EQ(tester->Status(), SoakStatus::Validating);
    EXPECT_NE(StateOfGame(), before);
    StepUntil(SoakStatus::Inactive);
    EXPECT_EQ(StateOfGame(), before);
    EXPECT_THAT(tester->Summary(), StartsWith("World Type\tLevel Index\tLevel Bundle\tStatus\n"));
    std::vector<std::string> missing;
    for (const std::string &line : Split(tester->Summary(), '\n'))
        if (line.ends_with("NOT FOUND"))
            missing.push_back(line);
    EXPECT_THAT(missing, testing::UnorderedElementsAre("Default Progression\tdp2\tlevels/none\tNOT FOUND",
                                                       "Riruriz Ida\trr3\tMissing RR Idx: 3\tNOT FOUND"));
    // The short name lv57d is resolved to levels/057, and 105, which has no entry in the mapping,
    // stands for its own level.
    EXPECT_THAT(tester->Summary(), HasSubstr("Default Progression\tdp1\tlevels/057\tFOUND"));
    EXPECT_THAT(tester->Summary(), HasSubstr("Default Progression\tdp105\tlevels/105\tFOUND"));
    TakeErrors();

    // The game plays level 10 instead of level 3.
    mapping->DefaultProgression = {{"3", "levels/010"}};
    Start(SoakType::BlindTestLoad, "lv3|lv4");
    StepUntil(SoakStatus::Summarize);
    // The summary shows the level that was loaded: 010 for 3 by the mapping, and 004 for 4, which
    // has no entry.
    EXPECT_THAT(Results(), ElementsAre("Mapped Level", "010", "004"));
}

TEST_F(SoakTesterOnDeviceTest, ToolsLoadLevelsByTheirFilesOrNames) {
    std::vector<std::string> loaded;
    // A path is reduced to its identifier by dropping the leading folder and the ending. For the
    // level that doesn't exist the callback isn't called, so three requests give two entries.
    for (const std::string path : {"levels/003", "content/levels/005.json", "levels/none"})
        PexlarProjectHelpers_SoakTester::LoadLevelFuture(
            std::make_shared<SoakTesterLevelLoadInfo>(SoakTesterLevelLoadInfo{.FullPath = path}),
            [&](const Ref<MatchGame::AbstractLevelDefinition> &level) { loaded.push_back(level->Identifier()); });
    Step(10);
    EXPECT_THAT(loaded, ElementsAre("levels/003", "levels/005"));
    TakeErrors();
}

}
