/*
 * Plays the picnic by dragging a finger over its board, as the picnic itself suggests. Both steps
 * go through SwapAtPicnic, which waits for the board to rest, checks that no order covers it, and
 * makes one swap. Its result tells them whether there was still a picnic to play.
 */
#include "Application/Tours/Finger.h"
#include "Application/Tours/Sight.h"
#include "Application/Tours/Tour.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Game/Prototypes/Picnic.h"
#include "Hostside/Scene/Stage.h"

namespace Tarrowby {

namespace {

// Returns the picnic; null once it is over.
const Picnic *FindPicnic() {
    const auto picnics = Stage::Current().FindComponents<Picnic>();
    return picnics.empty() || picnics.front()->IsResting() ? nullptr : picnics.front();
}

// Throws if the card of an order covers a cell of the board. The highest row may be covered: new pieces come from
// there, and it isn't seen.
void RequireFreeBoard(const PuzzleGame::Reference::BoardController &board) {
    // Cells at this height are skipped below: if max.y is 8, the rows up to 7 are checked.
    const int32_t hiddenRow = board.Simulator().BoardSpace().BoardBounds().max.y;
    for (const SceneObject *order : Sight::FindShown("Orders/Goal")) {
        const std::array<Vector3, 4> corners = static_cast<RectTransform *>(order->GetTransform())->WorldCorners();
        const Rect card = Rect::MinMax(corners[0].XY(), corners[2].XY());
        // A cell is a square of side 1 around its middle: a middle at 2,3 gives 1.5 to 2.5 across
        // and 2.5 to 3.5 up.
        for (const Vector3Int &cell : board.Simulator().Cells())
            if (const Vector2 middle = board.GetWorldPosition(cell).XY();
                cell.y < hiddenRow && card.Overlaps({middle - Vector2::One / 2, Vector2::One}))
                throw TourFailure(Format("An order lies on the cell {0},{1}", cell.x, cell.y));
    }
}

// Makes one swap at the picnic; false once the picnic is over.
bool SwapAtPicnic(Tour &tour) {
    tour.WaitUntil([] {
        const Picnic *picnic = FindPicnic();
        // A picnic that is over raises no objection either, or the wait would go on for a board
        // that never comes back.
        return Unless(!picnic || !picnic->Board().Simulator().IsBusy(), "The picnic's board is still moving");
    });
    // Looked up again, since the picnic may have ended during the wait.
    const Picnic *picnic = FindPicnic();
    if (!picnic)
        return false;
    const auto &board = picnic->Board();
    RequireFreeBoard(board);
    const auto swap = picnic->FindSwap();
    if (!swap)
        throw TourFailure("The picnic has no move");
    // The board gives places in the world, but the finger needs points on the screen.
    const auto pointAt = [&](const Vector3Int &cell) {
        return Norvex::ICameraService::Main()->WorldToScreenPoint(board.GetWorldPosition(cell)).XY();
    };
    Finger(tour).Drag(pointAt(swap->vector0), pointAt(swap->vector1), TimeSpan::FromSeconds(0.2));
    return true;
}

void SwapOnce(Tour &tour, const TourArguments &) {
    if (!SwapAtPicnic(tour))
        throw TourFailure("There is no picnic");
}

// A false from SwapAtPicnic is the way out, so without a picnic this step ends at once, where
// SwapOnce fails. The limit keeps a picnic that never ends from holding up the tour.
void PackPicnic(Tour &tour, const TourArguments &) {
    constexpr int mostSwaps = 60;
    for (int swap = 0; swap < mostSwaps; ++swap)
        if (!SwapAtPicnic(tour))
            return;
    throw TourFailure(Format("The picnic is not packed after {0} swaps", mostSwaps));
}

const TourVocabulary picnicWords("The picnic before the first level",
                                 {{"swap at the picnic", "what its hand shows, or would show", SwapOnce},
                                  {"pack the picnic", "such swaps until its orders are served", PackPicnic}},
                                 {});

}

}
