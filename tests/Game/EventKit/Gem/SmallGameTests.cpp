/*
 * Closes a small game and follows its payment: Close notes a debt for the event, the servers
 * answer, and then the coins are granted once and the debt is dropped. The tests cut into that
 * path at different points: a late answer, a refusal, debts left by an earlier run, and popups
 * that still need the model. Debts of an earlier run have to be noted before Begin, because
 * starting the events settles them.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/EventKit/Gem/SmallGameGemModel.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;

// A small game that pays 30 coins for its crumbs when it is closed.
struct CrumbGame final : SmallGameGemModel {
    PlayerFacingStates CurrentState() const override { return PlayerFacingStates::PROGRESS; }
    int32_t PlayCurrency() const override { return 0; }
    Standing CurrentStanding() const override { return {}; }
    bool HasSomethingLeft() const override { return hasCrumbs; }
    void Close() {
        // The answer is true when the event was closed and false when the closing was refused. The
        // list keeps the answers in order, so a test can see a refusal followed by a success.
        CloseAndPay({{"Crumbs", {{"Coins", 30}}}}, {this, [this](bool isClosed) { answers.push_back(isClosed); }});
    }
    static void Describe(TypeDescription<CrumbGame> type) { type.Base<SmallGameGemModel>(); }

    std::vector<bool> answers;
    bool hasCrumbs = false;
};
DESCRIBED_TYPE(CrumbGame, "Tarrowby.CrumbGame")

struct PopupsOfTest final : IPopupService {
    bool Showing() const override { return bool(current); }
    AbstractPopup *CurrentPopup() const override { return nullptr; }
    std::shared_ptr<PopupConfig> CurrentPopupConfig() const override { return current; }
    bool DisplayImmediate(const std::shared_ptr<PopupConfig> &) override { return false; }
    void SetNextPopup(const std::shared_ptr<PopupConfig> &config) override { next = config; }
    std::shared_ptr<PopupConfig> NextPopup() const override { return next; }
    void ClearNextPopup() override {}
    bool HasPopupConfigTypeOnStack(int32_t) const override { return false; }
    AbstractPopup *GetPopupOfType(int32_t) const override { return nullptr; }
    void ClearPopups(Action) override {}
    void SetPopupOverrideGroupAndPreWarm(PopupOverrideGroup *) override {}

    // Tests set these by hand: current stands for the popup on the screen, next for the one that
    // follows it.
    std::shared_ptr<PopupConfig> current, next;
};

struct SmallGameTest : GemModelsTest {
    SmallGameTest() {
        rewards.Add("Coins");
        Add<CrumbGame>().ManualRewarded = true;
        Give("u", "InProgress", "className: \"CrumbGame\"");
    }
    CrumbGame &Begin() {
        StartEvents();
        return Model<CrumbGame>("u");
    }
    static std::vector<std::string> Owing() { return OwedPrizes::Events(); }

    TestRewards rewards;
};

TEST_F(SmallGameTest, AnAnswerThatComesLatePaysOnceEvenWithoutTheModel) {
    CrumbGame &game = Begin();
    // The answer is held back until servers->Answer(), so the second Close comes while the first
    // is still waiting. Both together leave one debt, and nothing is paid before the answer.
    servers->isSlow = true;
    game.Close();
    game.Close();
    EXPECT_THAT(Owing(), ElementsAre("u"));
    EXPECT_EQ(rewards.TakeGranted(), "");
    // The event is no longer in the list of events, so its model is removed.
    Models().RemoveModelInstances();
    Step(2);
    servers->Answer();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 30");
    Fetch();
    EXPECT_EQ(rewards.TakeGranted(), "");
    EXPECT_TRUE(Owing().empty());
}

TEST_F(SmallGameTest, WhoIsRefusedIsOwedNothingAndIsPaidTheNextTime) {
    CrumbGame &game = Begin();
    // An event that hasn't begun can't be closed.
    game.GemUserEvent()->State = GemUserEventState::Ready;
    game.Close();
    EXPECT_THAT(game.answers, ElementsAre(false));
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Bad GemUserEvent state transition")));
    // A refusal has to remove the debt as well. If it stayed, a later start could pay for it once
    // the event is gone, although this closing never happened.
    EXPECT_TRUE(Owing().empty());
    EXPECT_EQ(game.GemUserEvent()->State, GemUserEventState::Ready);
    EXPECT_EQ(rewards.TakeGranted(), "");
    game.GemUserEvent()->State = GemUserEventState::Completed;
    game.Close();
    EXPECT_THAT(game.answers, ElementsAre(false, true));
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 30");
    // The event looks open again, but its prize has already been paid, so this Close grants
    // nothing.
    game.GemUserEvent()->State = GemUserEventState::Completed;
    game.Close();
    EXPECT_EQ(rewards.TakeGranted(), "") << "an older copy of the event has come back";
}

// The game was killed while it waited for the servers to close two events. Only one of them was closed.
TEST_F(SmallGameTest, TheNextStartPaysForWhatWasClosedAndForgetsWhatIsStillOpen) {
    // The servers are given only "u". The event "gone" is missing there, so it counts as closed
    // and its 5 and 7 coins are paid at the start. "u" is still in progress, so its debt is
    // dropped unpaid, and its 30 coins come once, with Close.
    EXPECT_TRUE(
        OwedPrizes::Note("gone", {{"Crumbs", {{"Coins", 5, Dictionary{{"a", 1}}}}}, {"Cakes", {{"Coins", 7}}}}));
    EXPECT_TRUE(OwedPrizes::Note("u", {{"Crumbs", {{"Coins", 30}}}}));
    CrumbGame &game = Begin();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 5, Coins: 7");
    EXPECT_TRUE(Owing().empty());
    game.Close();
    EXPECT_EQ(rewards.TakeGranted(), "Coins: 30");
}

TEST_F(SmallGameTest, OnlyWhoHasSomethingLeftIsToldOfAnEndForLong) {
    CrumbGame &game = Begin();
    // The event ends now. Two days later it is active only if its start popup has been shown; four
    // days later that no longer suffices, and only something left to use keeps it active.
    game.GemUserEvent()->EndsAt = clock.UtcNow();
    clock.Advance(TimeSpan::FromDays(2));
    EXPECT_FALSE(game.IsActive()) << "he has never looked at it";
    game.StartPopupShown();
    EXPECT_TRUE(game.IsActive());
    clock.Advance(TimeSpan::FromDays(2));
    EXPECT_FALSE(game.IsActive());
    game.hasCrumbs = true;
    EXPECT_TRUE(game.IsActive());
}

TEST_F(SmallGameTest, AFinishedModelStaysWhileItsPopupsNeedIt) {
    const auto popups = std::make_shared<PopupsOfTest>();
    Services::Container().BindInstance<IPopupService>(popups);
    // This reference turns false when the model is destroyed, so it can be tested after each fetch
    // without keeping the model alive.
    const Ref<CrumbGame> game = &Begin();
    const auto config = std::make_shared<EventPopupConfig>();
    config->ID = "u";
    popups->current = config;
    game->Close();
    Fetch();
    Step();
    ASSERT_TRUE(game);
    EXPECT_EQ(Models().GetById<CrumbGame>("u"), game.Get()) << "the popup that follows finds it by its id";
    EXPECT_FALSE(game->IsActive());

    // The popup has closed, but the one that follows belongs to the same event, so the model must
    // stay. Only when next is empty too does a fetch lead to its removal.
    popups->next = std::exchange(popups->current, nullptr);
    Fetch();
    Step();
    EXPECT_TRUE(game);
    popups->next = nullptr;
    Fetch();
    Step();
    EXPECT_FALSE(game);
}

}
}
