/*
 * Builds power actions out of other power actions: all at once, one after another, as a race, by a
 * condition, or replaced by an override. A definition creates its action, and Start activates the
 * children with a callback to the parent, which counts or compares the callbacks to decide when it
 * is complete itself. A child may call back while it is still being activated, so loops over
 * children check after each one whether the run still goes on. Deactivate and Dispose go to the
 * children first and then to the base class.
 */
#include "BoardPowers/Actions/ActionLists.h"

#include "BoardPowers/Modules/OverrideModule.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace BoardPowers {

using Norvex::Services;

// Keeps the order of the definitions, which is the order in which a sequence runs. Each reference
// must be set, because it is used without a check.
static PowerActions CreateAll(const std::vector<Ref<PowerActionDefinition>> &definitions) {
    PowerActions actions;
    for (const Ref<PowerActionDefinition> &definition : definitions)
        actions.push_back(definition->CreatePowerAction());
    return actions;
}

PowerActionList::PowerActionList(const PowerActionListDefinition &definition)
    : PowerAction(definition), actions(CreateAll(definition.actions)) {}

void PowerActionList::Start() {
    completeCount = 0;
    // Remembers which run this is. A child's callback can end the action and even start it again
    // before Activate returns, and then IsActive alone would be true for the wrong run.
    const uint32_t current = Activation();
    for (const auto &action : actions) {
        action->Activate(Power(), IPowerAction::CompletionCallback(this, &PowerActionList::OnActionComplete));
        // Without this check, the old loop would go on activating children for a run that is over,
        // or a second time for the new one.
        if (!IsActive() || Activation() != current)
            return;
    }
}

void PowerActionList::OnActionComplete(IPowerAction &) {
    // Only the number of callbacks counts, not who sent them, so a child must report once per run.
    // With three actions, the first two callbacks raise the count to 1 and 2, and the third
    // completes the list.
    if (++completeCount >= actions.size())
        Complete();
}

void PowerActionList::DeactivateActions() {
    for (const auto &action : actions)
        action->Deactivate();
}

void PowerActionList::Deactivate() {
    // Asked before the base class's Deactivate, so that it sees the state in which the call found
    // the action.
    if (IsActive())
        DeactivateActions();
    PowerAction::Deactivate();
}

void PowerActionList::Dispose() {
    // Unlike in Deactivate, the children are reached whether or not the list is active.
    for (const auto &action : actions)
        action->Dispose();
    PowerAction::Dispose();
}

void PowerActionSequence::Start() {
    startedCount = 0;
    completeCount = 0;
    // Together with the reset in Stop, this keeps a new run from taking over steps of the last
    // one.
    steps.Reset();
    if (!actions.empty())
        ActivateNext();
}

void PowerActionSequence::Stop() {
    PowerActionList::Stop();
    steps.Reset();
}

void PowerActionSequence::ActivateNext() {
    // The step reads startedCount when it runs. With a count of 1, it disposes of actions[0],
    // activates actions[1] and leaves 2. The last action has no successor to do this and is left
    // to Dispose, which also reaches the earlier ones again, so an action must bear being disposed
    // of twice.
    steps.Next([this] {
        if (startedCount > 0)
            actions[startedCount - 1]->Dispose();
        // The count is raised before Activate is entered, so a callback from inside it already
        // finds the index of the next action.
        actions[startedCount++]->Activate(
            Power(), IPowerAction::CompletionCallback(this, &PowerActionSequence::OnActionComplete));
    });
}

void PowerActionSequence::OnActionComplete(IPowerAction &) {
    // With three actions, the first two callbacks each activate the next action, and the third
    // completes the sequence.
    if (++completeCount >= actions.size())
        Complete();
    else
        ActivateNext();
}

void RaceActionList::OnActionComplete(IPowerAction &) {
    // The first callback decides the race. All actions are deactivated, the winner included,
    // before the list reports that it is complete.
    DeactivateActions();
    Complete();
}

ConditionalRaceAction::ConditionalRaceAction(const ConditionalRaceActionListDefinition &definition)
    : PowerAction(definition) {
    for (const ActionConditionalDefinition &conditional : definition.conditions)
        conditions.push_back({conditional.conditionAction->CreatePowerAction(),
                              ConditionalActionDefinition::CreateAction(conditional.thenAction.Get())});
}

// Activates the conditions side by side. The first to complete wins, and only its "then" action is
// run.
void ConditionalRaceAction::Start() {
    isDecided = false;
    const uint32_t current = Activation();
    for (const Condition &entry : conditions) {
        entry.condition->Activate(Power(),
                                  IPowerAction::CompletionCallback(this, &ConditionalRaceAction::OnActionComplete));
        // A decided race can still be active in the same run, because the winner's "then" action
        // may be going on. Only isDecided tells the loop that no further condition may start.
        if (isDecided || !IsActive() || Activation() != current)
            return;
    }
}

void ConditionalRaceAction::OnActionComplete(IPowerAction &condition) {
    isDecided = true;
    IPowerAction *then = nullptr;
    // The winner is found by its address, so a condition must pass itself to the callback. If the
    // first of three conditions completes inside Activate, the other two are deactivated here
    // without ever having been activated in this run.
    for (const Condition &entry : conditions) {
        if (entry.condition.get() == &condition)
            then = entry.then.get();
        else
            entry.condition->Deactivate();
    }
    // Comes after the loop, so that the losing conditions are deactivated before the "then" action
    // begins. A winner without such an action completes the race at once.
    if (then)
        then->Activate(Power(), IPowerAction::CompletionCallback(this, &ConditionalRaceAction::OnThenComplete));
    else
        Complete();
}

void ConditionalRaceAction::Deactivate() {
    if (IsActive()) {
        // It isn't recorded which condition won, so all conditions and all "then" actions are
        // deactivated.
        for (const Condition &entry : conditions) {
            entry.condition->Deactivate();
            if (entry.then)
                entry.then->Deactivate();
        }
    }
    PowerAction::Deactivate();
}

void ConditionalRaceAction::Dispose() {
    for (const Condition &entry : conditions) {
        entry.condition->Dispose();
        if (entry.then)
            entry.then->Dispose();
    }
    PowerAction::Dispose();
}

// Turns an empty reference into a null action. Those who keep the result must test it before use,
// since a missing branch is allowed.
std::unique_ptr<IPowerAction> ConditionalActionDefinition::CreateAction(const PowerActionDefinition *definition) {
    return definition ? definition->CreatePowerAction() : nullptr;
}

ConditionalAction::ConditionalAction(const ConditionalActionDefinition &definition)
    : PowerAction(definition), onTrue(ConditionalActionDefinition::CreateAction(definition.onTrue.Get())),
      onFalse(ConditionalActionDefinition::CreateAction(definition.onFalse.Get())) {}

void ConditionalAction::Start() {
    // The condition is evaluated anew at each start, so a later run can take the other branch.
    // Both actions exist since the constructor, and a missing one completes this action at once.
    const auto &chosen = EvaluateCondition() ? onTrue : onFalse;
    if (chosen)
        chosen->Activate(Power(), IPowerAction::CompletionCallback(this, &ConditionalAction::OnActionComplete));
    else
        Complete();
}

void ConditionalAction::Deactivate() {
    // The chosen branch is not stored, so the call goes to both.
    for (const auto *action : {&onTrue, &onFalse}) {
        if (IsActive() && *action)
            (*action)->Deactivate();
    }
    PowerAction::Deactivate();
}

void ConditionalAction::Dispose() {
    for (const auto *action : {&onTrue, &onFalse}) {
        if (*action)
            (*action)->Dispose();
    }
    PowerAction::Dispose();
}

void OverridePowerAction::Start() {
    // The action is chosen at the first start and then kept, so a later start doesn't look for an
    // override again. The module's override goes first; the default is used if there is no module
    // or it has no action for the id.
    if (!activeAction) {
        if (const auto *overrides = GetPowerModule<OverrideModule>())
            activeAction = overrides->CreateOverrideActionInstance(definition.overrideId.Get());
        if (!activeAction)
            activeAction = ConditionalActionDefinition::CreateAction(definition.defaultAction.Get());
    }
    if (activeAction)
        return activeAction->Activate(Power(),
                                      IPowerAction::CompletionCallback(this, &OverridePowerAction::OnActionComplete));
    // With neither an override nor a default, the action logs an error and still completes, so
    // that a parent that waits for its callback can go on. The id itself may be missing, hence the
    // empty name.
    Services::GetLogger<OverridePowerAction>().Error(
        "Unable to find override action for: {0} and no default action defined",
        definition.overrideId ? definition.overrideId->Name() : std::string());
    Complete();
}

void OverridePowerAction::Deactivate() {
    if (IsActive() && activeAction)
        activeAction->Deactivate();
    PowerAction::Deactivate();
}

void OverridePowerAction::Dispose() {
    if (activeAction)
        activeAction->Dispose();
    PowerAction::Dispose();
}

std::unique_ptr<IPowerAction> PowerActionListDefinition::CreatePowerAction() const {
    return std::make_unique<PowerActionList>(*this);
}
void PowerActionListDefinition::Describe(TypeDescription<PowerActionListDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&PowerActionListDefinition::actions>();
}
DESCRIBED_TYPE(PowerActionListDefinition, "BoardPowers.PowerActionListDefinition")

std::unique_ptr<IPowerAction> PowerActionSequenceDefinition::CreatePowerAction() const {
    return std::make_unique<PowerActionSequence>(*this);
}
void PowerActionSequenceDefinition::Describe(TypeDescription<PowerActionSequenceDefinition> type) {
    // Adds no fields: the actions come from the description of the base definition.
    type.Base<PowerActionListDefinition>();
}
DESCRIBED_TYPE(PowerActionSequenceDefinition, "BoardPowers.PowerActionSequenceDefinition")

std::unique_ptr<IPowerAction> RaceActionListDefinition::CreatePowerAction() const {
    return std::make_unique<RaceActionList>(*this);
}
void RaceActionListDefinition::Describe(TypeDescription<RaceActionListDefinition> type) {
    type.Base<PowerActionListDefinition>();
}
DESCRIBED_TYPE(RaceActionListDefinition, "BoardPowers.RaceActionListDefinition")

void ActionConditionalDefinition::Describe(TypeDescription<ActionConditionalDefinition> type) {
    type.Fields<&ActionConditionalDefinition::conditionAction, &ActionConditionalDefinition::thenAction>();
}

std::unique_ptr<IPowerAction> ConditionalRaceActionListDefinition::CreatePowerAction() const {
    return std::make_unique<ConditionalRaceAction>(*this);
}
void ConditionalRaceActionListDefinition::Describe(TypeDescription<ConditionalRaceActionListDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&ConditionalRaceActionListDefinition::conditions>();
}
DESCRIBED_TYPE(ConditionalRaceActionListDefinition, "BoardPowers.ConditionalRaceActionListDefinition")

void ConditionalActionDefinition::Describe(TypeDescription<ConditionalActionDefinition> type) {
    // Either branch may be left empty, because CreateAction then gives a null action and Start
    // completes.
    type.Base<PowerActionDefinition>()
        .Fields<&ConditionalActionDefinition::onTrue, &ConditionalActionDefinition::onFalse>();
}

std::unique_ptr<IPowerAction> OverridePowerActionDefinition::CreatePowerAction() const {
    return std::make_unique<OverridePowerAction>(*this);
}
void OverridePowerActionDefinition::Describe(TypeDescription<OverridePowerActionDefinition> type) {
    type.Base<PowerActionDefinition>()
        .Fields<&OverridePowerActionDefinition::overrideId, &OverridePowerActionDefinition::defaultAction>();
}
DESCRIBED_TYPE(OverridePowerActionDefinition, "BoardPowers.OverridePowerActionDefinition")

}
