#include "MatchGame/Levels/Goal.h"

#include "MatchGame/Commands/Queue.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void IntGoal::SetCount(int32_t value) {
    if (value != count)
        onCountChanged.Raise(value);
    Store(value);
}

void IntGoal::SetCount(int32_t value, Queue &queue) {
    queue.Enqueue<ValueCommand<int32_t>>(InParallel, 0u, bindingKey, value);
    Store(value);
}

void IntGoal::Store(int32_t value) {
    count = value;
    if (IsComplete())
        onComplete.Invoke(true);
}

void IntGoal::Describe(TypeDescription<IntGoal> type) {
    type.Field<&IntGoal::count>("count").Field<&IntGoal::target>("target").Field<&IntGoal::bindingKey>("bindingKey");
}
DESCRIBED_TYPE(GoalDefinitionOf<IntGoal>, "MatchGame.IntGoalDefinition")

}
