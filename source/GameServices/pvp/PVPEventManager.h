#pragma once

namespace gs::pvp {

// Events in which players compete with each other.
class PVPEventManager {
public:
    virtual ~PVPEventManager() = default;
};

}
