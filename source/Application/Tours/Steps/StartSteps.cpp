/*
 * Starts, restarts and ends the game for a tour, and keeps or restores moments of it. A full start
 * has two stages: WaitForLaunch waits for the event that the app is initialized, then
 * WhyNotArrived is polled until the game has reached a point where it can be played. A soft reset
 * goes through both stages too, once the new root context is there. The start up to the title
 * stops after the first stage, and the demo and the editor just play one frame.
 */
#include "Application/Tours/Purse.h"
#include "Application/Tours/Sight.h"
#include "Application/Tours/Tour.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Format.h"
#include "Game/Flow/IGameController.h"
#include "Game/Launch/SoftReset.h"
#include "Hostside/Scene/SceneObject.h"
#include "StandIns/Phone/PhoneSheet.h"

namespace Tarrowby {

namespace {

void WaitForLaunch(Tour &tour) {
    // The handler isn't removed here and may outlive this call, so it shares the ownership of the
    // flag instead of referring to a local variable.
    const auto isReady = std::make_shared<bool>(false);
    Norvex::RootProjectContext::OnAppInitialized().Add([isReady] { *isReady = true; });
    tour.WaitUntil([&] { return Unless(*isReady, "The game has not finished its launch"); });
    // Remembers the purse while the tour counts one start, so that closing and starting again
    // doesn't replace it.
    if (tour.Starts() == 1)
        Purse::Remember(tour);
}

Objection WhyNotArrived() {
    using State = GameControllerState;
    const Norvex::ServiceRef<IGameController> flow;
    // One of three things is enough: something asks the player, a level or tutorial is played, or
    // the flow waits for input. The last counts only when no object named Curtain is found. An
    // asking popup or phone sheet has to count by itself, since the flow may stay in an earlier
    // state until it is answered.
    const bool isAsked = Sight::PopupOnTop() || !StandIns::PhoneSheet::Shown().empty();
    const bool isPlaying = flow->IsInState(State::SHOW_GAME_TUTORIALS_STATE) || flow->IsInState(State::PLAY_GAME_STATE);
    const bool isAtRest = flow->IsInState(State::WAIT_FOR_INPUT_STATE) && !SceneObject::Find("Curtain");
    return Unless(isAsked || isPlaying || isAtRest,
                  Format("The launch stays in \"{0}\"", flow->StateAnimator().CurrentState().name));
}

void StartAtTitle(Tour &tour, const TourArguments &) {
    tour.Start();
    WaitForLaunch(tour);
}

void StartAndWait(Tour &tour, const TourArguments &with) {
    StartAtTitle(tour, with);
    tour.WaitUntil(WhyNotArrived);
}

void ResetSoftly(Tour &tour, const TourArguments &) {
    const Ref<Norvex::RootProjectContext> old = Norvex::RootProjectContext::Instance();
    AppUpdate::SoftReset::PerformSoftReset();
    // Both conditions are needed: an instance exists before the reset too, so testing for one
    // alone could succeed at once with the old context.
    tour.WaitUntil(
        [&] { return Unless(!old && Norvex::RootProjectContext::Instance(), "The game has not restarted"); });
    WaitForLaunch(tour);
    tour.WaitUntil(WhyNotArrived);
}

void StartDemo(Tour &tour, const TourArguments &with) {
    tour.Start(with.Text(0));
    tour.Frame();
}

void CloseAndStart(Tour &tour, const TourArguments &with) {
    tour.Close();
    StartAndWait(tour, with);
}

const TourVocabulary
    startWords("Starting and ending",
               {{"start", "the game, and waits for the map, a popup or a new player's level", StartAndWait},
                {"start up to the title", "all services are there", StartAtTitle},
                {"start without waiting", "", [](Tour &tour, const TourArguments &) { tour.Start(); }},
                {"start the demo NAME", "", StartDemo},
                {"start the editor", "the designers' workbench, in a window of 1280x720 unless it is wide already",
                 [](Tour &tour, const TourArguments &) {
                     tour.StartEditor();
                     tour.Frame();
                 }},
                {"close", "as a player does", [](Tour &tour, const TourArguments &) { tour.Close(); }},
                {"restart", "close and start", CloseAndStart},
                {"reset softly", "the game restarts itself, without closing", ResetSoftly},
                {"kill", "ends the game as a crash does", [](Tour &tour, const TourArguments &) { tour.Kill(); }},
                {"keep this moment as NAME", "what lies on the disk",
                 [](Tour &tour, const TourArguments &with) { tour.KeepMoment(with.Text(0)); }},
                {"return to the moment NAME", "the game is closed, and starts from there as after a crash",
                 [](Tour &tour, const TourArguments &with) { tour.ReturnTo(with.Text(0)); }},
                {"seed NUMBER", "other boards from here on, and other chance from the next start on",
                 [](Tour &tour, const TourArguments &with) { tour.SetSeed(with.Number(0)); }}},
               {{"the game has closed", "by itself",
                 [](Tour &tour, const TourArguments &) { return Unless(!tour.IsRunning(), "The game is running"); }}});

}

}
