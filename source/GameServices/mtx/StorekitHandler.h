#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"
#include "Hostside/Scene/Patience.h"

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
    // How many seconds campaigns wait for the store. If it isn't ready by then, they no longer wait for it.
    static constexpr float LongestStart = 4;
    bool IsWorthWaitingFor() {
        if (!start)
            start.emplace(LongestStart);
        return !start->IsOver();
    }
    virtual bool IsValid(std::string_view sku) = 0;
    // The price as text to show.
    virtual OptionalText GetPrice(std::string_view sku) = 0;
    virtual void StartPurchase(const std::shared_ptr<crm::v3::PendingPurchase> &purchase) = 0;

protected:
    void RaiseInitialized() { OnInitialized.Raise(); }

private:
    std::optional<Patience> start;
};

}
