#pragma once

#include "Game/Rewards/RewardContainers.h"

namespace Tarrowby {

class IDadavUvoriQuestModel;

// The pictures that the screens of the doughnut race share. Lists have an entry for each task, and the last entry
// serves all later tasks.
class DadavUvoriSharedAssets final : public DataAsset {
public:
    using ContainerSprites = RewardContainerProvider::ContainerSprites;

    // The player's doughnut, and the repainted one of his rivals.
    Sprite *CurrentDonutSprite(const IDadavUvoriQuestModel &model) const;
    Sprite *CurrentRepaintDonutSprite(const IDadavUvoriQuestModel &model) const;
    // The pictures of a task's chest. The first function is for the current task; `tier` is the index of any task.
    const ContainerSprites &GetContainerSprites(const IDadavUvoriQuestModel &model) const;
    const ContainerSprites &GetContainerSpritesAtTier(int32_t tier) const;

    static void Describe(TypeDescription<DadavUvoriSharedAssets> type);

private:
    std::vector<Ref<Sprite>> donutSprites;
    std::vector<Ref<Sprite>> donutRepaintDefaultSprites;
    std::vector<RewardContainerProvider::ContainerTier> containerTiers;
    Ref<RewardContainerProvider> containerProvider;
    Ref<Sprite> donutDuelDonutSprite;
    ContainerSprites donutDuelContainerSprites;
};

}
