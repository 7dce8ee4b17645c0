/*
 * Finds the sprite or island for a chest, either by the chest's index or by a task's index, which
 * the model turns into a chest's index. The sprite lookups all end in ChestSprite and the island
 * lookups in IslandTemplate, so the range checks are made there. Callers must expect null.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"

#include "Game/LiveEvents/TreasureHunt/ITreasureHuntModels.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

Sprite *TreasureHuntV2SharedAssets::ChestSprite(int32_t chestIndex, bool isOpen) const {
    const std::vector<Ref<Sprite>> &sprites = isOpen ? chestOpenSprites : chestSprites;
    if (chestIndex < 0 || sprites.empty())
        return nullptr;
    // Each list is limited by its own length. With 5 sprites, chest 7 gets the one at index 4.
    return sprites[std::min<size_t>(chestIndex, sprites.size() - 1)].Get();
}

Sprite *TreasureHuntV2SharedAssets::ChestSpriteFromTaskIndex(const ITreasureHuntV2GemModel &model,
                                                             int32_t taskIndex) const {
    return ChestSprite(model.ChestIndexFromTaskIndex(taskIndex), taskIndex < model.CurrentTaskIndex());
}

// The current task is not below itself, so this is the closed sprite.
Sprite *TreasureHuntV2SharedAssets::CurrentChestSprite(const ITreasureHuntV2GemModel &model) const {
    return ChestSpriteFromTaskIndex(model, model.CurrentTaskIndex());
}

SceneObject *TreasureHuntV2SharedAssets::IslandTemplate(int32_t chestIndex) const {
    // Unlike the sprites, a missing island is not replaced by the last one. The signed size keeps
    // the comparison with a signed index correct.
    return chestIndex >= 0 && chestIndex < std::ssize(islands) ? islands[chestIndex].Get() : nullptr;
}

SceneObject *TreasureHuntV2SharedAssets::IslandTemplateFromTaskIndex(const ITreasureHuntV2GemModel &model,
                                                                     int32_t taskIndex) const {
    return IslandTemplate(model.ChestIndexFromTaskIndex(taskIndex));
}

void TreasureHuntV2SharedAssets::Describe(TypeDescription<TreasureHuntV2SharedAssets> type) {
    using Self = TreasureHuntV2SharedAssets;
    type.Base<DataAsset>().Fields<&Self::chestSprites, &Self::chestOpenSprites, &Self::islands>();
}
DESCRIBED_TYPE(TreasureHuntV2SharedAssets, "Tarrowby.TreasureHuntV2SharedAssets")

}
