#pragma once

#include "Engine/Services/Blocker.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Drawing/Texture.h"

namespace Norvex {

// Dims everything behind the topmost view, or puts a picture of it there. Whoever wants to show something of its own
// over the screen may use it too.
class CanvasOverlay : public Blocker, public IPointerClickHandler {
public:
    // Calls back when it shows the right picture; one of the screen is taken at the end of the frame.
    void ShowOverlay(std::shared_ptr<const CanvasViewConfig> config, Action onComplete = {});
    virtual void HideOverlay(bool fadeOverTime = false);
    // None removes it.
    void SetBackgroundTexture(Texture *newTexture);
    // Of the screen at the end of this frame, for the view that it serves now.
    Routine TakeSnapshot(Action onSnapshotComplete);
    bool IsActive() const;
    bool ShowsPicture() const { return IsActive() && backgroundImage->Texture(); }

    // How many views may still leave the screen before it hides.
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
    // Over a picture of the screen, and over the screen itself.
    Color imageOverlayColor = Color::White;
    Color noImageOverlayColor{0, 0, 0, 0.4f};
    float timeToFadeOver = 0.5f;

    // Of the view that it serves.
    std::shared_ptr<const CanvasViewConfig> currentCanvasViewConfig;
    Owned<Texture2D> currentSnapshot;
    Routine currentFadeOverTimeRoutine;
    int32_t hideAttemptsCountdown = 0;
};

}
