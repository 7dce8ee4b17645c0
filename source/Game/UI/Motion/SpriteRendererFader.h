#pragma once

#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

// Fades several sprites together. Each call cancels the fade before.
class SpriteRendererFader final : public Component {
public:
    std::vector<Ref<SpriteRenderer>> RenderersToFade;

    void SetAlpha(float alpha);
    void SetFadedIn() { SetAlpha(1); }
    void SetFadedOut() { SetAlpha(0); }

    // With a duration of 0, nothing happens.
    void Fade(float duration, float target);
    void FadeIn(float duration) { Fade(duration, 1); }
    void FadeOut(float duration) { Fade(duration, 0); }
    void CancelFade() { fade.Kill(); }

    static void Describe(TypeDescription<SpriteRendererFader> type);

private:
    TweenSequence fade;
};

}
