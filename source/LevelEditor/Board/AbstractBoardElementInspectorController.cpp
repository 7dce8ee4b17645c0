/*
 * Holds what the board element inspectors share: the cell being edited, the direct edit state and
 * the way a change is reported. Initialize picks the starting state, SetDirectEdit ends the setup
 * phase, and InvokeUpdate passes the state on to the listeners with each change.
 */
#include "LevelEditor/Board/AbstractBoardElementInspectorController.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"

namespace LevelEditor {

void AbstractBoardElementInspectorController::Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config,
                                                         RectTransform *container, AbstractInspectorController *) {
    assetToEdit = &cell;
    editorConfig = &config;
    boardElementInspectorContainer = container;
    directEditState =
        cell.tryBlockInPlaceUpdate ? DirectEditModeState::DirectEditInactive : DirectEditModeState::Disabled;
}

// Disabled stays Disabled, so derived classes can call this for brushes too.
void AbstractBoardElementInspectorController::SetDirectEdit() {
    if (directEditState == DirectEditModeState::DirectEditInactive)
        directEditState = DirectEditModeState::DirectEditActive;
}

void AbstractBoardElementInspectorController::InvokeUpdate(float selectedObjZRot) {
    // The angle is absolute, not added to the present one, so a call with the default 0 sets the
    // picture upright.
    if (assetToEdit->blockElementImage)
        assetToEdit->blockElementImage->GetTransform()->SetLocalRotation(
            Quaternion::AngleAxis(selectedObjZRot, Vector3::Forward));
    // A listener may replace OnBlockElementUpdate, so the event is kept until the call ends.
    const std::shared_ptr<BlockDataUpdateEvent> event = OnBlockElementUpdate;
    event->Invoke(*assetToEdit, directEditState);
}

void AbstractBoardElementInspectorController::Describe(TypeDescription<AbstractBoardElementInspectorController> type) {
    type.Base<Component>().Fields<&AbstractBoardElementInspectorController::alwaysShow>();
}
DESCRIBED_TYPE(AbstractBoardElementInspectorController, "LevelEditor.AbstractBoardElementInspectorController")

}
