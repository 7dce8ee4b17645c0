/*
 * Keeps a whole store in memory: the product list becomes a map of shared items, a purchase gives
 * an item a receipt, and consuming it takes the receipt away again. Owning a product therefore
 * means nothing more than its having a receipt. Requests for an unknown product, or in the wrong
 * state of ownership, are refused at once, while accepted ones are answered through InASecond. The
 * service at the end creates the store and switches the failures that those answers report.
 */
#include "Game/Store/Simulation/SimulationStoreService.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Bytes.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;
using namespace Kelvane::StorekitSdk;

// Returns null for an unknown id. The pointer is shared with the map, so a receipt set through it
// counts everywhere.
SimulationStorekit::Product SimulationStorekit::GetStorekitProduct(std::string_view productId) const {
    const auto found = products.find(productId);
    return found == products.end() ? nullptr : found->second;
}

std::vector<SimulationStorekit::Product> SimulationStorekit::GetAllProducts() const {
    std::vector<Product> all;
    for (const auto &[id, product] : products)
        all.push_back(product);
    return all;
}

std::vector<SimulationStorekit::Product> SimulationStorekit::GetProcessedProducts() const {
    std::vector<Product> bought = GetAllProducts();
    // Thins out a copy of the list, so the products without a receipt stay in the map.
    std::erase_if(bought, [](const Product &product) { return !product->hasReceipt(); });
    return bought;
}

void SimulationStorekit::Initialize(const StorekitProductList &productList) {
    // Initializing again builds each product anew, so earlier receipts are lost.
    products.clear();
    for (const auto &[sku, type] : productList) {
        std::string price = ServiceRef<Norvex::IStoreItemProvider>()->GetLocalizedPriceStringForSKU(sku);
        products[sku] = std::make_shared<StorekitProduct>(sku, "", "USD", std::move(price), sku, nullptr, type);
    }
    // Set before the listener is told, so that Initialized() is already true inside its callback.
    initialized = true;
    listener->OnInitializeSuccess();
}

// More than a query: a refusal is also reported to the listener, which is why PurchaseProduct can
// simply return afterwards. A null product counts as not found.
bool SimulationStorekit::CanPurchaseProduct(const Product &product) {
    if (product && !product->hasReceipt())
        return true;
    const auto reason =
        product ? StorekitFailureReason::ExistingPurchasePending : StorekitFailureReason::ProductUnavailable;
    listener->OnPurchaseFail(product, {product ? "Product already owned." : "Product not found.", reason});
    return false;
}

void SimulationStorekit::InASecond(std::function<void(IStorekitListener &listener)> answer) const {
    Services::Async()->AfterDelay(1, {this, [this, answer = std::move(answer)] {
                                          // Looks at the listener only when the answer is due,
                                          // since RemoveListener may have cleared it during the
                                          // wait.
                                          if (listener)
                                              answer(*listener);
                                      }});
}

void SimulationStorekit::PurchaseProduct(const std::string &productId) {
    const Product product = GetStorekitProduct(productId);
    if (!CanPurchaseProduct(product))
        return;
    // Holds the product by shared pointer, so it survives even if Initialize empties the map
    // before the answer.
    InASecond([this, product](IStorekitListener &game) {
        // Read when the answer is due, not when the purchase starts: SetupForPurchaseFail called
        // half a second after the request still makes it fail.
        if (config.PurchaseFailureReason)
            return game.OnPurchaseFail(
                product, {"SimulationStorekit has defined PurchaseFailureReason", *config.PurchaseFailureReason});
        const auto receipt = std::make_shared<StorekitReceipt>(ToText(Uuid::Random()));
        receipt->productId = product->ProductId;
        receipt->receipt = receipt->consumeToken = receipt->orderId = receipt->AnalyticsTransactionId;
        receipt->ReceiptObject = std::make_shared<AndroidStorekitReceipt>();
        receipt->ReceiptObject->purchaseState = StorekitPurchaseStatus::Purchased;
        // The receipt comes before the success call, so the listener already finds the product
        // owned.
        product->SetReceipt(receipt);
        game.OnPurchaseSuccess(product);
    });
}

void SimulationStorekit::ConsumeProduct(const Product &product, const StorekitGrantedItems *) {
    // Finds the store's own item by id, so the receipt is checked and cleared there, whichever
    // object the caller passed.
    const Product known = product ? GetStorekitProduct(product->ProductId) : nullptr;
    if (!known || !known->hasReceipt())
        return listener->OnConsumeFail(known, {"Product is not purchased.", StorekitFailureReason::ProductUnavailable});
    InASecond([this, known](IStorekitListener &game) {
        if (config.ConsumeFailureReason)
            return game.OnConsumeFail(
                known, {"SimulationStorekit has defined ConsumeFailureReason", *config.ConsumeFailureReason});
        game.OnConsumeSuccess(known);
        // Cleared last, so the listener can still read the receipt in OnConsumeSuccess. After this
        // the product can be bought again.
        known->SetReceipt(nullptr);
    });
}

static void NoteSimulation(std::string_view message) { Services::GetLogger<SimulationStoreService>().Info(message); }

// Creates the store once and keeps it. The service itself is the listener, and the store refers to
// simulationConfig, so later changes to that member reach it.
void SimulationStoreService::CreateStorekitIfNecessary() {
    if (!store)
        store = std::make_shared<SimulationStorekit>(*this, simulationConfig);
}

void SimulationStoreService::ResetSimulationStorekitConfig() {
    NoteSimulation("SimulationStoreService ResetSimulationStorekitConfig");
    simulationConfig = {};
}
void SimulationStoreService::SetupForPurchaseFail() {
    NoteSimulation("SimulationStoreService SetupForPurchaseFail");
    // Assigns the whole struct, which also clears ConsumeFailureReason: only one kind of failure
    // is set up at a time.
    simulationConfig = {.PurchaseFailureReason = StorekitFailureReason::Unknown};
}
void SimulationStoreService::SetupForConsumeFail() {
    NoteSimulation("SimulationStoreService SetupForConsumeFail");
    simulationConfig = {.ConsumeFailureReason = StorekitFailureReason::Unknown};
}

void SimulationStoreService::Describe(TypeDescription<SimulationStoreService> type) {
    // The constructor is inherited from StorekitManager, so this parameter list has to agree with
    // that class.
    type.Interface<IStoreService>()
        .Constructor<TypedLogger &, Norvex::IStoreItemProvider &, EventService &, StoreInitializationStrategy &,
                     BlockadeService &, IPurchaseFulfiller &, IPendingPurchases &, IGrantedPurchases &, gs::Client &,
                     const Config &>()
        .Mark(ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(SimulationStoreService, "Tarrowby.SimulationStoreService")

}
