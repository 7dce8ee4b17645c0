#pragma once

namespace gs::id {

// The accounts that belong to the player.
class IdentityManager {
public:
    virtual ~IdentityManager() = default;
};

}
