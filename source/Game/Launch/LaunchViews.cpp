/*
 * Links the launch to what is on the screen. LoadingBarView and LaunchErrorView subscribe to
 * RootProjectContext when they are created and then just react to its calls, while Drift works out
 * its own position at each update.
 */
#include "Game/Launch/LaunchViews.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

#include <cmath>
#include <numbers>

namespace Tarrowby {

using Norvex::RootProjectContext;

void LoadingBarView::OnCreated() {
    RootProjectContext::OnAssetInstallerLoadProgress().Add(Delegate(this, &LoadingBarView::MoveProgressTo));
}

// Values out of range are cut off: 1.2 fills the bar just as 1 does.
void LoadingBarView::MoveProgressTo(float progress) { loadingBar->SetFillAmount(std::clamp(progress, 0.0f, 1.0f)); }

void LoadingBarView::Describe(TypeDescription<LoadingBarView> type) {
    type.Base<Component>().Fields<&LoadingBarView::loadingBar>();
}
DESCRIBED_TYPE(LoadingBarView, "Tarrowby.LoadingBarView")

void LaunchErrorView::OnCreated() { RootProjectContext::OnLaunchFailed().Add(Delegate(this, &LaunchErrorView::Show)); }

void LaunchErrorView::Describe(TypeDescription<LaunchErrorView> type) {
    type.Base<Component>().Fields<&LaunchErrorView::message>();
}
DESCRIBED_TYPE(LaunchErrorView, "Tarrowby.LaunchErrorView")

void Drift::OnCreated() { place = GetRectTransform()->AnchoredPosition(); }

void Drift::OnUpdate() {
    const float time = FrameTime::SinceStart();
    // With period 6 and lead 0, the sine is 0 at the start, 1 after 1.5 seconds and -1 after 4.5.
    // A lead of 0.25 starts it at 1.
    const float swing = std::sin((time / period + lead) * 2 * std::numbers::pi_v<float>);
    // Counts from the stored place and not from the current position, so the steps can't add up to
    // a shift.
    GetRectTransform()->SetAnchoredPosition(place + distance * swing);
    // Without spin, the object keeps the rotation it already has.
    if (spin != 0)
        GetTransform()->SetLocalEulerAngles({0, 0, std::fmod(time * spin, 360.0f)});
}

void Drift::Describe(TypeDescription<Drift> type) {
    type.Base<RectComponent>().Fields<&Drift::distance, &Drift::period, &Drift::lead, &Drift::spin>();
}
DESCRIBED_TYPE(Drift, "Tarrowby.Drift")

}
