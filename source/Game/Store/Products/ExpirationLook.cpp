/*
 * Shows the time that an offer has left, and marks it by colour and animation when the end is
 * near.
 */
#include "Game/Store/Products/ExpirationLook.h"

#include "Game/Store/Offers/RemainingOffer.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby {

void ExpirationLook::ShowTimeLeft(int64_t seconds) const {
    LabelTextUtility::SetText(expirationLabel, Norvex::TimeFormat::SecondsToStdHumanReadableWithEnded(seconds));
}

// With a threshold of 0.25 and a duration of 3600 this is true from 900 down to 1, and false at 0,
// when the offer is over.
bool ExpirationLook::IsCloseToEnd(const RemainingOffer &offer) const {
    return offer.time > 0 && expirationCloseToEndThreshold * float(offer.duration) >= float(offer.time);
}

void ExpirationLook::ShowCloseToEnd(bool isClose) const {
    ShowClockCloseToEnd(isClose);
    if (borderImage)
        borderImage->SetColor(isClose ? closeToEndExpirationBgColor : Color::White);
    if (borderGradient)
        borderGradient->SetEnabled(!isClose);
}

void ExpirationLook::ShowClockCloseToEnd(bool isClose) const {
    if (expirationBgImage)
        expirationBgImage->SetColor(isClose ? closeToEndExpirationBgColor : defaultExpirationBgColor);
    if (!timerAnimation)
        return;
    // Callers repeat this every second, so a clip that is already playing is left alone.
    if (!isClose)
        timerAnimation->Stop();
    else if (!timerAnimation->IsPlaying())
        timerAnimation->Play();
}

}
