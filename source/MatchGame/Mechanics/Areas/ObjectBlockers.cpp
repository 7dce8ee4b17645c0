/*
 * Lays tile properties under objects on the board and takes them away when the objects go. Each
 * active object is paired with a stamp, which lays and lifts the properties, and with the settings
 * entry that FindData chose for it. Entries come from a scan of the board or from OnCreateBlock,
 * and leave through OnBreakBlock, which hands large objects to Apply. A stamp has to be lifted
 * before its entry is dropped for good.
 */
#include "MatchGame/Mechanics/Areas/ObjectBlockers.h"

#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

const ObjectBlockerData *ObjectBlockers::FindData(NameId name) const {
    // Uses the configuration with which the board was made, even if it changes within a level. Otherwise some tile
    // properties would never be removed.
    const std::map<NameId, bool> &overrides = simulator->Mechanics().Configuration()->objectBlockerOverrides;
    const ObjectBlockerData *found = nullptr;
    for (const ObjectBlockerData &data : settings.objectBlockers) {
        if (IdOf(data.block) != name)
            continue;
        const auto configured = overrides.find(name);
        // An override replaces the flag of each entry with this name. The loop doesn't stop at a
        // match, so the last enabled entry wins if a block is listed twice.
        if (configured != overrides.end() ? configured->second : data.enabled)
            found = &data;
    }
    return found;
}

// Matches the key of the block that owns the stamp, and gives end() if there is none. Adding or
// erasing objects invalidates the result.
std::vector<ObjectBlockers::Object>::iterator ObjectBlockers::FindActive(const BlockModel &block) {
    return std::ranges::find(state.activeObjectBlockers, block.key,
                             [](const Object &object) { return object.stamp.OwnerKey(); });
}

void ObjectBlockers::InitObjectBlockers() {
    state.activeObjectBlockers.clear();
    for (const ObjectBlockerData &data : settings.objectBlockers) {
        // Comparing addresses drops entries that are switched off and all but the winning
        // duplicate, so no block gets two stamps.
        if (FindData(IdOf(data.block)) != &data)
            continue;
        for (const BlockModel *block : Board().GetBlocksWithName(IdOf(data.block)))
            state.activeObjectBlockers.push_back({TileStamp(*block), &data});
    }
    // A break that Apply hasn't reported yet keeps the mechanic enabled even when no object is
    // left.
    isEnabled = !state.activeObjectBlockers.empty() || state.didBreak;
}

void ObjectBlockers::BlockTiles() {
    for (const Object &object : state.activeObjectBlockers)
        object.stamp.Lay(Board(), object.data->tileProperties);
}

void ObjectBlockers::OnDirtyBoard() {
    // Has to come before the list is rebuilt, because the old stamps are lost then and their
    // properties would stay on the tiles.
    for (const Object &object : state.activeObjectBlockers)
        object.stamp.Lift(Board());
    InitObjectBlockers();
    BlockTiles();
}

void ObjectBlockers::OnCreateBlock(BlockModel &block, bool) {
    const ObjectBlockerData *data = isEnabled ? FindData(block.name) : nullptr;
    // A block that already has an entry mustn't lay its properties a second time.
    if (!data || FindActive(block) != state.activeObjectBlockers.end())
        return;
    state.activeObjectBlockers.push_back({TileStamp(block), data});
    state.activeObjectBlockers.back().stamp.Lay(Board(), data->tileProperties);
}

void ObjectBlockers::OnBreakBlock(BreakContext &context, uint32_t, Queue &queue) {
    if (!isEnabled || !context.target)
        return;
    const auto active = FindActive(*context.target);
    if (active == state.activeObjectBlockers.end() || !context.TargetIsCompletelyBroken())
        return;
    // The entry is copied or used before the erase below, which invalidates the iterator.
    if (active->stamp.IsLarge())
        state.breakObjectBlockers.push_back(*active);
    else
        UnBlockTiles(*active, queue);
    state.activeObjectBlockers.erase(active);
    state.didBreak = true;
}

bool ObjectBlockers::Apply(Queue &queue) {
    for (const Object &object : state.breakObjectBlockers)
        UnBlockTiles(object, queue);
    state.breakObjectBlockers.clear();
    // Reports a break once, for small objects too, though their tiles were freed earlier.
    return std::exchange(state.didBreak, false);
}

void ObjectBlockers::UnBlockTiles(const Object &object, Queue &queue) {
    object.stamp.Lift(Board());
    // Animators are switched on again only if this object's properties had included the one that
    // disables them.
    if (std::ranges::count(object.data->tileProperties, Properties::Key::IdleAnimsDisabled, &TilePropertyValue::key))
        object.stamp.ForEachTile(Board(), [&](const TileModel &tile) { EnableAnimator(tile.gridKey, queue); });
}

void ObjectBlockers::EnableAnimator(const Vector2Int &gridKey, Queue &queue) const {
    // Without a depthId there is no layer in which to look for blocks, so nothing is queued.
    if (const BlockModel *block = settings.depthId ? Board().TryGetBlockModel(Vector3Int(gridKey, Depth())) : nullptr)
        queue.Enqueue<AnimatorControl>(InParallel, *block, 0u, true);
}

void ObjectBlockerData::Describe(TypeDescription<ObjectBlockerData> type) {
    using Self = ObjectBlockerData;
    type.Fields<&Self::enabled, &Self::blockTile, &Self::block, &Self::tileProperties>();
}

void ObjectBlockersSettings::Describe(TypeDescription<ObjectBlockersSettings> type) {
    type.Base<MechanicSettings>().Fields<&ObjectBlockersSettings::objectBlockers>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<ObjectBlockers>, "MatchGame.ObjectBlockersDefinition")

}
