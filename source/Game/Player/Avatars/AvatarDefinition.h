#pragma once

#include "Engine/Utilities/DataId.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

using namespace Foundation;

// A companion of the player, such as a pet. It is known by its name.
class AvatarDefinition : public Norvex::DataId {
public:
    // That the player reads.
    std::string AvatarName;
    Ref<Hostside::Sprite> uiThumbNail;
    // Below which the player's state keeps it.
    std::string storageId;

    static void Describe(TypeDescription<AvatarDefinition> type);
};

}
