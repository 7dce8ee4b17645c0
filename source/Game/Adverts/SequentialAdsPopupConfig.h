#pragma once

#include "Engine/UI/Screens/Popup.h"

namespace Tarrowby {

// Offers the next advert of a row.
struct SequentialAdsPopupConfig : Norvex::PopupConfig {
    using OnAdUnavailable = Action;
    using OnAdWatched = Delegate<void(bool success)>;

    SequentialAdsPopupConfig();
    static void Describe(TypeDescription<SequentialAdsPopupConfig> type);

    // Calls OnAdUnavailable at once if there is no advert, otherwise OnAdWatched when the advert has ended.
    Delegate<void(const OnAdUnavailable &, const OnAdWatched &)> OnPlayNextAd;
};

}
