#pragma once

#include "Engine/Assets/AssetList.h"
#include "Hostside/Drawing/Sprite.h"

namespace Norvex {

// Pictures for players who have none of their own.
class PortraitList final : public AssetList<Ref<Sprite>> {
public:
    // Returns the pictures in turn, and begins again after the last. Returns null if the list is empty.
    Sprite *Next();

    static void Describe(TypeDescription<PortraitList> type);

private:
    int32_t nextPortrait = 0;
};

}
