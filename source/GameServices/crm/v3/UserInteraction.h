#pragma once

#include "Foundation/Value.h"

namespace gs::crm::v3 {

// Something that the player did with a campaign's popup, such as a "click".
struct UserInteraction {
    Dictionary ToObj() const { return {{"type", Type}, {"data", Data}, {"atEpochMs", AtEpochMs}}; }

    std::string Type;
    Dictionary Data = nullptr;
    int64_t AtEpochMs = 0;
};
// An action's own list, which its purchases share.
using UserInteractions = std::shared_ptr<std::vector<UserInteraction>>;

}
