#pragma once

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Mechanic.h"

#include <map>

namespace MatchGame {

struct RuntimeColorWeightSettings : MechanicSettings {
    // Where to look for baked colours, which the level can't do without. These are flags.
    enum class BakedColorCheckFlags : int32_t { None = 0, Goals = 1, Board = 2, Spawner = 4 };
    // A kind of block whose colours don't count for some of the checks.
    struct InvalidBlockInfo {
        Ref<BlockDefinition> block;
        BakedColorCheckFlags checkTypeFlags = BakedColorCheckFlags::None;
        static void Describe(TypeDescription<InvalidBlockInfo> type);
    };

    BakedColorCheckFlags bakedColorChecksPerformed = BakedColorCheckFlags::None;
    // How many whole colours a ratio may ask for. No more colours than the maximum get a weight.
    Vector2Int wholeColorRange{1, 6};
    // The smallest fraction of a colour, and how many fractions make a whole colour if the level doesn't say.
    Vector2Int fractionalColorRange{0, 100};
    // The number of whole colours and a fraction, for ratios that can't be read.
    Vector2Int fallbackBaseColors{5, 0};
    Vector2Int fallbackDCWColors{4, 5};
    // If a ratio has too few colours for the baked ones, a colour with a small weight is added: x percent of a whole
    // colour, or y percent of the ratio's last fraction if it has one.
    Vector2Int increaseColorsPercentage{30, 50};
    std::vector<InvalidBlockInfo> invalidBlocks;
    // Colours that never count as baked.
    Ref<ColorSet> nonBakedColors;
    static void Describe(TypeDescription<RuntimeColorWeightSettings> type);
};

struct RuntimeColorWeightState {
    // What the colours were weighted by; nullopt while their weights are as designed.
    std::optional<RuntimeColorInfo> appliedColorInfo;
};

// Weighs the board's colours by two ratios when the level starts, one for the ordinary weights and one for the dynamic
// ones. With a precision of 100, "4.5" stands for four colours and a fifth that comes half as often. Baked colours come
// first, then those that were designed with the greatest weight.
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
    // If board is null, there are no baked colours.
    WeightTable GetColorTableWeights(const BlockModelFactoryDefinition *colorFactory, const RuntimeColorInfo &colorInfo,
                                     BoardModel *board, const BlockGoalSet *goals, Errors *errors) const;

private:
    // The number of whole colours, then the fraction of each further one.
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
