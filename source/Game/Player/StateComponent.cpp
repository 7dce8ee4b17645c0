/*
 * Finds a component's dictionary in the player's state, when it is constructed and on each later
 * Bind.
 */
#include "Game/Player/StateComponent.h"

#include "Engine/Services/Services.h"
#include "GameServices/Client.h"

namespace Tarrowby {

StateComponent::StateComponent(std::string key, std::optional<std::string> innerKey)
    : stateKey(std::move(key)), innerStateKey(std::move(innerKey)) {
    // A virtual call from here wouldn't reach a derived class's UpdateStateDictionary.
    Bind(Norvex::Services::Client()->State());
}
StateComponent::~StateComponent() = default;

void StateComponent::Bind(const Dictionary &state) {
    SetupDictionary(Norvex::UntypedDictionaryHelper::GetSubDictionary(state, stateKey, true), innerStateKey);
}

}
