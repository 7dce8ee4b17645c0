/*
 * Slides a shelf of progress badges over the level, and turns taps and swipes on a button into
 * requests to open or close it. The button passes a fitting gesture to its LevelCanvasView. In the
 * shelf, Toggle leads to Open or CloseIfOpen, and both use SetPaused to keep the flag, the game's
 * pause and the overlay in step. The animator's state decides whether a request counts, so the
 * shelf can't be turned round halfway. Events and board commands track whether play is running or
 * the board is resolving. Badges are made at the first opening in a level and destroyed when it
 * unloads.
 */
#include "Game/Hud/InLevelCollectionShelf.h"

#include "Game/Events/ScoreEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Hud/LevelCanvasView.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/GoalViews.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::Services;

// --- Setup ---

void InLevelCollectionShelf::OnCreated() {
    AbstractBindableComponent::OnCreated();
    const auto events = Services::Event();
    events->AddEventHandler<MatchGame::EnterPlayGameBehaviour>(this, &InLevelCollectionShelf::OnEnterPlayGameBehaviour);
    events->AddEventHandler<MatchGame::ExitPlayGameBehaviour>(this, &InLevelCollectionShelf::OnExitPlayGameBehaviour);
    events->AddEventHandler<MatchGame::LevelLoadComplete>(this, &InLevelCollectionShelf::OnLoadLevelComplete);
    events->AddEventHandler<MatchGame::LevelUnloadComplete>(this, &InLevelCollectionShelf::OnUnloadLevelComplete);

    animator = GetComponent<Animator>();
    // Keeps the designed values before RefreshBadgeScaling overwrites them in the grid. With cells
    // of 100 by 80, 4 columns and 2 rows, up to 8 badges fit into an area of 400 by 160.
    cellSize = gridLayoutGroup->CellSize();
    constraintCount = gridLayoutGroup->ConstraintCount();
    preferredMaxBadges = numRows * constraintCount;
    cellArea = Vector2(cellSize.x * float(constraintCount), cellSize.y * float(numRows));
}

void InLevelCollectionShelf::Bind() {
    handlers.Add<InLevelCollection>(this, &InLevelCollectionShelf::OnConsumeComplete);
    if (blockGoalViewSet)
        AddOnce(blockGoalViewSet->onConsumeComplete, {this, &InLevelCollectionShelf::OnConsumeComplete});
    // Without a manager, or with no badges for this context, the whole shelf is hidden.
    Host()->SetActive(badgeManager && badgeManager->HasBadgesToShow(ProgressBadgeContext::COLLECTION_SHELF));
    // Closes the shelf, which is still half open if the screen was turned while it was open.
    animator->Rebind();
    // Matches the animator's reset: the game runs on, the overlay goes and the shelf counts as
    // closed.
    SetPaused(false);
}

// Undoes only what Bind subscribed. The handlers from OnCreated stay, so inPlayState and
// isResolving remain right while the shelf is unbound.
void InLevelCollectionShelf::Unbind() {
    handlers.Remove();
    if (blockGoalViewSet)
        blockGoalViewSet->onConsumeComplete.Remove(Delegate(this, &InLevelCollectionShelf::OnConsumeComplete));
}

// Subscribes in each level again, as subscriptions end with the board.
void InLevelCollectionShelf::OnLoadLevelComplete() {
    // Resets the flags before looking for a board, so nothing from the last level remains even if
    // there is none.
    isResolving = false;
    showingShelf = false;
    const Norvex::ServiceRef<MatchGame::ILevelManager> levels;
    MatchGame::IBoardController *level = levels ? levels->GetBoardController() : nullptr;
    if (!level)
        return;
    for (MatchGame::BoardController *board : level->Boards()) {
        board->Commands().Subscribe(Delegate(this, &InLevelCollectionShelf::OnResolveStart));
        board->Commands().Subscribe(Delegate(this, &InLevelCollectionShelf::OnResolveEnd));
        board->Commands().Subscribe(Delegate(this, &InLevelCollectionShelf::OnDropBlock));
    }
}

void InLevelCollectionShelf::OnUnloadLevelComplete() {
    for (const Ref<AbstractProgressBadge> &badge : badgeList)
        if (badge)
            Destroy(badge->Host());
    // Both lists are cleared together, since a badge and its scale share an index. The empty list
    // makes Open generate new badges in the next level.
    badgeList.clear();
    badgeScales.clear();
    numVisibleBadges = 0;
}

// --- Opening and closing ---

bool InLevelCollectionShelf::CanToggle() const {
    const Norvex::ServiceRef<Norvex::ITutorialManager> tutorials;
    // If there is no tutorial service, no tutorial counts as running.
    return inPlayState && !isResolving && !(tutorials && tutorials->IsRunning());
}

bool InLevelCollectionShelf::IsInAnimState(std::string_view stateName) const {
    return animator->CurrentState().Is(stateName);
}

void InLevelCollectionShelf::Toggle() {
    // The flag changes at once, but the animator follows later. A second tap right after opening
    // goes to CloseIfOpen, which ignores it until the state is "Popup_Enter". While the shelf
    // slides out, the flag is already false and the state not yet "Default", so a tap does
    // nothing.
    if (showingShelf)
        CloseIfOpen();
    else if (IsInAnimState(DEFAULT))
        Open();
}

void InLevelCollectionShelf::Open() {
    if (badgeList.empty() && badgeManager && badgeManager->HasBadgesToShow(ProgressBadgeContext::COLLECTION_SHELF)) {
        badgeList = badgeManager->GenerateBadges(*badgeContainer, ProgressBadgeContext::COLLECTION_SHELF);
        // Stores the scales in the order of the badges, before any shrinking, as
        // RefreshBadgeScaling multiplies these originals.
        for (const Ref<AbstractProgressBadge> &badge : badgeList)
            badgeScales.push_back(badge->GetTransform()->LocalScale());
    }
    numVisibleBadges = 0;
    for (const Ref<AbstractProgressBadge> &badge : badgeList) {
        if (!badge)
            continue;
        // Refreshes the badge first, since it may only appear once something is collected.
        badge->Refresh();
        // Adds 1 for a visible badge and 0 for a hidden one. The scaling below depends on this
        // count.
        numVisibleBadges += badge->IsActiveAndEnabled();
    }
    if (emptyNote)
        emptyNote->SetActive(numVisibleBadges == 0);
    RefreshBadgeScaling();
    animator->SetTrigger(POPUP_ENTER);
    SetPaused(true);
}

void InLevelCollectionShelf::CloseIfOpen() {
    // The flag alone isn't enough: the exit trigger is only set once the animator has reached the
    // open state.
    if (!showingShelf || !IsInAnimState(POPUP_ENTER))
        return;
    animator->SetTrigger(POPUP_EXIT);
    SetPaused(false);
}

// Sets the three signs of an open shelf together. Without a game controller, the flag and the
// overlay still change.
void InLevelCollectionShelf::SetPaused(bool paused) {
    showingShelf = paused;
    if (const Norvex::ServiceRef<IGameController> game; game)
        game->StateAnimator().SetBool(GameControllerState::PAUSED, paused);
    overlayButton->Host()->SetActive(paused);
}

void InLevelCollectionShelf::OnResolveStart(MatchGame::ResolveStart &) {
    // Blocks CanToggle until the board has settled.
    isResolving = true;
    CloseIfOpen();
}
void InLevelCollectionShelf::OnResolveEnd(MatchGame::ResolveEnd &) {
    isResolving = false;
    // Tries again, because the close at the start of resolving is ignored if the shelf was still
    // sliding in.
    CloseIfOpen();
}

// Plays the "Enter" animation when something has been collected. It neither pauses the game nor
// marks the shelf as open.
void InLevelCollectionShelf::OnConsumeComplete() { animator->SetTrigger(ENTER); }

// Fits all badges into the shelf. If there are too many for the designed grid, it gets more columns: their number is
// rounded up or down, whichever allows larger cells.
void InLevelCollectionShelf::RefreshBadgeScaling() {
    // Up to preferredMaxBadges these values stay, which also restores the designed grid after a
    // crowded one.
    int32_t columns = constraintCount;
    float scale = 1;
    if (numVisibleBadges > preferredMaxBadges) {
        const auto scaleWith = [this](int32_t count) {
            // Rounds the rows up: 9 badges in 4 columns need (9 + 3) / 4 = 3 rows.
            const int32_t rows = (numVisibleBadges + count - 1) / count;
            // The tighter of width and height sets the scale, so the cells fit both ways.
            return std::min(cellArea.x / (cellSize.x * float(count)), cellArea.y / (cellSize.y * float(rows)));
        };
        // With 100 by 100 cells in 4 columns and 2 rows, 9 badges give 4.5, so 5 and 4 columns
        // compete. Five need 2 rows and a scale of 0.8, four need 3 rows and about 0.67, so five
        // win. With 1 column and 3 rows, 4 badges fare better with 1 column at 0.75 than with 2 at
        // 0.5.
        const float exact = float(numVisibleBadges) / float(numRows);
        const auto more = int32_t(std::ceil(exact));
        // Keeps the number of columns above 0, since scaleWith divides by it.
        const int32_t fewer = std::max(1, int32_t(exact));
        columns = scaleWith(more) >= scaleWith(fewer) ? more : fewer;
        scale = scaleWith(columns);
    }
    gridLayoutGroup->SetConstraint(GridConstraint::FixedColumnCount, columns);
    gridLayoutGroup->SetCellSize(cellSize * scale);
    // Starts from the stored scales and not the current ones, so repeated calls don't shrink the
    // badges further and further.
    for (size_t i = 0; i < badgeList.size(); ++i)
        if (badgeList[i])
            badgeList[i]->GetTransform()->SetLocalScale(badgeScales[i] * scale);
}

// --- The button ---

void InLevelCollectionShelfButton::OnCreated() {
    // A view that was assigned takes precedence over the one found among the parents.
    if (!levelCanvasView)
        levelCanvasView = GetComponentInParent<LevelCanvasView>();
}

bool InLevelCollectionShelfButton::CanToggle() const {
    return levelCanvasView && levelCanvasView->CanToggleCollectionShelf();
}

void InLevelCollectionShelfButton::OnPointerDown(PointerEvent &event) {
    if (!CanToggle())
        return;
    downState = true;
    downPosition = event.position;
}

void InLevelCollectionShelfButton::OnPointerUp(PointerEvent &event) {
    // Asks again, since the board may have started to resolve while the finger was down.
    if (!downState || !CanToggle())
        return;
    downState = false;
    const Vector2 way = event.position - downPosition;
    // An entry fits only for the current orientation, and only the axis of its direction counts.
    // For Up, a way of -3 in y still passes, but -8 doesn't.
    const auto fits = [&way](const SwipeData &swipe) {
        if (swipe.orientation != Screen::Orientation())
            return false;
        switch (swipe.direction) {
        case SwipeDirection::Up:
            return way.y >= -SAFETY_DELTA;
        case SwipeDirection::Down:
            return way.y <= SAFETY_DELTA;
        case SwipeDirection::Left:
            return way.x <= SAFETY_DELTA;
        case SwipeDirection::Right:
            return way.x >= -SAFETY_DELTA;
        }
        // Reached only by a value outside the enum.
        return false;
    };
    // With an empty list nothing fits, so the button needs at least one entry for each orientation
    // in which it should work.
    if (std::ranges::none_of(swipeData, fits))
        return;
    if (soundClip)
        soundClip->Play();
    levelCanvasView->ToggleCollectionShelf();
}

void InLevelCollectionShelf::Describe(TypeDescription<InLevelCollectionShelf> type) {
    // The animator is left out because OnCreated fetches it from the same object.
    type.Base<AbstractBindableComponent>()
        .Fields<&InLevelCollectionShelf::badgeManager, &InLevelCollectionShelf::badgeContainer,
                &InLevelCollectionShelf::overlayButton, &InLevelCollectionShelf::blockGoalViewSet,
                &InLevelCollectionShelf::gridLayoutGroup, &InLevelCollectionShelf::emptyNote,
                &InLevelCollectionShelf::numRows>();
}
void InLevelCollectionShelfButton::SwipeData::Describe(TypeDescription<SwipeData> type) {
    type.Fields<&SwipeData::direction, &SwipeData::orientation>();
}
void InLevelCollectionShelfButton::Describe(TypeDescription<InLevelCollectionShelfButton> type) {
    using Self = InLevelCollectionShelfButton;
    type.Base<RectComponent>().Fields<&Self::levelCanvasView, &Self::soundClip, &Self::swipeData>();
}
using ShelfSwipeDirection = InLevelCollectionShelfButton::SwipeDirection;
// A new direction needs an entry here and a case in OnPointerUp, which otherwise treats it as not
// fitting.
DESCRIBED_ENUM(ShelfSwipeDirection, "Tarrowby.InLevelCollectionShelfButton.SwipeDirection",
               {"Up", ShelfSwipeDirection::Up}, {"Down", ShelfSwipeDirection::Down},
               {"Left", ShelfSwipeDirection::Left}, {"Right", ShelfSwipeDirection::Right})
DESCRIBED_TYPE(InLevelCollectionShelf, "Tarrowby.InLevelCollectionShelf")
DESCRIBED_TYPE(InLevelCollectionShelfButton, "Tarrowby.InLevelCollectionShelfButton")

}
