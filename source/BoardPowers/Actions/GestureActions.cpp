/*
 * Waits for the player's gestures and counts them down to completion. Each Start resets the
 * counter through GestureAction, then either completes at once because nothing can be touched, or
 * creates a recogniser. The recogniser's callback drops gestures made while the board is covered
 * and passes the rest to CountGesture. Stop destroys the recogniser, so one exists only while its
 * action is waiting.
 */
#include "BoardPowers/Actions/GestureActions.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/GridKeysModule.h"
#include "BoardPowers/Modules/ViewsModule.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"

namespace BoardPowers {

using Norvex::ICameraService;

// With a count of 3, the first two single gestures return false and the third returns true.
bool GestureAction::Consume(int32_t number) {
    counter.Consume(number);
    return counter.IsEmpty();
}

void GestureAction::CountGesture() {
    // Complete has to be the last step, since its callback may end the power or start this action
    // again.
    if (Consume(1))
        Complete();
}

// A power without a GridKeysModule has no list to fill, so there every cell is accepted.
bool GestureAction::Keep(const Vector2Int &gridKey) const {
    auto *keys = GetPowerModule<GridKeysModule>();
    return !keys || keys->Add(gridKey, false);
}

// Only a board in BLIND mode rules out a player. Without a communicator one is assumed.
bool GestureAction::HasPlayer() const {
    const IPowersBoardCommunicator *board = BoardCommunicator();
    return !board || board->PowerCommunicationMode() != PowerCommunicationMode::BLIND;
}

bool GestureAction::IsBoardOpen() const {
    const auto *state = GetManagerModule<GameStateModule>();
    return !state || state->IsBoardOpen();
}

Norvex::IUpdater *GestureAction::Updater() const {
    auto *updates = GetManagerModule<UpdateModule>();
    return updates ? &updates->Proxy() : nullptr;
}

void GestureTapAction::Start() {
    GestureAction::Start();
    // A blind board never delivers a tap, so waiting here would stall the power's tree.
    if (!HasPlayer())
        return Complete();
    tileTap = std::make_unique<MatchGame::TileTap>(0, ICameraService::Main(), Updater(),
                                                   Delegate(this, &GestureTapAction::OnGesture));
}

// The order matters: a tap under a menu must not add its cell. A refused cell isn't counted
// either, so the player has to tap another one.
void GestureTapAction::OnGesture(const Vector2Int &gridKey) {
    if (IsBoardOpen() && Keep(gridKey))
        CountGesture();
}

void GestureTapAction::Stop() {
    tileTap.reset();
    GestureAction::Stop();
}

void GestureSwapBlocksAction::Start() {
    GestureAction::Start();
    if (!HasPlayer())
        return Complete();
    MatchGame::SwapBlocks::Options options;
    options.reqMagnitude = definition.reqMagnitudeForSwap;
    // Asks for the communicator at each call and refuses the tile if there is none. The lambda
    // holds this action, so the recogniser must not outlive it.
    options.predicate = [this](MatchGame::TileView &tile) {
        return BoardCommunicator() && BoardCommunicator()->OwnsTileView(tile);
    };
    gesture = std::make_unique<MatchGame::SwapBlocks>(
        ICameraService::Main(), Updater(), Delegate(this, &GestureSwapBlocksAction::OnSwapGesture), std::move(options));
}

// Unlike a tap, a swap counts even if a cell is refused, and it counts once for its two cells: a
// count of 2 can add up to four cells.
void GestureSwapBlocksAction::OnSwapGesture(const MatchGame::DualVector2 &cells) {
    if (!IsBoardOpen())
        return;
    Keep(cells.vector0);
    Keep(cells.vector1);
    CountGesture();
}

void GestureSwapBlocksAction::Stop() {
    gesture.reset();
    GestureAction::Stop();
}

void GestureTapPowerViewAction::Start() {
    GestureAction::Start();
    const auto *views = GetPowerModule<ViewsModule>();
    // The view is looked up only at the start. A missing module, an unset viewId and a view that
    // isn't active all end the wait at once; a view shown later isn't noticed.
    Norvex::View *view = views && definition.viewId ? views->GetActiveView(*definition.viewId) : nullptr;
    if (!view)
        return Complete();
    viewTap = std::make_unique<MatchGame::ViewTap>(0, view, ICameraService::Main(), Updater(),
                                                   Delegate(this, &GestureTapPowerViewAction::OnViewGesture));
}

// Adds no cell, because the tap is on a view and not on a tile.
void GestureTapPowerViewAction::OnViewGesture(const Ref<Norvex::View> &) {
    if (IsBoardOpen())
        CountGesture();
}

void GestureTapPowerViewAction::Stop() {
    viewTap.reset();
    GestureAction::Stop();
}

// The subclasses get count and startDelay through their Base calls. This type isn't registered
// itself, as it doesn't implement CreatePowerAction.
void GestureActionDefinition::Describe(TypeDescription<GestureActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&GestureActionDefinition::count>();
}

std::unique_ptr<IPowerAction> GestureTapActionDefinition::CreatePowerAction() const {
    return std::make_unique<GestureTapAction>(*this);
}
void GestureTapActionDefinition::Describe(TypeDescription<GestureTapActionDefinition> type) {
    type.Base<GestureActionDefinition>();
}
DESCRIBED_TYPE(GestureTapActionDefinition, "BoardPowers.GestureTapActionDefinition")

std::unique_ptr<IPowerAction> GestureSwapBlocksActionDefinition::CreatePowerAction() const {
    // The action keeps a reference to this definition, so the definition must outlive it.
    return std::make_unique<GestureSwapBlocksAction>(*this);
}
void GestureSwapBlocksActionDefinition::Describe(TypeDescription<GestureSwapBlocksActionDefinition> type) {
    type.Base<GestureActionDefinition>().Fields<&GestureSwapBlocksActionDefinition::reqMagnitudeForSwap>();
}
DESCRIBED_TYPE(GestureSwapBlocksActionDefinition, "BoardPowers.GestureSwapBlocksActionDefinition")

std::unique_ptr<IPowerAction> GestureTapPowerViewActionDefinition::CreatePowerAction() const {
    return std::make_unique<GestureTapPowerViewAction>(*this);
}
void GestureTapPowerViewActionDefinition::Describe(TypeDescription<GestureTapPowerViewActionDefinition> type) {
    type.Base<GestureActionDefinition>().Fields<&GestureTapPowerViewActionDefinition::viewId>();
}
DESCRIBED_TYPE(GestureTapPowerViewActionDefinition, "BoardPowers.GestureTapPowerViewActionDefinition")

}
