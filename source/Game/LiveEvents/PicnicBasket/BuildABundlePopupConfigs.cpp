/*
 * Registers the descriptions of both bundle popup configurations; the purchase one adds its
 * Rewards to what the event base describes.
 */
#include "Game/LiveEvents/PicnicBasket/BuildABundlePopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_EVENT_POPUP(BuildABundlePopupConfig)

void BuildABundlePurchasePopupConfig::Describe(TypeDescription<BuildABundlePurchasePopupConfig> type) {
    type.Base<EventPopupConfig>().Fields<&BuildABundlePurchasePopupConfig::Rewards>();
}
DESCRIBED_EVENT_POPUP(BuildABundlePurchasePopupConfig)

}
