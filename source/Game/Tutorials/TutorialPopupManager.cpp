/*
 * Shows and removes tutorial popups on request of events, and works out where they go. Overlay
 * events leave their cutouts in a list that later serves to place a popup beside them. Showing and
 * hiding run as routines that wait for the animators and then call onComplete. Both share the
 * lists objects and animators, which DestroyPopups empties, either after the hiding animation or
 * at once on a reset.
 */
#include "Game/Tutorials/TutorialPopupManager.h"

#include "Game/Tutorials/TutorialLookups.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Engine/UI/Tutorials/TutorialPopup.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

using Norvex::Services;
using Norvex::TutorialPopupData;

namespace {

using PopupAnchorH = TutorialPopupData::PopupAnchorH;
using PopupAnchorV = TutorialPopupData::PopupAnchorV;

constexpr std::string_view showTrigger = "Show";
constexpr std::string_view showImmediateTrigger = "ShowImmediate";
constexpr std::string_view hideTrigger = "Hide";

// The service is used without a check, so a tutorial manager has to be registered before the first
// popup event.
Norvex::ITutorialManager &RunningTutorials() { return *Norvex::ServiceRef<Norvex::ITutorialManager>(); }

void SetOnlyTrigger(Animator &animator, std::string_view trigger) {
    // A trigger set earlier and not yet used up could otherwise still take effect after the new
    // one, such as a Show after a Hide.
    for (const std::string_view other : {showTrigger, showImmediateTrigger, hideTrigger})
        animator.ResetTrigger(other);
    animator.SetTrigger(trigger);
}

bool IsFading(const Ref<Animator> &animator) {
    // The animator is checked in the loop's condition, so a null one counts as not fading and
    // can't hold up a waiting routine.
    for (int layer = 0; animator && layer < animator->LayerCount(); ++layer) {
        if (animator->IsInTransition(layer))
            return true;
    }
    return false;
}

// Offsets that aren't given in pixels are fractions of this size.
Vector2 AnchorOffsetIn(const TutorialPopupData &data, const Vector2 &size) {
    // An offset of (0.1, 20) with only usePixelsY set gives (100, 20) in a size of 1000 x 2000.
    return data.anchorOffset * Vector2(data.usePixelsX ? 1 : size.x, data.usePixelsY ? 1 : size.y);
}

// With a width of 1000 and cutouts from 400 to 600, LeftBetweenCutouts gives 200 and
// RightBetweenCutouts 800, the middles of the free strips. Without cutouts they give 250 and 750,
// like Left and Right. Anchors on a target give 0 here, and GetScreenPos replaces that.
float AnchorX(PopupAnchorH anchor, float width, const Rect &box) {
    switch (anchor) {
    case PopupAnchorH::Center:
        return width / 2;
    case PopupAnchorH::Left:
        return width / 4;
    case PopupAnchorH::LeftBetweenCutouts:
        return box.width > 0 ? box.XMin() / 2 : width / 4;
    case PopupAnchorH::Right:
        return width * 3 / 4;
    case PopupAnchorH::RightBetweenCutouts:
        return box.width > 0 ? (box.XMax() + width) / 2 : width * 3 / 4;
    default:
        return 0;
    }
}

// Works like AnchorX, with y growing upwards: for a height of 2000 and cutouts from 800 to 1200,
// TopBetweenCutouts gives 1600 and BottomBetweenCutouts 400.
float AnchorY(PopupAnchorV anchor, float height, const Rect &box) {
    switch (anchor) {
    case PopupAnchorV::Center:
        return height / 2;
    case PopupAnchorV::Top:
        return height * 3 / 4;
    case PopupAnchorV::TopBetweenCutouts:
        return box.height > 0 ? (box.YMax() + height) / 2 : height * 3 / 4;
    case PopupAnchorV::Bottom:
        return height / 4;
    case PopupAnchorV::BottomBetweenCutouts:
        return box.height > 0 ? box.YMin() / 2 : height / 4;
    default:
        return 0;
    }
}

// Returns the offset from the bubble's position to the point of the bubble that goes on the target.
Vector3 FillSpeechBubble(Norvex::TutorialPopup &popup, const TutorialPopupData &data) {
    popup.EnableNextButton(data.enableNextButton);
    popup.SetBadgeId(data.badgeId);
    if (!data.text.empty())
        popup.SetText(Services::Translation()->Translate(data.text));
    Vector3 anchor;
    if (popup.AnchorOffset()) {
        // The text has just been set and can change the bubble's size. Without the rebuild, the
        // anchor would be measured in the old layout.
        Layout::RebuildImmediately(popup.GetComponent<RectTransform>());
        anchor = popup.AnchorOffset()->Position() - popup.GetTransform()->Position();
    }
    popup.Setup();
    return anchor;
}

}

void TutorialPopupManager::OnCreated() {
    const auto events = Services::Event();
    events->AddEventHandler<Norvex::ShowTutorialOverlay>(this, &TutorialPopupManager::OnShowTutorialOverlay);
    events->AddEventHandler<Norvex::ShowTutorialOverlayV2>(this, &TutorialPopupManager::OnShowTutorialOverlayV2);
    events->AddEventHandler<Norvex::HideTutorialOverlay>(this, &TutorialPopupManager::OnHideTutorialOverlay);
    events->AddEventHandler<Norvex::ShowTutorialPopup>(this, &TutorialPopupManager::OnShowTutorialPopup);
    events->AddEventHandler<Norvex::HideTutorialPopup>(this, &TutorialPopupManager::OnHideTutorialPopup);
    events->AddEventHandler<Norvex::ResetTutorialComponents>(this, &TutorialPopupManager::OnResetTutorialComponents);
}

void TutorialPopupManager::OnShowTutorialOverlay(Norvex::ShowTutorialOverlay &event) {
    cutouts.assign(event.cutouts.begin(), event.cutouts.end());
}

void TutorialPopupManager::OnShowTutorialOverlayV2(Norvex::ShowTutorialOverlayV2 &event) {
    cutouts.assign(event.cutouts.begin(), event.cutouts.end());
}

// --- Showing ---

void TutorialPopupManager::OnShowTutorialPopup(Norvex::ShowTutorialPopup &event) {
    Norvex::AbstractTutorialComponent *named = RunningTutorials().GetComponent(event.parentComponent.Id());
    // A component that isn't found, or has no RectTransform, leaves the popup in the container.
    Transform *parent = named && named->RectTransform() ? named->RectTransform() : container.Get();
    StartRoutine(OnShowTutorialPopupAsync(event.data, parent, event.onComplete));
}

// Data and callback are taken by value, because the routine goes on after the event that carried
// them is gone.
Routine TutorialPopupManager::OnShowTutorialPopupAsync(TutorialPopupData data, Ref<Transform> parent,
                                                       Action onComplete) {
    // Overlay events that arrive later in the same frame can still fill the cutouts before the
    // popup is placed by them.
    co_await NextFrame();
    const Ref<Animator> animator =
        data.popupTemplate ? CreatePopup(data, parent.Get()).GetComponentInChildren<Animator>() : nullptr;
    if (animator) {
        animators.push_back(animator);
        // During a refresh the popup appears without its usual animation, as
        // OnHideTutorialPopupAsync also skips the hiding.
        SetOnlyTrigger(*animator, RunningTutorials().Refreshing() ? showImmediateTrigger : showTrigger);
        // Gives the trigger a frame to start its transition; otherwise IsFading could be false at
        // once and onComplete would come too early. The popup may be destroyed meanwhile, so the
        // animator is checked again.
        co_await NextFrame();
        if (animator && data.animTrigger)
            data.animTrigger->ApplyTo(*animator);
        co_await WaitWhile([&] { return IsFading(animator); });
    }
    // Also reached without a template or an animator, so the caller isn't left waiting.
    onComplete();
}

SceneObject &TutorialPopupManager::CreatePopup(const TutorialPopupData &data, Transform *parent) {
    SceneObject &object = *Instantiate(data.popupTemplate, parent);
    // Listed right away, so that DestroyPopups also finds popups that have no animator.
    objects.emplace_back(&object);
    if (const auto canvas = object.GetComponent<Canvas>(); canvas && !data.sortingLayerName.empty()) {
        canvas->SetOverridesSorting(true);
        canvas->SetSortingLayer(data.sortingLayerName);
    }
    const auto popup = object.GetComponent<Norvex::TutorialPopup>();
    const Vector3 anchor = popup ? FillSpeechBubble(*popup, data) : Vector3::Zero;
    // Without a camera, as on the title screen, canvases use pixels.
    const Camera *camera = Norvex::ICameraService::Main();
    const Vector3 target = GetScreenPos(data);
    // Moves the popup so that its anchor, not its own position, lies on the target: for a target
    // at x = 5 and an anchor 2 to the right, the popup goes to 3. Its z stays as it was.
    const Vector3 place = (camera ? camera->ScreenToWorldPoint(target) : target) - anchor;
    object.GetTransform()->SetPosition({place.x, place.y, object.GetTransform()->Position().z});
    return object;
}

// --- Positions ---

Vector2 TutorialPopupManager::GetScreenPos(const TutorialPopupData &data) const {
    const Vector2 screen(Screen::Size());
    const Rect box = GetCutoutBoundingBox();
    Vector2 point = AnchorOffsetIn(data, screen);
    point += Vector2(AnchorX(data.anchorH, screen.x, box), AnchorY(data.anchorV, screen.y, box));
    // A target replaces the whole coordinate, including the offset added above, since
    // GetComponentPos and GetTilePos add their own in the target's size. The axes are independent:
    // x may follow a tile while y follows the screen.
    if (data.anchorH == PopupAnchorH::TargetComponent)
        point.x = GetComponentPos(data).x;
    else if (data.anchorH == PopupAnchorH::TargetBoardTile)
        point.x = GetTilePos(data).x;
    if (data.anchorV == PopupAnchorV::TargetComponent)
        point.y = GetComponentPos(data).y;
    else if (data.anchorV == PopupAnchorV::TargetBoardTile)
        point.y = GetTilePos(data).y;
    return point;
}

Vector2 TutorialPopupManager::GetComponentPos(const TutorialPopupData &data) const {
    Norvex::AbstractTutorialComponent *target = RunningTutorials().GetComponent(data.componentDataId.Id());
    // Without a usable component the whole screen serves as the box, so the popup goes to its
    // middle, and the offset becomes a fraction of the screen.
    const Rect box =
        target && target->RectTransform() ? target->GetBoundingBox() : Rect(Vector2::Zero, Vector2(Screen::Size()));
    return box.Center() + AnchorOffsetIn(data, box.Size());
}

Vector2 TutorialPopupManager::GetTilePos(const TutorialPopupData &data) const {
    const Camera *camera = Norvex::ICameraService::Main();
    const MatchGame::TileView *tile = PlayedTile(data.tileGridKey);
    if (!camera || !tile)
        return Vector2(Screen::Size()) / 2;
    const Vector3 position = tile->GetTransform()->Position();
    const Vector2 middle = camera->WorldToScreenPoint(position).XY();
    // The tile's size on screen is the distance between two projected points. If they lie at (300,
    // 400) and (380, 480), the size is 80 x 80, and an offset of 0.5 each way leads to (340, 440).
    const Vector2 size = camera->WorldToScreenPoint(position + Vector3(tile->Size())).XY() - middle;
    return middle + AnchorOffsetIn(data, size);
}

Rect TutorialPopupManager::GetCutoutBoundingBox() const {
    std::vector<Rect> boxes;
    for (const Ref<Norvex::ITutorialCutoutBoundingBox> &cutout : cutouts) {
        // A cutout may be gone by the time a popup is placed, so null ones are passed over.
        if (cutout)
            boxes.push_back(cutout->GetBoundingBox());
    }
    return Norvex::BoxAround(boxes);
}

// --- Hiding ---

void TutorialPopupManager::OnHideTutorialPopup(Norvex::HideTutorialPopup &event) {
    StartRoutine(OnHideTutorialPopupAsync(event.onComplete));
}

Routine TutorialPopupManager::OnHideTutorialPopupAsync(Action onComplete) {
    // During a refresh the popups go at once, without an animation or a wait.
    if (!RunningTutorials().Refreshing()) {
        for (const Ref<Animator> &animator : animators) {
            if (animator)
                SetOnlyTrigger(*animator, hideTrigger);
        }
        // As when showing, the transitions need a frame to begin before IsFading can see them.
        co_await NextFrame();
        co_await WaitWhile([this] { return std::ranges::any_of(animators, IsFading); });
    }
    // Comes before onComplete, so that a popup requested in the callback isn't destroyed along
    // with the old ones.
    DestroyPopups();
    onComplete();
    Services::Event()->Dispatch<Norvex::TutorialPopupHidden>();
}

// Removes all popups at once. Callers that wait for a popup to appear or disappear aren't called back.
void TutorialPopupManager::OnResetTutorialComponents() {
    // Has to come first: a routine still waiting in OnShowTutorialPopupAsync would otherwise
    // create its popup after DestroyPopups.
    StopAllRoutines();
    cutouts.clear();
    DestroyPopups();
    Services::Event()->Dispatch<Norvex::TutorialPopupHidden>();
}

void TutorialPopupManager::DestroyPopups() {
    // The exchange empties the member before the first Destroy, so the loop runs over a list that
    // nothing else can change.
    for (const Ref<SceneObject> &object : std::exchange(objects, {}))
        Destroy(object);
    animators.clear();
}

void TutorialPopupManager::Describe(TypeDescription<TutorialPopupManager> type) {
    type.Base<Component>().Fields<&TutorialPopupManager::container>();
}
void TutorialViewsInstaller::Describe(TypeDescription<TutorialViewsInstaller> type) {
    type.Base<AssetTemplateInstaller<TutorialPopupManager>>();
}
DESCRIBED_TYPE(TutorialPopupManager, "Tarrowby.TutorialPopupManager")
DESCRIBED_TYPE(TutorialViewsInstaller, "Tarrowby.TutorialViewsInstaller")

}
