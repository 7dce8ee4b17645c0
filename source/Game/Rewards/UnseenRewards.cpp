#include "Game/Rewards/UnseenRewards.h"

#include "Game/Rewards/ShownRewards.h"
#include "Game/Rewards/UnclaimedRewardsService.h"

#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/State/ClientStore.h"
#include "Foundation/Json.h"
#include "GameServices/Client.h"
#include "GameServices/data/Lenient.h"

namespace Tarrowby {

using namespace Norvex;
using gs::data::Lenient;

static bool IsNamed(const Type *source) {
    const auto *config =
        Services::Container()
            .GetServiceConfigurationObject<IUnclaimedRewardsService, UnclaimedRewardsService::Config>();
    return source && config && std::ranges::count(config->whitelistTypes, source->FullName()) > 0;
}

// --- One entry: {"source": "Tarrowby.EventPrizeSource", "id": "Bingo", "name": "bingo_title",
// --- "reward": {"key": "Coins", "quantity": 30}} ---

// Without the objects that some rewards carry along: they can't be stored, and no picture needs them.
static Dictionary StorableData(const RewardModel &reward) {
    const Dictionary data;
    for (const auto &[name, value] : reward.Data ? reward.Data : Dictionary())
        if (!value.IsObject())
            data.Set(name, value.Clone());
    return data;
}

static Value RecordOf(const RewardFlowData &entry) {
    const Dictionary reward{{"key", entry.Reward->Key}, {"quantity", entry.Reward->Quantity}};
    if (const Dictionary data = StorableData(*entry.Reward); !data.IsEmpty())
        reward.Set("data", data);
    const Dictionary record{{"source", entry.Source.Class->FullName()}, {"reward", reward}};
    if (entry.Source.Id)
        record.Set("id", *entry.Source.Id);
    if (entry.Source.DisplayName)
        record.Set("name", *entry.Source.DisplayName);
    return record;
}

static std::shared_ptr<RewardFlowData> EntryOf(const Value &stored) {
    const Dictionary record = stored.IsDictionary() ? stored.AsDictionary() : Dictionary();
    const Dictionary granted = Lenient<Dictionary>(record, "reward").value_or(nullptr);
    const Type *source = Type::Find(Lenient<std::string>(record, "source").value_or(""));
    const auto reward = std::make_shared<RewardModel>(Lenient<std::string>(granted, "key").value_or(""),
                                                      Lenient<int32_t>(granted, "quantity").value_or(0),
                                                      Lenient<Dictionary>(granted, "data").value_or(nullptr));
    if (!IsNamed(source) || reward->Key.empty() || reward->Quantity == 0)
        return nullptr;
    const auto entry = std::make_shared<RewardFlowData>(reward, nullptr);
    entry->Source.Class = source;
    entry->Source.Id = Lenient<std::string>(record, "id");
    entry->Source.DisplayName = Lenient<std::string>(record, "name");
    return entry;
}

static bool AreSame(const RewardFlowData &a, const RewardFlowData &b) {
    const auto dataOf = [](const RewardFlowData &entry) {
        return Json::Stringify(Json::WithSortedKeys(StorableData(*entry.Reward)));
    };
    return a.Source.Class == b.Source.Class && a.Source.Id == b.Source.Id && a.Reward->Key == b.Reward->Key &&
           a.Reward->Quantity == b.Reward->Quantity && dataOf(a) == dataOf(b);
}

// --- All of them ---

static List StoredRecords() {
    const auto client = Services::Client();
    const Value *stored = client ? client->State().Find(UnseenRewards::STATE_KEY) : nullptr;
    return stored && stored->IsList() ? stored->AsList() : List();
}
static void SetRecords(const List &records) { Services::Client()->State().Set(UnseenRewards::STATE_KEY, records); }

bool UnseenRewards::IsNoted(const RewardFlowData &reward) {
    return reward.Reward && RewardModelUtil::ShowRewards(*reward.Reward) && IsNamed(reward.Source.Class);
}

void UnseenRewards::Note(const RewardFlowData &reward) {
    const List records = StoredRecords();
    records.Add(RecordOf(reward));
    SetRecords(records);
}

void UnseenRewards::Forget(const RewardList &shown) {
    const List records = StoredRecords();
    const size_t countBefore = records.Count();
    for (const std::shared_ptr<RewardFlowData> &reward : shown) {
        for (size_t i = 0; i < records.Count(); ++i) {
            const auto entry = EntryOf(records[i]);
            if (!entry || !AreSame(*entry, *reward))
                continue;
            records.RemoveAt(i);
            break;
        }
    }
    if (records.Count() == countBefore)
        return;
    SetRecords(records);
    WritePlayerState();
}

UnseenRewards::RewardList UnseenRewards::Read(RewardList known) {
    RewardList read;
    const List records = StoredRecords(), kept;
    for (const Value &record : records) {
        std::shared_ptr<RewardFlowData> entry = EntryOf(record);
        if (!entry)
            continue;
        const auto same = std::ranges::find_if(known, [&](const auto &other) { return AreSame(*other, *entry); });
        if (same != known.end()) {
            entry = *same;
            known.erase(same);
        }
        read.push_back(entry);
        kept.Add(record);
    }
    if (kept.Count() < records.Count())
        SetRecords(kept);
    return read;
}

}
