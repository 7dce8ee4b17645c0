/*
 * Builds a popup as a tree of scene objects, keeps it fitted to the screen and takes it down
 * again. Open creates the canvas, a content area for each supported orientation and the elements
 * in them, then lays them out and starts the intro. Each frame fades the background, checks the
 * back key and, unless automatic rotation is off, lays out again when the screen has turned.
 * Clicks leave through OnButtonClicked. Once Close has set isClosing, clicks are ignored, the
 * background fades out, and the outro ends in Destroy.
 */
#include "GameServices/crm/v3/popup/PopupView.h"

#include "Foundation/Describe.h"
#include "GameServices/popup/PopupCanvas.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

namespace gs::crm::v3::popup {

using containers::PopupButton;
using data::Data;

// A missing entry leaves automatic rotation on; only an explicit false turns it off.
void PopupView::SetupOptions(const Dictionary &config) {
    autoRotationEnabled = Data::Opt<bool>(config, CFG_ENTRY_ENABLE_AUTO_ROTATION, true);
}

// --- Building ---

void PopupView::Open() {
    bg = containers::PopupBackground(Data::Opt<Dictionary>(PopupData, "bg", nullptr));
    intro = containers::PopupAnimation(Data::Opt<Dictionary>(PopupData, "intro", nullptr));
    outro = containers::PopupAnimation(Data::Opt<Dictionary>(PopupData, "outro", nullptr));
    instantiator.emplace(&PopupView::InstantiateElement);
    AddCanvas();

    SceneObject *content = SceneObject::New<RectTransform>("Content", GetTransform());
    RequireRect(*content).Stretch();
    // The content areas become children of the object that holds the transition, so it must exist
    // before AddContentArea runs.
    popupAnimation = content->AddComponent<transitions::PopupTransition>();
    if (SupportedOrientationsHelper->SupportsPortrait())
        AddContentArea(true);
    if (SupportedOrientationsHelper->SupportsLandscape())
        AddContentArea(false);
    for (const bool isPortrait : {true, false})
        BuildElements(isPortrait);
    if (HiddenCloseBtnEnabled)
        AttachHiddenCloseButton();

    if (ExternalContainer) {
        GetTransform()->SetParent(ExternalContainer->GetTransform());
    } else {
        Host()->SurviveSceneLoads();
        Host()->AddComponent<CanvasScaler>()->SetMatchMode(ScreenMatchMode::Expand);
        GetComponent<Canvas>()->SetReferencePixelsPerUnit(250);
    }
    // Needs the parent or the scaler set just above: an attached popup is sized by its parent, any
    // other through its CanvasScaler.
    LayOut();
    popupAnimation->Init(intro, outro);
    popupAnimation->Animate(true, {this, [this] { OnOpen.Raise(); }});
}

void PopupView::AddCanvas() {
    constexpr int order = 100;
    Host()->AddComponent<gs::popup::PopupCanvas>();
    GetComponent<Canvas>()->SetSortingOrder(order);
    if (!EventSystem::Current())
        SceneObject::New("EventSystem")->AddComponent<EventSystem>();
    // Without a background the image stays null, which FadeBackground and LayOut check for.
    if (!bg.IsAvailable())
        return;
    if (bg.alpha > 255)
        throw OverflowError(Format("An alpha of {0} is too much", bg.alpha));
    background = Host()->AddComponent<Image>();
    background->SetColor(containers::ParseColor(*bg.color, bg.alpha));
    // Starts invisible. The tint's alpha carries the fade from 0 to 1, apart from the alpha of the
    // colour itself.
    background->SetTint(Color::White.WithAlpha(0));
}

// At 5 per second a full fade takes 0.2 seconds: a frame of 0.02 seconds moves the alpha by 0.1.
// MoveTowards stops at the target, and closing midway fades back from the alpha reached so far.
void PopupView::FadeBackground() const {
    constexpr float perSecond = 5;
    if (background)
        background->SetTint(Color::White.WithAlpha(
            Math::MoveTowards(background->Tint().a, isClosing ? 0 : 1, FrameTime::Delta() * perSecond)));
}

void PopupView::AddContentArea(bool isPortrait) {
    SceneObject *area =
        SceneObject::New<RectTransform>(isPortrait ? "portrait" : "landscape", popupAnimation->GetTransform());
    (isPortrait ? portraitPopup : landscapePopup) = area;
    RectTransform &transform = RequireRect(*area);
    PlaceContentArea(transform, isPortrait);
    // Both anchors share one point, so the size delta is the area's whole size, and a zero
    // position puts its pivot exactly on that point.
    transform.SetAnchoredPosition(Vector2::Zero);
    transform.SetSizeDelta(Vector2(float(SupportedOrientationsHelper->GetValue<int32_t>("w", isPortrait)),
                                   float(SupportedOrientationsHelper->GetValue<int32_t>("h", isPortrait))));
}

void PopupView::PlaceContentArea(RectTransform &area, bool isPortrait) const {
    const auto position = SupportedOrientationsHelper->OptValue<Dictionary>("position", isPortrait);
    const auto margins = Data::Opt<Dictionary>(position, "margins", nullptr);
    // Margins are percentages of the parent: a y of 5 becomes 0.05, so anchor "t" gives the point
    // (0.5, 0.95) with the pivot on the area's top edge, which leaves 5% free above it. The centre
    // ignores both margins, and the middle of a side ignores the one along that side.
    const float x = margins ? Data::Get<float>(margins, "x") / 100 : 0;
    const float y = margins ? Data::Get<float>(margins, "y") / 100 : 0;
    const std::string anchor = Data::Opt<std::string>(position, "anchor", std::string(ANCHOR_POINT_CENTER));

    struct Place {
        std::string_view anchor;
        Vector2 point;
        Vector2 pivot;
    };
    const Place places[] = {
        {ANCHOR_POINT_TOP_LEFT, {x, 1 - y}, {0, 1}},       {ANCHOR_POINT_TOP, {0.5f, 1 - y}, {0.5f, 1}},
        {ANCHOR_POINT_TOP_RIGHT, {1 - x, 1 - y}, {1, 1}},  {ANCHOR_POINT_LEFT, {x, 0.5f}, {0, 0.5f}},
        {ANCHOR_POINT_CENTER, {0.5f, 0.5f}, {0.5f, 0.5f}}, {ANCHOR_POINT_RIGHT, {1 - x, 0.5f}, {1, 0.5f}},
        {ANCHOR_POINT_BOTTOM_LEFT, {x, y}, {0, 0}},        {ANCHOR_POINT_BOTTOM, {0.5f, y}, {0.5f, 0}},
        {ANCHOR_POINT_BOTTOM_RIGHT, {1 - x, y}, {1, 0}},
    };
    const auto *place = std::ranges::find(places, anchor, &Place::anchor);
    if (place == std::end(places))
        throw APIError("Unsupported anchor point: {0}", anchor.empty() ? "null" : anchor);
    area.SetAnchorMin(place->point);
    area.SetAnchorMax(place->point);
    area.SetPivot(place->pivot);
}

void PopupView::BuildElements(bool isPortrait) {
    SceneObject *area = AreaOf(isPortrait).Get();
    if (!area)
        return;
    for (const auto &asset : isPortrait ? PortraitAssets : LandscapeAssets) {
        elements::CRMv3AssetBehaviour *behaviour =
            instantiator->InstantiateAsset(*asset, {this, &PopupView::ButtonClicked}, *area);
        // Elements with the same id in both orientations share an entry here, so ShowAsset and
        // HideAsset change both at once. The lists per orientation serve to notify only the
        // elements concerned when the screen turns.
        instantiatedAssets[asset->id].push_back(behaviour);
        (isPortrait ? portraitAssetsBehaviours : landscapeAssetsBehaviours).push_back(behaviour);
        if (!asset->visible)
            behaviour->Hide();
    }
}

RectTransform *PopupView::InstantiateElement(const std::string &objectName, SceneObject &parent) {
    SceneObject *object = SceneObject::New<RectTransform>(objectName, parent.GetTransform());
    RectTransform &transform = RequireRect(*object);
    // Pins the element, with no size yet, to the parent's lower left corner, from which
    // descriptions measure positions.
    transform.SetPivot(Vector2::Zero);
    transform.SetAnchorMin(Vector2::Zero);
    transform.SetAnchorMax(Vector2::Zero);
    transform.SetOffsetMin(Vector2::Zero);
    transform.SetOffsetMax(Vector2::Zero);
    return &transform;
}

void PopupView::AttachHiddenCloseButton() {
    // Has the form of a service description, so the back key takes the same path as a click on a
    // visible button. Only "p" is filled in, which is enough because the button is built as
    // portrait.
    const Dictionary place{{"x", 0}, {"y", 0}, {"w", 0}, {"h", 0}, {"url", ""}};
    const Dictionary description{{"id", "__back__"},
                                 {"type", "btn"},
                                 {"p", place},
                                 {"visible", false},
                                 {"onClick", List{Dictionary{{"action", "close"}}}}};
    hiddenCloseBtn.emplace(description, true);
    // Refers to the member, which OnUpdate needs again for the back key. The parent is the content
    // object and not an area, so LayOut doesn't deactivate the button with an orientation.
    elements::CRMv3AssetBehaviour *behaviour =
        instantiator->InstantiateAsset(*hiddenCloseBtn, {this, &PopupView::ButtonClicked}, *popupAnimation->Host());
    instantiatedAssets[hiddenCloseBtn->id].push_back(behaviour);
    behaviour->Hide();
}

// --- Screen orientation ---

void PopupView::OnUpdate() {
    FadeBackground();
    // Takes the back key even without a hidden close button, so that nothing behind the popup reacts to it.
    if (!ExternalContainer && GetComponent<gs::popup::PopupCanvas>()->TakeBackKey() && hiddenCloseBtn)
        ButtonClicked(*hiddenCloseBtn);
    if (!autoRotationEnabled || inPortraitOrientation == crm::SupportedOrientationsHelper::IsScreenPortrait())
        return;
    try {
        LayOut();
    } catch (...) {
        // Only logs the error: the popup must stay open, as the player can still close it.
        logger.Error("The popup {0} has a fault in its other orientation", Name(), std::current_exception());
    }
}

// With automatic rotation on, this only warns and changes nothing. Otherwise errors from LayOut
// reach the caller, unlike those in OnUpdate.
void PopupView::ActivateCurrentOrientation() {
    if (autoRotationEnabled)
        logger.Warn("Trying to activate current orientation manually without disabling crm.{0} startup info option",
                    CFG_ENTRY_ENABLE_AUTO_ROTATION);
    else
        LayOut();
}

void PopupView::LayOut() {
    // Stored before the steps below can throw, so that OnUpdate tries a faulty orientation once
    // per turn and not again in each frame.
    inPortraitOrientation = crm::SupportedOrientationsHelper::IsScreenPortrait();
    // Deactivates the other orientation first, since both may share a video's player.
    DeactivateOrientation(!inPortraitOrientation);
    ActivateOrientation(inPortraitOrientation);
    // An unsupported orientation has no area to show and its resolution isn't read. The background
    // is switched off as well, so the popup shows nothing until the screen turns back.
    const bool isSupported = SupportedOrientationsHelper->SupportsCurrentOrientation();
    if (isSupported && ExternalContainer) {
        ApplyAttachmentOptions();
    } else if (CanvasScaler *scaler = GetComponent<CanvasScaler>(); isSupported && scaler) {
        scaler->SetReferenceResolution(ReferenceResolution());
    }
    if (background)
        background->SetEnabled(isSupported);
}

void PopupView::ActivateOrientation(bool isPortrait) const {
    if (const Ref<SceneObject> &area = AreaOf(isPortrait))
        area->SetActive(true);
    for (const auto &behaviour : BehavioursOf(isPortrait))
        behaviour->OrientationActivated();
}

void PopupView::DeactivateOrientation(bool isPortrait) const {
    if (const Ref<SceneObject> &area = AreaOf(isPortrait))
        area->SetActive(false);
    for (const auto &behaviour : BehavioursOf(isPortrait))
        behaviour->OrientationDeactivated();
}

Vector2 PopupView::ReferenceResolution() const {
    const Dictionary resolution = SupportedOrientationsHelper->GetCurrentOrientationRefResolution();
    const auto width = Data::Get<int32_t>(resolution, "w");
    const auto height = Data::Get<int32_t>(resolution, "h");
    // ApplyAttachmentOptions divides by these values, so zero must not get through.
    if (width <= 0 || height <= 0)
        throw APIError("A reference resolution of {0} by {1} shows nothing", width, height);
    return Vector2(float(width), float(height));
}

void PopupView::ApplyAttachmentOptions() const {
    const auto *parent = dynamic_cast<RectTransform *>(GetTransform()->Parent());
    if (!AttachmentOptions || !parent || !AttachmentOptions->scaleWithinParent)
        return;
    RectTransform &transform = RequireRect(*Host());
    transform.Stretch();
    transform.SetLocalScale(Vector3::One);

    // Automatic detection fits the width on a wide screen, and the height on an upright or square
    // one.
    const bool usesWidth = AttachmentOptions->autoDetectScaleOrientation ? Screen::Width() > Screen::Height()
                                                                         : AttachmentOptions->scaleUsingWidth;
    const Vector2 reference = ReferenceResolution();
    // With a parent 540 wide and a reference width of 1080 the scale is 0.5. It is set and not
    // multiplied, so repeated layouts don't add up.
    const float scale = usesWidth ? parent->Width() / reference.x : parent->Height() / reference.y;
    // Scales the children and leaves alone the content object itself, which carries the
    // transition.
    for (Transform *part : popupAnimation->GetTransform()->Children())
        part->SetLocalScale(Vector3::One * scale);
}

// --- Buttons and assets ---

void PopupView::ButtonClicked(PopupButton &button) {
    if (!isClosing)
        OnButtonClicked.Raise(button.id, button.relatedActions);
}

// An unknown id is ignored. Elements of the orientation that isn't on screen change too, so the
// state holds after a turn.
void PopupView::ShowAsset(const std::string &assetId) const {
    const auto found = instantiatedAssets.find(assetId);
    if (found == instantiatedAssets.end())
        return;
    for (const auto &behaviour : found->second)
        behaviour->Show();
}

void PopupView::HideAsset(const std::string &assetId) const {
    const auto found = instantiatedAssets.find(assetId);
    if (found == instantiatedAssets.end())
        return;
    for (const auto &behaviour : found->second)
        behaviour->Hide();
}

void PopupView::UpdateVideoOptions() const {
    for (const auto &[id, behaviours] : instantiatedAssets) {
        for (const auto &behaviour : behaviours) {
            if (const auto *video = dynamic_cast<elements::CRMv3VideoBehaviour *>(behaviour.Get()))
                video->UpdateOptions();
        }
    }
}

void PopupView::Close() {
    // Only the first call plays the outro; later ones find the flag set and return.
    if (std::exchange(isClosing, true))
        return;
    const auto onGone = [this] {
        Destroy();
        OnClose.Raise();
    };
    popupAnimation->Animate(false, {this, onGone});
}

// Called directly, this skips the outro and doesn't raise OnClose.
void PopupView::Destroy() {
    // The map holds the elements of both orientations and the hidden button, so this reaches all
    // that the view has instantiated.
    for (const auto &[id, behaviours] : instantiatedAssets) {
        for (const auto &behaviour : behaviours) {
            if (behaviour)
                behaviour->Dispose();
        }
    }
    Hostside::Destroy(Host());
}

void PopupView::Describe(TypeDescription<PopupView> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PopupView, "gs.crm.v3.popup.PopupView")

}
