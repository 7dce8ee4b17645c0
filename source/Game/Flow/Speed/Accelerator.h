#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Scene/Component.h"

#include <memory>

namespace MatchGame {
class MatchedBlocks;
class ResolveEnd;
class ResolveStart;
}

namespace Tarrowby {

struct AcceleratorConfig;
struct PowerChangeInputEvent;

// Lets the game's time run faster the longer a turn goes on, and eases it back afterwards. It is part of the level's
// template, and enabled only while it is at work: however it ends, the time runs at the player's own speed again.
class Accelerator final : public Component {
public:
    // The speed stays as it is, while a booster or a power is being aimed.
    void Lock() { locked = true; }
    void Unlock() { locked = false; }
    // For developers: what it did in the last turn.
    std::string GetDetails() const;

    static void Describe(TypeDescription<Accelerator> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    void OnResolveStart(MatchGame::ResolveStart &command);
    void OnMatchedBlocks(MatchGame::MatchedBlocks &command);
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void OnPostWinLevelFlow();
    void OnPowerChangeInput(PowerChangeInputEvent &event);
    // Takes over the values for the number of matches so far, and tells which there were.
    std::string ApplyTier();
    void FollowCurve() const;

    // From 0 to 1: the part of the magnitude that is added to the time scale.
    AnimationCurve curve;
    float magnitudeScale = 1;
    // The seconds that it takes along the curve, and back.
    float accelerateScale = 1;
    float decelerateScale = 1;
    // In milliseconds.
    uint32_t decelerateStartDelay = 0;

    // As it was when the turn began.
    std::shared_ptr<const AcceleratorConfig> acceleratorConfig;
    // The place on the curve.
    float elapsedTime = 0;
    int32_t direction = 1;
    int32_t matchCount = 0;
    int32_t stepMatchCount = 0;
    bool inDelay = false;
    bool locked = false;
    bool isLevelWon = false;
    std::string debugMessage;
};

}
