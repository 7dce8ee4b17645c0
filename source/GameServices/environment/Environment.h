#pragma once

#include "Foundation/Value.h"

namespace gs::environment {

// What the client was started with.
class Environment {
public:
    virtual ~Environment() = default;
    virtual const Dictionary &StartupInfo() const = 0;
};

}
