#pragma once

#include "Engine/Rewards/RewardSource.h"
#include "Foundation/Asset.h"

namespace Norvex {

// A picture of a reward, by a name such as "icon".
struct RewardAsset {
    std::string Key;
    WeakReference Value;

    static void Describe(TypeDescription<RewardAsset> type);
};

// For a strategy whose reward cannot always be had, such as the token of an event.
class IValidateable {
public:
    virtual ~IValidateable() = default;
    virtual bool Validate(const std::string &context = {}) = 0;
};

// How the rewards of one key behave.
class IRewardStrategy {
public:
    virtual ~IRewardStrategy() = default;

    virtual const std::string &Key() const = 0;
    virtual const std::string &DisplayNameKey() const = 0;
    virtual const std::vector<RewardAsset> &Assets() const = 0;

    // It grants and announces the reward, or appends it to the list, for the service to find a substitute. The source
    // may be none.
    virtual void Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) = 0;
    virtual void Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) = 0;
    // The reward, without granting it. With validation none where it cannot be had now.
    virtual std::shared_ptr<RewardModel> Generate(int32_t count, bool doValidation) = 0;

    // Empty where it has none.
    virtual WeakReference GetAsset(std::string_view assetKey) const = 0;
    virtual WeakReference GetAssetFromModel(const RewardModel *model, std::string_view assetKey) const = 0;
};

// The asset with which designers bind a reward key to a behaviour, a name and pictures. The service works with copies:
// compare strategies by key.
class RewardStrategy : public DataAsset, public IRewardStrategy {
public:
    ~RewardStrategy() override;

    const std::string &Key() const override { return key; }
    const std::string &DisplayNameKey() const override { return displayNameKey; }
    const std::vector<RewardAsset> &Assets() const override { return assets; }

    // As the other form does with its quantity.
    void Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) override;
    using IRewardStrategy::Apply;
    std::shared_ptr<RewardModel> Generate(int32_t count, bool doValidation) override;

    WeakReference GetAsset(std::string_view assetKey) const override;
    WeakReference GetAssetFromModel(const RewardModel *model, std::string_view assetKey) const override;

    static void Describe(TypeDescription<RewardStrategy> type);

protected:
    // The first of that key, or none.
    static const RewardAsset *FindAsset(const std::vector<RewardAsset> &list, std::string_view assetKey);
    // Logs that there is none.
    static WeakReference MissingAsset(std::string_view assetKey);

    std::string key;
    std::string displayNameKey;
    std::vector<RewardAsset> assets;
};

}
