/*
 * Shows, hides and fades the interface over the island map, and places its shared reward tooltip.
 * An IslandCanvasShowEvent sets the alpha to 0, starts a fade, or shows the view at once. The fade
 * is a single routine kept in a field, and the methods that change visibility stop it first so
 * that it cannot overwrite their result.
 */
#include "Game/Map/IslandCanvasView.h"

#include "Game/Events/HudEvents.h"
#include "Game/Rewards/RewardTooltips.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

static constinit ProcessWide<Ref<IslandCanvasView>> firstIslandCanvas;

IslandCanvasView *IslandCanvasView::Instance() { return firstIslandCanvas.Get().Get(); }

void IslandCanvasView::OnCreated() {
    // A later view does not replace the one already registered, but it still handles the show
    // event.
    if (!Instance())
        firstIslandCanvas.Get() = this;
    AutoRotatableCanvasView::OnCreated();
    Norvex::Services::Event()->AddEventHandler<IslandCanvasShowEvent>(this, &IslandCanvasView::OnIslandCanvasShowEvent);
}

void IslandCanvasView::OnIslandCanvasShowEvent(IslandCanvasShowEvent &event) {
    // A view whose object is inactive ignores the event; it is not made up for later.
    if (!Host()->IsActiveInHierarchy())
        return;
    StopFade();
    // Hiding through the event only clears the alpha. The view still counts as showing, unlike
    // after HideView.
    if (!event.Enable)
        GetOrAddComponent<CanvasGroup>()->SetAlpha(0);
    else if (event.Fade)
        FadeIn();
    else
        ShowWhole();
}

void IslandCanvasView::HideView() {
    // A fade left running would end in ShowWhole and bring the view back.
    StopFade();
    AutoRotatableCanvasView::HideView();
}

void IslandCanvasView::FadeIn() {
    StopFade();
    fade = StartRoutine(Fade());
}

Routine IslandCanvasView::Fade() {
    CanvasGroup &group = *GetOrAddComponent<CanvasGroup>();
    const float start = group.Alpha();
    // Shortened in proportion to the alpha still missing, so the speed stays the same. From alpha
    // 0.4 with a full duration of 1, the fade takes 0.6 seconds and is at 0.7 after 0.3. At alpha
    // 1 the duration is 0, the loop is skipped and nothing is divided by zero.
    const float duration = CanvasFadeInDuratrion * (1 - start);
    for (float elapsed = 0; elapsed < duration; elapsed += FrameTime::Delta()) {
        group.SetAlpha(start + (1 - start) * elapsed / duration);
        co_await NextFrame();
    }
    // The loop stops before it has set the full alpha, so this last step completes it.
    ShowWhole();
}

// Shows the view in full. Sets the alpha itself, as ShowView changes nothing on a view that counts as showing.
void IslandCanvasView::ShowWhole() {
    ShowView();
    GetOrAddComponent<CanvasGroup>()->SetAlpha(1);
}

void IslandCanvasView::ShowRewardToolTipAtWorldPosition(const Vector3 &position, const Rewards &rewards) {
    rewardTooltip->UpdateViewData({rewards, GetComponent<RectTransform>()}).ShowInWorldSpace(position, false);
}

void IslandCanvasView::ShowRewardToolTipAtIslandCanvasPosition(float x, float y, const Rewards &rewards) {
    // The tooltip is shared, so its contents are replaced on each call. Contents and position are
    // set before Show.
    rewardTooltip->UpdateViewData({rewards, GetComponent<RectTransform>()});
    rewardTooltip->GetComponent<RectTransform>()->SetAnchoredPosition({x, y});
    rewardTooltip->Show();
}

void IslandCanvasView::Describe(TypeDescription<IslandCanvasView> type) {
    type.Base<AutoRotatableCanvasView>()
        .Fields<&IslandCanvasView::rewardTooltip, &IslandCanvasView::CanvasFadeInDuratrion>();
}
DESCRIBED_TYPE(IslandCanvasView, "Tarrowby.IslandCanvasView")

}
