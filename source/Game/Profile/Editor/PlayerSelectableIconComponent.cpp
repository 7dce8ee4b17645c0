/*
 * Drives the entries of the editor's list and the rows that hold them. A tap dispatches a preview
 * event, and the entries that listen compare it with their own data to switch their selection
 * frames, so no owner has to track which one is chosen. The social network's entry is a sign-in
 * button until its picture is accessible; the events for login, linking and profile then turn it
 * into a picture and select it. Rows set up the entries they need and clean up the rest, so that
 * unused entries stop listening.
 */
#include "Game/Profile/Editor/PlayerSelectableIconComponent.h"

#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/SignIn/AuthInitializer.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Profile/Editor/PlayerIconSelectorComponent.h"
#include "Game/Profile/FacebookProfileHelper.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;
using SelectableIcon = PlayerSelectableIconComponent;

void SelectableIcon::SetVisible(bool isVisible) {
    // The entry stays active and is just made transparent. It must also stop taking input, or a
    // place that looks empty would still react to taps.
    canvasGroup->SetAlpha(isVisible ? 1 : 0);
    canvasGroup->SetInteractable(isVisible);
    canvasGroup->SetBlocksRaycasts(isVisible);
}

void SelectableIcon::SetSelected(bool isSelected) { selectionFrame->SetActive(isSelected); }

void SelectableIcon::SetupWithData(const PlayerSelectableIconData &newData) {
    // Kept as a copy and stored before the handlers are added, because they decide by it.
    data = newData;
    handlers.Add<PlayerFbImagePreviewSelected>(this, &SelectableIcon::OnPlayerFbImagePreviewSelected);
    handlers.Add<PlayerAvatarPreviewSelected>(this, &SelectableIcon::OnPlayerAvatarPreviewSelected);
    handlers.Add<PlayerFramePreviewSelected>(this, &SelectableIcon::OnPlayerFramePreviewSelected);
    handlers.Add<AuthLinkResultEvent>(this, &SelectableIcon::HandleFbStatusChange);
    handlers.Add<LoginCompleteEvent>(this, &SelectableIcon::OnFbLoginCompleteEvent);
    handlers.Add<ProfilePopulatedEvent>(this, &SelectableIcon::OnProfilePopulated);

    const std::string &avatar = PlayerIconSelectorComponent::AvatarSubmission();
    // An empty avatar submission stands for the picture from the social network, provided that the
    // player has access to it.
    const bool isChosenPicture = avatar.empty() && FacebookProfileHelper::HasFbPictureAccess();
    ShowPicture();
    if (!data.FrameId.empty()) {
        playerIcon->FramePart()->SetupWithFrameId(data.FrameId);
        SetSelected(data.FrameId == PlayerIconSelectorComponent::FrameSubmission());
    } else {
        // Rows are reused, so the icon may still bear the frame of an earlier entry.
        playerIcon->FramePart()->CleanupListeners();
        playerIcon->FramePart()->SetVisible(false);
        // With the submission "a", the entry whose AvatarId is "a" is selected. With an empty
        // submission and picture access, the social entry is. The test for an empty AvatarId keeps
        // an entry without an avatar from matching an empty submission.
        SetSelected(data.fbSignInButton ? isChosenPicture : !data.AvatarId.empty() && data.AvatarId == avatar);
    }
}

void SelectableIcon::ShowPicture() {
    PlayerImageComponent &picture = *playerIcon->ImagePart();
    const bool hasPicture = data.fbSignInButton && FacebookProfileHelper::HasFbPictureAccess();
    // OnProfilePopulated reads the logo's state to tell whether the picture is in use already.
    fbLogo->SetActive(hasPicture);
    if (data.fbSignInButton) {
        // The sign-in image goes in first, and with access the picture is then requested on top of
        // it.
        picture.SetupWithSprite(fbSignInImage.Get());
        if (hasPicture)
            picture.SetupWithFbPictureForLocalPlayer();
    } else if (!data.AvatarId.empty()) {
        picture.SetupWithAvatarId(data.AvatarId);
    } else {
        picture.CleanupListeners();
        picture.SetVisible(false);
    }
}

void SelectableIcon::OnButtonClicked() {
    // Without access the tap is a sign-in and selects nothing yet. HandleFbStatusChange makes the
    // selection once access is there.
    if (data.fbSignInButton && !FacebookProfileHelper::HasFbPictureAccess())
        return Services::Facebook()->LoginWithReadPermissions();
    if (data.fbSignInButton)
        Services::Event()->Dispatch<PlayerFbImagePreviewSelected>();
    if (!data.AvatarId.empty()) {
        PlayerAvatarPreviewSelected chosen;
        chosen.AvatarId = data.AvatarId;
        Services::Event()->Dispatch(chosen);
    }
    if (!data.FrameId.empty()) {
        PlayerFramePreviewSelected chosen;
        chosen.FrameId = data.FrameId;
        Services::Event()->Dispatch(chosen);
    }
    // Marks the tapped entry directly, whether or not its own handler has run by now.
    SetSelected(true);
}

// --- When another entry is chosen ---

void SelectableIcon::OnPlayerFbImagePreviewSelected() {
    // Pictures and frames are separate choices, so frame entries ignore this event. The two
    // handlers below keep the same division.
    if (data.FrameId.empty())
        SetSelected(data.fbSignInButton);
}
void SelectableIcon::OnPlayerAvatarPreviewSelected(PlayerAvatarPreviewSelected &event) {
    if (data.FrameId.empty())
        SetSelected(!data.AvatarId.empty() && data.AvatarId == event.AvatarId);
}
void SelectableIcon::OnPlayerFramePreviewSelected(PlayerFramePreviewSelected &event) {
    if (!data.FrameId.empty())
        SetSelected(data.FrameId == event.FrameId);
}

// --- The social network ---

static void RefuseForeignAccount() {
    // Ends the session with the unlinked account before the message appears.
    Services::Facebook()->LogOut();
    const auto message = std::make_shared<BasicMessagePopupConfig>();
    message->title = "sign_in_fail_title";
    message->mainText = "sign_in_fail_description";
    message->affirmativeText = "ok";
    message->hasCloseButton = true;
    Services::Popup()->DisplayImmediate(message);
}

void SelectableIcon::OnFbLoginCompleteEvent() {
    const auto network = Services::Facebook();
    const std::optional<std::string> id = network->ID();
    // Avatar and frame entries hear the login too. They stop here, so that they don't try to link
    // the account as well.
    if (!data.fbSignInButton)
        return;
    // On the web nothing is linked, and FacebookProfileHelper grants access there without a link.
    if (!Platform::IsWeb && id) {
        const auto account = PlayerInfoHelper::PlayerInfo();
        const auto linked = account ? account->FacebookIds() : std::nullopt;
        // An account without a link is linked now. One that is linked has to match: with "1"
        // linked, a login as "1" goes on, while a login as "2" is counted 0 times and refused.
        if (!PlayerInfoHelper::HasConnectedWith(Kelvane::AuthSdk::AccountType::Facebook))
            ServiceRef<AuthInitializer>()->Link(
                std::make_shared<Kelvane::AuthSdk::FacebookClassicCredentials>(network->Token(), *id));
        else if (!linked || std::ranges::count(*linked, *id) == 0)
            RefuseForeignAccount();
    }
    // A link started above may still be unanswered. Its AuthLinkResultEvent leads to the same
    // method again.
    HandleFbStatusChange();
}

void SelectableIcon::HandleFbStatusChange() {
    if (!data.fbSignInButton)
        return;
    ShowPicture();
    // Gaining access counts as choosing the picture, so the player needn't tap the entry a second
    // time.
    if (FacebookProfileHelper::HasFbPictureAccess())
        Services::Event()->Dispatch<PlayerFbImagePreviewSelected>();
}

// Shows the player's picture from the social network. After a sign-in, it is not known before this event.
void SelectableIcon::OnProfilePopulated() {
    // If the logo is active, the picture is shown already. Handling the event again would select
    // it over an avatar chosen in the meantime.
    if (!fbLogo->IsActiveSelf())
        HandleFbStatusChange();
}

void SelectableIcon::Cleanup() {
    // The event service may be gone at shutdown, and then there is nothing to unsubscribe from.
    if (const auto events = Services::Event(); events) {
        handlers.Remove();
    }
    if (playerIcon)
        playerIcon->CleanupListeners();
}

// --- Rows ---

void PlayerProfileIconRowItem::SetupWithData(const ListItem &item, int itemIndex, bool asDummy) {
    ScrollObjectV2::SetupWithData(item, itemIndex, asDummy);
    const auto *row = dynamic_cast<const PlayerProfileIconRowScrollObjectData *>(item.get());
    // For four places and a row of three, places 0 to 2 are set up, and place 3 is hidden and
    // cleaned up. Data of another type makes the cast null, and the loop doesn't run.
    for (size_t place = 0; row && place < iconComponents.size(); ++place) {
        const bool isShown = place < row->Data.size();
        iconComponents[place]->SetVisible(isShown);
        if (isShown)
            iconComponents[place]->SetupWithData(row->Data[place]);
        else
            iconComponents[place]->Cleanup();
    }
}

void PlayerProfileIconRowItem::CleanupIcons() const {
    for (const auto &icon : iconComponents) {
        if (icon)
            icon->Cleanup();
    }
}

void PlayerProfileIconRowItem::ResetOnGettingPooled() {
    ScrollObjectV2::ResetOnGettingPooled();
    // A pooled row is out of use, so its entries must not go on answering preview and login
    // events.
    CleanupIcons();
}

void PlayerProfileIconRowItem::CleanupForDestroy() {
    // The entries are released before the base cleans up the row that holds them.
    CleanupIcons();
    ScrollObjectV2::CleanupForDestroy();
}

void SelectableIcon::Describe(TypeDescription<SelectableIcon> type) {
    type.Base<Component>()
        .Fields<&SelectableIcon::playerIcon, &SelectableIcon::selectionFrame, &SelectableIcon::canvasGroup,
                &SelectableIcon::fbSignInImage, &SelectableIcon::fbLogo>()
        .Methods<&SelectableIcon::OnButtonClicked>();
}
void PlayerProfileIconRowItem::Describe(TypeDescription<PlayerProfileIconRowItem> type) {
    type.Base<ScrollObjectV2>().Fields<&PlayerProfileIconRowItem::iconComponents>();
}
DESCRIBED_TYPE(PlayerSelectableIconComponent, "Tarrowby.PlayerSelectableIconComponent")
DESCRIBED_TYPE(PlayerProfileIconRowItem, "Tarrowby.PlayerProfileIconRowItem")

}
