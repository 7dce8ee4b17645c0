#pragma once

#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The look of a hunt for one kind of piece.
class PVPThemedConfig final : public DataAsset {
public:
    // The kind of piece ("objectType") that is collected in hunts with this look.
    std::string themeId;
    // The key of the event's picture, which no screen shows.
    std::string eventIconKey;
    Ref<SceneObject> characterRTS;
    Ref<Sprite> progressBadgeBacking;

    static void Describe(TypeDescription<PVPThemedConfig> type);
};

}
