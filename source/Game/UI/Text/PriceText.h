#pragma once

#include "Hostside/Scene/Component.h"

#include <string>
#include <string_view>

namespace Hostside {
class Label;
}

namespace Tarrowby {

class HardStoreItem;

// Keeps the price on a label up to date, since the phone's store may only report its prices after the label is shown.
class PriceText final : public Component {
public:
    // Shows the price, or the text of textKey with the price in it.
    static void Show(Label &label, const HardStoreItem &item, std::string_view textKey = {});
    static void Show(Label &label, std::string_view storekitSku, std::string_view price, std::string_view textKey = {});

    // The price in the player's currency, or in dollars until the store has reported its prices.
    static float AmountOf(const HardStoreItem &item);

private:
    void Write(std::string_view price);
    void OnPricesUpdated();

    Ref<Label> label;
    std::string sku;
    std::string key;
    std::string written;
};

}
