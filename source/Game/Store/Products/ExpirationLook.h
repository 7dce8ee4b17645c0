#pragma once

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct RemainingOffer;

// How a tile or a row of the store shows that it sells only for a while. Any of the parts may be missing.
class ExpirationLook {
protected:
    void ShowTimeLeft(int64_t seconds) const;
    bool IsCloseToEnd(const RemainingOffer &offer) const;
    void ShowCloseToEnd(bool isClose) const;
    // Like ShowCloseToEnd, but without the border.
    void ShowClockCloseToEnd(bool isClose) const;

    template <typename Self>
    static void DescribeExpiration(TypeDescription<Self> &type, std::string_view labelName) {
        type.template Field<&ExpirationLook::expirationLabel>(labelName)
            .template Field<&ExpirationLook::expirationBgImage>("expirationBgImage")
            .template Field<&ExpirationLook::timerAnimation>("timerAnimation")
            .template Field<&ExpirationLook::borderImage>("borderImage")
            .template Field<&ExpirationLook::borderGradient>("borderGradient")
            .template Field<&ExpirationLook::defaultExpirationBgColor>("defaultExpirationBgColor")
            .template Field<&ExpirationLook::closeToEndExpirationBgColor>("closeToEndExpirationBgColor")
            .template Field<&ExpirationLook::expirationCloseToEndThreshold>("expirationCloseToEndThreshold");
    }

    Ref<Label> expirationLabel;
    Ref<Image> expirationBgImage;
    Ref<ClipPlayer> timerAnimation;
    Ref<Image> borderImage;
    Ref<TwoColorGradient> borderGradient;
    Color defaultExpirationBgColor{0, 0, 1, 1};
    Color closeToEndExpirationBgColor{1, 0, 0, 1};
    // An offer is close to its end when less than this fraction of its time is left.
    float expirationCloseToEndThreshold = 0.25f;
};

}
