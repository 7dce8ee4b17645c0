/*
 * Fills and drives two rows: a friend who can be ticked, and a message about a life. A selector
 * first gets its player and popup; after that, its check box decides whether a tap adds the
 * player's id to the popup's selection or removes it. The list of picked friends belongs to the
 * popup, not to the row. The message box turns a user into a picture, a name and a translated
 * text.
 */
#include "Game/Inbox/FriendWidgets.h"

#include "Game/Accounts/IGameUser.h"
#include "Game/Profile/PlayerIconComponent.h"
#include "Game/UI/Controls/ButtonStateController.h"
#include "Game/UI/Controls/ToggleableButton.h"
#include "Game/UI/Sprites/SocialSpriteUtility.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// --- A friend to pick ---

void SocialFriendSelector::SetPlayerData(const PlayerPtr &player, ISendLivesPopup *popup) {
    Host()->SetActive(player != nullptr);
    sendLivesPopup = popup;
    if (!player)
        return;
    // Reached only with a player, so a row hidden by null keeps its former player, and
    // OwningPlayer still returns that one.
    owningPlayer = player;
    playerIcon->SetupWithPlayer(player);
}

void SocialFriendSelector::SetFriendEnabled(bool value) {
    // Button and cover are switched in opposition and must change together: with false, the button
    // stops reacting and the cover appears.
    buttonController->SetInteractable(value);
    disabledButton->SetActive(!value);
    isEnabled = value;
}

void SocialFriendSelector::SetSelected(bool selected) { checkBox->SetToggleState(selected, true); }
void SocialFriendSelector::CleanupForDestroy() { playerIcon->CleanupListeners(); }

void SocialFriendSelector::OnClicked() {
    if (!sendLivesPopup || !owningPlayer)
        return;
    // The box is read as it stands after the tap: ticked adds the id, unticked removes it.
    if (checkBox->IsToggled())
        sendLivesPopup->AddSelectedFriend(owningPlayer->Id);
    else
        sendLivesPopup->RemoveSelectedFriend(owningPlayer->Id);
}

void SocialFriendSelector::OnDisabledButtonClicked() {
    if (sendLivesPopup)
        sendLivesPopup->ShowCooldownMessage();
}

// --- A life from a friend ---

void SendReceiveLivesMessageBox::UpdateUI(const IGameUser *gameUser) {
    if (!gameUser)
        return;
    playerImage->SetSprite(SocialSpriteUtility::GetSpriteForGameUser(gameUser->ID()));
    playerName->SetText(gameUser->FullName());
    messageText->SetText(Norvex::Services::Translation()->Translate(translationKey, gameUser->FullName()));
}

// Needed to empty the row, since UpdateUI with null leaves the former user's data in place.
void SendReceiveLivesMessageBox::ClearPlayerData() {
    playerImage->SetSprite(defaultPlayerSprite.Get());
    playerName->SetText("");
    messageText->SetText("");
}

void SocialFriendSelector::Describe(TypeDescription<SocialFriendSelector> type) {
    type.Base<Component>()
        .Fields<&SocialFriendSelector::playerIcon, &SocialFriendSelector::checkBox,
                &SocialFriendSelector::buttonController, &SocialFriendSelector::disabledButton>()
        .Methods<&SocialFriendSelector::OnClicked, &SocialFriendSelector::OnDisabledButtonClicked>();
}
void SendReceiveLivesMessageBox::Describe(TypeDescription<SendReceiveLivesMessageBox> type) {
    type.Base<Component>()
        .Fields<&SendReceiveLivesMessageBox::defaultPlayerSprite, &SendReceiveLivesMessageBox::playerImage,
                &SendReceiveLivesMessageBox::playerName, &SendReceiveLivesMessageBox::messageText,
                &SendReceiveLivesMessageBox::translationKey>();
}
DESCRIBED_TYPE(SocialFriendSelector, "Tarrowby.SocialFriendSelector")
DESCRIBED_TYPE(SendReceiveLivesMessageBox, "Tarrowby.SendReceiveLivesMessageBox")

}
