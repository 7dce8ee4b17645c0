#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

#include <memory>

namespace gs::crm::v3 {
class PendingPurchase;
}

namespace gs::mtx {

// Through this, campaigns sell the products of the platform's store.
class StorekitHandler {
public:
    virtual ~StorekitHandler() = default;

    Signal<StorekitHandler> OnInitialized;
    virtual bool IsReady() = 0;
    virtual bool IsValid(std::string_view sku) = 0;
    // As it is shown.
    virtual OptionalText GetPrice(std::string_view sku) = 0;
    virtual void StartPurchase(const std::shared_ptr<crm::v3::PendingPurchase> &purchase) = 0;

protected:
    void RaiseInitialized() { OnInitialized.Raise(); }
};

}
