#include "Engine/Rewards/RewardModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

void RewardModel::FromObject(const Value &value) {
    const ConfigReader reader(value);
    reader.Read("key", Key).Read("quantity", Quantity);
    if (const Value *data = reader.Find("data"); data && data->IsDictionary())
        Data = data->Clone().AsDictionary();
}

std::string RewardModel::ToString() const { return Format("{0}: {1}", Key, Quantity); }

void RewardModel::Describe(TypeDescription<RewardModel> type) {
    type.Field<&RewardModel::Key>("key").Field<&RewardModel::Quantity>("quantity").Field<&RewardModel::Data>("data");
}

}
