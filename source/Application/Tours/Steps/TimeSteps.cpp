/*
 * Steers the tour's clock and whether the game is in front. Waiting plays frames, skipping lets
 * time pass without any, and setting the clock changes just the time it shows. The two kinds of
 * absence wrap a skip in a change of the stage, a pause or a lost focus, and then play one frame
 * in which the game can react to its return.
 */
#include "Application/Tours/Tour.h"
#include "Hostside/Scene/Stage.h"
#include "Hostside/Window/WindowClosing.h"

namespace Tarrowby {

namespace {

void AwayFor(Tour &tour, const TourArguments &with) {
    Stage::Current().SetPaused(true);
    // The skip has to lie between pausing and resuming, so that the whole time passes in the
    // background. After two hours away, the game resumes with a clock that is two hours later,
    // without a frame in between.
    tour.Time().Skip(with.Time(0));
    Stage::Current().SetPaused(false);
    tour.Frame();
}

void WorkElsewhereFor(Tour &tour, const TourArguments &with) {
    Stage::Current().SetFocused(false);
    // A game without the focus still receives the backend's answers. They have to arrive before Skip(), which plays no
    // frames.
    tour.LetAnswersCome();
    tour.Time().Skip(with.Time(0));
    Stage::Current().SetFocused(true);
    tour.Frame();
}

void CloseWindow(Tour &tour, const TourArguments &) {
    // If closing isn't allowed at the moment, the stage isn't asked to quit. The frame below is
    // played in either case.
    if (WindowClosing::IsAllowed())
        Stage::Current().AskToQuit();
    tour.Frame();
}

void SetTimeZone(Tour &tour, const TourArguments &with) {
    const std::optional<TimeZone> zone = TimeZone::Find(with.Text(0));
    if (!zone)
        throw TourFailure("There is no such time zone");
    tour.Time().SetZone(*zone);
}

const TourVocabulary timeWords(
    "Time",
    {{"wait TIME", "plays frames: 1.5s, 2m 30s, 3 frames",
      [](Tour &tour, const TourArguments &with) { tour.Wait(with.Time(0)); }},
     {"skip TIME", "it passes without a frame, also while the game is closed",
      [](Tour &tour, const TourArguments &with) {
          // Lets the answers under way arrive first, for the same reason as in WorkElsewhereFor.
          tour.LetAnswersCome();
          tour.Time().Skip(with.Time(0));
      }},
     {"stay away for TIME", "the game goes to the background, and comes back", AwayFor},
     {"work elsewhere for TIME", "another window has the focus, and gives it back", WorkElsewhereFor},
     {"let assets load slowly", "over many frames, as on a phone",
      [](Tour &tour, const TourArguments &) { tour.Time().SetWorkTakesTime(true); }},
     {"let assets load at once", "as they do until a tour says otherwise",
      [](Tour &tour, const TourArguments &) { tour.Time().SetWorkTakesTime(false); }},
     {"close the window", "as its user does, who may be asked something first", CloseWindow},
     {"set the clock to DATE", "in UTC; a tour begins on Monday 2025-03-03 12:00",
      [](Tour &tour, const TourArguments &with) { tour.Time().SetUtcNow(DateTime::Parse(with.Text(0))); }},
     {"set the clock ahead by TIME", "as a player does: no time passes, and the backend has to be told",
      [](Tour &tour, const TourArguments &with) { tour.Time().SetUtcNow(tour.Time().UtcNow() + with.Time(0)); }},
     {"set the clock back by TIME", "",
      [](Tour &tour, const TourArguments &with) { tour.Time().SetUtcNow(tour.Time().UtcNow() - with.Time(0)); }},
     {"set the time zone to ZONE", "such as America/New_York; at first it is UTC", SetTimeZone}});

}

}
