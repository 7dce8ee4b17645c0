#pragma once

#include "GameServices/OptionalText.h"

namespace gs::system {

// The app stores and operating systems, with their names as text.
class PlatformOptions {
public:
    enum class STORE { IOS, AMAZON, SAMSUNG, ANDROID, EMULATOR, FACEBOOK };
    enum class OS { ANDROID, IOS, WEB };

    static constexpr std::string_view STORE_IOS = "ios";
    static constexpr std::string_view STORE_AMAZON = "amazon";
    static constexpr std::string_view STORE_SAMSUNG = "samsung";
    static constexpr std::string_view STORE_ANDROID = "android";
    static constexpr std::string_view STORE_EMULATOR = "emulator";
    static constexpr std::string_view STORE_FACEBOOK = "facebook";
    static constexpr std::string_view OS_ANDROID = "android";
    static constexpr std::string_view OS_IOS = "ios";
    static constexpr std::string_view OS_WEB = "web";

    // GetStore and GetOS throw an Error for an unknown value.
    static std::string GetStore(STORE store);
    static OptionalText GetOS(OS os);
};

}
