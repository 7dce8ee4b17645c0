/*
 * Describes a purchase of pet clothes and the place where it was started, which later decides
 * whether the wardrobe is shown afterwards.
 */
#pragma once

#include "Game/Store/Purchases/PurchaseContexts.h"

namespace Tarrowby {

class AvatarWearablePurchaseContext final : public StoredPurchaseContext {
public:
    enum class Source : int32_t { STORE, PET_SHOP, WELCOME_SCREEN, POPUP };

    // The same wherever the wearable is sold.
    std::string PlacementID() const override { return "avatar_wearable"; }

    Source source = Source::STORE;
};

}
