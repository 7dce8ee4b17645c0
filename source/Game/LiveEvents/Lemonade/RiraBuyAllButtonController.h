#pragma once

#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The button that sells all drinks, with what they would cost one by one.
class RiraBuyAllButtonController final : public Component {
public:
    struct RiraBuyAllButtonData {
        // The store's product, whose price is shown.
        std::string sku;
        float originalPrice = 0;
        float discountPrice = 0;
        int32_t valueMultiplier = 0;
        int32_t percentageOff = 0;
        bool showPercentageOffBadge = false;
        bool showValueMultiplierBadge = false;
        bool showPriceSlash = false;
        bool showDiscountPriceTag = false;
    };

    // Changes nothing if the product is unknown.
    void Setup(const RiraBuyAllButtonData &data) const;
    void ShowLoadingIcon(bool isShown) const;
    void SetInteractable(bool is) const { buyButton->SetInteractable(is); }

    // Formats a price for the player's language.
    static std::string LocaleCurrencyFormatter(double amount);
    static std::string GetCurrentCultureInfo();
    // "en-us" for "en_US".
    static std::string LocaleFormatter(std::string_view locale);

    static void Describe(TypeDescription<RiraBuyAllButtonController> type);

private:
    Ref<Button> buyButton;
    Ref<Label> buyAllText;
    Ref<Label> originalPriceTextObj;
    Ref<SceneObject> priceSlashObject;
    Ref<SceneObject> discountPriceTagObj;
    Ref<Label> newPriceTagText;
    Ref<SceneObject> valueBadgeObj;
    Ref<Label> valueText;
    Ref<SceneObject> percentageOffBadgeObj;
    Ref<Label> percentageOffText;
    Ref<SceneObject> loadingIcon;
};

}
