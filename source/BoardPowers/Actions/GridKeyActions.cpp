/*
 * Lets a power's tree walk through its list of cells, sort it and shorten it. The list belongs to
 * GridKeysModule; the begin action lends the module its own iterator, and the next action moves
 * whichever iterator the module reports as active. Without the module the actions do nothing but
 * still complete, so that the tree goes on.
 */
#include "BoardPowers/Actions/GridKeyActions.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

// The direction is chosen once, and the same iterator serves every activation. It belongs to the
// action and not to a single start, because the iteration goes on after Start has completed.
BeginGridKeyIterationAction::BeginGridKeyIterationAction(const BeginGridKeyIterationActionDefinition &definition)
    : PowerAction(definition), iterator(definition.reverse ? std::make_unique<GridKeysModule::ReverseIterator>()
                                                           : std::make_unique<GridKeysModule::Iterator>()) {}

void BeginGridKeyIterationAction::Start() {
    if (auto *keys = GetPowerModule<GridKeysModule>())
        keys->BeginIteration(*iterator);
    Complete();
}

void NextGridKeyAction::Start() {
    const auto *keys = GetPowerModule<GridKeysModule>();
    // Outside an iteration there is nothing to move, and the action just completes.
    if (keys && keys->ActiveIterator())
        keys->ActiveIterator()->Next();
    Complete();
}

void EndGridKeyIterationAction::Start() {
    if (auto *keys = GetPowerModule<GridKeysModule>())
        keys->EndIteration();
    Complete();
}

void SortGridKeysAction::Start() {
    // Larger x comes first, then larger y: (1,7), (2,1), (2,5) becomes (2,5), (2,1), (1,7). The
    // comparison must stay strict, as sorting needs equal cells to be neither before nor after
    // each other.
    if (auto *keys = GetPowerModule<GridKeysModule>())
        keys->Sort([](const Vector2Int &a, const Vector2Int &b) { return std::pair(a.x, a.y) > std::pair(b.x, b.y); });
    Complete();
}

void ConsumeGridKeysAction::Start() {
    // Which cells go depends on the order at this moment. After a sort, a count of 1 removes the
    // rightmost cell with the largest y.
    if (auto *keys = GetPowerModule<GridKeysModule>())
        keys->Consume(definition.count);
    Complete();
}

std::unique_ptr<IPowerAction> BeginGridKeyIterationActionDefinition::CreatePowerAction() const {
    return std::make_unique<BeginGridKeyIterationAction>(*this);
}
void BeginGridKeyIterationActionDefinition::Describe(TypeDescription<BeginGridKeyIterationActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&BeginGridKeyIterationActionDefinition::reverse>();
}
DESCRIBED_TYPE(BeginGridKeyIterationActionDefinition, "BoardPowers.BeginGridKeyIterationActionDefinition")

DESCRIBED_TYPE(PlainPowerActionDefinition<NextGridKeyAction>, "BoardPowers.NextGridKeyActionDefinition")
DESCRIBED_TYPE(PlainPowerActionDefinition<EndGridKeyIterationAction>, "BoardPowers.EndGridKeyIterationActionDefinition")

std::unique_ptr<IPowerAction> SortGridKeysActionDefinition::CreatePowerAction() const {
    return std::make_unique<SortGridKeysAction>(*this);
}
void SortGridKeysActionDefinition::Describe(TypeDescription<SortGridKeysActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&SortGridKeysActionDefinition::count>();
}
DESCRIBED_TYPE(SortGridKeysActionDefinition, "BoardPowers.SortGridKeysActionDefinition")

std::unique_ptr<IPowerAction> ConsumeGridKeysActionDefinition::CreatePowerAction() const {
    // The action reads count through a reference at each start, so this definition must outlive
    // it. The sort action keeps no such reference.
    return std::make_unique<ConsumeGridKeysAction>(*this);
}
void ConsumeGridKeysActionDefinition::Describe(TypeDescription<ConsumeGridKeysActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&ConsumeGridKeysActionDefinition::count>();
}
DESCRIBED_TYPE(ConsumeGridKeysActionDefinition, "BoardPowers.ConsumeGridKeysActionDefinition")

}
