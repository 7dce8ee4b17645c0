#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// How the store shows one of its items.
class StoreProductLayout : public Norvex::IFromObject {
public:
    std::string productLayoutId;
    std::string storeProductId;
    std::string productType;
    // Titles, colours and pictures by name.
    Norvex::ConfigMap<std::string> layoutData;

    virtual bool IsValid() const { return !productLayoutId.empty() && !storeProductId.empty() && !productType.empty(); }

    void FromObject(const Value &value) override {
        Norvex::ConfigReader(value)
            .Read("id", productLayoutId)
            .Read("itemID", storeProductId)
            .Read("type", productType)
            .Read("data", layoutData, Norvex::As::ConvertedText);
    }
};

class OffersProductLayout final : public StoreProductLayout {
public:
    std::string OfferId;
    std::string ScrollObjectType;
    std::string PlacementId;

    bool IsValid() const override { return StoreProductLayout::IsValid() && !OfferId.empty(); }

    void FromObject(const Value &value) override {
        StoreProductLayout::FromObject(value);
        Norvex::ConfigReader(value)
            .Read("offerId", OfferId)
            .Read("scrollObjectType", ScrollObjectType)
            .Read("placementId", PlacementId);
    }
};

}
