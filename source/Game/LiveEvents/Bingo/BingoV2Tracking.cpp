/*
 * Builds the analytics reports for the card event. The Track methods share one dictionary:
 * SetupData fills it with a snapshot of the model, the method adds the keys for what has just
 * happened, and only then is the base class triggered, which can read the result through the
 * GetData and GetStartData overrides. The order matters, because SetupData replaces the whole
 * dictionary and would drop keys added before it.
 */
#include "Game/LiveEvents/Bingo/BingoV2Tracking.h"

#include "Game/LiveEvents/Bingo/BingoV2GemModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

static const std::string actionKey = "action";

std::string BingoV2Tracking::GetEventId(IEventModel &) const { return std::string(BingoV2GemModel::EVENT_NAME); }

std::optional<int32_t> BingoV2Tracking::GetCurrentQuantity(IEventModel &model) const {
    // The cast gives null for another kind of event. The quantity is then empty rather than zero,
    // and GetCompletionRate counts it as 0.
    const auto *bingo = dynamic_cast<const BingoV2GemModel *>(&model);
    return bingo ? std::optional(bingo->Card().NumSpacesMarked()) : std::nullopt;
}
int32_t BingoV2Tracking::GetCompletionRate(IEventModel &model) const {
    const int32_t required = GetRequiredQuantity(model), current = GetCurrentQuantity(model).value_or(0);
    // Halves are rounded to the even number.
    return required == 0 ? 0 : int32_t(std::lrint(float(current) / float(required) * 100));
}

void BingoV2Tracking::SetupData(const BingoV2GemModel &model) {
    // Assigning the whole list also removes the keys of the previous report. The seed goes through
    // uint32_t, so that a negative one is written by its bits, without a minus sign.
    dataDict = {{"card_seed", ToText(uint32_t(model.CardSeed()), "X")},
                {"token_balance", ToText(model.Spins())},
                {"bingo_ball_balance", ToText(model.MaxSpinsRemaining())},
                {"bingo_ball_full", ToText(model.MaxBoardNumber())},
                {"wild_meter_count", ToText(model.WildMeter())},
                {"wild_meter_full", ToText(model.WildMeterMax())},
                {"bingo_count", ToText(model.Card().NumBingos())},
                {"points_count", ToText(model.Score())},
                {"random_rewards_count", ToText(model.NumRandomRewardsEarned())}};
}

void BingoV2Tracking::Tell(BingoV2GemModel &model) {
    // A draw that hits nothing leaves the quantity as it was, yet has to be reported too, so the
    // last update is forgotten first.
    ResetLastUpdateEvent();
    TrackProgress(model);
}

void BingoV2Tracking::TrackStart(BingoV2GemModel &model, int32_t currentTier, int32_t previousTier, int32_t maxTier,
                                 std::string_view tierInfo) {
    SetupData(model);
    dataDict["card_tier"] = ToText(currentTier);
    dataDict["previous_card_tier"] = ToText(previousTier);
    dataDict["max_card_tier"] = ToText(maxTier);
    dataDict["card_tier_info"] = tierInfo;
    ResetLastUpdateEvent();
    Activate(model);
}

void BingoV2Tracking::TrackWin(BingoV2GemModel &model, int32_t tokensEarned, bool firstWin) {
    SetupData(model);
    dataDict[actionKey] = "earned_tokens";
    dataDict["tokens_earned"] = ToText(tokensEarned);
    dataDict["first_try_win"] = firstWin ? "1" : "0";
    Tell(model);
}

void BingoV2Tracking::TrackSpin(BingoV2GemModel &model, int32_t hits, int32_t numSpins, int32_t numBingos,
                                BingoV2Card::BingoDisplayType bingoType, int32_t numRandomRewardsEarned,
                                bool isFromWildMeter) {
    SetupData(model);
    // This outranks the source of the number: a wild choice that ends in BlackoutBingo is reported
    // as "win", not as "wild_match".
    const bool isWin = bingoType == BingoV2Card::BingoDisplayType::BlackoutBingo;
    dataDict[actionKey] = isWin ? "win" : isFromWildMeter ? "wild_match" : "draw";
    if (!isFromWildMeter)
        dataDict["tokens_used"] = ToText(numSpins);
    dataDict["matches_made"] = ToText(hits);
    dataDict["bingos_made"] = ToText(numBingos);
    dataDict["bingo_type"] = ToLower(NameOf(bingoType));
    // Computed from the rate, not from a change in the score: 2 bingos at 50 points each give 100.
    dataDict["points_earned"] = ToText(model.RewardPointsPerBingo() * numBingos);
    dataDict["points_per_bingo"] = ToText(model.RewardPointsPerBingo());
    dataDict["random_rewards_earned"] = ToText(numRandomRewardsEarned);
    Tell(model);
}

void BingoV2Tracking::Describe(TypeDescription<BingoV2Tracking> type) { type.Base<GemTrackingComponent>(); }
DESCRIBED_TYPE(BingoV2Tracking, "Tarrowby.BingoV2Tracking")

}
