/*
 * Decides whether the device's back button may act, tells the enabled listener of a press, and can
 * turn the press into a tap on a close button. AndroidBackButtonTB1 asks the validators, and the
 * listener, registered under that type, raises OnHandle. A subscriber such as GamePopup then hands
 * its crosses to CloseCross::TapFreeOne, which looks for one that a finger could reach. While that
 * tap is being handled, the cross reports a different id, so that analytics can tell the key from
 * a finger.
 */
#include "Game/UI/BackButton.h"

#include "Game/UI/Guides/SimpleReparentingTutorialScrim.h"
#include "Game/UI/Guides/SimpleSpotlightBinder.h"

#include "Engine/UI/Tutorials/TutorialOverlay.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

using namespace Norvex;

bool BackButtonValidatorService::IsValid() {
    // A null entry counts as valid, and an empty list lets the back button through.
    return std::ranges::all_of(config.validatorList,
                               [](const Ref<AssetValidator> &validator) { return !validator || validator->IsValid(); });
}

void BackButtonValidatorServiceInstaller::SetConfigurationObject() {
    // Hands over a copy of the list, so later changes to the installer's own list don't reach the
    // service. The validators themselves are shared.
    Services().SetServiceConfigurationObject<IBackButtonValidatorService>(std::make_shared<Config>(config));
}

bool AndroidBackButtonTB1::CanHandle() {
    const ServiceRef<IBackButtonValidatorService> validators;
    // Without a validator service, nothing blocks the back button.
    return !validators || validators->IsValid();
}

// --- CloseCross: buttons that the back button taps ---

// Whether the hit object belongs to a guide. The back button ignores guides, so that the player can leave a screen even
// while a guide blocks all other taps.
static bool BelongsToGuide(const RaycastHit &hit) {
    const Canvas *canvas = hit.object ? Canvas::Of(*hit.object) : nullptr;
    // The layer name and the raycaster are checked for the hit itself, while the binder and the
    // scrim are also searched for among its parents. A hit without an object or a canvas counts as
    // no guide, so it can cover a cross.
    return canvas &&
           (canvas->SortingLayerName() == "Popup_Tutorials" || hit.object->GetComponent<TutorialGraphicRaycaster>() ||
            hit.object->GetTransform()->GetComponentInParent<SimpleSpotlightBinder>() ||
            hit.object->GetTransform()->GetComponentInParent<SimpleReparentingTutorialScrim>());
}

bool CloseCross::TapFreeOne(const std::vector<CloseCross *> &crosses) {
    const auto free = std::ranges::find_if(crosses, &CloseCross::IsFree);
    if (free == crosses.end())
        return false;
    const Ref<CloseCross> cross = *free;
    // IdOverride reads this flag while the click is handled, so it must be set before the tap is
    // sent. If it stayed set, a later tap by a finger would report the key's id.
    cross->isTappedByKey = true;
    // Sends the tap to the whole object, not only to its Button, since other components may react to taps, too.
    PointerEvent tap;
    EventSystem::Send(cross->Host(), &IPointerClickHandler::OnPointerClick, tap);
    // The tap may close the popup and destroy the cross, so the Ref is tested before the flag is
    // cleared.
    if (cross)
        cross->isTappedByKey = false;
    return true;
}

// Imitates a finger on the middle of the cross: the button must be usable, its middle must lie on
// the screen, and a raycast there must reach it before anything else but guides.
bool CloseCross::IsFree() const {
    const auto button = GetComponent<Button>();
    const EventSystem *fingers = EventSystem::Current();
    const Canvas *canvas = Canvas::Of(*this);
    if (!fingers || !canvas || !button || !button->IsActiveAndEnabled() || !button->IsInteractable())
        return false;
    const Vector3 middle = GetTransform()->LocalToWorld().MultiplyPoint(GetRectTransform()->Rect().Center());
    const Camera *camera = canvas->WorldCamera();
    // Without a camera, the canvas's world positions are taken as screen pixels. On a screen of
    // 1080 by 1920, a middle at (1100, 900) lies outside, so a cross that is still off to the side
    // isn't free.
    const Vector2 place = (camera ? camera->WorldToScreenPoint(middle) : middle).XY();
    if (!Rect(0, 0, float(Screen::Width()), float(Screen::Height())).Contains(place))
        return false;
    const std::vector<RaycastHit> hits = fingers->RaycastAll(place);
    // Compares the object that would handle the click, not the one hit, so a hit on an icon inside
    // the cross counts as its own.
    const auto isOwn = [this](const RaycastHit &hit) {
        return EventSystem::FindHandler<IPointerClickHandler>(hit.object.Get()) == Host();
    };
    // The first hit that is the cross's own or no guide decides. With the hits scrim, cross,
    // panel, the scrim is skipped and the cross is free; with panel, cross, it is covered. Testing
    // isOwn first lets a cross that is itself part of a guide be tapped.
    const auto top =
        std::ranges::find_if(hits, [&](const RaycastHit &hit) { return isOwn(hit) || !BelongsToGuide(hit); });
    return top != hits.end() && isOwn(*top);
}

std::optional<std::string> CloseCross::IdOverride() const {
    return isTappedByKey ? std::optional<std::string>(AndroidBackButtonPopupHandler::ANDROID_BACK_BUTTON_CLOSE)
                         : std::nullopt;
}

// --- The listener of the back button ---

// Finds the sound of the button that closes the screen. Leaves out each CloseCross, which plays its own.
void AndroidBackButtonListenerTB1::OnCreated() {
    for (PlaySoundClip *clip : GetComponentsInChildren<PlaySoundClip>()) {
        // The word may stand anywhere in the name, but its case must match: "ShopExitButton" fits
        // "Exit", "exit_button" doesn't. The first clip that fits is kept.
        const auto isInName = [clip](const std::string &word) { return clip->Name().find(word) != std::string::npos; };
        if (!playSoundClip && !clip->GetComponent<CloseCross>() && std::ranges::any_of(Buttons, isInName))
            playSoundClip = clip;
    }
}

void AndroidBackButtonListenerTB1::OnDestroyed() {
    // Withdraws the listener from the input events before it is gone.
    Disable();
    CoreBehaviour::OnDestroyed();
}

void AndroidBackButtonListenerTB1::Enable() {
    // Only a change from off to on sends Add. To move an enabled listener behind those added
    // since, call Disable first, as GamePopup::KeepBackKey does.
    if (!std::exchange(isListening, true))
        InputNotificationEvent::Send(Type::Of<AndroidBackButtonTB1>(), *this,
                                     InputNotificationEvent::ListenerOperation::Add);
}

void AndroidBackButtonListenerTB1::Disable() {
    if (std::exchange(isListening, false))
        InputNotificationEvent::Send(Type::Of<AndroidBackButtonTB1>(), *this,
                                     InputNotificationEvent::ListenerOperation::Remove);
}

void AndroidBackButtonListenerTB1::Notify() {
    // Without a subscriber there is no sound either, since the press closes nothing here.
    if (!isListening || OnHandle.IsEmpty())
        return;
    OnHandle.Raise();
    if (playSoundClip)
        playSoundClip->Play();
}

// --- Descriptions ---

void BackButtonValidatorServiceInstaller::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::validatorList>();
}
void BackButtonValidatorServiceInstaller::Describe(TypeDescription<BackButtonValidatorServiceInstaller> type) {
    type.Base<AbstractServiceInstaller<IBackButtonValidatorService, BackButtonValidatorService>>()
        .Fields<&BackButtonValidatorServiceInstaller::config>();
}
void BackButtonValidatorService::Describe(TypeDescription<BackButtonValidatorService> type) {
    // The constructor takes the same Config type that the installer registers in
    // SetConfigurationObject.
    type.Interface<IBackButtonValidatorService>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
void CloseCross::Describe(TypeDescription<CloseCross> type) { type.Base<RectComponent>(); }
void AndroidBackButtonTB1::Describe(TypeDescription<AndroidBackButtonTB1> type) { type.Base<AndroidBackButton>(); }
void AndroidBackButtonListenerTB1::Describe(TypeDescription<AndroidBackButtonListenerTB1> type) {
    type.Base<CoreBehaviour>().Fields<&AndroidBackButtonListenerTB1::Buttons>();
}
DESCRIBED_TYPE(BackButtonValidatorServiceInstaller, "Tarrowby.BackButtonValidatorServiceInstaller")
DESCRIBED_TYPE(BackButtonValidatorService, "Tarrowby.BackButtonValidatorService")
DESCRIBED_TYPE(CloseCross, "Tarrowby.CloseCross")
DESCRIBED_TYPE(AndroidBackButtonTB1, "Tarrowby.AndroidBackButtonTB1")
DESCRIBED_TYPE(AndroidBackButtonListenerTB1, "Tarrowby.AndroidBackButtonListenerTB1")

}
