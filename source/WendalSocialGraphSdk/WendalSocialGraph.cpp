/*
 * Changes and fetches the player's social record through the service, and keeps the latest answer
 * in memory and on the device. Each public operation picks a verb, a path and perhaps a body for
 * Ask. TakeRecordFrom then checks the answer, stores the record through SetMySocialRecord and
 * returns it. The count playersForgotten is noted when a request starts and compared when its
 * answer arrives, so that a record of an earlier player is refused. No change is applied locally
 * before the service has answered.
 */
#include "WendalSocialGraphSdk/WendalSocialGraph.h"

#include "CommonSdk/Utils/BuildInfo.h"

namespace Kelvane::WendalSocialGraphSdk {

template <typename Body = void>
using Verbs = CommonSdk::HttpRequestBuilder<Body>;
using RecordFuture = IWendalSocialGraph::RecordFuture;

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

WendalSocialGraphInjector::WendalSocialGraphInjector(std::shared_ptr<Settings> settings)
    : SocialInjector(std::move(settings)) {
    // The function keeps a bare pointer to the injector, so it must not be called after the
    // injector is gone.
    SocialGraphPersister = [this] { return CreateSocialGraphPersister(); };
}

std::shared_ptr<IWendalSocialGraph> WendalSocialGraphInjector::CreateService() {
    return std::make_shared<WendalSocialGraph>(Parts(), SocialGraphPersister.Value());
}

std::shared_ptr<ISocialGraphPersister> WendalSocialGraphInjector::CreateSocialGraphPersister() const {
    // Qualified, because the plain name means the injector's member here.
    return std::make_shared<WendalSocialGraphSdk::SocialGraphPersister>(FolderOf(KelvaneBuildInfo::Name));
}

WendalSocialGraph::WendalSocialGraph(SocialFrameSdk::ClientParts parts,
                                     std::shared_ptr<ISocialGraphPersister> localCopy)
    : SocialClient(std::move(parts), "Kelvane.WendalSocialGraphSdk.WendalSocialGraph"), persister(std::move(localCopy)),
      mySocialRecord(persister->Load()) {}

// --- Requests ---

WendalSocialGraph::Answer WendalSocialGraph::Ask(Verb<void> verb, Path path) {
    // Copies the verb and the path, so the request can be built after Ask has returned.
    return Send<SocialRecord>([=, this] { return verb(Address(path)).Build(); });
}

template <typename Body>
WendalSocialGraph::Answer WendalSocialGraph::Ask(Verb<Body> verb, Path path, Body body) {
    return Send<SocialRecord>([=, this] { return verb(Address(path)).Body(body).Build(); });
}

// HandleException is attached to the request itself, ahead of the checks in TakeRecordFrom. A
// status of 409, for example, therefore reaches the caller as a GenericException without passing
// through it.
RecordFuture WendalSocialGraph::Change(const Answer &answer) {
    return TakeRecordFrom(answer->Catch(Delegate(this, &WendalSocialGraph::HandleException)));
}

RecordFuture WendalSocialGraph::TakeRecordFrom(const Answer &answer) {
    return answer->Then(
        WhileAlive([this, owner = playersForgotten](const CommonSdk::HttpResponsePtr<SocialRecord> &response) {
            // Only 200 counts as success; even a 204 is thrown as an error. This comes before the
            // owner check, so a failed answer for an earlier player reports its own error.
            if (response->StatusCode() != 200)
                throw GenericException::CreateFromJson(RawText(*response));
            // If the count was 2 at the request and ForgetMySocialRecord has made it 3, the record
            // is refused before anything is stored.
            if (owner != playersForgotten)
                throw CommonSdk::HttpServiceUnauthorizedException("The record is that of an earlier player");
            SetMySocialRecord(response->Body());
            // Not the response's body, which may be null where mySocialRecord has become the
            // default record.
            return mySocialRecord;
        }));
}

// --- The record as a whole ---

void WendalSocialGraph::SetMySocialRecord(SocialRecordPtr record) {
    if (record == mySocialRecord)
        return;
    if (!record)
        record = std::make_shared<const SocialRecord>();
    // Set and saved before the announcement, so that listeners who ask for the record find the new
    // one.
    mySocialRecord = record;
    persister->Save(record);
    RaiseMySocialRecordSet(record);
}

RecordFuture WendalSocialGraph::GetMySocialRecord() {
    // Here the handler comes after the checks, so it also sees a wrong status or a change of
    // player. Recover then turns any of these failures into the local copy, using the persister
    // directly so that it does not depend on this client.
    return TakeRecordFrom(Ask(Verbs<>::Get, {"me"}))
        ->Catch(Delegate(this, &WendalSocialGraph::HandleException))
        ->Recover([localCopy = persister](const std::exception_ptr &) { return localCopy->Load(); });
}

RecordFuture WendalSocialGraph::UpdateMySocialRecord(const SocialRecord &record) {
    return Change(Ask(Verbs<SocialRecord>::Patch, {"me"}, record));
}

FuturePtr<bool> WendalSocialGraph::DeleteMySocialRecord() {
    // The reset is part of the returned future, so callers continue after the local copy is gone.
    // An answer of false resets it too; a failure does not.
    return Call<bool, GenericException>([this] { return Verbs<>::Delete(Address({"me"})).Build(); })
        ->Then(WhileAlive([this, owner = playersForgotten](bool isDeleted) {
            if (owner == playersForgotten)
                ResetLocalCopy();
            return isDeleted;
        }));
}

void WendalSocialGraph::ForgetMySocialRecord() {
    // Must come before the reset, which announces the empty record. A request started by a
    // listener would otherwise carry the old count, and its answer would be refused.
    ++playersForgotten;
    ResetLocalCopy();
}

void WendalSocialGraph::ResetLocalCopy() {
    // Saves the default record, so deleting the file has to follow. The other order would leave a
    // file behind.
    SetMySocialRecord(nullptr);
    persister->Clear();
}

// --- Parts of the record ---

RecordFuture WendalSocialGraph::UpdateData(const UpdateDataRequest &request) {
    return Change(Ask(Verbs<UpdateDataRequest>::Post, {"update"}, request));
}

RecordFuture WendalSocialGraph::UpdateRank(const UpdateRankRequest &request) {
    return Change(Ask(Verbs<UpdateRankRequest>::Post, {"rank"}, request));
}

RecordFuture WendalSocialGraph::AddFriend(OtherPlayer playerId) {
    return Change(Ask(Verbs<>::Put, {"friend", playerId}));
}

RecordFuture WendalSocialGraph::RemoveFriend(OtherPlayer playerId) {
    return Change(Ask(Verbs<>::Delete, {"friend", playerId}));
}

RecordFuture WendalSocialGraph::RemoveFriends(const std::vector<std::string> &ids) {
    // Logs failures as errors itself instead of using HandleException. The call site is taken
    // here, outside the handler's body, so the entry names this method.
    const auto logAsError =
        [&log = Log(), here = CommonSdk::CallSite(std::source_location::current())](const std::exception_ptr &error) {
            log.Log(CommonSdk::LogLevel::Error, error, MessageOf(error), CommonSdk::StackTrace::Omit, here);
        };
    return TakeRecordFrom(
        Ask(Verbs<RemoveFriendsRequest>::Post, {"removeFriends"}, RemoveFriendsRequest{ids})->Catch(logAsError));
}

RecordFuture WendalSocialGraph::InviteFriend(OtherPlayer playerId, const std::string &channel,
                                             const std::string &inviteId) {
    return Change(Ask(Verbs<InviteRequest>::Put, {"invite", playerId}, InviteRequest{channel, inviteId}));
}

RecordFuture WendalSocialGraph::UninviteFriend(OtherPlayer playerId) {
    return Change(Ask(Verbs<>::Delete, {"invite", playerId}));
}

RecordFuture WendalSocialGraph::AcceptInvite(OtherPlayer playerId, const std::string &channel,
                                             const std::string &inviteId) {
    return Change(Ask(Verbs<InviteRequest>::Post, {"invite", playerId}, InviteRequest{channel, inviteId}));
}

RecordFuture WendalSocialGraph::RejectFriendInvite(OtherPlayer playerId) {
    // Has a path of its own, because DELETE on "invite" already withdraws an invitation that this
    // player sent.
    return Change(Ask(Verbs<>::Delete, {"reject", playerId}));
}

RecordFuture WendalSocialGraph::BlockFriend(OtherPlayer playerId) {
    return Change(Ask(Verbs<>::Put, {"block", playerId}));
}

RecordFuture WendalSocialGraph::UnblockFriend(OtherPlayer playerId) {
    return Change(Ask(Verbs<>::Delete, {"block", playerId}));
}

RecordFuture WendalSocialGraph::PopulateFriends(const std::vector<std::string> &ids) {
    return Change(Ask(Verbs<PopulateFriendsRequest>::Post, {"populate"}, PopulateFriendsRequest{ids}));
}

}
