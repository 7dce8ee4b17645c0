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

// Identifies a part of the interface that tutorials point at, by an asset. If several parts have the same asset, subId
// distinguishes them.
//
//     { "dataId": "hud/BoosterButton", "subId": "SpoonBooster" }
struct ComponentDataId {
    WeakReference dataId;
    std::string subId;

    // Returns a text such as "hud/BoosterButton_SpoonBooster". Empty without an asset.
    std::string Id() const;

    static void Describe(TypeDescription<ComponentDataId> type);
};

// A tutorial's speech bubble or pointing hand: its kind, target and text.
struct TutorialPopupData {
    // Where the popup stands on the screen. "Between cutouts" is halfway from the overlay's holes to the edge of the
    // screen.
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
    // In pixels, or as a share of the target's size. The target is the component, the tile or, without either, the
    // screen.
    Vector2 anchorOffset;
    bool usePixelsX = false;
    bool usePixelsY = false;
    ComponentDataId componentDataId;
    Vector2Int tileGridKey;

    bool enableNextButton = false;
    // A translation key.
    std::string text;
    int32_t badgeId = 0;
    Ref<AnimatorViewParameter> animTrigger;
    SortingLayerName sortingLayerName;

    static void Describe(TypeDescription<TutorialPopupData> type);
};

}
