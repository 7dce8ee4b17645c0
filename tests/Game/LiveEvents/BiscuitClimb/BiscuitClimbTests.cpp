/*
 * Plays a climb with two subquests, the tiers and the champions, and checks joining, winning,
 * losing, rivals, keys and the tester's page. Begin writes the quest data from the test clock's
 * present time and returns the tiers quest; Join and WinNext carry the player through a tier,
 * while Pass moves the time and has the quests checked again. Claiming a won tier leaves a key,
 * which is spent on joining the champions.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Quests/QuestFixture.h"

#include "Game/Bots/LowQualityBotProfileProvider.h"
#include "Game/KeysAsTexts.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbQuestModel.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbSubQuestModel.h"
#include "Game/Player/OtherDevice.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Foundation/FieldType.h"
#include "GameServices/data/Data.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using Streaks = std::vector<int32_t>;
using enum EventTaskState;

constexpr int64_t hour = 3'600'000;

// The climb of the game, with ten hours to join, two hours to win, and a pause of one hour after a loss.
struct BiscuitClimbTest : QuestsTest {
    BiscuitClimbTest() {
        for (const std::string model : {"BiscuitClimb", "BiscuitClimbTiers"})
            templates.push_back(
                CopyOf(*ContentLoader::Current().Load<AbstractQuestModel>("events/biscuit-climb/" + model)));
        // Reports a connection but drops the callback of Ping, so nothing here may wait for a ping
        // to be answered.
        struct Online : IConnectionService {
            bool Connected() const override { return true; }
            void Ping(StatusCallback) override {}
        };
        Services::Container().BindInstance<IConnectionService>(std::make_shared<Online>());
        Services::Container().Bind<LowQualityBotProfileProvider>();
        rewards.Add("Coins");
        rewards.Add("Spoon");
    }

    // The dropoffs go into both tiers as they are written, while the number of others is for the
    // first tier alone. The second one has six rivals whatever is passed.
    BiscaneClimbSubQuestModel &Begin(std::string_view dropoffs = "[]", int others = 0) {
        const int64_t now = clock.UnixMilliseconds();
        // This is an argument of Format, so its braces stand single while those in the format are
        // doubled. The completion compares 0 with a target of 1, so it is never reached.
        const std::string shared = R"(unlock: {eval: "1 == 1"}, completion: {a: {eval: "0", target: 1}}, )";
        // The 20 hours of the climb fall into two halves: the tiers end at an offset of 10 hours,
        // which is where the champions start.
        StartQuests(Format(
            R"({{climb: {{{0} className: "BiscuitClimb", subquests: ["tiers", "champions"],
                    vars: {{startTime: {{value: {1}}}, expiresAt: {{value: {2}}}}}, data: {{goldenKeysRequirement: 1}}}},
                tiers: {{{0} className: "BiscuitClimbTiers", mainQuest: "climb", data: {{mainQuest: "climb",
                    optInTimeDurationMs: {3}, taskTimeDurationMs: {4}, lossCooldownDurationMs: {5}, botSeed: 7,
                    endTimeOffsetMs: {3}, tasks: [
                    {{numLevels: 2, numOtherCompetitors: {7}, tierDropoffCount: {6},
                      totalRewards: [{{key: "Coins", quantity: 100}}, {{key: "Spoon", quantity: 1}}]}},
                    {{numLevels: 4, numOtherCompetitors: 6, tierDropoffCount: {6}, totalRewards: []}}]}}}},
                champions: {{{0} className: "BiscuitClimbTiers", mainQuest: "climb", data: {{mainQuest: "climb",
                    subQuestType: "Champion", startTimeOffsetMs: {3}, optInTimeDurationMs: {3},
                    taskTimeDurationMs: {4}, tasks: [{{numLevels: 1}}]}}}}}})",
            shared, now, now + 20 * hour, 10 * hour, 2 * hour, hour, dropoffs, others));
        auto &ladder = Quest<BiscaneClimbSubQuestModel>("tiers");
        Check();
        return ladder;
    }
    // Joins the climb. The rivals' faces are loaded first, which takes some frames.
    bool Join(BiscaneClimbSubQuestModel &climb) {
        // OptIn may need later frames to finish, so they are stepped here. The limit of 100 keeps
        // a join that never finishes from holding this loop forever.
        const auto joined = climb.OptIn();
        for (int frame = 0; frame < 100 && !joined->IsDone(); ++frame)
            Step();
        return joined->Value();
    }
    void WinNext() {
        WinNewLevel();
        Get<ILevelProgressionManager>().SetUnlockedLevel(Get<ILevelProgressionManager>().UnlockedLevel() + 1);
    }
    // Fractions work: 1.1 hours become 3960 seconds. Check has to follow the clock, so that the
    // quests meet the new time.
    void Pass(double hours) {
        clock.Advance(TimeSpan::FromSeconds(hours * 3600));
        Check();
    }

    TestRewards rewards;
};

TEST_F(BiscuitClimbTest, AWonTierPaysOnceAndBringsAKeyToTheChampions) {
    BiscaneClimbSubQuestModel &ladder = Begin();
    auto &climb = Quest<BiscaneClimbQuestModel>("climb");
    auto &champions = Quest<BiscaneClimbSubQuestModel>("champions");
    EXPECT_EQ(ladder.CurrentModelTaskState(), NotStarted);
    EXPECT_FALSE(champions.Unlocked());
    ASSERT_TRUE(Join(ladder));
    EXPECT_EQ(ladder.CurrentModelTaskState(), InProgress);
    WinNext();
    EXPECT_EQ(ladder.CurrentProgressInt(), 1);
    WinNext();
    EXPECT_EQ(ladder.CurrentModelTaskState(), Won);
    ladder.ClaimRewards();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 100, Spoon: 1");
    ladder.ClaimRewards();
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_EQ(rewards.TakeGranted(), "");
    EXPECT_EQ(std::pair(ladder.CurrentTierNumber(), ladder.CurrentModelTaskState()), std::pair(2, Invalid));
    EXPECT_EQ(climb.InventoryGoldenKeysQuantity(), 1);

    Pass(10.5);
    EXPECT_EQ(champions.CurrentModelTaskState(), NotStarted) << "the next window is theirs";
    // Joining spends the one key that goldenKeysRequirement asks for. The champions stay unlocked
    // without it, so Unlocked can't be judged by the number of keys alone.
    EXPECT_TRUE(Join(champions));
    EXPECT_EQ(climb.InventoryGoldenKeysQuantity(), 0);
    EXPECT_TRUE(champions.Unlocked());
}

TEST_F(BiscuitClimbTest, AKeyStaysThoughTwoDevicesHaveTakenThoseOfTheLastClimb) {
    Get<IInventory>().GetCurrency(Store::Currencies::BISCANE_CLIMB_GOLDEN_KEYS)->Add(1);
    // The state goes on changing, so a snapshot has to be a clone.
    const auto copy = [this] { return Value(State()).Clone().AsDictionary(); };
    const Dictionary former = copy();
    Begin();
    const Dictionary present = copy();
    Quest<BiscaneClimbQuestModel>("climb").IncrementGoldenKeysCount(1, true);
    OtherDevice().LayOver(present, copy(), former);
    EXPECT_EQ(gs::data::Data::OptPath<int32_t>(Value(present), 0, "wallet.BiscaneClimbGoldenKeys.soft"), 1);
}

TEST_F(BiscuitClimbTest, ALossCostsAPauseAndNoTier) {
    BiscaneClimbSubQuestModel &ladder = Begin();
    Join(ladder);
    WinNext();
    ladder.RefreshLastProgress();
    // Loading a level already counts as lost, so leaving it midway doesn't save the streak. A win
    // lifts that state again.
    Load(ChooseNewLevel());
    EXPECT_EQ(ladder.CurrentModelTaskState(), Lost) << "until the level is won";
    ladder.RefreshLastProgress();
    EXPECT_EQ(ladder.LastProgressInt(), 1) << "that is where he would fall from";
    PlayNewLevels("l");
    EXPECT_EQ(ladder.LossReason(), "streakBroken");
    ladder.ConfirmLoss();
    EXPECT_EQ(ladder.CurrentModelTaskState(), Locked);
    Pass(1.1);
    EXPECT_EQ(ladder.CurrentModelTaskState(), NotStarted);

    Join(ladder);
    Load(ChooseNewLevel());
    // Three hours are more than the two to win, but within the ten to join. Pass would run Check
    // before the win, so the clock is moved alone and the win itself has to meet the deadline.
    clock.Advance(TimeSpan::FromSeconds(3 * 3600));
    WinNext();
    EXPECT_EQ(std::pair(ladder.CurrentModelTaskState(), ladder.LossReason()), std::pair(Lost, std::string()))
        << "won too late";
}

TEST_F(BiscuitClimbTest, AsManyDropOutAfterEachLevelAsTheTierAsksFor) {
    // With min equal to max, chance has no say: 2 + 1 + 1 + 0 = 4 of the six rivals drop out and 2
    // are left.
    const std::string exactly = "[{min: 2, max: 2}, {min: 1, max: 1}, {min: 1, max: 1}, {min: 0, max: 0}]";
    BiscaneClimbSubQuestModel &ladder = Begin(exactly, 6);
    ladder.SetTaskIndex(1);
    const auto fit = [&](const Streaks &streaks) {
        LevelStreakCompetitors rivals;
        for (const int32_t streak : streaks)
            rivals.push_back(
                std::make_shared<BotWendalLevelStreakCompetitor>(Competitor{ToText(rivals.size()), streak}));
        return ladder.FilterCompetitors(ladder.GenerateLevelStreakAttributes(), rivals)
                   ? BiscaneClimbSubQuestModel::GetDataStringForCompetitors(rivals)
                   : "refused";
    };
    // Expected are 2, 1 and 1 who drop out, then the 2 who are left. Six equal streaks give the
    // same text, so the filter rewrites streaks that don't fit.
    EXPECT_EQ(fit({3, 1, 2, 2, 1, 2}), "2,1,1,2");
    EXPECT_EQ(fit({3, 3, 3, 3, 3, 3}), "2,1,1,2");
    EXPECT_EQ(fit({0, 0, 0}), "refused");
    EXPECT_EQ(TakeErrors().size(), 1u);

    ASSERT_TRUE(Join(ladder));
    // The player counts, too: 6 + 1 = 7 at the start and 2 + 1 = 3 at the top.
    EXPECT_EQ(ladder.GetNumCompetitorsCompeting(0, true), 7);
    EXPECT_EQ(ladder.GetNumCompetitorsCompeting(4, true), 3);
    // Shares are rounded up: 100 coins among the 3 at the top make 34, and one spoon still makes
    // 1.
    ladder.SetTaskIndex(0);
    EXPECT_EQ(TextOf(ladder.GetRewardSplit(4)), "Coins: 34, Spoon: 1");
}

TEST_F(BiscuitClimbTest, ATesterClimbsWithoutAnyLevel) {
    Services::Container().BindInstance<ITranslationService>(std::make_shared<KeysAsTexts>());
    BiscaneClimbSubQuestModel &ladder = Begin();
    ChooseNewLevel();
    const DebugPage page("BiscaneClimbDebugWidget");
    EXPECT_TRUE(page.Has("Opt In state!"));
    EXPECT_TRUE(page.Has("TaskTimeLeftLabel Invalid"));
    page.Click("Win");
    EXPECT_FALSE(page.Has("SimulateLevelWon")) << "he hasn't joined";
    page.Click("Opt In");
    Step(100);
    EXPECT_TRUE(page.Has("In progress state!"));
    page.Click("Load Level");
    EXPECT_TRUE(page.Has("Lost! Waiting to see fall-in-lava animation"));
    page.Click("Win");
    EXPECT_TRUE(page.Has("CurrentSimpleWinStreakCountLabel: 1"));
    // The two hours to win run out.
    clock.Advance(TimeSpan::FromSeconds(2 * 3600 + 1));
    Step(100);
    EXPECT_NE(ladder.CurrentModelTaskState(), InProgress);
    EXPECT_TRUE(page.Has("TaskTimeLeftLabel Invalid"));

    const DebugPage champions("BiscaneClimbDebugWidget");
    // The field is looked up on the object's real type, so it needs the address of the whole
    // object. That is what dynamic_cast to a void pointer gives, even from a base pointer.
    const Field &type = *Type::OfObject(*champions.widget).FindField("SubQuestModelType");
    type.type->Set(type.In(dynamic_cast<void *>(champions.widget.get())), "Champion");
    champions.widget->Rebuild();
    EXPECT_TRUE(champions.Has("Unlocked: False CurrentGoldenKeyCount: 0 CurrentReq: 1"));
    champions.Click("Add Key");
    // The second click adds nothing: the count stays at 1, the number required.
    champions.Click("Add Key");
    EXPECT_TRUE(champions.Has("Unlocked: True CurrentGoldenKeyCount: 1 CurrentReq: 1"));
}

}
}
