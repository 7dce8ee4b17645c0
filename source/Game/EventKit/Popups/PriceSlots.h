#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Scene/Component.h"

namespace Hostside {
class ClipPlayer;
class SceneObject;
class Label;
}

namespace Tarrowby {

class HardStoreItem;

// One digit of a price, which changes with a short animation.
struct CurrencySlot {
    Ref<SceneObject> sceneObject;
    Ref<Label> text;
    // Has a clip for large digits and one for small digits.
    Ref<ClipPlayer> anim;
    // The seconds from the start of the animation until the new digit appears.
    float slotAnimTextUpdateOffset = 0;

    void UpdateSlot(char character, bool isLargeDigit, bool animate) const;
    void SetSlotText(char character) const;

    static void Describe(TypeDescription<CurrencySlot> type);
};

// A price in large digits with small cents behind them.
class PriceSlotBanner final : public Component {
public:
    // If the item is null, the price stays as it was.
    void Setup(const HardStoreItem *item, bool animate);
    // Adds zeros in front until there are forcedLargeDigitCount large digits.
    void Setup(float price, std::string_view currencySymbolText, bool animate, int32_t forcedLargeDigitCount);

    static void Describe(TypeDescription<PriceSlotBanner> type);

private:
    Ref<Label> currencySymbol;
    // The digits before the decimal point, from right to left.
    std::vector<CurrencySlot> currencyLargeDigits;
    // The two digits after the decimal point.
    std::vector<CurrencySlot> currencySmallDigits;
};

}
