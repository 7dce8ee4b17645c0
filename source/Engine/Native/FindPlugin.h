#pragma once

#include "Foundation/Types.h"

namespace Norvex {

// A new object of the phone's class that the interface names; none where the program has no native side.
template <typename Plugin>
std::shared_ptr<Plugin> FindPlugin() {
    const Type *type = Type::Find(Plugin::ClassName);
    return type ? type->Create<Plugin>() : nullptr;
}

}
