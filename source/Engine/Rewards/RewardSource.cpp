/*
 * Tracks which payout tables are paying and which rewards were replaced, and keeps the data of a
 * source that may vanish. Payout keys form a stack, so each push needs a pop once that table has
 * paid, which makes the enclosing table current again. A kept source reads its data once, at
 * construction, and is later compared by id or identity.
 */
#include "Engine/Rewards/RewardSource.h"

#include "Foundation/Bytes.h"

#include <algorithm>

namespace Norvex {

IRewardSource::~IRewardSource() = default;

void IRewardSource::OptSourceData::Reset(bool clearContext) {
    fallbackMap.clear();
    payoutKeyStack.clear();
    if (clearContext)
        context.clear();
}

void IRewardSource::OptSourceData::PushPayoutKey(std::string payoutKey) {
    // The random Uuid gives two payouts of the same table different hash input. The cast keeps 32
    // bits, so the id can be negative. The key must be hashed before it is moved away below.
    const size_t uniqueId = std::hash<std::string>()(payoutKey + ToText(Uuid::Random()));
    payoutKeyStack.push_back({std::move(payoutKey), int32_t(uniqueId)});
}

void IRewardSource::OptSourceData::PopPayoutKey() {
    if (!payoutKeyStack.empty())
        payoutKeyStack.pop_back();
}

const IRewardSource::OptSourceData::PayoutKeyData *IRewardSource::OptSourceData::CurrentPayoutKey() const {
    return payoutKeyStack.empty() ? nullptr : &payoutKeyStack.back();
}

bool IRewardSource::OptSourceData::HasPayoutKey(std::string_view payoutKey) const {
    return std::ranges::find(payoutKeyStack, payoutKey, &PayoutKeyData::PayoutTableKey) != payoutKeyStack.end();
}

void IRewardSource::OptSourceData::AddFallback(const std::string &rewardKey, RewardModel originalReward) {
    // The list is shared with callers of GetFallbacks: one handed out earlier also shows rewards
    // added later, and it outlives a Reset.
    std::shared_ptr<RewardModels> &originals = fallbackMap[rewardKey];
    if (!originals)
        originals = std::make_shared<RewardModels>();
    originals->push_back(std::move(originalReward));
}

std::shared_ptr<const RewardModels> IRewardSource::OptSourceData::GetFallbacks(const std::string &rewardKey) const {
    const auto found = fallbackMap.find(rewardKey);
    return found == fallbackMap.end() ? nullptr : found->second;
}

KeptRewardSource::KeptRewardSource(IRewardSource *given) {
    // Without a source, Class stays null, which is what makes IsPresent return false.
    if (!given)
        return;
    Id = given->Id();
    DisplayName = given->DisplayName();
    Context = given->Context();
    Class = &Type::OfObject(*given);
    source = {given, given->sourceLife};
}

bool KeptRewardSource::SourcesAreEqual(const KeptRewardSource &a, const KeptRewardSource &b) {
    // Two empty ids don't count as equal, so sources without ids match only by identity.
    return a.IsPresent() && b.IsPresent() &&
           ((a.Id && a.Id == b.Id) || Ref<IRewardSource>::Identity()(a.source, b.source));
}

}
