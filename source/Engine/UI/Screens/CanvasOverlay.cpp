#include "Engine/UI/Screens/CanvasOverlay.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"

namespace Norvex {

bool CanvasOverlay::IsActive() const { return backgroundImage->IsActiveAndEnabled(); }

void CanvasOverlay::ShowOverlay(std::shared_ptr<const CanvasViewConfig> config, Action onComplete) {
    KillTweens(backgroundImage.Get());
    currentCanvasViewConfig = config;
    Block();
    if (!config->useSnapshotBackground) {
        Paint(config.get(), nullptr);
        return onComplete();
    }
    Services::Async()->AtEndOfFrame({this, [this, config, onComplete] {
                                         // Another view may have come, or this one gone.
                                         if (currentCanvasViewConfig == config) {
                                             currentSnapshot = Texture2D::OfScreen();
                                             Paint(config.get(), currentSnapshot.get());
                                         }
                                         onComplete();
                                     }});
}

void CanvasOverlay::Paint(const CanvasViewConfig *config, Texture *picture) {
    const Color &usual = picture ? imageOverlayColor : noImageOverlayColor;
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
    if (!IsActive())
        return;
    SetBackgroundTexture(nullptr);
    currentCanvasViewConfig = nullptr;
    if (!fadeOverTime)
        return OnHidden();
    // Nobody has to wait until it is gone.
    backgroundImage->SetRaycastTarget(false);
    KillTweens(backgroundImage.Get());
    TweenSequence()
        .Append(TweenStep::Change(backgroundImage.Get(), "color.a", 0, timeToFadeOver))
        .AppendCallback(Delegate(this, &CanvasOverlay::OnHidden));
}

void CanvasOverlay::OnHidden() {
    KillTweens(backgroundImage.Get());
    Unblock();
    backgroundImage->Host()->SetActive(false);
    currentSnapshot = nullptr;
}

void CanvasOverlay::Describe(TypeDescription<CanvasOverlay> type) {
    type.Base<Blocker>()
        .Field<&CanvasOverlay::backgroundImage>("backgroundImage")
        .Field<&CanvasOverlay::imageOverlayColor>("imageOverlayColor")
        .Field<&CanvasOverlay::noImageOverlayColor>("noImageOverlayColor")
        .Field<&CanvasOverlay::timeToFadeOver>("timeToFadeOver");
}
DESCRIBED_TYPE(CanvasOverlay, "Norvex.CanvasOverlay")

}
