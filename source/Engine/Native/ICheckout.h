#pragma once

#include <memory>
#include <string>

// The plug-in of the provider whose checkout page sells items on the web.
namespace Norvex {

struct CheckoutError {
    int32_t code = 0;
    std::string message;
};
struct CheckoutOrder {
    std::string orderId;
    std::string paymentMethodName;
};

// The plug-in calls this on the main thread, when it has started and when a purchase ends.
class ICheckoutPurchase {
public:
    virtual ~ICheckoutPurchase() = default;
    virtual void OnPurchaseSuccess(const CheckoutOrder &order) = 0;
    virtual void OnPurchaseCanceled(const CheckoutError &error, const CheckoutOrder &order) = 0;
    virtual void OnPurchaseFailed(const CheckoutError &error, const CheckoutOrder &order) = 0;
    virtual void OnInitialized() = 0;
    virtual void OnInitializeFailed(const CheckoutError &error) = 0;
};

// The native side of the checkout, created by FindPlugin.
class ICheckoutController {
public:
    static constexpr std::string_view ClassName = "com.kelvane.WebCheckout";

    virtual ~ICheckoutController() = default;
    virtual void Init(const std::string &checkoutToken, const std::string &environment,
                      std::weak_ptr<ICheckoutPurchase> callback) = 0;
    virtual void OpenCheckout(const std::string &purchaseId, const std::string &parsedUrl,
                              const std::string &customerId) = 0;
    virtual void SetConfiguration(const std::string &property, const std::string &value) = 0;
    virtual std::string GetSdkVersion() const = 0;
};

}
