#pragma once

#include "GameServices/OptionalText.h"

namespace gs::analytics {

// A purchase for money, as it is reported to analytics. Missing texts are left out.
//
//     MTXTrackingData record(product.ProductId);
//     record.MarketId = "GO";
//     record.AddJsonVal("product_bundle_id", "coins");
//     client.Analytics().TrackMTX(record, nullptr);
class MTXTrackingData {
public:
    explicit MTXTrackingData(OptionalText productId) : productId(std::move(productId)) {}
    // The copy has its own tables.
    MTXTrackingData Copy() const;

    const OptionalText &ProductId() const { return productId; }
    void SetQuantity(int32_t value) { quantity = std::max(value, 1); }

    // Extra values are sent with the purchase under their own keys, JSON values within "json_val". Adding a key that
    // exists throws a DuplicateKeyError; AddExtraValues and AddJsonValues replace existing values.
    void AddExtraValue(std::string_view key, const Value &value) { extraValues.Add(key, value); }
    void AddJsonVal(std::string_view key, const Value &value) { jsonVal.Add(key, value); }
    void AddExtraValues(const Dictionary &values);
    void AddJsonValues(const Dictionary &values);
    void RemoveExtraValue(std::string_view key) { extraValues.Remove(key); }
    void RemoveJsonVal(std::string_view key) { jsonVal.Remove(key); }

    // Whether the record names a product and a market. Logs what is missing.
    bool IsValid() const;
    // The fields of the request that reports this purchase.
    Dictionary GenerateRequestParams() const;

    // Both may be null.
    Dictionary CustomAnalyticsHeaders = nullptr;
    Dictionary ProductDetails = nullptr;
    // The store's receipt, or its token for the purchase.
    OptionalText ResponseCode;
    OptionalText StoreTransactionId;
    // The store's name.
    OptionalText MarketId;
    std::string LoccountryCd;
    std::string LoccurrCd;
    // The price as the player has read it.
    std::string LoccurrVal;

    // The tracker fills in these fields.
    OptionalText AppId;
    OptionalText SessionId;
    double UserDttm = 0;
    OptionalText Ostrel;

private:
    OptionalText productId;
    int32_t quantity = 1;
    Dictionary extraValues;
    Dictionary jsonVal;
};

}
