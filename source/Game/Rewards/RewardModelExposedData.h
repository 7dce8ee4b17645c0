#pragma once

#include "Engine/Rewards/RewardInfo.h"

namespace Tarrowby {

// A reward in a designer's asset, whose data is a list of texts:
//
//     {"key": "PlayerFrame", "quantity": 1, "pairs": [{"key": "id", "value": "gold"}]}
struct RewardModelExposedData : Norvex::RewardModel {
    struct Pair {
        std::string key;
        std::string value;
    };

    std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }
    // The pairs are what is written, so there is nothing to prepare.
    void OnBeforeSerialize() const {}
    // Builds the data from the pairs. A repeated key gets "(1)" appended.
    void OnAfterDeserialize();

    static RewardModelExposedData FromValue(const Value &value);
    Value ToValue() const;

    std::vector<Pair> pairs;
};

struct RewardModelExposedDataFromQuest final : RewardModelExposedData {
    std::shared_ptr<RewardModel> Clone() const override { return CloneAs(*this); }
    // Sets Key and Quantity, but not Data.
    void FromPrizeInfo(const Norvex::RewardInfoData &reward);

    static RewardModelExposedDataFromQuest FromValue(const Value &value);
};

}
