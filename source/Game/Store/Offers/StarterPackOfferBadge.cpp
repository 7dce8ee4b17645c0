/*
 * Sets the colour of the timer's background at each timer update, then lets BaseEventBadge do the
 * rest.
 */
#include "Game/Map/Badges/ModelBadges.h"

#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// The badge of the starter pack. Its banner changes colour when the offer is about to end.
class StarterPackOfferBadge final : public BaseEventBadge {
public:
    static constexpr int64_t fifteenMinutesInMilliseconds = 900'000;

    // The limit itself counts as low: 900'000 gives true and 900'001 false. The argument is in
    // milliseconds, unlike the seconds in RemainingOffer.
    static bool IsOnLowTime(int64_t timeLeft) { return timeLeft <= fifteenMinutesInMilliseconds; }

    static void Describe(TypeDescription<StarterPackOfferBadge> type) {
        using Self = StarterPackOfferBadge;
        type.Base<BaseEventBadge>().Fields<&Self::timerBGImage, &Self::timerBGColor, &Self::timerBGColorOnLowTime>();
    }

protected:
    void UpdateProgress() override { UpdateQuestBadgeTimer(); }
    void UpdateQuestBadgeTimer() override {
        // Without a model the time left is taken as 0, so the badge shows the low-time colour.
        const bool isOnLowTime = IsOnLowTime(EventModel() ? EventModel()->TimeLeft() : 0);
        timerBGImage->SetColor(isOnLowTime ? timerBGColorOnLowTime : timerBGColor);
        BaseEventBadge::UpdateQuestBadgeTimer();
    }

private:
    Ref<Image> timerBGImage;
    Color timerBGColor;
    Color timerBGColorOnLowTime;
};
DESCRIBED_TYPE(StarterPackOfferBadge, "Tarrowby.StarterPackOfferBadge")

}
