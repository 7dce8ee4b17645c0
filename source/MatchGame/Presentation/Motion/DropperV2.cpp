/*
 * Runs the falls of a block one after another, and lets blocks that fall cell by cell share their
 * motion. With a sync manager, a dropper enters the cell where its fall starts and leaves it on
 * landing. On the way, it may take over the motion of the dropper that last entered the cell it is
 * heading for.
 */
#include "MatchGame/Presentation/Motion/DropperV2.h"

#include "MatchGame/Presentation/BoardController.h"

namespace MatchGame {

// --- Falls that wait for each other ---

DropperV2::~DropperV2() {
    EndLife();
    // Without this, the manager would go on counting a destroyed dropper in its cell.
    LeaveCell();
}

void DropperV2::Drop(DropRequest request) {
    waiting.push_back(std::move(request));
    // A fall requested by the listener while it handles the landing is queued too, so that it
    // keeps the speed instead of starting from rest.
    if (!isDropping && !isLanding)
        StartNext(0);
}

void DropperV2::StartNext(float initialSpeed) {
    DropRequest next = std::move(waiting.front());
    waiting.pop_front();
    Start(std::move(next), initialSpeed);
}

void DropperV2::LeaveCell() {
    if (cell && current.syncManager)
        current.syncManager->Leave(*cell);
    cell.reset();
}

float DropperV2::DistanceInSpawner(const DropWaypoint &waypoint, float) const {
    return current.syncManager ? 1 : static_cast<float>(waypoint.inSpawnerDepth);
}

void DropperV2::OnStarted() {
    if (current.syncManager)
        current.syncManager->Enter(*this);
}

void DropperV2::OnMoved(const DropWaypoint &towards) {
    if (current.syncManager)
        current.syncManager->Sync(*this, towards.gridKey);
}

void DropperV2::OnLanded(IDropListener &listener) {
    // Must come before the next fall starts, because the cell belongs to the sync manager of the
    // current request.
    LeaveCell();
    isLanding = true;
    listener.OnLanded(*view, waiting.empty());
    isLanding = false;
    if (!waiting.empty())
        StartNext(motion.SpeedAt(motion.duration));
}

// --- Blocks that fall in step ---

DropSyncManager::DropSyncManager(BoardController &board) : boardView(&board.View()) {}

void DropSyncManager::Enter(DropperV2 &dropper) {
    const Vector3 &place = dropper.view->GetTransform()->LocalPosition();
    const Vector2 tile = boardView->TileSize();
    // Rounds to the nearest cell: with tiles 2 high, a y of 5.9 gives row 3.
    dropper.cell = Vector2Int{Math::RoundToInt(place.x / tile.x), Math::RoundToInt(place.y / tile.y)};
    Leaving &leaving = leavingByCell[*dropper.cell];
    // Several droppers may be leaving one cell; its entry stays until the last of them has left.
    ++leaving.count;
    leaving.last = &dropper;
}

void DropSyncManager::Leave(const Vector2Int &cell) {
    const auto found = leavingByCell.find(cell);
    if (found != leavingByCell.end() && --found->second.count == 0)
        leavingByCell.erase(found);
}

void DropSyncManager::Sync(DropperV2 &dropper, const Vector2Int &targetCell) const {
    const auto found = leavingByCell.find(targetCell);
    const DropperV2 *ahead = found != leavingByCell.end() ? found->second.last.Get() : nullptr;
    if (!ahead || !ahead->isDropping || !ahead->view)
        return;
    const Vector3 way = ahead->view->GetTransform()->LocalPosition() - dropper.view->GetTransform()->LocalPosition();
    // The limit is a little less than a cell, so that rounding errors don't count as catching up.
    if (way.XY().Magnitude() <= 0.9999f * boardView->TileSize().y)
        dropper.motion = ahead->motion;
}

}
