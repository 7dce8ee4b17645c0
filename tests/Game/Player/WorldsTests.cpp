#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Events/WorldEvents.h"
#include "Game/LiveEvents/FakeFeatures.h"
#include "Game/LiveEvents/IEventControllers.h"
#include "Game/LiveEvents/SuperRainbowCake/ISuperRainbowCakeQuestModel.h"
#include "Game/Player/PlayerFixture.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/Stats.h"
#include "Game/Player/Worlds/EventStateCleanUpUtil.h"
#include "Game/Player/Worlds/SuperRainbowCake.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Json.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using testing::ElementsAre;

struct WorldsTest : PlayerTest {
    ILevelProgressionManager &Progression() { return Get<ILevelProgressionManager>(); }
    template <typename Quest>
    Quest &Running() {
        const auto quest = std::make_shared<Quest>();
        ProvideModel<Norvex::IQuestModelManager>(quest);
        return *quest;
    }
};

struct WalkOfThreeLevels : EventOfAllFamilies {
    int32_t LevelCount() const override { return 3; }
    int32_t UnlockedLevel() const override { return unlocked; }
    void SetUnlockedLevel(int32_t value) override { unlocked = value; }
    int32_t unlocked = 1;
};

struct CakeEvent : FakeEventModel, ISuperRainbowCakeQuestModel {
    bool IsPortalActive() const override { return isOpen; }
    bool IsPortalActiveWorldAgnostic() const override { return isOpen; }
    bool WillLoseProgressOnLoss() const override { return isOpen; }
    bool CanShowFtueOnPreLevelPopup() override { return false; }
    bool CanShowPortalCloseOnMapEntry() override { return false; }
    bool CanShowUnlockOnMapEntry() override { return false; }
    bool isOpen = false;
};

struct CompetitionsThatAnswer : IPVPController {
    void Check() override {}
    void UpdateScore() override {}
    void GetEvents(Delegate<void(const Dictionary &)> onSuccess) override {
        onSuccess({{"events", Dictionary{{"running", Dictionary()}}}});
    }
};

TEST_F(WorldsTest, WhoHasWonTheLastLevelGoesOnWhenMoreEpisodesOpen) {
    const auto openEpisodes = [](int count) {
        Services::Config()->Get<GameConfig>()->FromObject(Dictionary{{"maxEpisodes", count}});
    };
    openEpisodes(1);
    const int32_t last = Player().MaxLevel();
    Player().SetUnlockedLevel(last);
    Win(last, 3, 9000);
    openEpisodes(2);
    Win(last, 1, 2000);
    EXPECT_THAT((std::vector{Player().UnlockedLevel(), Get<Levels>()[last].Score(), Get<Stats>().BeatenLevels()}),
                ElementsAre(last + 1, 9000, 1));
}

TEST_F(WorldsTest, BehindTheLastLevelTheRainbowRunKeepsBooksOfItsOwn) {
    Services::Config()->Get<LevelMappingConfig>()->RainbowRunProgression = {{"1", "first"}, {"2", "second"}};
    Player().SetUnlockedLevel(Player().MaxLevel());
    Progression().Reset();
    EXPECT_EQ(Progression().Type(), WorldType::DEFAULT);
    Win(Player().MaxLevel(), 1, 100);
    Progression().Reset();
    ASSERT_EQ(Progression().Type(), WorldType::RAINBOW_RUN);

    for (int level = 1; level <= 22; level++)
        Win(level, 2, 500);
    EXPECT_EQ(Progression().GetLevelBundleMapping(23), "first");
    EXPECT_EQ(Get<Levels>()[22].Score(), 0);
    Restart();
    RainbowRun &run = Get<RainbowRun>();
    EXPECT_THAT((std::vector{run.UnlockedLevel(), run.Levels()[2].Score(), run.Levels()[3].Score()}),
                ElementsAre(23, 0, 500));
}

TEST_F(WorldsTest, ASideWorldsProgressIsItsQuestsAndEarnsNoStars) {
    Facts::Are("");
    const WalkOfThreeLevels &walk = Running<WalkOfThreeLevels>();
    Progression().SwitchModel(WorldType::BISCANE_WALK, false, false);
    EXPECT_EQ(Progression().MaxLevel(), 1) << "the quest is chosen when the player sets out";
    IslandTransitionStartEvent setOut;
    setOut.NewWorldType = WorldType::BISCANE_WALK;
    Services::Event()->Dispatch(setOut);

    for (int level = 1; level <= 4; level++)
        Win(level, 3, 500);
    EXPECT_THAT(
        (std::vector{walk.unlocked, Player().UnlockedLevel(), Get<Stats>().Stars(), Get<Levels>()[1].Attempts()}),
        ElementsAre(4, 1, 0, 0));
}

TEST_F(WorldsTest, WinsAtTheOpenPortalMakeAStreak) {
    CakeEvent &event = Running<CakeEvent>();
    SuperRainbowCake &cake = Get<SuperRainbowCake>();
    for (const int wins : {1, 0, 3}) {
        Win(1, 1, 100);
        EXPECT_EQ(cake.CurrentWinStreak(), -1);
        event.isOpen = true;
        Services::Event()->Dispatch<SRCPortalOpenedEvent>();
        for (int win = 0; win < wins; win++)
            Win(1, 1, 100);
        event.isOpen = false;
        Services::Event()->Dispatch<SRCPortalClosedEvent>();
    }
    EXPECT_THAT(cake.PreviousWinStreaks(), ElementsAre(3, 0, 1));
    EXPECT_FLOAT_EQ(cake.AverageWinStreak(), 1.33f);
}

TEST_F(WorldsTest, OnlyEventsThatAreOverLeaveTheState) {
    Services::Container().BindInstance<IPVPController>(std::make_shared<CompetitionsThatAnswer>());
    State().Set("quests", Json::Parse(R"({"known": {"state": 0}, "dropped": {"state": 0}, "begun": {"state": 2},
                                          "rewarded": {"state": 5}, "expired": {"state": 6}})"));
    const auto begun = [](int days) {
        return Dictionary{{"activateTime", Norvex::DateTimeUtil::GetUnixTime() - days * 86400}};
    };
    State().Set("pvp", Dictionary{{"old", begun(29)}, {"recent", begun(27)}, {"running", begun(29)}});
    const auto kept = [&](const char *key) {
        return StoredKeysOf(Norvex::UntypedDictionaryHelper::GetSubDictionary(State(), key, false));
    };

    EventStateCleanUpUtil::CleanQuests();
    EXPECT_EQ(kept("quests").size(), 5u) << "without the backend's list nothing is known";
    Services::Client()->Config().Set("__gs", Json::Parse(R"({"quests": {"known": {}}})"));
    EventStateCleanUpUtil::CleanQuests();
    EventStateCleanUpUtil::CleanPVP();
    EXPECT_THAT(kept("quests"), testing::UnorderedElementsAre("known", "begun"));
    EXPECT_THAT(kept("pvp"), testing::UnorderedElementsAre("recent", "running"));
}

}
}
