#pragma once

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Mechanic.h"

#include <map>

namespace MatchGame {

struct RuntimeColorWeightSettings : MechanicSettings {
    // Where to look for baked colours, which the level can't do without. These are flags.
    enum class BakedColorCheckFlags : int32_t { None = 0, Goals = 1, Board = 2, Spawner = 4 };
    // A kind of block to ignore in the search for colours that the level needs. checkTypeFlags says in which places.
    struct InvalidBlockInfo {
        Ref<BlockDefinition> block;
        BakedColorCheckFlags checkTypeFlags = BakedColorCheckFlags::None;
        static void Describe(TypeDescription<InvalidBlockInfo> type);
    };

    BakedColorCheckFlags bakedColorChecksPerformed = BakedColorCheckFlags::None;
    // How many colours a colour ratio may give full weight, such as 4 in "4.50": from x to y. y also limits the ratio's
    // colours as a whole, including those with less weight.
    Vector2Int wholeColorRange{1, 6};
    // Fractions in colour ratios, such as 50/100 in "4.50". x: the smallest numerator allowed. y: the denominator,
    // unless the level sets its own.
    Vector2Int fractionalColorRange{0, 100};
    // The colour ratios that replace baseColorRatio and dcwColorRatio if either of them can't be read. x: the number of
    // colours with full weight. y: the weight of one further colour, such as 5 for 5/100 of the full weight.
    Vector2Int fallbackBaseColors{5, 0};
    Vector2Int fallbackDCWColors{4, 5};
    // The weight of the colour that is added if a level needs more colours than its colour ratio has. It is a
    // percentage of the last colour's weight: x for ratios such as "4", y for ratios such as "4.50".
    Vector2Int increaseColorsPercentage{30, 50};
    std::vector<InvalidBlockInfo> invalidBlocks;
    // Colours that never count as "baked" (needed by the level), even if its goals ask for them.
    Ref<ColorSet> nonBakedColors;
    static void Describe(TypeDescription<RuntimeColorWeightSettings> type);
};

struct RuntimeColorWeightState {
    // What the colours were weighted by; nullopt while their weights are as designed.
    std::optional<RuntimeColorInfo> appliedColorInfo;
};

// When the level starts, sets how often each colour appears, by ratios such as "4.50": four colours get the full
// weight, and a fifth gets half of it. Colours that the level needs are chosen first, then those that designers gave
// the greatest weight.
class RuntimeColorWeight final : public MechanicOf<RuntimeColorWeightSettings, RuntimeColorWeightState>,
                                 public IRuntimeColorWeight {
public:
    using Errors = std::vector<std::string>;
    struct Weights {
        int32_t base = 0;
        int32_t dcw = 0;
    };
    // Weights by colour. Colours without any weight are missing.
    using WeightTable = std::map<int32_t, Weights>;

    using MechanicOf::MechanicOf;
    void Initialize() override;
    // Applies the ratios again, as other mechanics may have changed them.
    void Finalize(Queue &queue) override { ApplyColorInfo(); }
    bool Apply(Queue &queue) override { return false; }
    std::string TuningDetails() const override;

    bool ValidateColorRatios(const RuntimeColorInfo &colorInfo, bool strict) const override {
        return ValidateColorRatios(colorInfo, strict, nullptr);
    }

    // Tools can use these without a simulator. Problems are added to errors, unless that is null.
    bool ValidateColorRatios(const RuntimeColorInfo &colorInfo, bool strict, Errors *errors) const;
    // Returns the colours' weights. If board isn't null, colours that the level can't do without are preferred.
    WeightTable GetColorTableWeights(const BlockModelFactoryDefinition *colorFactory, const RuntimeColorInfo &colorInfo,
                                     BoardModel *board, const BlockGoalSet *goals, Errors *errors) const;

private:
    // The number of colours with full weight, then the weight of each further colour. With a precision of 100, "4.5"
    // gives {4, 50}: four colours, and a fifth with half the weight.
    using ColorRatio = std::vector<int32_t>;

    void ApplyColorInfo();
    const BoardServices &Services() const;
    int32_t PrecisionOf(const RuntimeColorInfo &colorInfo) const;
    std::optional<ColorRatio> ParseColor(const std::string &text, int32_t precision) const;
    bool ValidateColors(const ColorRatio &ratio, int32_t precision) const;
    void TryIncreaseColorCount(const std::string &context, size_t bakedCount, ColorRatio &ratio, int32_t precision,
                               Errors *errors) const;
    std::vector<int32_t> ConvertColorRatioToWeights(const ColorRatio &ratio, int32_t precision) const;
};

}
