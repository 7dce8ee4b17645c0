/*
 * Runs operations over the whole list of segment variables and ties them to the player's state and
 * the client. Each variable handles its own value; the functions here loop over segmentedVars and
 * leave shared steps, such as Update() or ApplyChanges(), until after the loop. Saved overrides
 * and the sticky flag live in the player's Segmentation component.
 */
#include "Game/Player/Segmentation/StateSegmentationManager.h"

#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Player/Segmentation/Segmentation.h"
#include "Game/Player/User.h"

#include "Engine/Services/BlockadeService.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Tarrowby {

User &StateSegmentationManager::User() { return *Norvex::ServiceRef<Tarrowby::User>(); }

void StateSegmentationManager::WhenUserStateReady(Action action) {
    Norvex::Services::Blockade()->WhenNotBlocked(int(GameSpecificBlockadeType::UserInitialized), std::move(action));
}

// The order matters: InitDebugValues() switches overrides off, so it must come before the saved
// ones are pulled, and the push comes last so that it can send them.
void StateSegmentationManager::Initialize() {
    InitDebugValues();
    TryPullVariableDebugValuesFromState();
    PushAllVariables();
}

void StateSegmentationManager::PushAllVariables() {
    for (ISegmentedVar *variable : segmentedVars)
        variable->PushValue();
    Norvex::Services::Client()->Update();
}

Dictionary StateSegmentationManager::GemContext() const {
    const Dictionary context;
    for (const ISegmentedVar *variable : segmentedVars)
        variable->AddValueToContext(context);
    return context;
}

void StateSegmentationManager::InitDebugValues() {
    for (ISegmentedVar *variable : segmentedVars)
        variable->InitDebugValue();
}

void StateSegmentationManager::EnableAllDebug() {
    for (ISegmentedVar *variable : segmentedVars)
        variable->EnableDebug();
}

void StateSegmentationManager::ResetDebugValues() {
    for (ISegmentedVar *variable : segmentedVars)
        variable->ResetDebugValue(false);
    User().ApplyChanges();
}

void StateSegmentationManager::TryPullVariableDebugValuesFromState() {
    for (ISegmentedVar *variable : segmentedVars)
        variable->TryPullDebugValueFromState();
}

// Saves only variables whose override is enabled, and doesn't look at the sticky flag, so the
// caller has to.
void StateSegmentationManager::TryPushVariableDebugValuesToState() {
    for (ISegmentedVar *variable : segmentedVars)
        variable->TryPushDebugValueToState();
    User().ApplyChanges();
}

bool StateSegmentationManager::StickyDebugValuesEnabled() const {
    return User().GetComponent<Segmentation>()->StickyOverridesEnabled();
}

void StateSegmentationManager::SetStickyDebugValuesEnabled(bool isEnabled) {
    const Segmentation &stored = *User().GetComponent<Segmentation>();
    stored.SetStickyOverridesEnabled(isEnabled);
    // The flag set above is saved by the ApplyChanges() at the end of this push.
    if (isEnabled)
        return TryPushVariableDebugValuesToState();
    // Only the saved entries go; the variables keep their DebugEnabled and DebugValue.
    stored.DebugOverrides().Clear();
    User().ApplyChanges();
}

void StateSegmentationManager::Describe(TypeDescription<StateSegmentationManager> type) { type.Constructor<>(); }
DESCRIBED_TYPE(StateSegmentationManager, "Tarrowby.StateSegmentationManager")

}
