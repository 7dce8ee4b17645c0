/*
 * Checks a store product's rewards against the airships that the player owns.
 */
#include "Game/Airships/AirshipClaimPopupConfig.h"
#include "Game/Airships/IAirshipService.h"
#include "Game/Store/StoreContent.h"

#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Valid if the player owns no airship that the product brings.
class MissingAirshipValidator final : public AbstractStoreProductValidator {
public:
    bool IsDataValid(const ProductContentContext *const &context) override {
        const auto isOwned = [](const Norvex::RewardModel &reward) {
            // Other rewards, and airships without an id, don't count as owned.
            const Value *id = reward.Key == AirshipClaimPopupConfig::REWARD_KEY ? reward.FindData("id") : nullptr;
            return id &&
                   Norvex::ServiceRef<IAirshipService>()->DoesUserOwnAirship(TryConvert<std::string>(*id).value_or(""));
        };
        // No context or no item is invalid, but an item without rewards is valid.
        return context && context->Item && std::ranges::none_of(context->Item->Rewards, isOwned);
    }

    static void Describe(TypeDescription<MissingAirshipValidator> type) { type.Base<AbstractStoreProductValidator>(); }
};
DESCRIBED_TYPE(MissingAirshipValidator, "Tarrowby.MissingAirshipValidator")

}
