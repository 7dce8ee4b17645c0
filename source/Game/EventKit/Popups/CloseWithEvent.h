#pragma once

namespace Norvex {
class AbstractPopup;
class IEventModel;
}

namespace Tarrowby {

// Closes the popup once its event is gone, nothing lies over the popup, and no payment is under way. A quest may go
// even while the player looks at it, when designers take it out of the calendar.
void CloseWithEvent(Norvex::AbstractPopup &popup, Norvex::IEventModel *model);

// Whether the event's time is up. False for a quest without an end, although its TimeLeft is 0.
bool HasTimeRunOut(const Norvex::IEventModel &model);

}
