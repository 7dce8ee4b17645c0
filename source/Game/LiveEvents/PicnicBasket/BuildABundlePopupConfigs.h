/*
 * Declares what the bundle sale's two popups are opened with: the offer, subject to an age check,
 * and the summary, which carries the bought rewards.
 */
#pragma once

#include "Game/EventKit/Popups/EventPopupConfig.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

using BuildABundlePopupConfig = UnderAgeSafePopupConfig<CanvasViewType::BUILD_A_BUNDLE_POPUP>;

struct BuildABundlePurchasePopupConfig : PlainEventPopupConfig<CanvasViewType::BUILD_A_BUNDLE_PURCHASE_POPUP> {
    static void Describe(TypeDescription<BuildABundlePurchasePopupConfig> type);

    // What the player has put into the bundle.
    Norvex::RewardModels Rewards;
};

}
