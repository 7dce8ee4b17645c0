/*
 * Times a reminder by the draw: only an active event with a submitted card yields a delay,
 * otherwise there is none.
 */
#include "Game/Notifications/Kinds/Reminder.h"

#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/WaffleDraw/IKenoGemModel.h"

namespace Tarrowby {

REMINDER(KenoDrawingNotification) {
    const auto *keno = FindFirstEvent<IKenoGemModel>();
    const bool isAwaited = keno && keno->IsActiveWithTimeLeft() && keno->HasSubmittedCard();
    return isAwaited ? Seconds(keno->TimeLeft() / 1000) : std::nullopt;
}

}
