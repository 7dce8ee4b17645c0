#pragma once

namespace gs::display {

// How players are shown to each other.
class DisplayManager {
public:
    virtual ~DisplayManager() = default;
};

}
