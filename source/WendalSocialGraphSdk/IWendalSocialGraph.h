#pragma once

#include "CommonSdk/Executor/Future.h"
#include "CommonSdk/Utils/SharedSignal.h"
#include "WendalSocialGraphSdk/SocialRecord.h"

namespace Kelvane::WendalSocialGraphSdk {

using CommonSdk::FuturePtr;

// The player's friends and invitations. Each change returns the whole new record, once it is stored on the device and
// announced. A failed change is not tried again.
class IWendalSocialGraph {
public:
    using RecordFuture = FuturePtr<SocialRecordPtr>;
    // The other player's id. If it is missing, the request's URL ends before the id.
    using OtherPlayer = const std::optional<std::string> &;

    virtual ~IWendalSocialGraph() = default;

    // Never null.
    virtual SocialRecordPtr MySocialRecord() const = 0;
    CommonSdk::SharedSignal<IWendalSocialGraph, const SocialRecordPtr &> OnMySocialRecordSet;

    // Never fails: without a good answer, gives the local copy.
    virtual RecordFuture GetMySocialRecord() = 0;
    virtual FuturePtr<bool> DeleteMySocialRecord() = 0;
    // For a change of player: drops the local copy, and the answers that are still on their way.
    virtual void ForgetMySocialRecord() = 0;

    virtual RecordFuture UpdateData(const UpdateDataRequest &request) = 0;
    virtual RecordFuture UpdateRank(const UpdateRankRequest &request) = 0;

    virtual RecordFuture AddFriend(OtherPlayer playerId) = 0;
    virtual RecordFuture RemoveFriend(OtherPlayer playerId) = 0;
    virtual RecordFuture RemoveFriends(const std::vector<std::string> &ids) = 0;

    virtual RecordFuture InviteFriend(OtherPlayer playerId, const std::string &channel,
                                      const std::string &inviteId) = 0;
    virtual RecordFuture UninviteFriend(OtherPlayer playerId) = 0;
    virtual RecordFuture AcceptInvite(OtherPlayer playerId, const std::string &channel,
                                      const std::string &inviteId) = 0;
    virtual RecordFuture RejectFriendInvite(OtherPlayer playerId) = 0;

    virtual RecordFuture BlockFriend(OtherPlayer playerId) = 0;
    virtual RecordFuture UnblockFriend(OtherPlayer playerId) = 0;

    // `ids` are those of the social network.
    virtual RecordFuture PopulateFriends(const std::vector<std::string> &ids) = 0;

protected:
    void RaiseMySocialRecordSet(const SocialRecordPtr &record) const { OnMySocialRecordSet.Raise(record); }
};

}
