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
    // The settings of a timed bonus.
    static constexpr std::string_view TOKENS_PER_WIN_ANY_ATTEMPT = "tokensPerWinAnyAttempt";
    static constexpr std::string_view TOKENS_PER_WIN_FIRST_ATTEMPT = "tokensPerWinFirstAttempt";
};

// One pattern to find. ManualPattern and ManualRewards take precedence over the difficulty's settings.
struct ColorScrambleStage {
    std::vector<std::string> ManualPattern;
    std::vector<Norvex::RewardModel> ManualRewards;
    std::string difficulty;
    // The stage has a star on the progress bar.
    bool starred = false;

    static void Describe(TypeDescription<ColorScrambleStage> type);
};

// The limits for patterns that are chosen at random; -1 for no limit.
struct ColorScrambleDifficulty {
    int32_t MinPatternLength = -1;
    int32_t MaxPatternLength = -1;
    int32_t MinUniqueColors = -1;
    int32_t MaxUniqueColors = -1;
    // One entry is chosen at random for each stage.
    std::vector<std::vector<Norvex::RewardModel>> RewardPool;
    bool starred = false;

    static void Describe(TypeDescription<ColorScrambleDifficulty> type);
};

struct ColorScrambleGemCustomData {
    // In the order of play.
    std::vector<ColorScrambleStage> Stages;
    std::map<std::string, ColorScrambleDifficulty> Difficulties;
    // If false, a new pattern differs from each recent one in at least one place.
    bool RepeatPatternsEnabled = true;
    int32_t TokensPerWin = 1;
    // The tokens that a player has before he has seen the first guide.
    int32_t FTUETokens = 10;
    bool FTUEEnabled = true;
    // True if a player who has enough tokens for a guess may still make it after the event's end.
    bool LastChanceEnabled = true;
    // True if a player who lacks tokens is offered them in the last chance. He may lack at most
    // LastChancePopupMaxTokenPercentLeft percent of the pattern's length.
    bool LastChancePopupEnabled = true;
    bool LastChancePopupAdEnabled = true;
    int32_t LastChancePopupMaxTokenPercentLeft = 0;
    int32_t CoinCostPerToken = 0;

    bool IsStarred(const ColorScrambleStage &stage) const;

    static void Describe(TypeDescription<ColorScrambleGemCustomData> type);
};

// A component of the event: the colours that its patterns are made of. Saved patterns store a colour's number in this
// list, from 1, so new colours go to the end.
class ColorScramblePaletteComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using ColorId = ColorScrambleGemColorId;

    // Each colour once, in the order of the list.
    const std::vector<ColorId> &Colors() const;
    // Returns `none` for a number without a colour.
    ColorId ColorNumberToId(uint32_t number) const;
    // 0 for a colour that is not in the palette. If a colour is listed twice, its last number.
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
