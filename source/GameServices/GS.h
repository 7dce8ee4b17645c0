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

// Starts the game-services client and finds it again. Several may live side by side, each under an identifier; the one
// without any is the default one. All but Debug is for the main thread.
class GS {
public:
    static constexpr std::string_view NULL_KEY = "#null#";

    // Builds the client from a copy of the descriptor; what is wrong with that is an APIError. The callback comes in a
    // later frame, after the bootstrap. If that has failed, the client is gone by then.
    static void Init(const Dictionary &descriptor, const Action &callback, const OptionalText &identifier = {},
                     const std::source_location &caller = std::source_location::current());

    // The same for the libraries that start after it, once the common library runs. The descriptor must have "di". The
    // future says whether the client has come up; then the common context knows its "clientId".
    static Kelvane::CommonSdk::FuturePtr<bool>
    Init(const Dictionary &descriptor, const OptionalText &identifier,
         const std::source_location &caller = std::source_location::current());

    // The default client; without one, an APIError.
    static Client &Api();
    // Or none. Who holds it keeps the memory of its services, also after a reset.
    static std::shared_ptr<Client> GetAPI(const OptionalText &identifier = {});
    // The services behind it, for tests and tools.
    static std::shared_ptr<di::DefaultInjector> GetInjector(const OptionalText &identifier = {});

    // Disposes of every client, or of one. It may be called from their own callbacks: they are freed a frame later.
    static void Reset();
    static void Reset(const OptionalText &identifier);
    // Also forgets the debug flags.
    static void ResetStatics();

    // Sets a flag for the clients that start afterwards, and returns what it was.
    static Value Debug(std::string_view flag, const Value &value);

    // The steps of Init, short of making the facade and registering the client.
    static std::shared_ptr<di::DefaultInjector> CreateAPI(const Dictionary &descriptor,
                                                          std::string_view callingAssembly, const Action &callback,
                                                          const OptionalText &identifier);
    static void Setup(di::DefaultInjector &injector, const Dictionary &startupInfo);
    static void Bootstrap(const Action &callback, di::DefaultInjector &injector, const OptionalText &identifier);
};

}
