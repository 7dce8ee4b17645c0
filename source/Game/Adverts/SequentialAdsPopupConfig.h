#pragma once

#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

struct SequentialAdsPopupConfig : Norvex::PopupConfig {
    using OnAdUnavailable = Action;
    using OnAdWatched = Delegate<void(bool success)>;

    SequentialAdsPopupConfig();
    static void Describe(TypeDescription<SequentialAdsPopupConfig> type);

    // Plays the next advert, and calls OnAdWatched when it has ended. If there is no advert, calls OnAdUnavailable at
    // once.
    Delegate<void(const OnAdUnavailable &, const OnAdWatched &)> OnPlayNextAd;
};

}
