#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The look of a hunt for one kind of piece.
class PVPThemedConfig final : public DataAsset {
public:
    // The kind of piece.
    std::string themeId;
    // The key of the piece's picture.
    std::string eventIconKey;
    Ref<SceneObject> characterRTS;
    Ref<Sprite> progressBadgeBacking;

    static void Describe(TypeDescription<PVPThemedConfig> type);
};

}
