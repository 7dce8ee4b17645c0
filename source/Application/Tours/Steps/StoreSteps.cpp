/*
 * Buys in the phone's store and in the web checkout, kills the game at a chosen step of a
 * purchase, and checks what was charged or left unconsumed. The means of stopping are set up
 * before the purchase begins: a callback at the store's moments, a handler of the game's success
 * event, or a fault in the backend's answers. The waits that follow choose "Pay" and return an
 * objection each time, so a purchase that simply runs to its end doesn't pass. Chosen store
 * answers also go into the tour's memory, from which RecallStoreAnswers can set them again.
 */
#include "Application/Tours/Finger.h"
#include "Application/Tours/Tour.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Purchases/PurchaseContexts.h"
#include "StandIns/Backend/Payments/Payments.h"
#include "StandIns/Phone/Billing.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {

namespace {

using StandIns::Billing;

// The buyer in purchases by tours. It is process-wide because the object that buys is often gone when the store
// answers.
constinit ProcessWide<StoreScrollObjectPurchaseContext> storeBuyer;

void BuyInStore(Tour &, const TourArguments &with) {
    StoreScrollObjectPurchaseContext &buyer = storeBuyer.Get();
    buyer.productId = with.Text(0);
    buyer.id = "tour";
    Norvex::ServiceRef<IPurchaseService>()->Purchase(buyer);
}

// Kills the game after one of the five steps of a purchase, which StorekitManager.h lists. After the third step, the
// goods are only in memory.
void BeKilledAfter(Tour &tour, int32_t step, const std::function<void()> &buy) {
    using enum Billing::Moment;
    if (step < 1 || step > 5)
        throw TourFailure("The steps of a purchase are numbered from 1 to 5");
    // The grant happens in the game and isn't taken from the store's moments, so the third step is
    // recognized by the event of a successful purchase.
    if (step == 3)
        Norvex::Services::Event()->AddEventHandler<Norvex::PurchaseSuccessEvent>([&tour] { tour.Kill(); });
    else
        Billing::Current().onMoment = [&tour, step](Billing::Moment moment) {
            // Looked up with step - 1, which the check above keeps within 0 to 4: step 2 gives
            // Charged and step 4 gives AskedToConsume. The third entry just fills the gap, since
            // step 3 takes the other branch.
            constexpr Billing::Moment last[] = {Asked, Charged, Charged, AskedToConsume, Consumed};
            if (moment == last[step - 1])
                tour.Kill();
        };
    // Comes after the callbacks are set, or the first moments could pass unnoticed.
    buy();
    tour.WaitUntil([] {
        // Repeated at each poll, since the sheet with this button may come up some time after the
        // purchase was asked for.
        StandIns::PhoneSheet::Choose("Pay");
        return Objection("The purchase has not come so far");
    });
}

void BuyAndBeKilled(Tour &tour, const TourArguments &with) {
    // BuyInStore reads the product from argument 0, which is the step in this phrase, so the
    // product is wrapped into arguments of its own.
    BeKilledAfter(tour, with.Number(0), [&] { BuyInStore(tour, TourArguments({with[1]})); });
}

void PayAndBeKilled(Tour &tour, const TourArguments &with) {
    BeKilledAfter(tour, with.Number(0), [&] {
        Finger finger(tour);
        finger.Tap(finger.Reach(with[1]));
    });
}

// Kills the game after one of the five steps of a purchase on the web. In the first, the backend records the purchase.
// To hold the game at some of the steps, the backend doesn't answer its requests.
void PayOnTheWebAndBeKilled(Tour &tour, const TourArguments &with) {
    const int32_t step = with.Number(0);
    if (step < 1 || step > 5)
        throw TourFailure("The steps of a purchase are numbered from 1 to 5");
    // Puts the fault on the path and returns a test for whether a further request has come. The
    // count so far is captured at once, so earlier requests don't matter: if there were 2, the
    // test holds from the third on.
    const auto hold = [&](const char *path, const StandIns::Fault &fault) {
        tour.Backend().AddFault(path, fault, StandIns::Backend::Always);
        return [&tour, path, before = tour.Backend().Requests(path).size()] {
            return tour.Backend().Requests(path).size() > before;
        };
    };
    // This is the test for step 1, where the checkout is open but nothing has been paid in it.
    // Steps 2, 4 and 5 replace it, and step 3 doesn't use it, since its event handler does the
    // killing.
    std::function<bool()> hasComeSoFar = [] { return StandIns::PhoneSheet::Shown() == "WebCheckout"; };
    if (step == 2)
        hasComeSoFar = hold("/purchases/", StandIns::Fault::Silent());
    else if (step == 3)
        Norvex::Services::Event()->AddEventHandler<Norvex::PurchaseSuccessEvent>([&tour] { tour.Kill(); });
    else if (step > 3)
        hasComeSoFar = hold("/consume", step == 4 ? StandIns::Fault::Silent() : StandIns::Fault::Lost());
    Finger finger(tour);
    finger.Tap(finger.Reach(with[1]));
    tour.WaitUntil([&] {
        // The test comes before the payment: in step 1, choosing "Pay" first would take the
        // purchase past the point where it should stop.
        if (step != 3 && hasComeSoFar())
            tour.Kill();
        else
            StandIns::PhoneSheet::Choose("Pay");
        return Objection("The purchase has not come so far");
    });
}

Billing::Answer StoreAnswerNamed(std::string_view name) {
    static const std::map<std::string_view, Billing::Answer> answers{{"rightly", Billing::Answer::Right},
                                                                     {"late", Billing::Answer::Late},
                                                                     {"twice", Billing::Answer::Twice},
                                                                     {"never", Billing::Answer::Missing},
                                                                     {"with a failure", Billing::Answer::Failure}};
    const auto found = answers.find(name);
    if (found == answers.end())
        throw TourFailure("The store answers rightly, late, twice, never or with a failure");
    return found->second;
}

void ChooseStoreAnswer(Tour &tour, const TourArguments &with) {
    // An unknown name throws here, before anything is remembered that RecallStoreAnswers would
    // then stumble over.
    Billing::Current().answers[with[0]] = StoreAnswerNamed(with[1]);
    tour.Memory("store").Set(with[0], with[1]);
}

void RecallStoreAnswers(Tour &tour) {
    // The memory holds the names and not the enum's values, so they go through the same lookup as
    // in the step itself.
    for (const auto &[call, name] : tour.Memory("store"))
        Billing::Current().answers[std::string(call)] = StoreAnswerNamed(name.AsText());
}

Objection HasCharged(Tour &, const TourArguments &with) {
    const int32_t charges = Billing::Charges();
    // The number has to match exactly, so a purchase charged twice fails the check just as one
    // that wasn't charged.
    return Unless(charges == with.Number(0), Format("It has {0} times", charges));
}

Objection HasPaidOnTheWeb(Tour &tour, const TourArguments &with) {
    const int32_t paid = tour.Backend().Steer<StandIns::Payments>()->Paid();
    return Unless(paid == with.Number(0), Format("There were {0}", paid));
}

Objection HasNothingLeftOnTheWeb(Tour &tour, const TourArguments &) {
    const int32_t left = tour.Backend().Steer<StandIns::Payments>()->Unconsumed();
    return Unless(left == 0, Format("There are {0}", left));
}

Objection HasNothingLeft(Tour &, const TourArguments &) {
    const std::vector<std::string> left = Billing::Unconsumed();
    return Unless(left.empty(), "It still has " + Join(", ", left));
}

const TourVocabulary storeWords(
    "The phone's store",
    {{"buy PRODUCT", "of the catalogue, as if it had been tapped somewhere", BuyInStore},
     {"be killed after step NUMBER of buying PRODUCT", "recorded, charged, granted, saved, consumed; pays in the store",
      BuyAndBeKilled},
     {"be killed after step NUMBER of paying at PLACE", "the same with the button of a screen", PayAndBeKilled},
     {"be killed after step NUMBER of paying on the web at PLACE", "the same, with the checkout",
      PayOnTheWebAndBeKilled},
     {"let the store answer CALL FAULT",
      "initialize, purchase, consume or refreshPurchases; rightly, late, twice, never or with a failure",
      ChooseStoreAnswer},
     {"have the store decline the late payments", "those that are still to come; it tells nobody",
      [](Tour &, const TourArguments &) { Billing::Decline(); }}},
    {{"the store has charged NUMBER times", "", HasCharged},
     {"every purchase asks the store", "as in a published build; one for developers can do without it",
      [](Tour &, const TourArguments &) {
          // Tests a constant of the build, so the result doesn't depend on what the tour has done
          // before.
          return Unless(!Norvex::IStoreService::CAN_FAKE_PURCHASES, "This build can do without it");
      }},
     {"nothing is left at the store", "every purchase is consumed", HasNothingLeft},
     {"NUMBER purchases are paid on the web", "", HasPaidOnTheWeb},
     {"nothing is left on the web", "the same for them", HasNothingLeftOnTheWeb}},
    RecallStoreAnswers);

}

}
