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

// One dictionary of the player's state that tells its listeners of every write. Handlers form a tree as the
// dictionaries do: each is bound to the dictionary under its key in that of its parent, or without a key to the
// parent's own. When the state is replaced, the tree is bound to the new one from the top down.
class StateHandler : public Observable, public IStateHandler {
public:
    static void Describe(TypeDescription<StateHandler> type);

    const std::optional<std::string> &Key() const override { return key; }
    void SetKey(std::string newKey) override { key = std::move(newKey); }

    void Setup(const Dictionary &parentState) override { LoadOrCreateDictionary(parentState); }
    void Reinitialize(const Dictionary &parentState) override;

    // The default stands for a missing key only. A value of another kind is a CastError; see ReadExactly.
    template <typename T>
    T GetValue(std::string_view valueKey, std::type_identity_t<T> defaultValue) const {
        const Value *value = state.Find(valueKey);
        if (!value)
            return defaultValue;
        if (std::optional<T> found = ReadExactly<T>(*value))
            return *std::move(found);
        throw CastError("The state holds another kind of value under " + std::string(valueKey));
    }
    // The value keeps its kind, so pass the one that it is read as.
    virtual void SetValue(std::string_view valueKey, Value value);
    virtual void SetValueDontNotify(std::string_view valueKey, Value value);

protected:
    // The bound dictionary is made where it is missing. Without a parent nothing changes.
    virtual void LoadOrCreateDictionary(const Dictionary &parentState);
    // For children: the parent announces their changes too.
    virtual void NotifyListenersCallback(Observable &) { NotifyListeners(); }

    Dictionary state = nullptr;
    std::vector<std::shared_ptr<StateHandler>> children;

private:
    std::optional<std::string> key;
};

// Makes state handlers. One without a key is bound to the given dictionary itself. The callback gets every change after
// the set-up.
class IStateHandlerFactory {
public:
    using Children = std::vector<std::shared_ptr<StateHandler>>;
    using Listener = Observable::Listener;

    virtual ~IStateHandlerFactory() = default;
    // A type that is no state handler is an ArgumentError.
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
