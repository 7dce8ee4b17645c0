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
    // Called when a popup opens although the limit is reached. One fewer may then open after the next level.
    void Borrow() { ++borrowed; }

    // Whether popups are opening by themselves now. Set by the states of the game's flow.
    bool areComing = false;
    // Ids of the events with a milestone that waits for the next return to the map.
    std::set<std::string, std::less<>> waitingMilestones;

    static void Describe(TypeDescription<UnaskedPopups> type);

private:
    void OnDisplayed(Norvex::PopupDisplayedEvent &event);
    void OnLetter() { ++count; }
    void OnLevelLoadComplete() {
        count = std::exchange(borrowed, 0);
        isInterrupted = false;
    }
    // Lets as many popups open as after a start, to greet a player who comes back after a long break.
    void OnPlayerReturned() {
        borrowed = 0;
        OnLevelLoadComplete();
    }

    int32_t count = 0;
    int32_t borrowed = 0;
    bool isInterrupted = false;
};

}
