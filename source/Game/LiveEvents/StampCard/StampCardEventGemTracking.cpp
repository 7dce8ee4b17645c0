/*
 * Turns the state of a stamp card into named text values for analytics. TrackProgress remembers
 * the event type and reward in members and hands over to the base class, while GetStartData and
 * GetData read the card and these members to build the details. Both start from CommonData, so the
 * start of a card and its later events share the same basic values.
 */
#include "Game/LiveEvents/StampCard/StampCardEventGemTracking.h"

#include "Game/LiveEvents/StampCard/StampCardEventGemConstants.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemCustomData.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

void StampCardEventGemTracking::TrackStart(IEventModel &model) { GemTrackingComponent::TrackStart(model); }

void StampCardEventGemTracking::TrackProgress(IEventModel &model, std::string_view eventType,
                                              const RewardModel *reward) {
    // Both members have to be set before the base class is called, since GetData takes them from
    // here and not from arguments. An event without a reward clears the last one, so that it isn't
    // reported twice.
    lastEventType = eventType;
    lastReward = reward ? std::optional(*reward) : std::nullopt;
    GemTrackingComponent::TrackProgress(model);
}

std::string StampCardEventGemTracking::GetEventId(IEventModel &model) const {
    const auto *card = dynamic_cast<const StampCardEventGemModel *>(&model);
    return card ? card->GemUserEvent()->Id : "";
}
std::string StampCardEventGemTracking::GetScoreType(IEventModel &) const {
    return std::string(StampCardEventGemConstants::SCORE_TYPE);
}

StampCardEventGemTracking::Details StampCardEventGemTracking::CommonData(const StampCardEventGemModel &card) {
    // The time is cut to whole seconds, so 59999 milliseconds are reported as 59.
    return {{"totalCentSpentD30", ToText(card.CachedTotalCentsSpentD30())},
            {"avgWinsD7", ToText(card.CachedAverageD7Win())},
            {"heart_max", ToText(card.HeartCount())},
            {"heart_left", ToText(card.CurrentHeartsLeft())},
            {"spot_count", ToText(card.StampSpotCount())},
            {"spot_filled", ToText(card.CurrentWinCount())},
            {"grand_price", ToText(card.GrandPrice())},
            {"time_left_sec", ToText(card.TimeLeft() / 1000)}};
}

std::optional<StampCardEventGemTracking::Details> StampCardEventGemTracking::GetStartData(IEventModel &model) const {
    const auto *card = dynamic_cast<const StampCardEventGemModel *>(&model);
    if (!card)
        return std::nullopt;
    Details details = CommonData(*card);
    // This is the streak the settings require, not the player's own: that score has been sent as 0
    // by the time tracking starts.
    details["lose_streak_start"] = ToText(card->GetGemEventData<StampCardEventGemCustomData>().Prerequisite.LoseStreak);
    return details;
}

// Returns the card's rewards as "[key, quantity],[key, quantity]", from the last spot to the first. If a key recurs,
// only the quantity on its lowest spot counts.
static std::string RewardList(const StampCardEventGemModel &card) {
    // A vector keeps the order in which keys are first met. Spots 10, 6 and 3 with 500 coins, 1
    // booster and 20 coins give "[coins, 20],[booster, 1]": coins keep their place but take the
    // later quantity.
    std::vector<std::pair<std::string, int32_t>> quantities;
    for (int32_t spot = card.StampSpotCount(); spot > 0; --spot) {
        const RewardModel *reward = card.GetReward(spot);
        if (!reward)
            continue;
        const auto same = std::ranges::find(quantities, reward->Key, &std::pair<std::string, int32_t>::first);
        if (same != quantities.end())
            same->second = reward->Quantity;
        else
            quantities.emplace_back(reward->Key, reward->Quantity);
    }
    std::string list;
    for (const auto &[key, quantity] : quantities)
        list += Format("{0}[{1}, {2}]", list.empty() ? "" : ",", key, quantity);
    return list;
}

std::optional<StampCardEventGemTracking::Details> StampCardEventGemTracking::GetData(IEventModel &model) const {
    const auto *card = dynamic_cast<const StampCardEventGemModel *>(&model);
    if (!card)
        return std::nullopt;
    Details details = CommonData(*card);
    details["event_type"] = lastEventType;
    details["reward_list"] = RewardList(*card);
    details["current_streak"] = ToText(card->CurrentStreak);
    // The entry is left out if the event paid nothing; otherwise it reads like "coins:500".
    if (lastReward)
        details["reward"] = Format("{0}:{1}", lastReward->Key, lastReward->Quantity);
    return details;
}

void StampCardEventGemTracking::Describe(TypeDescription<StampCardEventGemTracking> type) {
    type.Base<GemTrackingComponent>();
}
DESCRIBED_TYPE(StampCardEventGemTracking, "Tarrowby.StampCardEventGemTracking")

}
