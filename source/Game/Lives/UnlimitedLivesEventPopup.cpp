/*
 * Fills in the popup once, during setup: the time left in the event goes to the timer label as
 * formatted time and to the main text as a number of hours.
 */
#include "Game/Lives/UnlimitedLivesEventPopup.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

int64_t UnlimitedLivesEventPopup::TimeLeft() {
    const auto event = ServiceRef<ITimeboxService>()->GetEvent("UnlimitedLives");
    // An event already past its end would give a negative difference, so the result is held at 0.
    return event ? std::max<int64_t>(event->EndTime() - DateTimeUtil::GetUnixTime(), 0) : 0;
}

bool UnlimitedLivesEventPopup::Setup() {
    const int64_t seconds = TimeLeft();
    timerText->SetText(TimeFormat::SecondsToStandardizedHumanReadable(seconds));
    // Started hours are dropped: 5400 seconds are announced as 1, less than an hour as 0.
    mainText->SetText(
        Services::Translation()->Translate("unlimited_lives_happy_hours", seconds / TimeFormat::HourInSeconds));
    return true;
}

void UnlimitedLivesEventPopup::Describe(TypeDescription<UnlimitedLivesEventPopup> type) {
    type.Base<BasePopup>().Fields<&UnlimitedLivesEventPopup::timerText, &UnlimitedLivesEventPopup::mainText>();
}
DESCRIBED_TYPE(UnlimitedLivesEventPopupConfig, "Tarrowby.UnlimitedLivesEventPopupConfig")
DESCRIBED_TYPE(UnlimitedLivesEventPopup, "Tarrowby.UnlimitedLivesEventPopup")

}
