#pragma once

namespace Tarrowby {

class AbstractWorld;

class IIslandManager {
public:
    virtual ~IIslandManager() = default;
    // None until the first world has been built.
    virtual AbstractWorld *CurrentIsland() const = 0;
};

}
