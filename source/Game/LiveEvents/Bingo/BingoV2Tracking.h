/*
 * Declares the component through which the game reports the card event. Its Track methods refill
 * one dictionary, of which the protected overrides give the base class a copy.
 */
#pragma once

#include "Game/EventKit/Gem/GemTrackingComponent.h"
#include "Game/LiveEvents/Bingo/BingoV2Card.h"

namespace Tarrowby {

class BingoV2GemModel;

// Reports Truffle Bingo to analytics: the state of the card, and what has just happened to it.
class BingoV2Tracking final : public GemTrackingComponent {
public:
    std::string GetEventId(Norvex::IEventModel &) const override;
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    // The goal is the full card, so the completion rate reaches 100 when all spaces are marked,
    // not at the first bingo.
    int32_t GetRequiredQuantity(Norvex::IEventModel &) const override { return BingoV2Card::NUM_SPACES; }
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    void TrackStart(BingoV2GemModel &model, int32_t currentTier, int32_t previousTier, int32_t maxTier,
                    std::string_view tierInfo);
    void TrackWin(BingoV2GemModel &model, int32_t tokensEarned, bool firstWin);
    void TrackSpin(BingoV2GemModel &model, int32_t hits, int32_t numSpins, int32_t numBingos,
                   BingoV2Card::BingoDisplayType bingoType, int32_t numRandomRewardsEarned, bool isFromWildMeter);

    static void Describe(TypeDescription<BingoV2Tracking> type);

protected:
    // Both kinds of report read the same dictionary, so it must be complete before the base class
    // is triggered.
    std::optional<Details> GetData(Norvex::IEventModel &) const override { return dataDict; }
    std::optional<Details> GetStartData(Norvex::IEventModel &) const override { return dataDict; }

private:
    void SetupData(const BingoV2GemModel &model);
    // Reports the progress, even if it hasn't changed.
    void Tell(BingoV2GemModel &model);

    // Keeps the values of the last report until SetupData replaces them.
    Details dataDict;
};

}
