#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"
#include "Hostside/Scene/Patience.h"

#include <memory>

namespace gs::crm::v3 {
class PendingPurchase;
}

namespace gs::mtx {

// Lets campaigns sell the products of the platform's store.
class StorekitHandler {
public:
    virtual ~StorekitHandler() = default;

    Signal<StorekitHandler> OnInitialized;
    virtual bool IsReady() = 0;
    // How many seconds a campaign waits for the store at most. Once they have passed since the first wait, no other
    // campaign begins to wait.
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
