/*
 * Gives a power's action lists their steps on the board: picking cells, blocking input, and
 * starting or awaiting a turn. Each Start looks up the module or board it needs, passes on the
 * definition's values and calls Complete; if the lookup fails it still completes, so a sequence
 * isn't left waiting. Chosen cells go into the power's GridKeysModule. OnBoardResolveAction and
 * ResolveBoardAction can stay active after Start, until the board calls them back. The lower half
 * builds each action from its definition and describes the definition's fields under a registered
 * name.
 */
#include "BoardPowers/Actions/BoardActions.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/GridKeysModule.h"
#include "BoardPowers/Modules/TargetingModule.h"
#include "BoardPowers/PowersMechanic.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

void GatherTargetsAction::Start() {
    auto *keys = GetPowerModule<GridKeysModule>();
    auto *targeting = GetPowerModule<BaseTargetingModule>();
    if (keys && targeting) {
        // Must come before the loop, which takes its targets from what is gathered here.
        targeting->GatherTargets();
        // Only cells that keys->Add accepts are counted, so invalid targets and refused cells
        // don't use up the limit. With Count() at 3 and targets that are valid, refused, valid and
        // valid, the loop takes four targets and adds three. It ends with fewer once
        // HasMoreTargets turns false.
        for (int32_t added = 0; added < targeting->Count() && targeting->HasMoreTargets();) {
            const std::optional<ValidTarget> target = targeting->GetValidTarget();
            if (target && target->IsValid && keys->Add(target->GridKey, false))
                ++added;
        }
    }
    Complete();
}

// Row 0 is the bottom row, so the top positions use last.y. On a 9x7 board, middle is (4, 3) and
// last is (8, 6), which makes TopCenter (4, 6) and RightCenter (8, 3).
Vector2Int PredefinedTargetActionDefinition::CellOf(BoardPosition position, const Vector2Int &gridSize) {
    // Integer division: an even size has no middle cell, and the higher of the two candidates is
    // taken. A width of 8 gives column 4, as does a width of 9.
    const Vector2Int middle(gridSize.x / 2, gridSize.y / 2);
    const Vector2Int last = gridSize - Vector2Int::One;
    switch (position) {
    case BoardPosition::Center:
        return middle;
    case BoardPosition::TopLeft:
        return {0, last.y};
    case BoardPosition::TopCenter:
        return {middle.x, last.y};
    case BoardPosition::TopRight:
        return last;
    case BoardPosition::RightCenter:
        return {last.x, middle.y};
    case BoardPosition::BottomRight:
        return {last.x, 0};
    case BoardPosition::BottomCenter:
        return {middle.x, 0};
    case BoardPosition::LeftCenter:
        return {0, middle.y};
    case BoardPosition::BottomLeft:
        break;
    }
    // Reached by BottomLeft, and by a number from the data that matches no position.
    return {};
}

void PredefinedTargetAction::Start() {
    auto *keys = GetPowerModule<GridKeysModule>();
    const MatchGame::BoardModel *board = BoardCommunicator() ? BoardCommunicator()->BoardModel() : nullptr;
    // The board is needed only for its size. The offset is added after the position is resolved:
    // TopRight on a 9x9 board with offset (-1, -1) gives (7, 7).
    if (keys && board)
        keys->Add(definition.CellOf(definition.boardPosition, board->GridSize()) + definition.offset, true);
    Complete();
}

void DefinedLocationAction::Start() {
    // Needs no board, unlike PredefinedTargetAction, because the cell is given in absolute grid
    // coordinates.
    if (auto *keys = GetPowerModule<GridKeysModule>())
        keys->Add(definition.gridKey, false);
    Complete();
}

void BlockPowerInputAction::Start() {
    // The power goes along with the flags, so that the manager can tell the blocking power from
    // the others when selfLockBypass is set.
    if (auto *state = GetManagerModule<GameStateModule>())
        state->ModalInput(Power(), definition.blockInput, definition.selfLockBypass);
    Complete();
}

void OnBoardResolveAction::Start() {
    IPowersBoardCommunicator *board = BoardCommunicator();
    // With skipNotResolving set, a ResolveCount of 0 completes here, while 1 or more goes on to
    // wait. With it unset, the count isn't looked at.
    if (!board || (definition.skipNotResolving && board->ResolveCount() < 1))
        return Complete();
    board->AddOnResolve(IPowersBoardCommunicator::ResolveCallback(this, &OnBoardResolveAction::OnBoardResolve));
}

// The wait ends whatever the flag says, so a turn that reports false doesn't hold up the power.
void OnBoardResolveAction::OnBoardResolve(bool) { Complete(); }

void OnBoardResolveAction::Stop() {
    // The callback is built from the same object and method as in Start, which is what identifies
    // the one to remove. Left registered, it would call an action that no longer waits.
    if (IPowersBoardCommunicator *board = BoardCommunicator())
        board->RemoveOnResolve(IPowersBoardCommunicator::ResolveCallback(this, &OnBoardResolveAction::OnBoardResolve));
}

void ResolveBoardAction::Start() {
    IPowersBoardCommunicator *board = BoardCommunicator();
    if (!board)
        return Complete();
    const MatchGame::MechanicDefinition *mechanic = definition.mechanicDefinition.Get();
    // A whole turn gets this action as input with no cells, and that must be added before
    // ResolveMechanic starts the turn. A single mechanic runs without it.
    if (auto *input = mechanic ? nullptr : board->GetInput<PowerResolveInput>())
        input->AddAction({.gridKeys = {}, .action = this});
    if (!definition.waitForResolveComplete) {
        // The empty callback means that nobody is told about the end of this turn; the next action
        // starts while it may still be running.
        board->ResolveMechanic({}, mechanic, true);
        return Complete();
    }
    // The callback only counts for this activation, since the action may have been started again by then.
    const auto onComplete = [this, current = Activation()](bool) {
        // There is no Stop that takes the callback back, so a late call has to be recognised here.
        // If activation 3 starts a turn and the action is running as activation 4 when that turn
        // ends, 3 differs from 4 and the call is ignored.
        if (IsActive() && Activation() == current)
            Complete();
    };
    board->ResolveMechanic(IPowersBoardCommunicator::ResolveCallback(this, onComplete), mechanic, true);
}

// This action has no settings, so the generic plain definition serves it and needs no fields of
// its own.
DESCRIBED_TYPE(PlainPowerActionDefinition<GatherTargetsAction>, "BoardPowers.GatherTargetsActionDefinition")

DESCRIBED_ENUM(BoardPosition, "BoardPowers.BoardPosition", {"Center", BoardPosition::Center},
               {"TopLeft", BoardPosition::TopLeft}, {"TopCenter", BoardPosition::TopCenter},
               {"TopRight", BoardPosition::TopRight}, {"RightCenter", BoardPosition::RightCenter},
               {"BottomRight", BoardPosition::BottomRight}, {"BottomCenter", BoardPosition::BottomCenter},
               {"BottomLeft", BoardPosition::BottomLeft}, {"LeftCenter", BoardPosition::LeftCenter})

std::unique_ptr<IPowerAction> PredefinedTargetActionDefinition::CreatePowerAction() const {
    return std::make_unique<PredefinedTargetAction>(*this);
}
void PredefinedTargetActionDefinition::Describe(TypeDescription<PredefinedTargetActionDefinition> type) {
    // A field added to the definition must be listed here too, or the description won't know of
    // it.
    type.Base<PowerActionDefinition>()
        .Fields<&PredefinedTargetActionDefinition::boardPosition, &PredefinedTargetActionDefinition::offset>();
}
DESCRIBED_TYPE(PredefinedTargetActionDefinition, "BoardPowers.PredefinedTargetActionDefinition")

std::unique_ptr<IPowerAction> DefinedLocationActionDefinition::CreatePowerAction() const {
    return std::make_unique<DefinedLocationAction>(*this);
}
void DefinedLocationActionDefinition::Describe(TypeDescription<DefinedLocationActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&DefinedLocationActionDefinition::gridKey>();
}
DESCRIBED_TYPE(DefinedLocationActionDefinition, "BoardPowers.DefinedLocationActionDefinition")

std::unique_ptr<IPowerAction> BlockPowerInputActionDefinition::CreatePowerAction() const {
    return std::make_unique<BlockPowerInputAction>(*this);
}
void BlockPowerInputActionDefinition::Describe(TypeDescription<BlockPowerInputActionDefinition> type) {
    type.Base<PowerActionDefinition>()
        .Fields<&BlockPowerInputActionDefinition::blockInput, &BlockPowerInputActionDefinition::selfLockBypass>();
}
DESCRIBED_TYPE(BlockPowerInputActionDefinition, "BoardPowers.BlockPowerInputActionDefinition")

std::unique_ptr<IPowerAction> OnBoardResolveCompleteActionDefinition::CreatePowerAction() const {
    return std::make_unique<OnBoardResolveAction>(*this);
}
void OnBoardResolveCompleteActionDefinition::Describe(TypeDescription<OnBoardResolveCompleteActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&OnBoardResolveCompleteActionDefinition::skipNotResolving>();
}
DESCRIBED_TYPE(OnBoardResolveCompleteActionDefinition, "BoardPowers.OnBoardResolveCompleteActionDefinition")

std::unique_ptr<IPowerAction> ResolveBoardActionDefinition::CreatePowerAction() const {
    return std::make_unique<ResolveBoardAction>(*this);
}
void ResolveBoardActionDefinition::Describe(TypeDescription<ResolveBoardActionDefinition> type) {
    using Self = ResolveBoardActionDefinition;
    // Leaving mechanicDefinition unset in the data is what selects a whole turn in Start.
    type.Base<PowerActionDefinition>().Fields<&Self::waitForResolveComplete, &Self::mechanicDefinition>();
}
DESCRIBED_TYPE(ResolveBoardActionDefinition, "BoardPowers.ResolveBoardActionDefinition")

}
