#pragma once

#include "CommonSdk/Executor/Future.h"
#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

#include <memory>
#include <source_location>

namespace gs {

class Client;
namespace di {
class DefaultInjector;
}

// Starts game-services clients, and finds them by their identifiers. Several may run at once; the default one has no
// identifier. All functions but Debug are for the main thread.
class GS {
public:
    static constexpr std::string_view NULL_KEY = "#null#";

    // Builds the client from a copy of the descriptor. Throws an APIError if the descriptor is wrong. The callback is
    // called in a later frame, after the bootstrap. If the bootstrap has failed, the client no longer exists then.
    static void Init(const Dictionary &descriptor, const Action &callback, const OptionalText &identifier = {},
                     const std::source_location &caller = std::source_location::current());

    // Builds the client for callers that have started the common library. The future says whether the client has
    // started; if so, the common context has its "clientId". The descriptor must have a table "di", to which a
    // UserIdResolver is added.
    static Kelvane::CommonSdk::FuturePtr<bool>
    Init(const Dictionary &descriptor, const OptionalText &identifier,
         const std::source_location &caller = std::source_location::current());

    // Returns the default client. Throws an APIError if there is none.
    static Client &Api();
    // Returns null if there is no such client. The pointer keeps the client's services in memory, even after a reset.
    static std::shared_ptr<Client> GetAPI(const OptionalText &identifier = {});
    // The injector with the client's services, for tests and tools.
    static std::shared_ptr<di::DefaultInjector> GetInjector(const OptionalText &identifier = {});

    // Disposes of all clients, or of the given one. Callbacks of a client may call this, too, as clients are only freed
    // a frame later.
    static void Reset();
    static void Reset(const OptionalText &identifier);
    // A Reset that also forgets the debug flags.
    static void ResetStatics();

    // Sets a flag for the clients that start afterwards, and returns its former value.
    static Value Debug(std::string_view flag, const Value &value);

    // Does the steps of Init, except creating the Client and registering it.
    static std::shared_ptr<di::DefaultInjector> CreateAPI(const Dictionary &descriptor,
                                                          std::string_view callingAssembly, const Action &callback,
                                                          const OptionalText &identifier);
    static void Setup(di::DefaultInjector &injector, const Dictionary &startupInfo);
    static void Bootstrap(const Action &callback, di::DefaultInjector &injector, const OptionalText &identifier);
};

}
