#pragma once

#include "Foundation/Signal.h"

#include <optional>

namespace Norvex {

// What the native library that shows adverts tells the game, and is told by it.
class AdMediation {
public:
    static AdMediation &Current();

    // An advert that nobody asked for has covered the screen.
    Signal<AdMediation> OnInterstitialDisplayed;
    void AnnounceInterstitial() { OnInterstitialDisplayed.Raise(); }

    // To tracking. Until the game says, the library goes by what it has kept.
    std::optional<bool> hasUserConsent;
};

}
