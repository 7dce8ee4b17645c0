#include "Engine/Rewards/RewardModel.h"

#include "Foundation/Describe.h"

namespace Norvex {

void RewardModel::Describe(TypeDescription<RewardModel> type) {
    type.Field<&RewardModel::Key>("Key").Field<&RewardModel::Quantity>("Quantity").Field<&RewardModel::Data>("Data");
}

}
