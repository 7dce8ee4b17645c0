#pragma once

#include <cstdint>

namespace Tarrowby {

// Tells whether the player has edited his profile or seen the guides to it.
class IUserIcon {
public:
    virtual ~IUserIcon() = default;
    virtual bool HasEditedProfile() const = 0;
    virtual bool HasSeenFTUE() const = 0;
    // In Unix milliseconds.
    virtual int64_t WelcomeLastSeenTimestamp() const = 0;
};

}
