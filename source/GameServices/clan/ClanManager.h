#pragma once

#include "GameServices/clan/Clan.h"

namespace gs::clan {

// The player's clan, and the search for other clans. There are no clans unless the client's descriptor
// (DescriptorBuilder.h) binds AsyncOpClanManager.
class ClanManager {
public:
    using Created = Delegate<void(const ClanPtr &clan)>;
    using Found = Delegate<void(const std::vector<ClanPtr> &clans)>;
    using Failure = async::Failure;

    virtual ~ClanManager() = default;

    Signal<ClanManager, const ClanPtr &> OnConnect;
    // Raised with the id of the clan that was left.
    Signal<ClanManager, const std::string &> OnDisconnect;
    Signal<ClanManager, const OptionalText &> OnUserIdChange;
    Signal<ClanManager> OnSyncStart;
    Signal<ClanManager> OnSyncFail;
    Signal<ClanManager> OnSyncSuccess;

    virtual bool syncing() const = 0;
    virtual OptionalText userId() const = 0;
    // The user's bans, invitations and requests, as the backend sends them.
    virtual Dictionary bans() const = 0;
    virtual Dictionary invites() const = 0;
    virtual Dictionary requests() const = 0;
    // Null without a clan, and during a sync.
    virtual ClanPtr currentClan() const = 0;

    virtual void create(const OptionalText &name, const Dictionary &data, Created success, Failure failure) = 0;
    void create(const OptionalText &name, Created success, Failure failure) {
        create(name, Dictionary(), std::move(success), std::move(failure));
    }
    virtual void search(const List &filters, const List &ordering, int32_t limit, int32_t offset, Found success,
                        Failure failure) = 0;
    // Asks the backend for the user's clan, unless a sync is already in progress.
    virtual void syncUser() = 0;

    // Called by the Clan objects.
    virtual async::APIErrorPtr mapErrorCode(const async::AsyncOpError &error) = 0;
    virtual void flush() = 0;
    // Makes a Clan from a dictionary with its "id", its data "d" and the data's version "v".
    virtual ClanPtr createLocal(const Dictionary &clan) = 0;

protected:
    template <typename... Args>
    static void Raise(const Signal<ClanManager, Args...> &event, std::type_identity_t<Args>... args) {
        event.Raise(args...);
    }
};

}
