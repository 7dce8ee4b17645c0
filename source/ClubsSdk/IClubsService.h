#pragma once

#include "ClubsSdk/AnalyticsReporter.h"
#include "ClubsSdk/ClubException.h"
#include "ClubsSdk/Documents/Messages.h"
#include "ClubsSdk/Operations/ChangeBuilders.h"
#include "ClubsSdk/Operations/SearchArguments.h"
#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Utils/SharedSignal.h"

namespace Kelvane::ClubsSdk {

using CommonSdk::FuturePtr;

// The clubs service for the logged-in player. Use it on the main thread only.
//
// If the service refuses, the future fails with a ClubException. Other failures are also logged. Some wrong arguments
// throw at once, such as an `obj` that is no list, dictionary or null.
class IClubsService {
public:
    using Event = CommonSdk::SharedSignal<IClubsService, const Club &>;
    using Text = const std::string &;

    virtual ~IClubsService() = default;

    // Raised after the player's own operations, before their futures are done.
    Event OnClubCreated;
    Event OnClubUpdated;
    Event OnClubLeft;

    // --- Creating and finding clubs ---

    virtual FuturePtr<Club> Create(const ClubAttributes &clubAttributes, const CustomData &customData = {}) = 0;
    // Fails with a UserNotFoundError if the player has never had to do with a club.
    virtual FuturePtr<ClubUser> GetUser() = 0;
    // Returns the last answer to GetUser. Throws a SettingNotEnabledError without the setting UserCache.
    virtual ClubUser GetCachedUser() = 0;
    virtual FuturePtr<Club> GetClub(Text clubId) = 0;
    virtual FuturePtr<std::vector<ClubInfo>> GetClubsInfo(const std::vector<std::string> &clubIds) = 0;
    virtual FuturePtr<ClubSearchResult> Search(const SearchArgs &searchArgs, const SortArgs &sortArgs,
                                               const PaginationArgs &paginationArgs) = 0;
    // The request has the player's token, so a link to another host fails without being sent.
    virtual FuturePtr<ClubSearchResult> Search(const ClubSearchLink &link) = 0;

    // --- Joining and leaving. Each change returns the club as it is afterwards. ---

    virtual FuturePtr<Club> Join(Text clubId, const Value &obj = {}) = 0;
    virtual FuturePtr<Club> RequestToJoin(Text clubId, const Value &obj = {}, const CustomData &customData = {}) = 0;
    virtual FuturePtr<Club> AcceptInvite(Text clubId, const Value &obj = {}, const CustomData &customData = {}) = 0;
    virtual FuturePtr<Club> DeclineInvite(Text clubId) = 0;
    virtual FuturePtr<Club> Leave(const CustomData &customData = {}) = 0;

    // --- Running the player's club ---

    // Accepting a request invites the other player, who has yet to accept the invitation.
    virtual FuturePtr<Club> AcceptRequest(Text targetPlayerId, const Value &obj = {},
                                          const CustomData &customData = {}) = 0;
    virtual FuturePtr<Club> Decline(Text targetPlayerId, const CustomData &customData = {}) = 0;
    virtual FuturePtr<Club> Invite(Text targetPlayerId, const Value &obj = {}) = 0;
    virtual FuturePtr<Club> UnInvite(Text targetPlayerId) = 0;
    virtual FuturePtr<Club> UpdateUserRank(Text targetPlayerId, UserRank newRank) = 0;
    virtual FuturePtr<Club> Kick(Text targetPlayerId, const CustomData &customData = {}) = 0;
    // A ban of less than a second lasts for good.
    virtual FuturePtr<Club> Ban(Text targetPlayerId, int64_t durationInSeconds, const Value &obj = {},
                                const CustomData &customData = {}) = 0;
    virtual FuturePtr<Club> Unban(Text targetPlayerId) = 0;

    virtual FuturePtr<Club> UpdateUserData(const Modifications &modifications) = 0;
    // Refused if the club has changed since this client last saw it. If it has never seen the club, a ClubException is
    // thrown.
    virtual FuturePtr<Club> UpdateClubData(const Modifications &modifications) = 0;
    virtual FuturePtr<Club> ChangeAttributes(const ClubProperties &clubProperties) = 0;

    FuturePtr<Club> ChangeName(Text name) { return Change(ClubPropertiesBuilder().Name(name)); }
    FuturePtr<Club> ChangeImage(Text image) { return Change(ClubPropertiesBuilder().Image(image)); }
    FuturePtr<Club> ChangeMotto(Text motto) { return Change(ClubPropertiesBuilder().Motto(motto)); }
    FuturePtr<Club> ChangeDescription(Text text) { return Change(ClubPropertiesBuilder().Description(text)); }
    FuturePtr<Club> ChangeVisibility(Visibility to) { return Change(ClubPropertiesBuilder().Visibility(to)); }
    FuturePtr<Club> ChangeJoinPermission(JoinPermissionType to) {
        return Change(ClubPropertiesBuilder().JoinPermission(to));
    }
    FuturePtr<Club> ChangeLanguage(Text language) { return Change(ClubPropertiesBuilder().Language(language)); }
    FuturePtr<Club> ChangeCountry(Text country) { return Change(ClubPropertiesBuilder().Country(country)); }
    FuturePtr<Club> ChangeRegion(Region region) { return Change(ClubPropertiesBuilder().Region(region)); }

    // --- Gifts within the club ---

    virtual FuturePtr<std::vector<ClubGiftRequest>> GetGiftRequests(const SearchGiftRequestArgs &searchArgs,
                                                                    const PaginationArgs &paginationArgs) = 0;
    virtual FuturePtr<ClubGiftRequest> CreateGiftRequest(const GiftRequestAttributes &attributes,
                                                         const CustomData &analyticsCustomData = {}) = 0;
    virtual FuturePtr<ClubGiftRequest> GetGiftRequest(Text requestId) = 0;
    virtual FuturePtr<ClubGiftRequest> GrantGiftRequest(const ClubGiftRequest &giftRequest, int32_t amount,
                                                        const CustomData &analyticsCustomData = {}) = 0;
    virtual FuturePtr<ClubGiftRequest> RedeemGiftRequest(const ClubGiftRequest &giftRequest) = 0;
    virtual FuturePtr<bool> DeleteGiftRequest(const ClubGiftRequest &giftRequest) = 0;

    // --- Texts and messages of members ---

    virtual FuturePtr<UserDataBlob> UpdateUserDataBlob(const TextMap &data) = 0;
    virtual FuturePtr<std::vector<UserDataBlob>> GetUsersDataBlob(const std::vector<std::string> &userIds) = 0;
    virtual FuturePtr<ChatMessage> SendChatMessage(Text clubId, Text message, const Dictionary &data = nullptr) = 0;
    virtual FuturePtr<std::vector<ChatMessage>> GetChatMessages(Text clubId, Text lastMessageId = "") = 0;

protected:
    static void Raise(const Event &event, const Club &club) { event.Raise(club); }

private:
    FuturePtr<Club> Change(const ClubPropertiesBuilder &builder) { return ChangeAttributes(builder.Build()); }
};

}
