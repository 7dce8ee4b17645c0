/*
 * Picks the sprites that match the quest model's state. While DonutDuelEnabled holds, a single
 * duel sprite or sprite set takes the place of the lists; otherwise the task index chooses the
 * entry. Container pictures take one more step: the index gives a tier, and containerProvider
 * turns that tier into sprites.
 */
#include "Game/LiveEvents/DadavUvori/DadavUvoriSharedAssets.h"

#include "Game/EventKit/Tasks/EventTaskSequencer.h"
#include "Game/LiveEvents/DadavUvori/IDadavUvoriQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

Sprite *DadavUvoriSharedAssets::CurrentDonutSprite(const IDadavUvoriQuestModel &model) const {
    return (model.DonutDuelEnabled() ? donutDuelDonutSprite : model.GetDataFromTaskIndex(donutSprites)).Get();
}

Sprite *DadavUvoriSharedAssets::CurrentRepaintDonutSprite(const IDadavUvoriQuestModel &model) const {
    return (model.DonutDuelEnabled() ? donutDuelDonutSprite : model.GetDataFromTaskIndex(donutRepaintDefaultSprites))
        .Get();
}

const DadavUvoriSharedAssets::ContainerSprites &
DadavUvoriSharedAssets::GetContainerSprites(const IDadavUvoriQuestModel &model) const {
    // Neither branch makes a copy. The duel set is a member of this asset, so the returned
    // reference must not outlive it.
    return model.DonutDuelEnabled() ? donutDuelContainerSprites : GetContainerSpritesAtTier(model.TaskIndex());
}

const DadavUvoriSharedAssets::ContainerSprites &DadavUvoriSharedAssets::GetContainerSpritesAtTier(int32_t tier) const {
    // A negative tier counts as 0, so -1 reads the first entry.
    return containerProvider->GetContainerSprites(EventTaskSequencerUtils::GetDataFromIndex(
        containerTiers, std::max(tier, 0), RewardContainerProvider::ContainerTier::Default));
}

void DadavUvoriSharedAssets::Describe(TypeDescription<DadavUvoriSharedAssets> type) {
    using Self = DadavUvoriSharedAssets;
    type.Base<DataAsset>()
        .Fields<&Self::donutSprites, &Self::donutRepaintDefaultSprites, &Self::containerTiers, &Self::containerProvider,
                &Self::donutDuelDonutSprite, &Self::donutDuelContainerSprites>();
}
DESCRIBED_TYPE(DadavUvoriSharedAssets, "Tarrowby.DadavUvoriSharedAssets")

}
