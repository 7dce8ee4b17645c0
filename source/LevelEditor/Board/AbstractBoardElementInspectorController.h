#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/RectTransform.h"
#include "LevelEditor/Board/GridCellInfo.h"

#include <memory>

namespace LevelEditor {

class AbstractInspectorController;
class PexlarConfigBoardInspector;

// Raised when the element in a GridCellInfo has been changed.
class BlockDataUpdateEvent final {
public:
    enum class DirectEditModeState : int32_t {
        // The GridCellInfo is a brush, so nothing on the board changes.
        Disabled = 0,
        // The GridCellInfo describes an element on the board. The change isn't applied to it yet, as the inspector is
        // still being set up.
        DirectEditInactive = 1,
        // The change is applied to the board at once.
        DirectEditActive = 2,
        Invalid = -1
    };

    Signal<BlockDataUpdateEvent, GridCellInfo &, DirectEditModeState> Updated;
    void Invoke(GridCellInfo &cell, DirectEditModeState state) { Updated.Raise(cell, state); }
};

// The base class of inspectors that edit one element of a GridCellInfo in place: a block with its variants, a modifier,
// or a tile. After each change by the user they must call InvokeUpdate, so that their owner applies it to the board,
// and stores the undo states.
//
// Initialize of a derived class first calls that of this class, then sets up its controls, and ends with SetDirectEdit.
class AbstractBoardElementInspectorController : public Component {
public:
    using DirectEditModeState = BlockDataUpdateEvent::DirectEditModeState;

    virtual void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                            AbstractInspectorController *parentInspector = nullptr);
    // Whether the inspector has anything to edit in the element.
    virtual bool CanUse(const GridCellInfo &cell) const { return true; }

    void SetDirectEdit();
    // Reports a change, and turns the element's picture to this angle, in degrees.
    void InvokeUpdate(float selectedObjZRot = 0);
    // Returns the T among the inspectors in the same container; null if there is none.
    template <typename T>
    T *GetSiblingBlockInspectorController() const {
        if (!boardElementInspectorContainer)
            return nullptr;
        for (const Transform *child : boardElementInspectorContainer->Children()) {
            if (T *const found = child->GetComponent<T>())
                return found;
        }
        return nullptr;
    }

    Ref<PexlarConfigBoardInspector> editorConfig;
    // Belongs to the owner of the inspector.
    GridCellInfo *assetToEdit = nullptr;
    Ref<RectTransform> boardElementInspectorContainer;
    DirectEditModeState directEditState = DirectEditModeState::Disabled;
    bool alwaysShow = false;
    // Raised after each change. Several inspectors may share one event.
    std::shared_ptr<BlockDataUpdateEvent> OnBlockElementUpdate = std::make_shared<BlockDataUpdateEvent>();

    static void Describe(TypeDescription<AbstractBoardElementInspectorController> type);
};

}
