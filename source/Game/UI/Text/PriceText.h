#pragma once

#include "Hostside/Scene/Component.h"

#include <string>
#include <string_view>

namespace Hostside {
class Label;
}

namespace Tarrowby {

class HardStoreItem;

// Keeps a label up to date that says what something costs: the phone's store may tell its prices later than the label
// is seen.
class PriceText final : public Component {
public:
    // With a key the price stands in that text.
    static void Show(Label &label, const HardStoreItem &item, std::string_view textKey = {});
    static void Show(Label &label, std::string_view storekitSku, std::string_view price, std::string_view textKey = {});

    // In the player's currency; before the store has told its prices, in dollars.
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
