#pragma once

#include "Foundation/Asset.h"

namespace Hostside {
class SceneObject;
class Sprite;
}

namespace Tarrowby {

class ITreasureHuntV2GemModel;

// The pictures and islands of the hunt's chests. Further chests look like the last one here, and have no island.
class TreasureHuntV2SharedAssets final : public DataAsset {
public:
    Hostside::Sprite *ChestSprite(int32_t chestIndex, bool isOpen) const;
    // The sprite of the task's chest, which is open if the task is over.
    Hostside::Sprite *ChestSpriteFromTaskIndex(const ITreasureHuntV2GemModel &model, int32_t taskIndex) const;
    Hostside::Sprite *CurrentChestSprite(const ITreasureHuntV2GemModel &model) const;

    Hostside::SceneObject *IslandTemplate(int32_t chestIndex) const;
    Hostside::SceneObject *IslandTemplateFromTaskIndex(const ITreasureHuntV2GemModel &model, int32_t taskIndex) const;

    static void Describe(TypeDescription<TreasureHuntV2SharedAssets> type);

private:
    std::vector<Ref<Hostside::Sprite>> chestSprites;
    std::vector<Ref<Hostside::Sprite>> chestOpenSprites;
    std::vector<Ref<Hostside::SceneObject>> islands;
};

}
