#pragma once

namespace gs::skirmish {

// Short contests between players.
class SkirmishManager {
public:
    virtual ~SkirmishManager() = default;
};

}
