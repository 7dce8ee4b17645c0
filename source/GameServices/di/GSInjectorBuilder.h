#pragma once

#include "GameServices/di/DefaultInjector.h"

namespace gs::di {

// Makes the injector of a client from its descriptor. The services have the default classes for the descriptor's
// "platform" and "version", unless its "di" names others.
class GSInjectorBuilder {
public:
    // The calling module, if there is one, is added to the descriptor's "assemblyPaths".
    static std::shared_ptr<DefaultInjector> Create(const Dictionary &descriptor, std::string_view callingAssembly = {});
    static std::shared_ptr<DefaultInjector> CreateInjector(const Dictionary &descriptor);
    static Dictionary CreateRegistry(const Dictionary &descriptor);
};

}
