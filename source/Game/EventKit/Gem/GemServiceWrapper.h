#pragma once

#include "Foundation/Target.h"
#include "GemSdk/IGemService.h"

#include <functional>
#include <set>

namespace Tarrowby {

class IGemModel;
struct OwedPrize;

struct UpdateScorePayload {
    Ref<IGemModel> model;
    std::string scoreId;
    // The new value, not what is added.
    int32_t score = 0;
};

struct UpdateScoresPayload {
    Ref<IGemModel> model;
    Kelvane::GemSdk::ScoreMap scores;
};

struct ClaimRewardPayload {
    Ref<IGemModel> model;
    std::vector<std::string> rewardIds;
};

// The game's access to the live-event client. An answer is first written back into the model, and then the success
// callback is called. A failure is logged and, if the connection is missing, announced to the game; then the failure
// callback is called. Any callback may be missing.
//
// The answer to a request never takes back changes that were made after the request was sent.
class GemServiceWrapper final : public Target {
public:
    using EventList = Kelvane::GemSdk::IGemService::EventList;
    using PvpGroup = Kelvane::GemSdk::GemUserEventPvpGroup;
    using ModelCallback = Delegate<void(IGemModel &model)>;

    static void Describe(TypeDescription<GemServiceWrapper> type);

    // Fetches the events in these states, or all events if the list is empty.
    void GetUserEvents(const std::vector<Kelvane::GemSdk::GemUserEventState> &states,
                       Delegate<void(const EventList &events)> success, Action fail = {});
    // The device's copies of the events in these states.
    EventList KeptUserEvents(const std::vector<Kelvane::GemSdk::GemUserEventState> &states) const;
    // Starts a user event. An Offline event begins within the call, whatever the servers answer.
    void Start(IGemModel &model, ModelCallback success = {},
               Delegate<void(IGemModel &model, const std::exception_ptr &failure)> fail = {});
    void Complete(IGemModel &model, Action success = {}, Action fail = {});
    void ForceRewarded(IGemModel &model, Action success = {}, Action fail = {});
    // Closes an event that pays its prizes at the end. They are paid once the servers have agreed or, if the game has
    // ended before that, at its next start. If the servers refuse, nothing is paid. A second call fails at once while
    // the event is being closed.
    void CloseAndPay(IGemModel &model, const std::vector<OwedPrize> &prizes, Action success = {}, Action fail = {});
    // Pays the prizes that closed events still owe. "present" are all events that the player has now.
    void SettleDebts(const EventList &present) const;
    // Resets an event to this data, so that its prizes can be won again. Only for Offline events.
    template <typename T>
    void Reset(IGemModel &model, const T &eventData, Action success = {}, Action fail = {}) {
        ForgetPrizes(model);
        Change(
            model, [&](Service &service, const EventPtr &evt) { return service.Reset(evt, eventData); },
            std::move(success), std::move(fail));
    }
    template <typename T>
    void UpdateData(IGemModel &model, const T &data, Action success = {}, Action fail = {}) {
        Change(
            model, [&](Service &service, const EventPtr &evt) { return service.UpdateData(evt, data); },
            std::move(success), std::move(fail));
    }
    void UpdateScore(const UpdateScorePayload &payload, Action success = {}, Action fail = {});
    void UpdateScores(const UpdateScoresPayload &payload, Action success = {}, Action fail = {});
    // Claims all rewards of the payload. If that has no model or no reward, calls `fail` before returning.
    void ClaimReward(const ClaimRewardPayload &payload, Action success = {}, Action fail = {});
    // Sends the event to the servers. Their answer doesn't change any model.
    void UpdateUserEvent(const Dictionary &context, const Kelvane::GemSdk::GemUserEventPtr &evt, Action success = {},
                         Action fail = {});
    // Fetches the model's event again.
    void GetUserEvent(IGemModel &model, ModelCallback success = {}, Action fail = {});
    // Deletes the device's copies of all events. Called when the player's id changes.
    void RemoveAllOfflineEvents();

    // --- For testers ---

    void DeleteUserEvent(IGemModel &model, Delegate<void(bool isDeleted)> callback = {});
    void PatchPvpUser(const Dictionary &context, const std::string &eventId, const std::string &groupId,
                      const std::string &userId, const Dictionary &userBody,
                      Delegate<void(const PvpGroup &group)> success = {}, Action fail = {});
    void AddFakePvpUser(const Dictionary &context, const std::string &eventId, const std::string &groupId,
                        const Dictionary &userBody, Delegate<void(const PvpGroup &group)> success = {},
                        Action fail = {});
    void PutGemUserEvent(const Dictionary &context, const std::string &userId, const std::string &eventUuid,
                         const Dictionary &eventBody,
                         Delegate<void(const Kelvane::GemSdk::GemUserEventPtr &evt)> success = {}, Action fail = {});

private:
    using Service = Kelvane::GemSdk::IGemService;
    using EventPtr = Kelvane::GemSdk::GemUserEventPtr;
    using Operation = std::function<Kelvane::GemSdk::GemUserEventFuture(Service &service, const EventPtr &evt)>;

    // Makes it possible to win the event's prizes again.
    static void ForgetPrizes(const IGemModel &model);
    // Runs the operation on the model's user event, and gives the answer to the model.
    void Change(IGemModel &model, const Operation &operation, Action success, Action fail);

    // Ids of models for which CloseAndPay awaits an answer.
    std::set<std::string> closing;
};

// Merges the copies of an event that two devices of the player have changed, by the rules in Engine/State/Versions.h.
// Numbers that are to be summed up must be listed in addedUpInEvents in the .cpp file.
//
// A model whose event starts anew must call BeginRun. If a device has done that since `confirmed`, the last common
// copy, or if that is null, one of the two copies counts: the one with the later run. If the runs are the same, it is
// the one in which the player has played, then the one that was changed last, then the service's.
class GemOfflineConflictResolver final : public Kelvane::GemSdk::IConflictResolver {
public:
    Kelvane::GemSdk::GemUserEventPtr Merge(const Kelvane::GemSdk::GemUserEventPtr &confirmed,
                                           const Kelvane::GemSdk::GemUserEventPtr &offline,
                                           const Kelvane::GemSdk::GemUserEventPtr &online) override;
};

}
