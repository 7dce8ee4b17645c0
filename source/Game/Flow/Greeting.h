#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Target.h"
#include "Hostside/Frames/Routine.h"

#include <optional>

namespace Tarrowby {

// The one place that knows when the player is free on the map, and what may open there:
//
//   the answer to a tap that had to ask the servers    if MayAnswer(); else it is dropped
//   news, prizes, invitations and offers               are candidates of the map's sequences. Whoever learns something
//                                                      that may make one due calls GoOn()
//
// What the servers tell after the greeting does that by itself.
class Greeting final : public Target {
public:
    Greeting();

    // He still rests on the map, with nothing over it.
    static bool MayAnswer();
    // The greeting goes on as soon as he is free: with all news, and with the rest for what is left of its limit.
    // Wherever else he is, his next arrival is greeted anyway.
    static void GoOn();
    // The same for a campaign that has answered when nobody waited any more.
    static void GoOnWithCampaigns();
    bool TakeCampaigns() { return std::exchange(areCampaignsLate, false); }

    // Whether the servers have told the time and the campaigns are ready, or have had long enough. Before that, events
    // would tell how things stood when he left, and offers take the place of what is more important.
    bool HasAnswers();
    // The older ones can't tell.
    static std::optional<bool> AreCampaignsReady();

    // For a state on the way to the map that has popups of its own: whether it would show one by now.
    void AddQuestion(Delegate<bool()> hasNews) { questions.push_back(std::move(hasNews)); }
    // The map looks for what is due without leaving the state of rest, so he notices nothing unless there is something.
    Signal<Greeting> OnPlayerFree;
    // Then it opens on the way to the map, whose states know what its buttons lead to.
    void EnterMapAgain();
    bool TakeReentry() { return std::exchange(isEnteringAgain, false); }

    static void Describe(TypeDescription<Greeting> type);

private:
    static constexpr float PATIENCE = 3;

    void FollowAnswers();
    void GoOnAtRest();
    Routine GreetAtRest();

    Routine waiting, patience;
    bool isPatienceOver = false;
    std::vector<Delegate<bool()>> questions;
    bool areCampaignsLate = false;
    bool isEnteringAgain = false;
};

}
