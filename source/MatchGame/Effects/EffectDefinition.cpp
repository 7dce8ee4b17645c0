/*
 * Finds the block that an effect on a cell hits, and describes the field that all effects share.
 */
#include "MatchGame/Effects/EffectDefinition.h"

#include "MatchGame/Board/BoardModel.h"

#include "Foundation/Describe.h"

namespace MatchGame {

BlockModel *EffectDefinition::FindTarget(const BoardModel &board, const Vector3Int &cubeKey, bool allowInterceptDepth) {
    if (allowInterceptDepth) {
        // A depth of 0 counts as set. With 0 on the tile, a hit on (3, 2, 1) tries (3, 2, 0)
        // first, then the cell itself.
        const int32_t depth = board.GetIntFromTileModel(cubeKey, Properties::Key::InterceptDepth, true);
        const Vector3Int intercepting =
            depth >= 0 ? Vector3Int(cubeKey.XY(), depth) : board.InterceptEmptyCubeKey(cubeKey);
        if (BlockModel *block = board.TryGetBlockModel(intercepting))
            return block;
    }
    return board.TryGetBlockModel(cubeKey);
}

void EffectDefinition::Describe(TypeDescription<EffectDefinition> type) {
    type.Base<NamedAsset>().Fields<&EffectDefinition::tileClip>();
}

}
