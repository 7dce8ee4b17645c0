/*
 * Runs the tabs on which the player picks an avatar and a frame, and keeps the choice in a
 * process-wide submission until it is saved. Setup subscribes to the preview events, takes the
 * current profile as the first submission and fills the avatar tab. A preview event then changes
 * one half of the submission, after which OnSelected redraws the preview and tells the listeners.
 * SaveSelection hands the submission to the two services, and Cleanup ends the subscriptions.
 */
#include "Game/Profile/Editor/PlayerIconSelectorComponent.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/User.h"
#include "Game/Profile/Editor/PlayerSelectableIconComponent.h"
#include "Game/Profile/FacebookProfileHelper.h"
#include "Game/Profile/PlayerIconServices.h"
#include "Game/Profile/PlayerProfileBuilder.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

struct IconSubmission {
    std::string avatar;
    std::string frame;
};
// Outlives the editor, because the unsaved-changes popup uses it afterwards.
constinit ProcessWide<IconSubmission> submission;

// Cuts the entries into rows of iconsPerRow, with a shorter last row if they don't divide evenly.
// Seven entries give rows starting at 0, 3 and 6 with 3, 3 and 1 icons, and no entries give no
// rows.
std::vector<ListItem> RowsOf(const std::vector<PlayerSelectableIconData> &entries) {
    std::vector<ListItem> rows;
    for (size_t first = 0; first < entries.size(); first += PlayerIconSelectorComponent::iconsPerRow) {
        const auto row = std::make_shared<PlayerProfileIconRowScrollObjectData>();
        // Limits the last row to the entries there are: for the row starting at 6 of 7 entries,
        // min(9, 7) is 7.
        const size_t end = std::min(first + PlayerIconSelectorComponent::iconsPerRow, entries.size());
        row->Data.assign(entries.begin() + ptrdiff_t(first), entries.begin() + ptrdiff_t(end));
        rows.push_back(row);
    }
    return rows;
}

}

const std::string &PlayerIconSelectorComponent::AvatarSubmission() { return submission.Get().avatar; }
const std::string &PlayerIconSelectorComponent::FrameSubmission() { return submission.Get().frame; }

void PlayerIconSelectorComponent::OnCreated() {
    // The signal also reports a tab being switched off, which must not fill the list; the tab that
    // is switched on does that.
    avatarTabButton->ValueChanged.Add({this, [this](bool isOn) {
                                           if (isOn)
                                               OnAvatarTabClicked();
                                       }});
    frameTabButton->ValueChanged.Add({this, [this](bool isOn) {
                                          if (isOn)
                                              OnFrameTabClicked();
                                      }});
}

void PlayerIconSelectorComponent::Setup() {
    handlers.Add<PlayerFbImagePreviewSelected>(this, &PlayerIconSelectorComponent::OnPlayerFbImagePreviewSelected);
    handlers.Add<PlayerAvatarPreviewSelected>(this, &PlayerIconSelectorComponent::OnPlayerAvatarPreviewSelected);
    handlers.Add<PlayerFramePreviewSelected>(this, &PlayerIconSelectorComponent::OnPlayerFramePreviewSelected);
    const PlayerPtr player = PlayerProfileBuilder::BuildUpdatedPlayerProfile();
    // Has to come before UpdatePreview, which reads the submission and would otherwise show what
    // an earlier editor left there.
    submission.Get() = {player->Avatar, player->FrameId};
    UpdatePreview();
    // Switching on a tab that is already on is no change to report, so the list is filled directly
    // in that case. Otherwise SetOn leads to OnAvatarTabClicked through the signal.
    if (avatarTabButton->IsOn())
        OnAvatarTabClicked();
    else
        avatarTabButton->SetOn(true);
}

// Works without an instance by dispatching the same events as a choice in the list. It must follow
// Setup, which subscribes the handlers and would overwrite the restored choice with the profile's.
void PlayerIconSelectorComponent::SetupWithPreviousSubmission(const std::string &avatarSubmission,
                                                              const std::string &frameSubmission) {
    PlayerAvatarPreviewSelected avatar;
    avatar.AvatarId = avatarSubmission;
    if (!avatarSubmission.empty())
        Services::Event()->Dispatch(avatar);
    else if (FacebookProfileHelper::HasFbPictureAccess())
        Services::Event()->Dispatch<PlayerFbImagePreviewSelected>();
    PlayerFramePreviewSelected frame;
    frame.FrameId = frameSubmission;
    // An empty frame is not dispatched, so the one from Setup stays.
    if (!frameSubmission.empty())
        Services::Event()->Dispatch(frame);
}

void PlayerIconSelectorComponent::Cleanup() {
    if (icons)
        icons->Container().Cleanup(false, true);
    // This also runs from OnDestroyed, when the event service may already be gone. The submission
    // is deliberately left alone here.
    const auto events = Services::Event();
    if (!events)
        return;
    handlers.Remove();
}

void PlayerIconSelectorComponent::UpdatePreview() {
    if (AvatarSubmission().empty())
        iconPreview->ImagePart()->SetupWithFbPictureForLocalPlayer();
    else
        iconPreview->ImagePart()->SetupWithAvatarId(AvatarSubmission());
    iconPreview->FramePart()->SetupWithFrameId(FrameSubmission());
}

void PlayerIconSelectorComponent::OnAvatarTabClicked() {
    std::vector<PlayerSelectableIconData> entries;
    // The sign-in entry comes first in the list, and only if the player's age permits social
    // networks.
    if (IAgeGateService::IsGranted(AgePermission::SocialNetworks))
        entries.push_back({.fbSignInButton = true});
    for (const std::string &id : ServiceRef<PlayerAvatarService>()->GetValidAvatarSelections(false))
        entries.push_back({.AvatarId = id});
    icons->Show(RowsOf(entries));
}

void PlayerIconSelectorComponent::OnFrameTabClicked() {
    std::vector<PlayerSelectableIconData> entries;
    for (const std::string &id : ServiceRef<PlayerFrameService>()->GetValidFrameSelections(false))
        entries.push_back({.FrameId = id});
    icons->Show(RowsOf(entries));
}

void PlayerIconSelectorComponent::OnPlayerFbImagePreviewSelected() {
    submission.Get().avatar.clear();
    OnSelected();
}
void PlayerIconSelectorComponent::OnPlayerAvatarPreviewSelected(PlayerAvatarPreviewSelected &event) {
    submission.Get().avatar = event.AvatarId;
    OnSelected();
}
void PlayerIconSelectorComponent::OnPlayerFramePreviewSelected(PlayerFramePreviewSelected &event) {
    submission.Get().frame = event.FrameId;
    OnSelected();
}
// Called after the submission has changed. The preview is updated before the signal is raised, so
// listeners find the preview and the submission in agreement.
void PlayerIconSelectorComponent::OnSelected() {
    UpdatePreview();
    OnSelectionChanged.Raise();
}

// Compares with what the user record holds, not with the profile that Setup started from. Choosing
// the stored pictures again therefore counts as no change.
bool PlayerIconSelectorComponent::HasUnsavedChanges() const {
    const UserIcon &stored = *ServiceRef<User>()->GetComponent<UserIcon>();
    return stored.SelectedAvatar() != AvatarSubmission() || stored.SelectedFrame() != FrameSubmission();
}

// Both halves are passed on, even if one of them is unchanged. An empty avatar selects the
// network's picture.
void PlayerIconSelectorComponent::SaveSelection() const {
    ServiceRef<PlayerAvatarService>()->SelectAvatar(AvatarSubmission());
    ServiceRef<PlayerFrameService>()->SelectFrame(FrameSubmission());
}

void PlayerIconSelectorComponent::Describe(TypeDescription<PlayerIconSelectorComponent> type) {
    using Self = PlayerIconSelectorComponent;
    type.Base<Component>().Fields<&Self::iconPreview, &Self::icons, &Self::avatarTabButton, &Self::frameTabButton>();
}
DESCRIBED_TYPE(PlayerIconSelectorComponent, "Tarrowby.PlayerIconSelectorComponent")

}
