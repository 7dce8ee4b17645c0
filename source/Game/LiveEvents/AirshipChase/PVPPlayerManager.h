#pragma once

#include "Game/LiveEvents/AirshipChase/PVPPlayerProgression.h"

// The tracks of races. Set each player's targetLevelsWon, then call ProcessNewState or HardSetNewState to move them
// all.
namespace Tarrowby {

// The track of the airships. It gets longer whenever the leader comes close to its end, and the sky then moves down.
class PVPPlayerManager final : public Component {
public:
    // The length of the track, in wins.
    int32_t MaxLevels() const { return maxLevels; }
    // The fewest wins that any player has.
    int32_t MinLevels() const { return minLevels; }

    // ProcessNewState flies all airships to their new positions, HardSetNewState puts them there at once.
    void ProcessNewState();
    void HardSetNewState();
    void ResetAll();
    // Shows the winner's celebration.
    void simulateEventEnd();

    void ProcessNewMaxLevels();
    void ProcessNewMinLevels();
    // Lets the winner fly ahead, and the others fall back.
    void CheckPositions() const;

    static void Describe(TypeDescription<PVPPlayerManager> type);

protected:
    void OnCreated() override;

private:
    // The sky's index in motionCtrl's motion groups.
    static constexpr int32_t SkyGroup = 1;
    void MoveSky() const;
    Transform *Sky() const;

    int32_t maxLevels = 5;
    // The track grows when the leader has fewer wins than this left to the finish.
    int32_t maxAdjustThreshold = 1;
    int32_t minLevels = 0;
    float parallaxMax = 100;
    // The position that the sky moves to.
    Ref<Transform> parallaxTarget;
    Ref<Norvex::MotionController> motionCtrl;
    std::vector<Ref<PVPPlayerProgression>> players;

    int32_t startMaxLevels = 5;
    bool hasGrown = false;
};

// The track of a sprint. Players who have finished keep their places.
class SugSprint_PlayerManager final : public Component {
public:
    int32_t MaxLevels() const { return maxLevels; }
    int32_t BestRankPossible() const { return bestRankPossible; }

    // Ranks the players by their wins. Players with equally many wins share a place.
    void SetPlacements();
    // Moves the players to their new scores, without ranking them again.
    void AnimateNewProgress() const;
    void ProcessNewState();
    void HardSetNewState();
    void ResetAll();
    void SimulateEventEnd() const;

    static void Describe(TypeDescription<SugSprint_PlayerManager> type);

protected:
    void OnCreated() override;
    void OnStart() override;

private:
    void MoveAll() const;
    void ShowLabels() const;

    std::vector<Ref<PVPPlayerProgression>> players;
    int32_t bestRankPossible = 1;
    // Lets designers try out the track alone.
    bool testing = false;
    int32_t maxLevels = 5;
};

}
