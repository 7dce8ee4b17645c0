#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"
#include "Hostside/Drawing/SortingLayerName.h"

#include <string>

namespace Hostside {
class SceneObject;
}

namespace Norvex {

class AnimatorViewParameter;

// Names a part of the interface that tutorials point at: by an asset, and among several of its kind by a further word.
//
//     { "dataId": "hud/BoosterButton", "subId": "SpoonBooster" }
struct ComponentDataId {
    WeakReference dataId;
    std::string subId;

    // Empty without an asset.
    std::string Id() const;

    static void Describe(TypeDescription<ComponentDataId> type);
};

// A speech bubble or a hand of a tutorial: what it is, where it points, and what it says.
struct TutorialPopupData {
    // "Between cut-outs" is half way from the holes of the overlay to the edge of the screen.
    enum class PopupAnchorH : int32_t {
        Manual,
        Center,
        Left,
        LeftBetweenCutouts,
        Right,
        RightBetweenCutouts,
        TargetComponent,
        TargetBoardTile
    };
    enum class PopupAnchorV : int32_t {
        Manual,
        Center,
        Top,
        TopBetweenCutouts,
        Bottom,
        BottomBetweenCutouts,
        TargetComponent,
        TargetBoardTile
    };

    Ref<Hostside::SceneObject> popupTemplate;
    PopupAnchorH anchorH = PopupAnchorH::Center;
    PopupAnchorV anchorV = PopupAnchorV::Center;
    // In pixels, or in parts of the target: the component, the tile, or else the screen.
    Vector2 anchorOffset;
    bool usePixelsX = false;
    bool usePixelsY = false;
    ComponentDataId componentDataId;
    Vector2Int tileGridKey;

    bool enableNextButton = false;
    // A key of the translation.
    std::string text;
    int32_t badgeId = 0;
    Ref<AnimatorViewParameter> animTrigger;
    SortingLayerName sortingLayerName;

    static void Describe(TypeDescription<TutorialPopupData> type);
};

}
