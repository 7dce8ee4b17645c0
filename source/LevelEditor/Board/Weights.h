#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace MatchGame {
class BlockModelFactoryDefinition;
}

// Weights are shown as decimals, but stored as whole ten-thousandths: 10000 is "1.0000".
namespace LevelEditor::Weights {

inline constexpr int32_t FLOAT_CONVERSION_DIVISOR = 10000;

std::string ToText(int32_t weight);
// Reads a weight from its text, and rounds halves to even. Empty if the text is no such number.
std::optional<int32_t> Parse(std::string_view text);
// The percentage of the whole, as "33.33"; "0" if the whole is 0.
std::string PercentText(float part, float whole, int places = 2);

// The sums of the weights of all enabled entries. A spawner whose weights don't reach maxWeight takes the remaining
// blocks from another factory.
struct Totals {
    int64_t weight = 0;
    int64_t dynamicWeight = 0;
    int32_t maxWeight = 0;
};
// Returns the factory's totals, or nullopt if it has no weights.
std::optional<Totals> TotalsOf(const MatchGame::BlockModelFactoryDefinition *factory);

}
