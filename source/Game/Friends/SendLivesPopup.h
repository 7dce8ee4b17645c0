#pragma once

#include "Game/Friends/ISendLivesPopup.h"
#include "Game/Profile/PlayerRecord.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/TextField.h"

#include <set>

namespace Tarrowby {

class OverlayMessageComponent;
class SocialFriendSelector;

// Whether lives are sent or asked for, and which friend is chosen at first.
struct SendReceivePopupConfig : Norvex::PopupConfig {
    explicit SendReceivePopupConfig(bool isSend = true, bool isAllFriendsSelected = false,
                                    std::string preSelectedFriendId = {});
    static void Describe(TypeDescription<SendReceivePopupConfig> type);

    bool IsSend;
    // May be empty.
    std::string PreSelectedFriendId;
};

// Has the player pick friends who get a life from him, or are asked for one. Each can be picked again after a while.
class SendLivesPopup final : public BasePopup<SendReceivePopupConfig>, public ISendLivesPopup {
public:
    void Display() override;
    void Close() override;
    void OnHideComplete() override;

    // Shows the friends who fit the search text. Friends who are already picked stay picked.
    void CreateFriendPanels();

    // Called by the buttons.
    void OnSelectAll();
    void OnDeselectAll();
    // Sends the lives or requests, if a check finds a connection.
    void OnSend();

    void AddSelectedFriend(const std::string &playerId) override { selectedPlayerIds.insert(playerId); }
    void RemoveSelectedFriend(const std::string &playerId) override { selectedPlayerIds.erase(playerId); }
    void ShowCooldownMessage() override;

    static void Describe(TypeDescription<SendLivesPopup> type);

protected:
    bool Setup() override;

private:
    void OnFriendsLoaded();
    void ShowWhyNone(bool hasFriends);
    void AddFriendPanel(const PlayerPtr &player);
    void OnPinged(bool isConnected);

    Ref<SocialFriendSelector> panelPrefabReference;
    Ref<Transform> scrollContainer;
    Ref<Label> titleText_portrait;
    Ref<Label> cooldownText;
    Ref<TextField> searchBarText_portrait;
    Ref<OverlayMessageComponent> overlayMessage;
    // Says that there are no friends, or that they are loading.
    Ref<Label> noFriendsText;
    // What the popup shows to a player with friends, and to one who can only invite some.
    std::vector<Ref<SceneObject>> partsForFriends;
    std::vector<Ref<SceneObject>> partsWithoutFriends;

    // By the player's id.
    std::map<std::string, Ref<SocialFriendSelector>> friendPanels;
    std::set<std::string> selectedPlayerIds;
    Norvex::BusHandlers handlers;
};

}
