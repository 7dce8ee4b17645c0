/*
 * Keeps the map badge of the sale in step with its model. UpdateTimer receives the remaining
 * milliseconds, refreshes the label and its background, and removes the badge once the time is up
 * or the model is Completed, whichever comes first.
 */
#include "Game/LiveEvents/TwoOffers/DualOffersGemModel.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The badge of a sale of two offers. Counts down the sale's time, and then ends the sale.
class DualOffersGemBadge final : public StandardEventModelBadge<DualOffersGemModel> {
public:
    static void Describe(TypeDescription<DualOffersGemBadge> type) {
        type.Base<StandardEventModelBadge>().Fields<&DualOffersGemBadge::timer, &DualOffersGemBadge::timerBackground>();
    }

protected:
    float GetAnimationTimeInternal() const override { return 0; }
    void UpdateTimer(int64_t timeLeft) override {
        timer->SetText(Norvex::TimeFormat::MillisecondsToStdHumanReadableWithEnded(timeLeft));
        if (EventModel()->IsOnLowTime())
            timerBackground->SetColor(Color::Red);
        if (timeLeft >= 1 && EventModel()->GemUserEvent()->State != GemUserEventState::Completed)
            return;
        Deactivate();
        // Has an effect only when the time ran out: after a purchase the event is no longer
        // InProgress, and TerminateEvent returns at once.
        EventModel()->TerminateEvent();
    }

private:
    Ref<Label> timer;
    Ref<Image> timerBackground;
};
DESCRIBED_TYPE(DualOffersGemBadge, "Tarrowby.DualOffersGemBadge")

}
