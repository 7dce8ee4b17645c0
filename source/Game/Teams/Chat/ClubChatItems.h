#pragma once

#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Teams/Gifts/GiftActions.h"
#include "Game/UI/Controls/ProgressBarWithFillAnimation.h"

#include "Hostside/Canvas/Image.h"

// What the chat of a team lists.
namespace Tarrowby {

class ClubsBindable;

// A request for gifts. Teammates give something to it, and the asker takes what there is.
class ClubChatGiftingItem final : public Component {
public:
    using Gift = ClubsSdk::ClubGiftRequest;

    // Shows the request. The callback builds the list anew after the player has taken his gifts.
    void Initialize(const ClubsSdk::Club &club, const Gift &giftRequest, Action refreshUi);
    void Initialize(bool myGiftRequest, const ClubsSdk::Club &club, const Gift &giftRequest);
    void Cleanup();

    const Gift &Request() const { return giftRequest; }
    // How many times the player has given to this request.
    int32_t AlreadyHelped() const;
    void GrayOutHelpButton(bool grayOut);

    static void Describe(TypeDescription<ClubChatGiftingItem> type);

protected:
    void OnDestroyed() override { Cleanup(); }

private:
    void Init();
    bool CanRedeem() const;
    void ShowAsker(bool isMine) const;
    void ShowGiving(bool canGive);
    void ShowProgress() const;
    void ShowMessage(std::string_view key, float duration);

    void OnButtonClicked();
    void OnAlreadyGrantedButtonClicked();
    void OnRedeemButtonClicked();
    void Redeem(const std::vector<Gift> &known);
    void OnCantRedeemButtonClicked();

    void OnGrantActionComplete();
    void OnGrantActionFailed(const std::exception_ptr &ex);
    void OnRedeemActionComplete();
    void OnRedeemActionFailed(const std::exception_ptr &ex);
    void DetachFromGrant();
    void DetachFromRedeem();

    Ref<PlayerIconComponent> playerIcon;
    Ref<PlayerNameComponent> playerName;
    Ref<Label> requestFillText;
    Ref<Button> grantGiftButton;
    Ref<Button> redeemGiftButton;
    Ref<Button> cantRedeemGiftButton;
    Ref<Button> alreadyGrantedGiftButton;
    Ref<FillSlicedImageWithOffsets> fillBar;
    Ref<RectTransform> progressBar;
    float progressBarMeRightAlign = 50;
    std::string helpLimitMessageTranslateKey = "clubs_help_limit";
    std::string cantRedeemFullCapacityTranslateKey = "clubs_button_cant_redeem";
    float helpLimitMessageDuration = 3;
    Ref<Image> backgroundImage;
    Ref<Sprite> backgroundMe;

    ClubsSdk::Club club;
    Gift giftRequest;
    std::string myUserId;
    bool isAskingForGifts = false;
    Action refreshUi;
    Ref<ClubsBindable> clubsBindable;
    Ref<ClubGrantGiftRequestAction> giftGrantAction;
    Ref<ClubRedeemGiftRequestAction> giftRedeemAction;
    bool init = false;
};

// A message of the team or of a member.
class ClubChatMessageItem final : public Component {
public:
    void InitializeFromClub(const ClubsSdk::Club &club, std::string_view message);
    // The time is in Unix milliseconds.
    void InitializeFromPlayer(const ClubsSdk::Club &club, const std::string &playerId, std::string_view message,
                              int64_t timestamp);
    void Cleanup();

    static void Describe(TypeDescription<ClubChatMessageItem> type);

private:
    Ref<PlayerIconComponent> playerIcon;
    Ref<Image> teamIcon;
    Ref<Label> nameText;
    Ref<Label> messageText;
    Ref<Label> timeText;

    // Resetting it ends the loading of the icon.
    std::optional<Target> teamIconFuture;
};

}
