/*
 * Leads a booster from being armed to its turn on the board. The enable event switches the shared
 * input state and turns on the tap recognizer; a tap that passes GestureIsValid reaches
 * OnDetected, where the subclass checks the target. Only a valid target leads to StartUse and then
 * Resolve, in that order, and the end of the turn releases the input and announces the completed
 * use. The recognizer exists only while a level is loaded, so a null handler means that there is
 * no level to aim at.
 */
#include "Game/Boosters/BoosterInputControllers.h"

#include "Game/Flow/IGameController.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Player/Boosters.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/Services/EventService.h"
#include "Engine/Sound/SoundDefinition.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::Services;
using State = Tarrowby::InputState;

// --- What all boosters share ---

void BaseBoosterInputController::PostInit() {
    const auto events = Services::Event();
    // The member is virtual, so a call through this pointer reaches the override in
    // OvenMittController, which needs no registration of its own.
    events->AddEventHandler<LevelLoadComplete>(this, &BaseBoosterInputController::OnLevelLoadComplete);
    events->AddEventHandler<LevelUnloadComplete>(this, &BaseBoosterInputController::OnLevelUnloadComplete);
    events->AddEventHandler<BoosterInputEnableEvent>(this, &BaseBoosterInputController::OnBoosterInputEnable);
    events->AddEventHandler<BoosterUseCanceledEvent>(this, &BaseBoosterInputController::OnBoosterCancelled);
    tutorialLock.Initialize();
}

void BaseBoosterInputController::OnLevelLoadComplete() {
    handler =
        std::make_unique<TileTap>(0, MainCamera(), updater, Delegate(this, &BaseBoosterInputController::OnDetected),
                                  Action(), [this](TileView &tile) { return GestureIsValid(tile); });
    // Taps count only once the booster is armed, so each level starts with the recognizer off.
    handler->SetEnabled(false);
    tutorialLock.Reset();
}

void BaseBoosterInputController::OnLevelUnloadComplete() { handler.reset(); }

bool BaseBoosterInputController::GestureIsValid(TileView &tile) const {
    BoardController *board = Board();
    const Vector2 point = MainCamera()->WorldToScreenPoint(tile.GetTransform()->Position()).XY();
    // The board is tested first, since the last condition uses it. The tutorial's lock is asked
    // about the tile's position on the screen, not about its cell.
    return board && tutorialLock.Allows(point) && board->Part<TileSetController>().Owns(tile);
}

void BaseBoosterInputController::OnBoosterInputEnable(BoosterInputEnableEvent &event) {
    // TrySetInputState comes last because it changes the state: an event for another booster must
    // not get that far. If the change is refused, the recognizer stays off.
    if (handler && event.BoosterId == boosterId && inputController->TrySetInputState(activeInputState))
        handler->SetEnabled(true);
}

void BaseBoosterInputController::OnBoosterCancelled(BoosterUseCanceledEvent &event) {
    // If the return to SWAP is refused, the booster stays armed and Cancel isn't called.
    if (!handler || event.BoosterId != boosterId || !inputController->TrySetInputState(State::SWAP))
        return;
    handler->SetEnabled(false);
    Cancel();
}

bool BaseBoosterInputController::IsReady() const {
    return inputController->InputState() == activeInputState &&
           !Norvex::ServiceRef<IGameController>()->StateAnimator().GetBool(GameControllerState::PAUSED);
}

// Needs a handler, and a target that was already checked, because the event announces the use to
// those who charge for it. Turning the recognizer off makes one arming good for one use; the next
// needs another enable event.
void BaseBoosterInputController::StartUse() {
    BoosterUseStartEvent event;
    event.BoosterId = boosterId;
    Services::Event()->Dispatch(event);
    inputController->OnResolveStart();
    handler->SetEnabled(false);
}

// The value has to be in the input before the board resolves. The context is named after the
// object's actual type, so each subclass can be told apart. As the template is defined here, a
// subclass in another source file couldn't instantiate it from the header alone.
template <typename T>
void BaseBoosterInputController::Resolve(InputOf<T> &input, const T &target) {
    const std::string context = std::string(Type::OfObject(*this).Name()) + ".onDetected()";
    input.SetValue(target);
    input.context = context;
    Board()->Resolve(context, Delegate(this, &BaseBoosterInputController::OnResolveComplete));
}

// Completes what StartUse began, whether or not the turn changed the board.
void BaseBoosterInputController::OnResolveComplete(bool) {
    inputController->OnResolveComplete();
    BoosterUseCompletedEvent event;
    event.BoosterId = boosterId;
    Services::Event()->Dispatch(event);
}

// --- Boosters for one cell ---

void BaseSingleTapController::OnDetected(const Vector2Int &cell) {
    BoardController *board = Board();
    auto *input = board ? dynamic_cast<BaseSingleTapInput *>(board->GetSimulator().GetInput(inputType)) : nullptr;
    // A tap on an unsuitable cell ends here, before StartUse, so it uses up nothing and the
    // booster stays armed.
    if (!input || !IsReady() || !input->IsValid({cell}, board->Board()))
        return;
    StartUse();
    Resolve(*input, cell);
}

// This controller and the two below differ only in three values that must fit together: the
// booster's id, the input state while it is armed, and the input type that the simulator is asked
// for.
PastryBagController::PastryBagController()
    : BaseSingleTapController(WendalInGameBoosters::PASTRYBAG, State::PASTRY_BAG, Type::Of<PastryBagInput>()) {}
WoodenSpoonController::WoodenSpoonController()
    : BaseSingleTapController(WendalInGameBoosters::SPOON, State::WOODEN_SPOON, Type::Of<WoodenSpoonInput>()) {}
RollingPinController::RollingPinController()
    : BaseSingleTapController(WendalInGameBoosters::ROLLINGPIN, State::ROLLING_PIN, Type::Of<RollingPinInput>()) {}

// --- Boosters for two cells ---

OvenMittController::OvenMittController()
    : BaseBoosterInputController(WendalInGameBoosters::OVENMITT, State::OVEN_MITT) {}

void OvenMittController::OnLevelLoadComplete() {
    BaseBoosterInputController::OnLevelLoadComplete();
    if (ovenMittSelectViewTemplate)
        ovenMittSelectView = Instantiate(ovenMittSelectViewTemplate);
    // Comes after the view is created, so that the new view starts hidden.
    Cancel();
}

void OvenMittController::OnLevelUnloadComplete() {
    BaseBoosterInputController::OnLevelUnloadComplete();
    if (ovenMittSelectView)
        ovenMittSelectView->Dispose();
}

void OvenMittController::Cancel() {
    firstTile.reset();
    if (ovenMittSelectView)
        ovenMittSelectView->Host()->SetActive(false);
}

void OvenMittController::OnDetected(const Vector2Int &cell) {
    BoardController *board = Board();
    auto *input = board ? board->GetSimulator().GetInput<OvenMittInput>() : nullptr;
    // An empty firstTile equals no cell, so a first tap never lands here by that comparison. With
    // (2,3) marked, tapping (2,3) again removes the mark, while (2,4) swaps if the input accepts
    // the pair. If it doesn't, the mark stays. Cancel only clears the mark here; the booster
    // remains armed.
    if (!input || !IsReady() || firstTile == cell)
        Cancel();
    else if (!firstTile && input->IsValid({cell}, board->Board()))
        SelectFirst(cell);
    else if (firstTile && input->IsValid({*firstTile, cell}, board->Board()))
        SwapWith(cell, *input);
}

void OvenMittController::SelectFirst(const Vector2Int &cell) {
    firstTile = cell;
    PlayTapSound();
    if (ovenMittSelectView) {
        ovenMittSelectView->Host()->SetActive(true);
        Board()->PlaceView(*ovenMittSelectView, Vector3Int(cell, 3), {}, 0, true);
    }
    Services::Event()->Dispatch<OvenMittFirstTileSelected>();
}

void OvenMittController::SwapWith(const Vector2Int &cell, OvenMittInput &input) {
    // Copied before Cancel, which empties firstTile.
    const DualVector2 tiles{*firstTile, cell};
    StartUse();
    PlayTapSound();
    Cancel();
    Services::Event()->Dispatch<OvenMittSecondTileSelected>();
    Resolve(input, tiles);
}

void OvenMittController::PlayTapSound() const {
    if (!tapSoundDefinition)
        return;
    Norvex::PlaySoundEvent event;
    event.Definition = tapSoundDefinition;
    Services::Event()->Dispatch(event);
}

// --- Powers ---

void PowerInputController::PostInit() {
    Services::Event()->AddEventHandler<PowerChangeInputEvent>(this, &PowerInputController::OnPowerChangeInput);
}

void PowerInputController::OnPowerChangeInput(PowerChangeInputEvent &event) {
    // True gives the board back its SWAP state, the same one that a cancelled booster returns to.
    // A refused change isn't tried again.
    inputController->TrySetInputState(event.isValid ? State::SWAP : State::POWER);
}

// --- Descriptions ---

void BaseBoosterInputController::Describe(TypeDescription<BaseBoosterInputController> type) {
    type.Base<AbstractInputController>();
}
void BaseSingleTapController::Describe(TypeDescription<BaseSingleTapController> type) {
    type.Base<BaseBoosterInputController>();
}
void PastryBagController::Describe(TypeDescription<PastryBagController> type) { type.Base<BaseSingleTapController>(); }
void WoodenSpoonController::Describe(TypeDescription<WoodenSpoonController> type) {
    type.Base<BaseSingleTapController>();
}
void RollingPinController::Describe(TypeDescription<RollingPinController> type) {
    type.Base<BaseSingleTapController>();
}
void OvenMittController::Describe(TypeDescription<OvenMittController> type) {
    // The instantiated view and the marked cell are left out, as they are set anew while levels
    // run.
    type.Base<BaseBoosterInputController>()
        .Fields<&OvenMittController::ovenMittSelectViewTemplate, &OvenMittController::tapSoundDefinition>();
}
void PowerInputController::Describe(TypeDescription<PowerInputController> type) {
    type.Base<AbstractInputController>();
}
DESCRIBED_TYPE(BaseBoosterInputController, "Tarrowby.BaseBoosterInputController")
DESCRIBED_TYPE(BaseSingleTapController, "Tarrowby.BaseSingleTapController")
DESCRIBED_TYPE(PastryBagController, "Tarrowby.PastryBagController")
DESCRIBED_TYPE(WoodenSpoonController, "Tarrowby.WoodenSpoonController")
DESCRIBED_TYPE(RollingPinController, "Tarrowby.RollingPinController")
DESCRIBED_TYPE(OvenMittController, "Tarrowby.OvenMittController")
DESCRIBED_TYPE(PowerInputController, "Tarrowby.PowerInputController")

}
