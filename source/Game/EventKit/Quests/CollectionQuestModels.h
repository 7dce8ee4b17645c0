#pragma once

#include "Game/EventKit/Level/IBlockSpawningEvent.h"
#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/EventKit/Quests/IQuestForPieces.h"

namespace Tarrowby {

// The base of quests for collecting pieces on boards. The player's statistics count the pieces, and the quest's
// expression compares that count with the amount. Some subclasses also have the "spawnBlocks" spawned in levels.
//
//     "data": { "objectType": "Chestnut", "variant": "AnyVariant", "amount": 60,
//               "spawnBlocks": [{ "blockType": "Chestnut", "variantType": "Chestnut", "weight": 1 }] }
//
// "objectType" may also be a tag that blocks have.
class BaseCollectionQuestModel : public BaseTBQuestModel, public virtual IQuestForPieces {
public:
    std::string ObjectType() const override { return ConfigData<std::string>("objectType", ""); }
    std::string Variant() const override { return ConfigData<std::string>("variant", ""); }
    int32_t Amount() const override { return ConfigData<int32_t>("amount", 0); }

    static void Describe(TypeDescription<BaseCollectionQuestModel> type);

protected:
    // Returns the number of pieces for a progress from 0 to 1.
    int32_t PiecesAt(float progress) const;
    // Returns how many pieces were collected since the player last saw the progress. If fromLastProgress is false: in
    // this level, and at most as many as the quest still needs.
    int32_t CountPieces(bool fromLastProgress) const;
    std::vector<MatchGame::SpawnData> ConfiguredSpawnBlocks() const;
};

// A collection quest that levels and badges find as an ICollectionEvent.
class ShownCollectionQuestModel : public BaseCollectionQuestModel, public ICollectionEvent {
public:
    ~ShownCollectionQuestModel() override;

    std::string ObjectType() const override { return BaseCollectionQuestModel::ObjectType(); }
    std::string Variant() const override { return BaseCollectionQuestModel::Variant(); }
    int32_t Amount() const override { return BaseCollectionQuestModel::Amount(); }
    int32_t GetCount(bool fromLastProgress) const override { return CountPieces(fromLastProgress); }

    static void Describe(TypeDescription<ShownCollectionQuestModel> type);
};

// The main quest of a collection event. The event's steps are quests of their own.
class BaseCollectionMainQuestModel : public ShownCollectionQuestModel {
public:
    static void Describe(TypeDescription<BaseCollectionMainQuestModel> type);
};

// A collection whose pieces are only spawned while it runs.
class BaseCollectionTimeQuestModel : public BaseCollectionMainQuestModel, public IBlockSpawningEvent {
public:
    std::vector<MatchGame::SpawnData> SpawnBlocks() const override { return ConfiguredSpawnBlocks(); }

    static void Describe(TypeDescription<BaseCollectionTimeQuestModel> type);
};

class BaseCollectionSubQuestModel : public BaseCollectionQuestModel {
public:
    static void Describe(TypeDescription<BaseCollectionSubQuestModel> type);
};

// A quest that only counts pieces. BlockCollectionSubQuestModel also has them spawned in levels.
class BlockCollectionQuestModel : public BaseCollectionQuestModel {
public:
    static void Describe(TypeDescription<BlockCollectionQuestModel> type);
};

class BlockCollectionSubQuestModel : public ShownCollectionQuestModel, public IBlockSpawningEvent {
public:
    std::vector<MatchGame::SpawnData> SpawnBlocks() const override { return ConfiguredSpawnBlocks(); }

    static void Describe(TypeDescription<BlockCollectionSubQuestModel> type);
};

// Tells analytics how many pieces the player has collected for a subquest, and how many it needs. Subclasses add the
// event's id.
class BaseCollectionSubQuestTracking : public BaseQuestTracking {
public:
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<BaseCollectionSubQuestTracking> type);
};

}
