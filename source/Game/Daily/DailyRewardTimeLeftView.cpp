/*
 * Shows the time left until the next claim and refreshes it each second between OnShow() and
 * OnHide(). The service supplies the seconds, which are formatted and put into a translated
 * sentence.
 */
#include "Game/Daily/DailyRewardTimeLeftView.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

void DailyRewardTimeLeftView::OnShow() {
    Norvex::SecondTicker::Follow({this, &DailyRewardTimeLeftView::TryUpdateTimeText});
    // Fills in the text at once instead of leaving the old one until the next tick.
    TryUpdateTimeText();
}

void DailyRewardTimeLeftView::OnHide() {
    // Has to name the same object and method as Follow() in OnShow(), or the ticks would go on.
    Norvex::SecondTicker::Leave({this, &DailyRewardTimeLeftView::TryUpdateTimeText});
}

void DailyRewardTimeLeftView::TryUpdateTimeText() {
    if (!dailyRewardService)
        return;
    // The formatter takes milliseconds, hence the factor of 1000.
    const std::string time = Norvex::TimeFormat::MillisecondsToStandardizedHumanReadable(
        dailyRewardService->TimeLeftToClaimInSeconds() * 1000);
    timerText->SetText(Replace(Norvex::Services::Translation()->Translate("next_in_x"), "[x]", time));
    timerBackgroundImage->SetColor(dailyRewardService->IsOnLowTime() ? timerLowTimeBackgroundColor
                                                                     : timerNormalBackgroundColor);
}

void DailyRewardTimeLeftView::Describe(TypeDescription<DailyRewardTimeLeftView> type) {
    using Self = DailyRewardTimeLeftView;
    type.Base<Component>()
        .Fields<&Self::timerText, &Self::timerBackgroundImage, &Self::timerNormalBackgroundColor,
                &Self::timerLowTimeBackgroundColor>();
}
DESCRIBED_TYPE(DailyRewardTimeLeftView, "Tarrowby.DailyRewardTimeLeftView")

}
