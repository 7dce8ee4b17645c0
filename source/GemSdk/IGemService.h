#pragma once

#include "CommonSdk/Collections/DictionaryAccumulator.h"
#include "CommonSdk/Executor/Future.h"
#include "GemSdk/GemUserEvent.h"

namespace Kelvane::GemSdk {

using CommonSdk::FuturePtr;

// Merges the device's copy of an event with the service's copy, if they differ. Merge may change both copies.
class IConflictResolver {
public:
    virtual ~IConflictResolver() = default;
    // "confirmed" is the last copy that the device and the service had in common. It may be null.
    virtual GemUserEventPtr Merge(const GemUserEventPtr &confirmed, const GemUserEventPtr &offline,
                                  const GemUserEventPtr &online) = 0;
};

// Grants `value` pieces of an item when the player claims the reward.
using GemRewardApplier =
    Delegate<void(const std::string &itemId, int32_t value, const GemUserEventPtr &evt, const std::string &rewardId)>;

// The player's live events. Must be used on the main thread. Nothing is thrown: the futures fail instead.
//
// Each change is made in the event that is handed in, and then sent; the future gives the service's copy.
//
// With a conflict resolver, Pvp and Offline events can also be played without a connection. A fetch then gives the
// device's copies. A change gives the event that was handed in, and is sent with a later fetch. Only the Start of a Pvp
// event always needs a connection.
//
// "context" is ignored, and only there for older callers: the values of the context providers are sent instead.
class IGemService {
public:
    using EventList = std::vector<GemUserEventPtr>;
    using UserEvents = std::map<std::string, GemUserEventPtr>;

    virtual ~IGemService() = default;

    // The events in one of these states; without any states, all events.
    virtual FuturePtr<EventList> GetUserEvents(const std::vector<GemUserEventState> &states) = 0;
    // The device's copies of these events, at once and without a request.
    virtual EventList KeptUserEvents(const std::vector<GemUserEventState> &states) = 0;
    // Other players' copies of the event, by their ids.
    virtual FuturePtr<UserEvents> GetUserEvents(const std::string &eventUuid,
                                                const std::vector<std::string> &userIds) = 0;

    // --- For testers. ---
    virtual FuturePtr<GemUserEventPvpGroup> PatchPvpUser(const Dictionary &context, const std::string &eventId,
                                                         const std::string &groupId, const std::string &userId,
                                                         const Dictionary &userBody) = 0;
    virtual FuturePtr<GemUserEventPvpGroup> AddFakePvpUser(const Dictionary &context, const std::string &eventId,
                                                           const std::string &groupId, const Dictionary &userBody) = 0;
    virtual GemUserEventFuture PutGemUserEvent(const Dictionary &context, const std::string &userId,
                                               const std::string &eventUuid, const Dictionary &eventBody) = 0;

    virtual GemUserEventFuture GetUserEvent(const std::string &eventUuid) = 0;
    virtual FuturePtr<bool> DeleteUserEvent(const std::string &eventUuid) = 0;
    // Sends the event as the caller has changed it.
    virtual GemUserEventFuture UpdateUserEvent(const Dictionary &context, const GemUserEventPtr &evt) = 0;

    // Each request also sends the values of this provider.
    virtual void AddContextProvider(const CommonSdk::DictionaryAccumulatorProvider &provider) = 0;
    virtual void RemoveContextProvider(const CommonSdk::DictionaryAccumulatorProvider &provider) = 0;
    // Adds the function that grants one kind of item, or all items without a function of their own.
    virtual void AddRewardApplier(const std::string &itemId, const GemRewardApplier &applier) = 0;
    virtual void AddRewardApplier(const GemRewardApplier &applier) = 0;
    // Events of that class are left Completed until somebody calls ForceRewarded.
    virtual void AddManualRewardedClassName(const std::string &className) = 0;
    virtual void RemoveRewardApplier(const std::string &itemId) = 0;
    virtual void RemoveRewardApplier() = 0;

    virtual GemUserEventFuture Start(const GemUserEventPtr &evt) = 0;
    virtual GemUserEventFuture Complete(const GemUserEventPtr &evt) = 0;
    virtual GemUserEventFuture ForceRewarded(const GemUserEventPtr &evt) = 0;
    // Starts an event of the category Offline again, with this data.
    template <typename T>
    GemUserEventFuture Reset(const GemUserEventPtr &evt, const T &eventData) {
        return ResetWithTree(evt, [&] { return GemUserEvent::MakeData(eventData); });
    }

    // The new scores replace the old ones, and aren't added to them.
    virtual GemUserEventFuture UpdateScore(const GemUserEventPtr &evt, const std::string &scoreId, int32_t value) = 0;
    virtual GemUserEventFuture UpdateScores(const GemUserEventPtr &evt, const ScoreMap &scores) = 0;
    // Nothing is sent if the event has this data already.
    template <typename T>
    GemUserEventFuture UpdateData(const GemUserEventPtr &evt, const T &data) {
        return UpdateDataTree(evt, [&] { return GemUserEvent::MakeData(data); });
    }

    // A reward can be claimed only once, and only after it was awarded. ClaimRewards claims all rewards that it can; if
    // any was refused, it then fails with the first refusal.
    virtual GemUserEventFuture ClaimReward(const GemUserEventPtr &evt, const std::string &rewardId) = 0;
    virtual GemUserEventFuture ClaimRewards(const GemUserEventPtr &evt, const std::vector<std::string> &rewardIds) = 0;

    // Must be called when the player changes.
    virtual void RemoveAllOfflineEvents() = 0;
    virtual void OfflineModeConflictResolver(std::shared_ptr<IConflictResolver> resolver) = 0;

    // Makes the event's new data. The functions below call it at once, if at all. If it throws, ResetWithTree keeps the
    // old data, and UpdateDataTree fails.
    using DataMaker = std::function<Dictionary()>;
    virtual GemUserEventFuture ResetWithTree(const GemUserEventPtr &evt, const DataMaker &makeData) = 0;
    virtual GemUserEventFuture UpdateDataTree(const GemUserEventPtr &evt, const DataMaker &makeData) = 0;
};

}
