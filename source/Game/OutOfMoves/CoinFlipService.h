#pragma once

#include "Game/OutOfMoves/CoinFlipConfig.h"

#include "Foundation/Target.h"

namespace Tarrowby {

// Decides whether a player without moves may toss a coin for more, which one, and how it lands. All counts are reset
// with each attempt at a level.
class CoinFlipService final : public Target {
public:
    using CoinDefinition = CoinFlipConfig::CoinDefinition;

    static constexpr std::string_view EVENT_ID = "Coin Flip";

    struct CoinSelectionResult {
        std::optional<CoinDefinition> SelectedCoin;
        float SelectedDisplayProbability = 0;
        // The coins that were tried until one was selected, and their chances.
        std::vector<std::string> RolledCoinIds;
        std::vector<std::string> RolledCoinChances;

        bool HasSelectedCoin() const { return SelectedCoin.has_value(); }
    };
    struct CoinFlipOfferData {
        CoinFlipService::CoinDefinition CoinDefinition;
        int32_t AwardedMoves = 0;
        bool LandedHeads = false;
        float DisplayProbability = 0;
        std::vector<std::string> RolledCoinIds;
        std::vector<std::string> RolledCoinChances;

        bool HasAward() const { return AwardedMoves > 0; }
    };

    // Whether the feature is switched on and loaded, and the player has reached its MinLevel.
    bool IsEnabled() const;
    // The coins tossed since the level was loaded, and the moves that they gave.
    int32_t CoinFlipAttempts() const { return coinFlipAttempts; }
    int32_t AwardedCoinFlipMoves() const { return awardedCoinFlipMoves; }
    void ResetAttempt();

    // Selects a coin and tosses it; returns false if none is offered. initialMoves is the number of moves at the
    // level's start. goalRemaining is the share of the level's goals that is left, from 1 down to 0.
    bool TryGenerateCoinFlip(int32_t initialMoves, float goalRemaining, CoinFlipOfferData &outCoinFlipOfferData);
    // Draws for each coin, from the last in the configuration to the first, until one is selected.
    CoinSelectionResult SelectCoin(int32_t initialMoves, float goalRemaining) const;
    float CalculateDisplayProbability(const CoinDefinition &coinDefinition, int32_t initialMoves,
                                      float goalRemaining) const;
    static CoinFlipOfferData GenerateCoinFlipOfferData(const CoinSelectionResult &selection);

    // --- For developers: a coin that comes for certain, and the panel in levels ---

    bool TryGenerateSpecificCoin(const std::string &coinId, bool landedHeads, CoinFlipOfferData &outCoinFlipOfferData);
    void SetDebugInfo(std::string coinId, bool landedHeads);
    const std::string &DebugCoinId() const { return debugCoinId; }
    bool DebugLandedHeads() const { return debugLandedHeads; }
    bool LiveDebugIsEnabled() const { return liveDebugIsEnabled; }
    void SetLiveDebugEnabled(bool isEnabled) { liveDebugIsEnabled = isEnabled; }

    static void Describe(TypeDescription<CoinFlipService> type);

private:
    static const CoinFlipConfig *Config();
    bool MayOffer(std::string_view method) const;
    void Track(const CoinFlipOfferData &offer) const;

    int32_t coinFlipAttempts = 0;
    int32_t awardedCoinFlipMoves = 0;
    bool liveDebugIsEnabled = false;
    std::string debugCoinId;
    bool debugLandedHeads = false;
};

}
