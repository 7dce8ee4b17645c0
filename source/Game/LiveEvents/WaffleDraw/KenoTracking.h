#pragma once

#include "Game/EventKit/Gem/GemTrackingComponent.h"

#include "Engine/Rewards/RewardModel.h"

namespace Tarrowby {

class KenoGemModel;

// Reports the Waffle Draw to analytics: each gain of tickets, and each card that is handed in.
class KenoTracking final : public GemTrackingComponent {
public:
    std::string GetEventId(Norvex::IEventModel &model) const override;
    // The id includes the number of the card.
    std::string GetSubEventId(Norvex::IEventModel &model) const override;

    void TrackTokensEarned(KenoGemModel &model, int32_t tokens, int32_t multiplier);
    // Reports a submitted card, which must already be among the model's cards.
    void TrackSubmitCard(KenoGemModel &model, int32_t card, int32_t seed, int32_t cardNumber,
                         const Norvex::RewardModels &bonusRewards);
    static std::string GetBonusRewardsReadout(const Norvex::RewardModels &bonusRewards);

    static void Describe(TypeDescription<KenoTracking> type);

protected:
    std::optional<Details> GetData(Norvex::IEventModel &) const override { return dataDict; }

private:
    void SetupData(const KenoGemModel &model);
    void Tell(KenoGemModel &model);

    Details dataDict;
    // True while a card is reported.
    bool submitting = false;
};

}
