#pragma once

#include "ClubsSdk/Documents/Club.h"
#include "ClubsSdk/Documents/Gifts.h"
#include "Foundation/Signal.h"

// What the player does in clubs, for the game's analytics.
namespace Kelvane::ClubsSdk {

// Extra values that callers may pass with a report. They are not sent.
using CustomData = TextMap;

class IAnalyticsReporter {
public:
    using Id = const std::string &;

    virtual ~IAnalyticsReporter() = default;

    // The player's club and rank, which the reports name.
    virtual void UpdateSenderInfo(Id clubId, UserRank userRank) = 0;
    virtual void ClearSenderInfo() = 0;

    virtual void ReportCreateClubRequested(const CustomData &customData) = 0;
    virtual void ReportClubLeft(const CustomData &customData) = 0;
    virtual void ReportJoinClubRequested(Id clubId, const CustomData &customData) = 0;
    // The target is the player whose request was accepted. Without a target, the player himself has accepted an
    // invitation.
    virtual void ReportJoinRequestAccepted(const std::optional<std::string> &targetPlayerId,
                                           const CustomData &customData) = 0;
    virtual void ReportJoinRequestDenied(Id targetPlayerId, const CustomData &customData) = 0;
    virtual void ReportUserInvitedToClub(Id targetPlayerId) = 0;
    virtual void ReportUserKickedOutFromClub(Id targetPlayerId, const CustomData &customData) = 0;

    virtual void ReportGiftRequestCreated(const ClubGiftRequest &giftRequest, const CustomData &customData) = 0;
    virtual void ReportGiftRequestGranted(const ClubGiftRequest &giftRequest, const CustomData &customData) = 0;
    virtual void ReportGiftRequestRedeemed(const ClubGiftRequest &giftRequest) = 0;
    virtual void ReportGiftRequestAccepted(const ClubGiftRequest &giftRequest) = 0;
    virtual void ReportGiftRequestCanceled(const ClubGiftRequest &giftRequest) = 0;
};

// Turns each report into an analytics event. A gift request that lacks its analytics data is not reported.
class AbstractAnalyticsReporter : public IAnalyticsReporter {
public:
    enum class ClubActionType : int32_t {
        RequestCreateClub,
        RequestJoinClub,
        AcceptJoinRequest,
        DenyJoinRequest,
        LeaveClub,
        InviteToClub,
        KickOutFromClub
    };
    enum class ClubGiftRequestActionType : int32_t { CreateGiftRequest, GrantGiftRequest, CompleteGiftRequest };
    enum class GiftRequestResultType : int32_t { GiftRequestRedeemed, GiftRequestCanceled };

    struct SenderInfo {
        // Null if the player has no club.
        Value ClubId;
        ClubsSdk::UserRank UserRank = ClubsSdk::UserRank::Other;
    };

    void UpdateSenderInfo(Id clubId, UserRank userRank) override { senderInfo = {clubId, userRank}; }
    void ClearSenderInfo() override { senderInfo = {}; }

    void ReportCreateClubRequested(const CustomData &) override;
    void ReportClubLeft(const CustomData &) override;
    void ReportJoinClubRequested(Id clubId, const CustomData &) override;
    void ReportJoinRequestAccepted(const std::optional<std::string> &targetPlayerId, const CustomData &) override;
    void ReportJoinRequestDenied(Id targetPlayerId, const CustomData &) override;
    void ReportUserInvitedToClub(Id targetPlayerId) override;
    void ReportUserKickedOutFromClub(Id targetPlayerId, const CustomData &) override;

    void ReportGiftRequestCreated(const ClubGiftRequest &giftRequest, const CustomData &) override;
    void ReportGiftRequestGranted(const ClubGiftRequest &giftRequest, const CustomData &) override;
    void ReportGiftRequestRedeemed(const ClubGiftRequest &giftRequest) override;
    void ReportGiftRequestAccepted(const ClubGiftRequest &giftRequest) override;
    void ReportGiftRequestCanceled(const ClubGiftRequest &giftRequest) override;

private:
    virtual void Track(std::string_view eventName, const Dictionary &fields) = 0;

    void TrackAction(std::string_view eventName, ClubActionType action, const SenderInfo &sender,
                     const Value &target = {});
    void TrackGift(std::string_view eventName, ClubGiftRequestActionType action, const ClubGiftRequest &gift,
                   const Dictionary &further);
    void TrackEndOfGift(std::string_view eventName, const ClubGiftRequest &gift, GiftRequestResultType result);

    SenderInfo senderInfo;
};

// Reports to the tracker of the game-services client, while there is one.
class QuorvantAnalyticsReporter final : public AbstractAnalyticsReporter {
    void Track(std::string_view eventName, const Dictionary &fields) override;
};

class NullAnalyticsReporter final : public AbstractAnalyticsReporter {
    void Track(std::string_view, const Dictionary &) override {}
};

}
