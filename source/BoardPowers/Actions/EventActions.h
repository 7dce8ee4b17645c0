#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/Utilities/Validators.h"

// Actions that send events or wait for them: events of the power itself, game events, and the end of a move.
namespace BoardPowers {

// Raises an event of the power itself. Its views and other branches of its tree can listen to it.
struct SendEventActionDefinition final : PowerActionDefinition {
    Ref<Norvex::EventDefinition> eventName;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<SendEventActionDefinition> type);
};
class SendEventAction final : public PowerActionOf<SendEventActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
};

// Waits for an event of the power itself, such as the tap on its view.
struct WaitEventActionDefinition final : PowerActionDefinition {
    Ref<Norvex::EventDefinition> eventName;
    // Whether the event is ignored while the player can't use the power. On boards without views it always counts.
    bool onlyWhenInputIsValid = false;
    // If set, the event only counts while this condition holds.
    Ref<Norvex::AssetValidator> validator;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<WaitEventActionDefinition> type);
};
class WaitEventAction final : public PowerActionOf<WaitEventActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    void Stop() override;

private:
    void OnEvent(const Value &value);
    bool IsRefused() const;

    bool active = false;
};

// The base of actions for game events.
struct GameEventActionDefinition : PowerActionDefinition {
    // Returns eventType. If that isn't a game event, logs an error and returns null.
    const Type *GameEvent() const;

    const Type *eventType = nullptr;
    static void Describe(TypeDescription<GameEventActionDefinition> type);
};

// Waits for the next game event whose type is eventType.
struct OnGameEventActionDefinition final : GameEventActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<OnGameEventActionDefinition> type);
};
class OnGameEventAction final : public PowerAction {
public:
    explicit OnGameEventAction(const OnGameEventActionDefinition &definition)
        : PowerAction(definition), type(definition.GameEvent()) {}

protected:
    void Start() override;
    void Stop() override;

private:
    void OnGameEvent() { Complete(); }

    const Type *const type;
    Connection cachedAction;
};

struct SendGameEventActionDefinition final : GameEventActionDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<SendGameEventActionDefinition> type);
};
class SendGameEventAction final : public PowerAction {
public:
    explicit SendGameEventAction(const SendGameEventActionDefinition &definition)
        : PowerAction(definition), type(definition.GameEvent()) {}

protected:
    void Start() override;

private:
    const Type *const type;
};

// Waits until a move and all its consequences are over. If the move has won the level, the win is held back, so that
// the power can act on the board once more. If it doesn't do so at once, the level ends.
struct WaitOnMoveCompleteActionDefinition final : PowerActionDefinition {
    // Whether only a move that ends the game counts.
    bool endGameOnly = false;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<WaitOnMoveCompleteActionDefinition> type);
};
class WaitMoveCompleteAction final : public PowerActionOf<WaitOnMoveCompleteActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

protected:
    void Start() override;
    void Stop() override;

private:
    bool OnMoveComplete(bool endGame);
};

}
