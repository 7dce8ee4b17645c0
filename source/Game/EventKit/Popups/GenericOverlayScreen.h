#pragma once

#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

// A panel that an event's popup opens over itself, to explain something or to ask the player something. Designers make
// the clips with which it appears and disappears; these call OnShowComplete and OnHideComplete at their ends.
class GenericOverlayScreen : public Component {
public:
    // Hides the panel. To be called before the first Show.
    void Setup();
    void Show();
    void Hide();
    void OnShowComplete() { CanCloseOnClick = true; }
    void OnHideComplete();

    bool Showing() const { return overlayCanvas->BlocksRaycasts(); }

    static void Describe(TypeDescription<GenericOverlayScreen> type);

    // While true, the next tap anywhere hides the panel, if tapToClose is set.
    bool CanCloseOnClick = false;

private:
    void OnUpdate() override;
    void Play(const Ref<AnimationClip> &clip) const;
    // Shows the first opacity now, and the second in the next frame.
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
