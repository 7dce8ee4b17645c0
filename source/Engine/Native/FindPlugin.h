#pragma once

#include "Foundation/Types.h"

namespace Norvex {

// Creates an object of the native class that the interface names. Returns null if the program has no native side.
template <typename Plugin>
std::shared_ptr<Plugin> FindPlugin() {
    const Type *type = Type::Find(Plugin::ClassName);
    return type ? type->Create<Plugin>() : nullptr;
}

}
