/*
 * Shows or hides the preview of what a block contains, and restricts two animator parameters of
 * GoalContainerSettings to the kind they are used as.
 */
#include "MatchGame/Presentation/Handlers/InstantHandler.h"

#include "MatchGame/Commands/PreviewCommands.h"
#include "MatchGame/Mechanics/Spawners/GoalContainer.h"

// Handlers for the looks of blocks that hold other blocks.
namespace MatchGame {

namespace {

void ChangePreview(const UpdatePreviews &command, BoardController &board) {
    BlockView *view = board.TryGetBlockView(command.block->key);
    if (!view || !view->showContainedBlocks || command.block->GetContainedBlocks().empty())
        return;
    if (command.show) {
        // Only the first contained block is previewed, however many there are.
        board.AddContainedBlockPreview(*view, command.block->GetContainedBlocks()[0]);
        // Set again because the preview has joined the view since the mask was last set.
        view->SetMask(view->GetMask());
    } else if (view->previewParent) {
        view->previewParent->Host()->SetActive(false);
    }
}

}

DESCRIBED_TYPE(InstantHandlerDefinition<&ChangePreview>, "MatchGame.UpdatePreviewsHandlerDefinition")

const Norvex::AnimatorViewParameter *GoalContainerSettings::InactiveFlag() const {
    // Null if the parameter is unset or isn't a bool.
    return dynamic_cast<const Norvex::BoolAnimatorViewParameter *>(animInactive.Get());
}

const Norvex::AnimatorViewParameter *GoalContainerSettings::FillParameter() const {
    return dynamic_cast<const Norvex::FloatAnimatorViewParameter *>(animFill.Get());
}

}
