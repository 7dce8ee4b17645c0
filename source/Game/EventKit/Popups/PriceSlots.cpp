/*
 * Shows a price as a row of single characters, each in a slot that can play a swap animation. The
 * banner writes the price as text, deals its digits out to large slots for the whole part and
 * small ones for the cents, and each slot then changes its own label after a delay.
 */
#include "Game/EventKit/Popups/PriceSlots.h"

#include "Game/Configuration/Economy/StoreItems.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::Services;

void CurrencySlot::UpdateSlot(char character, bool isLargeDigit, bool animate) const {
    anim->Stop();
    anim->Rewind();
    if (animate) {
        anim->SetDefaultClip(
            anim->GetClip(isLargeDigit ? "BuildABundle_Ani_NumberSwap_Large" : "BuildABundle_Ani_NumberSwap_Small"));
        anim->Play();
    }
    SetSlotText(character);
}

void CurrencySlot::SetSlotText(char character) const {
    const auto show = [label = text, character] { label->SetText(std::string(1, character)); };
    // The delay applies without an animation too. The lambda copies the label and the character,
    // so it doesn't depend on the slot itself.
    Services::Async()->AfterDelay(slotAnimTextUpdateOffset, {text.Get(), show});
}

void PriceSlotBanner::Setup(const HardStoreItem *item, bool animate) {
    // Without an item, the banner keeps what it showed before.
    if (item)
        Setup(item->Price(), item->GetCurrencySymbol(), animate, 0);
    else
        Services::GetLogger<PriceSlotBanner>().Error("Unable to display price of null purchasableItem");
}

void PriceSlotBanner::Setup(float price, std::string_view currencySymbolText, bool animate,
                            int32_t forcedLargeDigitCount) {
    currencySymbol->SetText(std::string(currencySymbolText));
    // ToText writes a decimal point in every language, so the digits can be found by their position.
    const std::string digits = ToText(price, "F2");
    const std::string whole = digits.substr(0, digits.size() - 3);
    // Large slots count from the units upwards. For 12.5 the text is "12.50" and whole is "12":
    // slot 0 gets '2' and slot 1 gets '1'. With forcedLargeDigitCount 4, slots 2 and 3 show '0',
    // giving 0012.
    const size_t shown = std::max(size_t(std::max(forcedLargeDigitCount, 1)), whole.size());
    for (size_t i = 0; i < currencyLargeDigits.size(); ++i) {
        currencyLargeDigits[i].sceneObject->SetActive(i < shown);
        if (i < shown)
            currencyLargeDigits[i].UpdateSlot(i < whole.size() ? whole[whole.size() - 1 - i] : '0', true, animate);
    }
    // Small slots run from left to right instead: for "12.50", slot 0 gets '5' and slot 1 gets
    // '0'.
    for (size_t i = 0; i < std::min<size_t>(currencySmallDigits.size(), 2); ++i) {
        currencySmallDigits[i].sceneObject->SetActive(price >= 0);
        currencySmallDigits[i].UpdateSlot(digits[digits.size() - 2 + i], false, animate);
    }
}

void CurrencySlot::Describe(TypeDescription<CurrencySlot> type) {
    type.Fields<&CurrencySlot::sceneObject, &CurrencySlot::text, &CurrencySlot::anim,
                &CurrencySlot::slotAnimTextUpdateOffset>();
}
void PriceSlotBanner::Describe(TypeDescription<PriceSlotBanner> type) {
    using Self = PriceSlotBanner;
    type.Base<Component>().Fields<&Self::currencySymbol, &Self::currencyLargeDigits, &Self::currencySmallDigits>();
}
DESCRIBED_TYPE(PriceSlotBanner, "Tarrowby.PriceSlotBanner")

}
