/*
 * Runs a small level from the end of the loading screen to its own end. OnStart loads the board
 * and lets a hand show a first swap; later the hand returns when the player hesitates. Swaps reach
 * the matching through TrySwap, completed orders send a basket to its plate, and Win stops play
 * and leads to End. Two flags guard the finish: isResting blocks swaps and help after the win, and
 * isOver lets the dispatcher hear of the end just once.
 */
#include "Game/Prototypes/Picnic.h"

#include "Game/Events/LoadingEvents.h"
#include "Game/Levels/CameraToBoundsFitter.h"
#include "Game/Player/User.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/TutorialDefinition.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/Input.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Matching/MatchMechanic.h"

namespace Tarrowby {

using PuzzleGame::DualVector3Int;

void Picnic::Describe(TypeDescription<Picnic> type) {
    type.Base<Component>()
        .Fields<&Picnic::boardController, &Picnic::boardState, &Picnic::match, &Picnic::fitter, &Picnic::guide,
                &Picnic::holes, &Picnic::hand, &Picnic::lesson, &Picnic::orders, &Picnic::order, &Picnic::goal,
                &Picnic::baskets, &Picnic::done, &Picnic::dispatcher>()
        .Methods<&Picnic::End>()
        .Mark(PuzzleGame::Handlers<&Picnic::TrySwap, &Picnic::EndGuide, &Picnic::PackOrder, &Picnic::Win>());
}
DESCRIBED_TYPE(Picnic, "Tarrowby.Picnic")
void PicnicOrderLabel::Describe(TypeDescription<PicnicOrderLabel> type) {
    type.Base<Component>().Fields<&PicnicOrderLabel::goal, &PicnicOrderLabel::label, &PicnicOrderLabel::pop>();
}
DESCRIBED_TYPE(PicnicOrderLabel, "Tarrowby.PicnicOrderLabel")

void Picnic::OnStart() {
    // Ends the loading screen, which has covered everything since the title.
    Norvex::Services::Event()->Dispatch<GameEventFinishedLoading>();
    // The loading screen is already gone here, so an exception ends the level instead of leaving
    // the player with a broken board.
    try {
        boardController->Load(*boardState);
        const PuzzleGame::BoardSpace::Bounds &cells = boardController->Simulator().BoardSpace().BoardBounds();
        // The top row is left out, because new pieces come from there.
        const Vector3 size{float(cells.Size().x), float(cells.Size().y - 1), 0};
        // Cell centres lie on whole numbers, hence the minus one. A board of 7 by 9 cells counts
        // as 7 by 8, with its middle at (3, 3.5) and half sizes of 3.5 and 4.
        fitter->SetBounds({{(size.x - 1) / 2, (size.y - 1) / 2, 0}, size / 2});
        if (const auto swap = FindSwap()) {
            // If there are fewer than two holes, at() throws, and the catch below ends the level.
            holes.at(0)->SetPosition(boardController->GetWorldPosition(swap->vector0));
            holes.at(1)->SetPosition(boardController->GetWorldPosition(swap->vector1));
            ShowSwap(*swap);
        }
    } catch (const std::exception &error) {
        Console::Error(std::string("The picnic is called off: ") + error.what());
        End();
    }
}

void Picnic::TrySwap(const DualVector3Int &pair) {
    // A swap tried while the board is busy is dropped, not kept for later.
    if (!isResting && !boardController->Simulator().IsBusy())
        match->TrySwap(pair);
}

// --- Help ---

std::optional<DualVector3Int> Picnic::FindSwap() const {
    // Rates all possible swaps and returns the best, or nothing if no swap leads to a match. Pairs
    // compare by their first value, so usefulness decides and the distance from the middle only
    // breaks ties.
    const PuzzleGame::BoardSimulator &board = boardController->Simulator();
    const PuzzleGame::BoardSpace::Bounds &cells = board.BoardSpace().BoardBounds();
    std::optional<DualVector3Int> best;
    std::pair<int, int> bestRating;
    for (const Vector3Int &cell : board.Cells()) {
        // All four ways are tried, so a pair of neighbours comes up from both sides. The hand
        // should drag the block that makes the match.
        for (const Vector3Int &way :
             {Vector3Int(1, 0, 0), Vector3Int(0, 1, 0), Vector3Int(-1, 0, 0), Vector3Int(0, -1, 0)}) {
            const Vector3Int target = cell + way;
            if (!match->CellsHasFutureMatches(cell, target))
                continue;
            const PuzzleGame::Block block = board.GetBlock(cell);
            // Rates 2 if the moved block matches at its target and counts for the goal, 1 if it
            // just matches, and 0 if the match comes from the other block.
            const int use = !match->CheckMatchAt(block, target) ? 0 : goal->Matches(block) ? 2 : 1;
            // Twice the offset of the pair's midpoint from the middle, which avoids halves. With
            // min (0,0) and max (6,6), the cells (2,3) and (3,3) give (-1,0), rated -1, while
            // (0,0) and (1,0) give (-5,-6), rated -11.
            const Vector3Int fromMiddle = cell + target - cells.min - cells.max;
            const std::pair rating(use, -(std::abs(fromMiddle.x) + std::abs(fromMiddle.y)));
            if (!best || rating > bestRating) {
                best = {cell, target};
                bestRating = rating;
            }
        }
    }
    return best;
}

void Picnic::ShowSwap(const DualVector3Int &pair) {
    Transform *place = hand->GetTransform();
    place->SetPosition(boardController->GetWorldPosition(pair.vector0));
    hand->SetActive(true);
    TweenSequence swipe;
    // One round takes 1.3 seconds: a wait of 0.3, the swipe of 0.6 and a rest of 0.4. It repeats
    // until HideHand stops it.
    swipe.AppendInterval(0.3f)
        .Append(
            TweenStep::Move(place, boardController->GetWorldPosition(pair.vector1), 0.6f).SetEase(EaseKind::InOutSine))
        .AppendInterval(0.4f)
        .SetLoops(-1);
}

void Picnic::HideHand() {
    // Without this the endless swipe would go on moving the hidden hand and disturb the next one.
    KillTweens(hand.Get());
    hand->SetActive(false);
}

void Picnic::EndGuide() {
    // Later calls do nothing, so the lesson is marked as completed once. From here on OnUpdate
    // takes over the help.
    if (!std::exchange(isGuided, false))
        return;
    guide->Play();
    HideHand();
    const Norvex::ServiceRef<User> user;
    user->Tutorials().MarkCompleted(lesson->Name());
    user->ApplyChanges();
}

// Shows a possible swap to a player who hesitates.
void Picnic::OnUpdate() {
    constexpr float patience = 6;
    // During the guide the hand belongs to the swap from OnStart and mustn't be hidden by a touch.
    if (isGuided)
        return;
    if (isResting || boardController->Simulator().IsBusy() || !Input::Touches().empty()) {
        restedFor = 0;
        HideHand();
    } else if (restedFor < patience && (restedFor += FrameTime::Delta()) >= patience) {
        // Reached just in the frame that crosses the limit: 5.99 seconds plus a frame of 0.02
        // gives 6.01, and the next frame fails the first test. The costly search thus runs once
        // per pause.
        if (const auto swap = FindSwap())
            ShowSwap(*swap);
    }
}

// --- Orders ---

void Picnic::PackOrder() { StartRoutine(HandOverOrder()); }

Routine Picnic::HandOverOrder() {
    // The last pastries are still on their way to the card.
    co_await WaitUntil([this] { return goal->Remaining() == 0; });
    co_await WaitForSeconds(0.2f);
    // Orders beyond the last basket are completed without one. The flight isn't awaited here, so
    // the order completes while the basket is under way; EndSoon waits for it.
    if (packed < baskets.size())
        flight = StartRoutine(FlyToPlate(baskets[packed++]));
    order->OnGoalComplete();
}

Routine Picnic::FlyToPlate(Ref<ClipPlayer> basket) {
    Transform *place = basket->GetTransform();
    // The basket stands on its plate in the scene, so its place is read as the goal before it is
    // moved to the card.
    const Vector3 plate = place->LocalPosition(), card = order->GetTransform()->Position();
    place->SetPosition({card.x, card.y, place->Position().z});
    // Shrunk before it is activated, so it doesn't flash up at full size.
    place->SetLocalScale(Vector3::Zero);
    basket->Host()->SetActive(true);
    TweenSequence way;
    // Growing and jumping start together, so the whole way takes the 0.6 seconds of the jump. The
    // basket's clip plays after the landing.
    way.Append(TweenStep::Scale(place, Vector3::One, 0.25f).SetEase(EaseKind::OutBack))
        .Join(TweenStep::JumpLocal(place, plate, 120, 1, 0.6f).SetEase(EaseKind::InOutSine));
    co_await way;
    basket->Play();
}

void Picnic::Win() {
    // A repeated win would otherwise start a second EndSoon.
    if (std::exchange(isResting, true))
        return;
    orders->SetActive(false);
    StartRoutine(EndSoon());
}

Routine Picnic::EndSoon() {
    // Lets the last basket land before the celebration appears.
    co_await flight;
    done->SetActive(true);
    co_await WaitForSeconds(1.75f);
    End();
}

void Picnic::End() {
    // OnStart calls this after an error and EndSoon after a win, but the dispatcher is told once.
    if (!std::exchange(isOver, true))
        dispatcher->OnEnded();
}

// Compares the count with the one last shown, and sets the text only on a change. A drop from 5 to
// 4 also plays the pop, while a rise from 0 to 8 just changes the text.
void PicnicOrderLabel::OnUpdate() {
    const int32_t left = goal->Remaining();
    if (const int32_t before = std::exchange(shown, left); before != left) {
        label->SetText(ToText(left));
        if (before > left)
            pop->Play();
    }
}

}
