#pragma once

#include "Game/LiveEvents/AirshipChase/PVPPlayerProgression.h"

// The tracks of races. Their players are set by designers; whoever fills a track tells each its wins first.
namespace Tarrowby {

// That of the airships. It grows with the leader, who so never quite gets to its end, and the sky moves down by as
// much.
class PVPPlayerManager final : public Component {
public:
    // Wins from the start to the finish.
    int32_t MaxLevels() const { return maxLevels; }
    // That everybody has at least.
    int32_t MinLevels() const { return minLevels; }

    // All fly to where they belong now, or are put there.
    void ProcessNewState();
    void HardSetNewState();
    void ResetAll();
    // The winner celebrates.
    void simulateEventEnd();

    void ProcessNewMaxLevels();
    void ProcessNewMinLevels();
    // Who has won flies ahead, and the others fall back.
    void CheckPositions() const;

    static void Describe(TypeDescription<PVPPlayerManager> type);

protected:
    void OnCreated() override;

private:
    // The sky's own flight.
    static constexpr int32_t SkyGroup = 1;
    void MoveSky() const;
    Transform *Sky() const;

    int32_t maxLevels = 5;
    // So much is always left to the leader.
    int32_t maxAdjustThreshold = 1;
    int32_t minLevels = 0;
    float parallaxMax = 100;
    // Where the sky flies to.
    Ref<Transform> parallaxTarget;
    Ref<Norvex::MotionController> motionCtrl;
    std::vector<Ref<PVPPlayerProgression>> players;

    int32_t startMaxLevels = 5;
    bool hasGrown = false;
};

// That of a sprint. Who finishes keeps his place, and the next one gets the place behind it.
class SugSprint_PlayerManager final : public Component {
public:
    int32_t MaxLevels() const { return maxLevels; }
    int32_t BestRankPossible() const { return bestRankPossible; }

    // Equals share a place.
    void SetPlacements();
    // Without new places.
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
    // Places them by itself, to be tried out alone.
    bool testing = false;
    int32_t maxLevels = 5;
};

}
