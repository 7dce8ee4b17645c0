#pragma once

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

// The coins that paying on the web adds to those of an item.
struct PaymentLinkExtraCoins {
    // The bonus in percent; 0 if paying on the web isn't offered.
    static int32_t Percentage();
    // The bonus for this quantity, rounded up.
    static int32_t BonusOf(int32_t quantity, int32_t percentage);
    static Norvex::RewardModels WithExtraCoins(const Norvex::RewardModels &rewards, int32_t percentage);
    static Norvex::RewardModel CloneWithExtraCoins(const Norvex::RewardModel &reward, int32_t percentage);
    static int32_t ExtraCoins(const Norvex::RewardModels &rewards);
    // The quantity to show: with the bonus if the player pays on the web.
    static int32_t DisplayedQuantity(int32_t baseQuantity);
};

}
