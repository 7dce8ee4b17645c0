/*
 * Sells store items through a web checkout and grants what was paid there.
 * CreateSessionForPurchase asks the backend for a session and opens the checkout; word of a
 * payment then comes from the checkout's callbacks, a deep link, a focus change or a search for
 * unconsumed purchases. These all lead to TryConsumePurchase, which fetches the backend's record,
 * and from there the order is grant, save, consume. One attempt at a time is awaited, and a set of
 * ids in progress keeps several reports of one payment from being handled side by side.
 */
#include "Game/Store/WebPayments/AppChargeService.h"

#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Configuration/Economy/PaymentLinkConfig.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/Offers/OfferPurchases.h"
#include "Game/Store/Purchases/PurchaseContexts.h"
#include "Game/Store/Purchases/PurchaseHandlers.h"
#include "Game/Store/Purchases/PurchaseStatistics.h"
#include "Game/UI/PopupConfigs.h"

#include "AuthSdk/AuthService.h"
#include "Engine/Haptics/VibrationService.h"
#include "Engine/Native/FindPlugin.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/CatalogueWait.h"
#include "Engine/Store/PurchaseRewardFulfiller.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"
#include "GameServices/analytics/MTXTrackingData.h"
#include "Hostside/Device/AppIdentifier.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Web/ServerRoot.h"
#include "Hostside/Web/SharedSecret.h"
#include "OstrelSdk/OstrelService.h"

namespace Tarrowby {

using namespace Norvex;
namespace Sdk = Kelvane::CommonSdk;

static void NotePayment(std::string_view message) { Services::GetLogger<AppChargeService>().Info(message); }
static void ReportPayment(std::string_view message) { Services::GetLogger<AppChargeService>().Error(message); }

// A configured token is returned unchanged. For an empty one the result is the hex form of an
// HMAC-SHA256 made from the purpose and the shared secret, so "checkout" and "publisher" get
// different values.
static std::string TokenOr(const std::string &token, std::string_view purpose) {
    const auto bytes = [](std::string_view text) {
        return ByteView(reinterpret_cast<const uint8_t *>(text.data()), text.size());
    };
    return token.empty() ? ToHex(HmacSha256(bytes(purpose), bytes(SharedSecret::Current()))) : token;
}

// Passes on what the checkout says, as long as the service exists.
class AppChargeService::Callbacks final : public ICheckoutPurchase {
public:
    explicit Callbacks(AppChargeService &service) : service(&service) {}

    void OnPurchaseSuccess(const CheckoutOrder &order) override {
        if (service)
            service->OnPaid(order);
    }
    void OnPurchaseCanceled(const CheckoutError &error, const CheckoutOrder &) override {
        if (service)
            service->OnNotPaid("Canceled", error);
    }
    void OnPurchaseFailed(const CheckoutError &error, const CheckoutOrder &) override {
        if (service)
            service->OnNotPaid("Failed", error);
    }
    void OnInitialized() override {
        if (service)
            service->OnCheckoutReady();
    }
    void OnInitializeFailed(const CheckoutError &error) override {
        ReportPayment(Format("AppCharge SDK Initialize Failed: Code: {0}, Message: {1}", error.code, error.message));
        if (service)
            service->sdkInitialized = false;
    }

private:
    Ref<AppChargeService> service;
};

class AppChargeService::FocusListener final : public Component {
public:
    void OnApplicationFocus(bool isFocused) override {
        if (service)
            service->OnFocus(isFocused);
    }
    Ref<AppChargeService> service;
};

AppChargeService::AppChargeService(const Config &config, IGrantedPurchases &grantedPurchases)
    : config(config), grantedPurchases(grantedPurchases), callbacks(std::make_shared<Callbacks>(*this)) {
    Services::Client()->OnDeepLink().AddForEach(Delegate(this, &AppChargeService::OnDeepLink));
    // Each MapReady tries the checkout again until OnCheckoutReady has set sdkInitialized, so a
    // failed start can be made good later in the same run.
    Services::Event()->AddEventHandler<MapReady>(this, &AppChargeService::InitializeCheckout);
    SceneObject *host = SceneObject::New("AppChargeService");
    // The host must outlive the scene it was made in, or focus changes would stop reaching the
    // service after the next scene load.
    host->SurviveSceneLoads();
    host->AddComponent<FocusListener>()->service = this;
}

AppChargeService::~AppChargeService() { EndLife(); }

bool AppChargeService::PaymentLinksEnabled() {
    const PaymentLinkConfig *links = PaymentLinkData::Config();
    return links && links->IsAvailableOnThisDevice();
}

std::string AppChargeService::PlayerId() {
    const Kelvane::AuthSdk::PlayerInfoPtr player = PlayerInfoHelper::PlayerInfo();
    return player ? player->PlayerId() : "";
}

bool AppChargeService::UsePaymentLinks() const {
    // Both are needed: the device must offer payment links and the player must have chosen them.
    // The stored choice stays as it is while links are unavailable.
    return PaymentLinksEnabled() && ServiceRef<User>()->GetComponent<PaymentLinkData>()->UsePaymentLinks();
}

void AppChargeService::SetUsePaymentLinks(bool value) {
    User &user = *ServiceRef<User>();
    const PaymentLinkData &choice = *user.GetComponent<PaymentLinkData>();
    // Setting the same value again returns here, which spares a needless ApplyChanges.
    if (choice.UsePaymentLinks() == value)
        return;
    choice.SetUsePaymentLinks(value);
    user.ApplyChanges();
}

// --- The checkout ---

void AppChargeService::InitializeCheckout() {
    if (sdkInitialized)
        return;
    if (!checkout && PaymentLinksEnabled())
        checkout = FindPlugin<ICheckoutController>();
    // PaymentLinksEnabled is asked again because the plugin may have been found at an earlier
    // call, and links may have been switched off since.
    if (!checkout || !PaymentLinksEnabled()) {
        // What was paid before web payments were switched off is still owed.
        if (!std::exchange(hasLookedForOldPurchases, true))
            CheckUnConsumedPurchases();
        return;
    }
    NotePayment(Format("Apple Pay available: {0}", ApplePay::CanMakePayments()));
    try {
        // Returning from Init doesn't mean the checkout is ready. That is known only when the
        // callbacks report OnInitialized, so sdkInitialized isn't set here.
        checkout->Init(TokenOr(config.checkoutToken, "checkout"), "production", callbacks);
    } catch (const Error &error) {
        ReportPayment("Failed to initialize AppCharge SDK: " + error.Message());
    }
}

void AppChargeService::OnCheckoutReady() {
    NotePayment("AppCharge SDK Initialized: " + (checkout ? checkout->GetSdkVersion() : ""));
    sdkInitialized = true;
    if (checkout)
        checkout->SetConfiguration("useInternalBrowser", "true");
    // Finds payments that were made but not consumed earlier, for instance because the game was
    // closed while the checkout was open.
    CheckUnConsumedPurchases();
}

void AppChargeService::CreateSessionForPurchase(IPurchaseContextWithItem &context) {
    // Ignores a second tap.
    if (isAwaited && currentPurchaseContext == &context)
        return;
    // Sent before the busy check below, so a context that is refused there has also seen its start
    // before its failure.
    HardPurchaseStarted started;
    started.Context = &context;
    Services::Event()->Dispatch(started);
    // Another attempt is still awaited. Only the new context is told of a failure; the state of
    // the running attempt isn't touched.
    if (isAwaited && currentPurchaseContext) {
        HardPurchaseFailure failure;
        failure.Context = &context;
        return Services::Event()->Dispatch(failure);
    }
    currentPurchaseContext = KeptContext(&context);
    // From here on, answers about the former purchase no longer count as current. If it turns out
    // to be paid, Grant gives it a context of its own instead of paying it into this one.
    currentPurchase.reset();
    isAwaited = true;
    transactionFailedPopupShown = false;

    // Without a connection service the attempt goes on; only a service that reports no connection
    // stops it.
    if (const ServiceRef<IConnectionService> connection; connection && !connection->Connected())
        return Fail();
    if (!sdkInitialized) {
        ReportPayment("AppCharge SDK not initialized when trying to create a session for purchase.Please initialize "
                      "the SDK before calling CreateSessionForPurchaseWithSdk");
        return Fail();
    }
    std::shared_ptr<HardStoreItem> item;
    // Grant pays into the waiting context only if that has an item, so a missing one is looked up
    // before the purchase begins.
    if (!context.Item() && ServiceRef<IStoreItemProvider>()->TryGetItem(context.ProductId(), item, true))
        context.SetItem(item);
    const std::string body = Sdk::ToJson(PurchaseData(context), Sdk::AdvancedFormatting::Indented);
    auto request = RequestFor(true, "");
    NotePayment("Purchase URL: " + request.Build()->Uri().AbsoluteUri());
    request.Header("x-publisher-token", TokenOr(config.publisherToken, "publisher"))
        .Body(Bytes(body.begin(), body.end()));
    SendJsonRequest<CreateSessionResponse>(request.Build(), Delegate(this, &AppChargeService::OpenCheckout),
                                           Delegate(this, &AppChargeService::Fail));
}

void AppChargeService::OpenCheckout(const CreateSessionResponse &session) {
    // Must be set before AwaitCheckout, which reads the id from it, and before the checkout opens,
    // because OnPaid ignores a success while there is no current purchase.
    currentPurchase = session;
    AwaitCheckout();
    try {
        // Two ids are in play: the checkout is opened with appChargePurchaseId, while the backend
        // requests and IsCurrent use data.id.
        checkout->OpenCheckout(session.data.appChargePurchaseId, session.parsedUrl, PlayerId());
    } catch (const Error &error) {
        ReportPayment("Error opening checkout: " + error.Message());
        Fail();
    }
}

void AppChargeService::OnPaid(const CheckoutOrder &order) {
    NotePayment(Format("AppCharge SDK Purchase Success: OrderId: {0}, Payment Method: {1}", order.orderId,
                       order.paymentMethodName));
    // The callback alone grants nothing. It only starts the look-up by the backend's id, and the
    // record found there decides.
    if (currentPurchase)
        TryConsumePurchase(currentPurchase->data.id);
}

void AppChargeService::OnNotPaid(std::string_view outcome, const CheckoutError &error) {
    const std::string message =
        Format("AppCharge SDK Purchase {0}: Code: {1}, Message: {2}", outcome, error.code, error.message);
    if (outcome == "Failed")
        ReportPayment(message);
    else
        NotePayment(message);
    Fail();
}

void AppChargeService::OnDeepLink(const std::string &link) {
    const PurchaseLink answer = PurchaseStatusUtils::ParseStatusFromDeepLink(link);
    NotePayment(Format("Deeplink status: {0}", NameOf(answer.status)));
    // A success is followed up for whichever purchase the link names, since one that isn't current
    // may have been paid too. The other answers matter only to the attempt that is waiting.
    if (answer.status == PurchaseStatus::Success)
        return TryConsumePurchase(answer.purchaseId);
    // Ignores links that tell nothing of a purchase, and those of purchases other than the current one.
    if (answer.status == PurchaseStatus::Unknown || !IsCurrent(answer.purchaseId))
        return;
    // Closing the checkout ends the wait but keeps currentPurchase, so a later focus change can
    // still discover that it was paid.
    if (answer.status == PurchaseStatus::Close)
        EndPurchaseFlow();
    else
        Fail();
}

// Once the player has come back from the checkout, the game waits only a few seconds for its answer. If he has paid all
// the same, a later check finds the purchase.
void AppChargeService::OnFocus(bool isFocused) {
    // Runs when focus is lost as well as when it returns; only the return restarts the waiting
    // time below.
    CheckCurrentPurchaseIsUnconsumed();
    if (isFocused && isAwaited && currentPurchase)
        AwaitCheckout();
}

void AppChargeService::AwaitCheckout() {
    patience.Stop();
    // The id is captured so that a timer set for one purchase can't end the wait for another. A
    // purchase in processing is left alone, because OnPurchaseKnown or OnPurchaseError settles it.
    // Callers must make sure that currentPurchase is set.
    patience = Patience::CallAfter(PATIENCE_SECONDS, {this, [this, id = currentPurchase->data.id] {
                                                          if (IsCurrent(id) && !purchasesBeingProcessed.contains(id))
                                                              EndPurchaseFlow();
                                                      }});
}

void AppChargeService::CheckCurrentPurchaseIsUnconsumed() {
    if (!currentPurchase || purchasesBeingProcessed.contains(currentPurchase->data.id))
        return;
    // The id is captured because currentPurchase may have changed by the time the answer comes. If
    // the list doesn't contain it, nothing happens, as the player may still be paying.
    const auto onSuccess = [this, id = currentPurchase->data.id](const MultiplePurchaseResponses &purchases) {
        for (const PurchaseResponseData &purchase : purchases.data) {
            if (purchase.id == id)
                return TryConsumePurchase(id);
        }
    };
    SendJsonRequest<MultiplePurchaseResponses>(RequestFor(false, "").Build(), {this, onSuccess},
                                               Delegate(this, &AppChargeService::Fail));
}

void AppChargeService::CheckUnConsumedPurchases() {
    const auto onSuccess = [this](const MultiplePurchaseResponses &purchases) {
        // The list may include purchases that are being handled already; TryConsumePurchase skips
        // those.
        for (const PurchaseResponseData &purchase : purchases.data)
            TryConsumePurchase(purchase.id);
    };
    SendJsonRequest<MultiplePurchaseResponses>(
        RequestFor(false, "").Build(), {this, onSuccess},
        {this, [] { Services::GetLogger<AppChargeService>().Warn("Could not retrieve unconsumed purchases."); }});
}

// --- Granting and consuming ---

bool AppChargeService::IsCurrent(std::string_view purchaseId) const {
    return currentPurchase && currentPurchase->data.id == purchaseId;
}

void AppChargeService::TryConsumePurchase(const std::string &purchaseId) {
    // The insert works as a lock for each id. If the checkout reports a purchase and a deep link
    // then names the same one, the second insert fails and the call returns. Every way out of the
    // processing must erase the id again, or the purchase would be ignored until the service is
    // created anew. A malformed id is turned away before it enters the set.
    if (!PurchaseStatusUtils::IsPurchaseId(purchaseId) || !purchasesBeingProcessed.insert(purchaseId).second)
        return;
    const auto onKnown = [this, purchaseId](const PurchaseResponse &answer) {
        // Grant looks the SKU up among the store items, so it has to wait for the catalogue. The
        // record is copied because the wait can outlast the answer it came in.
        WhenCatalogueIsLoaded(
            {this, [this, purchaseId, record = answer.data] { OnPurchaseKnown(purchaseId, record); }});
    };
    SendJsonRequest<PurchaseResponse>(RequestFor(false, "/" + purchaseId).Build(), {this, onKnown},
                                      {this, [this, purchaseId] { OnPurchaseError(purchaseId); }});
}

void AppChargeService::OnPurchaseKnown(const std::string &purchaseId, const PurchaseResponseData &record) {
    if (record.completed && !record.consumed) {
        // True when an earlier pass granted the rewards but couldn't save or consume. Tracking and
        // granting are then skipped, and only the save and the consuming are tried again.
        const bool isGranted = grantedPurchases.Contains(purchaseId);
        if (!isGranted) {
            TrackMTX(record);
            Grant(purchaseId, record);
        }
        // The save must succeed before the backend is told. If the purchase were consumed first
        // and the game closed before saving, the rewards would be lost and no later check would
        // grant them.
        if (grantedPurchases.Write())
            return Consume(purchaseId, record);
        ReportPayment("A purchase on the web cannot be saved. It is consumed when that has been possible.");
    } else if (record.completed) {
        // Another device of the same player has consumed the purchase.
        NotePayment("Purchase already consumed");
        // The current purchase is dropped because nothing more can come of it. In the branch for
        // an uncompleted one it is kept, so that a later focus change asks again.
        if (IsCurrent(purchaseId)) {
            currentPurchase.reset();
            EndPurchaseFlow();
        }
    } else {
        NotePayment("Purchase not completed");
        if (IsCurrent(purchaseId))
            EndPurchaseFlow();
    }
    // Not reached after Consume, which keeps the id locked until its own request has been
    // answered.
    purchasesBeingProcessed.erase(purchaseId);
}

// The rewards are granted already, so a failure isn't shown: the next check tries again.
void AppChargeService::Consume(const std::string &purchaseId, const PurchaseResponseData &record) {
    auto request = RequestFor(true, "/" + purchaseId + "/consume");
    SendJsonRequest<PurchaseResponse>(request.Build(),
                                      {this,
                                       [this, purchaseId, record](const PurchaseResponse &answer) {
                                           NotePayment(Format("Consumed: {0}", answer.data.consumed));
                                           purchasesBeingProcessed.erase(purchaseId);
                                           // Sent only after the consume request has succeeded, so
                                           // retries after failures don't report the same rewards
                                           // again.
                                           TrackStorekitRewards(record);
                                       }},
                                      {this, [this, purchaseId] { purchasesBeingProcessed.erase(purchaseId); }});
}

void AppChargeService::OnPurchaseError(const std::string &purchaseId) {
    // Unlocks the id first, so that a later check can ask for this purchase again. The failure
    // concerns the player only if the purchase is the current one.
    purchasesBeingProcessed.erase(purchaseId);
    if (IsCurrent(purchaseId))
        Fail();
}

// Grants the rewards in the record, which include the bonus that was shown. They go to the context that waits for the
// purchase, or else to a new one.
void AppChargeService::Grant(const std::string &purchaseId, const PurchaseResponseData &record) {
    // Being current isn't enough: once the wait has ended, by timeout for example, the context has
    // already been told of a failure, so the rewards go to a new context instead.
    if (IsCurrent(purchaseId) && isAwaited && currentPurchaseContext && currentPurchaseContext->Item()) {
        const Ref<IPurchaseContextWithItem> context = currentPurchaseContext;
        return GrantRewards(*context, record.Rewards(context->Item()->Rewards), purchaseId);
    }
    std::shared_ptr<HardStoreItem> item;
    if (!ServiceRef<IStoreItemProvider>()->TryGetItem(record.sku, item, true)) {
        ReportPayment(Format("AppCharge purchase {0}: SKU {1} was not found. Its recorded rewards are granted.",
                             purchaseId, record.sku));
        item = std::make_shared<HardStoreItem>();
        item->ProductId = record.sku;
        // The amount is recorded in hundredths, so 499 becomes a price of 4.99.
        item->price = float(record.purchaseAmount) / 100;
    }
    const auto context = std::make_shared<LatePurchaseContext>(item, PurchaseNote::From(record.note));
    // The list keeps the context alive after this method returns, since the rewards are displayed
    // later. ProcessDisplay removes it when that is done.
    recoveredContexts.push_back(context);
    GrantRewards(*context, record.Rewards(item->Rewards), purchaseId);
}

void AppChargeService::TellOfLatePurchase(LatePurchaseContext &context, const RewardModels &rewards) {
    // The reference cast throws for any other kind of item; it relies on Grant, which builds these
    // contexts with a HardStoreItem.
    const std::shared_ptr<StoreItem> granted = context.note.AddTo(dynamic_cast<HardStoreItem &>(*context.Item()));
    // The rewards from the record replace those of the item, so the event tells what was really
    // granted.
    granted->SetRewards(rewards);
    UnawaitedItemGranted event;
    event.Item = granted;
    event.Source = &context;
    event.IsReported = true;
    Services::Event()->Dispatch(event);
}

void AppChargeService::GrantRewards(IPurchaseContextWithItem &context, const RewardModels &rewards,
                                    const std::string &purchaseId) {
    const auto item = std::dynamic_pointer_cast<HardStoreItem>(context.Item());
    if (item) {
        // The purchase id is the key of this payout, which ties it to this one purchase and not to
        // the item, which may be bought many times.
        PaidOnce::Pay(PaidOnce::PURCHASE, purchaseId, [&] { PurchaseDisplay::Grant(rewards, context); });
        PurchaseStatistics::CollectFromWeb(*item, rewards);
    }
    // Noted after the payout and before OnPurchaseKnown calls Write, so that one save covers this
    // purchase too.
    grantedPurchases.Add(purchaseId);
    OfferPurchases::OnGranted(context);
    if (auto *late = dynamic_cast<LatePurchaseContext *>(&context))
        TellOfLatePurchase(*late, rewards);

    transactionFailedPopupShown = false;
    // Cleared before PurchaseSuccessEvent goes out, so a handler that starts another purchase
    // isn't refused as busy, and EndPurchaseFlow can't report this one as failed. When a late
    // purchase is granted, the context differs and an attempt still waiting goes on undisturbed.
    if (currentPurchaseContext == &context) {
        isAwaited = false;
        currentPurchaseContext = nullptr;
    }
    if (IsCurrent(purchaseId))
        currentPurchase.reset();
    const Ref<IPurchaseContextWithItem> kept = KeptContext(&context);
    if (item) {
        PurchaseSuccessEvent event;
        event.storeItem = context.Note().AddTo(*item);
        event.transactionID = purchaseId;
        event.displayedPrice = item->StorekitPrice;
        event.data = PaymentLinkPurchaseData(purchaseId);
        Services::Event()->Dispatch(event);
    }
    // The rewards have been granted by now; what follows only displays them, so a context that is
    // gone costs the player nothing.
    if (kept)
        PurchaseDisplay::AfterMessages(*kept, Delegate(this, &AppChargeService::ProcessDisplay));
    if (const ServiceRef<VibrationService> vibration; vibration)
        vibration->VibratePop();
}

void AppChargeService::ProcessDisplay(IPurchaseContextWithItem &context) {
    PurchaseDisplay::ShowRewards(
        context, {this, [this, kept = KeptContext(&context)] {
                      // The display takes time, and the context may have gone in the meantime.
                      if (!kept)
                          return;
                      HardPurchaseFinished finished;
                      finished.Context = kept.Get();
                      Services::Event()->Dispatch(finished);
                      // Must follow the dispatch, because removing a late context can destroy the
                      // object the event points to. For a context that isn't in the list this does
                      // nothing.
                      std::erase_if(recoveredContexts, [&](const auto &each) { return each.get() == kept.Get(); });
                  }});
}

// --- How an attempt fails ---

void AppChargeService::ShowTransactionFailedPopup() {
    // One attempt can be reported as failed more than once, but only the first call shows the
    // popup. A new attempt or a granted purchase resets the flag.
    if (std::exchange(transactionFailedPopupShown, true))
        return NotePayment("Transaction failed popup already shown this session, skipping duplicate popup");
    const auto message = std::make_shared<BasicMessagePopupConfig>();
    message->title = "currencystore_fail_title";
    message->mainText = "currencystore_fail_body";
    message->affirmativeText = "ok";
    message->hasCloseButton = true;
    Services::Popup()->DisplayImmediate(message);
}

void AppChargeService::EndPurchaseFlow() {
    // The exchange makes a second call for the same attempt return, so its context gets one
    // failure from here. The flag is already down when the event goes out, which lets a handler
    // start a new purchase.
    if (!std::exchange(isAwaited, false) || !currentPurchaseContext)
        return;
    HardPurchaseFailure failure;
    failure.Context = currentPurchaseContext.Get();
    Services::Event()->Dispatch(failure);
}

// --- Analytics ---

Dictionary AppChargeService::PaymentLinkPurchaseData(const std::string &purchaseUuid) {
    return {{"external_purchase", "payment_link"},
            {"external_purchase_service_data", Dictionary{{"purchaseUuid", purchaseUuid}, {"type", "AppCharge"}}}};
}

void AppChargeService::TrackMTX(const PurchaseResponseData &record) const {
    // This runs before Grant, so an Error that escaped from the analytics would keep the player
    // from getting the rewards. It is logged instead.
    try {
        gs::analytics::MTXTrackingData data(record.sku);
        data.AppId = AppIdentifier::Current;
        data.MarketId = NameOf(Kelvane::StorekitSdk::StorekitStoreUtils::GetCurrentPlatformStore());
        data.StoreTransactionId = record.id;
        data.LoccurrCd = record.purchaseCurrency;
        // Same hundredths as in Grant, written with two decimals: 500 becomes 5.00.
        data.LoccurrVal = Format("{0:0.00}", float(record.purchaseAmount) / 100);
        data.Ostrel = Kelvane::OstrelSdk::OstrelService::Service()->GetIdentifier();
        // Falls back to US when the device gives no region.
        data.LoccountryCd = Device::Region().empty() ? "US" : Device::Region();
        data.AddJsonValues(PaymentLinkPurchaseData(record.id));
        data.AddJsonVal("product_bundle_id", record.sku);
        data.AddExtraValue("product_details", Sdk::ToJson(record));
        if (const auto details = ServiceRef<IStoreItemProvider>()->GetProductDetails(record.sku))
            data.ProductDetails = details->GetParams();
        Services::Client()->Analytics().TrackMTX(data, {});
    } catch (const Error &) {
        CaughtExceptionLogger::Error<AppChargeService>();
    }
}

void AppChargeService::TrackStorekitRewards(const PurchaseResponseData &record) const {
    try {
        // A SKU that the store no longer knows has no details; the event is then sent with an
        // empty list of items.
        const auto details = ServiceRef<IStoreItemProvider>()->GetProductDetails(record.sku);
        const Dictionary values{{"ts", DateTime::UtcNow().Ticks()},
                                {"store_transaction_id", record.id},
                                {"items", details ? details->GetParams()["items"] : Value(List())},
                                {"External_purchase", "payment_link"}};
        Services::Client()->Analytics().TrackEvent("STOREKIT_REWARDS", values, true);
        Services::Client()->Analytics().Flush();
    } catch (const Error &) {
        CaughtExceptionLogger::Error<AppChargeService>();
    }
}

// --- The backend ---

Sdk::HttpRequestBuilder<> AppChargeService::RequestFor(bool isPost, const std::string &pathEnd) const {
    // The player id is escaped because it is one segment of the path. pathEnd is added unchanged,
    // so callers bring their own slash: "/" plus an id addresses one purchase, and an empty string
    // addresses the player's whole list. The ids used there have passed IsPurchaseId.
    const std::string address = ServerRoot::Fill(config.backendUrl) + "/v1/players/" +
                                Uri::EscapeDataString(PlayerId()) + "/purchases" + pathEnd;
    if (!isPost)
        return Sdk::HttpRequestBuilder<>::Get(address);
    auto request = Sdk::HttpRequestBuilder<>::Post(address);
    request.Header("Content-Type", "application/json");
    return request;
}

template <typename T>
void AppChargeService::SendJsonRequest(const Sdk::HttpRequestPtr<> &request, Delegate<void(const T &)> onSuccess,
                                       Action onError) {
    const Delegate<void(const Sdk::HttpResponsePtr<> &)> onAnswer = {
        this, [onSuccess](const Sdk::HttpResponsePtr<> &response) {
            // The throw leads to the Catch chained below, so a refused request, an empty answer
            // and unreadable JSON all end in onError, just like a failed connection. An exception
            // thrown inside onSuccess ends there as well.
            if (!response->IsSuccess() || !response->Body())
                throw std::runtime_error("The payments refused the request");
            const Bytes &body = *response->Body();
            onSuccess(Sdk::FromJson<T>(std::string_view(reinterpret_cast<const char *>(body.data()), body.size())));
        }};
    Kelvane::AuthSdk::AuthService::Service()->HttpService()->Request(request)->Then(onAnswer)->Catch(
        {this, [onError](const std::exception_ptr &) { onError(); }});
}

void AppChargeService::Config::Describe(TypeDescription<Config> type) {
    // A token left empty here makes TokenOr derive one.
    type.Fields<&Config::backendUrl, &Config::publisherToken, &Config::checkoutToken>();
}
void AppChargeService::Describe(TypeDescription<AppChargeService> type) {
    // The argument types must match the constructor, which receives the settings and the record of
    // granted purchases from outside.
    type.Interface<IPaymentLinksService>().Constructor<const Config &, IGrantedPurchases &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(AppChargeService, "Tarrowby.AppChargeService")

void AppChargeServiceInstaller::SetConfigurationObject() {
    *Services().GetServiceConfigurationObject<IPaymentLinksService, AppChargeService::Config>() = config;
}
void AppChargeServiceInstaller::Describe(TypeDescription<AppChargeServiceInstaller> type) {
    // As a described field, config can be filled from data; SetConfigurationObject then copies it
    // into the configuration object registered for the service.
    type.Base<AbstractServiceInstaller<IPaymentLinksService, AppChargeService>>()
        .Fields<&AppChargeServiceInstaller::config>();
}
DESCRIBED_TYPE(AppChargeServiceInstaller, "Tarrowby.AppChargeServiceInstaller")

}
