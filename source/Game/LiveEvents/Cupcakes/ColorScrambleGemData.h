#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"

#include <map>

namespace Tarrowby {

// The cupcakes, as settings and analytics call them.
enum class ColorScrambleGemColorId : int32_t { none, red, orange, yellow, blue, purple, pink, white };

// The names of the settings.
struct ColorScrambleGemConstants {
    static constexpr std::string_view STAGES = "stages";
    static constexpr std::string_view DIFFICULTIES = "difficulties";
    static constexpr std::string_view REPEAT_PATTERNS_ENABLED = "repeatPatternsEnabled";
    static constexpr std::string_view TOKENS_PER_WIN = "tokensPerWin";
    static constexpr std::string_view FTUE_TOKENS = "ftueTokens";
    static constexpr std::string_view FTUE_ENABLED = "ftueEnabled";
    static constexpr std::string_view LAST_CHANCE_ENABLED = "lastChanceEnabled";
    static constexpr std::string_view LAST_CHANCE_POPUP_ENABLED = "lastChancePopupEnabled";
    static constexpr std::string_view LAST_CHANCE_POPUP_AD_ENABLED = "lastChancePopupAdEnabled";
    static constexpr std::string_view LAST_CHANCE_POPUP_MAX_TOKEN_PERCENT_LEFT = "lastChancePopupMaxTokenPercentLeft";
    static constexpr std::string_view COIN_COST_PER_TOKEN = "coinCostPerToken";
    // Of a bonus window.
    static constexpr std::string_view TOKENS_PER_WIN_ANY_ATTEMPT = "tokensPerWinAnyAttempt";
    static constexpr std::string_view TOKENS_PER_WIN_FIRST_ATTEMPT = "tokensPerWinFirstAttempt";
};

// One pattern to find. What is set by hand goes before what its difficulty says.
struct ColorScrambleStage {
    std::vector<std::string> ManualPattern;
    std::vector<Norvex::RewardModel> ManualRewards;
    std::string difficulty;
    // It has a star on the progress bar.
    bool starred = false;

    static void Describe(TypeDescription<ColorScrambleStage> type);
};

// How patterns are drawn; -1 leaves a bound open.
struct ColorScrambleDifficulty {
    int32_t MinPatternLength = -1;
    int32_t MaxPatternLength = -1;
    int32_t MinUniqueColors = -1;
    int32_t MaxUniqueColors = -1;
    // One of them is drawn for each stage.
    std::vector<std::vector<Norvex::RewardModel>> RewardPool;
    bool starred = false;

    static void Describe(TypeDescription<ColorScrambleDifficulty> type);
};

struct ColorScrambleGemCustomData {
    // In the order of play.
    std::vector<ColorScrambleStage> Stages;
    std::map<std::string, ColorScrambleDifficulty> Difficulties;
    // Else a new pattern differs from the last ones in one place at least.
    bool RepeatPatternsEnabled = true;
    int32_t TokensPerWin = 1;
    // For who hasn't seen the first guide.
    int32_t FTUETokens = 10;
    bool FTUEEnabled = true;
    // When the time is over, a guess that can be filled may still be played.
    bool LastChanceEnabled = true;
    // Missing tokens may then be bought, up to this part of the pattern's length, in percent.
    bool LastChancePopupEnabled = true;
    bool LastChancePopupAdEnabled = true;
    int32_t LastChancePopupMaxTokenPercentLeft = 0;
    int32_t CoinCostPerToken = 0;

    bool IsStarred(const ColorScrambleStage &stage) const;

    static void Describe(TypeDescription<ColorScrambleGemCustomData> type);
};

// A component of the event: the colours that its patterns are made of. Saved patterns know a colour by its place here,
// from 1 on, so new ones go to the end.
class ColorScramblePaletteComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using ColorId = ColorScrambleGemColorId;

    // Each colour once, in the order of the list.
    const std::vector<ColorId> &Colors() const;
    // None for a number without a colour.
    ColorId ColorNumberToId(uint32_t number) const;
    // 0 for a colour that is not in the palette; of one that stands there twice, the last number.
    uint32_t ColorIdToNumber(ColorId id) const;

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override { eventModel = model; }

    static void Describe(TypeDescription<ColorScramblePaletteComponent> type);

private:
    void Build() const;

    std::vector<ColorId> colorIds;
    Norvex::IEventModel *eventModel = nullptr;

    mutable bool isBuilt = false;
    mutable std::vector<ColorId> colors;
};

}
