/*
 * Tests the sale of two offers, from its start conditions to its end, and the layout of the
 * rewards in an offer. StateAtStart sets the player's coins, gives the event as Ready and lets a
 * few frames pass, so its result tells whether the model moved the event on. Tests of the later
 * life of the sale call it first with no coins, then look at the model's state and at what was
 * sent to the servers. The layout test needs no event and builds its own scene objects.
 */
#include "Game/EventKit/Gem/GemModelsFixture.h"

#include "Game/LiveEvents/TwoOffers/DualOffersDynamicRewardsLayout.h"
#include "Game/LiveEvents/TwoOffers/DualOffersGemModel.h"

#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::HasSubstr;

// These are bare members without outer braces, since Give takes them as a part of a larger
// definition. The right offer has no rewards and a fractional value, which must both be accepted.
constexpr std::string_view settings = R"(className: "DualOffersGemModel", maxCoinToDisplay: 300, theme_key: "market",
    offer_left: {sku: "a", value_times: 2, rewards: [{key: "Coins", quantity: 5}]},
    offer_right: {sku: "b", value_times: 3.5, rewards: []})";
// An end so far off that no step of the clock in these tests reaches it.
constexpr std::string_view tomorrow = "endsAt: 99999999999999,";

// The template has to be listed before StartEvents, which is why the constructor adds it and
// StateAtStart can rely on it.
struct TwoOffersTest : GemModelsTest {
    TwoOffersTest() {
        templates.push_back(
            {.modelTemplate = Ref(ContentLoader::Current().Load<BaseGemModel>("events/two-offers/TwoOffers"))});
    }
    GemUserEventState StateAtStart(int32_t coins, std::string_view with) {
        Get<Inventory>().GetCurrency("Coins")->SetQuantity(coins);
        Give("sale", "Ready", with, tomorrow);
        StartEvents();
        Step(3);
        return Model<DualOffersGemModel>("sale").GemUserEvent()->State;
    }
};

TEST_F(TwoOffersTest, BeginsForPlayersWithFewCoins) {
    // The limit is inclusive: 300 coins with a maxCoinToDisplay of 300 still start the sale, while
    // 301 below leave it Ready.
    EXPECT_EQ(StateAtStart(300, settings), GemUserEventState::InProgress);
    const DualOffersGemModel &sale = Model<DualOffersGemModel>("sale");
    const auto data = sale.GetGemEventData<DualOffersGemCustomData>();
    EXPECT_EQ(data.offerLeft.rewards.at(0).Quantity, 5);
    EXPECT_EQ(data.offerRight.ValueTimes, 3.5f);
    EXPECT_EQ(sale.CurrentThemeKey(), "market");
    EXPECT_NE(sale.CurrentTheme(), nullptr);
    // An unknown theme key gives null and no error.
    EXPECT_EQ(sale.GetOffersTheme("cellar"), nullptr);
}
TEST_F(TwoOffersTest, DoesNotBeginForOthers) { EXPECT_EQ(StateAtStart(301, settings), GemUserEventState::Ready); }
TEST_F(TwoOffersTest, DoesNotBeginWithoutItsSettings) {
    // With 0 coins the coin limit can't be what holds the event back, so the missing offers are.
    EXPECT_EQ(StateAtStart(0, R"(className: "DualOffersGemModel", maxCoinToDisplay: 300)"), GemUserEventState::Ready);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("offer_left")));
}

TEST_F(TwoOffersTest, APurchaseEndsItWhateverTheServersSay) {
    StateAtStart(0, settings);
    DualOffersGemModel &sale = Model<DualOffersGemModel>("sale");
    servers->isSlow = true;
    // Drops what the start has sent, so that the list checked below holds the completion alone.
    servers->TakeSent();
    sale.SetStateToComplete();
    // Checked before the next step and with slow servers, so the state must change locally without
    // waiting for an answer.
    EXPECT_EQ(sale.GemUserEvent()->State, GemUserEventState::Completed);
    Step();
    EXPECT_THAT(servers->sent, ElementsAre(HasSubstr("sale Completed")));
}

TEST_F(TwoOffersTest, ItsBadgeAndItsPopupMayBothEndIt) {
    StateAtStart(0, settings);
    DualOffersGemModel &sale = Model<DualOffersGemModel>("sale");
    servers->TakeSent();
    sale.TerminateEvent();
    // The second call must neither fail nor send again: one Rewarded message goes out for both.
    sale.TerminateEvent();
    Step();
    EXPECT_THAT(servers->sent, ElementsAre(HasSubstr("sale Rewarded")));
}

TEST_F(TwoOffersTest, WhatComesTooLateIsCompletedAtOnce) {
    // This event is still InProgress but its end has long passed, so starting the events has to
    // carry it through to Rewarded without any call from the test.
    Give("late", "InProgress", settings, "startedAt: 0, endsAt: 1,");
    StartEvents();
    Step(3);
    EXPECT_THAT(servers->sent, testing::Contains(HasSubstr("late Rewarded")));
}

TEST_F(TwoOffersTest, ItsPopupRestsForTwentyMinutes) {
    StateAtStart(0, settings);
    DualOffersGemModel &sale = Model<DualOffersGemModel>("sale");
    EXPECT_TRUE(sale.DualOffersPopupCoolDownOver()) << "not shown since the start of the app";
    sale.SetLastDualOffersPopupTimeStamp();
    // The rest must be longer than 1200 seconds: at exactly 1200 the popup still waits, and one
    // second more frees it.
    StepSeconds(1200);
    EXPECT_FALSE(sale.DualOffersPopupCoolDownOver());
    StepSeconds(1);
    EXPECT_TRUE(sale.DualOffersPopupCoolDownOver());
}

// The rewards are 100 by 80 in size, and their container 400 by 700.
TEST_F(TwoOffersTest, RewardsStandInAColumnOrInPairs) {
    struct Case {
        size_t count;
        float scale;
        std::vector<std::string> places;
    };
    for (const Case &each : {
             Case{1, 1, {"0,0"}},
             // Several rewards are spread over three quarters of the container's height.
             Case{3, 0.85f, {"0,213", "0,0", "0,-213"}},
             Case{6, 0.7f, {"0,219", "-60,73", "60,73", "-60,-73", "60,-73", "0,-219"}},
         }) {
        SceneObject *room = SceneObject::New("Room");
        RequireRect(*room).SetSize({400, 700});
        std::vector<Ref<RectTransform>> elements;
        for (size_t i = 0; i < each.count; ++i) {
            SceneObject *reward = SceneObject::New("Reward");
            elements.emplace_back(&RequireRect(*reward));
            elements.back()->SetParent(room->GetTransform());
            elements.back()->SetSize({100, 80});
        }
        auto *layout = room->AddComponent<DualOffersDynamicRewardsLayout>();
        // The layout has its container and elements from these fields, so both must be set before
        // RefreshLayout.
        FieldOf<Ref<RectTransform>>(layout, "container") = &RequireRect(*room);
        FieldOf<std::vector<Ref<RectTransform>>>(layout, "elements") = elements;
        layout->RefreshLayout();
        std::vector<std::string> places;
        for (const Ref<RectTransform> &element : elements) {
            const Vector2 place = element->AnchoredPosition();
            // The cast cuts off fractions toward zero, so the expected places are whole numbers
            // and symmetric around the middle.
            places.push_back(ToText(int32_t(place.x)) + "," + ToText(int32_t(place.y)));
            EXPECT_FLOAT_EQ(element->LocalScale().x, each.scale);
        }
        EXPECT_EQ(places, each.places);
    }
}

}
}
