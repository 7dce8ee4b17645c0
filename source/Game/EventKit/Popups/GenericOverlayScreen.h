#pragma once

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

// A panel that an event's popup opens over itself, to explain something or ask for it. Designers animate its coming and
// going; the clips call OnShowComplete and OnHideComplete at their ends.
class GenericOverlayScreen : public Component {
public:
    // Out of sight. Before the first Show.
    void Setup();
    void Show();
    void Hide();
    void OnShowComplete() { CanCloseOnClick = true; }
    void OnHideComplete();

    bool Showing() const { return overlayCanvas->BlocksRaycasts(); }

    static void Describe(TypeDescription<GenericOverlayScreen> type);

    // The next tap anywhere hides it, if taps may.
    bool CanCloseOnClick = false;

private:
    void OnUpdate() override;
    void Play(const Ref<AnimationClip> &clip) const;
    // At one end now, and at the other in the next frame.
    Routine Fade(float from, float to);

    Ref<ClipPlayer> mAnimation;
    Ref<AnimationClip> showAnimation;
    Ref<AnimationClip> hideAnimation;
    Ref<AnimationClip> initAnimation;
    Ref<CanvasGroup> overlayCanvas;
    bool tapToClose = true;
    Routine fade;
};

}
