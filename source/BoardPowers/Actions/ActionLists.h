#pragma once

#include "BoardPowers/Actions/PowerAction.h"

// Actions that run others.
namespace BoardPowers {

using PowerActions = std::vector<std::unique_ptr<IPowerAction>>;

// Runs steps in a loop, so that steps that complete at once don't call each other recursively. Stops after
// MAX_STEPS_AT_ONCE steps, since a tree that never waits would freeze the game.
class StepDriver {
public:
    static constexpr int MAX_STEPS_AT_ONCE = 10000;

    // Runs the step, and runs it again whenever the step itself has called Next. Returns false after too many steps at
    // once.
    template <typename Step>
    bool Next(Step step) {
        isNextDue = true;
        if (isDriving)
            return true;
        const uint32_t current = ++run;
        isDriving = true;
        for (int steps = 0; isNextDue; ++steps) {
            if (steps == MAX_STEPS_AT_ONCE) {
                Reset();
                return false;
            }
            isNextDue = false;
            step();
            // If the loop was reset during the step, this run is over, even if a new one has begun.
            if (run != current)
                return true;
        }
        isDriving = false;
        return true;
    }
    void Reset() {
        ++run;
        isDriving = isNextDue = false;
    }

private:
    uint32_t run = 0;
    bool isDriving = false;
    bool isNextDue = false;
};

// Runs all actions at the same time, and completes when all have. An empty list never completes.
struct PowerActionListDefinition : PowerActionDefinition {
    std::vector<Ref<PowerActionDefinition>> actions;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<PowerActionListDefinition> type);
};
class PowerActionList : public PowerAction {
public:
    explicit PowerActionList(const PowerActionListDefinition &definition);

    void Deactivate() override;
    void Dispose() override;

protected:
    void Start() override;
    void Stop() override { completeCount = 0; }
    virtual void OnActionComplete(IPowerAction &action);
    void DeactivateActions();

    const PowerActions actions;
    size_t completeCount = 0;
};

// Runs the actions one after another.
struct PowerActionSequenceDefinition final : PowerActionListDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<PowerActionSequenceDefinition> type);
};
class PowerActionSequence final : public PowerActionList {
public:
    using PowerActionList::PowerActionList;

protected:
    void Start() override;
    void Stop() override;
    void OnActionComplete(IPowerAction &action) override;

private:
    void ActivateNext();

    size_t startedCount = 0;
    StepDriver steps;
};

// Runs all actions at the same time. The first to complete ends the others.
struct RaceActionListDefinition final : PowerActionListDefinition {
    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<RaceActionListDefinition> type);
};
class RaceActionList final : public PowerActionList {
public:
    using PowerActionList::PowerActionList;

protected:
    void OnActionComplete(IPowerAction &action) override;
};

// A condition in a race: all run at the same time, and only the first to complete is followed by its thenAction, if it
// has one.
struct ActionConditionalDefinition {
    Ref<PowerActionDefinition> conditionAction;
    Ref<PowerActionDefinition> thenAction;
    static void Describe(TypeDescription<ActionConditionalDefinition> type);
};
struct ConditionalRaceActionListDefinition final : PowerActionDefinition {
    std::vector<ActionConditionalDefinition> conditions;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<ConditionalRaceActionListDefinition> type);
};
class ConditionalRaceAction final : public PowerAction {
public:
    explicit ConditionalRaceAction(const ConditionalRaceActionListDefinition &definition);

    void Deactivate() override;
    void Dispose() override;

protected:
    void Start() override;

private:
    struct Condition {
        std::unique_ptr<IPowerAction> condition;
        std::unique_ptr<IPowerAction> then;
    };

    void OnActionComplete(IPowerAction &condition);
    void OnThenComplete(IPowerAction &) { Complete(); }

    std::vector<Condition> conditions;
    bool isDecided = false;
};

// Checks a condition at each start, and runs one of two actions. Either may be missing.
struct ConditionalActionDefinition : PowerActionDefinition {
    Ref<PowerActionDefinition> onTrue;
    Ref<PowerActionDefinition> onFalse;

    // Returns null if the definition is null.
    static std::unique_ptr<IPowerAction> CreateAction(const PowerActionDefinition *definition);
    static void Describe(TypeDescription<ConditionalActionDefinition> type);
};
class ConditionalAction : public PowerAction {
public:
    explicit ConditionalAction(const ConditionalActionDefinition &definition);

    void Deactivate() override;
    void Dispose() override;

protected:
    virtual bool EvaluateCondition() = 0;
    void Start() override;

private:
    void OnActionComplete(IPowerAction &) { Complete(); }

    const std::unique_ptr<IPowerAction> onTrue;
    const std::unique_ptr<IPowerAction> onFalse;
};

// Runs the action that the power's OverrideModule has for the id, or else the default one.
struct OverridePowerActionDefinition final : PowerActionDefinition {
    Ref<PowerActionOverrideId> overrideId;
    Ref<PowerActionDefinition> defaultAction;

    std::unique_ptr<IPowerAction> CreatePowerAction() const override;
    static void Describe(TypeDescription<OverridePowerActionDefinition> type);
};
class OverridePowerAction final : public PowerActionOf<OverridePowerActionDefinition> {
public:
    using PowerActionOf::PowerActionOf;

    void Deactivate() override;
    void Dispose() override;

protected:
    void Start() override;

private:
    void OnActionComplete(IPowerAction &) { Complete(); }

    // Chosen at the first start.
    std::unique_ptr<IPowerAction> activeAction;
};

}
