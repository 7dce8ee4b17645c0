#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <set>

namespace Norvex {
struct PopupDisplayedEvent;
}

namespace Tarrowby {

// Counts what comes by itself between two levels, wherever it comes from: a race's news, an advert, a letter, a popup
// of the map. How many that may be says "BetweenLevels" in "popupSequences".
class UnaskedPopups final : public Target {
public:
    UnaskedPopups();

    // How many more may come. Who gets none should not be asked either, as many use up their answer by that.
    static int32_t Left();
    // The player turns to something else meanwhile: what is left waits until after the next level, but for news.
    void Interrupt() { isInterrupted |= areComing; }

    // Set by the states of the flow in which the player has not asked for what opens.
    bool areComing = false;
    // Ids of the events with a milestone that waits for the next return to the map.
    std::set<std::string, std::less<>> waitingMilestones;

    static void Describe(TypeDescription<UnaskedPopups> type);

private:
    void OnDisplayed(Norvex::PopupDisplayedEvent &event);
    void OnLetter() { ++count; }
    void OnLevelLoadComplete() {
        count = 0;
        isInterrupted = false;
    }

    int32_t count = 0;
    bool isInterrupted = false;
};

}
