#pragma once

#include "Engine/Utilities/DataId.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

using namespace Foundation;

// A companion of the player, such as a pet. The configuration and analytics refer to it by the name of this asset.
class AvatarDefinition : public Norvex::DataId {
public:
    // The text key of the name that players read.
    std::string AvatarName;
    Ref<Hostside::Sprite> uiThumbNail;
    // The avatar's key in the player's state, such as "fox".
    std::string storageId;

    static void Describe(TypeDescription<AvatarDefinition> type);
};

}
