/*
 * Moves views on and off a stack, and keeps the sibling order, the overlay and the world behind in
 * step with it. Root views are kept by type in rootCanvasViews, and SwapRootCanvasView makes one
 * of them the start of a new stack. PushCanvasView orders the siblings and may wait for the
 * overlay before FinishPush stacks the view. Removal comes through events: when a view's hiding
 * completes, OnCanvasViewHideComplete erases it and ShowTopView brings back the one below. While a
 * snapshot stands in for the world, disabledWorld records what SwitchWorldOn has to restore.
 */
#include "Engine/UI/Screens/UIManager.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/CanvasEffect.h"
#include "Engine/UI/Screens/CanvasFactories.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/RectTransform.h"

namespace Norvex {

// The default argument is evaluated where Warn is called, so the log names that place and not this
// function.
static void Warn(std::string_view message, CallSite site = std::source_location::current()) {
    Services::GetLogger<UIManager>().Warn({message, site});
}

static void ReportError(std::string_view message, CallSite site = std::source_location::current()) {
    Services::GetLogger<UIManager>().Error({message, site});
}

UIManager::UIManager() {
    const auto events = Services::Event();
    events->AddEventHandler<CanvasViewHideBegin>(this, &UIManager::OnCanvasViewHideBegin);
    events->AddEventHandler<CanvasViewHideComplete>(this, &UIManager::OnCanvasViewHideComplete);
    events->AddEventHandler<ScreenOrientationChangeEvent>(this, &UIManager::OnScreenChange);
    events->AddEventHandler<ScreenResolutionChangeEvent>(this, &UIManager::OnScreenChange);
}

IScreenManager &UIManager::ScreenManager() const { return *ServiceRef<IScreenManager>(); }

ScreenOrientation UIManager::CurrentScreenOrientation() const { return ScreenManager().CurrentScreenOrientation(); }

void UIManager::ForceScreenOrientation(ScreenOrientation newScreenOrientation) {
    ScreenManager().ForceScreenOrientation(newScreenOrientation);
}

// --- Root views ---

// A view that is drawn in the world is placed at the origin and sets its own size; other views fill their parent.
static void PlaceRootView(RectTransform &rect) {
    const auto *canvas = rect.GetComponent<Canvas>();
    rect.SetSizeDelta(Vector2::Zero);
    // Only the depth is kept here. Anchors, pivot and scale stay as the view has them.
    if (canvas && canvas->Mode() == CanvasMode::World)
        return rect.SetPosition({0, 0, rect.Position().z});
    rect.SetAnchorMin(Vector2::Zero);
    rect.SetAnchorMax(Vector2::One);
    rect.SetPivot(Vector2::One / 2);
    rect.SetAnchoredPosition(Vector2::Zero);
    rect.SetLocalScale(Vector3::One);
}

CanvasView *UIManager::FindRootCanvasView(int32_t canvasViewType) const {
    const auto found = rootCanvasViews.find(canvasViewType);
    return found == rootCanvasViews.end() ? nullptr : found->second.Get();
}

void UIManager::LoadRootCanvasView(std::shared_ptr<CanvasViewConfig> config, ViewAction onLoadComplete) {
    if (!config || FindRootCanvasView(config->type)) {
        Warn("UIManager: Invalid attempt at loading root canvas view of type");
        return onLoadComplete(nullptr);
    }
    const auto onCreated = [this, config, onLoadComplete](const Ref<SceneObject> &object) {
        const auto view = object ? object->GetComponent<CanvasView>() : nullptr;
        if (view)
            AddRootCanvasView(*view, config);
        else
            ReportError(Format("Attempted to load CanvasView {0} but it returned null", config->type));
        // Looked up again because AddRootCanvasView destroys a duplicate. If two loads of one type
        // overlap, both callbacks get the view that was added first.
        onLoadComplete(view ? FindRootCanvasView(config->type) : nullptr);
    };
    ServiceRef<CanvasViewFactory>()->CreateByType(config->type)->WithValue({this, onCreated});
}

void UIManager::AddRootCanvasView(CanvasView &view, const std::shared_ptr<CanvasViewConfig> &config) {
    if (FindRootCanvasView(config->type)) {
        Warn(Format("Trying to add already LOADED canvas view of type {0}", config->type));
        return Destroy(view.Host());
    }
    if (const auto rect = view.GetComponent<RectTransform>())
        PlaceRootView(*rect);
    view.SetViewConfig(config);
    // Stays inactive until PushAndShowNewRootView activates it.
    view.Host()->SetActive(false);
    rootCanvasViews[config->type] = &view;
}

void UIManager::SwapRootCanvasView(int32_t canvasViewType, SceneObject *root) {
    if (currentRootCanvasView && currentRootCanvasView->ViewConfig()->type == canvasViewType)
        return;
    root3DHierarchy = root;
    // Forgets the old world's objects without switching them on. This comes before ClearViewStack,
    // because hiding views can lead to SwitchWorldOn.
    disabledWorld.clear();
    ClearViewStack();
    HideAndDisableRootViews(canvasViewType);
    PushAndShowNewRootView(canvasViewType);
    RootCanvasViewChangedEvent event;
    event.NewRootCanvasViewType = canvasViewType;
    Services::Event()->Dispatch(event);
}

void UIManager::HideAndDisableRootViews(int32_t exceptType) {
    for (const auto &[type, view] : rootCanvasViews) {
        // Holds the object itself, as an animated view calls disable only after this loop has
        // moved on.
        const Ref<SceneObject> object = view->Host();
        const Action disable(this, [object] { object->SetActive(false); });
        if (view->IsShowing() && view->HasAnimatedTransitions()) {
            view->Hide(disable);
            continue;
        }
        // Without an animation nothing else reports the end of hiding, so it is done here. The
        // view that is about to be shown then stays active.
        if (view->IsShowing())
            view->OnHideComplete();
        if (type != exceptType)
            disable();
    }
}

void UIManager::PushAndShowNewRootView(int32_t canvasViewType) {
    currentRootCanvasView = FindRootCanvasView(canvasViewType);
    if (!currentRootCanvasView)
        return ReportError("UIManager: Trying to swap to root view which is not loaded yet.");
    CanvasView &view = *currentRootCanvasView;
    // Must come before the push: if the view wants the overlay, PushCanvasView drops it when its
    // object is inactive at the overlay's callback.
    view.Host()->SetActive(true);
    PushCanvasView(view);
    if (view.HasAnimatedTransitions())
        view.Display();
    else
        view.OnShowComplete();
}

void UIManager::RefreshRootCanvasView(int32_t canvasViewType) {
    if (CanvasView *view = FindRootCanvasView(canvasViewType))
        view->RefreshView();
    else
        ReportError(Format("Unable to find existing CanvasView for type of {0}", canvasViewType));
}

// --- View stack ---

void UIManager::PushCanvasView(CanvasView &view) {
    if (!view.ViewConfig())
        return ReportError("UIManager: Canvas view or config was null when pushing CanvasView.");
    // The stacked views become the first children, in their order, and the new view becomes the last one.
    for (size_t i = canvasViewStack.size(); i-- > 0;)
        canvasViewStack[i]->GetTransform()->SetAsFirstSibling();
    view.GetTransform()->SetAsLastSibling();

    const CanvasViewConfig &config = *view.ViewConfig();
    // A plain view leaves the dimming where it belongs, behind the topmost stacked view that uses
    // it. With A dimmed and B plain on the stack, pushing C puts the overlay behind A.
    if (!config.useOverlay && !config.useSnapshotBackground) {
        const auto dimming =
            std::find_if(canvasViewStack.rbegin(), canvasViewStack.rend(),
                         [](const Ref<CanvasView> &stacked) { return stacked->ViewConfig()->useOverlay; });
        PlaceOverlayBehind(dimming == canvasViewStack.rend() ? nullptr : dimming->Get());
        return FinishPush(view);
    }
    // The overlay still shows an earlier view's snapshot, but this view only wants dimming, so the
    // picture goes and the world comes back first.
    if (!config.useSnapshotBackground && canvasOverlay->ShowsPicture())
        ClearViewManagementState(true);
    PlaceOverlayBehind(&view);
    // The view joins the stack only when the overlay calls back. Until then CurrentView still
    // returns the previous top.
    const auto onShown = [this, pushed = Ref(&view)] {
        // The view may have gone while the snapshot was taken.
        if (pushed && pushed->Host()->IsActiveSelf())
            FinishPush(*pushed);
        else
            ShowTopView();
    };
    canvasOverlay->ShowOverlay(view.ViewConfig(), {this, onShown});
}

void UIManager::FinishPush(CanvasView &view) {
    canvasViewStack.emplace_back(&view);
    if (view.ViewConfig()->useSnapshotBackground) {
        // Relies on the new view being on the stack already, since the loop spares the last entry.
        HideAllSubViews();
        if (root3DHierarchy && root3DHierarchy->IsActiveSelf())
            SwitchWorldOff(*root3DHierarchy);
    }
    view.ShowView();
}

// Null puts the overlay behind everything.
void UIManager::PlaceOverlayBehind(const CanvasView *view) {
    Transform &overlay = *canvasOverlay->GetTransform();
    // Moving the overlay to the front first makes the index below right wherever it was. From A,
    // B, overlay it goes to overlay, A, B. B then has index 2, and index 1 gives A, overlay, B.
    overlay.SetAsFirstSibling();
    if (view)
        overlay.SetSiblingIndex(view->GetTransform()->SiblingIndex() - 1);
}

void UIManager::HideAllSubViews() {
    // Makes OnCanvasViewHideComplete ignore views whose hiding completes during the loop, so they
    // stay on the stack and can be shown again.
    hidingSubViews = true;
    // Starts below the top: of three views, those at 1 and 0 are hidden. The stack must not be
    // empty, or the unsigned subtraction wraps around.
    for (size_t i = canvasViewStack.size() - 1; i-- > 0;)
        canvasViewStack[i]->HideView();
    hidingSubViews = false;
}

void UIManager::ClearViewStack() {
    for (size_t i = canvasViewStack.size(); i-- > 0;) {
        // Each view removes itself from the stack, and event handlers may remove more.
        if (i < canvasViewStack.size() && !FindRootCanvasView(canvasViewStack[i]->ViewConfig()->type))
            canvasViewStack[i]->HideView();
    }
    // Drops what is left: the root views, which were passed over above, and views whose hiding
    // hasn't completed yet.
    canvasViewStack.clear();
}

// --- Events from views ---

void UIManager::OnCanvasViewHideBegin(CanvasViewHideBegin &event) {
    const CanvasViewConfig &config = *event.ViewConfig();
    ClearViewManagementState(config.useOverlay || config.useSnapshotBackground);
}

// Removes the snapshot of the screen, as it no longer fits after a resize.
void UIManager::OnScreenChange() {
    if (canvasOverlay->ShowsPicture())
        ClearViewManagementState(true);
}

void UIManager::ClearViewManagementState(bool endsPicture) {
    if (endsPicture) {
        canvasOverlay->SetBackgroundTexture(nullptr);
        SwitchWorldOn();
    }
    // Iterates over a copy, so the loop stays valid if showing a view changes the stack.
    const std::vector<Ref<CanvasView>> views = canvasViewStack;
    for (const Ref<CanvasView> &view : views)
        view->ShowView();
}

// Switches off everything in this part of the world but the main camera and its parents, since that camera also renders
// the screens.
void UIManager::SwitchWorldOff(SceneObject &part) {
    const Camera *camera = ICameraService::Main();
    // A part without the main camera goes off as a whole. If the camera sits in a rig beside some
    // terrain, the terrain is switched off and the rig is searched further. Without a main camera
    // the entire part goes off.
    if (!camera || !camera->GetTransform()->IsChildOf(part.GetTransform())) {
        disabledWorld.emplace_back(&part);
        return part.SetActive(false);
    }
    const std::vector<Transform *> children = part.GetTransform()->Children();
    for (const Transform *child : children) {
        // Objects that were inactive before are not recorded, so SwitchWorldOn won't activate them
        // by mistake.
        if (child->Host()->IsActiveSelf())
            SwitchWorldOff(*child->Host());
    }
}

void UIManager::SwitchWorldOn() {
    // The list is emptied before anything is activated, so a repeated call finds nothing to do.
    for (const Ref<SceneObject> &part : std::exchange(disabledWorld, {})) {
        if (part)
            part->SetActive(true);
    }
}

void UIManager::OnCanvasViewHideComplete(CanvasViewHideComplete &event) {
    const std::shared_ptr<CanvasViewConfig> config = event.CanvasView->ViewConfig();
    // Root views don't leave the stack this way; SwapRootCanvasView replaces them.
    if (hidingSubViews || !config || FindRootCanvasView(config->type))
        return;
    for (size_t i = canvasViewStack.size(); i-- > 0;) {
        // The size is tested again because RemoveViewFromStack shows another view and sends an
        // event, whose handlers may shorten the stack.
        if (i < canvasViewStack.size() && canvasViewStack[i] == event.CanvasView)
            RemoveViewFromStack(i);
    }
}

void UIManager::RemoveViewFromStack(size_t index) {
    canvasViewStack.erase(canvasViewStack.begin() + ptrdiff_t(index));
    ShowTopView();
    // One remaining view, normally the root view, counts as cleared too.
    if (canvasViewStack.size() <= 1)
        Services::Event()->Dispatch<CanvasViewStackCleared>();
}

void UIManager::ShowTopView() {
    CanvasView *top = CurrentView();
    if (!top)
        return canvasOverlay->HideOverlay(true);
    // The view's snapshot of the screen has gone, so the world must be visible again.
    SwitchWorldOn();
    // Written into the view's own config, so from now on it counts as a view without a snapshot,
    // for instance when OnCanvasViewHideBegin decides whether to end the picture.
    top->ViewConfig()->useSnapshotBackground = false;
    top->ViewConfig()->isFullScreen = false;
    if (top->ViewConfig()->useOverlay)
        canvasOverlay->ShowOverlay(top->ViewConfig());
    else if (canvasOverlay->IsActive() && canvasOverlay->HideAttemptsCountdown() > 0)
        canvasOverlay->SetHideAttemptsCountdown(canvasOverlay->HideAttemptsCountdown() - 1);
    else
        canvasOverlay->HideOverlay(true);
    // Must precede PlaceOverlayBehind, which reads the view's sibling index.
    top->GetTransform()->SetAsLastSibling();
    PlaceOverlayBehind(top);
    top->ShowView();
}

// --- Effects ---

void UIManager::PlayCanvasEffect(int32_t effectType, Action onComplete, int32_t loopTimes) {
    const auto onCreated = [effectType, onComplete, loopTimes](const Ref<SceneObject> &object) {
        const auto effect = object ? object->GetComponent<CanvasEffect>() : nullptr;
        if (!effect) {
            ReportError(Format("The canvas effect {0} could not be loaded", effectType));
            // A failed load still completes, so the caller can go on without the effect.
            return onComplete();
        }
        effect->SetType(effectType);
        effect->StartRoutine(effect->Play(onComplete, loopTimes));
    };
    ServiceRef<CanvasEffectFactory>()->CreateByType(effectType)->WithValue(onCreated);
}

void UIManager::Describe(TypeDescription<UIManager> type) { type.Interface<IUserInterfaceService>(); }
DESCRIBED_TYPE(UIManager, "Norvex.UIManager")

}
