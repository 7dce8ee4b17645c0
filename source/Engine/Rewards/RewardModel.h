#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include <string>
#include <vector>

namespace Norvex {

// A quantity of one kind of reward: {"key": "Coins", "quantity": 50}. A plain copy shares the data, a clone does not.
struct RewardModel : IFromObject {
    RewardModel() = default;
    RewardModel(std::string key, int32_t quantity, Dictionary data = nullptr)
        : Key(std::move(key)), Quantity(quantity), Data(std::move(data)) {}

    // Each subclass must override this, so that its copies have its class.
    virtual std::shared_ptr<RewardModel> Clone() const { return CloneAs(*this); }
    // Changes only the fields that the value has.
    void FromObject(const Value &value) override;
    virtual std::string ToString() const;
    const Value *FindData(std::string_view name) const { return Data ? Data.Find(name) : nullptr; }

    static void Describe(TypeDescription<RewardModel> type);

    std::string Key;
    int32_t Quantity = 0;
    // Additional data for this kind of reward. May be null.
    Dictionary Data = nullptr;

protected:
    template <typename Model>
    static std::shared_ptr<RewardModel> CloneAs(const Model &model) {
        const auto clone = std::make_shared<Model>(model);
        clone->Data = Value(model.Data).Clone().AsDictionary();
        return clone;
    }
};

using RewardModels = std::vector<RewardModel>;

}
