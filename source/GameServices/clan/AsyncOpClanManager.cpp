/*
 * Keeps track of the clan the user is in and of the user's bans, invites and requests, and stores
 * them between runs. A sync asks the backend for the user's state, retries after growing waits,
 * and TakeUser then replaces what was known. Server events take a shorter way: a connect,
 * disconnect or delta that fits the held clan is applied directly, and other clan events start a
 * sync. While isSyncing is set, currentClan() gives null and create fails. Clans call back through
 * flush, to have changes stored, and through mapErrorCode, which can itself start a sync.
 */
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/GSEvent.h"
#include "GameServices/backend/Backend.h"
#include "GameServices/clan/AsyncOpClan.h"
#include "GameServices/di/Service.h"
#include "GameServices/events/ServerEvents.h"
#include "GameServices/log/Logger.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/system/SystemServices.h"

namespace gs::clan {

// Follows the backend's events about the user's clan. After an event that doesn't fit the known state, asks the
// backend.
class AsyncOpClanManager final : public di::Service,
                                 public ClanManager,
                                 public persist::Persistable,
                                 public di::Lifecycle {
public:
    static constexpr int32_t MAX_USER_SYNC_RETRIES = 10;

    AsyncOpClanManager(backend::Backend &backend, events::ServerEvents &serverEvents, async::AsyncOpManager &aOpMgr,
                       persist::Persistence &persistence, system::SystemServices &sys)
        : backend(backend), serverEvents(serverEvents), aOpMgr(aOpMgr), persistence(persistence), sys(sys) {}

    void OnConstructed() override {
        handle = persistence.Register(*this);
        serverEvents.OnEvent.Add(Delegate(this, &AsyncOpClanManager::onGsClientEvent));
    }
    void OnStartup() override {
        // An id that was assigned before startup gives no change event to the listener added
        // below, so its sync is scheduled here.
        if (backend.ClientId())
            sys.DelayedExecution(0, Delegate(this, &AsyncOpClanManager::syncUser));
        backend.OnClientIdChange.Add(Delegate(this, &AsyncOpClanManager::syncUser));
    }

    bool syncing() const override { return isSyncing; }
    OptionalText userId() const override { return reportedUserId ? reportedUserId : backend.ClientId(); }
    Dictionary bans() const override { return ListOf("bans"); }
    Dictionary invites() const override { return ListOf("invites"); }
    Dictionary requests() const override { return ListOf("requests"); }
    ClanPtr currentClan() const override { return isSyncing ? nullptr : clan; }

    void create(const OptionalText &name, const Dictionary &data, Created success, Failure failure) override {
        if (isSyncing)
            return failure(CurrentlySyncingError());
        if (!name)
            return failure(InvalidIdError());
        if (clan)
            return failure(AlreadyInClanError());
        const Dictionary fields{{"name", *name}};
        // Copied after the name, so a "name" in data replaces it.
        for (const auto &[key, value] : data)
            fields.Set(key, value);
        Send("clan.create", {{"data", fields}}, failure, [this, success, failure](const Dictionary &result) {
            if (const OptionalText refusal = Lenient<std::string>(result, "error"))
                return failure(ClanError(*refusal));
            if (!IdIn(result))
                return failure(APIError("The answer has no clan"));
            // The local `created` keeps the new clan for OnConnect even if the success callback
            // leads to a change of the member `clan`.
            const ClanPtr created = clan = createClan(*IdIn(result), result);
            flush();
            success(created);
            Raise(OnConnect, created);
        });
    }

    void search(const List &filters, const List &ordering, int32_t limit, int32_t offset, Found success,
                Failure failure) override {
        const Dictionary params{{"filters", filters}, {"ordering", ordering}, {"size", limit}, {"offset", offset}};
        Send("clan.search", params, failure, [this, success, failure](const Dictionary &result) {
            std::vector<ClanPtr> found;
            try {
                for (const Value &each : ValueAt(result, "clans").AsList())
                    found.push_back(createLocal(each.AsDictionary()));
            } catch (const Error &) {
                return failure(APIError("Error during response parsing on clan.search", std::current_exception()));
            }
            // Stays outside the try block, so that an exception from the caller's callback isn't
            // taken for a parsing error.
            success(found);
        });
    }

    void syncUser() override {
        // A call during a sync does nothing, which keeps a single chain of retries running.
        if (std::exchange(isSyncing, true))
            return;
        Raise(OnSyncStart);
        backOff.Reset();
        FetchUser(0);
    }

    async::APIErrorPtr mapErrorCode(const async::AsyncOpError &error) override {
        const async::APIErrorPtr known = ClanError::create(error.Code);
        // The backend counts the user as a member of some clan, which the local state may have
        // missed, so a sync follows besides the error.
        if (error.Code == int32_t(ClanErrorCode::ALREADY_IN_CLAN))
            syncUser();
        return known ? known : std::make_shared<APIError>(error.UnexpectedText());
    }
    void flush() override {
        if (IsAlive())
            handle->Persist();
    }
    ClanPtr createLocal(const Dictionary &tree) override {
        return createClan(gs::data::Data::Get<std::string>(tree, "id"), tree);
    }

    uint32_t PersistableVersion() const override { return 1; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &stored) override {
        if (storedVersion == 0)
            return;
        // Must come before createClan, which hands userId() to the clan; otherwise the clan would
        // take the client id for its user.
        reportedUserId = IdIn(stored, "userId");
        TakeLists(stored);
        if (const OptionalText clanId = IdIn(stored, "clanId"))
            clan = createClan(*clanId, DictionaryAt(stored, "clan"));
    }
    Dictionary Persist(const std::string &key) override {
        // A copy, because the user and the clan are added to it below and must not end up in
        // `lists`.
        const Dictionary stored = gs::data::Data::Clone(lists);
        if (reportedUserId)
            stored.Set("userId", *reportedUserId);
        if (clan) {
            stored.Set("clanId", clan->id());
            stored.Set("clan", clan->toObj());
        }
        return stored;
    }

    static void Describe(TypeDescription<AsyncOpClanManager> type) {
        type.Constructor<backend::Backend &, events::ServerEvents &, async::AsyncOpManager &, persist::Persistence &,
                         system::SystemServices &>();
    }

private:
    static OptionalText IdIn(const Dictionary &tree, std::string_view key = "id") {
        return Lenient<std::string>(tree, key);
    }

    Dictionary ListOf(std::string_view name) const {
        return lists.Has(name) ? lists[name].AsDictionary() : Dictionary();
    }
    void TakeLists(const Dictionary &from) {
        // Starts from nothing, so a list that the given tree lacks or has empty counts as gone.
        lists = Dictionary();
        for (const std::string_view name : {"bans", "invites", "requests"})
            if (const Dictionary list = DictionaryAt(from, name); list && !list.IsEmpty())
                lists.Set(name, list);
    }

    std::shared_ptr<AsyncOpClan> createClan(const std::string &clanId, const Dictionary &tree) {
        // This check also makes *userId() below valid, since userId() falls back to the client id.
        if (!backend.ClientId())
            throw APIError("Client id must be assigned before clans can be created");
        return std::make_shared<AsyncOpClan>(*this, aOpMgr, sys, *userId(), clanId, tree);
    }

    void Send(std::string_view name, const Dictionary &params, const Failure &failure, const async::Success &onResult) {
        // A response with neither a failure nor an error reaches onResult even if it has no "r",
        // so each handler has to cope with missing fields.
        const auto onAnswer = [this, failure, onResult](const Dictionary &response) {
            if (const OptionalText message = async::FailureIn(response))
                failure(APIError(*message));
            else if (response.Has("error"))
                failure(*mapErrorCode(async::AsyncOpError(response)));
            else
                onResult(DictionaryAt(response, "r"));
        };
        aOpMgr.AsyncOp(name, params, {this, onAnswer});
    }

    void FetchUser(int32_t retries) {
        // Retries 0 to 9 each send a request, and 10 gives up. The clan is then dropped, also from
        // the stored state, and OnSyncFail is the only event raised for it. isSyncing is cleared
        // first, so that a listener can start a new sync.
        if (retries >= MAX_USER_SYNC_RETRIES) {
            isSyncing = false;
            clan = nullptr;
            flush();
            return Raise(OnSyncFail);
        }
        aOpMgr.AsyncOp("clan.user", clan ? Dictionary{{"id", clan->id()}} : Dictionary(),
                       {this, [this, retries](const Dictionary &response) { OnUserAnswer(response, retries); }});
    }

    void OnUserAnswer(const Dictionary &response, int32_t retries) {
        if (const Dictionary user = DictionaryAt(response, "r"))
            return TakeUser(user);
        if (const OptionalText message = async::FailureIn(response)) {
            const log::DefaultLogger logger = LoggerFactory::GetLogger<AsyncOpClanManager>();
            constexpr std::string_view text = "Error during Clan User Sync - {0}";
            const bool hasAnswered = Lenient<int32_t>(response, "networkResult") == 0;
            hasAnswered ? logger.Error(text, *message) : logger.Debug(text, *message);
        }
        sys.DelayedExecution(backOff.NextBackOff(), {this, [this, retries] { FetchUser(retries + 1); }});
    }

    void TakeUser(const Dictionary &user) {
        // The new id is in place before the event, so a listener that asks userId() gets it.
        // isSyncing is still set during this event and the connect and disconnect events below, so
        // currentClan() gives null there and syncUser does nothing.
        if (const OptionalText id = IdIn(user, "userId"); std::exchange(reportedUserId, id) != id)
            Raise(OnUserIdChange, id);
        TakeLists(user);
        const OptionalText clanId = IdIn(user, "clanId");
        if (!clanId && clan) {
            // id() returns a reference into the clan, which may be freed at the end of this
            // statement, so the id is copied into a string.
            const std::string left = std::exchange(clan, nullptr)->id();
            Raise(OnDisconnect, left);
        } else if (clanId && !Holds(clanId)) {
            // Covers both a first clan and a switch to another. If the clan is the same, the
            // branch below updates just its user, and its data stays as the deltas have built it.
            clan = createClan(*clanId, DictionaryAt(user, "clan"));
            Raise(OnConnect, clan);
        } else if (clan)
            clan->SetUserId(userId().value_or(""));
        flush();
        // Cleared before the event, so that listeners of OnSyncSuccess can use currentClan().
        isSyncing = false;
        Raise(OnSyncSuccess);
    }

    bool Holds(const OptionalText &clanId) const { return clan && clan->id() == clanId; }

    // Listeners of a clan's change may replace the member `clan`, so the extra shared_ptr around
    // applyDelta keeps the clan alive until that call returns.
    void onGsClientEvent(const GSServerEvent &event) {
        const OptionalText clanId = IdIn(event.Data);
        const Value delta = ValueAt(event.Data, "d");
        const std::optional<int32_t> version = Lenient<int32_t>(event.Data, "v");
        // A connect while a clan is held, or a change without a delta or version, falls through to
        // the sync at the end. Event types not named there are ignored.
        if (event.Type == GSServerEvent::CLAN_CONNECT && clanId && !clan) {
            clan = createClan(*clanId, event.Data);
            flush();
            Raise(OnConnect, clan);
        } else if (event.Type == GSServerEvent::CLAN_DISCONNECT && Holds(clanId)) {
            clan = nullptr;
            flush();
            Raise(OnDisconnect, *clanId);
        } else if (event.Type == GSServerEvent::CLAN_CHANGE && Holds(clanId) && delta.IsList() && version)
            std::shared_ptr(clan)->applyDelta(delta.AsList(), *version);
        else if (event.Type == GSServerEvent::CLAN_CONNECT || event.Type == GSServerEvent::CLAN_DISCONNECT ||
                 event.Type == GSServerEvent::CLAN_CHANGE || event.Type == GSServerEvent::CLAN_USER_CHANGE)
            syncUser();
    }

    backend::Backend &backend;
    events::ServerEvents &serverEvents;
    async::AsyncOpManager &aOpMgr;
    persist::Persistence &persistence;
    system::SystemServices &sys;
    std::shared_ptr<persist::PersistenceHandle> handle;

    // Comes from the backend's answer or the stored state, and takes precedence over the client id
    // in userId().
    OptionalText reportedUserId;
    // Has "bans", "invites" and "requests", as far as there are any.
    Dictionary lists;
    std::shared_ptr<AsyncOpClan> clan;
    bool isSyncing = false;
    util::ExponentialBackOff backOff{sys, 1000, 30000};
};
DESCRIBED_TYPE(AsyncOpClanManager, "gs.clan.AsyncOpClanManager")

}
