/*
 * Links second engine boards with the game's services: screen effects, booster events and level
 * tuning. The celebration and the boosters translate between services or the event bus and events
 * that listeners can attach to. The other two bridges take part in the board's setup: one swaps
 * match shapes according to a gameplay modifier, the other reads the level's tuning in
 * InitialSetup() and the totals of moves and goals in FinalSetup(). Bus handlers are added in
 * OnCreated() and removed in OnDestroyed().
 */
#include "Game/Prototypes/TuningBridges.h"

#include "Game/Levels/InputControllers.h"
#include "Game/Levels/LevelDataPayload.h"
#include "MatchGame/Levels/LevelTuning.h"
#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"
#include "SecondEngine/Events/Handlers.h"
#include "SecondEngine/Falling/SpawnMechanic.h"
#include "SecondEngine/Games/BlockGoals.h"
#include "SecondEngine/Matching/FinalizeMechanic.h"
#include "SecondEngine/Matching/MatchMechanic.h"
#include "SecondEngine/Matching/Shuffle.h"
#include "SecondEngine/Presentation/BoosterViews.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/CanvasOverlay.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;
using PuzzleGame::Handlers;

void MiniGameCelebrationEffect::Describe(TypeDescription<MiniGameCelebrationEffect> type) {
    using Self = MiniGameCelebrationEffect;
    type.Base<Component>()
        .Fields<&Self::showOverlay, &Self::hideOverlay, &Self::onEffectEnd, &Self::defaultWinEffect>()
        .Mark(Handlers<&Self::PlayEffect, &Self::HidePopupOverlay>());
}
DESCRIBED_TYPE(MiniGameCelebrationEffect, "Tarrowby.MiniGameCelebrationEffect")
void BoosterBridge::Describe(TypeDescription<BoosterBridge> type) {
    type.Base<Component>()
        .Fields<&BoosterBridge::onCancelled, &BoosterBridge::newInput, &BoosterBridge::button,
                &BoosterBridge::boosterId>()
        .Mark(Handlers<&BoosterBridge::OnApply>());
}
DESCRIBED_TYPE(BoosterBridge, "Tarrowby.BoosterBridge")
void TappableEnableBridge::Describe(TypeDescription<TappableEnableBridge> type) {
    using Self = TappableEnableBridge;
    type.Base<SimulatedComponent>()
        .Fields<&Self::finalizeMechanic, &Self::shuffle, &Self::matchMechanic, &Self::tappableMatchShapes,
                &Self::tappableCheckMatchShapes, &Self::onTappableSwitch>();
}
DESCRIBED_TYPE(TappableEnableBridge, "Tarrowby.TappableEnableBridge")
void CascadesGeneratorBridge::Describe(TypeDescription<CascadesGeneratorBridge> type) {
    using Self = CascadesGeneratorBridge;
    type.Base<SimulatedComponent>()
        .Fields<&Self::enable, &Self::finalizeMechanic, &Self::colorTrait, &Self::moveCount, &Self::blockGoalSet,
                &Self::spawnMechanic, &Self::blockDefinition>()
        .Mark(Handlers<&Self::OnApply, &Self::OnMoveChange>());
}
DESCRIBED_TYPE(CascadesGeneratorBridge, "Tarrowby.CascadesGeneratorBridge")

// --- The celebration ---

void MiniGameCelebrationEffect::PlayEffect() {
    if (showOverlay)
        ServiceRef<Norvex::CanvasOverlay>()->ShowOverlay(std::make_shared<Norvex::GenericPopupConfig>());
    // Returns control through OnEffectComplete(), which is passed along as the callback for the
    // effect's end.
    ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(
        defaultWinEffect, Action(this, &MiniGameCelebrationEffect::OnEffectComplete));
}

void MiniGameCelebrationEffect::OnEffectComplete() {
    // Hides the overlay before the listeners of onEffectEnd run, so they can open something of
    // their own without it being hidden again here. The two flags are separate: an overlay can
    // stay up after the effect until HidePopupOverlay() is called.
    if (hideOverlay)
        HidePopupOverlay();
    onEffectEnd.Invoke();
}

void MiniGameCelebrationEffect::HidePopupOverlay() { ServiceRef<Norvex::CanvasOverlay>()->HideOverlay(); }

// --- Boosters ---

void BoosterBridge::OnCreated() {
    handlers.Add<BoosterInputEnableEvent>(this, &BoosterBridge::OnBoosterInputEnable);
    handlers.Add<BoosterUseCanceledEvent>(this, &BoosterBridge::OnBoosterUseCanceled);
}

void BoosterBridge::OnBoosterInputEnable(BoosterInputEnableEvent &event) {
    // The event names a booster, and a bridge answers only to its own id, so several bridges can
    // listen on the same bus.
    if (event.BoosterId == boosterId)
        newInput->SetPattern(button);
}

void BoosterBridge::OnBoosterUseCanceled(BoosterUseCanceledEvent &event) {
    if (event.BoosterId != boosterId)
        return;
    // The board's input is cancelled first, so listeners of onCancelled run after the aiming has
    // been called off.
    newInput->OnCancel();
    onCancelled.Invoke();
}

// Sends the events for the booster's start and end itself: the usual board, which would do it after its turn, is idle.
void BoosterBridge::OnApply(const std::vector<Vector3Int> &, const Ref<PuzzleGame::BreakerPattern> &) {
    BoosterUseStartEvent started;
    started.BoosterId = boosterId;
    // CascadesGeneratorBridge listens for this event too.
    Services::Event()->Dispatch(started);
    // Input goes back to swaps between the two events, so listeners of the completed event run
    // after that attempt. Without the service this step is skipped, but the use is still reported.
    if (const ServiceRef<MatchGame::IInputControllerService> input; input)
        input->InputController().TrySetInputState(InputState::SWAP);
    BoosterUseCompletedEvent completed;
    completed.BoosterId = boosterId;
    Services::Event()->Dispatch(completed);
}

void TappableEnableBridge::InitialSetup() {
    const bool isTappable =
        MatchGame::GameplayModifierHelper::IsModifierEnabled(MatchGame::GameplayModifierType::TappableBreakers);
    if (isTappable) {
        // The finalizer and the shuffle get the shapes for checking, while the match mechanic gets
        // its own set. All three are switched together, since they have to agree on what counts as
        // a match.
        finalizeMechanic->SwitchCheckMatchShapes(tappableCheckMatchShapes);
        shuffle->SwitchCheckMatchShapes(tappableCheckMatchShapes);
        matchMechanic->SwitchMatchShapes(tappableMatchShapes);
    }
    // Raised in both cases, so listeners also learn that the modifier is off.
    onTappableSwitch.Invoke(isTappable);
}

// --- Cascades ---

// For how many more levels, including the current one, boosters bring no helping blocks. All boards share it.
static int32_t currentIGBCooldown = 0;

static std::shared_ptr<MatchGame::CascadesGeneratorTuningData> TuningOfLevel() {
    const ServiceRef<ILevelDataPayload> payload;
    const ServiceRef<MatchGame::ILevelTuningManager> tuning;
    if (!payload || !tuning)
        return nullptr;
    // The first tuning of the cascades type wins, and later ones are not looked at. Null stands
    // for a missing service as well as for a level without such tuning.
    for (const std::shared_ptr<MatchGame::TuningData> &data : tuning->Apply(payload->CurrentLevel())) {
        if (auto cascades = std::dynamic_pointer_cast<MatchGame::CascadesGeneratorTuningData>(data))
            return cascades;
    }
    return nullptr;
}

void CascadesGeneratorBridge::OnCreated() {
    handlers.Add<AddMoves>(this, &CascadesGeneratorBridge::OnAddMoves);
    handlers.Add<BoosterUseStartEvent>(this, &CascadesGeneratorBridge::OnBoosterUseStart);
}

void CascadesGeneratorBridge::InitialSetup() {
    const auto tuning = TuningOfLevel();
    // A level without tuning gets an empty list, which makes TryGenerateActivationCurveOutput()
    // return false.
    desperateBuyCascades = tuning ? tuning->desperateBuyCascades : std::vector<int32_t>();
    currentIGBCooldown = std::max(currentIGBCooldown - 1, 0);
    enableAfterIGBs = currentIGBCooldown == 0;
    cascadesRemaining = cascadingPiecesLeft = 0;
    helpBlockCustomTraitSet = {};
    helpBlockCustomTraitSet.SetValue(colorTrait, colorTrait->DefaultValue());
    // `&=` can only switch the help off: if `enable` is already false, no tuning turns it on.
    // Otherwise the tuning needs an entry in at least one of the two lists.
    enable &= tuning && (!tuning->activationPointList.empty() || !tuning->conditionalActivationPointLists.empty());
}

void CascadesGeneratorBridge::FinalSetup() {
    totalMoves = moveCount->MovesRemaining();
    // A level with no goals left counts as 1, so the total is never 0.
    totalGoalsCount = std::max(blockGoalSet->GetGoalsCurrentTotalCount(), 1);
    // A level that starts without moves gets no help, whatever its tuning says.
    enable &= totalMoves > 0;
}

void CascadesGeneratorBridge::OnApply(const Vector3Int &) {
    if (!enable)
        return;
    if (cascadingPiecesLeft < 1) {
        // With no cascade left, returns before anything is queued, so the counters and the
        // spawner's blocks stay as they are.
        if (cascadesRemaining < 1)
            return;
        --cascadesRemaining;
        helpBlockCustomTraitSet.SetValue(colorTrait, finalizeMechanic->RandomColor());
    }
    --cascadingPiecesLeft;
    spawnMechanic->QueueHelpBlock(blockDefinition, helpBlockCustomTraitSet);
}

void CascadesGeneratorBridge::OnAddMoves() {
    // Each event for added moves starts the list from index 0 again. The flag is not cleared
    // afterwards.
    desperateBuyIndex = 0;
    isDesperateBuy = true;
}

bool CascadesGeneratorBridge::TryGenerateActivationCurveOutput() {
    if (!isDesperateBuy || desperateBuyCascades.empty())
        return false;
    // The index wraps around: with three entries it runs 0, 1, 2 and then 0 again. The check above
    // rules out an empty list, which would make this a division by zero.
    desperateBuyIndex = (desperateBuyIndex + 1) % desperateBuyCascades.size();
    return true;
}

}
