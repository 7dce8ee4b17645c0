#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Canvas/RectTransform.h"
#include "LevelEditor/Board/GridCellInfo.h"

#include <memory>

namespace LevelEditor {

class AbstractInspectorController;
class PexlarConfigBoardInspector;

// Somebody has changed the element of a cell record.
class BlockDataUpdateEvent final {
public:
    enum class DirectEditModeState : int32_t {
        // The record is a brush: nothing on the board changes.
        Disabled = 0,
        // It stands for something on the board, but the inspector is still being set up.
        DirectEditInactive = 1,
        // The change belongs onto the board at once.
        DirectEditActive = 2,
        Invalid = -1
    };

    Signal<BlockDataUpdateEvent, GridCellInfo &, DirectEditModeState> Updated;
    void Invoke(GridCellInfo &cell, DirectEditModeState state) { Updated.Raise(cell, state); }
};

// The base of what edits one element in a cell record: a block with its variants, a modifier, a tile. It changes the
// record in place, and tells. Whoever shows it applies that, and remembers states for undo.
//
// A derived one calls Initialize of this first, sets up its controls, and ends with SetDirectEdit. Each change of the
// user ends with InvokeUpdate.
class AbstractBoardElementInspectorController : public Component {
public:
    using DirectEditModeState = BlockDataUpdateEvent::DirectEditModeState;

    virtual void Initialize(GridCellInfo &cell, PexlarConfigBoardInspector &config, RectTransform *container,
                            AbstractInspectorController *parentInspector = nullptr);
    // Whether it has something to say about the element.
    virtual bool CanUse(const GridCellInfo &cell) const { return true; }

    void SetDirectEdit();
    // The picture of the element is turned by so many degrees.
    void InvokeUpdate(float selectedObjZRot = 0);
    // The one beside this, if any.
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
    // Belongs to whoever shows this.
    GridCellInfo *assetToEdit = nullptr;
    Ref<RectTransform> boardElementInspectorContainer;
    DirectEditModeState directEditState = DirectEditModeState::Disabled;
    bool alwaysShow = false;
    // Several may share one.
    std::shared_ptr<BlockDataUpdateEvent> OnBlockElementUpdate = std::make_shared<BlockDataUpdateEvent>();

    static void Describe(TypeDescription<AbstractBoardElementInspectorController> type);
};

}
