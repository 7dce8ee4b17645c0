#pragma once

#include "Game/Teams/Chat/ClubChatItems.h"
#include "Game/Teams/ClubsBindable.h"

#include "Hostside/Canvas/Canvas.h"

namespace Tarrowby {

// The chat of the player's team, where members ask for gifts. Texts can't be sent: the field for them stays hidden.
// Also counts what waits for the player, for the pip of the map's teams button.
class ClubChatBindable final : public Norvex::AbstractBindableComponent {
public:
    using Gift = ClubsSdk::ClubGiftRequest;
    using Gifts = std::vector<Gift>;

    void Bind() override;
    void Unbind() override;

    // Whether the next Setup() greets the player once the chat is built.
    bool ShowWelcomeMessage() const { return showWelcomeMessage; }
    void SetShowWelcomeMessage(bool does) { showWelcomeMessage = does; }
    const Gifts &CachedGiftRequests() const { return cachedGiftRequests; }
    // Whether the last fetch of the requests has failed, so that older ones are shown.
    bool HasFailed() const { return hasFailed; }

    // Builds the whole chat anew.
    void Setup();
    // Builds the chat only to count what waits for the player, and then removes its rows. Does nothing while he looks
    // at the chat.
    void MapEntrySetup();
    void Close();
    void CleanUp();

    void Setup(const Teams::TeamInfo &teamInfo);
    void SetTeamIcon(const Teams::TeamInfo &teamInfo);
    void RefreshClub(const ClubUserWrapper &user);

    void Setup(const Gifts &giftRequests);
    // Shows only the requests of players whom the stored record of the team lists as members.
    void SetupGiftRequests(const Gifts &giftRequests);
    void Setup(const Gift &giftRequest);
    void CreateGiftRequestItem(const Gift &giftRequest);
    // Keeps only the oldest open request of each member.
    void OnlyOneGiftRequestPerUserFilter(Gifts &giftRequests) const;
    void CheckDeleteRequests();

    void RefreshGiftRequestButtons();
    int64_t GetGiftRequestCooldownSeconds() const;
    bool IsMyGiftRequestActive() const;
    void RefreshGiftRequestCooldownTimer();

    void OnButtonRequestGift();
    void OnButtonCooldownRequestGift();
    void OnMessageButton();
    void OnMapHudNavButtonTeamsBindEvent() { MapEntrySetup(); }

    void CheckShowWelcomeMessage();
    void PlayEffect(Action onComplete);
    void CreateWelcomeMessage();
    // A scrollPosition of 1 is the end of the list.
    void Refresh(float scrollPosition);

    static void Describe(TypeDescription<ClubChatBindable> type);

protected:
    void OnCreated() override;

private:
    using CreatedAtByUser = std::map<std::string, int64_t>;

    void OnClubUser(const ClubUserWrapper &user);
    void OnSetupFailedRequestButtonSetup();
    void OnGetGiftRequestsComplete(const Gifts &giftRequests);
    void OnGetGiftRequestsFailed(const std::exception_ptr &) { OnSetupFailedRequestButtonSetup(); }
    void OnClubCreateGiftRequestActionComplete();
    void OnClubCreateGiftRequestActionFailed(const std::exception_ptr &ex);
    void OnSetClubIconActionComplete();
    void LastSetupStep();
    Routine ShowLoading();
    void ShowLook(std::string look) const;

    void List(const ClubUserWrapper &user, Gifts giftRequests);
    Routine MakeRows(Gifts giftRequests);
    bool IsMine(const Gift &gift) const { return !myUserId.empty() && gift.Meta.CreatedBy == myUserId; }
    // Whether the request counts towards the limit of one request for each member.
    bool IsCounted(const Gift &gift) const;
    static bool AddOrModifyOldestCreateAt(CreatedAtByUser &oldestCreatedAt, const Gift &giftRequest);
    void DetachFromCreation(CreateGiftRequestsAction &creation);

    Ref<Label> teamName;
    Ref<Image> teamIcon;
    Ref<SceneObject> giftRequestTemplate;
    Ref<SceneObject> giftRequestMeTemplate;
    Ref<SceneObject> chatMessageItemTemplate;
    Ref<Transform> scrollContainer;
    Ref<Button> giftRequestButton;
    Ref<Button> giftRequestCooldownButton;
    Ref<Button> messageButton;
    Ref<TextField> messageText;
    Ref<VerticalLayoutGroup> _verticalLayoutGroup;
    Ref<ScrollView> scrollRect;
    Ref<Canvas> chatCanvas;
    std::string welcomeMessageTranslateKey = "clubs_welcome_msg";
    std::string requestCooldownTranslateKey = "clubs_request_cooldown";
    std::string alreadyHasActiveRequestTranslateKey = "clubs_AlreadyHasActiveRequest";
    // In minutes.
    int32_t requestCooldownDuration = 240;
    float requestCooldownMessageDuration = 3;
    Ref<Label> requestCooldownText;
    // The index of the full-screen effect for a player who has joined or founded a team.
    int32_t defaultJoinOrCreateClubEffect = 0;

    Ref<ClubsBindable> clubsBindable;
    Ref<GetGiftRequestsAction> getGiftRequestsAction;
    Ref<ClubDeleteGiftRequestAction> deleteGiftRequestsAction;

    Gifts cachedGiftRequests;
    Gifts toBeDeletedRequests;
    std::vector<Ref<SceneObject>> destroyOnHide;
    std::vector<Ref<ClubChatGiftingItem>> activeGiftRequests;
    std::vector<Ref<ClubChatMessageItem>> activeChatMessages;
    std::string myUserId;
    ClubsSdk::Club club;
    bool showWelcomeMessage = false;
    bool creatingGiftRequest = false;
    bool hasFailed = false;
    Action OnSetupComplete;
    bool hasLastStepToDo = false;
    Routine makingRows;
    Routine loading;
};

}
