#pragma once

#include "Engine/Assets/AssetList.h"
#include "Hostside/Drawing/Sprite.h"

namespace Norvex {

// Pictures for players who have none of their own.
class PortraitList final : public AssetList<Ref<Sprite>> {
public:
    // One after the other, and then from the first again. None of an empty list.
    Sprite *Next();

    static void Describe(TypeDescription<PortraitList> type);

private:
    int32_t nextPortrait = 0;
};

}
