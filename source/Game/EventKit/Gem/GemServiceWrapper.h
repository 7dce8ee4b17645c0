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

// The game's access to the live-event client. Before the success callback, the answer is written into the model. Before
// the failure callback, the failure is logged, and a missing connection is announced to the game. Any callback may be
// missing.
//
// An answer never takes back changes that were made after its request was sent.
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
    // Closes an event, and pays these prizes once the servers agree. If they refuse, nothing is paid. If the game ends
    // before their answer, SettleDebts pays at the next start if they agreed. A second call meanwhile fails at once.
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
// A model must call BeginRun whenever its event starts anew, so that separate runs aren't mixed. The copy that is
// further then stays, and only gets what the other has earned by won levels.
//
// If `confirmed`, the last common copy, is null, the copy that is further stays as it is.
class GemOfflineConflictResolver final : public Kelvane::GemSdk::IConflictResolver {
public:
    Kelvane::GemSdk::GemUserEventPtr Merge(const Kelvane::GemSdk::GemUserEventPtr &confirmed,
                                           const Kelvane::GemSdk::GemUserEventPtr &offline,
                                           const Kelvane::GemSdk::GemUserEventPtr &online) override;
};

}
