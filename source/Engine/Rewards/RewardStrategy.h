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

// Implemented by strategies whose reward isn't always available, such as the token of an event.
class IValidateable {
public:
    virtual ~IValidateable() = default;
    virtual bool Validate(const std::string &context = {}) = 0;
};

// Grants and describes one kind of reward, such as coins.
class IRewardStrategy {
public:
    virtual ~IRewardStrategy() = default;

    virtual const std::string &Key() const = 0;
    virtual const std::string &DisplayNameKey() const = 0;
    virtual const std::vector<RewardAsset> &Assets() const = 0;

    // Grants the reward and sends an event about it, or appends the reward to fallbackList, so that the service finds a
    // substitute. The source may be null.
    virtual void Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) = 0;
    virtual void Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) = 0;
    // Returns the reward without granting it; with doValidation, null if it isn't available now.
    virtual std::shared_ptr<RewardModel> Generate(int32_t count, bool doValidation) = 0;

    // Returns an empty reference if there is no such asset.
    virtual WeakReference GetAsset(std::string_view assetKey) const = 0;
    virtual WeakReference GetAssetFromModel(const RewardModel *model, std::string_view assetKey) const = 0;
};

// The asset with which designers give a reward key its behaviour, name and pictures. The service works with copies, so
// strategies must be compared by key.
class RewardStrategy : public DataAsset, public IRewardStrategy {
public:
    ~RewardStrategy() override;

    const std::string &Key() const override { return key; }
    const std::string &DisplayNameKey() const override { return displayNameKey; }
    const std::vector<RewardAsset> &Assets() const override { return assets; }

    // Calls the other Apply with the model's quantity.
    void Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) override;
    using IRewardStrategy::Apply;
    std::shared_ptr<RewardModel> Generate(int32_t count, bool doValidation) override;

    WeakReference GetAsset(std::string_view assetKey) const override;
    WeakReference GetAssetFromModel(const RewardModel *model, std::string_view assetKey) const override;

    static void Describe(TypeDescription<RewardStrategy> type);

protected:
    // Returns the first asset of this key, or null.
    static const RewardAsset *FindAsset(const std::vector<RewardAsset> &list, std::string_view assetKey);
    // Logs the missing asset, and returns an empty reference.
    static WeakReference MissingAsset(std::string_view assetKey);

    std::string key;
    std::string displayNameKey;
    std::vector<RewardAsset> assets;
};

}
