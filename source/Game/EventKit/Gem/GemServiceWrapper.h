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

// How the game's code speaks with the live-event client. An answer is first written back into the model, which then
// tells so, and after that the success callback runs. A failure is logged, tells the game that the network is down
// where that is the reason, and runs the failure callback. Any callback may be missing.
//
// The answer to an earlier request never takes back what was changed after that had left.
class GemServiceWrapper final : public Target {
public:
    using EventList = Kelvane::GemSdk::IGemService::EventList;
    using PvpGroup = Kelvane::GemSdk::GemUserEventPvpGroup;
    using ModelCallback = Delegate<void(IGemModel &model)>;

    static void Describe(TypeDescription<GemServiceWrapper> type);

    // In one of these states; without any, all.
    void GetUserEvents(const std::vector<Kelvane::GemSdk::GemUserEventState> &states,
                       Delegate<void(const EventList &events)> success, Action fail = {});
    // The device's copies of those.
    EventList KeptUserEvents(const std::vector<Kelvane::GemSdk::GemUserEventState> &states) const;
    // An Offline event begins within the call, whatever the servers answer.
    void Start(IGemModel &model, ModelCallback success = {},
               Delegate<void(IGemModel &model, const std::exception_ptr &failure)> fail = {});
    void Complete(IGemModel &model, Action success = {}, Action fail = {});
    void ForceRewarded(IGemModel &model, Action success = {}, Action fail = {});
    // The same for an event that pays as it closes: once, at the answer or, if the game has ended before that, at its
    // next start. Who is refused gets nothing. While it is being closed, a second request fails at once.
    void CloseAndPay(IGemModel &model, const std::vector<OwedPrize> &prizes, Action success = {}, Action fail = {});
    // Pays what is still owed by events that were closed. These are all that the player has now.
    void SettleDebts(const EventList &present) const;
    // Only for Offline events.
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
    // Without a model or any reward it fails within the call.
    void ClaimReward(const ClaimRewardPayload &payload, Action success = {}, Action fail = {});
    // Changes no model.
    void UpdateUserEvent(const Dictionary &context, const Kelvane::GemSdk::GemUserEventPtr &evt, Action success = {},
                         Action fail = {});
    // Fetches that one event anew.
    void GetUserEvent(IGemModel &model, ModelCallback success = {}, Action fail = {});
    // For another player.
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

    // What it has paid can be won anew.
    static void ForgetPrizes(const IGemModel &model);
    // On the model's own event.
    void Change(IGemModel &model, const Operation &operation, Action success, Action fail);

    // Ids of models for which CloseAndPay awaits an answer.
    std::set<std::string> closing;
};

// Makes one event of what two devices of the player have made of it, as Engine/State/Versions.h tells. A model need do
// nothing for it, unless numbers of both are to be added up, which stand in a table of the .cpp file, or it calls
// BeginRun: then the later run stays as it is. Where each device has begun the same one, or there is no confirmed copy,
// the one in which the player has played counts, and then the one that was changed last; where that can't be told, or
// both are as old, the service's.
class GemOfflineConflictResolver final : public Kelvane::GemSdk::IConflictResolver {
public:
    Kelvane::GemSdk::GemUserEventPtr Merge(const Kelvane::GemSdk::GemUserEventPtr &confirmed,
                                           const Kelvane::GemSdk::GemUserEventPtr &offline,
                                           const Kelvane::GemSdk::GemUserEventPtr &online) override;
};

}
