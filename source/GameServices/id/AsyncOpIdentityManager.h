#pragma once

#include "GameServices/di/Service.h"
#include "GameServices/display/DisplayManager.h"
#include "GameServices/id/IdentityManager.h"
#include "GameServices/persist/Persistence.h"

namespace gs::configurationv2 {
class ConfigurationV2;
}
namespace gs::state {
class StateManager;
}

namespace gs::id {

class AsyncOpIdentityManager final : public di::Service, public IdentityManager, public persist::Persistable {
public:
    AsyncOpIdentityManager(async::AsyncOpManager &client, persist::DeviceOnlyPersistence &persistence,
                           display::DisplayManager &displayManager, configurationv2::ConfigurationV2 &configuration,
                           state::StateManager &stateManager)
        : client(client), persistence(persistence), displayManager(displayManager), configuration(configuration),
          stateManager(stateManager) {}
    void OnConstructed() override;

    Dictionary AccountMappings() const override;
    Dictionary AuthorizedAccounts() const override { return ByAddress(authorizedAccounts); }
    Dictionary PendingAccounts() const override { return ByAddress(pendingAccounts); }
    bool HasActive() const override { return activeId.has_value(); }
    OptionalText ActiveId() const override;
    Dictionary ActiveAccount() const override;
    Dictionary ActiveGames() const override { return Games(true); }
    Dictionary MoreGames() const override { return Games(false); }

    void Sync(Success success, Failure failure) override;
    void GetAccountInfo(std::string_view email, Success success, Failure failure) override;
    void SendAuthCode(std::string_view email, Success success, Failure failure) override;
    void Authorize(std::string_view email, std::string_view code, bool addToList, bool login, bool forgetOnLogout,
                   Success success, Failure failure) override;
    void AuthorizeViaThirdParty(AuthorizationService service, std::string_view email, std::string_view code,
                                const Dictionary &extraParams, bool forgetOnLogout, Success success, Failure failure,
                                bool addToList, bool login) override;
    void GetEmailViaThirdParty(AuthorizationService service, std::string_view code, const Dictionary &extraParams,
                               Success success, Failure failure) override;
    void Login(std::string_view email, bool forgetOnLogout, Success success, Failure failure) override;
    void UpdateForgetOnLogout(bool forgetOnLogout, Success success, Failure failure) override;
    void Logout(bool forget, Success success, Failure failure) override;
    void Forget(std::string_view email, Success success, Failure failure) override;

    // The functions from here to ChangeDisplay pass the calls of older code on to the display manager.
    OptionalText DisplayName() const { return displayManager.DisplayName(); }
    std::string DisplayImage() const { return displayManager.DisplayImage(); }
    Dictionary DisplayData() const { return displayManager.DisplayData(); }
    void RefreshDisplay(Success success, Failure failure) { displayManager.RefreshDisplay(success, failure); }
    void ChangeDisplay(const OptionalText &name, const OptionalText &url, const Dictionary &data, Success success,
                       Failure failure) {
        displayManager.ChangeDisplay(name, url, data, success, failure);
    }
    // The keys of the dictionary are the ids.
    void GetDisplayInfo(const Dictionary &ids, Success success, Failure failure);
    [[noreturn]] void GetFriends(Success, Failure) { throw NotImplementedError("GetFriends"); }

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &blob) override;
    Dictionary Persist(const std::string &key) override;

    static void Describe(TypeDescription<AsyncOpIdentityManager> type);

private:
    using HelperPtr = std::shared_ptr<async::AsyncOpHelper>;

    Dictionary ByAddress(const Dictionary &accounts) const;
    Dictionary Games(bool played) const;

    HelperPtr Helper(const Success &success, const Failure &failure) const;
    void ChangeAccounts(const HelperPtr &helper, std::string_view name, const Dictionary &params);
    // Disconnects the current account, then calls ChangeAccounts. Used by operations that make another account active.
    void ChangeAccountsDisconnected(const HelperPtr &helper, std::string_view name, const Dictionary &params);
    // Calls the action when the client has no social id any more; at once if it has none.
    void DisconnectThen(const Action &action);
    void OnSocialDisconnect();
    void setInfo(const Dictionary &answer);
    void MoveSocialId(const OptionalText &newActiveId);

    async::AsyncOpManager &client;
    persist::DeviceOnlyPersistence &persistence;
    display::DisplayManager &displayManager;
    configurationv2::ConfigurationV2 &configuration;
    state::StateManager &stateManager;
    std::shared_ptr<persist::PersistenceHandle> persistenceHandle;
    std::vector<Action> waitingForDisconnect;

    OptionalText activeId;
    // The next three have the accounts' ids as keys.
    Dictionary authorizedAccounts;
    Dictionary pendingAccounts;
    Dictionary accountMappings;
    List activeGames;
};

}
