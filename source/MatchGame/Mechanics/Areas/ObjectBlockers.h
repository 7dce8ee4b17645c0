#pragma once

#include "MatchGame/Mechanics/Areas/TileStamp.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct ObjectBlockerData {
    // The configuration's "objectBlockerOverrides" take precedence over this.
    bool enabled = true;
    // Has no effect.
    bool blockTile = true;
    Ref<BlockDefinition> block;
    std::vector<TilePropertyValue> tileProperties;
    static void Describe(TypeDescription<ObjectBlockerData> type);
};

struct ObjectBlockersSettings : MechanicSettings {
    std::vector<ObjectBlockerData> objectBlockers;
    static void Describe(TypeDescription<ObjectBlockersSettings> type);
};

struct ObjectBlockersState {
    struct Object {
        TileStamp stamp;
        const ObjectBlockerData *data;
    };

    std::vector<Object> activeObjectBlockers;
    // Large objects that were destroyed, but cover their tiles until the next step.
    std::vector<Object> breakObjectBlockers;
    bool didBreak = false;
};

// Objects that lie over the board, and give the tiles under them other properties for as long as they last. The
// mechanic's depthId is the depth of the blocks under them.
class ObjectBlockers final : public MechanicOf<ObjectBlockersSettings, ObjectBlockersState>,
                             public Mechanic::IBreakBlockObserver,
                             public Mechanic::IDirtyBoardObserver,
                             public Mechanic::ICreateBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override { InitObjectBlockers(); }
    void Finalize(Queue &) override { BlockTiles(); }
    bool Apply(Queue &queue) override;

    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnDirtyBoard() override;
    void OnCreateBlock(BlockModel &block, bool addedToCube) override;

private:
    using Object = ObjectBlockersState::Object;

    // Returns null if no block of this name is listed, or if it is switched off.
    const ObjectBlockerData *FindData(NameId name) const;
    std::vector<Object>::iterator FindActive(const BlockModel &block);
    void InitObjectBlockers();
    void BlockTiles();
    void UnBlockTiles(const Object &object, Queue &queue);
    void EnableAnimator(const Vector2Int &gridKey, Queue &queue) const;
};

}
