/*
 * Converts a quest's progress, a fraction of its amount, into whole pieces for display and
 * analytics, and reads from the configuration which blocks to spawn. The quest classes share
 * PiecesAt and CountPieces, while the tracking class works from a subquest's public progress and
 * amount. The Describe functions tie each class to its base and name the settings that are read.
 */
#include "Game/EventKit/Quests/CollectionQuestModels.h"

#include "Game/EventKit/EventSettings.h"

#include "MatchGame/Levels/IBoardStatsCollector.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

using Norvex::IEventModel;

int32_t BaseCollectionQuestModel::PiecesAt(float progress) const {
    // Rounded, not truncated, because fractions such as 1/3 aren't exact as floats: 20 of 60
    // pieces could otherwise come out as 19. A tie goes to the even number, so 2.5 becomes 2.
    return int32_t(RoundHalfEven(double(progress * float(Amount()))));
}

int32_t BaseCollectionQuestModel::CountPieces(bool fromLastProgress) const {
    // With an amount of 60, a rise from 0.25 to 0.5 gives 15 pieces.
    if (fromLastProgress)
        return PiecesAt(Progress() - LastProgress());
    // Without a stats collector, the count for the level is 0.
    const Norvex::ServiceRef<MatchGame::IBoardStatsCollector> level;
    const int32_t inLevel = level ? level->GetBlocksCollectedByName(ObjectType(), Variant()) : 0;
    // At progress 0.9 of 60 pieces, 54 are done and 6 are needed, so 10 pieces collected in the
    // level count as 6.
    return std::min(inLevel, Amount() - PiecesAt(Progress()));
}

std::vector<MatchGame::SpawnData> BaseCollectionQuestModel::ConfiguredSpawnBlocks() const {
    std::vector<MatchGame::SpawnData> blocks;
    const Value configured = ValueAt(ConfigTree(), "spawnBlocks");
    if (!configured.IsList())
        return blocks;
    for (const Value &entry : configured.AsList()) {
        // One malformed entry is skipped without losing the others.
        if (!entry.IsDictionary())
            continue;
        const Dictionary block = entry.AsDictionary();
        // A field without a usable value becomes empty text or weight 0, and the block is still
        // added.
        blocks.push_back({.blockType = Lenient<std::string>(block, "blockType").value_or(""),
                          .variantType = Lenient<std::string>(block, "variantType").value_or(""),
                          .weight = Lenient<int32_t>(block, "weight").value_or(0)});
    }
    return blocks;
}

// --- Analytics ---

static const BaseCollectionSubQuestModel *StepOf(IEventModel &model) {
    // Null for a model of another class, for which the quantities below are then 0.
    return dynamic_cast<const BaseCollectionSubQuestModel *>(&model);
}

int32_t BaseCollectionSubQuestTracking::GetRequiredQuantity(IEventModel &model) const {
    const auto *step = StepOf(model);
    return step ? step->Amount() : 0;
}
std::optional<int32_t> BaseCollectionSubQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *step = StepOf(model);
    // The same formula as PiecesAt, which is protected and can't be called from here. Change both
    // together, or analytics will differ from what the quest shows.
    return step ? int32_t(RoundHalfEven(double(step->Progress() * float(step->Amount())))) : 0;
}
int32_t BaseCollectionSubQuestTracking::GetCompletionRate(IEventModel &model) const {
    const int32_t required = GetRequiredQuantity(model);
    // Avoids a division by zero, also for models that aren't collection subquests.
    if (required < 1)
        return 0;
    // 20 of 60 gives 33. GetCurrentQuantity is dereferenced unchecked, so an override of it must
    // return a value whenever the required quantity is at least 1.
    return std::min(100, int32_t(RoundHalfEven(100.0 * *GetCurrentQuantity(model) / required)));
}

// --- Descriptions ---

void BaseCollectionQuestModel::Describe(TypeDescription<BaseCollectionQuestModel> type) {
    // These keys have to match the ones read by ObjectType, Variant, Amount and
    // ConfiguredSpawnBlocks. The nested settings describe one entry of "spawnBlocks".
    type.Base<BaseTBQuestModel>().Abstract().Mark(
        EventSettings()
            .Has<std::string>("objectType", "variant")
            .Has<int32_t>("amount")
            .Has<List>("spawnBlocks",
                       EventSettings().Has<std::string>("blockType", "variantType").Has<int32_t>("weight")));
}

ShownCollectionQuestModel::~ShownCollectionQuestModel() = default;

void ShownCollectionQuestModel::Describe(TypeDescription<ShownCollectionQuestModel> type) {
    type.Base<BaseCollectionQuestModel>().Abstract();
}
void BaseCollectionMainQuestModel::Describe(TypeDescription<BaseCollectionMainQuestModel> type) {
    type.Base<ShownCollectionQuestModel>();
}
void BaseCollectionTimeQuestModel::Describe(TypeDescription<BaseCollectionTimeQuestModel> type) {
    type.Base<BaseCollectionMainQuestModel>();
}
void BaseCollectionSubQuestModel::Describe(TypeDescription<BaseCollectionSubQuestModel> type) {
    type.Base<BaseCollectionQuestModel>();
}
void BlockCollectionQuestModel::Describe(TypeDescription<BlockCollectionQuestModel> type) {
    type.Base<BaseCollectionQuestModel>();
}
void BlockCollectionSubQuestModel::Describe(TypeDescription<BlockCollectionSubQuestModel> type) {
    type.Base<ShownCollectionQuestModel>();
}
void BaseCollectionSubQuestTracking::Describe(TypeDescription<BaseCollectionSubQuestTracking> type) {
    type.Base<BaseQuestTracking>().Abstract();
}
DESCRIBED_TYPE(BlockCollectionQuestModel, "Tarrowby.BlockCollectionQuestModel")
DESCRIBED_TYPE(BlockCollectionSubQuestModel, "Tarrowby.BlockCollectionSubQuestModel")

}
