#include "Application/Tours/Finger.h"
#include "Application/Tours/Sight.h"
#include "Application/Tours/Tour.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Game/Prototypes/Picnic.h"
#include "Hostside/Scene/Stage.h"
#include "SecondEngine/Matching/MatchMechanic.h"

namespace Tarrowby {

namespace {

// None once it is over.
PuzzleGame::Reference::BoardController *FindPicnic() {
    const auto picnics = Stage::Current().FindComponents<Picnic>();
    return picnics.empty() || picnics.front()->IsResting()
               ? nullptr
               : picnics.front()->GetComponent<PuzzleGame::Reference::BoardController>();
}

// The highest row is where new pieces come from, and not seen.
void RequireFreeBoard(const PuzzleGame::Reference::BoardController &board) {
    const int32_t hiddenRow = board.Simulator().BoardSpace().BoardBounds().max.y;
    for (const SceneObject *order : Sight::FindShown("Orders/Goal")) {
        const std::array<Vector3, 4> corners = static_cast<RectTransform *>(order->GetTransform())->WorldCorners();
        const Rect card = Rect::MinMax(corners[0].XY(), corners[2].XY());
        for (const Vector3Int &cell : board.Simulator().Cells())
            if (const Vector2 middle = board.GetWorldPosition(cell).XY();
                cell.y < hiddenRow && card.Overlaps({middle - Vector2::One / 2, Vector2::One}))
                throw TourFailure(Format("An order lies on the cell {0},{1}", cell.x, cell.y));
    }
}

void SwapAnyTwo(Tour &tour, const PuzzleGame::Reference::BoardController &board) {
    auto &match = *board.Simulator().TryGetSimulatedComponent<PuzzleGame::MatchMechanic>();
    const auto pointAt = [&](const Vector3Int &cell) {
        return Norvex::ICameraService::Main()->WorldToScreenPoint(board.GetWorldPosition(cell)).XY();
    };
    for (const Vector3Int &cell : board.Simulator().Cells()) {
        for (const Vector3Int &way : {Vector3Int(1, 0, 0), Vector3Int(0, 1, 0)}) {
            if (match.CellsHasFutureMatches(cell, cell + way))
                return Finger(tour).Drag(pointAt(cell), pointAt(cell + way), TimeSpan::FromSeconds(0.2));
        }
    }
    throw TourFailure("The picnic has no move");
}

void PackPicnic(Tour &tour, const TourArguments &) {
    constexpr int mostSwaps = 60;
    for (int swap = 0; swap < mostSwaps; ++swap) {
        tour.WaitUntil([] {
            const auto *board = FindPicnic();
            return Unless(!board || !board->Simulator().IsBusy(), "The picnic's board is still moving");
        });
        const auto *board = FindPicnic();
        if (!board)
            return;
        RequireFreeBoard(*board);
        SwapAnyTwo(tour, *board);
    }
    throw TourFailure(Format("The picnic is not packed after {0} swaps", mostSwaps));
}

const TourVocabulary picnicWords("The picnic before the first level",
                                 {{"pack the picnic", "any swaps until its orders are served", PackPicnic}}, {});

}

}
