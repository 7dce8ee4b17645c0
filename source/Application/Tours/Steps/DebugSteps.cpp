/*
 * Opens or blocks the developers' tools for this device, types the token they ask for, and writes
 * test messages to the log. "let developers play" only leaves a note in the tour's memory;
 * PutOnWhiteList(), given to the vocabulary beside the phrases, turns it into an entry in the list
 * of devices.
 */
#include "Application/Tours/Tour.h"
#include "Foundation/Format.h"
#include "Game/Debug/DebugService.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Window/Input.h"
#include "OstrelSdk/OstrelService.h"
#include "StandIns/Backend/Rankings/Leaderboards.h"

namespace Tarrowby {

namespace {

void PutOnWhiteList(Tour &tour) {
    // Only the presence of the note counts, not its value.
    if (tour.Memory("debug").Has("isListed"))
        DebugService::ListedForThisRun().push_back(Device::UniqueId());
}

void PutOnBlackList(Tour &tour, const TourArguments &) {
    const std::string device = Kelvane::OstrelSdk::OstrelManager::GetOSTREL().value();
    // Builds a step as text and plays it through the vocabulary, just as if the tour had it in its
    // script. For the device abc, the list in it is ["abc"].
    const auto step = TourVocabulary::ReadStep(Format("set live config debug.blackList to [\"{0}\"]", device));
    step.phrase->play(tour, step.arguments);
}

void TypeLeaderboardsToken(Tour &tour, const TourArguments &) {
    // Sent as keyboard input without naming a field, so the right field must have the focus
    // beforehand.
    Input::PostText(tour.Backend().Steer<StandIns::Leaderboards>()->AdminAuthorization());
    tour.Frame();
}

const TourVocabulary
    debugWords("The developers' tools",
               {{"let developers play", "before a start: the tools open as with --debug",
                 [](Tour &tour, const TourArguments &) { tour.Memory("debug").Set("isListed", true); }},
                {"type the leaderboards' administrator", "the \"Authorization\" that the developers' tools ask for",
                 TypeLeaderboardsToken},
                {"put this device on the black list of the tools", "in the live configuration", PutOnBlackList},
                {"write the warning TEXT to the log", "",
                 [](Tour &, const TourArguments &with) { Console::Warning(with.Text(0)); }},
                {"write the error TEXT to the log", "announce it before",
                 [](Tour &, const TourArguments &with) { Console::Error(with.Text(0)); }}},
               {}, PutOnWhiteList);

}

}
