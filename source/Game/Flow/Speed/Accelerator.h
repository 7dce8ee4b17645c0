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

// Runs the game faster the longer a turn lasts, and eases it back afterwards. It is part of the level's template, and
// enabled only while at work. Disabling it restores the player's own speed.
class Accelerator final : public Component {
public:
    // Keeps the speed as it is while a booster or a power is being aimed.
    void Lock() { locked = true; }
    void Unlock() { locked = false; }
    // For developers: what the accelerator did in the last turn.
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
    // Applies the values for the number of matches so far, and returns them as text for developers.
    std::string ApplyTier();
    void FollowCurve() const;

    // The fraction of magnitudeScale, from 0 to 1, that is added to the time scale.
    AnimationCurve curve;
    float magnitudeScale = 1;
    // The durations of speeding up and of slowing down, in seconds.
    float accelerateScale = 1;
    float decelerateScale = 1;
    // In milliseconds.
    uint32_t decelerateStartDelay = 0;

    // The configuration when the turn began.
    std::shared_ptr<const AcceleratorConfig> acceleratorConfig;
    // The position on the curve, from 0 to 1.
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
