#pragma once

#include "GameServices/OptionalText.h"

namespace gs::analytics {

// A purchase for money, as analytics are told of it. Missing texts are left out.
struct MTXTrackingData {
    void AddJsonVal(std::string_view key, const Value &value) { JsonValues.Set(key, value); }
    void AddExtraValue(std::string_view key, const Value &value) { ExtraValues.Set(key, value); }

    std::string ProductId;
    std::string AppId;
    std::string MarketId;
    OptionalText ResponseCode;
    std::string StoreTransactionId;
    std::string LocalCountryCode;
    std::string LocalCurrencyCode;
    std::string LocalCurrencyValue;
    int32_t Quantity = 1;
    OptionalText DeviceIdentifier;
    // May be none.
    Dictionary ProductDetails = nullptr;
    Dictionary JsonValues;
    Dictionary ExtraValues;
};

}
