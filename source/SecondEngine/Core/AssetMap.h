#pragma once

#include "Foundation/Target.h"

#include <unordered_map>

namespace PuzzleGame {

// A map from assets to what designers set for them, such as a pattern for each combo. It has no order.
template <typename Asset, typename T>
using AssetMap = std::unordered_map<Ref<Asset>, T, typename Ref<Asset>::Identity, typename Ref<Asset>::Identity>;

}
