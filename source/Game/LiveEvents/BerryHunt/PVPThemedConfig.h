#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// How the hunt looks that goes for one kind of piece.
class PVPThemedConfig final : public DataAsset {
public:
    // The kind of piece.
    std::string themeId;
    // The key of its picture.
    std::string eventIconKey;
    Ref<SceneObject> characterRTS;
    Ref<Sprite> progressBadgeBacking;

    static void Describe(TypeDescription<PVPThemedConfig> type);
};

}
