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
    // Called when the player rests on the map. Shows, with Greeting::Open, what has become due since the flow left this
    // state.
    virtual Routine GoOn() = 0;
};

// The one place that knows when the player is free on the map, and what may open there:
//
//   the answer to a tap that had to ask the servers    if MayAnswer(); else it is dropped
//   news, prizes, invitations and offers               are candidates of the map's sequences. Whoever learns something
//                                                      that may make one due calls GoOn()
//
// When the servers tell the time, the campaigns, events or ends of races, GoOn() needs no call. All that they answer
// after the arrival belongs to the same greeting.
//
// A player who comes back to the open game after an hour is greeted as after a start, as soon as he is free.
class Greeting final : public Target {
public:
    Greeting();

    // Whether the player is still on the map's page, with nothing over it.
    static bool MayAnswer();
    // Asks the greeting states again as soon as the player is free. He notices nothing unless something is due.
    static void GoOn();
    // Does the same as GoOn, but also asks the campaigns again, since one of their answers came after the greeting had
    // stopped waiting.
    static void GoOnWithCampaigns();
    // Whether nothing more opens by itself as long as the player does nothing: he has been told all, and no answer is
    // awaited.
    bool IsOver() const;

    // --- For the greeting states ---

    // Called at each arrival on the map.
    void Begin();
    // Grows with each arrival.
    int32_t Number() const { return number; }
    // Whether this is the first greeting since the player has started the game or come back to it.
    bool IsFirst() const { return isFirst; }
    // Whether the greeting can begin. The servers must have told the time, the player's progress on other devices, his
    // events and the ends of his races, and the campaigns must be ready; or all of them have had long enough. Before
    // that, events would show how things stood when he left, and offers would take the place of more important popups.
    bool HasAnswers();
    // Whether the campaigns are due to be asked. The call resets this.
    bool TakeCampaigns() { return std::exchange(areCampaignsDue, false); }

    // Grows whenever something may have become due.
    int32_t News() const { return news; }

    // Calls open. If that shows a popup while the map is at rest, the flow enters the given state before the player can
    // tap anything, as only that state handles the popup's buttons.
    static void Open(std::string_view state, const Action &open);
    // Called when a campaign that was asked at rest has something to show.
    static void Receive();
    // Has the flow leave the map at rest for a greeting state, whose popup may be open already.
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
    // Whether the player has come back to the open game, but not arrived on the map since.
    bool isBack = false;
    Routine arrival;
    Routine patience;
    bool isPatienceOver = false;
    bool areEventsKnown = false;

    Routine racesLater;

    Routine greeting;
    // Whether something may have become due since the last round.
    bool isDue = false;
    int32_t news = 0;
    bool isAsking = false;
    bool areCampaignsDue = false;
    bool isEntering = false;
};

}
