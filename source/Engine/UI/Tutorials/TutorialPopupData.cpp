/*
 * Builds the text id of an interface part and describes the popup data, so that its fields and
 * anchors can be given by name.
 */
#include "Engine/UI/Tutorials/TutorialPopupData.h"

#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

using AnchorH = TutorialPopupData::PopupAnchorH;
using AnchorV = TutorialPopupData::PopupAnchorV;

// The subId counts only together with an asset. "hud/BoosterButton" without a subId stays as it
// is, with no underscore at the end, and a subId without an asset is ignored.
std::string ComponentDataId::Id() const {
    return dataId.IsEmpty() || subId.empty() ? dataId.Identifier() : dataId.Identifier() + "_" + subId;
}

void ComponentDataId::Describe(TypeDescription<ComponentDataId> type) {
    type.Fields<&ComponentDataId::dataId, &ComponentDataId::subId>();
}

// The field popupTemplate is called "template" in the data, a name that C++ reserves as a keyword.
void TutorialPopupData::Describe(TypeDescription<TutorialPopupData> type) {
    type.Field<&TutorialPopupData::popupTemplate>("template")
        .Fields<&TutorialPopupData::anchorH, &TutorialPopupData::anchorV, &TutorialPopupData::anchorOffset,
                &TutorialPopupData::usePixelsX, &TutorialPopupData::usePixelsY, &TutorialPopupData::componentDataId,
                &TutorialPopupData::tileGridKey, &TutorialPopupData::enableNextButton, &TutorialPopupData::text,
                &TutorialPopupData::badgeId, &TutorialPopupData::animTrigger, &TutorialPopupData::sortingLayerName>();
}

// Both lists cover their whole enum, so a new enumerator in the header needs its pair here too.
// The horizontal and vertical names differ only in Left and Right against Top and Bottom.
DESCRIBED_ENUM(AnchorH, "Norvex.TutorialPopupData.PopupAnchorH", {"Manual", AnchorH::Manual},
               {"Center", AnchorH::Center}, {"Left", AnchorH::Left},
               {"LeftBetweenCutouts", AnchorH::LeftBetweenCutouts}, {"Right", AnchorH::Right},
               {"RightBetweenCutouts", AnchorH::RightBetweenCutouts}, {"TargetComponent", AnchorH::TargetComponent},
               {"TargetBoardTile", AnchorH::TargetBoardTile})
DESCRIBED_ENUM(AnchorV, "Norvex.TutorialPopupData.PopupAnchorV", {"Manual", AnchorV::Manual},
               {"Center", AnchorV::Center}, {"Top", AnchorV::Top}, {"TopBetweenCutouts", AnchorV::TopBetweenCutouts},
               {"Bottom", AnchorV::Bottom}, {"BottomBetweenCutouts", AnchorV::BottomBetweenCutouts},
               {"TargetComponent", AnchorV::TargetComponent}, {"TargetBoardTile", AnchorV::TargetBoardTile})

}
