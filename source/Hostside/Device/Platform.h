#pragma once

namespace Hostside {

// The platform that the program was built for. The game sees this host as an Android phone, so it always takes the
// phone's branch.
struct Platform {
    static constexpr bool IsWeb = false;
    static constexpr bool IsIOS = false;
    static constexpr bool IsIpad = false;
    static constexpr bool IsAndroid = true;
    static constexpr bool IsAmazon = false;
    static constexpr bool IsFlexion = false;
    static constexpr bool IsMobile = IsIOS || IsAndroid;
    static constexpr bool IsStandalone = false;
    static constexpr bool IsEditor = false;
    static constexpr bool IsEditorWindows = false;
    static constexpr bool IsEditorOSX = false;
};

}

using namespace Hostside;
