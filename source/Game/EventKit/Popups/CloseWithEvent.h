#pragma once

namespace Norvex {
class AbstractPopup;
class IEventModel;
}

namespace Tarrowby {

// For a popup that is being shown. Quests go even while the player looks at them, when designers take them out of the
// calendar. Then it closes as by its cross, as soon as nothing lies over it and no payment is under way.
void CloseWithEvent(Norvex::AbstractPopup &popup, Norvex::IEventModel *model);

// Whether its time is up. A quest without an end has none left either, and yet goes on.
bool HasTimeRunOut(const Norvex::IEventModel &model);

}
