/*
 * Drives the time scale along a curve while a turn resolves. The start of a turn loads the
 * configuration and enables the component, matches choose the tier and may trigger steps, and the
 * end of the turn reverses the direction. OnUpdate moves the place on the curve and disables the
 * component once it has run back past the beginning. The board's commands reach the handlers even
 * while the component is disabled, which is how the next turn can enable it again.
 */
#include "Game/Flow/Speed/Accelerator.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/Flow/Speed/AnimationSpeedController.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::Services;

void Accelerator::OnCreated() {
    SetEnabled(false);
    // Listens to each board of the level. Without a board controller no turn is ever reported, so
    // the component stays disabled.
    if (MatchGame::IBoardController *level = Norvex::ServiceRef<MatchGame::ILevelManager>()->GetBoardController()) {
        for (MatchGame::BoardController *board : level->Boards()) {
            board->Commands().Subscribe(Delegate(this, &Accelerator::OnResolveStart));
            board->Commands().Subscribe(Delegate(this, &Accelerator::OnMatchedBlocks));
            board->Commands().Subscribe(Delegate(this, &Accelerator::OnResolveEnd));
        }
    }
    const auto events = Services::Event();
    events->AddEventHandler<PostWinLevelFlow>(this, &Accelerator::OnPostWinLevelFlow);
    events->AddEventHandler<BoosterInputEnableEvent>(this, &Accelerator::Lock);
    events->AddEventHandler<BoosterUseCanceledEvent>(this, &Accelerator::Unlock);
    events->AddEventHandler<BoosterUseStartEvent>(this, &Accelerator::Unlock);
    events->AddEventHandler<PowerActivatedEvent>(this, &Accelerator::Lock);
    events->AddEventHandler<PowerFinishedEvent>(this, &Accelerator::Unlock);
    events->AddEventHandler<PowerChangeInputEvent>(this, &Accelerator::OnPowerChangeInput);
}

// Asks for the player's speed now instead of restoring a remembered one, so a choice made during
// the turn counts.
void Accelerator::OnDisabled() { FrameTime::SetScale(AnimationSpeedController::PlayersTimeScale()); }

// The flag is never cleared, so turns that resolve after the win can't enable the component again
// and override the speed of the celebration.
void Accelerator::OnPostWinLevelFlow() {
    isLevelWon = true;
    SetEnabled(false);
}

// Lets the speed change again once a power is no longer being aimed, even if it wasn't used.
void Accelerator::OnPowerChangeInput(PowerChangeInputEvent &event) {
    if (event.isValid)
        Unlock();
}

void Accelerator::OnResolveStart(MatchGame::ResolveStart &) {
    if (isLevelWon)
        return;
    // Speeds up from the normal speed; or, if the last turn's speed is still easing off, from there.
    if (!IsEnabled())
        elapsedTime = 0;
    // Only the direction and the counters start afresh here. A place of 0.4 left over from the
    // last turn is kept, so the speed doesn't jump.
    direction = 1;
    matchCount = stepMatchCount = 0;
    // Held for the whole turn, so that all its matches and its end go by the same values.
    acceleratorConfig = Services::Config()->Get<WendalSmallFeatureConfig>()->GetAcceleratorConfig();
    SetEnabled(acceleratorConfig && acceleratorConfig->acceleratorEnable);
    if (!acceleratorConfig)
        return;

    // Reloads the basic values each turn, because ApplyTier overwrites them. Otherwise the last
    // tier of one turn would carry over into the next.
    magnitudeScale = float(acceleratorConfig->magnitudeScale);
    accelerateScale = float(acceleratorConfig->accelerateScale);
    decelerateScale = float(acceleratorConfig->decelerateScale);
    decelerateStartDelay = acceleratorConfig->decelerateStartDelay;
    ApplyTier();
    debugMessage = Format("timeScale(TS), accelerateScale(AS), decelerateScale(DS)\n"
                          "Resolve start with, TS: {0} magnitudeScale: {1} AS: {2} DS: {3}\n",
                          FrameTime::Scale(), magnitudeScale, accelerateScale, decelerateScale);
}

std::string Accelerator::ApplyTier() {
    const auto &tiers = acceleratorConfig->reduceTierScales;
    // Takes the first tier whose numMatch is above the count, so the list has to be in ascending
    // order. With tiers of 3 and 6, counts 0 to 2 use the first and 3 to 5 the second; from 6 on
    // nothing matches and the second tier's values stay.
    const auto tier = std::ranges::find_if(tiers, [this](const auto &each) { return each.numMatch > matchCount; });
    if (!acceleratorConfig->tierEnabled || tier == tiers.end())
        return {};
    accelerateScale = float(tier->accelerateScale);
    decelerateScale = float(tier->decelerateScale);
    // These two are optional in a tier. If one is missing, the value in force remains, which may
    // come from an earlier tier of this turn.
    magnitudeScale = float(tier->magnitudeScale.value_or(magnitudeScale));
    decelerateStartDelay = tier->decelerateStartDelay.value_or(decelerateStartDelay);
    return Format("tier AS: {0} DS: {1}{2}{3}\n", accelerateScale, decelerateScale,
                  tier->magnitudeScale ? Format(" MS: {0}", magnitudeScale) : "",
                  tier->decelerateStartDelay ? Format(" delay: {0}", decelerateStartDelay) : "");
}

void Accelerator::OnMatchedBlocks(MatchGame::MatchedBlocks &) {
    // While the component is disabled, nothing would undo the speed that a step sets.
    if (!IsEnabled())
        return;
    // Counts before ApplyTier, which has to see this match too.
    debugMessage += Format("matchCount: {0}\n", ++matchCount);
    debugMessage += ApplyTier();
    if (!acceleratorConfig->stepEnabled)
        return;
    debugMessage += Format("stepMatchCount: {0}\n", ++stepMatchCount);
    if (stepMatchCount < acceleratorConfig->stepNumMatch)
        return;
    // Starts the next group: with a stepNumMatch of 3, the matches 3, 6 and 9 each set the speed.
    // After the turn's end a full group changes nothing, as OnUpdate already follows the curve
    // down.
    stepMatchCount = 0;
    if (direction < 0)
        return;
    FollowCurve();
    debugMessage += Format("step TS to: {0}\n", FrameTime::Scale());
}

void Accelerator::OnResolveEnd(MatchGame::ResolveEnd &) {
    if (!IsEnabled())
        return;
    direction = -1;
    debugMessage += "Resolve end";
    // A delay of 500 holds the speed for half a second: inDelay stops OnUpdate, so the place on
    // the curve waits as well.
    if (decelerateStartDelay != 0) {
        debugMessage += Format(" with delay: {0}", decelerateStartDelay);
        inDelay = true;
        Services::Async()->AfterDelay(float(decelerateStartDelay) / 1000, Action(this, [this] { inDelay = false; }));
    }
    debugMessage += "\n";
}

void Accelerator::OnUpdate() {
    if (inDelay || locked || !acceleratorConfig)
        return;
    // With steps, speeding up only moves the place here, and OnMatchedBlocks applies it. Slowing
    // down is smooth in both modes.
    if (direction < 0 || !acceleratorConfig->stepEnabled)
        FollowCurve();
    // The duration is for the whole curve: with 2 seconds, a frame of 0.1 moves the place by 0.05.
    const float seconds = direction > 0 ? accelerateScale : decelerateScale;
    // With a duration of 0, the end of the curve is reached at once.
    const float place = elapsedTime + float(direction) * (seconds > 0 ? FrameTime::Delta() / seconds : 2);
    elapsedTime = std::clamp(place, 0.0f, 1.0f);
    // Tests the unclamped place, as elapsedTime never falls below 0. Only slowing down gets there,
    // and disabling then sets the player's speed exactly, whatever the curve's first value is.
    if (place < 0)
        SetEnabled(false);
}

void Accelerator::FollowCurve() const {
    // If the configuration could stop the time, the curve would stop with it, and nothing would start the time again.
    static constexpr float slowest = 0.1f;
    static constexpr float fastest = 100;
    // Adds to the player's speed instead of multiplying it: a speed of 2, a curve value of 0.5 and
    // a magnitude of 3 give 3.5.
    const float scale = AnimationSpeedController::PlayersTimeScale() + curve.Evaluate(elapsedTime) * magnitudeScale;
    // The comparison is also false for NaN, which therefore ends up as the slowest speed.
    FrameTime::SetScale(scale > slowest ? std::min(scale, fastest) : slowest);
}

// Says "No Config" before the first turn too, as the configuration is only fetched when a turn
// starts.
std::string Accelerator::GetDetails() const {
    if (!acceleratorConfig)
        return "No Config";
    return acceleratorConfig->acceleratorEnable ? debugMessage : "Disabled";
}

void Accelerator::Describe(TypeDescription<Accelerator> type) { type.Base<Component>().Fields<&Accelerator::curve>(); }
DESCRIBED_TYPE(Accelerator, "Tarrowby.Accelerator")

}
