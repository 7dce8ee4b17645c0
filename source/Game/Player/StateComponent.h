#pragma once

#include "Game/Player/StoredKey.h"

#include "Engine/State/UntypedDictionaryWrapper.h"

// A component is one part of what the game remembers of the player. To add one, derive it from StateComponent, with a
// line for each of its keys (StoredKey.h), and add it to the list in UserComponents.cpp:
//
//     class Visits final : public StateComponent {
//     public:
//         Visits() : StateComponent("visits") {}
//         STORED_KEY(Count, "count", int32_t, 0, WriteBack);
//     };
//
// OtherDevice.h tells how the values of two devices are merged, and when a component needs a line in a table there.
//
// A component's life has three steps:
// 1. The constructor. The User can be resolved, but has only the components that stand earlier in the list. Don't ask
//    for a service that needs later ones. Event handlers that are added here run in the order of the list.
// 2. Initialize, once all components exist: for whatever needs other components, services or overridden functions.
// 3. UpdateStateDictionary, at the end of each frame in which the backend has changed or replaced the state. Every
//    StateComponent's `dict`, its part of the state, is the new one by then. Override the function to drop or renew
//    whatever else holds parts of the old state, such as records and caches. After all components come the User's
//    validation, then FinishUserStateChangeEvent.
namespace Tarrowby {

// A component of the User. Those without a dictionary of their own derive directly from this class.
class IUserComponent : public Norvex::IStateDictionaryHolder {
public:
    virtual void Initialize() {}
    void UpdateStateDictionary(const Dictionary &) override {}
};

// A view onto the dictionary under one key of the player's state. The dictionary is created if the key is missing or
// holds something else.
class StateComponent : public IUserComponent, public Norvex::AbstractUntypedDictionaryWrapper, public Target {
public:
    ~StateComponent() override;

    // Only finds the component's dictionary in this state, and keeps it as `dict`. UpdateStateDictionary may do more.
    void Bind(const Dictionary &state);
    void UpdateStateDictionary(const Dictionary &state) override { Bind(state); }

protected:
    // Wraps the dictionary at state[key], or at state[key][innerKey] if there is an inner key.
    explicit StateComponent(std::string key, std::optional<std::string> innerKey = std::nullopt);

private:
    const std::string stateKey;
    const std::optional<std::string> innerStateKey;
};

}
