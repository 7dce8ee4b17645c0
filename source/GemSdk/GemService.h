#pragma once

#include "CommonSdk/Executor/Executor.h"
#include "CommonSdk/Utils/TimeFunctions.h"
#include "GemSdk/GemUserEventRequestQueue.h"
#include "GemSdk/OfflineEvents.h"
#include "GemSdk/RewardClaimProvider.h"

#include <set>

namespace Kelvane::GemSdk {

struct GemServiceParts {
    std::shared_ptr<IRequestQueue> queue;
    std::shared_ptr<IRewardClaimProvider> rewardClaimProvider;
    std::shared_ptr<CommonSdk::IExecutor> executor;
    CommonSdk::DictionaryAccumulatorFutureProvider commonContextProvider;
    std::shared_ptr<const CommonSdk::ITimeFunctions> timeFunctions;
    int32_t offlineEventStorageTimeoutDays = 0;
    std::filesystem::path persistentStoragePath;
};

// Changes events, applies the rules that turn them Completed and Rewarded, and sends them.
//
// Changes and requests are numbered in turn, so that a late answer doesn't undo what was changed after its request: see
// Newest.
class GemService final : public IGemService, public Target {
public:
    explicit GemService(GemServiceParts parts);

    FuturePtr<EventList> GetUserEvents(const std::vector<GemUserEventState> &states) override;
    EventList KeptUserEvents(const std::vector<GemUserEventState> &states) override;
    FuturePtr<UserEvents> GetUserEvents(const std::string &eventUuid, const std::vector<std::string> &userIds) override;
    FuturePtr<GemUserEventPvpGroup> PatchPvpUser(const Dictionary &context, const std::string &eventId,
                                                 const std::string &groupId, const std::string &userId,
                                                 const Dictionary &userBody) override;
    FuturePtr<GemUserEventPvpGroup> AddFakePvpUser(const Dictionary &context, const std::string &eventId,
                                                   const std::string &groupId, const Dictionary &userBody) override;
    GemUserEventFuture PutGemUserEvent(const Dictionary &context, const std::string &userId,
                                       const std::string &eventUuid, const Dictionary &eventBody) override;
    GemUserEventFuture GetUserEvent(const std::string &eventUuid) override;
    FuturePtr<bool> DeleteUserEvent(const std::string &eventUuid) override;
    GemUserEventFuture UpdateUserEvent(const Dictionary &context, const GemUserEventPtr &evt) override;

    void AddContextProvider(const CommonSdk::DictionaryAccumulatorProvider &provider) override;
    void RemoveContextProvider(const CommonSdk::DictionaryAccumulatorProvider &provider) override;
    void AddRewardApplier(const std::string &itemId, const GemRewardApplier &applier) override;
    void AddRewardApplier(const GemRewardApplier &applier) override;
    void AddManualRewardedClassName(const std::string &className) override;
    void RemoveRewardApplier(const std::string &itemId) override;
    void RemoveRewardApplier() override;

    GemUserEventFuture Start(const GemUserEventPtr &evt) override;
    GemUserEventFuture Complete(const GemUserEventPtr &evt) override;
    GemUserEventFuture ForceRewarded(const GemUserEventPtr &evt) override;
    GemUserEventFuture ResetWithTree(const GemUserEventPtr &evt, const DataMaker &makeData) override;
    GemUserEventFuture UpdateScore(const GemUserEventPtr &evt, const std::string &scoreId, int32_t value) override;
    GemUserEventFuture UpdateScores(const GemUserEventPtr &evt, const ScoreMap &scores) override;
    GemUserEventFuture UpdateDataTree(const GemUserEventPtr &evt, const DataMaker &makeData) override;
    GemUserEventFuture ClaimReward(const GemUserEventPtr &evt, const std::string &rewardId) override;
    GemUserEventFuture ClaimRewards(const GemUserEventPtr &evt, const std::vector<std::string> &rewardIds) override;

    void RemoveAllOfflineEvents() override;
    void OfflineModeConflictResolver(std::shared_ptr<IConflictResolver> resolver) override;

private:
    using Number = uint64_t;
    using Rollback = std::function<void()>;
    struct Change {
        GemUserEventPtr evt;
        Number number = 0;
    };

    FuturePtr<Dictionary> Context();
    // Logs the failure, and returns a future that has failed with it.
    GemUserEventFuture LogFuture(CommonSdk::LogLevel level, std::exception_ptr failure);

    // --- Changes ---

    GemUserEventFuture RefuseTransition(const GemUserEvent &evt, std::string_view rule);
    // Sends the change with the number `sent`. The future gives the service's copy of the event, or the device's if
    // that has been changed again meanwhile.
    GemUserEventFuture Send(const GemUserEventPtr &evt, Number sent);
    // Called when another device has changed the event. Adds what was won here to the service's copy, and sends the
    // result.
    GemUserEventFuture SendAfterConflict(const GemUserEventPtr &evt, const GemConflictException &conflict, Number sent);
    // Sends a change that was made just now, and handles a failure.
    GemUserEventFuture UpdateEvent(const GemUserEventPtr &evt, Rollback rollback = nullptr);
    // Sends a change with the time when it was made, which may be long ago: another device may have changed the event
    // since.
    GemUserEventFuture SendChange(const GemUserEventPtr &evt, Rollback rollback = nullptr);
    // Like UpdateEvent, but on a slow connection the result is the device's copy after three seconds. The answer still
    // counts when it comes.
    GemUserEventFuture ChangeEvent(const GemUserEventPtr &evt, Rollback rollback = nullptr);
    GemUserEventFuture SelectIfUseOneshotUpdate(const GemUserEventPtr &evt, const Dictionary &context);
    GemUserEventPtr EventSyncedWithServer(const GemUserEventPtr &evt, const GemUserEventPtr &updated, Number sent);
    GemUserEventPtr EventNotSyncedWithServer(const GemUserEventPtr &evt, const std::exception_ptr &failure, Number sent,
                                             const Rollback &rollback);
    Number NoteChange(const GemUserEventPtr &evt);
    // Whether the event was changed after this request had been sent.
    bool IsOvertaken(const GemUserEvent &evt, Number sent) const;
    // If the event was changed after the request had been sent, updates it with the parts of the answer that the change
    // doesn't concern, and returns it. Otherwise returns null.
    GemUserEventPtr Newest(const GemUserEvent &answer, Number sent);

    bool CheckIfCanChangeStateToCompleted(GemUserEvent &evt) const;
    bool CheckIfCanChangeStateToRewarded(GemUserEvent &evt) const;
    // Turns the event Completed, then Rewarded, as far as the rules allow it. Returns whether its state has changed.
    bool ApplyStateRules(GemUserEvent &evt) const;
    static void CheckForProgressRewards(GemUserEvent &evt);
    // Returns null if the reward was claimed, otherwise the error.
    std::exception_ptr DoClaimReward(const GemUserEventPtr &evt, const std::string &rewardId);

    // --- Offline copies of events ---

    bool IsOfflineMode() const { return offlineModeConflictResolver != nullptr; }
    GemUserEventFuture MergeOnlineAndOfflineEvent(const GemUserEventPtr &online, Number sent);
    // Sends changed events that the service hasn't listed: another device may have closed them without knowing what was
    // won here. Then asks the service again which events there are.
    FuturePtr<EventList> SendUnlisted(const EventList &listed, const std::vector<GemUserEventState> &states,
                                      Number sent);
    // Stores the service's copy, as the device has no changes to add.
    GemUserEventFuture Confirm(const GemUserEventPtr &online);
    bool RemoveOfflineEventIfExpired(const GemUserEvent &evt);
    void RemoveExpiredOfflineEvents();
    // Removes the device's copies of events that aren't in validEvents, except copies with changes that the service
    // hasn't confirmed. Of the events in validEvents, only expired ones lose their copy.
    void RemoveInvalidEvents(const EventList &validEvents);
    GemUserEventPtr HandleUnableToGrabEvent(const std::exception_ptr &failure, const std::string &eventUuid);

    const GemServiceParts parts;
    CommonSdk::DictionaryAccumulator contextAccumulator;
    std::set<std::string, std::less<>> manualRewardedClassNames;
    std::shared_ptr<IConflictResolver> offlineModeConflictResolver;
    OfflineEvents offlineEvents;

    Number lastNumber = 0;
    // The last change of each event, by uuid.
    std::map<std::string, Change> changes;
    // The number of the last request that was made for the previous player; 0 if there was none.
    Number lastOfOtherPlayer = 0;
};

}
