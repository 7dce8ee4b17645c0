/*
 * Runs sample levels on one screen, one at a time. Begin builds a level and previews it, and from
 * then on control goes round in a loop: OnTurnShown decides whether the level has ended, a board
 * has to be entered or the player may move, and OnSwap feeds a move to the simulator and comes
 * back to OnTurnShown once it is resolved. The gesture stays off from the start of a level or a
 * swap until OnTurnShown allows the next move.
 */
#include "Application/Demo/BoardsDemo.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Engine/UI/Views/Views.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/Instantiate.h"
#include "MatchGame/Presentation/Levels/BoardSetView.h"
#include "MatchGame/Presentation/Views/GoalViews.h"
#include "MatchGame/Presentation/Views/TileViews.h"

namespace Tarrowby {

using MatchGame::BoardSetView;

static constexpr std::string_view boardsDemoContext = "BoardsDemo";

void BoardsDemo::OnStart() {
    const Norvex::ServiceRef<Norvex::TransformService> places;
    places->Register(BoardSetView::PORTRAIT_AREA, *portraitArea);
    places->Register(BoardSetView::LANDSCAPE_AREA, *landscapeArea);
    for (const Choice &choice : choices)
        choice.button->Clicked.Add(Action(this, [this, definition = choice.level] { Begin(*definition); }));

    MatchGame::SwapBlocks::Options options;
    // Looks up the level and its board on each call, so that one gesture serves all levels and
    // boards. Only tiles of the current board pass.
    options.predicate = [this](MatchGame::TileView &tile) {
        return level->CurrentBoard()->Part<MatchGame::TileSetController>().Owns(tile);
    };
    gesture = std::make_unique<MatchGame::SwapBlocks>(camera.Get(), this, Delegate(this, &BoardsDemo::OnSwap), options);
    // Comes last because Begin uses the gesture at once. There must be at least one choice, as
    // at(0) throws on an empty list.
    Begin(*choices.at(0).level);
}

void BoardsDemo::OnDestroyed() {
    // The gesture goes first, since its predicate reads the level.
    gesture.reset();
    level.reset();
    FrameProxy::OnDestroyed();
}

void BoardsDemo::Begin(const MatchGame::LevelDefinition &definition) {
    gesture->SetEnabled(false);
    won->Host()->SetActive(false);
    lost->Host()->SetActive(false);
    enteredBoard = -1;

    level = definition.CreateLevelController(SharedRandom().NextInt(0, std::numeric_limits<int32_t>::max()), {});
    level->Initialize(*Instantiate(boardSetPrototype, GetTransform()));
    level->Initialize(*hud);
    level->Assemble();
    level->TryGetComponent<MatchGame::BlockGoalViewSet>()->Reset();
    level->TryGetComponent<Norvex::ProgressImageView>()->Reset(1);
    level->Preview(Action(this, &BoardsDemo::OnTurnShown));
}

void BoardsDemo::OnSwap(const MatchGame::DualVector2 &cells) {
    gesture->SetEnabled(false);
    level->CurrentBoard()->GetSimulator().InjectInput<MatchGame::SwapInput>(boardsDemoContext, cells);
    level->Resolve(boardsDemoContext, {this, [this](bool) { OnTurnShown(); }});
}

void BoardsDemo::OnTurnShown() {
    // Goals are checked before moves, so a last move that meets them wins.
    if (level->GoalsAreMet())
        return won->Host()->SetActive(true);
    if (level->GetCurrentMoveCount() <= 0 || level->CurrentBoard()->HasNoLegalMoves())
        return lost->Host()->SetActive(true);
    // Stores the current index and compares the former one with it. On board 0 of a new level -1
    // differs from 0, so the board is entered; when OnTurnShown is called again after that, 0
    // equals 0 and the gesture is switched on.
    if (std::exchange(enteredBoard, level->BoardIndex()) != level->BoardIndex())
        return EnterBoard();
    gesture->Reset();
    gesture->SetEnabled(true);
}

void BoardsDemo::EnterBoard() {
    MatchGame::Simulator &board = level->CurrentBoard()->GetSimulator();
    board.InjectInput<MatchGame::GameEntranceInput>(boardsDemoContext, true);
    level->Resolve(boardsDemoContext, {this, [this, &board](bool) {
                                           board.InjectInput<MatchGame::GameEntranceInput>(boardsDemoContext, false);
                                           OnTurnShown();
                                       }});
}

void BoardsDemo::Choice::Describe(TypeDescription<Choice> type) { type.Fields<&Choice::button, &Choice::level>(); }

void BoardsDemo::Describe(TypeDescription<BoardsDemo> type) {
    type.Base<Component>()
        .Fields<&BoardsDemo::choices, &BoardsDemo::boardSetPrototype, &BoardsDemo::hud, &BoardsDemo::portraitArea,
                &BoardsDemo::landscapeArea, &BoardsDemo::camera, &BoardsDemo::won, &BoardsDemo::lost>();
}
DESCRIBED_TYPE(BoardsDemo, "Tarrowby.BoardsDemo")

}
