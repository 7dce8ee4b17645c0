#pragma once

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Mechanic.h"

#include <map>

namespace MatchGame {

struct RuntimeColorWeightSettings : MechanicSettings {
    // Where to look for baked colours, which the level can't do without. These are flags.
    enum class BakedColorCheckFlags : int32_t { None = 0, Goals = 1, Board = 2, Spawner = 4 };
    // A kind of block to ignore in some of the searches for colours that the level needs: those in checkTypeFlags.
    struct InvalidBlockInfo {
        Ref<BlockDefinition> block;
        BakedColorCheckFlags checkTypeFlags = BakedColorCheckFlags::None;
        static void Describe(TypeDescription<InvalidBlockInfo> type);
    };

    BakedColorCheckFlags bakedColorChecksPerformed = BakedColorCheckFlags::None;
    // The least (x) and the greatest (y) number of colours with full weight, such as 4 in the colour ratio "4.50". A
    // ratio's fractions add further colours, but only up to y in all.
    Vector2Int wholeColorRange{1, 6};
    // Fractions in colour ratios, such as 50/100 in "4.50". x: the smallest numerator allowed. y: the denominator,
    // unless the level sets its own.
    Vector2Int fractionalColorRange{0, 100};
    // The colour ratios that replace baseColorRatio and dcwColorRatio if either of them can't be read. x: the number of
    // colours with full weight. y: the weight of one further colour, such as 5 for 5/100 of the full weight.
    Vector2Int fallbackBaseColors{5, 0};
    Vector2Int fallbackDCWColors{4, 5};
    // The weight of the colour that is added if a ratio has fewer colours than the level needs. x: in percent of the
    // full weight, for ratios such as "4" (four colours with full weight). y: in percent of the last colour's weight,
    // for those such as "4.5" (a fifth colour with half the weight).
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

// Weighs the board's colours when the level starts, by one ratio for the ordinary weights and one for the dynamic ones.
// The ratio "4.50" gives four colours the full weight, and a fifth 50/100 of it; a level can set another denominator.
// Colours that the level can't do without get their weights first, then those that were designed with the greatest
// weight.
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
