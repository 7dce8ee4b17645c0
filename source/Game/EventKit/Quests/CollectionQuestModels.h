#pragma once

#include "Game/EventKit/Level/IBlockSpawningEvent.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/EventKit/Quests/IQuestForPieces.h"

namespace Tarrowby {

// Quests for pieces that are gathered on boards. The board's statistics count them, and the quest's expression compares
// that count with the amount; the models tell which pieces and how many, and bring those pieces into levels.
//
//     "data": { "objectType": "Chestnut", "variant": "AnyVariant", "amount": 60,
//               "spawnBlocks": [{ "blockType": "Chestnut", "variantType": "Chestnut", "weight": 1 }] }
//
// A kind may also be a tag that blocks have.
class BaseCollectionQuestModel : public BaseTBQuestModel, public virtual IQuestForPieces {
public:
    std::string ObjectType() const override { return ConfigData<std::string>("objectType", ""); }
    std::string Variant() const override { return ConfigData<std::string>("variant", ""); }
    int32_t Amount() const override { return ConfigData<int32_t>("amount", 0); }

    static void Describe(TypeDescription<BaseCollectionQuestModel> type);

protected:
    // So much of the amount.
    int32_t PiecesAt(float progress) const;
    // Those since the player last saw the progress, or those of this level that still count.
    int32_t CountPieces(bool fromLastProgress) const;
    std::vector<MatchGame::SpawnData> ConfiguredSpawnBlocks() const;
};

// One that levels and badges know as a collection.
class ShownCollectionQuestModel : public BaseCollectionQuestModel, public ICollectionEvent {
public:
    ~ShownCollectionQuestModel() override;

    std::string ObjectType() const override { return BaseCollectionQuestModel::ObjectType(); }
    std::string Variant() const override { return BaseCollectionQuestModel::Variant(); }
    int32_t Amount() const override { return BaseCollectionQuestModel::Amount(); }
    int32_t GetCount(bool fromLastProgress) const override { return CountPieces(fromLastProgress); }

    static void Describe(TypeDescription<ShownCollectionQuestModel> type);
};

// The event itself, whose steps are quests of their own.
class BaseCollectionMainQuestModel : public ShownCollectionQuestModel {
public:
    static void Describe(TypeDescription<BaseCollectionMainQuestModel> type);
};

// Its pieces come only while it runs.
class BaseCollectionTimeQuestModel : public BaseCollectionMainQuestModel, public IBlockSpawningEvent {
public:
    std::vector<MatchGame::SpawnData> SpawnBlocks() const override { return ConfiguredSpawnBlocks(); }

    static void Describe(TypeDescription<BaseCollectionTimeQuestModel> type);
};

class BaseCollectionSubQuestModel : public BaseCollectionQuestModel {
public:
    static void Describe(TypeDescription<BaseCollectionSubQuestModel> type);
};

// A quest that only counts, and one that also brings its pieces.
class BlockCollectionQuestModel : public BaseCollectionQuestModel {
public:
    static void Describe(TypeDescription<BlockCollectionQuestModel> type);
};

class BlockCollectionSubQuestModel : public ShownCollectionQuestModel, public IBlockSpawningEvent {
public:
    std::vector<MatchGame::SpawnData> SpawnBlocks() const override { return ConfiguredSpawnBlocks(); }

    static void Describe(TypeDescription<BlockCollectionSubQuestModel> type);
};

// Tells analytics of a collection's step in pieces. Each event gives its own name.
class BaseCollectionSubQuestTracking : public BaseQuestTracking {
public:
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<BaseCollectionSubQuestTracking> type);
};

}
