#pragma once

#include "Game/Player/Records/Teams.h"
#include "Game/Teams/IClubsService.h"

#include "ClubsSdk/IClubsService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

struct EnterGameControllerState;
namespace ClubsSdk = Kelvane::ClubsSdk;

// The player's club, invitations, requests and bans, as the game last heard of them.
using ClubUserWrapper = ClubsSdk::ClubUser;

// The game's way to the clubs service. It remembers the player's club user. Changes update this user, and the team in
// the player's state, before their futures are done.
//
// Calls never throw: errors fail their futures, and so does a client that hasn't started.
class ClubsServiceWrapper final : public IClubsService, public Target {
public:
    template <typename T>
    using Future = ClubsSdk::FuturePtr<T>;
    using Club = ClubsSdk::Club;
    using Gift = ClubsSdk::ClubGiftRequest;
    using Text = const std::string &;

    // Keys in the data of a club, and of its members.
    static constexpr std::string_view MinLevelKey = "ml";
    static constexpr std::string_view CapacityKey = "c";
    static constexpr std::string_view UnlockedLevelKey = "ul";
    static constexpr std::string_view GoldMedalsKey = "gm";
    static constexpr std::string_view LastLoginKey = "ll";
    static constexpr std::string_view NameKey = "n";

    ClubsServiceWrapper();
    static void Describe(TypeDescription<ClubsServiceWrapper> type);

    // Starts the client. The account's client must have been started before.
    static void Initialize();
    // Makes the shared instance forget the player's club user.
    static void ResetInstance();
    bool Initialized() const override { return bool(client); }

    // --- The player's club user ---

    // True until the map is reached, so that the launch doesn't request the club user.
    bool ErrorGetUserTooEarly = true;
    Signal<ClubsServiceWrapper> CurrentClubUserFutureSet;

    // Returns the player's club user. It is requested once, and again when it proves out of date. Failures are kept,
    // too, such as UserNotFoundError for a player who never had to do with a club.
    Future<ClubUserWrapper> CurrentClubUser();
    // Like CurrentClubUser, but also requests the user again after a failure.
    Future<ClubUserWrapper> RetryCurrentClubUser();
    // Whether the service has said in this run that the player is in a team. The player's state isn't asked, since it
    // may be out of date.
    bool IsInTeam() const { return currentUser && !isUserStale && currentUser->Value().CurrentClub; }
    // Tells the player's team the player's level and gold medals.
    void RefreshUserData();
    // Writes the club into the record, or empties the record if there is no club.
    static void WriteTeam(const Teams::TeamInfo &record, const std::optional<Club> &club, Text userId);

    // --- Notification pip ---

    int32_t ChatNotifications() const override { return chatNotifications; }
    void SetChatNotifications(int32_t count) { chatNotifications = count; }
    void UpdateNotificationPip() { RaiseNotificationPipUpdate(); }

    // --- Club operations ---

    Future<ClubsSdk::ClubUser> GetUser();
    Future<Club> GetClub(Text clubId) override;
    Future<ClubsSdk::ClubSearchResult> Search(const ClubsSdk::SearchArgs &search, const ClubsSdk::SortArgs &sort,
                                              const ClubsSdk::PaginationArgs &page);

    Future<Club> Create(const ClubsSdk::ClubAttributes &attributes);
    Future<Club> Join(Text clubId, const Value &data = {});
    Future<Club> RequestToJoin(Text clubId, const Value &data = {});
    Future<Club> AcceptInvite(Text clubId, const Value &data = {});
    Future<Club> Leave();

    Future<Club> AcceptRequest(Text playerId, const Value &data = {});
    Future<Club> Invite(Text playerId, const Value &data = {});
    Future<Club> UnInvite(Text playerId);
    Future<Club> UpdateUserRank(Text playerId, ClubsSdk::UserRank rank);
    Future<Club> Ban(Text playerId, int64_t durationInSeconds);

    Future<Club> ChangeName(Text name);
    Future<Club> ChangeDescription(Text description);
    Future<Club> ChangeMotto(Text motto);
    Future<Club> ChangeImage(Text key);
    Future<Club> ChangeLanguage(Text language);
    Future<Club> ChangeJoinPermission(ClubsSdk::JoinPermissionType permission);
    Future<Club> ChangeVisibility(ClubsSdk::Visibility visibility);
    Future<Club> ChangeClubMinLevel(int32_t level) { return SetClubData(MinLevelKey, level); }
    Future<Club> ChangeClubCapacity(Text capacity) { return SetClubData(CapacityKey, capacity); }
    Future<Club> ChangeUserUnlockedLevel(int32_t level) { return SetUserData({{UnlockedLevelKey, level}}); }
    // In days since 1970.
    Future<Club> ChangeUserLastLogin(Text timestamp) { return SetUserData({{LastLoginKey, timestamp}}); }

    Future<std::vector<Gift>> GetGiftRequests(const ClubsSdk::SearchGiftRequestArgs &search,
                                              const ClubsSdk::PaginationArgs &page);
    Future<Gift> CreateGiftRequest(const ClubsSdk::GiftRequestAttributes &attributes);
    Future<Gift> GrantGiftRequest(const Gift &request, int32_t amount);
    Future<Gift> RedeemGiftRequest(const Gift &request);
    Future<bool> DeleteGiftRequest(const Gift &request);

    Future<ClubsSdk::ChatMessage> SendChatMessage(Text clubId, Text message, const Dictionary &data = nullptr);
    Future<std::vector<ClubsSdk::ChatMessage>> GetChatMessages(Text clubId, Text lastMessageId = "");
    Future<ClubsSdk::UserDataBlob> UpdateUserDataBlob(const ClubsSdk::TextMap &data);
    Future<std::vector<ClubsSdk::UserDataBlob>> GetUsersDataBlob(const std::vector<std::string> &userIds);

private:
    template <typename Operation>
    auto Call(Operation operation);
    template <typename Operation>
    Future<Club> Change(Operation operation);
    Future<Club> SetClubData(std::string_view key, const Value &value);
    Future<Club> SetUserData(const Dictionary &values);
    void OnFailure(const std::exception_ptr &error);

    void FetchUser();
    void OnUserFetched(const Future<ClubUserWrapper> &answer);
    void TakeOver(const Club &changed);
    void ForgetUser();
    void OnPlayerIdChanged();
    void OnStateReplaced();
    void OnEnterState(EnterGameControllerState &event);

    Norvex::ServiceRef<ClubsSdk::IClubsService> client;
    // Null until it is asked for.
    Kelvane::CommonSdk::SettableFuturePtr<ClubUserWrapper> currentUser;
    // The request that currentUser waits for.
    Future<ClubUserWrapper> fetch;
    bool isUserStale = false;
    int32_t chatNotifications = 0;
};

}
