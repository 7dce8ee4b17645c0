#pragma once

#include "GameServices/di/DefaultInjector.h"

namespace gs::di {

// Makes the registry of a client from its descriptor. It has the default classes, which are replaced by those of the
// "platform" and the "version", and finally by the entries of "di".
class GSInjectorBuilder {
public:
    // The calling module, if there is one, is added to the descriptor's "assemblyPaths".
    static std::shared_ptr<DefaultInjector> Create(const Dictionary &descriptor, std::string_view callingAssembly = {});
    static std::shared_ptr<DefaultInjector> CreateInjector(const Dictionary &descriptor);
    static Dictionary CreateRegistry(const Dictionary &descriptor);
};

}
