/*
 * Lets a power send and wait for events on three channels: its own EventsModule, the game's event
 * service and the move-complete hook of the GameStateModule. The senders complete within Start,
 * even if there is nothing to send to. The waiting actions register a handler in Start and take it
 * off in Stop, so both must name the same event and handler. What is registered is remembered in
 * active or cachedAction, except for the move hook, whose handler is simply built again.
 */
#include "BoardPowers/Actions/EventActions.h"

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/EventsModule.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace BoardPowers {

using Norvex::Services;

// --- The power's own events ---

void SendEventAction::Start() {
    auto *events = GetPowerModule<EventsModule>();
    if (events && definition.eventName)
        events->HandleEvent(*definition.eventName);
    Complete();
}

void WaitEventAction::Start() {
    // A second Start while the action is waiting would register the handler twice.
    if (active)
        return;
    auto *events = TryGetPowerModule<EventsModule>();
    if (!events)
        return Complete();
    // An event without a name never comes, but the action waits all the same: if it completed at once, a loop around it
    // might never end.
    if (!definition.eventName)
        return;
    // Set only when there is a module and a name, so Stop may dereference eventName whenever it
    // finds this true.
    active = true;
    events->AddHandler(*definition.eventName, Delegate(this, &WaitEventAction::OnEvent));
}

bool WaitEventAction::IsRefused() const {
    const IPowersBoardCommunicator *board = BoardCommunicator();
    // Refusing takes both the definition and the board to ask for valid input. If either doesn't,
    // or there is no GameStateModule, the event passes whatever the state of the input.
    if (!definition.onlyWhenInputIsValid || !board || !board->OnlyWhenInputIsValid())
        return false;
    const auto *state = GetManagerModule<GameStateModule>();
    return state && !state->IsInputValid(&Power());
}

void WaitEventAction::OnEvent(const Value &) {
    if (!active || IsRefused())
        return;
    // An event that is refused or fails the validator is dropped, and the action keeps waiting for
    // the next one.
    if (!definition.validator || definition.validator->IsValid())
        Complete();
}

void WaitEventAction::Stop() {
    // Reads and clears the flag in one step, so a repeated Stop does nothing, nor does a Stop
    // after a Start that registered no handler.
    if (!std::exchange(active, false))
        return;
    if (auto *events = TryGetPowerModule<EventsModule>())
        events->RemoveHandler(*definition.eventName, Delegate(this, &WaitEventAction::OnEvent));
}

// --- Game events ---

const Type *GameEventActionDefinition::GameEvent() const {
    // A missing type is returned as null without a log entry. A type that is no game event is
    // logged and also becomes null, so callers have only null to test for.
    if (!eventType || eventType->DerivesFrom(Type::Of<Norvex::IGameEvent>()))
        return eventType;
    Services::GetLogger<IPowerAction>().Error("{0} is no game event", eventType->FullName());
    return nullptr;
}

void OnGameEventAction::Start() {
    // Returns without completing: if the game doesn't hear this manager, the action stays waiting,
    // whereas SendGameEventAction skips its dispatch and completes.
    if (!Power().Manager().IsHeardByGame())
        return;
    const auto events = Services::Event();
    if (type && events)
        cachedAction = events->OnNextDispatch(*type, this, &OnGameEventAction::OnGameEvent);
}

void OnGameEventAction::Stop() {
    // Taking the connection out first makes a second Stop do nothing. A connection is only stored
    // when type is set, so it can be dereferenced below.
    const Connection connection = std::exchange(cachedAction, {});
    if (!connection)
        return;
    if (const auto events = Services::Event())
        events->RemoveEventHandler(*type, connection);
}

void SendGameEventAction::Start() {
    if (type && Power().Manager().IsHeardByGame())
        if (const auto events = Services::Event())
            events->Dispatch(*type);
    Complete();
}

// --- Moves ---

void WaitMoveCompleteAction::Start() {
    // Without a GameStateModule nothing is registered, and the action waits instead of completing.
    if (auto *state = GetManagerModule<GameStateModule>())
        state->OnMoveComplete().Add(
            MatchGame::MoveCompleteHook::Handler(this, &WaitMoveCompleteAction::OnMoveComplete));
}

bool WaitMoveCompleteAction::OnMoveComplete(bool endGame) {
    // With endGameOnly, a move that doesn't end the game returns false and leaves the action
    // waiting. Any other completed move completes it and returns true.
    if (definition.endGameOnly && !endGame)
        return false;
    Complete();
    return true;
}

void WaitMoveCompleteAction::Stop() {
    // The handler is built from the same object and method as in Start, so change both places
    // together.
    if (auto *state = GetManagerModule<GameStateModule>())
        state->OnMoveComplete().Remove(
            MatchGame::MoveCompleteHook::Handler(this, &WaitMoveCompleteAction::OnMoveComplete));
}

// --- Definitions ---

std::unique_ptr<IPowerAction> SendEventActionDefinition::CreatePowerAction() const {
    return std::make_unique<SendEventAction>(*this);
}
void SendEventActionDefinition::Describe(TypeDescription<SendEventActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&SendEventActionDefinition::eventName>();
}
DESCRIBED_TYPE(SendEventActionDefinition, "BoardPowers.SendEventActionDefinition")

std::unique_ptr<IPowerAction> WaitEventActionDefinition::CreatePowerAction() const {
    return std::make_unique<WaitEventAction>(*this);
}
void WaitEventActionDefinition::Describe(TypeDescription<WaitEventActionDefinition> type) {
    using Self = WaitEventActionDefinition;
    type.Base<PowerActionDefinition>().Fields<&Self::eventName, &Self::onlyWhenInputIsValid, &Self::validator>();
}
DESCRIBED_TYPE(WaitEventActionDefinition, "BoardPowers.WaitEventActionDefinition")

void GameEventActionDefinition::Describe(TypeDescription<GameEventActionDefinition> type) {
    // Both game event definitions get eventType through this base, so their own Describe adds no
    // fields.
    type.Base<PowerActionDefinition>().Fields<&GameEventActionDefinition::eventType>();
}

std::unique_ptr<IPowerAction> OnGameEventActionDefinition::CreatePowerAction() const {
    return std::make_unique<OnGameEventAction>(*this);
}
void OnGameEventActionDefinition::Describe(TypeDescription<OnGameEventActionDefinition> type) {
    type.Base<GameEventActionDefinition>();
}
DESCRIBED_TYPE(OnGameEventActionDefinition, "BoardPowers.OnGameEventActionDefinition")

std::unique_ptr<IPowerAction> SendGameEventActionDefinition::CreatePowerAction() const {
    return std::make_unique<SendGameEventAction>(*this);
}
void SendGameEventActionDefinition::Describe(TypeDescription<SendGameEventActionDefinition> type) {
    type.Base<GameEventActionDefinition>();
}
DESCRIBED_TYPE(SendGameEventActionDefinition, "BoardPowers.SendGameEventActionDefinition")

std::unique_ptr<IPowerAction> WaitOnMoveCompleteActionDefinition::CreatePowerAction() const {
    return std::make_unique<WaitMoveCompleteAction>(*this);
}
void WaitOnMoveCompleteActionDefinition::Describe(TypeDescription<WaitOnMoveCompleteActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&WaitOnMoveCompleteActionDefinition::endGameOnly>();
}
DESCRIBED_TYPE(WaitOnMoveCompleteActionDefinition, "BoardPowers.WaitOnMoveCompleteActionDefinition")

}
