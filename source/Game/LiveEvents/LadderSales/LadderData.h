#pragma once

#include "Engine/Rewards/RewardModel.h"

#include <memory>
#include <vector>

// The bundles of a ladder sale, read from the configuration of its quest.
namespace Tarrowby {

// Initial ladders are sold once, repeated ones again and again. Each manual ladder has a fixed place in the sale (see
// ManualLadderData).
enum class LadderType : int32_t { Initial, Repeated, Manual };
// What a bundle costs: nothing, coins, or money.
enum class LadderTierItemCategory : int32_t { Free, SoftStoreItem, HardStoreItem };

// A bundle: {"itemCategory": "SoftStoreItem", "storeItemId": "ID", "rewards": [{"key": "Coins", "quantity": 50}]}
class LadderTierData final : public Norvex::IFromObject {
public:
    int32_t Index() const { return index; }
    void SetIndex(int32_t value) { index = value; }
    Tarrowby::LadderType LadderType() const { return ladderType; }
    void SetLadderType(Tarrowby::LadderType value) { ladderType = value; }
    LadderTierItemCategory ItemCategory() const { return itemCategory; }
    // The store item that has the bundle's price.
    const std::string &StoreItemId() const { return storeItemId; }
    const Norvex::RewardModels &Rewards() const { return rewards; }

    void FromObject(const Value &value) override;

private:
    int32_t index = 0;
    Tarrowby::LadderType ladderType = LadderType::Initial;
    LadderTierItemCategory itemCategory = LadderTierItemCategory::Free;
    std::string storeItemId;
    Norvex::RewardModels rewards;
};

// A ladder of bundles: {"ladderType": "Initial", "ladderTiers": {"0": TIER, "1": TIER}}
class LadderData : public Norvex::IFromObject {
public:
    using Tier = std::shared_ptr<const LadderTierData>;

    // Sorted by index.
    std::vector<Tier> LadderTiers;

    int32_t Count() const { return int32_t(LadderTiers.size()); }
    void FromObject(const Value &value) override;

    // Reads the name of a type, in small or capital letters, or its number. Returns nullopt for anything else.
    static std::optional<int32_t> ParseLadderType(const Value &value);
};

// A ladder whose configuration also has a "startIndex": the index of its first bundle in the whole sale.
class ManualLadderData final : public LadderData {
public:
    int32_t StartIndex = 0;

    int32_t EndIndex() const { return StartIndex + Count() - 1; }
    void FromObject(const Value &value) override;
};

}
