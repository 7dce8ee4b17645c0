/*
 * Translates between the event's colours and the numbers by which saved patterns refer to them,
 * and binds the event's settings to their structs. A colour's number is its position in the
 * palette's list, counted from 1, and not its enum value. The list of distinct colours is derived
 * from the palette on first use and kept.
 */
#include "Game/LiveEvents/Cupcakes/ColorScrambleGemData.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using enum ColorScrambleGemColorId;

// Saved colours are numbers of four bits, in which 0 means none, so there can't be more.
static constexpr size_t mostPaletteColors = 15;

// Runs its body once, on the first call of any public lookup. It is const because it fills only
// mutable members.
void ColorScramblePaletteComponent::Build() const {
    if (std::exchange(isBuilt, true))
        return;
    // The raw list is measured, with repeats and `none`, because each position uses up a number.
    // The error is only logged, and the extra colours stay in the list.
    if (colorIds.size() > mostPaletteColors)
        Norvex::Services::GetLogger<ColorScramblePaletteComponent>().Error("More than {0} colors have been added",
                                                                           mostPaletteColors);
    // A list of red, none, red, blue gives the colours red, blue.
    for (const ColorId id : colorIds)
        if (id != none && std::ranges::count(colors, id) == 0)
            colors.push_back(id);
}

const std::vector<ColorScrambleGemColorId> &ColorScramblePaletteComponent::Colors() const {
    Build();
    return colors;
}

ColorScrambleGemColorId ColorScramblePaletteComponent::ColorNumberToId(uint32_t number) const {
    Build();
    // In the list red, none, red, blue the numbers 1 and 3 both give red, so a pattern saved with
    // either can be read. 0 and 5 give `none`.
    return number >= 1 && number <= colorIds.size() ? colorIds[number - 1] : none;
}

uint32_t ColorScramblePaletteComponent::ColorIdToNumber(ColorId id) const {
    Build();
    // Searches from the end, so the distance to rend is the position from 1. In red, none, red,
    // blue the search for red stops at the second step, and 4 - 1 gives 3. A colour that isn't
    // found leaves `last` at rend, which gives 0.
    const auto last = std::ranges::find(colorIds.rbegin(), colorIds.rend(), id);
    // `none` needs its own test, since the list may contain it and it would then get a number.
    return id == none ? 0 : uint32_t(colorIds.rend() - last);
}

bool ColorScrambleGemCustomData::IsStarred(const ColorScrambleStage &stage) const {
    const auto difficulty = Difficulties.find(stage.difficulty);
    // Either flag is enough, so a stage can't take away the star of its difficulty. A difficulty
    // name that isn't in the settings adds no star.
    return stage.starred || (difficulty != Difficulties.end() && difficulty->second.starred);
}

void ColorScrambleStage::Describe(TypeDescription<ColorScrambleStage> type) {
    using Self = ColorScrambleStage;
    type.Field<&Self::ManualPattern>("manualPattern")
        .Field<&Self::ManualRewards>("manualRewards")
        .Field<&Self::difficulty>("difficulty")
        .Field<&Self::starred>("starred");
}
void ColorScrambleDifficulty::Describe(TypeDescription<ColorScrambleDifficulty> type) {
    using Self = ColorScrambleDifficulty;
    type.Field<&Self::MinPatternLength>("minPatternLength")
        .Field<&Self::MaxPatternLength>("maxPatternLength")
        .Field<&Self::MinUniqueColors>("minUniqueColors")
        .Field<&Self::MaxUniqueColors>("maxUniqueColors")
        .Field<&Self::RewardPool>("rewardPool")
        .Field<&Self::starred>("starred");
}
void ColorScrambleGemCustomData::Describe(TypeDescription<ColorScrambleGemCustomData> type) {
    using Self = ColorScrambleGemCustomData;
    using Names = ColorScrambleGemConstants;
    type.Field<&Self::Stages>(Names::STAGES)
        .Field<&Self::Difficulties>(Names::DIFFICULTIES)
        .Field<&Self::RepeatPatternsEnabled>(Names::REPEAT_PATTERNS_ENABLED)
        .Field<&Self::TokensPerWin>(Names::TOKENS_PER_WIN)
        .Field<&Self::FTUETokens>(Names::FTUE_TOKENS)
        .Field<&Self::FTUEEnabled>(Names::FTUE_ENABLED)
        .Field<&Self::LastChanceEnabled>(Names::LAST_CHANCE_ENABLED)
        .Field<&Self::LastChancePopupEnabled>(Names::LAST_CHANCE_POPUP_ENABLED)
        .Field<&Self::LastChancePopupAdEnabled>(Names::LAST_CHANCE_POPUP_AD_ENABLED)
        .Field<&Self::LastChancePopupMaxTokenPercentLeft>(Names::LAST_CHANCE_POPUP_MAX_TOKEN_PERCENT_LEFT)
        .Field<&Self::CoinCostPerToken>(Names::COIN_COST_PER_TOKEN);
}
void ColorScramblePaletteComponent::Describe(TypeDescription<ColorScramblePaletteComponent> type) {
    // Only the list itself is described. The distinct colours and isBuilt are derived from it.
    type.Base<DataAsset>().Fields<&ColorScramblePaletteComponent::colorIds>();
}
// The texts are the colours' names in data. The enum values play no part in saved patterns: in a
// palette of blue, red, blue has the number 1 although its enum value is 4.
DESCRIBED_ENUM(ColorScrambleGemColorId, "Tarrowby.ColorScrambleGemColorId", {"none", none}, {"red", red},
               {"orange", orange}, {"yellow", yellow}, {"blue", blue}, {"purple", purple}, {"pink", pink},
               {"white", white})
DESCRIBED_TYPE(ColorScramblePaletteComponent, "Tarrowby.ColorScramblePaletteComponent")

}
