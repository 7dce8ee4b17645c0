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

// A place for one digit of a price, which swaps it with a short animation.
struct CurrencySlot {
    Ref<SceneObject> sceneObject;
    Ref<Label> text;
    // Its clips are named after the size of the digit.
    Ref<ClipPlayer> anim;
    // So long after the start of the swap the digit changes.
    float slotAnimTextUpdateOffset = 0;

    void UpdateSlot(char character, bool isLargeDigit, bool animate) const;
    void SetSlotText(char character) const;

    static void Describe(TypeDescription<CurrencySlot> type);
};

// A price in large digits with small cents behind them.
class PriceSlotBanner final : public Component {
public:
    // Without an item the row stays as it was.
    void Setup(const HardStoreItem *item, bool animate);
    // With zeros in front, where so many large digits are forced.
    void Setup(float price, std::string_view currencySymbolText, bool animate, int32_t forcedLargeDigitCount);

    static void Describe(TypeDescription<PriceSlotBanner> type);

private:
    Ref<Label> currencySymbol;
    // From the units on.
    std::vector<CurrencySlot> currencyLargeDigits;
    // Tenths and hundredths.
    std::vector<CurrencySlot> currencySmallDigits;
};

}
