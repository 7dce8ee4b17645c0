#pragma once

#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Rewards/RewardService.h"
#include "Foundation/Json.h"

namespace Norvex {

// "Coins: 5, Spoon: 1"
inline std::string TextOf(const RewardModels &rewards) {
    std::string text;
    for (const RewardModel &reward : rewards)
        text += (text.empty() ? "" : ", ") + reward.ToString();
    return text;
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

// Writes down what it grants. While it is not available, it hands the reward back.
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

// A reward service in the container, at first without any strategies.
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
    // By the full name of its class.
    IRewardStrategy &AddNamed(std::string_view className, const std::string &key) {
        const std::shared_ptr<RewardStrategy> strategy =
            Owned<RewardStrategy>(Type::Find(className)->New<RewardStrategy>());
        Keep(strategy, key);
        return *strategy;
    }
    // As the live configuration writes it. Keys that it is the first to name become plain rewards, unless they are a
    // single capital.
    template <typename Table>
    Table &AddTable(const std::string &key, std::string_view json) {
        const std::shared_ptr<Table> table = CreateAsset<Table>();
        table->FromObject(Dictionary{{"Key", key}});
        table->FromObject(Json::Parse(json));
        service->Replace(table->Key(), table);
        for (const RewardModel &entry : table->Payouts()) {
            const auto isIt = [&](IRewardStrategy &strategy) { return strategy.Key() == entry.Key; };
            if (entry.Key.size() > 1 && service->GetRewards(isIt).empty())
                Add(entry.Key);
        }
        return *table;
    }
    std::string TakeGranted() { return TextOf(std::exchange(granted, {})); }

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
