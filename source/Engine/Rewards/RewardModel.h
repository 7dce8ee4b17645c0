#pragma once

#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <string>

namespace Norvex {

// So many of one thing.
struct RewardModel {
    std::string Key;
    int32_t Quantity = 0;
    // What only this kind of reward understands.
    Dictionary Data;

    static void Describe(TypeDescription<RewardModel> type);
};

}
