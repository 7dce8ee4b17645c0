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

// Lets campaigns sell through the store front, and tells them how their purchases ended. At a start the store can be
// quicker than they are: what it has settled by then is kept for them, also over a further start.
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
    // Amounts are read as leniently as when the sale was checked. None where one can't be read.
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

    // The screens wait for the store's answer.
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
        // A game without a store has no use for this.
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

    // None where they know no such purchases.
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
        // Campaigns sell nothing on the web.
        if (event.storeItem && !event.data)
            Settle(event.storeItem->Sku, event.storeItem->CampaignPurchase());
    }
    void OnPurchaseSettled(PurchaseSettledEvent &event) { Settle(event.sku, event.campaignPurchase); }
    // The store sells one of a product at a time. So others that are pending have come to nothing, unless nobody has
    // noted which one was paid.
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
    // Nobody has to wait at the sale for a payment that is still to come.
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
    // Purchases that ended before the campaigns were there: {"sku", "purchase"}, or their SKU alone where nobody has
    // noted for which of a campaign's purchases it was.
    List settled;
};
DESCRIBED_TYPE(GSStorekitHandler, "Norvex.GSStorekitHandler")

}
