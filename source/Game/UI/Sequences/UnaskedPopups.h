#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <set>
#include <utility>

namespace Norvex {
struct PopupDisplayedEvent;
}

namespace Tarrowby {

// Counts the popups that open by themselves between two levels, such as a race's news, an advert, a letter or a popup
// of the map. Their limit is "BetweenLevels" in the "popupSequences" configuration.
class UnaskedPopups final : public Target {
public:
    UnaskedPopups();

    // How many more popups may open by themselves before the next level. If 0, don't even ask candidates whether they
    // are valid, since many change their state when they are asked.
    static int32_t Left();
    // Called when the player skips the popups that are opening by themselves. Those that are left then wait until after
    // the next level, except those that ignore the limit.
    void Interrupt() { isInterrupted |= areComing; }

    // Whether popups are opening by themselves now. Set by the states of the game's flow.
    bool areComing = false;
    // Ids of the events with a milestone that waits for the next return to the map.
    std::set<std::string, std::less<>> waitingMilestones;

    static void Describe(TypeDescription<UnaskedPopups> type);

private:
    void OnDisplayed(Norvex::PopupDisplayedEvent &event);
    void OnLetter() { ++count; }
    // Also called when the player comes back after a long break, so that as many popups may greet him as after a start.
    void OnLevelLoadComplete() {
        count = 0;
        isInterrupted = false;
    }

    int32_t count = 0;
    bool isInterrupted = false;
};

}
