/*
 * Carries the news that a goal is complete from a count up to the sets around it. An IntGoal
 * stores its new count, compares it with the target and calls Complete, which runs the callback
 * first and then informs the owning set. The set repeats this towards its own set once all its
 * members are complete.
 */
#include "MatchGame/Levels/Goal.h"

#include "MatchGame/Commands/Queue.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// The set pointer is left alone: a goal keeps its place in its own set and doesn't join that of
// the other goal.
Goal &Goal::operator=(const Goal &other) {
    onComplete.Clear();
    goalDefinition = other.goalDefinition;
    return *this;
}

void Goal::Complete(bool success) {
    onComplete.Invoke(success);
    if (set)
        set->OnChildComplete(success);
}

void Goal::OnChildComplete(bool success) {
    // With three goals, the first two completions normally end here and the third passes on its
    // own `success`.
    if (!IsComplete())
        return;
    Complete(success);
    Dispose();
}

void IntGoal::SetCount(int32_t value) {
    // An equal value isn't announced but is still stored, so a count that already equals its
    // target goes through Complete.
    if (value != count)
        onCountChanged.Raise(value);
    Store(value);
}

void IntGoal::SetCount(int32_t value, Queue &queue) {
    queue.Enqueue<ValueCommand<int32_t>>(InParallel, 0u, bindingKey, value);
    // The count changes at once, while views learn of it when the queue runs the command.
    Store(value);
}

void IntGoal::Store(int32_t value) {
    count = value;
    if (IsComplete())
        Complete(true);
}

void IntGoal::Describe(TypeDescription<IntGoal> type) {
    type.Fields<&IntGoal::count, &IntGoal::target, &IntGoal::bindingKey>();
}
DESCRIBED_TYPE(GoalDefinitionOf<IntGoal>, "MatchGame.IntGoalDefinition")

}
