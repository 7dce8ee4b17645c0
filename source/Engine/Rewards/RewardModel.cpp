/*
 * Reads and describes a plain reward, choosing the name of each field separately, so that {"key":
 * "Coins", "amount": 50} gives 50 Coins.
 */
#include "Engine/Rewards/RewardModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

void RewardModel::FromObject(const Value &value) {
    const ConfigReader reader(value);
    // The backend's names of the fields are accepted, too.
    reader.Read(reader.Find("key") ? "key" : "type", Key)
        .Read(reader.Find("quantity") ? "quantity" : "amount", Quantity);
    // Cloned, so that the reward doesn't share its dictionary with the configuration. Data of
    // another kind is ignored.
    if (const Value *data = reader.Find("data"); data && data->IsDictionary())
        Data = data->Clone().AsDictionary();
}

std::string RewardModel::ToString() const { return Format("{0}: {1}", Key, Quantity); }

void RewardModel::Describe(TypeDescription<RewardModel> type) {
    type.Field<&RewardModel::Key>("key").Field<&RewardModel::Quantity>("quantity").Field<&RewardModel::Data>("data");
}

}
