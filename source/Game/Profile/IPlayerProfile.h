#pragma once

#include <cstdint>

namespace Tarrowby {

// What the player's state says of the profile.
class IUserIcon {
public:
    virtual ~IUserIcon() = default;
    virtual bool HasEditedProfile() const = 0;
    virtual bool HasSeenFTUE() const = 0;
    // In Unix milliseconds.
    virtual int64_t WelcomeLastSeenTimestamp() const = 0;
};

}
