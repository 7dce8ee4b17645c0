#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Store/CampaignPurchaseEvents.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/mtx/StorekitHandler.h"
#include "GameServices/persist/Persistence.h"

namespace Norvex {

using gs::crm::CustomerRelationshipManager;
using gs::crm::v3::PendingPurchase;

// Lets campaigns sell through the store service, and tells them how their purchases have ended. Purchases paid before
// the campaigns are ready are stored until then, even over a restart.
class GSStorekitHandler final : public gs::mtx::StorekitHandler, public gs::persist::Persistable, public Target {
public:
    static constexpr std::string_view STOREKIT_IS_NOT_YET_INITIALIZED = "Storekit is not yet initialized";

    GSStorekitHandler() {
        RootProjectContext::OnBuiltInServicesResolved().Add(Delegate(this, &GSStorekitHandler::Initialize));
    }
    ~GSStorekitHandler() override {
        EndLife();
        if (handle)
            handle->Unregister();
    }
    static void Describe(TypeDescription<GSStorekitHandler> type) {
        type.Interface<gs::mtx::StorekitHandler>().Interface<gs::persist::Persistable>().Constructor<>();
    }

    bool IsReady() override { return initialized && ServiceRef<IStoreService>()->Initialized(); }
    bool IsValid(std::string_view sku) override {
        std::shared_ptr<StoreItem> item;
        return initialized && ServiceRef<IStoreItemProvider>()->TryGetItem(sku, item);
    }
    gs::OptionalText GetPrice(std::string_view sku) override {
        return initialized ? ServiceRef<IStoreItemProvider>()->GetLocalizedPriceStringForSKU(sku) : "";
    }

    void StartPurchase(const std::shared_ptr<PendingPurchase> &purchase) override {
        if (!initialized) {
            LogError(STOREKIT_IS_NOT_YET_INITIALIZED);
            return purchase->Cancel(STOREKIT_IS_NOT_YET_INITIALIZED);
        }
        RewardModels rewards;
        for (const auto &[key, value] : purchase->Items()) {
            const std::optional<SealedRewardModel> reward = RewardOf(key, value);
            if (!reward)
                return Refuse(*purchase, "The amount of " + std::string(key) + " is no whole number");
            rewards.push_back(*reward);
        }
        const auto item = std::make_shared<StoreItem>(purchase->Sku(), StorekitProductType::Consumable, rewards);
        if (std::shared_ptr<StoreItem> listed; ServiceRef<IStoreItemProvider>()->TryGetItem(purchase->Sku(), listed)) {
            item->ProductId = listed->ProductId;
            item->BundleID = listed->BundleID;
        }
        item->SetCampaignPurchase(purchase->Id(), purchase->Title());
        ServiceRef<IStoreService>()->BuySKU(item);
    }

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &, uint32_t, const Dictionary &data) override {
        settled = Lenient<List>(data, "skus").value_or(List());
    }
    Dictionary Persist(const std::string &) override { return {{"skus", settled}}; }

private:
    // Reads the amount as leniently as the client does when it checks a sale. Returns null if the amount can't be read.
    static std::optional<SealedRewardModel> RewardOf(std::string_view name, const Value &value) {
        const std::string key(name);
        if (!value.IsDictionary())
            return SealedRewardModel(key, 0);
        const Dictionary entry = value.AsDictionary();
        if (!entry.Has("amount"))
            LogError(Format("Programmer Failure: {0} is unexpected type.", key));
        const auto amount = entry.Has("amount") ? Lenient<int32_t>(entry, "amount") : 0;
        if (!amount)
            return {};
        return SealedRewardModel(key, *amount, DictionaryAt(entry, "data"));
    }

    // Cancels the purchase, and sends the event that the screens wait for.
    static void Refuse(PendingPurchase &purchase, const std::string &reason) {
        LogError(reason);
        PurchaseFailureEvent failure;
        failure.failure = {reason};
        failure.productSku = purchase.Sku();
        purchase.Cancel(reason);
        Services::Event()->Dispatch(failure);
    }

    void Initialize() {
        RootProjectContext::OnBuiltInServicesResolved().Remove(Delegate(this, &GSStorekitHandler::Initialize));
        // A game without a store needs no handler for it.
        if (!Services::Container().HasService<IStoreService>())
            return;
        handle = Services::Client()->Persistence().Register(*this);
        const auto events = Services::Event();
        events->AddEventHandler<StoreInitializedEvent>(this, &GSStorekitHandler::OnStoreInitialized);
        events->AddEventHandler<PurchaseSuccessEvent>(this, &GSStorekitHandler::OnPurchaseSuccess);
        events->AddEventHandler<PurchaseSettledEvent>(this, &GSStorekitHandler::OnPurchaseSettled);
        events->AddEventHandler<PurchasePendingEvent>(this, &GSStorekitHandler::OnPurchasePending);
        events->AddEventHandler<PurchaseFailureEvent>(this, &GSStorekitHandler::OnPurchaseFailure);
        initialized = true;
        if (CustomerRelationshipManager *campaigns = Campaigns())
            campaigns->OnCrmInitialized.Add(Delegate(this, &GSStorekitHandler::OnCampaignsInitialized));
        if (ServiceRef<IStoreService>()->Initialized())
            RaiseInitialized();
    }
    void OnStoreInitialized() { RaiseInitialized(); }

    // Returns null if the client's campaigns don't support purchases.
    static CustomerRelationshipManager *Campaigns() {
        try {
            CustomerRelationshipManager &campaigns = Services::Client()->CRM();
            campaigns.PendingPurchases();
            return &campaigns;
        } catch (const Error &) {
            return nullptr;
        }
    }
    static std::vector<std::shared_ptr<PendingPurchase>> PendingOf(const CustomerRelationshipManager &campaigns,
                                                                   std::string_view sku) {
        std::vector<std::shared_ptr<PendingPurchase>> found;
        for (const auto &[id, purchase] : campaigns.PendingPurchases()) {
            if (purchase->Sku() == sku)
                found.push_back(purchase);
        }
        return found;
    }

    void OnPurchaseSuccess(PurchaseSuccessEvent &event) {
        // Ignores payments with data: they are from the web, where campaigns sell nothing.
        if (event.storeItem && !event.data)
            Settle(event.storeItem->Sku, event.storeItem->CampaignPurchase());
    }
    void OnPurchaseSettled(PurchaseSettledEvent &event) { Settle(event.sku, event.campaignPurchase); }
    // Completes the campaign purchase with this id, and cancels the product's other pending ones, since the store sells
    // it only once at a time. Without an id, completes them all, as any may be the paid one.
    void Settle(const std::string &sku, const std::optional<std::string> &id) {
        CustomerRelationshipManager *campaigns = Campaigns();
        if (!campaigns)
            return;
        for (const std::shared_ptr<PendingPurchase> &purchase : PendingOf(*campaigns, sku)) {
            if (id && *id != purchase->Id()) {
                purchase->Cancel("Another purchase of the product was paid");
                continue;
            }
            CampaignPurchaseCompletedEvent event;
            event.purchase = purchase;
            Services::Event()->Dispatch(event);
            purchase->Complete();
        }
        if (campaigns->IsInitialized())
            return;
        settled.Add(id ? Value(Dictionary{{"sku", sku}, {"purchase", *id}}) : Value(sku));
        handle->Persist();
    }
    void OnCampaignsInitialized() {
        const List skus = std::exchange(settled, List());
        for (const Value &entry : skus) {
            if (entry.IsDictionary())
                Settle(Convert<std::string>(entry.AsDictionary()["sku"]),
                       Convert<std::string>(entry.AsDictionary()["purchase"]));
            else
                Settle(Convert<std::string>(entry), std::nullopt);
        }
        handle->Persist();
    }
    // Defers the campaigns' purchases of the product, so that no screen waits for a payment that is still to come.
    void OnPurchasePending(PurchasePendingEvent &event) {
        if (const CustomerRelationshipManager *campaigns = Campaigns())
            for (const std::shared_ptr<PendingPurchase> &purchase : PendingOf(*campaigns, event.productSku))
                purchase->Defer();
    }
    void OnPurchaseFailure(PurchaseFailureEvent &event) {
        CustomerRelationshipManager *campaigns = event.product ? Campaigns() : nullptr;
        if (!campaigns)
            return;
        for (const std::shared_ptr<PendingPurchase> &purchase : PendingOf(*campaigns, event.product->ProductId))
            purchase->Cancel(event.failure.Message.empty() ? NameOf(event.failure.Reason) : event.failure.Message);
    }

    static void LogError(std::string_view message) { Services::GetLogger<GSStorekitHandler>().Error(message); }

    bool initialized = false;
    std::shared_ptr<gs::persist::PersistenceHandle> handle;
    // Paid purchases to report to the campaigns once these are ready. Each is {"sku", "purchase"}, where
    // "purchase" is a PendingPurchase::Id(), or only the SKU if that id is unknown.
    List settled;
};
DESCRIBED_TYPE(GSStorekitHandler, "Norvex.GSStorekitHandler")

}
