#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::di {
class Injector;
}

namespace gs::bootstrap {

struct BootstrapEventArgs {
    bool IsSuccessful;
};

// Prepares a client that has just been built, and reports whether it may start.
class Bootstrap {
public:
    virtual ~Bootstrap() = default;

    virtual void Start(di::Injector &injector) = 0;
    // Raised once for each start.
    Signal<Bootstrap, const BootstrapEventArgs &> Completed;

protected:
    void OnCompleted(bool success) { Completed.Raise({success}); }
};

// A service that must finish a start-up of its own before the client is ready.
class BootstrapDependency {
public:
    virtual ~BootstrapDependency() = default;
    virtual void Bootstrap(Delegate<void(bool success)> callback) = 0;
};

// A service that adds a part to the server's bootstrap request, and gets a part of the answer.
class Bootstrappable {
public:
    virtual ~Bootstrappable() = default;

    virtual std::string_view BootstrapKey() const = 0;
    // Returns null if the service needs no answer.
    virtual Dictionary BootstrapRequest() = 0;
    virtual void OnBootstrap(const Dictionary &answer) = 0;
};

}
