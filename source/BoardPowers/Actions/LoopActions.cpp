/*
 * Repeats a child action, with subclasses that change only the number of passes or the test for
 * the end. Activate reads the number, Start activates the child, and the child's completion leads
 * to OnActionComplete, which asks IsDone and then completes the loop or starts the next pass. As
 * the test follows the pass, the child runs at least once.
 */
#include "BoardPowers/Actions/LoopActions.h"

#include "BoardPowers/Modules/ChargingModule.h"
#include "BoardPowers/Modules/GridKeysModule.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace BoardPowers {

// The definition must have its action set, since the child is created here together with the loop.
ForLoopAction::ForLoopAction(const ForLoopActionDefinition &definition)
    : PowerAction(definition), action(definition.action->CreatePowerAction()), loopCount(definition.loopCount) {}

void ForLoopAction::Activate(IActionablePower &power, const CompletionCallback &onComplete) {
    // Must come before the base call, which may run the whole loop before it returns. The power is
    // passed along because Power() isn't set for this activation yet.
    passesLeft = LoopCount(power);
    PowerAction::Activate(power, onComplete);
}

void ForLoopAction::Start() {
    // A child that completes at once leads back here before its Activate has returned, so passes
    // go through the StepDriver. If that reports a loop that never waits, the power is ended.
    const bool isBounded =
        steps.Next([this] { action->Activate(Power(), CompletionCallback(this, &ForLoopAction::OnActionComplete)); });
    if (isBounded)
        return;
    Norvex::Services::GetLogger<ForLoopAction>().Error("The loop {0} of the power {1} never waits", Name(),
                                                       Power().Name());
    Power().End();
}

void ForLoopAction::OnActionComplete(IPowerAction &) {
    if (IsDone())
        Complete();
    else if (!TryDelay())
        Start();
}

// Changes the count, so it must be called once per pass. From 3 it goes to 2, 1 and 0, and the
// third call returns true. A start of 0 ends after one pass; without the max it would become -1
// and count as endless.
bool ForLoopAction::IsDone() {
    if (passesLeft < 0)
        return false;
    passesLeft = std::max(0, passesLeft - 1);
    return passesLeft == 0;
}

void ForLoopAction::Deactivate() {
    // Checked first, because the base call clears the active state. Between passes the child is
    // already inactive.
    if (IsActive())
        action->Deactivate();
    PowerAction::Deactivate();
}

void ForLoopAction::Dispose() {
    // Not tied to IsActive, since an idle child may also keep things for its next start.
    action->Dispose();
    PowerAction::Dispose();
}

// Read once per activation: with three cells there are three passes, even if the first consumes
// them all. An empty list still gives one.
int32_t ForGridKeysLoopAction::LoopCount(const IActionablePower &power) const {
    const auto *keys = power.Modules().GetModule<GridKeysModule>();
    return keys ? keys->Count() : 0;
}

// Replaces the countdown, so the child itself must move the iterator on, for instance with a
// NextGridKeyAction, or end the iteration.
bool WhileIteratorValidAction::IsDone() {
    const auto *keys = GetPowerModule<GridKeysModule>();
    return !keys || !keys->ActiveIterator() || !keys->ActiveIterator()->IsValid();
}

bool ChargeNotFullAction::IsDone() {
    const auto *charging = GetPowerModule<ChargingModule>();
    return charging && charging->IsFull();
}

std::unique_ptr<IPowerAction> ForLoopActionDefinition::CreatePowerAction() const {
    return std::make_unique<ForLoopAction>(*this);
}
void ForLoopActionDefinition::Describe(TypeDescription<ForLoopActionDefinition> type) {
    type.Base<PowerActionDefinition>().Fields<&ForLoopActionDefinition::action, &ForLoopActionDefinition::loopCount>();
}
DESCRIBED_TYPE(ForLoopActionDefinition, "BoardPowers.ForLoopActionDefinition")

std::unique_ptr<IPowerAction> ForGridKeysLoopPowerActionDefinition::CreatePowerAction() const {
    return std::make_unique<ForGridKeysLoopAction>(*this);
}
void ForGridKeysLoopPowerActionDefinition::Describe(TypeDescription<ForGridKeysLoopPowerActionDefinition> type) {
    type.Base<ForLoopActionDefinition>();
}
DESCRIBED_TYPE(ForGridKeysLoopPowerActionDefinition, "BoardPowers.ForGridKeysLoopPowerActionDefinition")

std::unique_ptr<IPowerAction> WhileIteratorValidActionDefinition::CreatePowerAction() const {
    return std::make_unique<WhileIteratorValidAction>(*this);
}
// loopCount can still be set through the base, but the overridden IsDone never looks at it.
void WhileIteratorValidActionDefinition::Describe(TypeDescription<WhileIteratorValidActionDefinition> type) {
    type.Base<ForLoopActionDefinition>();
}
DESCRIBED_TYPE(WhileIteratorValidActionDefinition, "BoardPowers.WhileIteratorValidActionDefinition")

std::unique_ptr<IPowerAction> ChargeNotFullActionDefinition::CreatePowerAction() const {
    return std::make_unique<ChargeNotFullAction>(*this);
}
void ChargeNotFullActionDefinition::Describe(TypeDescription<ChargeNotFullActionDefinition> type) {
    type.Base<ForLoopActionDefinition>();
}
DESCRIBED_TYPE(ChargeNotFullActionDefinition, "BoardPowers.ChargeNotFullActionDefinition")

}
