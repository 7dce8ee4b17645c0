#include "GameServices/system/PlatformOptions.h"

#include "Foundation/Format.h"

namespace gs::system {

std::string PlatformOptions::GetStore(STORE store) {
    constexpr std::string_view names[] = {STORE_IOS,     STORE_AMAZON,   STORE_SAMSUNG,
                                          STORE_ANDROID, STORE_EMULATOR, STORE_FACEBOOK};
    if (size_t(store) >= std::size(names))
        throw Error(Format("The store {0} doesn't exist", store));
    return std::string(names[size_t(store)]);
}

OptionalText PlatformOptions::GetOS(OS os) {
    constexpr std::string_view names[] = {OS_ANDROID, OS_IOS, OS_WEB};
    return size_t(os) < std::size(names) ? OptionalText(names[size_t(os)]) : std::nullopt;
}

}
