/*
 * Lets an effect reach blocks of certain kinds only once per run. IsValid first settles which
 * block is meant, then looks for it in the caller's list and adds it when it is new.
 */
#include "MatchGame/Effects/BlockValidator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool CacheBlockCheckExistValidator::IsValid(BlockModel &block, BoardModel &board, Memory &seen) const {
    const BlockModel *checked = &block;
    if (allowInterceptDepth) {
        const int32_t depth = board.GetIntFromTileModel(block.cubeKey, Properties::Key::InterceptDepth, true);
        // Without a redirect, or with no block at that depth, the block itself is checked.
        if (const BlockModel *intercepting =
                depth >= 0 ? board.TryGetBlockModel(Vector3Int(block.GridKey(), depth)) : nullptr)
            checked = intercepting;
    }
    // The kind is tested before the group's head replaces the block, so the head's own kind
    // doesn't matter.
    if (!ContainsName(targetBlockDefinitions, checked->name))
        return true;
    // The block that leads a group stands for the whole group.
    if (const BlockModel *head = board.TryGetBlockModel(checked->refCubeKey))
        checked = head;
    if (std::find(seen.begin(), seen.end(), checked) != seen.end())
        return false;
    seen.Add(board.Memory(), checked);
    return true;
}

void ScriptableBlockValidator::Describe(TypeDescription<ScriptableBlockValidator> type) { type.Base<NamedAsset>(); }
void CacheBlockCheckExistValidator::Describe(TypeDescription<CacheBlockCheckExistValidator> type) {
    using Self = CacheBlockCheckExistValidator;
    type.Base<ScriptableBlockValidator>().Fields<&Self::targetBlockDefinitions, &Self::allowInterceptDepth>();
}
DESCRIBED_TYPE(CacheBlockCheckExistValidator, "MatchGame.CacheBlockCheckExistValidator")

}
