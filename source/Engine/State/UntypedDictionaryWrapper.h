#pragma once

#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Target.h"

#include <vector>

namespace gs::state {
struct StateEventArgs;
}

namespace Norvex {

// Typed access to one dictionary of the player's state; see UntypedDictionaryHelper. It changes the shared tree
// directly, and so do copies of the wrapper. After a change, call Client::Update.
class AbstractUntypedDictionaryWrapper {
public:
    AbstractUntypedDictionaryWrapper() = default;
    explicit AbstractUntypedDictionaryWrapper(const Dictionary &dictionary,
                                              const std::optional<std::string> &key = std::nullopt) {
        SetupDictionary(dictionary, key);
    }
    // Wraps the dictionary under the key, which is created if it is missing; without a key, the given dictionary
    // itself.
    void SetupDictionary(const Dictionary &dictionary, const std::optional<std::string> &key = std::nullopt) {
        dict = UntypedDictionaryHelper::GetDictionaryToWrap(dictionary, key);
    }

    const Dictionary &StateData() const { return dict; }

    template <typename T>
    T Get(std::string_view key, const std::type_identity_t<T> &defaultValue,
          bool setDefaultIfNotPresent = false) const {
        return UntypedDictionaryHelper::Get<T>(dict, key, defaultValue, setDefaultIfNotPresent);
    }
    template <typename T>
    T GetOrSetDefault(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return Get<T>(key, defaultValue, true);
    }
    void Set(std::string_view key, Value value) const { dict.Set(key, std::move(value)); }

    bool GetIntBool(std::string_view key, bool defaultValue, bool setDefaultIfNotPresent = false) const {
        return UntypedDictionaryHelper::GetIntBool(dict, key, defaultValue, setDefaultIfNotPresent);
    }
    void SetIntBool(std::string_view key, bool value) const { UntypedDictionaryHelper::SetIntBool(dict, key, value); }
    Dictionary GetSubDictionary(std::string_view key, bool createIfNotPresent) const {
        return UntypedDictionaryHelper::GetSubDictionary(dict, key, createIfNotPresent);
    }
    List GetList(std::string_view key, bool createIfNotPresent) const {
        return UntypedDictionaryHelper::GetList(dict, key, createIfNotPresent);
    }
    // Clears the dictionary, which stays in the tree.
    void ClearDictionary() const { dict.Clear(); }

protected:
    Dictionary dict = nullptr;
};

// The base class of small records within a component's state, such as the result of one level. They are passed by
// value.
class IStateWrapper : public AbstractUntypedDictionaryWrapper {
public:
    using AbstractUntypedDictionaryWrapper::AbstractUntypedDictionaryWrapper;

    const Foundation::Dictionary &Dictionary() const { return dict; }
    void SetDictionary(const Foundation::Dictionary &dictionary) { dict = dictionary; }
};

// An object that must be bound again when the player's state has been replaced.
class IStateDictionaryHolder {
public:
    virtual ~IStateDictionaryHolder() = default;
    virtual void UpdateStateDictionary(const Dictionary &state) = 0;
};

// Wraps the dictionary at a fixed path of the client's state, and follows it when the state is replaced.
class StateDictionaryWrapper : public AbstractUntypedDictionaryWrapper, public Target {
public:
    explicit StateDictionaryWrapper(std::vector<std::string> keys);

protected:
    virtual void OnUserStateChange() { SetupDictionary(); }

private:
    void SetupDictionary();

    const std::vector<std::string> keys;
};

// Gives access to the client's whole state.
class ClientState : public Target {
public:
    ClientState();

    const Foundation::Dictionary &Dictionary() const { return dictionary; }
    // Returns the dictionary at this path. Creates missing ones.
    Foundation::Dictionary GetSubDictionary(UntypedDictionaryHelper::KeyPath stateKeyPath) const {
        return UntypedDictionaryHelper::GetSubDictionary(dictionary, stateKeyPath, true);
    }
    Foundation::Dictionary GetSubDictionary(std::string_view stateKey) const {
        return UntypedDictionaryHelper::GetSubDictionary(dictionary, stateKey, true);
    }

private:
    void OnStateChange(const gs::state::StateEventArgs &args);

    Foundation::Dictionary dictionary;
};

}
