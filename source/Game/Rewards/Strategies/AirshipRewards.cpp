/*
 * Grants airships as rewards and chooses the pictures that stand for them. Both strategies share
 * Apply, which determines the airship's key, checks it, gives the airship to the player and passes
 * the reward on to AnnouncedReward. OnGranted comes last and reads the key from currentAirshipKey,
 * which Apply has set by then.
 */
#include "Game/Rewards/Strategies/AirshipRewards.h"

#include "Game/Airships/IAirshipService.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultPurchase.h"

#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static const Value *AirshipIn(const RewardModel *model) { return model ? model->FindData("id") : nullptr; }

void AirshipRewardBase::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    const Value *id = AirshipIn(&model);
    // UnnamedAirshipKey() stands in only for a missing "id". One that can't be converted to a
    // string gives an empty key instead.
    currentAirshipKey = id ? TryConvert<std::string>(*id).value_or("") : UnnamedAirshipKey();
    const ServiceRef<IAirshipService> airships;
    // The check comes before any change, so an invalid key adds no airship, announces nothing and
    // leaves fallbackList as it was.
    if (!airships->IsAirshipKeyValid(currentAirshipKey)) {
        Services::GetLogger<AirshipReward>().Error("Attempted to reward airship that isn't in factory.");
        return;
    }
    airships->AddAirshipToUser(currentAirshipKey);
    airships->SetUserAirshipKey(currentAirshipKey);
    // The "id" in the model's data decides which airship's picture is shown.
    AnnouncedReward::Apply(id ? model : RewardModel(model.Key, model.Quantity, Dictionary{{"id", currentAirshipKey}}),
                           source, fallbackList);
    OnGranted(source);
}

// Swaps the airship, except after a purchase in the vault, whose popup does that itself.
void AirshipReward::OnGranted(IRewardSource *source) {
    // Without a source, the airship is not swapped either.
    if (source && !dynamic_cast<IAirshipVaultPurchase *>(source))
        ServiceRef<IAirshipService>()->SwapShip(currentAirshipKey);
}

WeakReference AirshipReward::GetAssetFromModel(const RewardModel *model, std::string_view) const {
    const Value *id = AirshipIn(model);
    // An "id" that isn't text is looked up as an empty name, while a missing one gives an empty
    // reference.
    return id ? FindSprite(id->IsText() ? id->AsText() : "") : WeakReference();
}

std::shared_ptr<RewardModel> AirshipPastryPassReward::Generate(int32_t count, bool) {
    // The strategy's key serves as the airship's id too, so Apply and GetAssetFromModel find an
    // "id" in what is generated here.
    return std::make_shared<RewardModel>(key, count, Dictionary{{"id", key}});
}

WeakReference AirshipPastryPassReward::GetAssetFromModel(const RewardModel *model, std::string_view assetKey) const {
    // The "id" only has to be present; the picture itself depends on assetKey.
    return AirshipIn(model) ? GetAsset(assetKey) : WeakReference();
}

void AirshipRewardBase::Describe(TypeDescription<AirshipRewardBase> type) { type.Base<AnnouncedReward>(); }
DESCRIBED_STRATEGY(AirshipReward, AirshipRewardBase)
DESCRIBED_STRATEGY(AirshipPastryPassReward, AirshipRewardBase)

}
