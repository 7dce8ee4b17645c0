#pragma once

#include <string>

namespace Tarrowby {

// A purchase, as the source of what it grants.
class IPurchaseContext {
public:
    virtual ~IPurchaseContext() = default;
    virtual std::string ProductId() const = 0;
};

}
