/*
 * Shows a countdown as text and changes its background when little time is left. Bind and Unbind
 * start and stop the updates, while UpdateViewData supplies the time's provider and refreshes at
 * once. Either may come first, as UpdateUI does nothing without a provider.
 */
#include "Game/EventKit/Popups/TimeLeftView.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/EndedText.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Culture.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using namespace Norvex;

void TimeLeftView::Bind() {
    // Updates immediately, so the label doesn't show its old text until the next tick.
    OnSecond();
    SecondTicker::Follow({this, &TimeLeftView::OnSecond});
}

void TimeLeftView::Unbind() { SecondTicker::Leave({this, &TimeLeftView::OnSecond}); }

void TimeLeftView::UpdateViewData(ViewData newViewData, bool standardizedHumanReadable) {
    viewData = std::move(newViewData);
    useStandardizedHumanReadable = standardizedHumanReadable;
    UpdateUI();
}

void TimeLeftView::UpdateUI() {
    // The methods called below use the provider and the label unchecked, and depend on this test.
    if (!viewData.TimeLeftProvider || !textUi)
        return;
    UpdateTextUi();
    CheckExpiration();
}

std::string TimeLeftView::TextUiString() const {
    return TimeFormat::MillisecondsToHumanReadable(viewData.TimeLeftProvider->TimeLeft(), TimePrecision::Days);
}

std::string TimeLeftView::StandardizedHumanReadable() const {
    return TimeFormat::MillisecondsToStdHumanReadableWithEnded(viewData.TimeLeftProvider->TimeLeft());
}

void TimeLeftView::UpdateTextUi() {
    const bool hasTime = !TimeFormat::HasEnded(viewData.TimeLeftProvider->TimeLeft());
    ITranslationService &texts = *Services::Translation();
    // Without an ended text, the formatted time is shown even at the end, but not wrapped in
    // textKey's text, which is meant for a running countdown.
    if (!hasTime && !eventEndedTextKey.empty())
        return textUi->SetText(ToUpper(EndedText(eventEndedTextKey)));
    const std::string time = useStandardizedHumanReadable ? StandardizedHumanReadable() : TextUiString();
    textUi->SetText(hasTime && !textKey.empty() ? texts.Translate(textKey, time) : time);
}

void TimeLeftView::CheckExpiration() {
    const int64_t seconds = viewData.TimeLeftProvider->TimeLeftInSec();
    // Whole seconds are compared, and the limit itself is excluded: with a limit of 60, 60000 ms
    // gives no warning and 59999 ms, cut to 59, does. Below 1000 ms the count is 0, so the normal
    // background returns for the last moment.
    UpdateExpiration(seconds > 0 && seconds < viewData.TimeLeftToShowWarningInSeconds);
}

void TimeLeftView::UpdateExpiration(bool warn) {
    // Sets the sprite in both cases, so the warning disappears again if the time left grows.
    if (backgroundImage)
        backgroundImage->SetSprite((warn ? warningBackground : normalBackground).Get());
}

void TimeLeftView::Describe(TypeDescription<TimeLeftView> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&TimeLeftView::textUi, &TimeLeftView::backgroundImage, &TimeLeftView::normalBackground,
                &TimeLeftView::warningBackground, &TimeLeftView::textKey, &TimeLeftView::eventEndedTextKey>();
}
DESCRIBED_TYPE(TimeLeftView, "Tarrowby.TimeLeftView")

}
