/*
 * Moves the players of a race to match their targetLevelsWon, by animation or at once, with one
 * manager for airships and one for sprinters. OnCreated hands each player its manager, from which
 * the player later reads the track's length. The airship manager settles maxLevels first, then has
 * each player calculate its target and move there. The sprint manager's two state methods rank the
 * players first, because leader effects and prizes depend on the rank.
 */
#include "Game/LiveEvents/AirshipChase/PVPPlayerManager.h"

#include "Foundation/Describe.h"

#include <set>

namespace Tarrowby {

using namespace Norvex;
using Sprint = SugSprint_PlayerManager;

// --- Airships ---

void PVPPlayerManager::OnCreated() {
    // Kept so that ResetAll can undo the growth of the track.
    startMaxLevels = maxLevels;
    for (const Ref<PVPPlayerProgression> &player : players)
        player->JoinTrack(this, nullptr);
}

// Takes the largest of the present length and each player's wins plus maxAdjustThreshold, so the
// track never shrinks here. With a length of 5 and a threshold of 1, a leader with 4 wins still
// fits, while 5 wins make the length 6.
void PVPPlayerManager::ProcessNewMaxLevels() {
    int32_t needed = maxLevels;
    for (const Ref<PVPPlayerProgression> &player : players)
        needed = std::max(needed, player->targetLevelsWon + maxAdjustThreshold);
    // Compared before maxLevels is overwritten. MoveSky reads the flag, which describes only the
    // latest call.
    hasGrown = needed > maxLevels;
    maxLevels = needed;
}

void PVPPlayerManager::ProcessNewMinLevels() {
    if (players.empty())
        return;
    const auto last = std::ranges::min_element(players, {}, [](const auto &player) { return player->targetLevelsWon; });
    // The minimum only rises here, even if the last player's wins go down.
    minLevels = std::max(minLevels, (*last)->targetLevelsWon);
}

// Null without a controller, without a motion group at SkyGroup, or when that group has no
// targets.
Transform *PVPPlayerManager::Sky() const {
    if (!motionCtrl || motionCtrl->motionGroups.size() <= size_t(SkyGroup))
        return nullptr;
    const auto &targets = motionCtrl->motionGroups[size_t(SkyGroup)].groupTargets;
    return targets.empty() ? nullptr : targets.front().Get();
}

// Takes one step of parallaxMax for each growth, whatever its size: a track that goes from 5 to 8
// at once still lowers the target by 100 if parallaxMax is 100.
void PVPPlayerManager::MoveSky() const {
    if (parallaxTarget && hasGrown)
        parallaxTarget->SetLocalPosition(parallaxTarget->LocalPosition() - Vector3(0, parallaxMax, 0));
}

void PVPPlayerManager::ProcessNewState() {
    ProcessNewMaxLevels();
    for (const Ref<PVPPlayerProgression> &player : players) {
        player->CalculateNewTargetLocation();
        player->TweenPosition();
    }
    MoveSky();
    if (Sky())
        motionCtrl->TweenSingleMotionGroup(SkyGroup);
    CheckPositions();
}

// Does nothing until some player has IsWinnerPlayer set, so ProcessNewState can call it during the
// race.
void PVPPlayerManager::CheckPositions() const {
    if (std::ranges::none_of(players, [](const auto &player) { return player->IsWinnerPlayer; }))
        return;
    for (const Ref<PVPPlayerProgression> &player : players) {
        if (player->IsWinnerPlayer) {
            player->TweenMotionGroup(PVPPlayerProgression::MotionGroups::Winner);
            continue;
        }
        Norvex::MotionController *flights = player->MotionController();
        if (!flights || flights->motionGroups.size() <= size_t(PVPPlayerProgression::MotionGroups::Loser))
            continue;
        MotionGroup &loser = flights->motionGroups[size_t(PVPPlayerProgression::MotionGroups::Loser)];
        // Both updates come before the tween, so that it plays with refreshed values.
        Norvex::MotionController::UpdateDestination(loser);
        Norvex::MotionController::UpdateTargets(loser);
        player->TweenMotionGroup(PVPPlayerProgression::MotionGroups::Loser);
    }
}

void PVPPlayerManager::HardSetNewState() {
    ProcessNewMaxLevels();
    // Has to follow ProcessNewMaxLevels, which sets hasGrown.
    MoveSky();
    if (Sky() && parallaxTarget)
        Sky()->SetPosition(parallaxTarget->Position());
    for (const Ref<PVPPlayerProgression> &player : players) {
        player->CalculateNewTargetLocation();
        player->HardSetPosition();
    }
}

void PVPPlayerManager::ResetAll() {
    maxLevels = startMaxLevels;
    // Either of the two may be null, hence the check in the loop.
    for (Transform *moved : {parallaxTarget.Get(), Sky()})
        if (moved)
            moved->SetLocalPosition(Vector3::Zero);
    for (const Ref<PVPPlayerProgression> &player : players)
        player->PlayerReset();
}

void PVPPlayerManager::simulateEventEnd() {
    for (const Ref<PVPPlayerProgression> &player : players)
        if (player->IsWinnerPlayer) {
            player->TweenMotionGroup(PVPPlayerProgression::MotionGroups::RaceEnd);
            player->TriggerProgressionFX();
        }
}

// --- Sprinters ---

void Sprint::OnCreated() {
    for (const Ref<PVPPlayerProgression> &player : players)
        player->JoinTrack(nullptr, this);
}

void Sprint::OnStart() {
    if (testing)
        SetPlacements();
}

// Goes through the distinct scores from high to low, so ties share a rank and the next score gets
// the next number. With maxLevels 5, bestRankPossible 1 and scores 5, 3, 3, 1, the ranks are 1, 2,
// 2, 3, and bestRankPossible becomes 2. Once the first player has completed, the next call starts
// at scores[1], which is 3, and gives 2, 2, 3 again.
void Sprint::SetPlacements() {
    std::vector<int32_t> scores;
    for (const Ref<PVPPlayerProgression> &player : players)
        scores.push_back(player->targetLevelsWon);
    if (scores.empty())
        return;
    std::ranges::sort(scores, std::greater());
    // The score at the best rank that is still free, since players who have finished keep their ranks.
    int32_t comparison = scores[size_t(std::clamp(bestRankPossible, 1, int32_t(scores.size())) - 1)];
    int32_t rank = bestRankPossible;
    bool hasFinished = false;
    for (const int32_t score : std::set<int32_t, std::greater<>>(scores.begin(), scores.end()))
        for (const Ref<PVPPlayerProgression> &player : players) {
            if (player->targetLevelsWon != score || player->PlayerCompleted())
                continue;
            // Finishers in the same call all get bestRankPossible. They leave comparison and rank
            // as they are.
            if (score >= maxLevels) {
                player->SetPlayerPlacement(bestRankPossible);
                hasFinished = true;
                continue;
            }
            // The rank goes up only when the score differs from the one before it. The second of
            // two equal scores finds comparison already set to its own.
            if (std::exchange(comparison, score) != score)
                ++rank;
            player->SetPlayerPlacement(rank);
        }
    ShowLabels();
    // Raised once for each call with a finisher, and only after the loop, so that all of them get
    // the same rank.
    if (hasFinished)
        ++bestRankPossible;
}

void Sprint::ShowLabels() const {
    for (const Ref<PVPPlayerProgression> &player : players)
        if (!player->PlayerCompleted()) {
            player->SetLevelsWonDebugText();
            player->SetPlayerPlacementDebugText();
        }
}

// Skips players whose object is inactive. HardSetNewState places those as well.
void Sprint::MoveAll() const {
    for (const Ref<PVPPlayerProgression> &player : players)
        if (player->Host()->IsActiveInHierarchy()) {
            player->CalculateNewTargetLocation();
            player->TweenPosition();
        }
}

void Sprint::AnimateNewProgress() const {
    ShowLabels();
    MoveAll();
}
void Sprint::ProcessNewState() {
    SetPlacements();
    MoveAll();
}
void Sprint::HardSetNewState() {
    SetPlacements();
    for (const Ref<PVPPlayerProgression> &player : players) {
        player->CalculateNewTargetLocation();
        player->HardSetPosition();
    }
}

// The best rank has to return to 1, or the next race would start ranking where this one stopped.
void Sprint::ResetAll() {
    bestRankPossible = 1;
    for (const Ref<PVPPlayerProgression> &player : players)
        player->PlayerReset();
}

// Goes by the wins shown now, not by targetLevelsWon. All players who tie for the most get the
// effect.
void Sprint::SimulateEventEnd() const {
    int32_t most = 0;
    for (const Ref<PVPPlayerProgression> &player : players)
        most = std::max(most, player->CurLevelsWon());
    for (const Ref<PVPPlayerProgression> &player : players)
        if (player->CurLevelsWon() == most)
            player->TriggerProgressionFX();
}

// startMaxLevels and hasGrown are left out, since OnCreated and ProcessNewMaxLevels set them while
// running.
void PVPPlayerManager::Describe(TypeDescription<PVPPlayerManager> type) {
    using Self = PVPPlayerManager;
    type.Base<Component>()
        .Fields<&Self::maxLevels, &Self::maxAdjustThreshold, &Self::minLevels, &Self::parallaxMax,
                &Self::parallaxTarget, &Self::motionCtrl, &Self::players>()
        .Methods<&Self::ProcessNewState, &Self::HardSetNewState, &Self::ResetAll, &Self::simulateEventEnd>();
}
void Sprint::Describe(TypeDescription<SugSprint_PlayerManager> type) {
    type.Base<Component>()
        .Fields<&Sprint::players, &Sprint::bestRankPossible, &Sprint::testing, &Sprint::maxLevels>()
        .Methods<&Sprint::ProcessNewState, &Sprint::HardSetNewState, &Sprint::ResetAll, &Sprint::SimulateEventEnd>();
}
DESCRIBED_TYPE(PVPPlayerManager, "Tarrowby.PVPPlayerManager")
DESCRIBED_TYPE(SugSprint_PlayerManager, "Tarrowby.SugSprint_PlayerManager")

}
