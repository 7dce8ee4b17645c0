#pragma once

#include <string>

namespace Tarrowby {

// For a screen that holds a store, and tells analytics which.
class IPopUpStoreData {
public:
    virtual ~IPopUpStoreData() = default;
    virtual std::string GetStoreType() const = 0;
};

}
