/*
 * Runs the sliding panel over the map, with its pages, its tabs and the game flow that waits for
 * it. The parts talk through events: a swap event names a page, and SocialPanelManager shows that
 * page, slides the panel in and triggers the flow's panel state. Closing runs the other way, but
 * the page stays visible until the slide is over, and only then is the flow released. The
 * manager's currentOpenPanel and closingPanel hold this state, while the tabs follow the same
 * events to set their size.
 */
#include "Game/Map/Panel/SocialPanel.h"

#include "Game/Flow/IGameController.h"
#include "Game/UI/BackButton.h"
#include "Game/UI/Text/TextLinkHandlers.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Graphic.h"
#include "Hostside/Device/Device.h"
#include "MatchGame/Levels/LevelEvents.h"

namespace Tarrowby {

using namespace Norvex;

// How long OnClose waits before it hides the page and releases the flow. It is not read from
// hidePanelAnimation, so a clip of another length needs a new value here.
static constexpr float panelClosingSeconds = 0.4f;

static void SwapPanelTo(SocialPanelCanvasView &page) {
    SocialPanelSwapEvent event;
    event.socialPanelCanvasView = &page;
    Services::Event()->Dispatch(event);
}

// --- A page ---

bool SocialPanelCanvasView::CanInteract() const {
    // The second state keeps the tabs working while the panel is open, so that a tap can change
    // the page or close the panel.
    const ServiceRef<IGameController> flow;
    return flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE) ||
           flow->IsInState(GameControllerState::SOCIAL_PANEL_STATE);
}

void SocialPanelCanvasView::ShowPanel() {
    if (CanInteract())
        SwapPanelTo(*this);
}

void SocialPanelCanvasView::OpenPrivacyPolicy() {
    if (const std::string address = PrivacyPolicyAndTermsOfServiceLinks::PrivacyPolicyLink(); !address.empty())
        Device::OpenAddress(address);
}

// Takes no touches until it is shown.
void SocialPanelCanvasView::OnStart() {
    // A page may have been shown before its start. ShowView has then turned touches on, and they
    // must stay on.
    if (!IsShowing())
        TakeTouches(false);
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
    // A page without a raycaster of its own is left as it is.
    if (const auto raycaster = GetComponent<GraphicRaycaster>())
        raycaster->SetEnabled(takes);
}

// --- Panel ---

void SocialPanel::OnCreated() {
    Services::Event()->AddEventHandler<MatchGame::LevelLoadComplete>(this, &SocialPanel::OnLevelLoadComplete);
    backButtonListener = GetOrAddComponent<AndroidBackButtonListenerTB1>();
    backButtonListener->OnHandle.Add(Delegate(this, &SocialPanel::ClosePanel));
    // Listens only between ShowPanel and Leave, so that a closed panel does not react to the back
    // button.
    backButtonListener->Disable();
}

void SocialPanel::OnStart() {
    // If the panel was opened before its start, hiding the pages here would hide the one just
    // opened.
    if (alreadyInteracted)
        return;
    for (const Ref<SocialPanelCanvasView> &page : panelViews)
        page->HideView();
    if (const auto view = GetComponent<CanvasView>())
        view->ShowView();
}

void SocialPanel::ShowPanel(bool skipAnimation) {
    // Never goes back to false, so it means that the panel has been opened at some time, not that
    // it is open now.
    alreadyInteracted = true;
    // The tabs answer this event by asking whether their page is showing, so the page must be
    // shown before ShowPanel is called.
    Services::Event()->Dispatch<OpenSocialPanelEvent>();
    if (backgroundOverlay)
        backgroundOverlay->SetEnabled(true);
    Move(*showPanelAnimation, skipAnimation);
    backButtonListener->Enable();
}

void SocialPanel::HidePanel(bool skipAnimation) {
    Services::Event()->Dispatch<HidingSocialPanelEvent>();
    Leave(skipAnimation);
}

void SocialPanel::PutAway() {
    // A panel that was never opened has nothing to slide out.
    if (alreadyInteracted)
        Leave(true);
}

void SocialPanel::Leave(bool skipAnimation) {
    if (backgroundOverlay)
        backgroundOverlay->SetEnabled(false);
    Move(*hidePanelAnimation, skipAnimation);
    backButtonListener->Disable();
}

void SocialPanel::Move(AnimationClip &clip, bool skipAnimation) {
    // Without skipAnimation the clip simply plays on. With it, the clip is started, set to its end
    // (a normalized time of 1) and sampled, so that the final pose applies at once.
    if (!animationComponent->Play(clip.Name()) || !skipAnimation)
        return;
    animationComponent->State(clip.Name())->SetNormalizedTime(1);
    animationComponent->Sample();
}

// Goes through the event so that the tabs shrink as well, while the manager hides the page and
// releases the flow.
void SocialPanel::ClosePanel() { Services::Event()->Dispatch<CloseSocialPanelEvent>(); }

void SocialPanel::OnLevelLoadComplete() {
    // May also fire when the panel is closed already. OnClose then finds no open page and leaves
    // the flow alone.
    if (alreadyInteracted)
        ClosePanel();
}

SocialPanelCanvasView *SocialPanel::GetPanelViewOfType(SocialPanelType type) const {
    const auto found = std::ranges::find_if(panelViews, [type](const auto &page) { return page->PanelType() == type; });
    return found == panelViews.end() ? nullptr : found->Get();
}

void SocialPanel::SyncSiblings(const SocialPanel &other) const {
    for (const Ref<SocialPanelCanvasView> &page : panelViews) {
        // The pages of this panel receive, and those of the other panel are the source. A page
        // without a counterpart keeps its own state.
        if (SocialPanelCanvasView *sibling = other.GetPanelViewOfType(page->PanelType()))
            page->PassData(*sibling);
    }
}

// --- The manager ---

SocialPanel &SocialPanelManager::CurrentSocialPanel() const {
    // Worked out anew on each call. Right after a turn this is already the new panel, while
    // currentOpenPanel still belongs to the old one until MoveToCurrentPanel has run.
    return *(ServiceRef<IScreenManager>()->IsLandscape() ? socialPanelLandscape : socialPanelPortrait);
}

void SocialPanelManager::OnCreated() {
    EventService &events = *Services::Event();
    events.AddEventHandler<SocialPanelSwapEvent>(this, &SocialPanelManager::OnSwap);
    events.AddEventHandler<CloseSocialPanelEvent>(this, &SocialPanelManager::OnClose);
    events.AddEventHandler<ScreenOrientationChangeEvent>(this, &SocialPanelManager::OnScreenOrientationChange);
    events.AddEventHandler<RequestSocialPanelOpenEvent>(this, &SocialPanelManager::OnOpenRequest);
}

// Opens the page, or closes the panel if this page is open. The panels for portrait and landscape share one button on
// the map, so the event may name the other panel's page.
void SocialPanelManager::OnSwap(SocialPanelSwapEvent &event) {
    // If a portrait page is named while the screen is wide, this finds the landscape page of the
    // same type. Without one, the named page itself is used.
    SocialPanelCanvasView *const twin =
        CurrentSocialPanel().GetPanelViewOfType(event.socialPanelCanvasView->PanelType());
    SocialPanelCanvasView *const page = twin ? twin : event.socialPanelCanvasView;
    SocialPanelCanvasView *const previous = currentOpenPanel.Get();
    if (previous == page)
        return OnClose();
    if (previous)
        previous->HideView();
    // The panel may be reopened while it still slides out. The page that was leaving is hidden
    // now, unless it is the one being opened.
    if (const Ref<SocialPanelCanvasView> left = std::exchange(closingPanel, nullptr); left && left != page)
        left->HideView();
    currentOpenPanel = page;
    currentOpenPanel->ShowView();
    // Only the page has changed: the panel is already in place and the flow is already waiting.
    if (previous)
        return;
    CurrentSocialPanel().ShowPanel(false);
    // Tells the flow to wait for the panel. If the panel was still closing, the flow is waiting already.
    if (closing.IsOver())
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::SOCIAL_PANEL);
    // Drops the pending end of the last closing, which would otherwise release the flow while the
    // panel is open. It comes after the IsOver() check, which has to see whether that closing was
    // still pending.
    closing.Stop();
}

void SocialPanelManager::OnClose() {
    // Cleared first, so that a second close during the slide finds no page. That call moves the
    // panel straight to its end pose and returns, and the delayed step of the first close still
    // releases the flow.
    const Ref<SocialPanelCanvasView> page = std::exchange(currentOpenPanel, nullptr);
    CurrentSocialPanel().HidePanel(!page);
    if (!page)
        return;
    // Kept visible while the panel slides out, so that the panel does not leave empty.
    closingPanel = page;
    const auto complete = [this] {
        if (const Ref<SocialPanelCanvasView> left = std::exchange(closingPanel, nullptr))
            left->HideView();
        ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::SOCIAL_PANEL_COMPLETE);
    };
    closing = Services::Async()->AfterDelay(panelClosingSeconds, {this, complete});
}

void SocialPanelManager::OnScreenOrientationChange() {
    Services::Async()->OnNextFrame(Delegate(this, &SocialPanelManager::MoveToCurrentPanel));
}

void SocialPanelManager::MoveToCurrentPanel() {
    SocialPanel &current = CurrentSocialPanel();
    SocialPanel &other = *(&current == socialPanelPortrait.Get() ? socialPanelLandscape : socialPanelPortrait);
    // If both orientations use the same panel, there is nothing to move.
    if (&current == &other)
        return;
    other.PutAway();
    if (!currentOpenPanel) {
        // No page is open, but this panel has been used before. Closing it again puts it in its
        // hidden pose and resets the tabs.
        if (current.AlreadyInteracted())
            current.ClosePanel();
        return;
    }
    SocialPanelCanvasView *const page = current.GetPanelViewOfType(currentOpenPanel->PanelType());
    // The new panel lacks this type of page. A normal close hides the old page and releases the
    // flow, which would otherwise go on waiting.
    if (!page)
        return OnClose();
    if (page == currentOpenPanel.Get())
        return;
    currentOpenPanel->HideView();
    currentOpenPanel = page;
    page->ShowView();
    // Copied after ShowView, because showing a page can rebuild its content, as the island list
    // does. The flow gets no trigger here, since it is already waiting for the panel.
    current.SyncSiblings(other);
    current.ShowPanel(true);
}

void SocialPanelManager::OnOpenRequest(RequestSocialPanelOpenEvent &event) {
    // Does nothing if the current panel has no such page. As this is a swap, a request for the
    // page that is already open closes it.
    if (SocialPanelCanvasView *page = CurrentSocialPanel().GetPanelViewOfType(event.PanelType))
        SwapPanelTo(*page);
}

// --- A page's tab ---

void SocialPanelButton::OnCreated() {
    localButton->Clicked.Add(Delegate(this, &SocialPanelButton::ToggleSize));
    // The size set in the scene counts as the normal one, and the tab returns to it when it is
    // reset.
    defaultScale = GetTransform()->LocalScale();
    Services::Event()->AddEventHandler<SocialPanelSwapEvent>(this, &SocialPanelButton::OnSwap);
    Services::Event()->AddEventHandler<OpenSocialPanelEvent>(this, &SocialPanelButton::OnOpen);
    Services::Event()->AddEventHandler<HidingSocialPanelEvent>(this, &SocialPanelButton::ResetSize);
    Services::Event()->AddEventHandler<CloseSocialPanelEvent>(this, &SocialPanelButton::ResetSize);
}

// Enlarges the tab if its page is open, even when something else has opened the page.
void SocialPanelButton::OnOpen() { SetToggled(socialPanelCanvasView->IsShowing()); }

void SocialPanelButton::OnSwap(SocialPanelSwapEvent &event) {
    // A change of page within an open panel sends no OpenSocialPanelEvent, so the tab of the old
    // page has to shrink here.
    if (event.socialPanelCanvasView != socialPanelCanvasView.Get())
        ResetSize();
}

void SocialPanelButton::ToggleSize() {
    // The same check as in ShowPanel, so that a tab does not grow when its tap opens nothing.
    if (socialPanelCanvasView->CanInteract())
        SetToggled(!toggeledOn);
}

void SocialPanelButton::SetToggled(bool isOn) {
    toggeledOn = isOn;
    // toggledScale replaces the normal scale and is not multiplied with it.
    GetTransform()->SetLocalScale(isOn ? toggledScale : defaultScale);
}

void SocialPanelButton::OnPointerDown(PointerEvent &) {
    // Counts from the normal scale even if the tab is enlarged: 1 becomes 0.95 on each axis.
    // Pressing and releasing leave toggeledOn as it is.
    GetTransform()->SetLocalScale(defaultScale - Vector3(0.05f, 0.05f, 0.05f));
}
void SocialPanelButton::OnPointerUp(PointerEvent &) { GetTransform()->SetLocalScale(defaultScale); }

// Translated once, when the object is created.
void SocialPanelTitleRibbonSwap::OnCreated() { titleText->SetText(Services::Translation()->Translate(translationKey)); }

void SocialPanelCanvasView::Describe(TypeDescription<SocialPanelCanvasView> type) {
    type.Base<CanvasView>()
        .Fields<&SocialPanelCanvasView::socialPanelType>()
        .Methods<&SocialPanelCanvasView::ShowPanel, &SocialPanelCanvasView::OpenPrivacyPolicy>();
}
// alreadyInteracted and backButtonListener are not described, since they are set while the game
// runs.
void SocialPanel::Describe(TypeDescription<SocialPanel> type) {
    type.Base<Component>()
        .Interface<ISocialPanel>()
        .Fields<&SocialPanel::animationComponent, &SocialPanel::showPanelAnimation, &SocialPanel::hidePanelAnimation,
                &SocialPanel::backgroundOverlay, &SocialPanel::panelViews>()
        .Methods<&SocialPanel::ClosePanel>();
}
void SocialPanelManager::Describe(TypeDescription<SocialPanelManager> type) {
    type.Base<Component>()
        .Fields<&SocialPanelManager::socialPanelPortrait, &SocialPanelManager::socialPanelLandscape>();
}
// defaultScale is left out, because OnCreated reads it from the transform.
void SocialPanelButton::Describe(TypeDescription<SocialPanelButton> type) {
    using Self = SocialPanelButton;
    type.Base<Component>().Fields<&Self::socialPanelCanvasView, &Self::localButton, &Self::toggledScale>();
}
void SocialPanelTitleRibbonSwap::Describe(TypeDescription<SocialPanelTitleRibbonSwap> type) {
    type.Base<Component>()
        .Fields<&SocialPanelTitleRibbonSwap::translationKey, &SocialPanelTitleRibbonSwap::titleText>();
}
DESCRIBED_TYPE(SocialPanelCanvasView, "Tarrowby.SocialPanelCanvasView")
DESCRIBED_TYPE(SocialPanel, "Tarrowby.SocialPanel")
DESCRIBED_TYPE(SocialPanelManager, "Tarrowby.SocialPanelManager")
DESCRIBED_TYPE(SocialPanelButton, "Tarrowby.SocialPanelButton")
DESCRIBED_TYPE(SocialPanelTitleRibbonSwap, "Tarrowby.SocialPanelTitleRibbonSwap")

}
