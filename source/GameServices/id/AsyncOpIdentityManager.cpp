#include "GameServices/id/AsyncOpIdentityManager.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/configurationv2/ConfigurationV2.h"
#include "GameServices/log/Logger.h"
#include "GameServices/state/StateManager.h"
#include "GameServices/util/SocialUtils.h"

namespace gs::id {

// The messages, in the order of the codes, from 1.
static constexpr const char *ID_ERROR_MESSAGES[] = {
    "Account already authorized",     "Account is not pending",
    "Account is not authorized",      "Account is not active",
    "Account is currently active",    "Account is blacklisted",
    "Auth code specified is invalid", "Account has received too many auth requests",
    "Email is in an invalid format",  "Error during email send",
    "Error triggered by client",      "Error during token authentication",
    "Auth service not supported",
};

AsyncOpIdentityError::AsyncOpIdentityError(IdentityErrorCode code)
    : APIError(int32_t(code), ID_ERROR_MESSAGES[size_t(code) - 1]) {}

async::APIErrorPtr AsyncOpIdentityError::MapErrorCode(const async::AsyncOpError &error) {
    using enum IdentityErrorCode;
    const auto known =
        async::CreateError<AsyncOpIdentityError, ALREADY_AUTHORIZED, THIRD_PARTY_AUTH_SERVICE_NOT_SUPPORTED>(
            error.Code);
    return known ? known : std::make_shared<APIError>(error.Code, error.UnexpectedText());
}

void AsyncOpIdentityManager::OnConstructed() {
    stateManager.OnSocialDisconnect.Add(Delegate(this, &AsyncOpIdentityManager::OnSocialDisconnect));
    // The key has "-v2" at its end, since the display manager uses the key without it.
    persistenceHandle = persistence.Register(*this, "gs.id.AsyncOpIdentityManager-v2");
}

// --- Account and game data ---

Dictionary AsyncOpIdentityManager::AccountMappings() const {
    const Dictionary ids;
    for (const auto &[id, address] : accountMappings)
        ids.Set(Convert<std::string>(address), id);
    return ids;
}

Dictionary AsyncOpIdentityManager::ByAddress(const Dictionary &accounts) const {
    const Dictionary view;
    for (const auto &[id, address] : accountMappings)
        if (const Value *account = accounts.Find(id))
            view.Set(Convert<std::string>(address), *account);
    return view;
}

OptionalText AsyncOpIdentityManager::ActiveId() const {
    return activeId ? Lenient<std::string>(accountMappings, *activeId) : std::nullopt;
}

Dictionary AsyncOpIdentityManager::ActiveAccount() const {
    const OptionalText address = ActiveId();
    return address ? DictionaryAt(AuthorizedAccounts(), *address) : nullptr;
}

Dictionary AsyncOpIdentityManager::Games(bool played) const {
    const Dictionary view;
    if (const Dictionary games = DictionaryAt(DictionaryAt(configuration.Gs(), "id"), "games"))
        for (const auto &game : games)
            if (std::ranges::any_of(activeGames.Items(),
                                    [&](const Value &id) { return id.IsText() && id.AsText() == game.key; }) == played)
                view.Set(game.key, game.value);
    return view;
}

// --- Operations ---

void AsyncOpIdentityManager::Sync(Success success, Failure failure) {
    const auto summarize = [this](const Dictionary &answer) {
        setInfo(answer);
        return Dictionary{{"hasActive", HasActive()},
                          {"activeId", ToValue(ActiveId())},
                          {"authorizedAccounts", AuthorizedAccounts()},
                          {"pendingAccounts", PendingAccounts()},
                          {"activeGames", ActiveGames()},
                          {"moreGames", MoreGames()}};
    };
    Helper(success, failure)->CallAsyncOp("id.sync", Dictionary(), {this, summarize});
}

void AsyncOpIdentityManager::GetAccountInfo(std::string_view email, Success success, Failure failure) {
    Helper(success, failure)->CallAsyncOp("id.info", {{"e", ToLower(email)}});
}

void AsyncOpIdentityManager::SendAuthCode(std::string_view email, Success success, Failure failure) {
    const HelperPtr helper = Helper(success, failure);
    const std::string address = ToLower(email);
    helper->Ensure<AlreadyAuthorizedError>(!AuthorizedAccounts().Has(address));
    ChangeAccounts(helper, "id.sendAuthCode", {{"e", address}});
}

void AsyncOpIdentityManager::Authorize(std::string_view email, std::string_view code, bool addToList, bool login,
                                       bool forgetOnLogout, Success success, Failure failure) {
    const HelperPtr helper = Helper(success, failure);
    const std::string address = ToLower(email);
    helper->Ensure<AlreadyAuthorizedError>(!AuthorizedAccounts().Has(address));
    helper->Ensure<NotPendingError>(PendingAccounts().Has(address));
    const Dictionary params{{"e", address}, {"c", code}, {"a", addToList}, {"l", login}, {"f", forgetOnLogout}};
    if (login)
        ChangeAccountsDisconnected(helper, "id.authorize", params);
    else
        ChangeAccounts(helper, "id.authorize", params);
}

void AsyncOpIdentityManager::AuthorizeViaThirdParty(AuthorizationService service, std::string_view email,
                                                    std::string_view code, const Dictionary &extraParams,
                                                    bool forgetOnLogout, Success success, Failure failure,
                                                    bool addToList, bool login) {
    const HelperPtr helper = Helper(success, failure);
    const std::string address = ToLower(email);
    helper->Ensure<AlreadyAuthorizedError>(!AuthorizedAccounts().Has(address));
    ChangeAccountsDisconnected(helper, "id.authorize3p",
                               {{"e", address},
                                {"c", code},
                                {"a", addToList},
                                {"l", login},
                                {"f", forgetOnLogout},
                                {"p", extraParams},
                                {"s", service.Value}});
}

void AsyncOpIdentityManager::GetEmailViaThirdParty(AuthorizationService service, std::string_view code,
                                                   const Dictionary &extraParams, Success success, Failure failure) {
    Helper(success, failure)->CallAsyncOp("id.getEmail3p", {{"c", code}, {"p", extraParams}, {"s", service.Value}});
}

void AsyncOpIdentityManager::Login(std::string_view email, bool forgetOnLogout, Success success, Failure failure) {
    const HelperPtr helper = Helper(success, failure);
    const std::string address = ToLower(email);
    helper->Ensure<NotAuthorizedError>(AuthorizedAccounts().Has(address));
    if (address == ActiveId())
        ChangeAccounts(helper, "id.updateLogout", {{"f", forgetOnLogout}});
    else
        ChangeAccountsDisconnected(helper, "id.login", {{"e", address}, {"f", forgetOnLogout}});
}

void AsyncOpIdentityManager::UpdateForgetOnLogout(bool forgetOnLogout, Success success, Failure failure) {
    const HelperPtr helper = Helper(success, failure);
    helper->Ensure<NoActiveAccountError>(HasActive());
    ChangeAccounts(helper, "id.updateLogout", {{"f", forgetOnLogout}});
}

void AsyncOpIdentityManager::Logout(bool forget, Success success, Failure failure) {
    const HelperPtr helper = Helper(success, failure);
    if (!HasActive() && !forget)
        helper->CallSuccess(Dictionary());
    helper->Ensure<NoActiveAccountError>(HasActive());
    ChangeAccounts(helper, "id.logout", {{"f", forget}});
}

void AsyncOpIdentityManager::Forget(std::string_view email, Success success, Failure failure) {
    const HelperPtr helper = Helper(success, failure);
    const std::string address = ToLower(email);
    helper->Ensure<NotAuthorizedError>(AuthorizedAccounts().Has(address));
    helper->Ensure<IsActiveError>(address != ActiveId());
    ChangeAccounts(helper, "id.forget", {{"e", address}});
}

void AsyncOpIdentityManager::GetDisplayInfo(const Dictionary &ids, Success success, Failure failure) {
    const List keys;
    for (const auto &entry : ids)
        keys.Add(entry.key);
    displayManager.GetDisplayInfo(keys, success, failure);
}

// --- Changes of the accounts ---

AsyncOpIdentityManager::HelperPtr AsyncOpIdentityManager::Helper(const Success &success, const Failure &failure) const {
    return std::make_shared<async::AsyncOpHelper>(client, success, failure, &AsyncOpIdentityError::MapErrorCode);
}

void AsyncOpIdentityManager::ChangeAccounts(const HelperPtr &helper, std::string_view name, const Dictionary &params) {
    const auto apply = [this](const Dictionary &answer) {
        setInfo(answer);
        return Dictionary();
    };
    helper->CallAsyncOp(name, params, {this, apply});
}

void AsyncOpIdentityManager::ChangeAccountsDisconnected(const HelperPtr &helper, std::string_view name,
                                                        const Dictionary &params) {
    if (!helper->IsOver())
        DisconnectThen([=, this] { ChangeAccounts(helper, name, params); });
}

void AsyncOpIdentityManager::DisconnectThen(const Action &action) {
    if (!stateManager.SocialId())
        return action();
    waitingForDisconnect.push_back(action);
    stateManager.SetSocialId(std::nullopt);
}

void AsyncOpIdentityManager::OnSocialDisconnect() {
    for (const Action &action : std::exchange(waitingForDisconnect, {}))
        action();
}

// Reads all of the answer before it changes anything, as a malformed one throws.
void AsyncOpIdentityManager::setInfo(const Dictionary &answer) {
    const Dictionary authorized = answer["aa"].AsDictionary();
    const Dictionary pending = answer["pa"].AsDictionary();
    const List games = answer["ag"].AsList();
    const OptionalText newActiveId = Lenient<std::string>(answer, "a");
    const OptionalText id = Lenient<std::string>(answer, "id");
    const OptionalText address = Lenient<std::string>(answer, "eid");

    MoveSocialId(newActiveId);
    activeId = newActiveId;
    authorizedAccounts = authorized;
    pendingAccounts = pending;
    activeGames = games;
    if (id && address && !accountMappings.Has(*id))
        accountMappings.Set(*id, *address);
    persistenceHandle->Persist();
    RaiseAccountsChanged();
}

void AsyncOpIdentityManager::MoveSocialId(const OptionalText &newActiveId) {
    if (newActiveId.has_value() == activeId.has_value())
        return;
    const std::string socialId =
        std::string(util::SocialUtils::KELVANEID.Value) + (newActiveId ? *newActiveId : *activeId);
    const bool isCurrent = stateManager.SocialId() == socialId;
    if (newActiveId) {
        if (!isCurrent)
            DisconnectThen([this, socialId] { stateManager.SetSocialId(socialId); });
        return;
    }
    if (!isCurrent)
        LoggerFactory::GetLogger<AsyncOpIdentityManager>().Error(
            "Mismatched social ids on IdManager disconnect current={0} expected={1}",
            stateManager.SocialId().value_or(""), socialId);
    stateManager.SetSocialId(std::nullopt);
}

// --- Storing ---

void AsyncOpIdentityManager::Recover(const std::string &key, uint32_t storedVersion, const Dictionary &blob) {
    for (const auto &[name, field] :
         {std::pair{"aa", &authorizedAccounts}, {"pa", &pendingAccounts}, {"am", &accountMappings}})
        if (const Dictionary stored = DictionaryAt(blob, name))
            *field = stored;
    if (const Value games = ValueAt(blob, "ag"); games.IsList())
        activeGames = games.AsList();
    activeId = Lenient<std::string>(blob, "a");
}

Dictionary AsyncOpIdentityManager::Persist(const std::string &key) {
    return {{"aa", authorizedAccounts},
            {"pa", pendingAccounts},
            {"a", ToValue(activeId)},
            {"ag", activeGames},
            {"am", accountMappings}};
}

void AsyncOpIdentityManager::Describe(TypeDescription<AsyncOpIdentityManager> type) {
    type.Constructor<async::AsyncOpManager &, persist::DeviceOnlyPersistence &, display::DisplayManager &,
                     configurationv2::ConfigurationV2 &, state::StateManager &>();
}
DESCRIBED_TYPE(AsyncOpIdentityManager, "gs.id.AsyncOpIdentityManager")

}
