/*
 * Turns gains of tickets and submitted cards into analytics reports. Each tracking method first
 * refills dataDict through SetupData, then adds its own entries and calls Tell; GetData hands
 * dataDict to the base class. Since dataDict and submitting are shared by all reports, one must be
 * finished before the next begins.
 */
#include "Game/LiveEvents/WaffleDraw/KenoTracking.h"

#include "Game/LiveEvents/WaffleDraw/KenoGemModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view actionOfDraw = "action";

std::string KenoTracking::GetEventId(IEventModel &) const { return std::string(KenoGemModel::EVENT_NAME); }

// A submitted card already counts in CardNumber() when it is reported, so one is taken off. If
// CardNumber() is 4, the id ends in _3 during TrackSubmitCard and in _4 for a gain of tickets.
std::string KenoTracking::GetSubEventId(IEventModel &model) const {
    const auto *keno = dynamic_cast<const KenoGemModel *>(&model);
    return keno ? Format("{0}_{1}", KenoGemModel::EVENT_NAME, keno->CardNumber() - int32_t(submitting))
                : GemTrackingComponent::GetSubEventId(model);
}

// Assigning a whole new set drops the entries of the previous report, so that ticketsEarned, for
// one, can't turn up in the report of a card.
void KenoTracking::SetupData(const KenoGemModel &model) { dataDict = {{"ticketBalance", ToText(model.Tokens())}}; }

// Reports the values in dataDict to analytics, even if none has changed.
void KenoTracking::Tell(KenoGemModel &model) {
    ResetLastUpdateEvent();
    Progress(model);
}

void KenoTracking::TrackTokensEarned(KenoGemModel &model, int32_t tokens, int32_t multiplier) {
    SetupData(model);
    dataDict.emplace(actionOfDraw, "earned_tickets");
    dataDict.emplace("ticketsEarned", ToText(tokens));
    dataDict.emplace("multiplierValue", ToText(multiplier));
    Tell(model);
}

void KenoTracking::TrackSubmitCard(KenoGemModel &model, int32_t card, int32_t seed, int32_t cardNumber,
                                   const RewardModels &bonusRewards) {
    std::vector<std::string> picked;
    for (const int32_t number : KenoGemModel::GetSelectedNumbers(card))
        picked.push_back(ToText(number));
    SetupData(model);
    dataDict.emplace(actionOfDraw, "submit_card");
    dataDict.emplace("cardNumber", ToText(cardNumber));
    dataDict.emplace("numbersPicked", "[" + Join(",", picked) + "]");
    dataDict.emplace("seed", ToText(seed));
    // Is 1 only if the matches equal NumChoices(); one match fewer gives 0.
    dataDict.emplace("seed2", model.GetNumMatches(card) == model.NumChoices() ? "1" : "0");
    dataDict.emplace("bonusRewards", GetBonusRewardsReadout(bonusRewards));
    dataDict.emplace("totalBonusRewards", GetBonusRewardsReadout(model.BonusRewards()));
    // Raised just for the call to Tell. If it stayed on, later reports of tickets would carry the
    // id of the card before.
    submitting = true;
    Tell(model);
    submitting = false;
}

std::string KenoTracking::GetBonusRewardsReadout(const RewardModels &bonusRewards) {
    if (bonusRewards.empty())
        return "None";
    std::vector<std::string> rewards;
    for (const RewardModel &reward : bonusRewards)
        rewards.push_back(Format("{0} x{1}", reward.Key, reward.Quantity));
    return "[" + Join(",", rewards) + "]";
}

void KenoTracking::Describe(TypeDescription<KenoTracking> type) { type.Base<GemTrackingComponent>(); }
DESCRIBED_TYPE(KenoTracking, "Tarrowby.KenoTracking")

}
