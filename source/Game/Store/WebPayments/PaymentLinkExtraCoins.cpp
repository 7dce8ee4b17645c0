/*
 * Works out the bonus coins for paying on the web. Percentage() is the single gate: when it gives
 * 0, the other methods that read it add nothing. WithExtraCoins() builds the rewards of a
 * purchase, and ExtraCoins() and DisplayedQuantity() give matching numbers for the screens. Of
 * these, only DisplayedQuantity() also asks whether the player has chosen the web.
 */
#include "Game/Store/WebPayments/PaymentLinkExtraCoins.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/PaymentLinkConfig.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

void PaymentLinkFirstPurchasePopupConfig::Cleanup() {
    OnUsePaymentLink = OnUseStorePurchase = OnCancel = {};
    ProductId.clear();
    OfferSku.clear();
    OfferPrice.clear();
    ExtraCoinAmount = 0;
}

void PaymentLinkFirstPurchasePopupConfig::Describe(TypeDescription<PaymentLinkFirstPurchasePopupConfig> type) {
    type.Base<PopupConfig>();
}
DESCRIBED_TYPE(PaymentLinkFirstPurchasePopupConfig, "Tarrowby.PaymentLinkFirstPurchasePopupConfig")

int32_t PaymentLinkExtraCoins::Percentage() {
    const PaymentLinkConfig *config = PaymentLinkData::Config();
    return config && config->IsAvailableOnThisDevice() ? config->ExtraCoinsPercentage : 0;
}

// Returns this percentage of the quantity, rounded up. Calculates in 64 bits, so that the product doesn't overflow.
int32_t PaymentLinkExtraCoins::BonusOf(int32_t quantity, int32_t percentage) {
    // Divides as double, because a division of integers would drop the fraction before ceil sees
    // it. 250 coins at 15 percent give 3750 / 100 = 37.5, so 38.
    return int32_t(std::ceil(double(int64_t(quantity) * percentage) / 100));
}

RewardModel PaymentLinkExtraCoins::CloneWithExtraCoins(const RewardModel &reward, int32_t percentage) {
    RewardModel clone = *reward.Clone();
    clone.Quantity += BonusOf(reward.Quantity, percentage);
    return clone;
}

RewardModels PaymentLinkExtraCoins::WithExtraCoins(const RewardModels &rewards, int32_t percentage) {
    RewardModels all;
    for (const RewardModel &reward : rewards) {
        const bool hasBonus = percentage > 0 && reward.Key == Store::Currencies::COINS;
        all.push_back(hasBonus ? CloneWithExtraCoins(reward, percentage) : reward);
    }
    return all;
}

int32_t PaymentLinkExtraCoins::ExtraCoins(const RewardModels &rewards) {
    const int32_t percentage = Percentage();
    int32_t extra = 0;
    // Rounds for each reward, as WithExtraCoins() does, so that both agree. Two rewards of 50
    // coins at 15 percent bring 8 + 8 = 16, not 15.
    for (const RewardModel &reward : rewards)
        extra += percentage > 0 && reward.Key == Store::Currencies::COINS ? BonusOf(reward.Quantity, percentage) : 0;
    return extra;
}

int32_t PaymentLinkExtraCoins::DisplayedQuantity(int32_t baseQuantity) {
    // A quantity of 0 or less comes back unchanged.
    const int32_t percentage = baseQuantity > 0 ? Percentage() : 0;
    const IPaymentLinksService *links =
        percentage > 0 ? Services::Container().ResolveOpt<IPaymentLinksService>() : nullptr;
    return links && links->UsePaymentLinks() ? baseQuantity + BonusOf(baseQuantity, percentage) : baseQuantity;
}

}
