/*
 * Reads payout tables from the configuration and draws rewards from them. Pay and Generate both
 * use ForEachPayout: the first grants each drawn payout through the reward service, the second
 * only collects them in a model. The template holds what tables have in common, and
 * WeightedPayoutTable adds the weighted draw. Since a payout can itself be a table, paying and
 * listing each keep the keys of the tables in progress and stop when one comes up again.
 */
#include "Engine/Rewards/PayoutTable.h"

#include "Engine/Rewards/RewardPath.h"
#include "Engine/Rewards/RewardService.h"
#include "Foundation/Describe.h"
#include "Foundation/ProcessState.h"

#include <numeric>

namespace Norvex {
namespace {

// The keys of the tables that are paying rewards without a source, to prevent endless recursion.
constinit ProcessWide<IRewardSource::OptSourceData> sourcelessPayouts;
// The keys of the tables whose payouts are being listed, to prevent endless recursion if tables contain each other.
constinit ProcessWide<std::vector<std::string>> listedTables;

// Keeps the table's key in the source data while its payouts are granted, and removes it even if
// an exception ends the payment. A copy would remove a key twice, so copying is disabled.
class PayoutKeyScope {
public:
    PayoutKeyScope(IRewardSource::OptSourceData &data, const std::string &key) : data(data) { data.PushPayoutKey(key); }
    ~PayoutKeyScope() { data.PopPayoutKey(); }
    PayoutKeyScope(const PayoutKeyScope &) = delete;

private:
    IRewardSource::OptSourceData &data;
};

std::string TextUnder(const ConfigReader &reader, std::string_view name) {
    std::string text;
    reader.ReadDefaulted(name, text);
    return text;
}

// Reads the list into `assets`, which stays unchanged if the list has no usable entry.
void ReadRewardAssets(const Value &list, std::vector<RewardAsset> &assets) {
    std::vector<RewardAsset> given;
    for (const Value &element : ConfigReader::To<List>(list)) {
        const ConfigReader entry(element), reference = entry.Section("Value");
        RewardAsset asset{TextUnder(entry, "Key"),
                          WeakReference(TextUnder(reference, "guid"), TextUnder(reference, "subAssetName"))};
        // An entry without a key or with an empty reference is dropped. Of three entries with one
        // lacking its key, two remain, and they replace the earlier list rather than extend it.
        if (!asset.Key.empty() && !asset.Value.IsEmpty())
            given.push_back(std::move(asset));
    }
    if (!given.empty())
        assets = std::move(given);
}

}

template <std::derived_from<RewardModel> Entry>
void PayoutTable<Entry>::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("Key", key)
        .Read("defaultPayout", defaultPayout)
        .ReadWith("Assets", [this](const Value &list) { ReadRewardAssets(list, assets); })
        .Read("payouts", payouts);
}

template <std::derived_from<RewardModel> Entry>
RewardModels PayoutTable<Entry>::GetAllPossiblePayouts(bool recursive, bool doValidation) {
    // If table A contains B and B contains A, listing A reaches A again through B. That inner call
    // returns an empty list, and the outer ones carry on with their other entries.
    const RewardPathStep step(listedTables.Get(), key);
    if (!step)
        return {};
    const ServiceRef<IRewardService> service;
    RewardModels possible;
    for (const Entry &entry : payouts) {
        const std::shared_ptr<RewardModel> model = service->Generate(entry.Key, entry.Quantity, true);
        // Looks up the model's key rather than the entry's, since validation may have put a
        // substitute in its place. An entry without a model or strategy is left out.
        IRewardStrategy *strategy = model ? service->GetReward(model->Key) : nullptr;
        // A nested table is replaced by its own possible payouts only when listing recursively;
        // otherwise the table itself is listed as one reward.
        if (auto *table = dynamic_cast<IPayoutTable *>(strategy); table && recursive)
            std::ranges::move(table->GetAllPossiblePayouts(true, doValidation), std::back_inserter(possible));
        else if (strategy)
            possible.push_back(*model);
    }
    return possible;
}

// The pointers refer to the elements of `payouts`, so they are valid only while that list is
// unchanged. A draw can remove candidates without altering the table.
template <std::derived_from<RewardModel> Entry>
typename PayoutTable<Entry>::Candidates PayoutTable<Entry>::AllCandidates() const {
    Candidates candidates;
    for (const Entry &entry : payouts)
        candidates.push_back(&entry);
    return candidates;
}

// Makes a real draw, so two calls can return different payouts, but grants nothing.
template <std::derived_from<RewardModel> Entry>
std::shared_ptr<PayoutTableRewardModel> PayoutTable<Entry>::Generate(int32_t count) const {
    const auto model = std::make_shared<PayoutTableRewardModel>(key, count);
    ForEachPayout(count, [&](const RewardModel &payout) { model->Payouts.push_back(payout); });
    return model;
}

// `drawing` receives the action that grants one payout and calls it for each payout drawn. Nested
// tables are paid with the same source, so they see the keys of the outer tables: if A pays B and
// B draws A, the second A is reported and pays nothing.
template <std::derived_from<RewardModel> Entry>
void PayoutTable<Entry>::Pay(IRewardSource *source, const std::function<void(const PayoutAction &)> &drawing) const {
    IRewardSource::OptSourceData &data = source ? source->SourceData() : sourcelessPayouts.Get();
    if (data.HasPayoutKey(key))
        return RewardPathStep::ReportCycle(key);
    // Must stay in scope until `drawing` returns, because nested payments happen inside that call.
    const PayoutKeyScope paying(data, key);
    drawing(
        [&](const RewardModel &payout) { ServiceRef<IRewardService>()->Apply(payout.Key, payout.Quantity, source); });
}

template <std::derived_from<RewardModel> Entry>
void PayoutTable<Entry>::Describe(TypeDescription<PayoutTable> type) {
    type.template Base<RewardStrategy>()
        .template Field<&PayoutTable::defaultPayout>("defaultPayout")
        .template Field<&PayoutTable::payouts>("payouts");
}

// The template's members are defined in this source file, so a table with another entry type needs
// its own instantiation here to link.
template class PayoutTable<RewardModel>;
template class PayoutTable<WeightedRewardModel>;

void WeightedPayoutTable::Apply(int32_t count, IRewardSource *source, RewardModels &) {
    Pay(source, [&](const PayoutAction &grant) { ForEachPayout(count, grant); });
}

void WeightedPayoutTable::ForEachPayout(int32_t count, const PayoutAction &action) const {
    // One list serves all draws of a call, so an entry that isn't repeatable is drawn at most once
    // per call; the next call starts with the full list. With a count of 3 and a single such
    // entry, the later draws fall back to DefaultPayout(), and a null payout is skipped.
    Candidates candidates = AllCandidates();
    for (int32_t i = 0; i < count; ++i) {
        if (const RewardModel *payout = GetNextPayout(candidates))
            action(*payout);
    }
}

const RewardModel *WeightedPayoutTable::GetNextPayout(Candidates &validPayouts) const {
    const std::optional<size_t> index = SelectFrom(validPayouts);
    if (!index)
        return DefaultPayout();
    const WeightedRewardModel *entry = validPayouts[*index];
    // Removing the entry also takes its weight out of later totals: with weights 1 and 3, drawing
    // an unrepeatable 3 leaves a total of 1. The returned pointer stays valid, since it refers to
    // the table's own entry.
    if (!entry->repeatable)
        validPayouts.erase(validPayouts.begin() + *index);
    return entry;
}

// Negative weights lower the total, so that the last entries may never be drawn.
std::optional<size_t> WeightedPayoutTable::SelectFrom(const Candidates &candidates) {
    // Has the same order as `candidates`, so the picked index fits both lists.
    std::vector<int32_t> weights;
    for (const WeightedRewardModel *entry : candidates)
        weights.push_back(entry->weight);
    // The sum must fit in an int32_t. Weights of 5, 3 and -2 give a total of 6.
    const int32_t total = std::accumulate(weights.begin(), weights.end(), 0);
    return PickByWeight(weights, RewardService::Randomizer().CreateInt(0, total));
}

void WeightedPayoutTable::Describe(TypeDescription<WeightedPayoutTable> type) { type.Base<PayoutTable>(); }
DESCRIBED_TYPE(WeightedPayoutTable, "Norvex.Service.Reward.PayoutTable.WeightedPayoutTable")

}
