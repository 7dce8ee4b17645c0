#pragma once

namespace gs::crm::v3::id {

// Says by which id the campaigns know the player.
class UserIdResolver {
public:
    virtual ~UserIdResolver() = default;
};

}
