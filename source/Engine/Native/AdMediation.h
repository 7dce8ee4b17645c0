#pragma once

#include "Foundation/Signal.h"

namespace Norvex {

// What the native library that shows adverts tells the game.
class AdMediation {
public:
    static AdMediation &Current();

    // An advert that nobody asked for has covered the screen.
    Signal<AdMediation> OnInterstitialDisplayed;
    void AnnounceInterstitial() { OnInterstitialDisplayed.Raise(); }
};

}
