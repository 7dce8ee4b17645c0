#pragma once

#include "GameServices/data/Data.h"

namespace gs::crm::v3 {

// Something that the player did with a campaign's popup, such as a "click".
struct UserInteraction {
    Dictionary ToObj() const { return {{"type", Type}, {"data", Data}, {"atEpochMs", AtEpochMs}}; }
    static UserInteraction FromObj(const Dictionary &stored) {
        return {data::Data::Get<std::string>(stored, "type"), data::Data::Get<Dictionary>(stored, "data"),
                data::Data::Get<int64_t>(stored, "atEpochMs")};
    }

    std::string Type;
    Dictionary Data = nullptr;
    int64_t AtEpochMs = 0;
};
// What the player did with one action of a campaign. The action and its pending purchases share this list.
using UserInteractions = std::shared_ptr<std::vector<UserInteraction>>;

}
