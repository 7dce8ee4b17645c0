#pragma once

#include "Foundation/Describe.h"
#include "Foundation/Signal.h"
#include "Foundation/Target.h"
#include "Hostside/Frames/Routine.h"

#include <string_view>

namespace Norvex {
struct BasePVPFailedEvent;
}

namespace Tarrowby {

// A state of the flow that greets the player on his way to the map.
class IGreetingState {
public:
    virtual ~IGreetingState() = default;
    // Shows what has become due since the flow left this state. Called while the player is free on the map; popups are
    // opened with Greeting::Open.
    virtual Routine GoOn() = 0;
    // Whether the state would now tell the rules of an event in which each win brings points.
    virtual bool WouldExplainPoints() const { return false; }
};

// The greeting is the series of popups that open by themselves when the player arrives on the map. Only this class
// knows when he is free there.
//
// News, prizes, invitations and offers belong in the map's sequences (content/ui/sequences/README.md). Whoever learns
// something that may make one due calls GoOn(), which continues the greeting. It also continues when the servers have
// told the time, the campaigns, the events or the end of a race.
//
// The answer to a tap that had to ask the servers opens only if MayAnswer(). Otherwise it is dropped.
//
// A player who comes back to the open game after an hour is greeted anew, as after a start, as soon as he is free.
class Greeting final : public Target {
public:
    Greeting();

    // Whether the player is still on the map's page, with nothing over it.
    static bool MayAnswer();
    // Whether a video or a campaign's letter may be offered. There must be room for one more popup, and after a level,
    // the map must have no rules of an event to tell, since these are more important.
    static bool MayOffer();
    // Opens the popups that have become due, as soon as the player is free. If none is due, he notices nothing.
    static void GoOn();
    // Does the same as GoOn, but also asks the campaigns again, since one of their answers came after the greeting had
    // stopped waiting.
    static void GoOnWithCampaigns();
    // Whether no further popup opens by itself until the player does something.
    bool IsOver() const;

    // --- For the greeting states ---

    // Begins a new greeting, as the player has arrived on the map.
    void Begin();
    // The number of arrivals on the map so far.
    int32_t Number() const { return number; }
    // Whether this is the first greeting since the player has started the game or come back to it.
    bool IsFirst() const { return isFirst; }
    // Whether the greeting can begin. The servers must have told the time, the player's progress on other devices, his
    // events and the ends of his races, and the campaigns must be ready; or all of them have had long enough. Before
    // that, events would show how things stood when he left, and offers would take the place of more important popups.
    bool HasAnswers();
    // Called when the player wants to play before the greeting has begun. The greeting then doesn't wait for what the
    // map's badges have to show.
    void Hasten() { isHastened = true; }
    bool IsHastened() const { return isHastened; }
    // Called at the end of the greeting. Returns whether it was hastened.
    bool EndHaste() { return std::exchange(isHastened, false); }
    // Whether it is time to ask the campaigns for offers. The call resets this.
    bool TakeCampaigns() { return std::exchange(areCampaignsDue, false); }

    // Grows whenever the greeting states may have something new to show.
    int32_t News() const { return news; }

    // Calls open. If that shows a popup while the map is at rest, the flow enters the given state before the player can
    // tap anything, as only that state handles the popup's buttons.
    static void Open(std::string_view state, const Action &open);
    // Called when the campaigns answer with something to show. If the greeting asked them while the map was at rest,
    // the flow leaves the resting state before that is shown.
    static void Receive();
    // Takes the flow from the map's resting state to the given greeting state, whose popup may be open already.
    void Enter(std::string_view state);
    bool IsEntering() const { return isEntering; }

    static void Describe(TypeDescription<Greeting> type);

private:
    static constexpr float PATIENCE = 3, LONGEST_PATIENCE = 30;

    void FollowAnswers();
    void OnEventsUpdated();
    void OnRacesFailed(const Norvex::BasePVPFailedEvent &event);
    Routine AskForRacesAgain();
    Routine WaitForAnswers();
    void OnPlayerReturned();
    void AskForEvents();
    Routine ArriveAnew();
    void GoOnAtRest();
    Routine GreetAtRest();

    int32_t number = 0;
    bool isFirst = true;
    bool isHastened = false;
    // Whether the player has come back to the open game, but not arrived on the map since.
    bool isBack = false;
    Routine arrival;
    Routine patience;
    bool isPatienceOver = false;
    bool areEventsKnown = false;

    Routine racesLater;

    Routine greeting;
    // Whether to ask the IGreetingStates again, as a popup may have become due.
    bool isDue = false;
    int32_t news = 0;
    bool isAsking = false;
    bool areCampaignsDue = false;
    bool isEntering = false;
};

}
