/*
 * Paints a colour or a picture behind a view and blocks input while it is shown. ShowOverlay
 * paints at once or leaves that to TakeSnapshot, and HideOverlay ends in OnHidden, directly or
 * after a fade. The current config tells a waiting snapshot whether it is still wanted, and hiding
 * clears it.
 */
#include "Engine/UI/Screens/CanvasOverlay.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

bool CanvasOverlay::IsActive() const { return backgroundImage->IsActiveAndEnabled(); }

void CanvasOverlay::ShowOverlay(std::shared_ptr<const CanvasViewConfig> config, Action onComplete) {
    // A fade still running from the last hide would otherwise end in OnHidden and switch off the
    // overlay just shown.
    currentFadeOverTimeRoutine.Stop();
    currentCanvasViewConfig = config;
    Block();
    if (config->useSnapshotBackground) {
        StartRoutine(TakeSnapshot(onComplete));
        return;
    }
    Paint(config.get(), nullptr);
    onComplete();
}

Routine CanvasOverlay::TakeSnapshot(Action onSnapshotComplete) {
    // This copy keeps the config alive during the wait, so no new config can get the same address
    // and pass the comparison below.
    const std::shared_ptr<const CanvasViewConfig> config = currentCanvasViewConfig;
    co_await WaitForEndOfFrame();
    // The overlay may now be shown for another view, or hidden.
    if (config && currentCanvasViewConfig == config) {
        currentSnapshot = Texture2D::OfScreen();
        // The snapshot is shown pixel by pixel, and needs no mipmaps.
        currentSnapshot->SetFilter(FilterMode::Point);
        Paint(config.get(), config->useSnapshotBackground ? currentSnapshot.get() : nullptr);
    }
    onSnapshotComplete();
}

void CanvasOverlay::Paint(const CanvasViewConfig *config, Texture *picture) {
    const Color &usual = picture ? imageOverlayColor : noImageOverlayColor;
    // The config's own colour wins over both usual ones. Without it, the choice depends on whether
    // there is a picture.
    backgroundImage->SetColor(config && config->overlayColorOverride ? *config->overlayColorOverride : usual);
    backgroundImage->SetTexture(picture);
    backgroundImage->SetRaycastTarget(true);
    backgroundImage->Host()->SetActive(true);
}

void CanvasOverlay::SetBackgroundTexture(Texture *newTexture) {
    if (IsActive())
        Paint(currentCanvasViewConfig.get(), newTexture);
}

void CanvasOverlay::HideOverlay(bool fadeOverTime) {
    // Removes the picture and resets the colour, but not while the overlay is fading out: it would light up again.
    if (currentCanvasViewConfig)
        SetBackgroundTexture(nullptr);
    currentCanvasViewConfig = nullptr;
    // An overlay that still waits for its snapshot is invisible, so it is hidden without fading.
    if (!fadeOverTime || !IsActive())
        return OnHidden();
    backgroundImage->SetRaycastTarget(false);
    currentFadeOverTimeRoutine.Stop();
    // The async service runs the fade, not this component, so OnDestroyed has to stop it.
    currentFadeOverTimeRoutine =
        Services::Async()->StartRoutine(FadeOverlayOverTime(timeToFadeOver, Delegate(this, &CanvasOverlay::OnHidden)));
}

Routine CanvasOverlay::FadeOverlayOverTime(float timeInSeconds, Action onFadeComplete) {
    Color color = backgroundImage->Color();
    const float origin = color.a;
    float elapsed = 0;
    do {
        elapsed += FrameTime::Delta();
        // With 0.5 seconds and a starting alpha of 0.4, the alpha is 0.3 after 0.125 seconds and 0
        // from 0.5 seconds on. A duration of zero gives 0 in the first pass, without dividing.
        color.a = elapsed < timeInSeconds ? origin * (1 - elapsed / timeInSeconds) : 0;
        backgroundImage->SetColor(color);
        co_await NextFrame();
    } while (elapsed < timeInSeconds);
    onFadeComplete();
}

void CanvasOverlay::OnDestroyed() {
    currentFadeOverTimeRoutine.Stop();
    Blocker::OnDestroyed();
}

void CanvasOverlay::OnHidden() {
    currentFadeOverTimeRoutine.Stop();
    // Matches the Block in ShowOverlay. During a fade input stays blocked until this point,
    // although the image itself no longer catches clicks.
    Unblock();
    backgroundImage->Host()->SetActive(false);
    currentSnapshot = nullptr;
}

void CanvasOverlay::Describe(TypeDescription<CanvasOverlay> type) {
    type.Base<Blocker>()
        .Fields<&CanvasOverlay::backgroundImage, &CanvasOverlay::imageOverlayColor, &CanvasOverlay::noImageOverlayColor,
                &CanvasOverlay::timeToFadeOver>();
}
DESCRIBED_TYPE(CanvasOverlay, "Norvex.CanvasOverlay")

}
