#pragma once

#include "Engine/Services/Blocker.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Drawing/Texture.h"

namespace Norvex {

// Dims everything behind the topmost view, or replaces it with a picture. Other code may also use it to show something
// over the screen.
class CanvasOverlay : public Blocker, public IPointerClickHandler {
public:
    // Shows the overlay, then calls back. If the background is a snapshot, both happen at the end of the frame.
    void ShowOverlay(std::shared_ptr<const CanvasViewConfig> config, Action onComplete = {});
    virtual void HideOverlay(bool fadeOverTime = false);
    // Null removes the texture.
    void SetBackgroundTexture(Texture *newTexture);
    // At the end of this frame, shows a snapshot of the screen, unless the overlay was hidden or shown for another view
    // by then. Calls back in any case.
    Routine TakeSnapshot(Action onSnapshotComplete);
    bool IsActive() const;
    bool ShowsPicture() const { return IsActive() && backgroundImage->Texture(); }

    // How many views may still close without hiding the overlay.
    int32_t HideAttemptsCountdown() const { return hideAttemptsCountdown; }
    void SetHideAttemptsCountdown(int32_t count) { hideAttemptsCountdown = std::max(0, count); }

    Signal<CanvasOverlay> OnClick;
    void OnPointerClick(PointerEvent &event) override { OnClick.Raise(); }

    static void Describe(TypeDescription<CanvasOverlay> type);

protected:
    virtual Routine FadeOverlayOverTime(float timeInSeconds, Action onFadeComplete);
    void OnDestroyed() override;

private:
    void Paint(const CanvasViewConfig *config, Texture *picture);
    void OnHidden();

    Ref<RawImage> backgroundImage;
    // The colours with a background picture, and without one.
    Color imageOverlayColor = Color::White;
    Color noImageOverlayColor{0, 0, 0, 0.4f};
    float timeToFadeOver = 0.5f;

    // The config of the view that the overlay is shown for.
    std::shared_ptr<const CanvasViewConfig> currentCanvasViewConfig;
    Owned<Texture2D> currentSnapshot;
    Routine currentFadeOverTimeRoutine;
    int32_t hideAttemptsCountdown = 0;
};

}
