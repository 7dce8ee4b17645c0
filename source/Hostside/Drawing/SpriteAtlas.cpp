/*
 * Finds sprites of an atlas by name and hands requests for atlases to the handlers of
 * AtlasRequested. The callback they receive leads to Register, which announces the atlas through
 * AtlasRegistered.
 */
#include "Hostside/Drawing/SpriteAtlas.h"

#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

#include <algorithm>

namespace Hostside {

void SpriteAtlas::Describe(TypeDescription<SpriteAtlas> type) {
    type.Base<DataAsset>().Fields<&SpriteAtlas::sprites>();
}
DESCRIBED_TYPE(SpriteAtlas, "Hostside.SpriteAtlas")

Sprite *SpriteAtlas::GetSprite(std::string_view name) const {
    // Empty references are skipped; of several sprites with the same name, the first is returned.
    const auto found =
        std::ranges::find_if(sprites, [&](const Ref<Sprite> &sprite) { return sprite && sprite->Name() == name; });
    return found == sprites.end() ? nullptr : found->Get();
}

static constinit ProcessWide<SpriteAtlasManager> manager;

SpriteAtlasManager &SpriteAtlasManager::Current() { return manager.Get(); }

void SpriteAtlasManager::Request(const std::string &name) {
    AtlasRequested.Raise(name, Delegate(this, &SpriteAtlasManager::Register));
}

}
