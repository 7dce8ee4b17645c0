/*
 * Shows a store message at full strength, waits, then fades it out and calls back. Display starts
 * the delay, StartFade starts the routine, and Fade lowers the strength frame by frame until it
 * hides the object. The alphas of the overlay and the banner are scaled by one shared strength.
 */
#include "Game/Store/Screen/StoreOverlayComponent.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

using Norvex::Services;

void StoreOverlayComponent::Unbind() {
    currentShow.Stop();
    Host()->SetActive(false);
}

void StoreOverlayComponent::Display(std::string_view text, Action onComplete) {
    // Replaces the callback of an earlier message, which is dropped without being called.
    callback = std::move(onComplete);
    Host()->SetActive(true);
    // An earlier fade leaves the graphics nearly transparent, so they need their full alpha back.
    SetStrength(1);
    if (bannerText)
        bannerText->SetText(text);
    if (durationSeconds <= 0)
        return;
    // A fade still running for an earlier message would dim this one.
    currentShow.Stop();
    Services::Async()->AfterDelay(delayBeforeFade, Delegate(this, &StoreOverlayComponent::StartFade));
}

void StoreOverlayComponent::StartFade() { currentShow = Services::Async()->StartRoutine(Fade(durationSeconds)); }

Routine StoreOverlayComponent::Fade(float duration) {
    const float start = FrameTime::SinceStart();
    for (float elapsed = 0; elapsed < duration; elapsed = FrameTime::SinceStart() - start) {
        // With a duration of 2, the strength after 0.5 seconds is 1 - 0.5 / 2 = 0.75. An overlay
        // alpha of 0.5 then gives 0.375.
        SetStrength(Math::Clamp01(1 - elapsed / duration));
        co_await NextFrame();
    }
    // The loop ends before the strength reaches 0, so hiding the object is what removes the last
    // trace. The callback comes after that and finds the message gone.
    Host()->SetActive(false);
    callback();
}

void StoreOverlayComponent::SetStrength(float part) const {
    const auto apply = [](Graphic *graphic, float alpha) {
        if (graphic)
            graphic->SetColor(graphic->Color().WithAlpha(alpha));
    };
    apply(overlayImage.Get(), overlayAlpha * part);
    for (Graphic *banner :
         std::initializer_list<Graphic *>{bannerExclamationMarkImage.Get(), bannerImage.Get(), bannerText.Get()})
        apply(banner, bannerAlpha * part);
}

void StoreOverlayComponent::Describe(TypeDescription<StoreOverlayComponent> type) {
    using Self = StoreOverlayComponent;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::durationSeconds, &Self::delayBeforeFade, &Self::overlayImage, &Self::overlayAlpha,
                &Self::bannerAlpha, &Self::bannerText, &Self::bannerImage, &Self::bannerExclamationMarkImage,
                &Self::storeMessageBannerMaterial>();
}
DESCRIBED_TYPE(StoreOverlayComponent, "Tarrowby.StoreOverlayComponent")

}
