/*
 * Runs the popups for linking, switching, restoring and unlinking an account. The handlers
 * attached in OnCreated close a popup, or change how it hides, when the outcome of a sign-in
 * arrives as an event, so none of these popups polls for it. The Setup methods of the two
 * invitations record in the player's session data that he was asked, and the checks in
 * AccountValidators.cpp read the same data to space out later requests. The unlink popup stands
 * apart: it listens to no event here and only fills its texts from its configuration.
 */
#include "Game/Accounts/AccountPopups.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Player/User.h"
#include "Game/UI/Controls/ScreenOverlays.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// --- Linking a sign-in ---

void LinkAccountPopup::OnCreated() {
    BasePopup::OnCreated();
    Services::Event()->AddEventHandler<AuthLinkResultEvent>(this, &LinkAccountPopup::OnAuthLinkResultEvent);
}

// Without a user or his sessions component, nothing is recorded and the result is false.
bool LinkAccountPopup::Setup() {
    const ServiceRef<User> user;
    const auto *sessions = user ? user->GetComponent<Sessions>() : nullptr;
    if (!sessions)
        return false;
    // LinkPopupValidator reads both values: the date starts its cooldown, and the count both
    // lengthens that cooldown and ends the invitations at the maximum. Leaving out either update
    // would let the popup come back too soon or too often.
    user->Sessions().SetLastSocialConnectRequestDate(DateTimeUtil::GetUnixTime());
    sessions->SetSocialConnectSurfaceCount(sessions->SocialConnectSurfaceCount() + 1);
    return true;
}

// A failed link leaves the popup open, so the player can try again.
void LinkAccountPopup::OnAuthLinkResultEvent(AuthLinkResultEvent &event) {
    if (event.Success)
        Close();
}

// --- Switching the account ---

void SwitchAccountPopup::OnCreated() {
    BasePopup::OnCreated();
    Services::Event()->AddEventHandler<FinishUserStateChangeEvent>(this, &SwitchAccountPopup::Close);
    // Closes the popup at the change of the player's id, too: for an account that has never played, no state arrives,
    // and the event above never comes.
    Services::Event()->AddEventHandler<PlayerIdChanged>(this, &SwitchAccountPopup::Close);
}

// --- Restoring progress ---

void RestoreProgressPopup::OnCreated() {
    BasePopup::OnCreated();
    const auto events = Services::Event();
    // The quick hide event only sets canQuickHide. It has to come before the hide animation calls
    // OnQuickHideComplete, or that call does nothing and the animation runs on to its normal end.
    events->AddEventHandler<RestoreProgressQuickPopupHideEvent>(this, &RestoreProgressPopup::OnQuickHide);
    events->AddEventHandler<RestoreProgressPopupFloatUpText>(this, &RestoreProgressPopup::OnFloatUpText);
}

void RestoreProgressPopup::OnFloatUpText(RestoreProgressPopupFloatUpText &event) {
    FloatUpText->ShowMessage(event.Text);
}

// Taking the flag with exchange lets one quick hide event end one hide at most. A second call
// finds false and doesn't run OnHideComplete again.
void RestoreProgressPopup::OnQuickHideComplete() {
    if (std::exchange(canQuickHide, false))
        OnHideComplete();
}

// --- Unlinking a sign-in ---

bool UnlinkConfirmationPopup::Setup() {
    const auto texts = Services::Translation();
    // The provider's name is itself a translated text: "facebook" gives the key
    // "link_provider_source_facebook", and its translation is then inserted into both warnings.
    const std::string provider = texts->Translate("link_provider_source_" + Config().ProviderTextKey);
    unlinkWarning1->SetText(texts->Translate(WARNING_KEY_1, provider));
    unlinkWarning2->SetText(texts->Translate(WARNING_KEY_2, provider));
    const auto *features = Services::Config()->Get<WendalSmallFeatureConfig>();
    // Sets the third warning in both directions, so a label left visible for one provider is
    // hidden for the next. A missing configuration counts as the feature being off.
    unlinkWarning3->Host()->SetActive(Config().ProviderTextKey == "facebook" && features &&
                                      features->hideUnattributedFriends);
    return true;
}

// --- The social network ---

void SocialConnectionPopup::OnCreated() {
    SocialLoginPopup::OnCreated();
    Services::Client()->OnSocialConnect.Add(Delegate(this, &SocialConnectionPopup::OnSocialConnect));
}

bool SocialConnectionPopup::Setup() {
    // Both invitations share this date, so showing this popup also restarts the wait for the link
    // popup. The count of link invitations stays as it is.
    ServiceRef<User>()->Sessions().SetLastSocialConnectRequestDate(DateTimeUtil::GetUnixTime());
    return true;
}

bool SocialConnectionPopup::IsOffered() const {
    const auto *features = Services::Config()->Get<SmallFeatureConfig>();
    return features && features->facebookConnectEnabled;
}

// Closes the popup. If it is closed already, another popup may be the current one, and must stay.
void SocialConnectionPopup::OnSocialConnect() {
    // The current popup can be null, hence the test before the call.
    if (AbstractPopup *current = Services::Popup()->CurrentPopup(); IsOpen() && current)
        current->Close();
}

// --- Descriptions ---

void UnlinkConfirmationPopupConfig::Describe(TypeDescription<UnlinkConfirmationPopupConfig> type) {
    type.Base<PopupConfig>().Fields<&UnlinkConfirmationPopupConfig::ProviderTextKey>();
}
void LinkAccountPopup::Describe(TypeDescription<LinkAccountPopup> type) { type.Base<BasePopup>(); }
void SwitchAccountPopup::Describe(TypeDescription<SwitchAccountPopup> type) { type.Base<BasePopup>(); }
void RestoreProgressPopup::Describe(TypeDescription<RestoreProgressPopup> type) {
    using Self = RestoreProgressPopup;
    // OnQuickHideComplete is described as a method because the hide animation calls it, not the
    // code of this class. The flag canQuickHide is left out, being mere runtime state.
    type.Base<BasePopup>().Fields<&Self::FloatUpText>().Methods<&Self::OnQuickHideComplete>();
}
void UnlinkConfirmationPopup::Describe(TypeDescription<UnlinkConfirmationPopup> type) {
    using Self = UnlinkConfirmationPopup;
    type.Base<BasePopup>().Fields<&Self::unlinkWarning1, &Self::unlinkWarning2, &Self::unlinkWarning3>();
}
void SocialConnectionPopup::Describe(TypeDescription<SocialConnectionPopup> type) { type.Base<SocialLoginPopup>(); }
DESCRIBED_TYPE(LinkAccountPopupConfig, "Tarrowby.LinkAccountPopupConfig")
DESCRIBED_TYPE(SwitchAccountPopupConfig, "Tarrowby.SwitchAccountPopupConfig")
DESCRIBED_TYPE(SocialConnectionPopupConfig, "Tarrowby.SocialConnectionPopupConfig")
DESCRIBED_TYPE(UnlinkConfirmationPopupConfig, "Tarrowby.UnlinkConfirmationPopupConfig")
DESCRIBED_TYPE(LinkAccountPopup, "Tarrowby.LinkAccountPopup")
DESCRIBED_TYPE(SwitchAccountPopup, "Tarrowby.SwitchAccountPopup")
DESCRIBED_TYPE(RestoreProgressPopup, "Tarrowby.RestoreProgressPopup")
DESCRIBED_TYPE(UnlinkConfirmationPopup, "Tarrowby.UnlinkConfirmationPopup")
DESCRIBED_TYPE(SocialConnectionPopup, "Tarrowby.SocialConnectionPopup")

}
