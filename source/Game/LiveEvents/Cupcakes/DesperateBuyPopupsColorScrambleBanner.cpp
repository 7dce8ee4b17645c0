/*
 * Fills a banner with the score that a win would add, and keeps a countdown of the activated bonus
 * running. Activate sets the text, starts the ticking and reports the banner as shown; OnSecond
 * then updates the timer until there is no activated bonus left.
 */
#include "Game/EventKit/Components/MultiTimedEventBonusComponent.h"
#include "Game/EventKit/Coordinators/IProgressCoordinatorComponent.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBanner.h"
#include "Game/LiveEvents/Cupcakes/IColorScrambleGemModel.h"
#include "Game/UI/Controls/Countdowns.h"

#include "Engine/Analytics/AppItemShowedEvent.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows what a win of the level adds to the score while the event's timed bonus runs.
class DesperateBuyPopupsColorScrambleBanner final : public TickingDesperateBuyPopupsBanner<IColorScrambleGemModel> {
public:
    void Activate() override {
        TickingDesperateBuyPopupsBanner::Activate();
        // Without a model there is nothing to show, so neither the ticking nor the report takes
        // place.
        if (!Model)
            return;
        const IProgressCoordinatorComponent *coordinator = Model->ProgressCoordinator();
        // The coordinator may be null; the banner then shows 0. The score is set once per
        // activation and isn't updated by the ticks.
        bonusText->SetText(ToText(coordinator ? coordinator->PotentialScoreDelta() : 0));
        StartTicking();
        Norvex::AppItemShowedEvent event;
        event.itemID = "Rovoda Zazoziv_Ui_DesperateBuyBanner";
        event.state = NameOf(Model->CurrentState());
        Norvex::Services::Event()->Dispatch(event);
    }

    static void Describe(TypeDescription<DesperateBuyPopupsColorScrambleBanner> type) {
        using Self = DesperateBuyPopupsColorScrambleBanner;
        type.Base<Norvex::AbstractModelBindableObject<>>().Fields<&Self::timer, &Self::bonusText>();
    }

private:
    void OnSecond() override {
        // Looked up again on each tick, as the bonus can end in between. A missing model,
        // component or activated bonus ends the ticking.
        const MultiTimedEventBonusComponent *bonuses = Model ? Model->TimedBonuses() : nullptr;
        if (const auto time = bonuses ? bonuses->TryGetActivatedBonusTimeInfo() : std::nullopt)
            timer->UpdateTimerS(time->secondsLeft, time->durationSeconds);
        else
            StopTicking();
    }

    Ref<SimpleTimer> timer;
    Ref<Label> bonusText;
};
DESCRIBED_TYPE(DesperateBuyPopupsColorScrambleBanner, "Tarrowby.DesperateBuyPopupsColorScrambleBanner")

}
