/*
 * Supplies the default behaviour of reward strategies: the model form of Apply passes on the
 * quantity, Generate builds a plain model, and assets are looked up by key. Granting by count is
 * left to derived classes.
 */
#include "Engine/Rewards/RewardStrategy.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

#include <algorithm>

namespace Norvex {

RewardStrategy::~RewardStrategy() = default;

void RewardStrategy::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    Apply(model.Quantity, source, fallbackList);
}

// The validation flag is ignored, so this never returns null. A strategy whose reward can be
// unavailable has to override it.
std::shared_ptr<RewardModel> RewardStrategy::Generate(int32_t count, bool) {
    return std::make_shared<RewardModel>(key, count);
}

WeakReference RewardStrategy::GetAsset(std::string_view assetKey) const {
    const RewardAsset *asset = FindAsset(assets, assetKey);
    // An entry whose reference is empty counts as missing, so it is logged just like an unknown
    // key.
    return asset && !asset->Value.IsEmpty() ? asset->Value : MissingAsset(assetKey);
}

// The model plays no part here; strategies whose pictures depend on it can override this.
WeakReference RewardStrategy::GetAssetFromModel(const RewardModel *, std::string_view assetKey) const {
    return GetAsset(assetKey);
}

const RewardAsset *RewardStrategy::FindAsset(const std::vector<RewardAsset> &list, std::string_view assetKey) {
    const auto found = std::ranges::find(list, assetKey, &RewardAsset::Key);
    // The pointer leads into the given list, so it is valid only until that list changes.
    return found == list.end() ? nullptr : &*found;
}

WeakReference RewardStrategy::MissingAsset(std::string_view assetKey) {
    Console::Error(Format("No asset exists with key {0}!", assetKey));
    return {};
}

void RewardAsset::Describe(TypeDescription<RewardAsset> type) {
    type.Field<&RewardAsset::Key>("key").Field<&RewardAsset::Value>("value");
}

void RewardStrategy::Describe(TypeDescription<RewardStrategy> type) {
    using Self = RewardStrategy;
    type.Base<DataAsset>().Interface<IRewardStrategy>().Fields<&Self::key, &Self::displayNameKey, &Self::assets>();
}
DESCRIBED_TYPE(RewardStrategy, "Norvex.Service.Reward.RewardStrategy")

}
