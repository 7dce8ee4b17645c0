#pragma once

#include "Foundation/Types.h"

namespace gs::friends {

// The player's friends. It is described, since its name in the registry cannot be that of a namespace.
class FriendManager {
public:
    virtual ~FriendManager() = default;
    static void Describe(TypeDescription<FriendManager> type);
};

}
