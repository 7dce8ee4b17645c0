#include "Game/EventKit/Gem/GemServiceWrapper.h"

#include "Game/EventKit/Gem/GemUtil.h"
#include "Game/EventKit/Gem/GrantedPrizes.h"
#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/EventKit/Gem/OwedPrizes.h"
#include "Game/EventKit/Gem/SmallGameGemModel.h"
#include "Game/Flow/Greeting.h"
#include "Game/Launch/NetworkOfflineExceptionHandler.h"
#include "Game/Player/Runs.h"

#include "CommonSdk/Http/HttpServiceException.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/State/Versions.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "GemSdk/HostsideGemService.h"

#include <bit>

namespace Tarrowby {

using namespace Kelvane::GemSdk;
using Kelvane::CommonSdk::FromJson;
using Norvex::CaughtExceptionLogger;

namespace {

void HandleGemException(const std::exception_ptr &failure) {
    // A missing connection isn't logged as an error, since the caller asks again; nor is a request that ended with the
    // game.
    if (Kelvane::CommonSdk::IsFailureOf<Kelvane::CommonSdk::HttpServiceException>(failure) ||
        Kelvane::CommonSdk::IsFailureOf<Kelvane::CommonSdk::FutureCancelledException>(failure))
        CaughtExceptionLogger::Warning<GemServiceWrapper>(failure);
    else
        CaughtExceptionLogger::Error<GemServiceWrapper>(failure);
    if (NetworkOfflineExceptionHandler::IsNetworkOfflineException(failure))
        NetworkOfflineExceptionHandler::Dispatch("GemServiceWrapper");
}

// Runs the operation, and passes its answer to onSuccess or its error to onFailure. An exception from onSuccess counts
// as a failure, too.
template <typename Operation, typename OnSuccess, typename OnFailure>
void Ask(Operation operation, OnSuccess onSuccess, OnFailure onFailure) {
    const auto handle = [onFailure](const std::exception_ptr &failure) {
        HandleGemException(failure);
        onFailure(failure);
    };
    try {
        operation(*HostsideGemService::Service())->Then(onSuccess)->Catch(handle);
    } catch (...) {
        handle(std::current_exception());
    }
}

auto Call(const Action &fail) {
    return [fail](const std::exception_ptr &) { fail(); };
}

}

void GemServiceWrapper::ForgetPrizes(const IGemModel &model) { GrantedPrizes::Forget(model.Id()); }

void GemServiceWrapper::Change(IGemModel &model, const Operation &operation, Action success, Action fail) {
    Ask(
        [&](IGemService &service) {
            const GemUserEventPtr evt = model.GemUserEvent();
            Require(evt, "user event");
            return operation(service, evt);
        },
        [model = Ref(&model), success](const GemUserEventPtr &updated) {
            if (model)
                model->SetGemUserEvent(updated);
            success();
        },
        Call(fail));
}

void GemServiceWrapper::GetUserEvents(const std::vector<Kelvane::GemSdk::GemUserEventState> &states,
                                      Delegate<void(const EventList &events)> success, Action fail) {
    const auto fetch = [&](IGemService &service) {
        return service.GetUserEvents(states)->Catch(
            [](const std::exception_ptr &failure) { CaughtExceptionLogger::Warning<GemServiceWrapper>(failure); });
    };
    Ask(fetch, success, Call(fail));
}

GemServiceWrapper::EventList
GemServiceWrapper::KeptUserEvents(const std::vector<Kelvane::GemSdk::GemUserEventState> &states) const {
    return HostsideGemService::Service()->KeptUserEvents(states);
}

void GemServiceWrapper::Start(IGemModel &model, ModelCallback success,
                              Delegate<void(IGemModel &model, const std::exception_ptr &failure)> fail) {
    const GemUserEventPtr own = model.GemUserEvent();
    // If an earlier answer has started the event, `fail` gets null, not an error.
    if (own->State == GemUserEventState::InProgress)
        return fail(model, nullptr);
    if (own->Category() == GemEventCategory::Offline) {
        Change(model, [](IGemService &service, const GemUserEventPtr &evt) { return service.Start(evt); }, {}, {});
        return success(model);
    }
    const Ref<IGemModel> started(&model);
    Ask(
        // A copy, since the client changes the event before the servers have agreed.
        [&](IGemService &service) { return service.Start(own->DeepCopy()); },
        [started, success, fail](const GemUserEventPtr &updated) {
            if (!started)
                return;
            try {
                started->SetGemUserEvent(updated);
            } catch (...) {
                return fail(*started, std::current_exception());
            }
            success(*started);
        },
        [started, fail](const std::exception_ptr &failure) {
            if (started)
                fail(*started, failure);
        });
}

void GemServiceWrapper::Complete(IGemModel &model, Action success, Action fail) {
    Change(
        model, [](IGemService &service, const GemUserEventPtr &evt) { return service.Complete(evt); }, success, fail);
}

void GemServiceWrapper::ForceRewarded(IGemModel &model, Action success, Action fail) {
    Change(
        model, [](IGemService &service, const GemUserEventPtr &evt) { return service.ForceRewarded(evt); }, success,
        fail);
}

void GemServiceWrapper::CloseAndPay(IGemModel &model, const std::vector<OwedPrize> &prizes, Action success,
                                    Action fail) {
    const std::string id = model.Id();
    if (closing.contains(id))
        return fail();
    if (!OwedPrizes::Note(id, prizes)) {
        OwedPrizes::Forget(id);
        return fail();
    }
    // Marks the event, so that the player's other devices don't go on with it, and it pays only once.
    if (!prizes.empty()) {
        GemUserEvent &evt = *model.GemUserEvent();
        evt.Data = evt.Data ? Value(evt.Data).Clone().AsDictionary() : Dictionary();
        evt.Data.Set("prizesAtEnd", int32_t(prizes.size()));
    }
    closing.insert(id);
    // Uses the id, since the model may be gone when the answer comes.
    const auto pay = [this, id, success] {
        closing.erase(id);
        OwedPrizes::Pay(id);
        success();
    };
    const auto forget = [this, id, fail] {
        closing.erase(id);
        OwedPrizes::Forget(id);
        fail();
    };
    ForceRewarded(model, {this, pay}, {this, forget});
}

void GemServiceWrapper::SettleDebts(const EventList &present) const {
    for (const std::string &id : OwedPrizes::Events()) {
        if (closing.contains(id))
            continue;
        const auto event = std::ranges::find(present, id, &GemUserEvent::Uuid);
        // An event that is still open will pay when it is closed, so nothing is paid for it now.
        if (event != present.end() && (*event)->State != GemUserEventState::Rewarded) {
            OwedPrizes::Forget(id);
            continue;
        }
        OwedPrizes::Pay(id);
        Greeting::GoOn();
    }
}

void GemServiceWrapper::UpdateScore(const UpdateScorePayload &payload, Action success, Action fail) {
    UpdateScores({payload.model, {{payload.scoreId, payload.score}}}, success, fail);
}

void GemServiceWrapper::UpdateScores(const UpdateScoresPayload &payload, Action success, Action fail) {
    if (!payload.model)
        return fail();
    Change(
        *payload.model,
        [&](IGemService &service, const GemUserEventPtr &evt) { return service.UpdateScores(evt, payload.scores); },
        success, fail);
}

void GemServiceWrapper::ClaimReward(const ClaimRewardPayload &payload, Action success, Action fail) {
    if (!payload.model || payload.rewardIds.empty())
        return fail();
    Change(
        *payload.model,
        [&](IGemService &service, const GemUserEventPtr &evt) { return service.ClaimRewards(evt, payload.rewardIds); },
        success, fail);
}

void GemServiceWrapper::UpdateUserEvent(const Dictionary &context, const GemUserEventPtr &evt, Action success,
                                        Action fail) {
    Ask([&](IGemService &service) { return service.UpdateUserEvent(context, evt); },
        [success](const GemUserEventPtr &) { success(); }, Call(fail));
}

void GemServiceWrapper::GetUserEvent(IGemModel &model, ModelCallback success, Action fail) {
    Change(
        model, [](IGemService &service, const GemUserEventPtr &evt) { return service.GetUserEvent(evt->Uuid); },
        [model = Ref(&model), success, fail] {
            // The model may have been removed by now.
            if (model)
                success(*model);
            else
                fail();
        },
        fail);
}

void GemServiceWrapper::RemoveAllOfflineEvents() {
    try {
        HostsideGemService::Service()->RemoveAllOfflineEvents();
    } catch (...) {
        // Ignores the error: offline events that couldn't be removed expire anyway.
    }
}

void GemServiceWrapper::DeleteUserEvent(IGemModel &model, Delegate<void(bool isDeleted)> callback) {
    Ask([&](IGemService &service) { return service.DeleteUserEvent(model.GemUserEvent()->Uuid); }, callback,
        [callback](const std::exception_ptr &) { callback(false); });
}

void GemServiceWrapper::PatchPvpUser(const Dictionary &context, const std::string &eventId, const std::string &groupId,
                                     const std::string &userId, const Dictionary &userBody,
                                     Delegate<void(const PvpGroup &group)> success, Action fail) {
    Ask([&](IGemService &service) { return service.PatchPvpUser(context, eventId, groupId, userId, userBody); },
        success, Call(fail));
}

void GemServiceWrapper::AddFakePvpUser(const Dictionary &context, const std::string &eventId,
                                       const std::string &groupId, const Dictionary &userBody,
                                       Delegate<void(const PvpGroup &group)> success, Action fail) {
    Ask([&](IGemService &service) { return service.AddFakePvpUser(context, eventId, groupId, userBody); }, success,
        Call(fail));
}

void GemServiceWrapper::PutGemUserEvent(const Dictionary &context, const std::string &userId,
                                        const std::string &eventUuid, const Dictionary &eventBody,
                                        Delegate<void(const GemUserEventPtr &evt)> success, Action fail) {
    GrantedPrizes::Forget(eventUuid);
    Ask([&](IGemService &service) { return service.PutGemUserEvent(context, userId, eventUuid, eventBody); }, success,
        Call(fail));
}

void GemServiceWrapper::Describe(TypeDescription<GemServiceWrapper> type) { type.Constructor<>(); }
DESCRIBED_TYPE(GemServiceWrapper, "Tarrowby.GemServiceWrapper")

// --- Merging copies of events ---

// Paths of numbers in an event. If two devices have changed one, both changes are applied. It never falls below 0.
static constexpr std::string_view addedUpInEvents[] = {
    "scores.*",
    "data.tasks.*.progress",
    // The levels that were won for a task.
    "data.won",
    // The progress in both treasure hunts.
    "data.score",
    "data.currentPipLevelsCleared",
    "data.currentChestLevelsCleared",
    "data.totalLevelsCleared",
    "data.lossProgressFrom",
    // The player's tokens, spins and bonuses in bingo and similar games.
    "data.tokens",
    "data.bonusRewards.*",
    "data.bonusRewardsEarned",
    "data.spins",
    "data.spinSeqPos",
    "data.wildMeter",
};

// Undoes the progress that `copy` has made since `confirmed`, except what the player got for winning levels. The merge
// adds that to the other copy.
static void GiveWay(const Dictionary &copy, const Dictionary &confirmed) {
    constexpr std::string_view won[] = {"tokens",
                                        "levelWin",
                                        "levels-cleared",
                                        "score",
                                        "currentPipLevelsCleared",
                                        "currentChestLevelsCleared",
                                        "totalLevelsCleared"};
    for (const std::string_view part : {"scores", "rewards", "data"}) {
        const Dictionary played = DictionaryAt(copy, part);
        copy.Set(part, ValueAt(confirmed, part).Clone());
        const Dictionary kept = DictionaryAt(copy, part);
        for (const std::string_view key : won)
            if (const auto present = Lenient<int32_t>(played, key); kept && present)
                kept.Set(key, std::max(*present, Lenient<int32_t>(kept, key).value_or(0)));
    }
}

// --- Pieces on a card. Before copies are merged, the price of these pieces goes back to the number that paid it. ---

constexpr std::string_view chosenSpaces = "wildSpacesChosen";

static int32_t BitsIn(const Dictionary &data, std::string_view key) {
    return std::popcount(Lenient<uint64_t>(data, key).value_or(0));
}

// Counts the cupcakes that the current guess costs: those that differ from the last guess. A guess is a number with
// four bits for each place.
static int32_t CupcakesIn(const Dictionary &data) {
    const List guesses = Lenient<List>(data, "previousGuesses").value_or(List());
    const uint32_t guess = Lenient<uint32_t>(data, "currentGuess").value_or(0),
                   last = guesses.IsEmpty() ? 0 : TryConvert<uint32_t>(guesses[0]).value_or(0);
    int32_t count = 0;
    for (int32_t place = 0; place < 32; place += 4)
        count += (guess >> place & 15) != 0 && ((guess ^ last) >> place & 15) != 0;
    return count;
}

static void TakeUp(const Dictionary &copy, int32_t direction = 1) {
    const Dictionary data = DictionaryAt(copy, "data");
    const std::pair<std::string_view, int32_t> laid[] = {
        {"tokens", BitsIn(data, "currCard") + CupcakesIn(data)},
        {"wildMeter", BitsIn(data, chosenSpaces) * Lenient<int32_t>(data, "wildPrice").value_or(0)}};
    for (const auto &[key, amount] : laid)
        if (amount > 0)
            data.Set(key, std::max(0, Lenient<int32_t>(data, key).value_or(0) + direction * amount));
}

static void ChooseSpacesOfBoth(const Dictionary &a, const Dictionary &b) {
    const auto spaces = [](const Dictionary &data) { return Lenient<uint64_t>(data, chosenSpaces).value_or(0); };
    if (const uint64_t both = spaces(a) | spaces(b); both != 0 && a && b)
        for (const Dictionary &data : {a, b})
            data.Set(chosenSpaces, both);
}

// Sets the won levels in `former`, the last common copy, to 0 if both other copies have begun a new task since. Their
// counts have started again at 0, and the merge adds up what each has won since `former`.
static void ForgetLastTask(const Dictionary &present, const Dictionary &own, const Dictionary &former) {
    constexpr std::string_view counted[] = {"score", "won", "currentPipLevelsCleared"},
                               tellApart[] = {"task", "taskIndex", "currentTaskStartTime", "goalEndTimestamp"};
    const auto hasGoneOn = [&](const Dictionary &data, std::string_view levels) {
        const auto isOther = [&](std::string_view key) {
            return !Norvex::Versions::AreSame(ValueAt(data, key), ValueAt(former, key));
        };
        return std::ranges::any_of(tellApart, isOther) ||
               Lenient<int32_t>(data, levels).value_or(0) < Lenient<int32_t>(former, levels).value_or(0);
    };
    for (const std::string_view levels : counted)
        if (former && former.Has(levels) && hasGoneOn(present, levels) && hasGoneOn(own, levels))
            former.Set(levels, 0);
}

static bool IsFurther(const GemUserEvent &offline, const GemUserEvent &online) {
    const auto placeOf = [](const GemUserEvent &copy) {
        return std::pair(RunIn(copy.Data), Lenient<bool>(copy.Data, ConfiguredGemModel::PLAYED).value_or(false));
    };
    if (placeOf(offline) != placeOf(online))
        return placeOf(offline) > placeOf(online);
    return offline.UpdatedAt && online.UpdatedAt && *offline.UpdatedAt > *online.UpdatedAt;
}

// Whether the event is closed in `copy` but must stay open, because the player has gone on in `other`: with a later run
// or, in a small game, just by playing. A small game pays some prizes only when it closes.
static bool IsOnlyClosed(const Dictionary &copy, const Dictionary &other, const Dictionary &former) {
    const auto isClosed = [](const Dictionary &event) {
        return Lenient<std::string>(event, "state") == NameOf(GemUserEventState::Rewarded);
    };
    if (!isClosed(copy) || isClosed(other))
        return false;
    const Dictionary data = DictionaryAt(copy, "data"), otherData = DictionaryAt(other, "data"),
                     before = DictionaryAt(former, "data");
    if (RunIn(data) != RunIn(otherData))
        return RunIn(data) < RunIn(otherData);
    if (!otherData || !otherData.Has(SmallGameGemModel::IN_START_STATE) || HasPlayed(data, before))
        return false;
    // In the Waffle Draw (KenoGemModel), new tickets don't count as play, only new cards do.
    const Dictionary settings = DictionaryAt(DictionaryAt(other, "event"), "data");
    return Lenient<std::string>(settings, GemUserEventExtensions::ClassName) == "KenoGemModel"
               ? !Norvex::Versions::AreSame(ValueAt(otherData, "cards"), ValueAt(data, "cards"))
               : HasPlayed(otherData, before);
}

GemUserEventPtr GemOfflineConflictResolver::Merge(const GemUserEventPtr &confirmed, const GemUserEventPtr &offline,
                                                  const GemUserEventPtr &online) {
    if (!confirmed)
        return IsFurther(*offline, *online) ? offline : online;
    const auto treeOf = [](const GemUserEvent &evt) { return Json::Parse(evt.ToString()).AsDictionary(); };
    const Dictionary present = treeOf(*online), own = treeOf(*offline), former = treeOf(*confirmed);
    const bool isClosedHere = IsOnlyClosed(own, present, former), isClosedThere = IsOnlyClosed(present, own, former),
               isOwnFurther = isClosedThere || (!isClosedHere && IsFurther(*offline, *online));
    for (const Dictionary &copy : {present, own, former})
        TakeUp(copy);
    ForgetLastTask(DictionaryAt(present, "data"), DictionaryAt(own, "data"), DictionaryAt(former, "data"));
    const Dictionary &older = isOwnFurther ? present : own;
    const int32_t run = RunIn(offline->Data);
    if (isClosedHere || isClosedThere || run != RunIn(online->Data) || run != RunIn(confirmed->Data))
        GiveWay(older, former);
    else if (DictionaryAt(own, "data") && DictionaryAt(present, "data") && !DictionaryAt(former, "data"))
        older.Set("data", nullptr); // Each has begun the event by itself.
    // Takes back changes to the two values that only the service may change.
    for (const std::string_view key : {"event", "pvp"})
        own.Set(key, ValueAt(former, key));
    ChooseSpacesOfBoth(DictionaryAt(present, "data"), DictionaryAt(own, "data"));
    Norvex::Versions(addedUpInEvents).Merge(present, own, former);
    // Pays for the pieces on the merged card. Their price was refunded in each copy before the merge, so that a
    // discarded card costs nothing.
    TakeUp(present, -1);

    const auto merged = std::make_shared<GemUserEvent>(FromJson<GemUserEvent>(Json::Stringify(present)));
    merged->State = isClosedHere    ? online->State
                    : isClosedThere ? offline->State
                                    : std::max(offline->State, online->State);
    // A new prize that isn't claimed yet keeps the event open: one device may have closed it before the other won the
    // prize.
    const auto isNew = [&](const auto &entry) {
        const GemUserEventReward *const before = confirmed->Rewards ? confirmed->Rewards->Find(entry.first) : nullptr;
        return entry.second.AwardedAt && !entry.second.Claimed && !(before && before->AwardedAt);
    };
    if (merged->State == GemUserEventState::Rewarded && merged->Rewards && std::ranges::any_of(*merged->Rewards, isNew))
        merged->State = GemUserEventState::Completed;
    return merged;
}

}
