#pragma once

#include <string>

namespace Tarrowby {

// Implemented by screens that hold a store, to tell analytics which store it is.
class IPopUpStoreData {
public:
    virtual ~IPopUpStoreData() = default;
    virtual std::string GetStoreType() const = 0;
};

}
