/*
 * Reads how the store presents a product and gives named access to the loosely keyed texts that
 * come with it. The base class keeps three identifiers and a map of texts, in which the getters
 * look up fixed keys. The offers variant adds its own fields by reading the same value a second
 * time. FromObject doesn't reject an incomplete layout; callers learn that from IsValid.
 */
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

    // A text of layoutData; empty if it has none.
    std::string Text(std::string_view key) const {
        const std::string *text = layoutData.Find(key);
        return text ? *text : std::string();
    }
    std::string TitleKey() const { return Text("title"); }
    std::string BannerTextKey() const { return Text("bannerTextKey"); }
    std::string BannerHexColor() const { return Text("bannerHexColor"); }
    std::string BackgroundSpriteKey() const { return Text("backgroundSprite"); }
    std::string BackgroundHexColor() const { return Text("backgroundHexColor"); }
    std::string ValueTextKey() const { return Text("valueTextKey"); }
    std::string ValueNumberText() const { return Text("valueNumberText"); }
    std::string ProductSpriteKey() const { return Text("productSprite"); }
    // A text that can't be converted to a bool counts as false.
    bool DisabledWhenMoreButtonActive() const {
        return TryConvert<bool>(Value(Text("disabledWhenMoreButtonActive"))).value_or(false);
    }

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

    // An offer also needs the id of its offer, while the scroll type and the placement may be
    // empty.
    bool IsValid() const override { return StoreProductLayout::IsValid() && !OfferId.empty(); }

    void FromObject(const Value &value) override {
        // The base class must read the value too, since it fills the three identifiers that
        // IsValid asks for.
        StoreProductLayout::FromObject(value);
        Norvex::ConfigReader(value)
            .Read("offerId", OfferId)
            .Read("scrollObjectType", ScrollObjectType)
            .Read("placementId", PlacementId);
    }
};

// The layout of a campaign's sale.
class TemplateSaleStoreProductLayout final : public StoreProductLayout {
public:
    // The inherited FromObject doesn't fill this, and IsValid doesn't ask for it.
    std::string ActionId;
};

}
