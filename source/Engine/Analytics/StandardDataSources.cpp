/*
 * Fills analytics reports by pairing field names with ways to read their values. Each constructor
 * registers its pairs through Provide, as a pointer to an event's member or as a lambda. A reader
 * that takes an event names the event type it reads from, while one without parameters asks a
 * service at the moment of reading. Most sources keep no state of their own. ReceiptDataSource
 * remembers an item between two events, and SessionDataSource starts a routine that sends the
 * session event once the client has an ID.
 */
#include "Engine/Analytics/StandardDataSources.h"

#include "Engine/Analytics/StandardEvents.h"
#include "Engine/Analytics/TutorialAnalyticsEvents.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Launch/IOstrelService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/Yielders.h"
#include "Engine/Social/SocialConnectTracker.h"
#include "Engine/State/IUserStateService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/Popup.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "GameServices/system/DeviceInfo.h"
#include "Hostside/Device/Platform.h"

namespace Norvex {

ABGroupDataSource::ABGroupDataSource() {
    Provide({"group_id"}, &ABGroupEvent::GroupID);
    Provide({"test_id"}, &ABGroupEvent::TestID);
}

AppConfigDataSource::AppConfigDataSource() {
    Provide({"config_id"}, &AppConfigEvent::configID);
    Provide({"config_val"}, &AppConfigEvent::configValue);
}

ContextualDataSource::ContextualDataSource() {
    // A negative amount means that there is none: -1 gives no value, while 0 is reported as 0.
    Provide({"amount"}, [](const IAmountEvent &event) {
        return event.Amount() < 0 ? std::nullopt : std::optional(event.Amount());
    });
    Provide({"item_id"}, &IItemIDEvent::ItemID);
    // This and the currency go through a lambda on `this`, so the virtual function is called when
    // the value is read. A subclass's override then takes effect, which it could not do during
    // this constructor.
    Provide({"bundle_id"}, [this](const IBundleIDEvent &event) { return BundleID(event); });
    Provide({"currency_cd"}, [this](const ICurrencyEvent &event) { return Currency(event); });
    Provide({"category_id"}, &ICategoryIDEvent::CategoryID);
    Provide({"item_qty"}, &IItemQuantityEvent::ItemQuantity);
}

FacebookDataSource::FacebookDataSource(IFacebookService &facebook) : facebook(facebook) {
    // Read through `this` for the same reason as the bundle ID: a subclass may name another
    // network.
    Provide({"network_id"}, [this] { return NetworkID(); });
    Provide({"facebook_id"}, [&facebook] { return facebook.ID(); });
    Provide({"user_name"},
            [](const SocialConnectCompleteEvent &event) { return GetData<std::string>("name", event.Data); });
    Provide({"user_birth_date"},
            [](const SocialConnectCompleteEvent &event) { return GetData<std::string>("birthday", event.Data); });
    // Reports only the first letter, in upper case: "female" becomes "F". An empty text stays
    // empty, as substr(0, 1) allows that, and a missing one gives an empty Value.
    Provide({"user_gender"}, [](const SocialConnectCompleteEvent &event) {
        const std::optional<std::string> gender = GetData<std::string>("gender", event.Data);
        return gender ? Value(ToUpper(gender->substr(0, 1))) : Value();
    });
    Provide({"user_email"},
            [](const SocialConnectCompleteEvent &event) { return GetData<std::string>("email", event.Data); });
}

PurchaseFailureDataSource::PurchaseFailureDataSource() {
    // The parameter has no name because only its type matters: it ties the constant to failed
    // purchases.
    Provide({"error_cd"}, [](const PurchaseFailureEvent &) { return "transaction_failure"; });
    Provide({"error_desc"}, [](const PurchaseFailureEvent &event) { return NameOf(event.failure.Reason); });
    // The same reason as in error_desc, but as the enum's number. Renumbering the enum would
    // change what is reported.
    Provide({"external_error_cd"}, [](const PurchaseFailureEvent &event) { return int32_t(event.failure.Reason); });
}

ReceiptDataSource::ReceiptDataSource(EventService &events) {
    events.AddEventHandler<PurchaseInitiatedEvent>(this, &ReceiptDataSource::OnPurchaseInitiated);
    // Takes the general event type because two unrelated kinds of event need the SKU. ItemSKU
    // tells them apart and answers the others with an empty text.
    Provide({"item_sku"}, [this](const IGameEvent &event) { return ItemSKU(event); });
    Provide({"store_transaction_id"}, &PurchaseSuccessEvent::transactionID);
    Provide({"price"}, &PurchaseSuccessEvent::displayedPrice);
}

// A new attempt replaces the SKU of an earlier one that has not been reported.
void ReceiptDataSource::OnPurchaseInitiated(PurchaseInitiatedEvent &event) { lastSKUTried = event.sku; }

// Reading the SKU uses it up, so call this once for each event. After an attempt at "gems_10", the
// first call with the failure returns "gems_10" and a second one returns "".
std::string ReceiptDataSource::ItemSKU(const IGameEvent &event) {
    if (const auto *const success = dynamic_cast<const PurchaseSuccessEvent *>(&event)) {
        // A success ends the attempt. It carries its own store item, so the remembered SKU is
        // dropped and a later failure can't report it.
        lastSKUTried.clear();
        return success->storeItem ? success->storeItem->ProductId : "";
    }
    // The exact type is compared here, unlike in the cast above, so a subclass of
    // PurchaseFailureEvent gets "" and leaves the SKU in place.
    return typeid(event) == typeid(PurchaseFailureEvent) ? std::exchange(lastSKUTried, "") : "";
}

SessionDataSource::SessionDataSource(IConnectionService &connection, IUserStateService &user, gs::Client &client,
                                     EventService &events, AsyncService &async)
    : connection(connection), user(user), client(client), events(events) {
    // The lambdas below capture the services by reference, so the services must outlive this
    // source.
    Provide({"loc"}, [&client] { return client.GetIdentifier("locale"); });
    Provide({"backend_id"}, [&client] { return client.ClientId(); });
    // The first session takes precedence: it is "IN" even if the session type is Update.
    Provide({"session_type"}, [&user] {
        ISessions &sessions = user.Sessions();
        return sessions.FirstSession() ? "IN" : sessions.SessionType() == SessionType::Update ? "UP" : "NONE";
    });
    Provide({"advertiser_id"}, [&client] { return client.DeviceInfo().AdvertisingIdentifier(); });
    Provide({"token_id"}, [&client] { return client.GetIdentifier<std::string>("deviceToken"); });
    Provide({"online"}, [&connection] { return connection.Connected() ? "y" : "n"; });
    // A computer's connection counts as wi-fi.
    Provide({"connection_type"}, [&connection] { return connection.Connected() ? "wi-fi" : "none"; });
    // Looks the service up at each reading, so it need not exist when this source is created.
    // Without it the field is empty.
    Provide({"ostrel"}, [] {
        const ServiceRef<IOstrelService> device;
        return device ? device->GetOstrel() : "";
    });
    // The routine runs on this object's members, so the object must live until the routine has
    // ended.
    async.StartRoutine(SendSessionData());
}

// Sends the session event once the client ID is known, and a second time if the push token turns
// up only afterwards.
Routine SessionDataSource::SendSessionData() {
    // Yields first, so that no event is sent from within the constructor.
    co_await Yielders::YieldNull();
    // Has no limit on attempts: without a client ID no session event is sent at all. A missing ID
    // and an empty one count the same.
    while (client.ClientId().value_or("").empty())
        co_await Yielders::WaitForSeconds(CLIENT_ID_POLL_INTERVAL);
    // Checked before the first event is sent. If the token is there already, the loop below is
    // skipped and the event is sent just once.
    bool isTokenKnown = HavePushToken();
    DispatchSessionDataEvent();
    // Checks at once and then each second, up to 60 times. If the token comes 2.5 seconds after
    // the first event, the fourth check finds it, sends the event again and ends the loop. If it
    // never comes, no second event follows.
    for (int32_t attempt = 0; !isTokenKnown && attempt < MAX_POLL_ATTEMPTS; ++attempt) {
        isTokenKnown = HavePushToken();
        if (isTokenKnown)
            DispatchSessionDataEvent();
        else
            co_await Yielders::WaitForSeconds(1);
    }
}

// Sends one of the two types, never both. The platform is fixed when the app is built.
void SessionDataSource::DispatchSessionDataEvent() {
    if constexpr (Platform::IsAndroid)
        events.Dispatch<AndroidSessionDataEvent>();
    else
        events.Dispatch<SessionDataEvent>();
}

// Reads the same identifier as the token_id field, so when this is true the field has a value to
// report.
bool SessionDataSource::HavePushToken() const { return !client.GetIdentifier<std::string>("deviceToken").empty(); }

SocialDataSource::SocialDataSource() {
    // An empty referrer means that no one place led to the connection, and is reported as
    // "auto_connect".
    Provide({"social_ref"}, [](const ISocialReferrerEvent &event) {
        return event.SocialReferrer().empty() ? "auto_connect" : event.SocialReferrer();
    });
}

StoreClickDataSource::StoreClickDataSource() {
    Provide({"product_sku"}, [](const StoreClickEvent &event) { return event.Identifier; });
}

TimeSpanDataSource::TimeSpanDataSource() { Provide({"timespan"}, &ITimeSpanEvent::TimeSpan); }

TutorialDataSource::TutorialDataSource() {
    // GameTutorialSkipEvent inherits both members, so they hold the step at which the player left.
    Provide({"step_num"}, &Events::GameTutorialStepEvent::stepNumber);
    Provide({"step_label"}, &Events::GameTutorialStepEvent::stepLabel);
}

// --- Descriptions ---

void ABGroupDataSource::Describe(TypeDescription<ABGroupDataSource> type) { type.Base<AnalyticsDataSource>(); }
void AppConfigDataSource::Describe(TypeDescription<AppConfigDataSource> type) { type.Base<AnalyticsDataSource>(); }
void ContextualDataSource::Describe(TypeDescription<ContextualDataSource> type) { type.Base<AnalyticsDataSource>(); }
// The types listed in Constructor must match the real constructor's parameters, in the same order.
// Change both together.
void FacebookDataSource::Describe(TypeDescription<FacebookDataSource> type) {
    type.Base<AnalyticsDataSource>().Constructor<IFacebookService &>();
}
void PurchaseFailureDataSource::Describe(TypeDescription<PurchaseFailureDataSource> type) {
    type.Base<AnalyticsDataSource>();
}
void ReceiptDataSource::Describe(TypeDescription<ReceiptDataSource> type) {
    type.Base<AnalyticsDataSource>().Constructor<EventService &>();
}
void SessionDataSource::Describe(TypeDescription<SessionDataSource> type) {
    type.Base<AnalyticsDataSource>()
        .Constructor<IConnectionService &, IUserStateService &, gs::Client &, EventService &, AsyncService &>();
}
void SocialDataSource::Describe(TypeDescription<SocialDataSource> type) { type.Base<AnalyticsDataSource>(); }
void StoreClickDataSource::Describe(TypeDescription<StoreClickDataSource> type) { type.Base<AnalyticsDataSource>(); }
void TimeSpanDataSource::Describe(TypeDescription<TimeSpanDataSource> type) { type.Base<AnalyticsDataSource>(); }
void TutorialDataSource::Describe(TypeDescription<TutorialDataSource> type) { type.Base<AnalyticsDataSource>(); }
// The names are separate strings, so renaming a class does not change the name it is registered
// under.
DESCRIBED_TYPE(ABGroupDataSource, "Norvex.ABGroupDataSource")
DESCRIBED_TYPE(AppConfigDataSource, "Norvex.AppConfigDataSource")
DESCRIBED_TYPE(ContextualDataSource, "Norvex.ContextualDataSource")
DESCRIBED_TYPE(FacebookDataSource, "Norvex.FacebookDataSource")
DESCRIBED_TYPE(PurchaseFailureDataSource, "Norvex.PurchaseFailureDataSource")
DESCRIBED_TYPE(ReceiptDataSource, "Norvex.ReceiptDataSource")
DESCRIBED_TYPE(SessionDataSource, "Norvex.SessionDataSource")
DESCRIBED_TYPE(SocialDataSource, "Norvex.SocialDataSource")
DESCRIBED_TYPE(StoreClickDataSource, "Norvex.StoreClickDataSource")
DESCRIBED_TYPE(TimeSpanDataSource, "Norvex.TimeSpanDataSource")
DESCRIBED_TYPE(TutorialDataSource, "Norvex.TutorialDataSource")

}
