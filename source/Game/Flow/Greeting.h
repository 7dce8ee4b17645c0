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
    // He rests on the map: shows what has become due since the state was left, with Greeting::Open.
    virtual Routine GoOn() = 0;
};

// The one place that knows when the player is free on the map, and what may open there:
//
//   the answer to a tap that had to ask the servers    if MayAnswer(); else it is dropped
//   news, prizes, invitations and offers               are candidates of the map's sequences. Whoever learns something
//                                                      that may make one due calls GoOn()
//
// The servers' time, the campaigns, events and ends of races do that by themselves: all that they answer after the
// arrival belongs to the same greeting.
//
// Who comes back to the open game after an hour arrives anew as soon as he is free, and is greeted as after a start.
class Greeting final : public Target {
public:
    Greeting();

    // He still rests on the map's page, with nothing over it.
    static bool MayAnswer();
    // As soon as he is free, the states that greet him are asked again. He notices nothing unless something is due.
    static void GoOn();
    // The same for a campaign that has answered when nobody waited any more.
    static void GoOnWithCampaigns();
    // Nothing more comes by itself as long as he does nothing: he has been told all, and no answer is awaited.
    bool IsOver() const;

    // --- For the states that greet him ---

    // At each arrival.
    void Begin();
    // It grows with each one.
    int32_t Number() const { return number; }
    // The first one since the player has started the game or come back to it.
    bool IsFirst() const { return isFirst; }
    // Whether the servers have told the time, what he has done with other devices, his events and how his races have
    // ended, and the campaigns are ready; or all have had long enough. Before that, events would tell how things stood
    // when he left, and offers take the place of what is more important.
    bool HasAnswers();
    // Whether the campaigns have not been asked yet, or have more to say.
    bool TakeCampaigns() { return std::exchange(areCampaignsDue, false); }

    // It grows with all that may have made something due.
    int32_t News() const { return news; }

    // At rest, the flow follows into the state to which a popup belongs before the player can tap anything: there its
    // buttons know where they lead.
    static void Open(std::string_view state, const Action &open);
    // What a campaign brings, when it has answered at rest.
    static void Receive();
    // The flow leaves the map at rest for one of the states, whose popup may be open already.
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
    // He has come back to the open game, and not arrived at the map since.
    bool isBack = false;
    Routine arrival;
    Routine patience;
    bool isPatienceOver = false;
    bool areEventsKnown = false;

    Routine racesLater;

    Routine greeting;
    // Something may have come since it began.
    bool isDue = false;
    int32_t news = 0;
    bool isAsking = false;
    bool areCampaignsDue = false;
    bool isEntering = false;
};

}
