/*
 * Sets up the profile client and defines the state it keeps. The injector supplies a persister and
 * the shared client parts, and the client loads its first profile from that persister. From then
 * on the client holds the current profile in memory, while the persister holds the stored copy and
 * the dirty mark.
 */
#pragma once

#include "SocialFrameSdk/SocialInjector.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"
#include "WendalPlayerProfileSdk/PlayerProfilePersister.h"

// The client of the profile service, and how it is set up.
namespace Kelvane::WendalPlayerProfileSdk {

// Name also selects the folder of the local copy through FolderOf, so changing it affects where
// stored profiles are looked for.
struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.WendalPlayerProfileSdk";
    static constexpr std::string_view Version = "1.0.0-SNAPSHOT";
    static constexpr int64_t BuildTime = 1708619519825;
};
using GenericException = SocialFrameSdk::GenericExceptionOf<KelvaneBuildInfo>;
using WendalPlayerProfileExceptionDetails = SocialFrameSdk::ExceptionDetails;

struct WendalPlayerProfileSettings : SocialFrameSdk::SocialSettings {
    WendalPlayerProfileSettings() : SocialSettings("playerprofile", "v1") {}
};
using WendalPlayerProfileSettingsBuilder = SocialFrameSdk::SocialSettingsBuilder<WendalPlayerProfileSettings>;

class WendalPlayerProfileInjector final
    : public SocialFrameSdk::SocialInjector<IWendalPlayerProfile, WendalPlayerProfileSettings> {
public:
    explicit WendalPlayerProfileInjector(std::shared_ptr<Settings> settings);

    // Public, so that another persister, such as NullPlayerProfilePersister, can be put in before
    // CreateService reads it.
    CommonSdk::Holder<IPlayerProfilePersister> PlayerProfilePersister;

private:
    std::shared_ptr<IWendalPlayerProfile> CreateService() override;
    std::shared_ptr<IPlayerProfilePersister> CreatePlayerProfilePersister() const;
};

class WendalPlayerProfile final : public IWendalPlayerProfile,
                                  public SocialFrameSdk::SocialClient,
                                  public SocialFrameSdk::EntryPoints<WendalPlayerProfileInjector> {
public:
    WendalPlayerProfile(SocialFrameSdk::ClientParts parts, std::shared_ptr<IPlayerProfilePersister> persister);

    PlayerPtr MyPlayer() const override { return myPlayer; }
    // Stores and announces the player, unless it is the same object as before. Null stands for the default record.
    void SetMyPlayer(PlayerPtr player);

    FuturePtr<PlayerPtr> GetMyPlayer() override;
    FuturePtr<PlayerPtr> UpdatePlayer(PlayerPtr player) override;
    FuturePtr<PlayerPtr> RetryUpdatePlayerFromLocal() override;
    // Asks the persister, so the answer outlasts a restart. With NullPlayerProfilePersister it is
    // always false, and GetMyPlayer then always asks the service.
    bool isDirty() const override { return persister->IsDirty(); }

    FuturePtr<bool> DeleteMyPlayer() override;
    void ForgetMyPlayer() override;

    FuturePtr<PlayerPtr> GetPlayer(const std::optional<std::string> &id) override;
    FuturePtr<PlayerProfilesResponse> GetPlayers(const std::vector<std::string> &ids) override;

private:
    FuturePtr<PlayerPtr> Upload(const PlayerPtr &player);
    // confirmsChange is true for an upload, whose good answer clears the dirty mark, and false for
    // a plain fetch.
    FuturePtr<PlayerPtr> TakeMyPlayerFrom(const CommonSdk::HttpFuture<Player> &answer, bool confirmsChange);
    void ResetLocalCopy();

    const std::shared_ptr<IPlayerProfilePersister> persister;
    // Replaced as a whole and compared by address: a new object with equal contents still counts
    // as a change and is saved and announced.
    PlayerPtr myPlayer;
    // How often the player has changed. Answers to requests from before the last change are for an earlier player.
    int32_t playersForgotten = 0;
};

}
