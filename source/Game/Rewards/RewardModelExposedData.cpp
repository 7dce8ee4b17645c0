/*
 * Converts rewards between their stored form, a list of pairs, and the Data dictionary. Reading
 * fills the pairs first and then builds Data from them. Writing uses only the pairs, so a change
 * to Data alone is not written.
 */
#include "Game/Rewards/RewardModelExposedData.h"

#include "CommonSdk/Data/Data.h"

namespace Tarrowby {

template <typename Model>
static Model ReadExposedReward(const Value &value) {
    using Tree = Kelvane::CommonSdk::Data;
    Model model;
    model.FromObject(value);
    for (const Value &pair : Tree::Opt<List>(value, "pairs", {}))
        model.pairs.push_back({Tree::Opt<std::string>(pair, "key", ""), Tree::Opt<std::string>(pair, "value", "")});
    model.OnAfterDeserialize();
    return model;
}

void RewardModelExposedData::OnAfterDeserialize() {
    // A reward with neither data nor pairs keeps its null Data.
    if (Data || !pairs.empty())
        Data = Dictionary();
    for (Pair &pair : pairs) {
        // The pair itself is renamed, so ToValue writes the new key as well: two pairs "id" become
        // "id" and "id(1)".
        if (Data.Has(pair.key))
            pair.key += "(1)";
        Data.Set(pair.key, pair.value);
    }
}

RewardModelExposedData RewardModelExposedData::FromValue(const Value &value) {
    return ReadExposedReward<RewardModelExposedData>(value);
}

Value RewardModelExposedData::ToValue() const {
    OnBeforeSerialize();
    const List list;
    for (const Pair &pair : pairs)
        list.Add(Dictionary{{"key", pair.key}, {"value", pair.value}});
    return Dictionary{{"key", Key}, {"quantity", Quantity}, {"pairs", list}};
}

void RewardModelExposedDataFromQuest::FromPrizeInfo(const Norvex::RewardInfoData &reward) {
    Key = reward.Type();
    Quantity = reward.Amount();
}

RewardModelExposedDataFromQuest RewardModelExposedDataFromQuest::FromValue(const Value &value) {
    return ReadExposedReward<RewardModelExposedDataFromQuest>(value);
}

}
