/*
 * Sets or fades the alpha of a list of sprites and leaves their other color channels alone. Both
 * ways first cancel the fade in progress, since it would otherwise go on changing the same alpha.
 * Null entries are skipped.
 */
#include "Game/UI/Motion/SpriteRendererFader.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void SpriteRendererFader::SetAlpha(float alpha) {
    CancelFade();
    for (const Ref<SpriteRenderer> &renderer : RenderersToFade) {
        if (renderer)
            renderer->SetColor(renderer->Color().WithAlpha(alpha));
    }
}

void SpriteRendererFader::Fade(float duration, float target) {
    // Returns before CancelFade, so a fade that is already running goes on.
    if (duration <= 0)
        return;
    CancelFade();
    for (const Ref<SpriteRenderer> &renderer : RenderersToFade) {
        // Every change is inserted at time 0, so the sprites fade side by side, not in turn. Those
        // already at the target are left out.
        if (renderer && !Math::Approximately(renderer->Color().a, target))
            fade.Insert(0, TweenStep::Change(renderer.Get(), "color.a", target, duration));
    }
}

void SpriteRendererFader::Describe(TypeDescription<SpriteRendererFader> type) {
    type.Base<Component>()
        .Fields<&SpriteRendererFader::RenderersToFade>()
        .Methods<&SpriteRendererFader::SetAlpha, &SpriteRendererFader::SetFadedIn, &SpriteRendererFader::SetFadedOut,
                 &SpriteRendererFader::FadeIn, &SpriteRendererFader::FadeOut, &SpriteRendererFader::CancelFade>();
}

DESCRIBED_TYPE(SpriteRendererFader, "Tarrowby.SpriteRendererFader")

}
