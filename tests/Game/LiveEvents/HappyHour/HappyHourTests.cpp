/*
 * Tests the happy hour sale, the models and the timer of timeboxes, and the overlay that closes at
 * a tap. For the sale, the fixture fills the soft store and a granted reward opens a timebox that
 * names product ids; the helper joins the two until the clock has passed the end. The other tests
 * add timeboxes directly, or build scene objects and set their fields by name.
 */
#include "Game/GameFixture.h"

#include "Game/Configuration/Economy/StoreConfig.h"
#include "Game/EventKit/Popups/GenericOverlayScreen.h"
#include "Game/EventKit/Timeboxes/BaseTimeboxModel.h"
#include "Game/EventKit/Timeboxes/TimeboxTimer.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/LiveEvents/HappyHour/HappyHourHelper.h"
#include "Game/Rewards/RewardSources.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/SecondTicker.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {
namespace {

using namespace Norvex;
using testing::ElementsAre;
using testing::IsEmpty;

struct HappyHourTest : GameTest {
    HappyHourTest() {
        // The servers' time is taken from the test clock, the same one that a test later moves to
        // let a sale run out.
        ServersTime::Hear(clock.UtcNow());
        Sell("few", 90, {{"SpoonBooster", 3}});
        // SpoonBooster stands in this item twice on purpose: as store rewards the two entries are
        // summed to 5 + 2 = 7, while the list of target keys names the booster once for each
        // entry.
        Sell("many", 140, {{"SpoonBooster", 5}, {"RowBreakerBooster", 1}, {"SpoonBooster", 2}});
    }
    void Sell(const std::string &id, int32_t cost, RewardModels rewards) {
        SoftStoreItem item;
        item.ProductId = id;
        item.Cost = cost;
        item.Rewards = std::move(rewards);
        Services::Config()->Get<StoreConfig>()->AddNewSoftStoreItems({item});
    }
    // Grants the sale the way the game does, as a reward whose quantity is the minutes and whose
    // data carries the product ids.
    static void Grant(int32_t minutes, const List &products) {
        ServiceRef<IRewardService>()->Apply({"HappyHour", minutes, {{"saleProductIds", products}}},
                                            &RewardSources::Get().Reward);
    }

    // Members are set up before the constructor's body runs, so GameTest must have bound the
    // service by then. The cast to a reference throws if another kind of helper is bound.
    HappyHourHelper &sale = dynamic_cast<HappyHourHelper &>(*ServiceRef<IHappyHourHelper>());
    const ServiceRef<ITimeboxService> timeboxes{};
};

TEST_F(HappyHourTest, ARewardSellsWhatItsDataNamesUntilItsTimeIsOver) {
    int endings = 0;
    sale.HappyHourEnded.Add([&] { ++endings; });
    EXPECT_FALSE(sale.IsHappyHourActive());
    // The id "unknown" has no store item; it adds no key and does not disturb the products around
    // it.
    Grant(30, {"few", "unknown", "many"});
    EXPECT_TRUE(sale.IsHappyHourActive());
    EXPECT_THAT(sale.HappyHourBoosterTargetRewardKeys(),
                ElementsAre("SpoonBooster", "SpoonBooster", "RowBreakerBooster", "SpoonBooster"));
    // A price needs an entry with just that quantity: 3 finds "few" at 90 and 5 finds "many" at
    // 140, but 4 finds none and gives -1. A quantity of -1 asks for no particular amount and gets
    // the 90 of the first product.
    EXPECT_THAT((std::vector{sale.GetItemSalePrice("SpoonBooster", 3), sale.GetItemSalePrice("SpoonBooster", 5),
                             sale.GetItemSalePrice("SpoonBooster", 4), sale.GetItemSalePrice("SpoonBooster", -1)}),
                ElementsAre(90, 140, -1, 90));
    const auto many = sale.GetHappyHourProductByBoosterAndQuantity("RowBreakerBooster", 1);
    EXPECT_EQ(HappyHourHelper::GetStoreRewardsFromStoreItem(*many).at("SpoonBooster").Quantity, 7);
    EXPECT_TRUE(sale.DoesPurchasableContainHappyHourItems(*many));

    // A timebox of another name may carry saleProductIds too, but the sale must not listen to it.
    timeboxes->AddEvent({"other", 60, {{"saleProductIds", List{"few"}}}});
    EXPECT_TRUE(sale.IsProductOnSale("many"));
    // A second grant replaces the products but adds to the time: "many" is no longer sold, and 30
    // + 10 minutes are left because the clock has not moved.
    Grant(10, {"few"});
    EXPECT_FALSE(sale.IsBoosterItemOnSale("RowBreakerBooster"));
    EXPECT_EQ(timeboxes->GetEvent("HappyHour")->TimeLeft(), 40 * 60);

    // 41 minutes is just past the 40 that were left, and the steps let the game notice it.
    clock.Advance(TimeSpan::FromMinutes(41));
    Step(2);
    EXPECT_EQ(endings, 1);
    EXPECT_FALSE(sale.IsHappyHourActive());
    EXPECT_THAT(sale.SaleProductIds(), IsEmpty());
    EXPECT_THAT(sale.HappyHourBoosterTargetRewardKeys(), IsEmpty());
}

TEST_F(HappyHourTest, EventsOfTimeboxesGoByTheirData) {
    // Each row holds the model's name, the data of its timebox, and the expected featured value
    // and priority. Without a priority in the data the model answers INT32_MAX, and isFeatured in
    // the data changes DesperateBuy from 3 to 1.
    const std::tuple<const char *, Dictionary, int32_t, int32_t> cases[] = {
        {"BoostACoin", nullptr, 0, INT32_MAX},
        {"DesperateBuy", nullptr, 3, INT32_MAX},
        {"DesperateBuy", {{"isFeatured", 1}}, 1, INT32_MAX},
        {"StarterPackOffer", {{"priority", 5}}, 2, 5}};
    for (const auto &[name, data, featured, priority] : cases) {
        // The name is used again in each row, and adding to a timebox that still runs would not be
        // a fresh start. In the first row there is nothing to remove.
        timeboxes->RemoveEvent("any");
        timeboxes->AddEvent({"any", 60, data});
        const auto model = Type::Find("Tarrowby." + std::string(name) + "TimeboxModel")->Create<BaseTimeboxModel>();
        model->Initialize(timeboxes->GetEvent("any"));
        EXPECT_TRUE(model->IsActive());
        EXPECT_EQ(int32_t(model->IsFeatured()), featured) << name;
        EXPECT_THAT((std::vector{model->Priority(), model->PopupPriority()}), ElementsAre(priority, priority)) << name;
    }
    const auto boost = Type::Find("Tarrowby.BoostARewardTimeboxModel")->Create<BaseTimeboxModel>();
    boost->Initialize(timeboxes->GetEvent("any"));
    // The level is read at each call: the same model, initialized once, is inactive at 45 and
    // active at 46.
    for (const auto &[level, isActive] : {std::pair{45, false}, {46, true}}) {
        Player().SetUnlockedLevel(level);
        EXPECT_EQ(boost->IsActive(), isActive);
    }
}

TEST_F(HappyHourTest, ATimerTakesUpATimeboxThatBeginsLater) {
    SceneObject *object = SceneObject::New("Timer");
    // The object sleeps while its components are added and their fields set, so the timer wakes up
    // with its event name and label in place.
    object->SetActive(false);
    auto &timer = *object->AddComponent<TimeboxTimer>();
    Label *label = object->AddComponent<Label>();
    Instance::Of(timer).Set("eventName", "party");
    Instance::Of(timer).Set("timer", ToValue(label));
    object->SetActive(true);
    Step();
    EXPECT_EQ(label->Text(), "");
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The label shows them as soon as the
    // timebox is added, without a step in between.
    timeboxes->AddEvent({"party", 3725});
    EXPECT_EQ(label->Text(), "01:02:05");
    // Two or three seconds have been counted by now, depending on where the ticks fall, so both
    // texts are right.
    Step(150);
    EXPECT_THAT(label->Text(), testing::AnyOf("01:02:03", "01:02:02"));
}

TEST_F(HappyHourTest, AnOverlayClosesAtATapOnceItIsThere) {
    SceneObject *object = SceneObject::New("Overlay");
    auto &overlay = *object->AddComponent<GenericOverlayScreen>();
    auto *group = object->AddComponent<CanvasGroup>();
    Instance::Of(overlay).Set("overlayCanvas", ToValue(group));
    // Press and release are posted with steps between them, so that the game sees them in
    // different frames.
    const auto tap = [this] {
        Input::PostTouch(TouchPhase::Began, {5, 5});
        Step(2);
        Input::PostTouch(TouchPhase::Ended, {5, 5});
        Step(2);
    };
    overlay.Setup();
    overlay.Show();
    EXPECT_EQ(group->Alpha(), 0);
    Step();
    EXPECT_EQ(group->Alpha(), 1);
    // This tap comes before the overlay has reported that it is fully shown, so it must not close
    // it.
    tap();
    overlay.OnShowComplete();
    EXPECT_TRUE(overlay.CanCloseOnClick && overlay.Showing());
    // This tap starts the closing: CanCloseOnClick falls at once, but Showing lasts until
    // OnHideComplete has been called and a step has passed.
    tap();
    EXPECT_FALSE(overlay.CanCloseOnClick) << "it goes";
    overlay.OnHideComplete();
    Step();
    EXPECT_FALSE(overlay.Showing());

    // With tapToClose off, the same tap on a fully shown overlay changes nothing.
    Instance::Of(overlay).Set("tapToClose", false);
    overlay.Show();
    overlay.OnShowComplete();
    tap();
    EXPECT_TRUE(overlay.CanCloseOnClick);
}

}
}
