#pragma once

namespace Hostside {

// The screen does not go to sleep as long as such an object exists.
class KeepAwake {
public:
    KeepAwake();
    ~KeepAwake();
    KeepAwake(const KeepAwake &) = delete;
    KeepAwake &operator=(const KeepAwake &) = delete;

private:
    const bool couldSleep;
};

}

using namespace Hostside;
