/*
 * Tests a keno game in which tickets from won levels mark numbers on waffles and the matches with
 * the drawn numbers are paid at the end. Begin gives the event its settings and saved state,
 * starts it and returns the model, which tests then drive by marking, submitting and dispatching
 * level events. Cards are bit masks, and the fixed seed lets CardWith build one with a chosen
 * number of matches. Scripted leaderboards stand behind the jackpot reports. The last tests work
 * through the debug page on the same model.
 */
#include "Game/Debug/DebugPage.h"
#include "Game/EventKit/Leaderboards/ScriptedBoards.h"

#include "Game/Accounts/ServerTimeService.h"
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/KeysAsTexts.h"
#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"
#include "Game/LiveEvents/WaffleDraw/KenoResultsPopups.h"
#include "Game/LiveEvents/WaffleDraw/KenoTracking.h"
#include "Game/Player/Stats.h"

#include "Foundation/Files.h"
#include "Foundation/Random.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::IsEmpty;
using enum PlayerFacingStates;

constexpr int64_t hour = 3'600'000;

struct KenoTest : GemModelsTest {
    // The bindings must be resolved before Begin, and the reward keys listed here are those that
    // the tests' settings and the game's content may grant.
    KenoTest() {
        ScriptedBoards::Install(boards);
        Services::Container().Bind<LeaderboardsServiceWrapper>();
        Services::Container().Bind<ServerTimeService>().NonLazy();
        Services::Container().ResolveRoots();
        for (const char *key : {"Coins", "Spoon", "UnlimitedLives", "MediumChest", "GrandChest"})
            rewards.Add(key);
        FieldOf<bool>(static_cast<BaseProgressCoordinatorComponent *>(&*coordinator), "latestDefaultProgressionOnly") =
            false;
        boards->events = {{.Id = "jackpots", .EventId = "jackpots-1", .StartDate = 1, .EndDate = 2}};
        boards->events[0].State = Kelvane::LeaderboardsSdk::LeaderboardState::InProgress;
    }

    // Starts an event that ends in a day. Seed 7 picks the drawn numbers.
    KenoGemModel &Begin(const std::string &settings = "", const std::string &state = "tokens: 12") {
        auto &model = Add<KenoGemModel>(true, {coordinator.get(), tracking.get()});
        model.ManualRewarded = true;
        // The tracking is written into the template and not into a running model, so it must be in
        // place before StartEvents.
        FieldOf<Ref<KenoTracking>>(
            const_cast<KenoGemModel *>(dynamic_cast<const KenoGemModel *>(&*model.modelTemplate)), "tracking") =
            &*tracking;
        const int64_t now = clock.UnixMilliseconds();
        // Doubled braces stand for single ones in the format, so "{{{2}}}" becomes the state in
        // one pair of braces.
        Give("u", "InProgress", settings + "className: \"KenoGemModel\", seed: 7, leaderboardId: \"jackpots\"",
             Format("startsAt: {0}, startedAt: {0}, endsAt: {1}, data: {{{2}}},", now - 24 * hour, now + 24 * hour,
                    state));
        StartEvents();
        return Model<KenoGemModel>("u");
    }
    // A card with this many of the drawn numbers.
    static int32_t CardWith(int32_t matches) {
        KenoGemModel::Indices numbers;
        // Puts all numbers in the order in which seed 7 draws them. The first ten are the drawn
        // ones, so the seed must be the same as in Begin.
        KenoGemModel::GenerateNumbers(KenoGemModel::NumNumbers, 7, numbers);
        int32_t card = 0;
        for (int32_t i = 0; i < 10; ++i)
            card |= 1 << numbers[size_t(i < matches ? i : i + 10)];
        return card;
    }
    // Writes the cards as saved state, so that scoring can be tested without marking and
    // submitting them.
    static std::string CardsWith(const std::vector<int32_t> &matches) {
        std::vector<std::string> cards;
        for (const int32_t count : matches)
            cards.push_back(ToText(CardWith(count)));
        return "cards: [" + Join(",", cards) + "]";
    }
    // For tests that care only whether the card was accepted. The treats and their places are
    // dropped.
    static bool Submit(KenoGemModel &keno) {
        RewardModels treats;
        KenoGemModel::Indices places;
        return keno.TrySubmitCard(treats, places);
    }
    static void Win() { Services::Event()->Dispatch<MatchGame::LevelPreWinEvent>(); }
    static void Lose() { Services::Event()->Dispatch<MatchGame::LevelLoseEvent>(); }

    TestRewards rewards;
    const std::shared_ptr<ScriptedBoards> boards = std::make_shared<ScriptedBoards>(*servers->executor);
    const Owned<MultiplierWinStreakProgressCoordinator> coordinator =
        CreateAsset<MultiplierWinStreakProgressCoordinator>();
    const Owned<KenoTracking> tracking = CreateAsset<KenoTracking>();
};

TEST_F(KenoTest, ADropTakesATicketAndLevelsGoOnCountingFromWhatIsLeft) {
    // The keys are lengths of a win streak and the values tickets per win. A length that isn't
    // listed, such as 3, keeps the value of the next lower one.
    KenoGemModel &keno = Begin(R"(progressCoordinatorConfig: {multiplierWinStreakConfig: {"1": 2, "2": 3, "4": 5}}, )");
    EXPECT_FALSE(keno.TryUnmarkNumber(4));
    EXPECT_TRUE(keno.TryMarkNumber(4));
    EXPECT_FALSE(keno.TryMarkNumber(4));
    // Numbers are counted from 0, so 29 is the last valid one. The refused marks cost nothing: 12
    // tickets become 11.
    EXPECT_FALSE(keno.TryMarkNumber(30)) << "there are 30 pockets";
    EXPECT_EQ(keno.Tokens(), 11);
    EXPECT_TRUE(keno.TryUnmarkNumber(4));
    EXPECT_EQ(keno.Tokens(), 12);

    // A card without marks is refused, and the following checks find its tickets untouched.
    EXPECT_FALSE(Submit(keno));
    // Fills the card with ten numbers for ten of the 12 tickets. With the card full, a second call
    // marks nothing.
    EXPECT_EQ(keno.AutoMarkNumbers().size(), 10u);
    EXPECT_EQ(keno.Tokens(), 2);
    EXPECT_THAT(keno.AutoMarkNumbers(), IsEmpty());

    std::vector<int32_t> promised, tickets;
    for (int32_t round = 0; round < 5; ++round) {
        // Read before the win, since it promises what the next win brings: 2 tickets plus 2 make
        // 4, then 3 more make 7.
        promised.push_back(keno.CurrentStanding().PerWin);
        Win();
        tickets.push_back(keno.Tokens());
    }
    EXPECT_THAT(promised, ElementsAre(2, 3, 3, 5, 5));
    EXPECT_THAT(tickets, ElementsAre(4, 7, 10, 15, 20));
    Lose();
    // A loss ends the streak, so the next win is worth as much as the first.
    EXPECT_EQ(keno.CurrentStanding().PerWin, 2);

    servers->TakeSent();
    EXPECT_TRUE(Submit(keno));
    Step();
    EXPECT_EQ(servers->TakeSent().size(), 1u) << "all in one request";
    EXPECT_EQ(keno.CardNumber(), 2);
    EXPECT_EQ(keno.NumSelected(), 0);
    EXPECT_EQ(Get<Stats>().KenoCardsSubmitted(), 1);

    // More tickets have come from another device.
    keno.GemUserEvent()->Data.Set("tokens", 50);
    Win();
    EXPECT_EQ(keno.Tokens(), 52);
}

TEST_F(KenoTest, TheLowestMarksWinTheTreatsAndTheseAreSummedUp) {
    // With a chance of 100 percent each mark would win a treat, so the maximum of 4 is what limits
    // them.
    KenoGemModel &keno = Begin(R"(bonusRewardPercentChance: 100, bonusRewardMax: 4,
        bonusRewardPayoutTable: {payouts: [{key: "Coins", quantity: 3, weight: 1}]}, )",
                               "tokens: 20");
    for (int32_t round = 0; round < 2; ++round) {
        // Marks 29 down to 20, so the expected places 20 to 23 follow the numbers and not the
        // order of marking.
        for (int32_t index = 29; index > 19; --index)
            keno.TryMarkNumber(index);
        RewardModels treats;
        KenoGemModel::Indices places;
        EXPECT_TRUE(keno.TrySubmitCard(treats, places));
        EXPECT_EQ(treats.size(), 4u);
        EXPECT_THAT(places, ElementsAre(20, 21, 22, 23));
    }
    // Two cards with 4 treats of 3 coins each make 24. Equal rewards are added up under one key.
    EXPECT_EQ(TextOf(keno.BonusRewards()), "Coins: 24");
    EXPECT_EQ(keno.BonusRewardsEarned(), 8);
    // Submitted marks are remembered although the card itself is empty again.
    EXPECT_TRUE(keno.IsNumberPreviouslyMarked(29));
    EXPECT_FALSE(keno.IsNumberPreviouslyMarked(19));
}

TEST_F(KenoTest, EachWaffleIsPaidByItsMatchesAndRangesShareASource) {
    // The ranges are 0 to 2 without a reward, 3 to 5 and 6 to 9. Ten matches lie above them all
    // and take the jackpot.
    KenoGemModel &keno = Begin(R"(rewardData: [{maxMatches: 2}, {maxMatches: 5, rewards: [{key: "Coins", quantity: 5}]},
        {maxMatches: 9, rewards: [{key: "Spoon", quantity: 1}, {key: "Coins", quantity: 9}]}],
        jackpotReward: {key: "Coins", quantity: 1000}, )",
                               CardsWith({1, 4, 10, 4, 7}) + R"(, bonusRewards: {Spoon: 1, Coins: 8})");
    EXPECT_EQ(keno.RewardPipCount(), 6);
    EXPECT_EQ(keno.NumJackpots(), 1);
    std::vector<KenoGemModel::ScoredCard> cards = keno.GetScoredCards();
    EXPECT_EQ(cards[0].ChestTier(), 0);
    // A jackpot belongs to no range, so it has no chest tier.
    EXPECT_EQ(cards[2].ChestTier(), -1);
    // Most matches come first. This sort doesn't keep equal elements in order, so the comparer
    // itself must put card 2 before card 4, which both have 4 matches.
    std::ranges::sort(cards, &KenoEventResultsPopup::ScoredCardComparer);
    std::vector<int32_t> order;
    std::ranges::transform(cards, std::back_inserter(order), &KenoGemModel::ScoredCard::CardNumber);
    EXPECT_THAT(order, ElementsAre(3, 5, 2, 4, 1));
    for (int32_t drawing = 0; drawing < 2; ++drawing)
        keno.UpdateMatchStats();
    // 1 + 4 + 10 + 4 + 7 make 26. The second update must not count them again.
    EXPECT_EQ(Get<Stats>().KenoMatchesMade(), 26);

    // The event ends 24 hours after Begin, so this is an hour past its end.
    clock.Advance(TimeSpan::FromHours(25));
    EXPECT_EQ(keno.CurrentState(), END);
    // Until the results are shown or skipped the state stays at END, and only then can the rewards
    // be claimed.
    keno.SetSkipToRewards(true);
    EXPECT_EQ(keno.CurrentState(), CLAIM);
    keno.OnTimerComplete();
    EXPECT_TRUE(keno.TryCompleteEvent());
    // Cards pay in the order of their numbers and the bonus comes last. The first card has one
    // match and adds nothing.
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5, Coins: 5, Spoon: 1, Coins: 9, Coins: 1000, Coins: 8, Spoon: 1");
    std::vector<std::string> sources;
    for (const auto &source : keno.RewardSources())
        sources.push_back(*source->Id());
    // Both cards with 4 matches share the source for 3 to 5, so there is one source for each range
    // and not for each card.
    EXPECT_THAT(sources, ElementsAre("VoridIzevur_0-2", "VoridIzevur_3-5", "VoridIzevur_6-9", "VoridIzevur_Jackpot",
                                     "VoridIzevur_Bonus"));
}

TEST_F(KenoTest, AJackpotIsReportedOnceAndAgainWhereThatFailed) {
    // Three cards' worth of tickets, since each jackpot takes ten.
    KenoGemModel &keno = Begin("", "tokens: 30");
    const auto submitJackpot = [&] {
        for (const int32_t index : keno.Numbers())
            keno.TryMarkNumber(index);
        EXPECT_TRUE(Submit(keno));
        Step();
    };
    // While the board can't be read the jackpot is kept as not yet reported, and the fetch after
    // its return makes up for it.
    boards->isUnreadable = true;
    submitJackpot();
    EXPECT_EQ(keno.JackpotSubmitted(), 1);
    EXPECT_EQ(boards->own.Score, 0);
    boards->isUnreadable = false;
    Fetch();
    Step();
    EXPECT_EQ(keno.JackpotSubmitted(), 2);
    submitJackpot();
    Fetch();
    // A second jackpot card doesn't raise the score, so a player counts once among the winners.
    EXPECT_EQ(boards->own.Score, 1);

    boards->entries = {{.Rank = 0, .Id = "me", .Score = 1}, {.Rank = 1, .Id = "other", .Score = 1}};
    size_t winners = 0;
    const auto count = [&](const KenoGemModel::JackpotWinners &entries) { winners = entries.size(); };
    std::optional<KenoGemModel::LeaderboardFailureType> failure;
    const auto fail = [&](KenoGemModel::LeaderboardFailureType type) { failure = type; };
    keno.GetJackpotWinners(count, fail);
    EXPECT_EQ(winners, 2u);
    // With this end the board no longer is a valid one, and the failure callback is called in
    // place of the other.
    boards->events[0].EndDate = 0;
    keno.GetJackpotWinners(count, fail);
    EXPECT_EQ(failure, KenoGemModel::LeaderboardFailureType::LeaderboardInvalid);
}

TEST_F(KenoTest, AnalyticsHearOfEachGainAndOfEachWaffle) {
    std::vector<std::string> told;
    const auto hear = [&](const GemUpdateEvent &event) {
        const auto find = [&](const char *key) { return event.Data->contains(key) ? event.Data->at(key) : ""; };
        // Missing entries become empty texts, so one line fits both the gains and the submitted
        // cards.
        told.push_back(event.SubEventId + " " + find("action") + find("ticketsEarned") + find("numbersPicked"));
    };
    Services::Event()->AddEventHandler<GemUpdateEvent>(hear);
    KenoGemModel &keno = Begin("numChoices: 3, ", "tokens: 3");
    Win();
    Win();
    // Marked out of order and counted from 0. Analytics get them sorted and counted from 1, as
    // [1,5,30].
    for (const int32_t index : {29, 4, 0})
        keno.TryMarkNumber(index);
    Submit(keno);
    Win();
    // The number in the event's name is that of the current card. The submission still belongs to
    // card 1, and the win after it to card 2.
    EXPECT_THAT(told, ElementsAre("VoridIzevur_1 earned_tickets1", "VoridIzevur_1 earned_tickets1",
                                  "VoridIzevur_1 submit_card[1,5,30]", "VoridIzevur_2 earned_tickets1"));
}

// The player has ten wins, with losses in between. What a waffle is worth is the average of many random ones.
TEST_F(KenoTest, AUsualPlayerHandsInThreeWafflesWhichAreWorthWhatTheGameShouldPay) {
    const Dictionary entry = Json::Parse(ReadFile("content/backend/calendar/waffleDraw.json")).AsDictionary();
    const Dictionary data = Value(entry["userEvent"].AsDictionary()["data"]).Clone().AsDictionary();
    // Begin sets these three itself, so they must not appear twice.
    for (const char *key : {"className", "seed", "leaderboardId"})
        data.Remove(key);
    const std::string settings = Json::Stringify(data);
    // Cuts off the outer braces and adds the comma that Begin needs after the settings.
    KenoGemModel &keno = Begin(settings.substr(1, settings.size() - 2) + ", ", "tokens: 3");
    for (const int32_t row : {3, 2, 3, 2}) {
        for (int32_t win = 0; win < row; ++win)
            Win();
        Lose();
    }
    EXPECT_GE(keno.Tokens(), 27);

    // The worth of one unit of each reward in coins. A key that isn't listed makes at() throw, so
    // a new kind of reward in the content needs an entry here.
    const std::map<std::string, double> worth{
        {"Coins", 1}, {"Spoon", 50}, {"UnlimitedLives", 50. / 15}, {"MediumChest", 100}, {"GrandChest", 600}};
    const auto worthOf = [&](const RewardModels &models) {
        double sum = 0;
        for (const RewardModel &reward : models)
            sum += reward.Quantity * worth.at(reward.Key);
        return sum;
    };
    constexpr int32_t rounds = 3000;
    keno.SetTokens(10 * rounds);
    double total = 0;
    // Both sources of random numbers get a fixed seed, so the average is the same in each run.
    SharedRandom().Seed(3);
    Randomizer random(3);
    const KenoGemModel::Lookup lookup = keno.RewardLookup();
    for (int32_t round = 0; round < rounds; ++round) {
        KenoGemModel::Indices marks;
        KenoGemModel::GenerateNumbers(10, random.CreateInt(0, INT32_MAX), marks);
        int32_t card = 0;
        for (const int32_t index : marks)
            card |= 1 << index;
        // Pays the card for its matches right away, without a drawing. The treats from the
        // submission are added below.
        total += worthOf(keno.GetScoredCard(card, 10, 1, lookup).Rewards());
        keno.SetCurrentCard(card);
        // Forgets the submitted cards, so that the list doesn't grow over 3000 rounds.
        keno.SetCards({});
        RewardModels treats;
        KenoGemModel::Indices places;
        keno.TrySubmitCard(treats, places);
        total += worthOf(treats);
    }
    // A player fills three waffles in two days.
    const double perDay = total / rounds * 3 / 2;
    EXPECT_GE(perDay, 60);
    EXPECT_LE(perDay, 80);
}

// --- Tools for testers ---

struct KenoToolTest : KenoTest {
    KenoToolTest() { Services::Container().BindInstance<ITranslationService>(std::make_shared<KeysAsTexts>()); }
};
struct KenoPage : DebugPage {
    KenoPage() : DebugPage("KenoWidget") {}
    // All texts that contain this string.
    std::string With(std::string_view part) const {
        std::string found;
        for (const Label *label : root.GetComponentsInChildren<Label>())
            if (Contains(label->Text(), part))
                found += label->Text();
        return found;
    }
};

TEST_F(KenoToolTest, ATesterFillsAWaffleWithWhatWillBeDrawn) {
    KenoGemModel &keno = Begin("", "tokens: 10");
    keno.TryMarkNumber(0);
    keno.TryMarkNumber(1);
    const KenoPage page;
    // The page counts from 1 to 30. The lowest integer is among these because taking one from it
    // would overflow.
    for (const char *nowhere : {"0", "31", "-2147483648"}) {
        page.Type("Number", nowhere);
        page.Click("Mark");
    }
    EXPECT_EQ(keno.Tokens(), 8);
    page.Click("Mark Jackpot");
    // The card becomes exactly the ten drawn numbers, whatever was marked before, and the
    // remaining 8 tickets are used up.
    EXPECT_EQ(std::pair(keno.CurrentCard(), keno.Tokens()), std::pair(CardWith(10), 0));
    page.Click("Clear");
    EXPECT_EQ(std::pair(keno.CurrentCard(), keno.Tokens()), std::pair(0, 0)) << "its tickets are gone";

    const std::string drawn = page.With("Winning Numbers ");
    // Seed 7 is that of the event, so the numbers worked out from it must be among those the page
    // shows as drawn.
    page.Type("Seed to Winners", "7");
    const std::string checked = page.With("Winning Numbers: ");
    EXPECT_THAT(drawn, testing::HasSubstr(checked.substr(checked.find(": ") + 2)));
    // There are only 30 numbers, so an amount of 31 is ignored and the last result stays.
    page.Type("Seed to Winners Number Amount", "31");
    EXPECT_EQ(page.With("Winning Numbers: "), checked);
}

TEST_F(KenoToolTest, ATesterSeesWhatEachWaffleHas) {
    Begin("rewardData: [{maxMatches: 9, rewards: []}], ", CardsWith({0, 1, 3, 4, 10}));
    const KenoPage page;
    page.Click("Score Cards");
    // The remark after the hits depends on their count, so the cards cover none, one, a few, more
    // and all ten. Only the end is compared, since other text may stand before it.
    EXPECT_THAT(page.With("Scored"), testing::EndsWith("\nScored Cards:\n Card #1 (0 Hits...)\n Card #2 (1 Hit)\n"
                                                       " Card #3 (3 Hits)\n Card #4 (4 Hits!)\n"
                                                       " Card #5 (10 Hits. Jackpot!)"));
}

}
}
