#pragma once

#include "Game/Friends/ISendLivesPopup.h"
#include "Game/Profile/PlayerRecord.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class ButtonStateController;
class IGameUser;
class PlayerIconComponent;
class ToggleCheckBox;

// A friend in the list of those who may get a life, or be asked for one.
class SocialFriendSelector final : public Component {
public:
    // Either may be null. Without a player, the row is hidden.
    void SetPlayerData(const PlayerPtr &player, ISendLivesPopup *popup);
    const PlayerPtr &OwningPlayer() const { return owningPlayer; }

    // Whether the friend can be picked.
    bool FriendEnabled() const { return isEnabled; }
    void SetFriendEnabled(bool value);
    // Ticks or unticks the friend, with the same effect as a tap.
    void SetSelected(bool selected);
    void CleanupForDestroy();

    // Called by the row's buttons.
    void OnClicked();
    void OnDisabledButtonClicked();

    static void Describe(TypeDescription<SocialFriendSelector> type);

private:
    Ref<PlayerIconComponent> playerIcon;
    Ref<ToggleCheckBox> checkBox;
    Ref<ButtonStateController> buttonController;
    // Lies over the row while the friend can't be picked.
    Ref<SceneObject> disabledButton;

    ISendLivesPopup *sendLivesPopup = nullptr;
    PlayerPtr owningPlayer;
    bool isEnabled = true;
};

// Tells of a life that a friend in the social network sends or gets.
class SendReceiveLivesMessageBox final : public Component {
public:
    // Shows the user's picture, name and message. Null changes nothing.
    void UpdateUI(const IGameUser *gameUser);
    void ClearPlayerData();

    static void Describe(TypeDescription<SendReceiveLivesMessageBox> type);

private:
    Ref<Sprite> defaultPlayerSprite;
    Ref<Image> playerImage;
    Ref<Label> playerName;
    Ref<Label> messageText;
    // The key of a text with a placeholder for the name.
    std::string translationKey;
};

}
