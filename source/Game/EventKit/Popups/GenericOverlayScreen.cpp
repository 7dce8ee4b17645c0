/*
 * Runs a panel through its clips and its canvas group. Setup comes first, then Show; the clips
 * report their ends, which allows a tap to close the panel or starts the fade out. The canvas
 * blocks raycasts from Show until that fade has ended, and Showing reads just this.
 */
#include "Game/EventKit/Popups/GenericOverlayScreen.h"

#include "Foundation/Describe.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

void GenericOverlayScreen::Play(const Ref<AnimationClip> &clip) const {
    if (!clip)
        return;
    if (!mAnimation->GetClip(clip->Name()))
        mAnimation->AddClip(clip.Get());
    mAnimation->Play(clip->Name());
}

void GenericOverlayScreen::Setup() {
    Play(initAnimation);
    CanCloseOnClick = false;
}

void GenericOverlayScreen::Show() {
    CanCloseOnClick = false;
    overlayCanvas->SetBlocksRaycasts(true);
    Play(showAnimation);
    // A Fade(1, 0) may still be waiting for its frame; left running, it would make the newly
    // opened panel transparent and unblock raycasts.
    fade.Stop();
    fade = StartRoutine(Fade(0, 1));
}

void GenericOverlayScreen::Hide() {
    CanCloseOnClick = false;
    Play(hideAnimation);
}

void GenericOverlayScreen::OnHideComplete() {
    fade.Stop();
    fade = StartRoutine(Fade(1, 0));
}

Routine GenericOverlayScreen::Fade(float from, float to) {
    overlayCanvas->SetAlpha(from);
    co_await NextFrame();
    overlayCanvas->SetAlpha(to);
    // Only fading out unblocks; Fade(0, 1) must keep what Show has set.
    if (to == 0)
        overlayCanvas->SetBlocksRaycasts(false);
}

void GenericOverlayScreen::OnUpdate() {
    const auto touches = Hostside::Input::Touches();
    if (tapToClose && CanCloseOnClick && !touches.empty() && touches.front().phase == TouchPhase::Began)
        Hide();
}

void GenericOverlayScreen::Describe(TypeDescription<GenericOverlayScreen> type) {
    using Self = GenericOverlayScreen;
    type.Base<Component>()
        .Fields<&Self::mAnimation, &Self::showAnimation, &Self::hideAnimation, &Self::initAnimation,
                &Self::overlayCanvas, &Self::tapToClose>()
        .Methods<&Self::Setup, &Self::Show, &Self::Hide, &Self::OnShowComplete, &Self::OnHideComplete>();
}
DESCRIBED_TYPE(GenericOverlayScreen, "Tarrowby.GenericOverlayScreen")

}
