#include "Engine/Services/Logging/LogContext.h"

#include "Engine/Services/Logging/ILogContextHandler.h"
#include "Engine/Services/Services.h"

#include <unistd.h>

namespace Norvex {

std::string CurrentLogContext() {
    // Services may only be used on the main thread.
    if (getpid() != gettid())
        return {};
    ILogContextHandler *handler = Services::Container().ResolveOpt<ILogContextHandler>();
    return handler ? handler->GetFullContext() : std::string();
}

}
