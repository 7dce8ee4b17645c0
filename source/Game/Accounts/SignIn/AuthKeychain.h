#pragma once

#include <string_view>

namespace Tarrowby {

// Does nothing, as this platform has no keychain to keep the guest's id in. The guest is named by the device's
// identifier, which outlasts an installation by itself.
struct AuthKeychain {
    static void SetGuestId(std::string_view) {}
};

}
