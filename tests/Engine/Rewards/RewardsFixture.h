#pragma once

#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Rewards/RewardService.h"
#include "Foundation/Json.h"

namespace Norvex {

// Returns a text such as "Coins: 5, Spoon: 1".
inline std::string TextOf(const RewardModels &rewards) {
    std::string text;
    for (const RewardModel &reward : rewards)
        text += (text.empty() ? "" : ", ") + reward.ToString();
    return text;
}

// All rewards in a part of the configuration, in their order.
inline RewardModels RewardsIn(const Value &tree) {
    RewardModels rewards;
    const auto addAll = [&rewards](const Value &part) {
        std::ranges::copy(RewardsIn(part), std::back_inserter(rewards));
    };
    if (tree.IsList())
        std::ranges::for_each(tree.AsList().Items(), addAll);
    if (!tree.IsDictionary())
        return rewards;
    const Dictionary entry = tree.AsDictionary();
    const Value *key = entry.Find(entry.Has("key") ? "key" : "type");
    const Value *count = entry.Find(entry.Has("quantity") ? "quantity" : "amount");
    if (key && count && key->IsText() && count->IsNumber())
        return {RewardModel(std::string(key->AsText()), Convert<int32_t>(*count))};
    for (const auto &[name, part] : entry)
        addAll(part);
    return rewards;
}

struct TestSource : IRewardSource {
    explicit TestSource(std::optional<std::string> id = {}, std::string context = {})
        : id(std::move(id)), context(std::move(context)) {}
    std::optional<std::string> Id() const override { return id; }
    std::optional<std::string> DisplayName() const override { return displayName; }
    std::string Context() const override { return context; }

    std::optional<std::string> id, displayName;
    std::string context;
};

// A reward that records what it grants. While it is unavailable, it grants nothing, and adds itself to the fallback
// list.
struct TestReward : RewardStrategy, IValidateable {
    using RewardStrategy::Apply;
    void Apply(int32_t count, IRewardSource *, RewardModels &fallbackList) override {
        (isAvailable ? *granted : fallbackList).emplace_back(key, count);
        afterApply();
    }
    bool Validate(const std::string &) override { return isAvailable; }
    std::shared_ptr<RewardModel> Generate(int32_t count, bool doValidation) override {
        return doValidation && !isAvailable ? nullptr : RewardStrategy::Generate(count, false);
    }

    RewardModels *granted = nullptr;
    bool isAvailable = true;
    Action afterApply;
};

// Adds a reward service to the container, at first without any strategies.
class TestRewards {
public:
    TestRewards() { Services::Container().BindInstance<IRewardService>(service); }
    IRewardService *operator->() const { return service.get(); }

    template <typename Strategy = TestReward>
    Strategy &Add(const std::string &key, const std::string &icon = {}) {
        const std::shared_ptr<Strategy> strategy = CreateAsset<Strategy>();
        if constexpr (std::same_as<Strategy, TestReward>)
            strategy->granted = &granted;
        Keep(strategy, key, icon);
        return *strategy;
    }
    // Adds a strategy by the full name of its class.
    IRewardStrategy &AddNamed(std::string_view className, const std::string &key) {
        const std::shared_ptr<RewardStrategy> strategy =
            Owned<RewardStrategy>(Type::Find(className)->New<RewardStrategy>());
        Keep(strategy, key);
        return *strategy;
    }
    // Adds a payout table from JSON in the format of the live configuration. Unknown keys in it become plain rewards,
    // except for keys of one letter: these name other tables.
    template <typename Table>
    Table &AddTable(const std::string &key, std::string_view json) {
        const std::shared_ptr<Table> table = CreateAsset<Table>();
        table->FromObject(Dictionary{{"Key", key}});
        table->FromObject(Json::Parse(json));
        service->Replace(table->Key(), table);
        for (const RewardModel &entry : table->Payouts()) {
            if (entry.Key.size() > 1)
                AddMissing(entry.Key);
        }
        return *table;
    }
    // Adds a plain reward if there is none with this key.
    void AddMissing(const std::string &key) {
        if (service->GetRewards([&](IRewardStrategy &strategy) { return strategy.Key() == key; }).empty())
            Add(key);
    }
    std::string TakeGranted() { return TextOf(std::exchange(granted, {})); }
    // The text that TakeGranted() will return once all these rewards have been granted.
    std::string Promised(RewardModels rewards) const {
        std::erase_if(rewards, [this](const RewardModel &reward) {
            return service
                ->GetRewards([&](IRewardStrategy &strategy) {
                    return strategy.Key() == reward.Key && dynamic_cast<TestReward *>(&strategy);
                })
                .empty();
        });
        return TextOf(rewards);
    }

private:
    void Keep(const std::shared_ptr<RewardStrategy> &strategy, const std::string &key, const std::string &icon = {}) {
        struct Keyed : RewardStrategy {
            using RewardStrategy::assets, RewardStrategy::key;
        };
        (*strategy).*&Keyed::key = key;
        (*strategy).*&Keyed::assets = {{"icon", WeakReference(icon)}};
        service->Add(strategy);
    }

    const std::shared_ptr<RewardService> service =
        std::make_shared<RewardService>(Services::GetLogger<RewardService>(), RewardService::Config());
    RewardModels granted;
};

}
