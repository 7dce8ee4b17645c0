#pragma once

#include <string_view>

namespace gs::crm::v3 {

// A purchase that a campaign has asked the store for, as the store sees it.
class PendingPurchase {
public:
    virtual ~PendingPurchase() = default;
    virtual void Cancel(std::string_view reason) = 0;
};

}
