/*
 * Sets up the social graph client and defines the state it keeps. The injector supplies the
 * persister and the shared client parts, and the client starts from the record that the persister
 * loads. The private helpers form one chain: Ask sends, Change adds the usual error handling, and
 * TakeRecordFrom checks and stores the answer. The record is replaced as a whole by each good
 * answer, so its parts are not edited in place.
 */
#pragma once

#include "SocialFrameSdk/SocialInjector.h"
#include "WendalSocialGraphSdk/IWendalSocialGraph.h"
#include "WendalSocialGraphSdk/SocialGraphPersister.h"

// The client of the social graph, and how it is set up.
namespace Kelvane::WendalSocialGraphSdk {

// Name also selects the folder of the local copy through FolderOf, so changing it affects where a
// stored record is looked for.
struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.WendalSocialGraphSdk";
    static constexpr std::string_view Version = "1.0.0-SNAPSHOT";
    static constexpr int64_t BuildTime = 1723839691289;
};
using GenericException = SocialFrameSdk::GenericExceptionOf<KelvaneBuildInfo>;
using WendalSocialGraphExceptionDetails = SocialFrameSdk::ExceptionDetails;

struct WendalSocialGraphSettings : SocialFrameSdk::SocialSettings {
    WendalSocialGraphSettings() : SocialSettings("socialgraph", "v1") {}
};
using WendalSocialGraphSettingsBuilder = SocialFrameSdk::SocialSettingsBuilder<WendalSocialGraphSettings>;

class WendalSocialGraphInjector final
    : public SocialFrameSdk::SocialInjector<IWendalSocialGraph, WendalSocialGraphSettings> {
public:
    explicit WendalSocialGraphInjector(std::shared_ptr<Settings> settings);

    // Public, so that another persister can be put in before CreateService reads it.
    CommonSdk::Holder<ISocialGraphPersister> SocialGraphPersister;

private:
    std::shared_ptr<IWendalSocialGraph> CreateService() override;
    std::shared_ptr<ISocialGraphPersister> CreateSocialGraphPersister() const;
};

class WendalSocialGraph final : public IWendalSocialGraph,
                                public SocialFrameSdk::SocialClient,
                                public SocialFrameSdk::EntryPoints<WendalSocialGraphInjector> {
public:
    WendalSocialGraph(SocialFrameSdk::ClientParts parts, std::shared_ptr<ISocialGraphPersister> persister);

    SocialRecordPtr MySocialRecord() const override { return mySocialRecord; }
    // Stores and announces the record, unless it is the same object as before. Null stands for the default record.
    void SetMySocialRecord(SocialRecordPtr record);
    // Sends a whole record as a PATCH to "me". It is not part of IWendalSocialGraph, so it needs
    // the concrete class.
    RecordFuture UpdateMySocialRecord(const SocialRecord &record);

    RecordFuture GetMySocialRecord() override;
    FuturePtr<bool> DeleteMySocialRecord() override;
    void ForgetMySocialRecord() override;

    RecordFuture UpdateData(const UpdateDataRequest &request) override;
    RecordFuture UpdateRank(const UpdateRankRequest &request) override;
    RecordFuture AddFriend(OtherPlayer playerId) override;
    RecordFuture RemoveFriend(OtherPlayer playerId) override;
    RecordFuture RemoveFriends(const std::vector<std::string> &ids) override;
    RecordFuture InviteFriend(OtherPlayer playerId, const std::string &channel, const std::string &inviteId) override;
    RecordFuture UninviteFriend(OtherPlayer playerId) override;
    RecordFuture AcceptInvite(OtherPlayer playerId, const std::string &channel, const std::string &inviteId) override;
    RecordFuture RejectFriendInvite(OtherPlayer playerId) override;
    RecordFuture BlockFriend(OtherPlayer playerId) override;
    RecordFuture UnblockFriend(OtherPlayer playerId) override;
    RecordFuture PopulateFriends(const std::vector<std::string> &ids) override;

private:
    // The function that begins a request, such as HttpRequestBuilder<Body>::Post.
    template <typename Body, typename Builder = CommonSdk::HttpRequestBuilder<Body>>
    using Verb = Builder (*)(typename Builder::Address);
    using Path = std::vector<std::optional<std::string>>;
    using Answer = CommonSdk::HttpFuture<SocialRecord>;

    // Two forms, without and with a body. In the second, Body is deduced from the verb and from
    // the argument, so both must name the same request type or the call does not compile.
    Answer Ask(Verb<void> verb, Path path);
    template <typename Body>
    Answer Ask(Verb<Body> verb, Path path, Body body);
    // For operations whose failure the caller should see: unlike GetMySocialRecord, it does not
    // fall back to the local copy.
    RecordFuture Change(const Answer &answer);
    // Also stores and announces the record, so it must be called when the request starts: that is
    // when it notes the current player.
    RecordFuture TakeRecordFrom(const Answer &answer);
    void ResetLocalCopy();

    // Shared with the fallback of GetMySocialRecord, which may still need it when this client is
    // gone.
    const std::shared_ptr<ISocialGraphPersister> persister;
    // Compared by address in SetMySocialRecord, so an equal record in a new object is saved and
    // announced again.
    SocialRecordPtr mySocialRecord;
    // How often the player has changed. Answers to requests from before the last change are for an earlier player.
    int32_t playersForgotten = 0;
};

}
