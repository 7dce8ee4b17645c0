/*
 * Drives the account buttons of the settings: linking, switching, going on as a guest, deleting
 * and unlinking. The link and switch buttons share AccountControl::OnCreated, which hides a
 * control that isn't offered, or else subscribes it to compliance and account changes that lead
 * back to its own Refresh. Deleting runs through a chain of popups, each holding the next, until
 * the help desk is called and gets UnlinkGuest as its callback. The descriptions at the end list
 * the fields and methods that each type exposes by its description.
 */
#include "Game/Settings/AccountControls.h"

#include "Game/Accounts/AccountPopups.h"
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/SignIn/AccountChanges.h"
#include "Game/Accounts/SignIn/AuthKeychain.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/UI/BasicMessagePopup.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/Controls/ScreenOverlays.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "ComplianceSdk/ComplianceService.h"
#include "Engine/Native/HelpDesk.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Scene/SceneObject.h"
#include "OstrelSdk/OstrelService.h"

namespace Tarrowby {

using namespace Norvex;

// --- Linking and switching ---

bool AccountControl::IsOffered() const {
    // A missing gate counts as permission, so without the service the control is offered
    // everywhere but on the web. With a gate, its answer for social networks decides.
    const ServiceRef<IAgeGateService> gate;
    return !Platform::IsWeb && (!gate || gate->UnderAgePermission(AgePermission::SocialNetworks));
}

void AccountControl::OnCreated() {
    Component::OnCreated();
    // IsOffered is virtual, so the switch button's feature flag counts here too. Returning early
    // leaves out every subscription below: a control that isn't offered now stays hidden, even if
    // permission or configuration changes later.
    if (!IsOffered())
        return Host()->SetActive(false);
    // The new state that is passed in is ignored, because IsOffered asks the age gate afresh.
    const auto onCompliance = [this](const Kelvane::ComplianceSdk::StatePtr &) { OnComplianceStateChanged(); };
    Kelvane::ComplianceSdk::ComplianceService::Service()->OnComplianceStateChanged.Add({this, onCompliance});
    FollowAccount(*this, &AccountControl::Refresh);
    Services::Event()->AddEventHandler<AuthLinkResultEvent>(this, &AccountControl::Refresh);
    // Sets the first state at once, without waiting for an event. Refresh is pure virtual here, so
    // each subclass decides what it updates.
    Refresh();
}

void AccountControl::OnComplianceStateChanged() {
    // Only hides. If permission comes back, showing the control again is up to the subclass:
    // SwitchAccountButton::Refresh does so, LinkAccountButton::Refresh touches only its dot.
    if (!IsOffered())
        Host()->SetActive(false);
}

void LinkAccountButton::Refresh() {
    // The dot may be unset. The button itself is left alone here, since AccountControl decides
    // whether it shows.
    if (pip)
        pip->Host()->SetActive(!PlayerInfoHelper::HasConnectedWithAnyProvider());
}

// The cast gives null both when no popup is open and when the current one is of another type. Only
// a link popup that is already current makes the tap do nothing.
void LinkAccountButton::OnPointerClick(PointerEvent &) {
    // A second tap can come before the popup covers the button.
    if (!std::dynamic_pointer_cast<LinkAccountPopupConfig>(Services::Popup()->CurrentPopupConfig()))
        Services::Popup()->DisplayImmediate(std::make_shared<LinkAccountPopupConfig>());
}

// Needs the feature flag as well as the base class's conditions. A missing configuration counts as
// switched off.
bool SwitchAccountButton::IsOffered() const {
    const auto *features = Services::Config()->Get<WendalSmallFeatureConfig>();
    return features && features->switchAccountEnabled && AccountControl::IsOffered();
}

void SwitchAccountButton::Refresh() {
    // IsOffered has to be asked again here. Otherwise an account change could bring back a button
    // that a compliance change had hidden.
    Host()->SetActive(IsOffered() && PlayerInfoHelper::HasConnectedWithAnyProvider());
}

void SwitchAccountButton::OnPointerClick(PointerEvent &) {
    Services::Popup()->DisplayImmediate(std::make_shared<SwitchAccountPopupConfig>());
}

// Only announces the choice. What follows from it is up to the handlers of ContinueAsGuest.
void ContinueAsGuestButton::Click() { Services::Event()->Dispatch<ContinueAsGuest>(); }

// --- Deleting ---

void DeleteAppleAccountButton::OnCreated() {
    Component::OnCreated();
    // Shown on every platform but the web, not just on Apple's. The age gate has no say, because
    // this class doesn't derive from AccountControl.
    Host()->SetActive(!Platform::IsWeb);
}

// Builds one popup of the chain. `next` hangs on the affirmative button alone, so closing the
// popup at any step ends the deletion there.
static std::shared_ptr<BasicMessagePopupConfig> DeletionStep(std::string_view mainText, std::string_view button,
                                                             const Action &next) {
    using Keys = DeleteAppleAccountButton;
    const auto config = std::make_shared<BasicMessagePopupConfig>();
    config->title = Keys::DELETE_TITLE;
    config->mainText = mainText;
    config->affirmativeText = button;
    config->hasCloseButton = true;
    config->affirmativeActions.push_back(next);
    return config;
}

// Builds the popups from last to first, because each one's action needs the next one's config. The
// player sees them the other way round: introduction, information, confirmation, and then the help
// desk takes over.
void DeleteAppleAccountButton::OnClicked() {
    const auto showing = [](const std::shared_ptr<PopupConfig> &step) {
        // Captures the config by value: the shared pointer keeps the later steps alive after this
        // method has returned.
        return Action([step] { Services::Popup()->DisplayImmediate(step); });
    };
    // UnlinkGuest is static, so the callback doesn't need this button to exist still when the help
    // desk calls it.
    const auto confirmation = DeletionStep(DELETE_ACCOUNT_YOU_SURE, DELETE_ACCOUNT, [] {
        HelpDesk::DeleteAccount("Tarrowby", &DeleteAppleAccountButton::UnlinkGuest);
    });
    // Only the last step is red, as the one whose button really starts the deletion.
    confirmation->buttonImageKey = BasicMessagePopup::RED_BUTTON;
    const auto information = DeletionStep(DELETE_ACCOUNT_INFO, DELETE_ACCOUNT_NEXT, showing(confirmation));
    // Not pooled, since each popup opens while the one before it still moves out.
    confirmation->usePooling = information->usePooling = false;
    Services::Popup()->DisplayImmediate(DeletionStep(DELETE_ACCOUNT_INTRO, DELETE_ACCOUNT_NEXT, showing(information)));
}

// The new device id and the change in the keychain don't depend on how the unlinking turns out;
// only `onComplete` is tied to the request's end.
void DeleteAppleAccountButton::UnlinkGuest(const Action &onComplete) {
    Kelvane::AuthSdk::AuthService::Service()
        ->Unlink(std::make_shared<Kelvane::AuthSdk::GuestCredentials>())
        ->Finally(onComplete);
    Kelvane::OstrelSdk::OstrelService::Service()->GenerateNewOstrelForTestingOnly();
    AuthKeychain::SetGuestId("");
}

// --- Unlinking the device ---

void UnlinkDeviceButton::OnCreated() {
    Component::OnCreated();
    using Self = UnlinkDeviceButton;
    // All these subscriptions are made although the button stays hidden, as Refresh finds
    // CanDisplay false every time.
    FollowAccount(*this, &Self::Refresh);
    Services::Client()->OnSocialConnect.Add(Delegate(this, &Self::Refresh));
    TranslationService::WhenLocaleChanges(Delegate(this, &Self::Refresh));
    const auto events = Services::Event();
    events->AddEventHandler<AuthLinkResultEvent>(this, &Self::OnAuthLinkResultEvent);
    events->AddEventHandler<AuthUnlinkResultEvent>(this, &Self::OnAuthUnlinkResultEvent);
    events->AddEventHandler<AuthAlreadyLinkToAnotherPlayerEvent>(this, &Self::OnAuthAlreadyLinkToAnotherPlayerEvent);
    Refresh();
}

void UnlinkDeviceButton::Refresh() {
    Host()->SetActive(CanDisplay());
    // The key is set again on each Refresh, which also runs when the locale changes, so that the
    // label follows the language.
    LabelTextUtility::SetKey(label, "unlink_this_device");
}

// Common end of the three results below. The message is translated only now, in the language of
// the moment, and is dropped if no overlay is set.
void UnlinkDeviceButton::End(std::string_view messageKey) {
    processing = false;
    if (overlayMessage)
        overlayMessage->ShowMessage(Services::Translation()->Translate(messageKey));
}

void UnlinkDeviceButton::OnAuthLinkResultEvent(AuthLinkResultEvent &event) {
    End(event.Success ? "sign_in_success_title" : "sign_in_fail_description");
}
void UnlinkDeviceButton::OnAuthUnlinkResultEvent(AuthUnlinkResultEvent &event) {
    End(event.Success ? "sc_account_unlink_success" : "sc_account_unlink_fail");
}
// Takes no event, since the message is the same whichever player holds the link.
void UnlinkDeviceButton::OnAuthAlreadyLinkToAnotherPlayerEvent() { End("sign_in_fail_already_linked_description"); }

// --- Descriptions ---

void AccountControl::Describe(TypeDescription<AccountControl> type) { type.Base<Component>(); }
void LinkAccountButton::Describe(TypeDescription<LinkAccountButton> type) {
    // Nothing in this class assigns `pip`; it is exposed here to be filled from outside, hence the
    // null check in Refresh.
    type.Base<AccountControl>().Fields<&LinkAccountButton::pip>();
}
void SwitchAccountButton::Describe(TypeDescription<SwitchAccountButton> type) { type.Base<AccountControl>(); }
void ContinueAsGuestButton::Describe(TypeDescription<ContinueAsGuestButton> type) {
    // Click has to be listed, because this class is no IPointerClickHandler. The link and switch
    // buttons get their taps through OnPointerClick instead and list no methods.
    type.Base<Component>().Methods<&ContinueAsGuestButton::Click>();
}
void DeleteAppleAccountButton::Describe(TypeDescription<DeleteAppleAccountButton> type) {
    type.Base<Component>().Methods<&DeleteAppleAccountButton::OnClicked>();
}
void UnlinkDeviceButton::Describe(TypeDescription<UnlinkDeviceButton> type) {
    type.Base<Component>()
        .Fields<&UnlinkDeviceButton::label, &UnlinkDeviceButton::button, &UnlinkDeviceButton::buttonStateController,
                &UnlinkDeviceButton::overlayMessage>()
        .Methods<&UnlinkDeviceButton::OnClicked>();
}
DESCRIBED_TYPE(AccountControl, "Tarrowby.AccountControl")
DESCRIBED_TYPE(LinkAccountButton, "Tarrowby.LinkAccountButton")
DESCRIBED_TYPE(SwitchAccountButton, "Tarrowby.SwitchAccountButton")
DESCRIBED_TYPE(ContinueAsGuestButton, "Tarrowby.ContinueAsGuestButton")
DESCRIBED_TYPE(DeleteAppleAccountButton, "Tarrowby.DeleteAppleAccountButton")
DESCRIBED_TYPE(UnlinkDeviceButton, "Tarrowby.UnlinkDeviceButton")

}
