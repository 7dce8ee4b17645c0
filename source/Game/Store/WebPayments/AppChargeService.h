#pragma once

#include "Game/Store/IPurchaseContext.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"
#include "Game/Store/WebPayments/WebPurchaseRecords.h"

#include "CommonSdk/Http/HttpRequest.h"
#include "Engine/Native/ICheckout.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Scene/Patience.h"

#include <set>

namespace Norvex {
class IGrantedPurchases;
}

namespace Tarrowby {

class LatePurchaseContext;
struct MapReady;

// Sells on the web. The game's payment backend opens and records each purchase, and the provider's checkout takes the
// money.
//
// The checkout's callback, the return link, a change of focus and the start of the game can each tell of a payment.
// However many do, the purchase is granted once, and the backend consumes it only after that has been saved.
class AppChargeService final : public IPaymentLinksService, public Target {
public:
    struct Config {
        std::string backendUrl = "{server}/payments";
        // 64 hexadecimal digits each. If empty, they follow from the secret that game and servers share.
        std::string publisherToken;
        std::string checkoutToken;
        static void Describe(TypeDescription<Config> type);
    };

    AppChargeService(const Config &config, Norvex::IGrantedPurchases &grantedPurchases);
    ~AppChargeService() override;
    static void Describe(TypeDescription<AppChargeService> type);

    // How long the checkout may take to open, and to answer once the player has left it.
    static constexpr float PATIENCE_SECONDS = 10;

    static bool PaymentLinksEnabled();
    static std::string PlayerId();

    bool UsePaymentLinks() const override;
    void SetUsePaymentLinks(bool value) override;
    bool IsCurrentlyPurchasing() const override { return !purchasesBeingProcessed.empty(); }
    bool FirstPurchasePromptShownThisSession() const override { return firstPurchasePromptShown; }
    void SetFirstPurchasePromptShownThisSession(bool value) override { firstPurchasePromptShown = value; }
    void CreateSessionForPurchase(IPurchaseContextWithItem &context) override;
    void CheckUnConsumedPurchases() override;

    // The data that marks a purchase as one on the web.
    static Dictionary PaymentLinkPurchaseData(const std::string &purchaseUuid);

private:
    class Callbacks;
    class FocusListener;

    // --- The checkout ---
    void InitializeCheckout();
    void OnCheckoutReady();
    void OpenCheckout(const CreateSessionResponse &session);
    void OnPaid(const Norvex::CheckoutOrder &order);
    void OnNotPaid(std::string_view outcome, const Norvex::CheckoutError &error);
    void OnDeepLink(const std::string &link);
    void OnFocus(bool isFocused);
    void AwaitCheckout();
    void CheckCurrentPurchaseIsUnconsumed();

    // --- Granting and consuming ---
    void TryConsumePurchase(const std::string &purchaseId);
    void OnPurchaseKnown(const std::string &purchaseId, const PurchaseResponseData &record);
    void Consume(const std::string &purchaseId, const PurchaseResponseData &record);
    void OnPurchaseError(const std::string &purchaseId);
    void Grant(const std::string &purchaseId, const PurchaseResponseData &record);
    void GrantRewards(IPurchaseContextWithItem &context, const Norvex::RewardModels &rewards,
                      const std::string &purchaseId);
    static void TellOfLatePurchase(LatePurchaseContext &context, const Norvex::RewardModels &rewards);
    void ProcessDisplay(IPurchaseContextWithItem &context);
    void TrackMTX(const PurchaseResponseData &record) const;
    void TrackStorekitRewards(const PurchaseResponseData &record) const;

    bool IsCurrent(std::string_view purchaseId) const;
    // Shows the popup only once for each attempt to pay.
    void ShowTransactionFailedPopup();
    void EndPurchaseFlow();
    void Fail() {
        ShowTransactionFailedPopup();
        EndPurchaseFlow();
    }

    // --- The backend ---
    Kelvane::CommonSdk::HttpRequestBuilder<> RequestFor(bool isPost, const std::string &pathEnd) const;
    // Calls one of the callbacks, once. Success needs a successful status and a T as the body.
    template <typename T>
    void SendJsonRequest(const Kelvane::CommonSdk::HttpRequestPtr<> &request, Delegate<void(const T &)> onSuccess,
                         Action onError);

    const Config config;
    Norvex::IGrantedPurchases &grantedPurchases;
    std::shared_ptr<Norvex::ICheckoutController> checkout;
    const std::shared_ptr<Callbacks> callbacks;
    bool sdkInitialized = false;
    // Whether old unconsumed purchases have been looked for while web payments are off.
    bool hasLookedForOldPurchases = false;

    std::optional<CreateSessionResponse> currentPurchase;
    Ref<IPurchaseContextWithItem> currentPurchaseContext;
    // Whether the game still waits for the current purchase.
    bool isAwaited = false;
    Routine patience;
    std::set<std::string, std::less<>> purchasesBeingProcessed;
    bool transactionFailedPopupShown = false;
    bool firstPurchasePromptShown = false;
    // Contexts made for purchases that no other context waits for. Each stays until its rewards have been shown.
    std::vector<std::shared_ptr<IPurchaseContextWithItem>> recoveredContexts;
};

class AppChargeServiceInstaller final
    : public Norvex::AbstractServiceInstaller<IPaymentLinksService, AppChargeService> {
public:
    static void Describe(TypeDescription<AppChargeServiceInstaller> type);

private:
    void SetConfigurationObject() override;

    AppChargeService::Config config;
};

}
