#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace MatchGame {
class BlockModelFactoryDefinition;
}

// Weights are shown as decimals and kept as ten-thousandths of them: 10000 is "1.0000".
namespace LevelEditor::Weights {

inline constexpr int32_t FLOAT_CONVERSION_DIVISOR = 10000;

std::string ToText(int32_t weight);
// Halves go to the even neighbour. None for what is no such number.
std::optional<int32_t> Parse(std::string_view text);
// Of a whole, as "33.33"; "0" where there is none.
std::string PercentText(float part, float whole, int places = 2);

// Of all entries that are switched on. A spawner draws from its maximum where they don't reach it.
struct Totals {
    int64_t weight = 0;
    int64_t dynamicWeight = 0;
    int32_t maxWeight = 0;
};
// None for factories without weights.
std::optional<Totals> TotalsOf(const MatchGame::BlockModelFactoryDefinition *factory);

}
