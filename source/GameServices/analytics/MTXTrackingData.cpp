/*
 * Copies, checks and flattens a purchase record for its request. Extra values form the base of the
 * request, the JSON values travel inside it as one text, and the record's own fields are laid over
 * both.
 */
#include "GameServices/analytics/MTXTrackingData.h"

#include "GameServices/analytics/Overlay.h"
#include "GameServices/data/Data.h"
#include "GameServices/log/Logger.h"

namespace gs::analytics {

using data::Data;
using data::JSON;

// Only extraValues and jsonVal are cloned; CustomAnalyticsHeaders and ProductDetails come from the
// plain member copy.
MTXTrackingData MTXTrackingData::Copy() const {
    MTXTrackingData copy = *this;
    copy.extraValues = Data::Clone(extraValues);
    copy.jsonVal = Data::Clone(jsonVal);
    return copy;
}

void MTXTrackingData::AddExtraValues(const Dictionary &values) { Overlay(extraValues, values); }

void MTXTrackingData::AddJsonValues(const Dictionary &values) { Overlay(jsonVal, values); }

// Stops at the first failure, so one call logs at most one error. A missing market id counts as
// empty.
bool MTXTrackingData::IsValid() const {
    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.analytics.DefaultAnalytics");
    if (!productId)
        logger.Error("trackMTX() called with null ProductId. Ignoring...");
    else if (productId->empty())
        logger.Error("Product id is empty");
    else if (MarketId.value_or("").empty())
        logger.Error("Market id is empty");
    else
        return true;
    return false;
}

Dictionary MTXTrackingData::GenerateRequestParams() const {
    // Changes the record itself, despite const: "json_val" stays in extraValues, and the next call
    // replaces it.
    extraValues.Set("json_val", JSON::Stringify(jsonVal));
    // Cloned before the fields are set, so these win: an extra "quantity" of "7" goes out as "1"
    // if the record's quantity is 1.
    const Dictionary params = Data::Clone(extraValues);
    params.Set("app_id", ToValue(AppId));
    params.Set("app_store_id", ToValue(productId));
    params.Set("quantity", ToText(quantity));
    params.Set("response", ToValue(ResponseCode));
    params.Set("store_transaction_id", ToValue(StoreTransactionId));
    params.Set("market_id", ToValue(MarketId));
    params.Set("loccountry_cd", LoccountryCd);
    params.Set("loccurr_cd", LoccurrCd);
    params.Set("loccurr_val", LoccurrVal);
    params.Set("session_id", ToValue(SessionId));
    // The cast drops fractions: 12.9 becomes 12.
    params.Set("user_dttm", ToText(int64_t(UserDttm)));
    if (Ostrel)
        params.Set("ostrel", *Ostrel);
    if (ProductDetails)
        params.Set("product_details", JSON::Stringify(ProductDetails));
    return params;
}

}
