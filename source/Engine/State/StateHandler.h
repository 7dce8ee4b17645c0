#pragma once

#include "Engine/State/UntypedDictionaryHelper.h"
#include "Engine/Utilities/Observable.h"
#include "Foundation/Types.h"

#include <memory>
#include <vector>

namespace Norvex {

class IStateHandler {
public:
    virtual ~IStateHandler() = default;
    virtual const std::optional<std::string> &Key() const = 0;
    virtual void SetKey(std::string key) = 0;
    virtual void Setup(const Dictionary &parentState) = 0;
    virtual void Reinitialize(const Dictionary &parentState) = 0;
};

// Gives access to one dictionary of the player's state, and notifies listeners of its changes. Handlers form a tree:
// each has the dictionary under its key in the parent's dictionary, or without a key the parent's dictionary itself.
// When the state is replaced, all handlers change to the new one.
class StateHandler : public Observable, public IStateHandler {
public:
    static void Describe(TypeDescription<StateHandler> type);

    const std::optional<std::string> &Key() const override { return key; }
    void SetKey(std::string newKey) override { key = std::move(newKey); }

    void Setup(const Dictionary &parentState) override { LoadOrCreateDictionary(parentState); }
    void Reinitialize(const Dictionary &parentState) override;

    // Returns the default only if the key is missing. Throws a CastError for a value of another type; see ReadExactly.
    template <typename T>
    T GetValue(std::string_view valueKey, std::type_identity_t<T> defaultValue) const {
        const Value *value = state.Find(valueKey);
        if (!value)
            return defaultValue;
        if (std::optional<T> found = ReadExactly<T>(*value))
            return *std::move(found);
        throw CastError("The state holds another kind of value under " + std::string(valueKey));
    }
    // Stores the value with its type, which must be the one that GetValue asks for.
    virtual void SetValue(std::string_view valueKey, Value value);
    virtual void SetValueDontNotify(std::string_view valueKey, Value value);

protected:
    // Binds the handler, and creates its dictionary if it is missing. Does nothing if the parent's state is null.
    virtual void LoadOrCreateDictionary(const Dictionary &parentState);
    // Add this as a listener to child handlers, so that their changes are announced here, too.
    virtual void NotifyListenersCallback(Observable &) { NotifyListeners(); }

    Dictionary state = nullptr;
    std::vector<std::shared_ptr<StateHandler>> children;

private:
    std::optional<std::string> key;
};

// Creates state handlers. A handler without a key is bound to the given dictionary itself. The callback is called for
// every change after the set-up.
class IStateHandlerFactory {
public:
    using Children = std::vector<std::shared_ptr<StateHandler>>;
    using Listener = Observable::Listener;

    virtual ~IStateHandlerFactory() = default;
    // Throws an ArgumentError if the type is no state handler.
    virtual std::shared_ptr<StateHandler> Create(const Type &type, const Listener &initialCallback = {},
                                                 const Dictionary &parentState = nullptr,
                                                 const std::string &key = {}) = 0;

    template <std::derived_from<StateHandler> T>
    std::shared_ptr<T> Create(const Listener &initialCallback = {}, const Dictionary &parentState = nullptr,
                              const std::string &key = {}) {
        return std::static_pointer_cast<T>(Create(Type::Of<T>(), initialCallback, parentState, key));
    }
    template <std::derived_from<StateHandler> T>
    std::shared_ptr<T> CreateAndRegisterAsChild(Children &children, const Listener &initialCallback = {},
                                                const Dictionary &parentState = nullptr, const std::string &key = {}) {
        const std::shared_ptr<T> child = Create<T>(initialCallback, parentState, key);
        children.push_back(child);
        return child;
    }
};

class StateHandlerFactory : public IStateHandlerFactory {
public:
    static void Describe(TypeDescription<StateHandlerFactory> type);

    using IStateHandlerFactory::Create;
    std::shared_ptr<StateHandler> Create(const Type &type, const Listener &initialCallback,
                                         const Dictionary &parentState, const std::string &key) override;
};

}
