#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

#include <memory>

namespace gs {

namespace configuration {
struct ConfigChangedArgs;
}
namespace currency {
class Wallet;
}
namespace persist {
class Persistence;
}

// What the game talks to: the one face of the game-services client.
class Client {
public:
    using ConfigChangedArgs = configuration::ConfigChangedArgs;

    virtual ~Client() = default;

    // The live configuration.
    virtual Dictionary Config() const = 0;
    // The arguments may be none. They are shared by all handlers.
    Signal<Client, Client &, const std::shared_ptr<ConfigChangedArgs> &> OnConfigChange;

    // The player's state, which everybody reads and changes in place; Update takes the changes up.
    virtual Dictionary State() const = 0;
    virtual void Update() = 0;
    // The state has been replaced, or changed by the backend.
    Signal<Client, Client &> OnStateChange;

    virtual currency::Wallet &Wallet() = 0;
    virtual persist::Persistence &Persistence() = 0;
    // Goes along with every request to the backend, in place of an earlier value of that name.
    virtual void SetIdentifier(std::string_view name, const Value &value) = 0;

protected:
    // For those who implement it.
    void RaiseConfigChange(const std::shared_ptr<ConfigChangedArgs> &args) { OnConfigChange.Raise(*this, args); }
    void RaiseStateChange() { OnStateChange.Raise(*this); }
};

}
