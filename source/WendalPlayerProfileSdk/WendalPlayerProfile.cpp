/*
 * Keeps the player's own profile in memory and on the device, and exchanges it with the service.
 * After construction, answers, local changes and resets all pass through SetMyPlayer, which saves
 * and announces them. A change is saved and marked dirty before its upload, and the mark goes once
 * the upload is answered with 200 or the player is forgotten. The count playersForgotten ties a
 * request to its player, so that a late answer does not overwrite the next player's profile.
 */
#include "WendalPlayerProfileSdk/WendalPlayerProfile.h"

#include "CommonSdk/Utils/BuildInfo.h"

namespace Kelvane::WendalPlayerProfileSdk {

using CommonSdk::HttpRequestBuilder;

static const CommonSdk::RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

WendalPlayerProfileInjector::WendalPlayerProfileInjector(std::shared_ptr<Settings> settings)
    : SocialInjector(std::move(settings)) {
    PlayerProfilePersister = [this] { return CreatePlayerProfilePersister(); };
}

std::shared_ptr<IWendalPlayerProfile> WendalPlayerProfileInjector::CreateService() {
    return std::make_shared<WendalPlayerProfile>(Parts(), PlayerProfilePersister.Value());
}

std::shared_ptr<IPlayerProfilePersister> WendalPlayerProfileInjector::CreatePlayerProfilePersister() const {
    // The name is qualified because PlayerProfilePersister alone means the injector's own member
    // here.
    return std::make_shared<WendalPlayerProfileSdk::PlayerProfilePersister>(FolderOf(KelvaneBuildInfo::Name));
}

// The first profile is loaded through the member, as localCopy has been moved from by then. This
// needs persister to be declared before myPlayer.
WendalPlayerProfile::WendalPlayerProfile(SocialFrameSdk::ClientParts parts,
                                         std::shared_ptr<IPlayerProfilePersister> localCopy)
    : SocialClient(std::move(parts), "Kelvane.WendalPlayerProfileSdk.WendalPlayerProfile"),
      persister(std::move(localCopy)), myPlayer(persister->Load()) {}

void WendalPlayerProfile::SetMyPlayer(PlayerPtr player) {
    if (player == myPlayer)
        return;
    if (!player)
        player = std::make_shared<const Player>();
    myPlayer = player;
    persister->Save(player);
    RaiseMyPlayerSet(player);
}

FuturePtr<PlayerPtr> WendalPlayerProfile::GetMyPlayer() {
    // A fetched record would replace the change that is still unsent, so the local one is uploaded
    // instead.
    if (isDirty())
        return RetryUpdatePlayerFromLocal();
    return TakeMyPlayerFrom(Send<Player>([this] { return HttpRequestBuilder<>::Get(Address({"me"})).Build(); }), false);
}

// Stores the change before the upload, so that it can still be uploaded in a later run.
FuturePtr<PlayerPtr> WendalPlayerProfile::UpdatePlayer(PlayerPtr player) {
    SetMyPlayer(std::move(player));
    persister->SetDirty();
    // Uses myPlayer because player has been moved from, and because a null has become the default
    // record there.
    return Upload(myPlayer);
}

FuturePtr<PlayerPtr> WendalPlayerProfile::RetryUpdatePlayerFromLocal() {
    SetMyPlayer(persister->Load());
    return Upload(myPlayer);
}

FuturePtr<PlayerPtr> WendalPlayerProfile::Upload(const PlayerPtr &player) {
    const auto post = [player, this, owner = playersForgotten] {
        // Checked when the request is built, not when Upload is called. If the count was 0 then
        // and ForgetMyPlayer has made it 1, the old profile is not sent on behalf of the new
        // player.
        if (owner != playersForgotten)
            throw CommonSdk::HttpServiceUnauthorizedException("The profile is that of an earlier player");
        return HttpRequestBuilder<Player>::Post(Address({"update"})).Body(player).Build();
    };
    return TakeMyPlayerFrom(Send<Player>(post), true);
}

FuturePtr<PlayerPtr> WendalPlayerProfile::TakeMyPlayerFrom(const CommonSdk::HttpFuture<Player> &answer,
                                                           bool confirmsChange) {
    const auto result = Executor().CreateSettableFuture<PlayerPtr>();
    const auto take = [=, this, owner = playersForgotten](const CommonSdk::HttpResponsePtr<Player> &response) {
        if (response->StatusCode() != 200)
            throw GenericException::CreateFromJson(RawText(*response));
        // The caller gets the present player's profile, while the late answer is neither stored
        // nor taken as a confirmation.
        if (owner != playersForgotten)
            return result->SetValue(myPlayer);
        result->SetValue(response->Body());
        SetMyPlayer(response->Body());
        if (confirmsChange)
            persister->ClearDirty();
    };
    // The last step also runs after a success, when the result already has its value, so its local
    // copy is meant for failures. It holds the persister itself and does not need this client.
    answer->Then(WhileAlive(take))
        ->Catch(Delegate(this, &WendalPlayerProfile::HandleException))
        ->Finally([result, localCopy = persister] { result->SetValue(localCopy->Load()); });
    return result;
}

FuturePtr<bool> WendalPlayerProfile::DeleteMyPlayer() {
    const auto deleted =
        Call<bool, GenericException>([this] { return HttpRequestBuilder<>::Delete(Address({"me"})).Build(); });
    // Runs after the callers' continuations, so these still find the local copy.
    deleted->Finally({this, [this, outcome = deleted.get(), owner = playersForgotten] {
                          // Only an exception keeps the local copy. An answer of false still
                          // resets it.
                          if (!outcome->Exception() && owner == playersForgotten)
                              ResetLocalCopy();
                      }});
    return deleted;
}

void WendalPlayerProfile::ForgetMyPlayer() {
    // Counted first, so that a request begun by a listener during the reset already belongs to the
    // new player.
    ++playersForgotten;
    persister->ClearDirty();
    ResetLocalCopy();
}

void WendalPlayerProfile::ResetLocalCopy() {
    // This saves a default record, so the file must be deleted afterwards. In the other order it
    // would be written again.
    SetMyPlayer(nullptr);
    persister->Clear();
}

FuturePtr<PlayerPtr> WendalPlayerProfile::GetPlayer(const std::optional<std::string> &id) {
    const auto get = [id, this] { return HttpRequestBuilder<>::Get(Address({"profile", id})).Build(); };
    return Call<Player, GenericException>(get)->Then(
        [](const Player &player) { return std::make_shared<const Player>(player); });
}

FuturePtr<PlayerProfilesResponse> WendalPlayerProfile::GetPlayers(const std::vector<std::string> &ids) {
    return Call<PlayerProfilesResponse, GenericException>([request = GetPlayersRequest{ids}, this] {
        return HttpRequestBuilder<GetPlayersRequest>::Post(Address({"profiles"})).Body(request).Build();
    });
}

}
