/*
 * Finds the open and closed chest pictures for a tier. The provider picks a set by the key in the
 * live configuration, and the set picks the sprites of the tier; either step falls back to a
 * default. The sets are indexed by id on the first request, so the lists must be filled before
 * that.
 */
#include "Game/Rewards/RewardContainers.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/Configuration/RewardFlowConfig.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

void RewardContainerProvider::TryInitialize() {
    // The flag is set before the work, so the index is built once, and sets added to the list
    // later aren't found.
    if (std::exchange(initialized, true))
        return;
    for (const Ref<RewardContainerSet> &set : alternateContainerSets) {
        // Empty entries are skipped. When two sets share an id, emplace keeps the earlier one and
        // the later one is reported.
        if (set && !alternateContainerSetDict.emplace(set->Id(), set).second)
            Console::ContentError(Format("{0} has two sets with the id \"{1}\"", Name(), set->Id()));
    }
}

const RewardContainerProvider::ContainerSprites &RewardContainerProvider::GetContainerSprites(ContainerTier tier) {
    TryInitialize();
    // The key is read on every call, so a changed configuration counts from the next request on. A
    // key that no set has leads to the default set, which therefore must be assigned.
    const auto chosen = alternateContainerSetDict.find(RewardFlowConfig::Current().ContainerSetKey);
    return (chosen == alternateContainerSetDict.end() ? defaultRewardContainerSet : chosen->second)
        ->GetContainerSprites(tier);
}

void RewardContainerProvider::SetContainerSprites(Norvex::RewardSetData &rewardSetData, ContainerTier tier) {
    rewardSetData.containerOpenSprite = GetContainerOpenSprite(tier);
    rewardSetData.containerClosedSprite = GetContainerClosedSprite(tier);
}

std::optional<RewardContainerProvider::ContainerTier>
RewardContainerProvider::TryGetContainerTierFromString(std::string_view text) {
    const std::optional<int32_t> number = TryParse<int32_t>(text);
    // Accepts -1 to 2: "0" gives Gold, "2" gives Bronze and "-1" gives Default, while "3" gives
    // nothing.
    if (!number || *number < DEFAULT_CONTAINER_TIER || *number > int32_t(ContainerTier::Bronze))
        return std::nullopt;
    return ContainerTier(*number);
}

const RewardContainerProvider::ContainerSprites &
RewardContainerSet::GetContainerSprites(RewardContainerProvider::ContainerTier tier) const {
    // Default is -1, which as size_t becomes the largest value and so fails the comparison, just
    // like a tier the set lacks. With two entries, Silver (1) has its own sprites and Bronze (2)
    // gets the default ones.
    return size_t(tier) < tierSprites.size() ? tierSprites[size_t(tier)] : defaultContainerSprites;
}

void RewardContainerProvider::ContainerSprites::Describe(TypeDescription<ContainerSprites> type) {
    type.Fields<&ContainerSprites::spriteClosed, &ContainerSprites::spriteOpen>();
}
void RewardContainerProvider::Describe(TypeDescription<RewardContainerProvider> type) {
    using Self = RewardContainerProvider;
    type.Base<DataAsset>().Fields<&Self::defaultRewardContainerSet, &Self::alternateContainerSets>();
}
void RewardContainerSet::Describe(TypeDescription<RewardContainerSet> type) {
    using Self = RewardContainerSet;
    type.Base<DataAsset>().Fields<&Self::id, &Self::defaultContainerSprites, &Self::tierSprites>();
}

DESCRIBED_ENUM(RewardContainerProvider::ContainerTier, "Tarrowby.RewardContainerProvider.ContainerTier",
               {"Default", RewardContainerProvider::ContainerTier::Default},
               {"Gold", RewardContainerProvider::ContainerTier::Gold},
               {"Silver", RewardContainerProvider::ContainerTier::Silver},
               {"Bronze", RewardContainerProvider::ContainerTier::Bronze})
DESCRIBED_TYPE(RewardContainerProvider, "Tarrowby.RewardContainerProvider")
DESCRIBED_TYPE(RewardContainerSet, "Tarrowby.RewardContainerSet")

}
