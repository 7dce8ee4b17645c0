#pragma once

#include "BoardPowers/Actions/PowerAction.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/Utilities/Validators.h"

// Actions that tell others something or wait to be told: within the power, by everybody, or by the end of a move.
namespace BoardPowers {

// Raises an event of the power itself, where its views and other branches of its tree hear it.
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

// Waits for one of these, such as the tap on the power's view.
struct WaitEventActionDefinition final : PowerActionDefinition {
    Ref<Norvex::EventDefinition> eventName;
    // It counts only while the player may use the power. Blind play doesn't ask.
    bool onlyWhenInputIsValid = false;
    // A further condition.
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

// An event that everybody hears.
struct GameEventActionDefinition : PowerActionDefinition {
    // None, and an error in the log, for a class that is no event.
    const Type *GameEvent() const;

    const Type *eventType = nullptr;
    static void Describe(TypeDescription<GameEventActionDefinition> type);
};

// Waits for the next one.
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

// Sends one.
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

// Waits until everything that followed from the player's move is over. It holds back a win, so that the power can act
// once more: a turn must then begin at once.
struct WaitOnMoveCompleteActionDefinition final : PowerActionDefinition {
    // Only the winning move counts.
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
