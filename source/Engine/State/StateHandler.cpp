/*
 * Binds handlers to their dictionaries in the player's state and passes a replaced state down the
 * tree. The factory creates a handler through the service container, then gives it its key, sets
 * it up and adds the listener, in that order, since the set-up needs the key.
 */
#include "Engine/State/StateHandler.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

void StateHandler::LoadOrCreateDictionary(const Dictionary &parentState) {
    if (!parentState)
        return;
    // The new dictionary is put into the parent, so that what the handler stores becomes part of
    // the parent's state. A null parent leaves the present binding as it is.
    if (key && !parentState.Has(*key))
        parentState.Set(*key, Dictionary());
    state = key ? parentState[*key].AsDictionary() : parentState;
}

void StateHandler::Reinitialize(const Dictionary &parentState) {
    // Checked first, because the next call creates the missing dictionary.
    if (key && parentState && !parentState.Has(*key))
        Services::GetLogger(Type::OfObject(*this)).Warn("Parent doesn't contain Key: {0}", *key);
    LoadOrCreateDictionary(parentState);
    // Children look up their dictionaries in `state`, so it must already be the new one. This
    // handler's own listeners come last and find the children rebound.
    for (const std::shared_ptr<StateHandler> &child : children)
        child->Reinitialize(state);
    NotifyListeners();
}

void StateHandler::SetValue(std::string_view valueKey, Value value) {
    SetValueDontNotify(valueKey, std::move(value));
    NotifyListeners();
}

void StateHandler::SetValueDontNotify(std::string_view valueKey, Value value) { state.Set(valueKey, std::move(value)); }

void StateHandler::Describe(TypeDescription<StateHandler> type) { type.Interface<IStateHandler>(); }
DESCRIBED_TYPE(StateHandler, "Norvex.State.StateHandler")

std::shared_ptr<StateHandler> StateHandlerFactory::Create(const Type &type, const Listener &initialCallback,
                                                          const Dictionary &parentState, const std::string &key) {
    if (!type.DerivesFrom(Type::Of<StateHandler>()))
        throw ArgumentError(Format("Invalid type '{0}' specified", type.Name()));
    const std::shared_ptr<StateHandler> handler = Services::Container().CreateInstance(type).As<StateHandler>();
    if (!key.empty())
        handler->SetKey(key);
    handler->Setup(parentState);
    if (initialCallback)
        handler->AddListener(initialCallback);
    return handler;
}

void StateHandlerFactory::Describe(TypeDescription<StateHandlerFactory> type) {
    type.Interface<IStateHandlerFactory>();
}
DESCRIBED_TYPE(StateHandlerFactory, "Norvex.State.StateHandlerFactory")

}
