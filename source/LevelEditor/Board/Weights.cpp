/*
 * Converts weights between ten-thousandths and decimal text, and adds them up for spawner and
 * random factories. TotalsOf yields sums that PercentText can turn into shares.
 */
#include "LevelEditor/Board/Weights.h"

#include "Foundation/Numbers.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"

#include <algorithm>
#include <cmath>

namespace LevelEditor::Weights {

using namespace MatchGame;

std::string ToText(int32_t weight) {
    return PexlarUtils::FormatDecimalString(float(weight) / float(FLOAT_CONVERSION_DIVISOR), 4);
}

std::optional<int32_t> Parse(std::string_view text) {
    const std::optional<float> number = TryParse<float>(text);
    if (!number)
        return std::nullopt;
    const float weight = std::nearbyint(*number * float(FLOAT_CONVERSION_DIVISOR));
    // 2147483648 is exact as a float but INT32_MAX isn't, so the upper bound is exclusive. NaN
    // fails both comparisons and gives nullopt too.
    constexpr float limit = 2147483648.0f;
    return weight >= -limit && weight < limit ? std::optional(int32_t(weight)) : std::nullopt;
}

// A negative part counts as 0. A part of 1 in a whole of 4 gives 25.
std::string PercentText(float part, float whole, int places) {
    return whole > 0 ? PexlarUtils::FormatDecimalString(std::max(part, 0.0f) / whole * 100, places) : "0";
}

std::optional<Totals> TotalsOf(const BlockModelFactoryDefinition *factory) {
    const auto *const spawner = dynamic_cast<const BlockModelFactoryDefinitionOf<SpawnerBlockModelFactory> *>(factory);
    const auto *const random = dynamic_cast<const BlockModelFactoryDefinitionOf<RandomBlockModelFactory> *>(factory);
    if (!spawner && !random)
        return std::nullopt;
    Totals totals;
    // A random factory has no maxWeight here, so its total reports 0.
    totals.maxWeight = spawner ? spawner->prototype.maxWeight : 0;
    for (const auto &entry : spawner ? spawner->prototype.blocks : random->prototype.blocks) {
        if (!entry.block.enabled)
            continue;
        // Negative weights add nothing, whereas dynamic weights are added with their sign.
        totals.weight += std::max(entry.weight, 0);
        totals.dynamicWeight += entry.dynamicWeight;
    }
    return totals;
}

}
