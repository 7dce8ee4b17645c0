#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// A message on a banner over the dimmed store, which fades after a while.
class StoreOverlayComponent final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override { Host()->SetActive(false); }
    // Hides the message without calling back.
    void Unbind() override;
    // Calls back when the message has faded. With a duration of 0 it stays, and nothing is called.
    void Display(std::string_view text, Action onComplete);

    static void Describe(TypeDescription<StoreOverlayComponent> type);

private:
    void StartFade();
    Routine Fade(float duration);
    void SetStrength(float part) const;

    // Both in seconds.
    float durationSeconds = 2;
    float delayBeforeFade = 1;
    // Each graphic may be null.
    Ref<Image> overlayImage;
    float overlayAlpha = 0.5f;
    float bannerAlpha = 1;
    Ref<Label> bannerText;
    Ref<Image> bannerImage;
    Ref<Image> bannerExclamationMarkImage;
    // Not used by code, only by designers.
    Ref<SceneObject> storeMessageBannerMaterial;

    Action callback;
    Routine currentShow;
};

}
