/*
 * Caches player profiles by id and gathers the requests of a frame into one fetch. TryGetPlayer
 * makes the entry and queues the id, FetchQueued sends the queue at the end of the frame, and
 * OnFetched puts the answers into the futures and calls the waiters that have nothing left to wait
 * for. Entries are never removed and keep their future through later updates. Ids whose request
 * failed are queued again when the network returns or the player signs in.
 */
#include "Game/Profile/WendalPlayerProfileWrapper.h"

#include "Game/Events/AccountEvents.h"
#include "Game/Events/NetworkEvents.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"

namespace Tarrowby {

WendalPlayerProfileWrapper::WendalPlayerProfileWrapper() {
    Norvex::EventService &events = *Norvex::Services::Event();
    events.AddEventHandler<NetworkOnline>(this, &WendalPlayerProfileWrapper::RetryFailed);
    events.AddEventHandler<PlayerSignedIn>(this, &WendalPlayerProfileWrapper::RetryFailed);
}

WendalPlayerProfileWrapper::ProfileFuture WendalPlayerProfileWrapper::TryGetPlayer(const std::string &playerId,
                                                                                   bool forceUpdate) {
    if (playerId.empty())
        return nullptr;
    // A known id isn't fetched again without forceUpdate, even if its future holds just a
    // temporary profile.
    const auto [entry, isNew] = entries.try_emplace(playerId);
    if (isNew || forceUpdate)
        Queue(playerId);
    return entry->second.future;
}

// Checks isLoaded because the future alone doesn't tell a real profile from a temporary one.
PlayerPtr WendalPlayerProfileWrapper::TryGetPlayerInstant(const std::string &playerId) const {
    const auto found = entries.find(playerId);
    return found != entries.end() && found->second.isLoaded ? found->second.future->Data() : nullptr;
}

void WendalPlayerProfileWrapper::LoadPlayers(const std::vector<std::string> &playerIds, bool forceUpdate,
                                             Action onDone) {
    Waiter waiter{.onDone = std::move(onDone)};
    // Empty ids are left out. They have no entry, and CallWaiters would throw when looking them
    // up.
    for (const std::string &id : playerIds)
        if (TryGetPlayer(id, forceUpdate))
            waiter.playerIds.push_back(id);
    waiters.push_back(std::move(waiter));
    CallWaiters();
}

// The player must not be null. One who was never asked for gets an entry here. A request that is
// under way goes on, and its waiters still wait for it.
void WendalPlayerProfileWrapper::Remember(const PlayerPtr &player) {
    if (player->Id.empty())
        return;
    Entry &entry = entries[player->Id];
    entry.isLoaded = true;
    entry.future->SetData(player);
}

void WendalPlayerProfileWrapper::Queue(const std::string &playerId) {
    // An id is marked until its answer comes, so it can't be queued twice.
    if (std::exchange(entries[playerId].isBeingFetched, true))
        return;
    failed.erase(playerId);
    // Must be tested before the id is added: the first id of a batch schedules the fetch, and the
    // others join it.
    if (queued.empty())
        Norvex::Services::Async()->AtEndOfFrame(Delegate(this, &WendalPlayerProfileWrapper::FetchQueued));
    queued.push_back(playerId);
}

void WendalPlayerProfileWrapper::FetchQueued() {
    // Emptied before the request, so that ids queued from now on start a new batch.
    const std::vector<std::string> asked = std::exchange(queued, {});
    const Norvex::ServiceRef<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile> client;
    // Without the client, the ids are settled with no profiles. They don't count as failed, so
    // RetryFailed won't ask for them.
    if (!client)
        return OnFetched(asked, {});
    const auto request = client->GetPlayers(asked);
    request->Finally({this, [this, asked, answer = request.get()] {
                          // Marked before OnFetched, because a waiter called there may queue an id
                          // again, which takes it off this list.
                          if (answer->Exception())
                              failed.insert(asked.begin(), asked.end());
                          OnFetched(asked, answer->Value().Players);
                      }});
}

// If no new profile comes for a player, the one that was loaded before stays.
void WendalPlayerProfileWrapper::OnFetched(const std::vector<std::string> &asked,
                                           const std::vector<PlayerProfile> &players) {
    // Goes through the ids asked for, not the players received, so that an id without an answer is
    // settled too.
    for (const std::string &id : asked) {
        Entry &entry = entries[id];
        entry.isBeingFetched = false;
        if (const auto found = std::ranges::find(players, id, &PlayerProfile::Id); found != players.end())
            Remember(std::make_shared<const PlayerProfile>(*found));
        else if (!entry.isLoaded)
            entry.future->SetTempData(std::make_shared<const PlayerProfile>(PlayerProfile{.Id = id}));
    }
    CallWaiters();
}

void WendalPlayerProfileWrapper::CallWaiters() {
    const auto isBeingFetched = [this](const std::string &id) { return entries.at(id).isBeingFetched; };
    // The list is taken out first, because onDone may call LoadPlayers, which adds to waiters. A
    // waiter for two players is put back while one of them is still being fetched. One with no ids
    // is called at once.
    for (Waiter &waiter : std::exchange(waiters, {})) {
        if (std::ranges::any_of(waiter.playerIds, isBeingFetched))
            waiters.push_back(std::move(waiter));
        else
            waiter.onDone();
    }
}

void WendalPlayerProfileWrapper::RetryFailed() {
    // Emptied before the loop, because Queue erases from the same set.
    for (const std::string &id : std::exchange(failed, {}))
        Queue(id);
}

void WendalPlayerProfileWrapper::Describe(TypeDescription<WendalPlayerProfileWrapper> type) { type.Constructor<>(); }
DESCRIBED_TYPE(WendalPlayerProfileWrapper, "Tarrowby.WendalPlayerProfileWrapper")

}
