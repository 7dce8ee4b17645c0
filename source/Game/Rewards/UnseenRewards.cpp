/*
 * Keeps records of granted rewards in the player's state until they have been shown, so that a
 * later run can still show them. Note adds a record, Read turns the records back into reward
 * entries, and Forget and HandOver remove them. Records are matched to entries by content, through
 * EntryOf and AreSame. For timed rewards, HandOver also returns the time that ran out unseen. Note
 * and Read only change the state, while Forget and HandOver also call the client's Update.
 */
#include "Game/Rewards/UnseenRewards.h"

#include "Game/Player/EventRecords/Timebox.h"
#include "Game/Rewards/RewardSources.h"
#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Rewards/UnclaimedRewardsService.h"
#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;

// The source of a reward that was granted in an earlier run. Its name may be missing.
class FormerRewardSource final : public DefaultRewardSource {
public:
    static void Describe(TypeDescription<FormerRewardSource> type) { type.Base<DefaultRewardSource>(); }
};
DESCRIBED_TYPE(FormerRewardSource, "Tarrowby.FormerRewardSource")

// The form of a stored record:
//
//     {"id": "Bingo", "name": "bingo_title", "context": "Free", "mark": "prize/1f0c…",
//      "reward": {"key": "UnlimitedLives", "quantity": 30},
//      "time": {"begins": 1767052800, "data": {"history": "Bingo"}}}

// Leaves out objects in the data: they can't be stored, and no picture needs them.
static Dictionary StorableData(const Dictionary &data) {
    // Null data gives an empty dictionary, so callers needn't tell the two apart. The values are
    // cloned so that a record shares no nested list or dictionary with the live reward.
    const Dictionary storable;
    for (const auto &[name, value] : data ? data : Dictionary())
        if (!value.IsObject())
            storable.Set(name, value.Clone());
    return storable;
}

// Returns the record's "time", from which GiveBackTime works out the minutes that ran out before the player saw the
// reward. Null if the reward isn't timed.
static Dictionary TimeOf(const RewardModel &reward) {
    const ServiceRef<IRewardService> rewards;
    const ServiceRef<ITimeboxService> timeboxes;
    if (!rewards || !timeboxes || !dynamic_cast<const TimedReward *>(rewards->GetReward(reward.Key)))
        return nullptr;
    const ITimeboxService::Timebox timebox = timeboxes->GetEvent(reward.Key);
    // Assumes that the reward's minutes are already the last stretch of the timebox. For a
    // quantity of 30 and an end at 1767054600, the stretch begins 1800 seconds earlier, at
    // 1767052800.
    return {{"begins", timebox->EndTime() - 60 * int64_t(reward.Quantity)}, {"data", StorableData(timebox->Data())}};
}

// The entry must have a Reward. Fields that are absent are left out of the record, so that EntryOf
// returns them as absent and AreSame still finds a match.
static Value RecordOf(const RewardFlowData &entry) {
    const Dictionary reward{{"key", entry.Reward->Key}, {"quantity", entry.Reward->Quantity}};
    if (const Dictionary data = StorableData(entry.Reward->Data); !data.IsEmpty())
        reward.Set("data", data);
    const Dictionary record{{"reward", reward}};
    if (entry.Source.Id)
        record.Set("id", *entry.Source.Id);
    if (entry.Source.DisplayName)
        record.Set("name", *entry.Source.DisplayName);
    if (!entry.Source.Context.empty())
        record.Set("context", entry.Source.Context);
    if (const Dictionary time = TimeOf(*entry.Reward))
        record.Set("time", time);
    if (const std::string &mark = PaidOnce::PresentMark(); !mark.empty())
        record.Set(PaidOnce::MARK, mark);
    return record;
}

// Reads leniently, so a damaged record gives null instead of an error. A missing key or a quantity
// below 1 makes the record unusable: Read then drops it, and TakeRecords passes over it.
static std::shared_ptr<RewardFlowData> EntryOf(const Value &stored) {
    const Dictionary record = stored.IsDictionary() ? stored.AsDictionary() : Dictionary();
    const Dictionary granted = Lenient<Dictionary>(record, "reward").value_or(nullptr);
    const auto reward = std::make_shared<RewardModel>(Lenient<std::string>(granted, "key").value_or(""),
                                                      Lenient<int32_t>(granted, "quantity").value_or(0),
                                                      Lenient<Dictionary>(granted, "data").value_or(nullptr));
    if (reward->Key.empty() || reward->Quantity < 1)
        return nullptr;
    const auto entry = std::make_shared<RewardFlowData>(reward, nullptr);
    entry->Source.Id = Lenient<std::string>(record, "id");
    entry->Source.DisplayName = Lenient<std::string>(record, "name");
    entry->Source.Context = Lenient<std::string>(record, "context").value_or("");
    UnseenRewards::SetOwed(*entry);
    return entry;
}

// Both entries must have a Reward. The data is compared in its storable form, since a record lacks
// the objects of the live reward, and with sorted keys, so that their order doesn't matter. The
// context isn't compared.
static bool AreSame(const RewardFlowData &a, const RewardFlowData &b) {
    const auto dataOf = [](const RewardFlowData &entry) {
        return Json::Stringify(Json::WithSortedKeys(StorableData(entry.Reward->Data)));
    };
    return a.Source.Id == b.Source.Id && a.Source.DisplayName == b.Source.DisplayName &&
           a.Reward->Key == b.Reward->Key && a.Reward->Quantity == b.Reward->Quantity && dataOf(a) == dataOf(b);
}

// --- Stored records ---

static List StoredRecords() {
    // Without a client or a stored list, this returns a new list that isn't part of the state yet.
    // So changes need SetRecords to take hold.
    const auto client = Services::Client();
    return Lenient<List>(client ? client->State() : nullptr, UnseenRewards::STATE_KEY).value_or(List());
}
static void SetRecords(const List &records) { Services::Client()->State().Set(UnseenRewards::STATE_KEY, records); }

bool UnseenRewards::IsNoted(const RewardFlowData &reward) {
    return reward.Reward && reward.Reward->Quantity > 0 && RewardModelUtil::ShowRewards(*reward.Reward) &&
           reward.Source.IsPresent() && Services::Client();
}

// The class alone serves as the mark. EntryOf sets it on an entry that has no source object.
bool UnseenRewards::IsOwed(const RewardFlowData &reward) {
    return reward.Source.Class == &Type::Of<FormerRewardSource>();
}
void UnseenRewards::SetOwed(RewardFlowData &reward) { reward.Source.Class = &Type::Of<FormerRewardSource>(); }

// Applies the same whitelist as UnclaimedRewardsService::GetRewards, also by exact class. If no
// configuration is registered, only owed rewards last.
bool UnseenRewards::IsLasting(const RewardFlowData &reward) {
    const auto *config =
        Services::Container()
            .GetServiceConfigurationObject<IUnclaimedRewardsService, UnclaimedRewardsService::Config>();
    const Type *source = reward.Source.Class;
    return IsNoted(reward) && (IsOwed(reward) || (config && std::ranges::count(config->whitelistTypes, source) > 0));
}

int32_t UnseenRewards::SecretAmount(std::string_view key) {
    const ServiceRef<UnaskedPopups> popups;
    int32_t amount = 0;
    // IsLasting has to come first, because it rejects an entry without a Reward before the key is
    // read. Entries of 30 and 20 for the key, of which the second is already counted, give 30.
    if (popups && popups->areComing)
        for (const std::shared_ptr<RewardFlowData> &reward : ServiceRef<IRewardFlowManager>()->Rewards())
            if (IsLasting(*reward) && !IsOwed(*reward) && !reward->isCounted && reward->Reward->Key == key)
                amount += reward->Reward->Quantity;
    return amount;
}

// Needs a reward that passes IsNoted: RecordOf reads its Reward, and SetRecords needs a client.
void UnseenRewards::Note(const RewardFlowData &reward) {
    const List records = StoredRecords();
    records.Add(RecordOf(reward));
    SetRecords(records);
}

// Removes one stored record for each reward, even if several are alike, and returns the removed records.
static std::vector<Value> TakeRecords(const UnseenRewards::RewardList &rewards) {
    const List records = StoredRecords();
    std::vector<Value> taken;
    for (const std::shared_ptr<RewardFlowData> &reward : rewards) {
        for (size_t i = 0; i < records.Count(); ++i) {
            const auto entry = EntryOf(records[i]);
            if (!entry || !AreSame(*entry, *reward))
                continue;
            // Copied out before RemoveAt, after which the index stands for the next record. The
            // break then leaves further records of the same content for further rewards.
            taken.push_back(records[i]);
            records.RemoveAt(i);
            break;
        }
    }
    if (!taken.empty())
        SetRecords(records);
    return taken;
}

// Unlike HandOver, this gives back no time.
void UnseenRewards::Forget(const RewardList &known) {
    if (!TakeRecords(known).empty())
        Services::Client()->Update();
}

// Returns the part of the reward's stretch that has passed. With 30 minutes, that is 600 seconds
// if the player sees the reward 600 seconds after "begins", and at most 1800 however late it is. A
// stretch that still lies ahead gives nothing, and a record without "begins" isn't timed.
static void GiveBackTime(const Dictionary &record) {
    const Dictionary reward = DictionaryAt(record, "reward"), time = DictionaryAt(record, "time");
    const auto begins = Lenient<int64_t>(time, "begins");
    if (!begins)
        return;
    const std::string key = Lenient<std::string>(reward, "key").value_or("");
    const int64_t duration = 60 * Lenient<int64_t>(reward, "quantity").value_or(0), now = DateTimeUtil::GetUnixTime();
    // The upper bound is kept from falling below 0, because std::clamp requires bounds in order.
    const int64_t passed = std::clamp<int64_t>(now - *begins, 0, std::max<int64_t>(0, duration));
    if (passed == 0)
        return;
    const ServiceRef<ITimeboxService> timeboxes;
    // The recorded data is only for a timebox that has run out. A running one keeps the data that it has.
    const bool isOver = !timeboxes->GetEvent(key)->IsActive();
    const Dictionary data = StorableData(isOver ? DictionaryAt(time, "data") : nullptr);
    data.Set(Timebox::GIVEN_BACK, true);
    timeboxes->AddEvent({key, passed, data});
    // Stretches of the same key that start later move back by the time returned. If one runs from
    // 0 to 1800 and the next from 1800 to 3600, returning 600 seconds at 600 makes the second
    // begin at 2400. Otherwise its minutes would count as passed too early.
    UnseenRewards::MoveTime(key, now + 1, passed);
}

bool UnseenRewards::HandOver(const RewardList &shown) {
    // The records are taken out before any time is returned, so MoveTime shifts only those of
    // rewards that remain unseen.
    const std::vector<Value> records = TakeRecords(shown);
    for (const Value &record : records)
        GiveBackTime(record.AsDictionary());
    if (!records.empty())
        Services::Client()->Update();
    return !records.empty();
}

// Pairs each usable record with at most one known entry, which is returned in place of a new one
// and erased from `known`. What is left in `known` afterwards has no record. Two equal records
// therefore need two known entries, or the second gets an entry of its own.
UnseenRewards::RewardList UnseenRewards::Read(RewardList &known) {
    RewardList read;
    const List records = StoredRecords(), kept;
    for (const Value &record : records) {
        std::shared_ptr<RewardFlowData> entry = EntryOf(record);
        if (!entry)
            continue;
        // IsNoted comes first because AreSame reads the Reward.
        const auto same =
            std::ranges::find_if(known, [&](const auto &other) { return IsNoted(*other) && AreSame(*other, *entry); });
        if (same != known.end()) {
            // The entry is copied before the erase, which makes the iterator invalid.
            entry = *same;
            known.erase(same);
        }
        read.push_back(entry);
        kept.Add(record);
    }
    // Written back only if unusable records were dropped.
    if (kept.Count() < records.Count())
        SetRecords(kept);
    return read;
}

// Sets the new start in the stored records themselves. Records without "begins" are untimed and
// stay as they are.
void UnseenRewards::MoveTime(std::string_view key, int64_t from, int64_t by) {
    for (const Value &record : StoredRecords()) {
        const Dictionary entry = record.IsDictionary() ? record.AsDictionary() : Dictionary();
        const Dictionary time = DictionaryAt(entry, "time");
        const auto begins = Lenient<int64_t>(time, "begins");
        if (begins && *begins >= from && Lenient<std::string>(DictionaryAt(entry, "reward"), "key") == key)
            time.Set("begins", *begins + by);
    }
}

}
