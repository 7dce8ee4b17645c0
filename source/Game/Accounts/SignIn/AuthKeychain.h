#pragma once

#include <string_view>

namespace Tarrowby {

// The guest's id in the keychain of the platform. This platform has none: the guest is named by the device's
// identifier, which outlasts an installation by itself.
struct AuthKeychain {
    static void SetGuestId(std::string_view) {}
};

}
