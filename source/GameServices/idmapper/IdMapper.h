#pragma once

namespace gs::idmapper {

// Finds the players behind social ids.
class IdMapper {
public:
    virtual ~IdMapper() = default;
};

}
