#include "Game/Map/Panel/SocialPanel.h"

#include "Game/Flow/IGameController.h"
#include "Game/UI/BackButton.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Graphic.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr float panelClosingSeconds = 0.4f;

static void SwapPanelTo(SocialPanelCanvasView &page) {
    SocialPanelSwapEvent event;
    event.socialPanelCanvasView = &page;
    Services::Event()->Dispatch(event);
}

// --- A page ---

bool SocialPanelCanvasView::CanInteract() const {
    const ServiceRef<IGameController> flow;
    return flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE) ||
           flow->IsInState(GameControllerState::SOCIAL_PANEL_STATE);
}

void SocialPanelCanvasView::ShowPanel() {
    if (CanInteract())
        SwapPanelTo(*this);
}

void SocialPanelCanvasView::ShowView() {
    CanvasView::ShowView();
    TakeTouches(true);
}

void SocialPanelCanvasView::HideView() {
    CanvasView::HideView();
    TakeTouches(false);
}

void SocialPanelCanvasView::TakeTouches(bool takes) const {
    if (const auto raycaster = GetComponent<GraphicRaycaster>())
        raycaster->SetEnabled(takes);
}

// --- The frame ---

void SocialPanel::OnCreated() {
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &SocialPanel::OnLevelLoadComplete);
    backButtonListener = GetOrAddComponent<AndroidBackButtonListenerTB1>();
    backButtonListener->OnHandle.Add(Delegate(this, &SocialPanel::ClosePanel));
    backButtonListener->Disable();
}

void SocialPanel::OnStart() {
    if (alreadyInteracted)
        return;
    for (const Ref<SocialPanelCanvasView> &page : panelViews)
        page->HideView();
}

void SocialPanel::ShowPanel(bool skipAnimation) {
    alreadyInteracted = true;
    Services::Event()->Dispatch<OpenSocialPanelEvent>();
    if (backgroundOverlay)
        backgroundOverlay->SetEnabled(true);
    Move(*showPanelAnimation, skipAnimation);
    backButtonListener->Enable();
}

void SocialPanel::HidePanel(bool skipAnimation) {
    Services::Event()->Dispatch<HidingSocialPanelEvent>();
    if (backgroundOverlay)
        backgroundOverlay->SetEnabled(false);
    Move(*hidePanelAnimation, skipAnimation);
    backButtonListener->Disable();
}

void SocialPanel::Move(AnimationClip &clip, bool skipAnimation) {
    if (!animationComponent->Play(clip.Name()) || !skipAnimation)
        return;
    animationComponent->State(clip.Name())->SetNormalizedTime(1);
    animationComponent->Sample();
}

void SocialPanel::ClosePanel() { Services::Event()->Dispatch<CloseSocialPanelEvent>(); }

void SocialPanel::OnLevelLoadComplete() {
    if (alreadyInteracted)
        ClosePanel();
}

SocialPanelCanvasView *SocialPanel::GetPanelViewOfType(SocialPanelType type) const {
    const auto found = std::ranges::find_if(panelViews, [type](const auto &page) { return page->PanelType() == type; });
    return found == panelViews.end() ? nullptr : found->Get();
}

// --- The manager ---

void SocialPanelManager::OnCreated() {
    EventService &events = *Services::Event();
    events.AddEventHandler<SocialPanelSwapEvent>(this, &SocialPanelManager::OnSwap);
    events.AddEventHandler<CloseSocialPanelEvent>(this, &SocialPanelManager::OnClose);
    events.AddEventHandler<RequestSocialPanelOpenEvent>(this, &SocialPanelManager::OnOpenRequest);
}

void SocialPanelManager::OnSwap(SocialPanelSwapEvent &event) {
    SocialPanelCanvasView *const previous = currentOpenPanel.Get();
    if (previous == event.socialPanelCanvasView)
        return OnClose();
    if (previous)
        previous->HideView();
    currentOpenPanel = event.socialPanelCanvasView;
    currentOpenPanel->ShowView();
    if (previous)
        return;
    socialPanel->ShowPanel(false);
    // One that comes back while it moves out finds the flow still waiting.
    if (closing.IsOver())
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::SOCIAL_PANEL);
    closing.Stop();
}

void SocialPanelManager::OnClose() {
    const Ref<SocialPanelCanvasView> page = std::exchange(currentOpenPanel, nullptr);
    socialPanel->HidePanel(!page);
    if (!page)
        return;
    const auto complete = [page] {
        page->HideView();
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::SOCIAL_PANEL_COMPLETE);
    };
    closing = Services::Async()->AfterDelay(panelClosingSeconds, {this, complete});
}

void SocialPanelManager::OnOpenRequest(RequestSocialPanelOpenEvent &event) {
    if (SocialPanelCanvasView *page = socialPanel->GetPanelViewOfType(event.PanelType))
        SwapPanelTo(*page);
}

void SocialPanelCanvasView::Describe(TypeDescription<SocialPanelCanvasView> type) {
    type.Base<CanvasView>()
        .Field<&SocialPanelCanvasView::socialPanelType>("socialPanelType")
        .Method<&SocialPanelCanvasView::ShowPanel>("ShowPanel");
}
void SocialPanel::Describe(TypeDescription<SocialPanel> type) {
    type.Base<Component>()
        .Interface<ISocialPanel>()
        .Field<&SocialPanel::animationComponent>("animationComponent")
        .Field<&SocialPanel::showPanelAnimation>("showPanelAnimation")
        .Field<&SocialPanel::hidePanelAnimation>("hidePanelAnimation")
        .Field<&SocialPanel::backgroundOverlay>("backgroundOverlay")
        .Field<&SocialPanel::panelViews>("panelViews")
        .Method<&SocialPanel::ClosePanel>("ClosePanel");
}
void SocialPanelManager::Describe(TypeDescription<SocialPanelManager> type) {
    type.Base<Component>().Field<&SocialPanelManager::socialPanel>("socialPanel");
}
DESCRIBED_TYPE(SocialPanelCanvasView, "Tarrowby.SocialPanelCanvasView")
DESCRIBED_TYPE(SocialPanel, "Tarrowby.SocialPanel")
DESCRIBED_TYPE(SocialPanelManager, "Tarrowby.SocialPanelManager")

}
