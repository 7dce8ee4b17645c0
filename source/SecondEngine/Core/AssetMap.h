#pragma once

#include "Foundation/Target.h"

#include <unordered_map>

namespace PuzzleGame {

// What designers set for some assets, such as a pattern for each combo. It has no order.
template <typename Asset, typename T>
using AssetMap = std::unordered_map<Ref<Asset>, T, typename Ref<Asset>::Identity, typename Ref<Asset>::Identity>;

}
