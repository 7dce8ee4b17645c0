/*
 * Runs two guides that lead a new player to his profile: one points at the edit button on the
 * card, the other explains the name and then the pictures in the editor. Each is a small state
 * machine, in which TransitionToState is the place where a step is set up or cleared away. Both
 * darken the screen with a scrim and cut holes into it for the controls they talk about. The
 * card's guide ends with any new tap, while the editor's guide passes taps on to the highlighted
 * controls.
 */
#include "Game/Profile/PlayerProfileGuides.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/User.h"
#include "Game/Profile/PlayerProfileConfig.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Input.h"

#include <numbers>

namespace Tarrowby {

using namespace Norvex;
using enum PlayerProfileFtueState;

// --- Both guides ---

bool PlayerProfileAbstractFtueController::CanShowFtue() const {
    // Both guides stop for good once the profile has been edited or the guide has been seen. Only
    // the editor's guide sets the second mark, so finishing the card's guide doesn't prevent the
    // one in the editor.
    const UserIcon &icon = *ServiceRef<User>()->GetComponent<UserIcon>();
    return Services::Config()->Get<PlayerProfileConfig>()->FtueEnabled && !icon.HasEditedProfile() &&
           !icon.HasSeenFTUE();
}

void PlayerProfileAbstractFtueController::TransitionToState(int32_t newState) {
    // Numbers outside the enum are ignored. The test relies on NONE being the first state and
    // COMPLETE the last.
    if (newState >= int32_t(NONE) && newState <= int32_t(COMPLETE))
        TransitionToState(PlayerProfileFtueState(newState));
}

// Doesn't create the scrim only to hide it.
void PlayerProfileAbstractFtueController::HideScrim() const {
    if (cutoutScrimBinding->HasInstance())
        cutoutScrimBinding->Hide();
}

void PlayerProfileAbstractFtueController::AddCutouts(const std::vector<Ref<Image>> &images) const {
    for (const Ref<Image> &image : images)
        cutoutScrimBinding->AddCutout(image.Get());
}

void PlayerProfileAbstractFtueController::RemoveCutouts(const std::vector<Ref<Image>> &images) const {
    for (const Ref<Image> &image : images) {
        // Without a scrim there is no cutout to remove. AddCutouts has no such test, because it
        // needs the scrim.
        if (cutoutScrimBinding->HasInstance())
            cutoutScrimBinding->RemoveCutout(image.Get());
    }
}

// --- Guide on the card ---

// The guide needs the edit button, which is missing until the player has been logged in once.
bool PlayerProfileCardFtueController::CanShowFtue() const {
    return IsActiveAndEnabled() && editProfileButton->IsActiveAndEnabled() && state == NONE &&
           PlayerProfileAbstractFtueController::CanShowFtue();
}

void PlayerProfileCardFtueController::TryShowFtue() {
    if (CanShowFtue())
        TransitionToState(EDIT_PROFILE);
}

void PlayerProfileCardFtueController::TransitionToState(PlayerProfileFtueState newState) {
    // Everything from an earlier step is undone first, whatever the state was. So entering
    // EDIT_PROFILE twice leaves neither two tweens pulling at the arrow nor a cutout added twice.
    state = newState;
    arrowTween.Stop();
    editProfileFTUEArrow->SetActive(newState == EDIT_PROFILE);
    if (cutoutScrimBinding->HasInstance())
        cutoutScrimBinding->RemoveCutout(editProfileButton.Get());
    RemoveCutouts({editProfileFTUEArrowImage});
    if (newState != EDIT_PROFILE)
        return HideScrim();
    arrowTween = StartRoutine(Bob());
    cutoutScrimBinding->AddCutout(editProfileButton.Get());
    AddCutouts({editProfileFTUEArrowImage});
    cutoutScrimBinding->Show("Map_HUD_FTUE", 1);
}

void PlayerProfileCardFtueController::OnUpdate() {
    // The tap that opened the page began earlier, and doesn't count.
    const auto begins = [](const Touch &finger) { return finger.phase == TouchPhase::Began; };
    // Where the tap lands doesn't matter: one beside the edit button ends the guide too.
    if (state == EDIT_PROFILE && std::ranges::any_of(Input::Touches(), begins))
        TransitionToState(COMPLETE);
}

// Hides the scrim, which would stay without the card.
void PlayerProfileCardFtueController::OnDisabled() {
    if (state != NONE)
        ResetFtue();
}

Routine PlayerProfileCardFtueController::Bob() {
    constexpr float delay = 0.5f, duration = 0.5f;
    RectTransform &arrow = *editProfileFTUEArrow->GetComponent<RectTransform>();
    // The arrow's anchored position, as its Position is wrong until a new page has been laid out.
    if (!arrowRestsAt)
        arrowRestsAt = arrow.AnchoredPosition();
    // A routine that was stopped may have left the arrow halfway. That is also why the resting
    // place is stored only once: read again now, it could be a point on the way.
    arrow.SetAnchoredPosition(*arrowRestsAt);
    co_await WaitForSeconds(delay);
    for (float time = 0;; time += FrameTime::Delta()) {
        // A smooth swing from 0 to 1 and back in two durations. At time 0 the cosine is 1 and way
        // is 0, at 0.25 s way is 0.5, at 0.5 s it is 1, and at 1 s it is 0 again. The loop has no
        // end of its own, so the tween must be stopped.
        const float way = 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * time / duration);
        // Each frame starts from the resting place, otherwise the steps would add up and the arrow
        // would creep to its destination.
        arrow.SetAnchoredPosition(*arrowRestsAt);
        Vector3 place = arrow.Position();
        place.y += (tweenDestination->Position().y - place.y) * way;
        arrow.SetPosition(place);
        co_await NextFrame();
    }
}

// --- Guide in the editor ---

bool PlayerProfileEditPopupFtueController::CanShowFtue() const {
    // While the name step is showing, another call must not start it afresh.
    return PlayerProfileAbstractFtueController::CanShowFtue() && state != PlayerProfileFtueState::EDIT_NAME;
}

void PlayerProfileEditPopupFtueController::TryShowFtue() {
    if (CanShowFtue())
        TransitionToState(PlayerProfileFtueState::EDIT_NAME);
}

void PlayerProfileEditPopupFtueController::TransitionToState(PlayerProfileFtueState newState) {
    state = newState;
    // Only COMPLETE is remembered. A change to NONE clears the screen as well, but lets the guide
    // appear another time.
    if (newState == COMPLETE)
        ServiceRef<User>()->GetComponent<UserIcon>()->SetHasSeenFTUE(true);
    if (newState == PlayerProfileFtueState::EDIT_NAME)
        ShowNameStep();
    else if (newState == EDIT_ICON)
        ShowIconStep();
    else
        End();
}

void PlayerProfileEditPopupFtueController::ShowNameStep() {
    RemoveCutouts(editIconFtueImages);
    AddCutouts(editNameFtueImages);
    // The plain EDIT_NAME is the key of the text here. The state of the same name has to be
    // written with its enum.
    ShowStep(*editNameTooltipTarget, true, EDIT_NAME, editNameFtueImages, EDIT_ICON);
    // The scrim must be shown before the permission is tested, since ShowIconStep only swaps the
    // cutouts and relies on a scrim that is already there.
    cutoutScrimBinding->Show("Popup_Tutorials", 1);
    // Without this permission the name field is locked, so the guide goes on to the pictures.
    if (IAgeGateService::IsGranted(AgePermission::SocialNetworks))
        return;
    ftueTooltip->HideInstant();
    // This nested transition calls ShowStep again, which replaces the tap handler that was added a
    // moment ago.
    TransitionToState(EDIT_ICON);
}

void PlayerProfileEditPopupFtueController::ShowIconStep() {
    RemoveCutouts(editNameFtueImages);
    AddCutouts(editIconFtueImages);
    ShowStep(*editIconTooltipTarget, false, CHOOSE_AVATAR_AND_FRAME, editIconFtueImages, COMPLETE);
}

// Passes a tap at this point on to the control below it, if that lies on one of the images. Returns whether there was
// such a control.
static bool TapThrough(const std::vector<Ref<Image>> &images, const Vector2 &place) {
    const EventSystem *fingers = EventSystem::Current();
    // Goes through everything under the finger in the order of the raycast. Hits off the images
    // are passed over, which can include the continue button that received this tap. Without an
    // event system there are no hits, and the result is false.
    for (const RaycastHit &hit : fingers ? fingers->RaycastAll(place) : std::vector<RaycastHit>()) {
        const auto lies = [&](const Ref<Image> &image) {
            // A hit on a child counts as well, such as a text that lies on the image.
            return hit.object == image->Host() || hit.object->GetTransform()->IsChildOf(image->GetTransform());
        };
        SceneObject *tapped = EventSystem::FindHandler<IPointerClickHandler>(hit.object.Get());
        if (!tapped || std::ranges::none_of(images, lies))
            continue;
        PointerEvent finger;
        // Press and release share one place, so the control sees a tap that didn't move.
        finger.position = finger.pressPosition = place;
        finger.hit = finger.pressHit = hit;
        EventSystem::Send(tapped, &IPointerDownHandler::OnPointerDown, finger);
        EventSystem::Send(tapped, &IPointerUpHandler::OnPointerUp, finger);
        return EventSystem::Send(tapped, &IPointerClickHandler::OnPointerClick, finger);
    }
    return false;
}

void PlayerProfileEditPopupFtueController::ShowStep(RectTransform &target, bool isBelow, std::string_view textKey,
                                                    const std::vector<Ref<Image>> &lit, PlayerProfileFtueState next) {
    tapToContinueButton->Host()->SetActive(true);
    // The button serves both steps. Without this, one tap would also run the handler of the step
    // before.
    tapToContinueButton->Clicked.Clear();
    // A tap on a highlighted control also works that control, and ends the guide. Any other tap leads to the next step.
    tapToContinueButton->Clicked.Add({this, [this, lit, next] {
                                          ftueTooltip->HideInstant();
                                          // In the icon step next is COMPLETE too, so there every
                                          // tap ends the guide.
                                          TransitionToState(TapThrough(lit, Input::PointerPosition()) ? COMPLETE
                                                                                                      : next);
                                      }});
    // A tooltip below its target carries the arrow on its top edge, so that it points up at the
    // control.
    ftueTooltip->KeepArrowDirection(isBelow ? GenericTooltip::ArrowDirection::Top
                                            : GenericTooltip::ArrowDirection::Bottom);
    ftueTooltip->SetTargetRectPosition(&target);
    ftueTooltip->SetTitle(Services::Translation()->Translate(textKey));
    ftueTooltip->Show(false);
}

void PlayerProfileEditPopupFtueController::End() {
    // The guide can end from either step, so the cutouts of both are removed.
    RemoveCutouts(editNameFtueImages);
    RemoveCutouts(editIconFtueImages);
    tapToContinueButton->Clicked.Clear();
    tapToContinueButton->Host()->SetActive(false);
    ftueTooltip->HideInstant();
    HideScrim();
}

void PlayerProfileAbstractFtueController::Describe(TypeDescription<PlayerProfileAbstractFtueController> type) {
    type.Base<Component>().Fields<&PlayerProfileAbstractFtueController::cutoutScrimBinding>();
}
void PlayerProfileCardFtueController::Describe(TypeDescription<PlayerProfileCardFtueController> type) {
    using Self = PlayerProfileCardFtueController;
    // The state, the tween and the arrow's resting place aren't listed, as they arise only while
    // the guide runs.
    type.Base<PlayerProfileAbstractFtueController>()
        .Fields<&Self::editProfileButton, &Self::editProfileFTUEArrowImage, &Self::editProfileFTUEArrow,
                &Self::tweenDestination>();
}
void PlayerProfileEditPopupFtueController::Describe(TypeDescription<PlayerProfileEditPopupFtueController> type) {
    using Self = PlayerProfileEditPopupFtueController;
    type.Base<PlayerProfileAbstractFtueController>()
        .Fields<&Self::ftueTooltip, &Self::tapToContinueButton, &Self::editNameTooltipTarget, &Self::editNameFtueImages,
                &Self::editIconTooltipTarget, &Self::editIconFtueImages>();
}
DESCRIBED_TYPE(PlayerProfileAbstractFtueController, "Tarrowby.PlayerProfileAbstractFtueController")
DESCRIBED_TYPE(PlayerProfileCardFtueController, "Tarrowby.PlayerProfileCardFtueController")
DESCRIBED_TYPE(PlayerProfileEditPopupFtueController, "Tarrowby.PlayerProfileEditPopupFtueController")

}
