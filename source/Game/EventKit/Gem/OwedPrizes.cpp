/*
 * Keeps a record in the player's state of the prizes that closing events owe, and pays them out.
 * Note adds an event's entry before the close is requested; afterwards Forget drops the entry, or
 * Pay removes it and applies the rewards through the reward service. Each change is made on a copy
 * of the whole record, so it counts only once StoreOwed has put the copy back.
 */
#include "Game/EventKit/Gem/OwedPrizes.h"

#include "Game/EventKit/Gem/GrantedPrizes.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Engine/State/ClientStore.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

#include <tuple>

namespace Tarrowby {

using namespace Norvex;

// --- Reward source ---

EventPrizeSource::EventPrizeSource(std::string id, Details details, std::optional<std::string> displayName)
    : DefaultRewardSource(id, RewardConstants::Context::FREE, displayName ? std::move(displayName) : id),
      details(std::move(details)) {}

void EventPrizeSource::Describe(TypeDescription<EventPrizeSource> type) {
    type.Base<DefaultRewardSource>().Interface<IDataRewardSource>();
}
DESCRIBED_TYPE(EventPrizeSource, "Tarrowby.EventPrizeSource")

// --- The record: {"uuid": [{"source": "Bingo", "rewards": [{"key": "Coins", "quantity": 30}]}]} ---

static Dictionary OwedRecord() {
    // The clone keeps the callers' edits out of the stored state until StoreOwed. A stored value
    // that isn't a dictionary counts as an empty record.
    const Value *stored = Services::Client()->State().Find(OwedPrizes::STATE_KEY);
    return stored && stored->IsDictionary() ? stored->Clone().AsDictionary() : Dictionary();
}

// Sets the record, but doesn't save the player's state yet.
static void StoreOwed(const Dictionary &record) { Services::Client()->State().Set(OwedPrizes::STATE_KEY, record); }

// Replaces an earlier note of the same event instead of adding to it. An empty list of prizes is
// noted too, so Events returns that event as well.
bool OwedPrizes::Note(const std::string &eventId, const std::vector<OwedPrize> &prizes) {
    const List owed;
    for (const OwedPrize &prize : prizes) {
        const List rewards;
        for (const RewardModel &reward : prize.rewards)
            rewards.Add(
                Dictionary{{"key", reward.Key}, {"quantity", reward.Quantity}, {"data", Value(reward.Data).Clone()}});
        owed.Add(Dictionary{{"source", prize.sourceId}, {"rewards", rewards}});
    }
    const Dictionary record = OwedRecord();
    record.Set(eventId, owed);
    StoreOwed(record);
    return WritePlayerState();
}

void OwedPrizes::Forget(const std::string &eventId) {
    const Dictionary record = OwedRecord();
    if (!record.Remove(eventId))
        return;
    StoreOwed(record);
    WritePlayerState();
}

static void PayOwed(const List &prizes) {
    for (const Value &prize : prizes) {
        const Dictionary owed = prize.AsDictionary();
        // The note holds only the source's id, so the source is rebuilt without details, and its
        // display name is the id.
        EventPrizeSource source(Convert<std::string>(owed["source"]));
        RewardModels rewards;
        for (const Value &stored : owed["rewards"].AsList())
            rewards.emplace_back().FromObject(stored);
        ServiceRef<IRewardService>()->ApplyAll(rewards, &source);
    }
}

void OwedPrizes::Pay(const std::string &eventId) {
    const Dictionary record = OwedRecord();
    const Value *owed = record.Find(eventId);
    if (!owed)
        return;
    // Taken out of the record first, because owed points into the entry that Remove deletes.
    const List prizes = owed->AsList();
    record.Remove(eventId);
    StoreOwed(record);
    // An event without prizes isn't marked as paid, since prizes that another device has won in it may still come.
    if (prizes.IsEmpty())
        return void(WritePlayerState());
    // Pays nothing if the event was already closed and paid before.
    std::ignore = GrantedPrizes::Grant(eventId, "closed", [&] { PayOwed(prizes); });
}

std::vector<std::string> OwedPrizes::Events() {
    std::vector<std::string> events;
    for (const auto &[eventId, prizes] : OwedRecord())
        events.emplace_back(eventId);
    return events;
}

}
