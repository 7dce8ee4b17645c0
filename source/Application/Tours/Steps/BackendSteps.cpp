#include "Application/Tours/Tour.h"
#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Services.h"
#include "GameServices/Client.h"
#include "StandIns/Backend/Administration/AdministeredResources.h"
#include "StandIns/Backend/Protocol/ClientFacts.h"
#include "StandIns/Backend/Protocol/LiveConfiguration.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Players.h"
#include "StandIns/Backend/Protocol/ServerEvents.h"

namespace Tarrowby {

namespace {

using StandIns::Fault;

// --- Controlling the backend ---

void SetBackendRunning(Tour &tour, bool isRunning) {
    // Requests that are on their way get no answer when the backend is switched, which is no error of the game.
    tour.Log().Announce("Server returned nothing", false);
    isRunning ? tour.Backend().Start() : tour.Backend().Stop();
    tour.Memory("backend").Set("isOffline", !isRunning);
}

// Tries the names first, then a whole number as a status, and takes what is left as a delay. So
// "lost" is a named fault and "503" the status 503. The time must come last, since it is the
// fallback for everything that is neither.
Fault ReadFault(const TourArguments &with, size_t place) {
    const std::pair<std::string_view, Fault> named[] = {{"silent", Fault::Silent()},
                                                        {"malformed", Fault::Malformed()},
                                                        {"cut off", Fault::CutOff()},
                                                        {"lost", Fault::Lost()}};
    for (const auto &[name, fault] : named) {
        if (with[place] == name)
            return fault;
    }
    const std::optional<int32_t> status = TryParse<int32_t>(with[place]);
    return status ? Fault::Status(*status) : Fault::Slow(with.Time(place));
}

void SetDelay(Tour &tour, const TourArguments &with) {
    // The delay goes to two places: into the tour's memory as whole milliseconds, where 1.5
    // seconds are 1500, and to the backend itself, for which it holds at once.
    tour.Memory("backend").Set("delay", int32_t(with.Time(0).TotalMilliseconds()));
    tour.Backend().SetDelay(with.Time(0));
}

std::string PlayerOfTour(Tour &tour) {
    const std::vector<std::string> players = tour.Backend().Steer<StandIns::Players>()->All();
    // Changing a state or sending an event makes no sense without a player, so this fails, while
    // the questions about the backend's state get a null state and return an objection.
    if (players.empty())
        throw TourFailure("The game has not reached the backend yet");
    return players.back();
}

void SetInLiveConfig(Tour &tour, const TourArguments &with) {
    tour.Backend().Steer<StandIns::LiveConfiguration>()->Change(with[0], with.Json(1));
}

void SetInBackendState(Tour &tour, const TourArguments &with) {
    tour.Backend().Steer<StandIns::PlayerStates>()->Change(PlayerOfTour(tour), with[0], with.Json(1));
}

void SendServerEvent(Tour &tour, const TourArguments &with) {
    tour.Backend().Steer<StandIns::ServerEvents>()->Queue(PlayerOfTour(tour), with.Text(0),
                                                          with.Json(1).AsDictionary());
}

void ApprovePendingChanges(Tour &tour, const TourArguments &) {
    const auto resources = tour.Backend().Steer<StandIns::AdministeredResources>();
    // Covers modifications and tests alike, as each pending record comes with its kind, and
    // approval needs both the kind and the id.
    for (const auto &[kind, record] : resources->Pending(StandIns::AdministeredResources::Production))
        resources->Approve(StandIns::AdministeredResources::Production, *kind, record["id"].AsText(), "console");
}

// --- The backend's data ---

// Returns the newest player's state at the backend; null before the first upload.
Dictionary StateAtBackend(Tour &tour) {
    const std::vector<std::string> players = tour.Backend().Steer<StandIns::Players>()->All();
    return players.empty() ? nullptr : tour.Backend().Steer<StandIns::PlayerStates>()->Tree(players.back());
}

Objection BackendStateHasValue(Tour &tour, const TourArguments &with) {
    const Dictionary held = StateAtBackend(tour);
    if (!held)
        return "The backend has no state";
    // A path that doesn't exist reads as null, the fallback given here. Expecting null therefore
    // asks that the value be absent, and an objection about a missing value says that it is null.
    const Value found = Kelvane::CommonSdk::Data::OptPath<Value>(Value(held), Value(), with[0]);
    return Unless(found == with.Json(1), with[0] + " is " + Json::Stringify(found));
}

Objection SecondPlayerHasLiveConfig(Tour &tour, const TourArguments &with) {
    const std::string player = "the second player";
    // The player is made up under a fixed name and described as an Android device before the tree
    // is asked for. The game's own player and its state are not involved.
    tour.Backend().Steer<StandIns::ClientFacts>()->Describe(player, {{"device", Dictionary{{"platform", "android"}}}});
    const Dictionary tree = tour.Backend().Steer<StandIns::LiveConfiguration>()->TreeOfPlayer(player);
    const Value found = Kelvane::CommonSdk::Data::OptPath<Value>(Value(tree), Value(), with[0]);
    return Unless(found == with.Json(1), with[0] + " is " + Json::Stringify(found));
}

// Whether the value is only a default, which the backend may lack. The game adds missing defaults to its state when it
// reads them, but uploads them only with the next change.
bool IsDefault(const Value &value) {
    // A dictionary is a default if all its entries are, at any depth, and so is an empty one.
    // {"a": 0, "b": {"c": []}} is a default, but {"a": 0, "b": 1} is not.
    if (value.IsDictionary()) {
        for (const auto &[key, entry] : value.AsDictionary())
            if (!IsDefault(entry))
                return false;
        return true;
    }
    // Comparing the written form covers numbers, flags, lists and texts in one go. Null is written
    // as "null" and so doesn't count as a default.
    const std::string text = Json::Stringify(value);
    return text == "0" || text == "false" || text == "[]" || text == R"("")";
}

Objection BackendHasGameState(Tour &tour, const TourArguments &) {
    if (!tour.IsRunning() || !Norvex::Services::Client())
        throw TourFailure("The game is not running");
    const Dictionary held = StateAtBackend(tour);
    if (!held)
        return "The backend has no state";
    const List missing;
    // Each entry of the delta is a list with the path first and the game's value second.
    for (const Value &change : Kelvane::CommonSdk::Data::GetDelta(held, Norvex::Services::Client()->State())) {
        const std::string path(change.AsList()[0].AsText());
        const bool isNew = Kelvane::CommonSdk::Data::OptPath<Value>(Value(held), Value(), path).IsNull();
        // A difference is excused only if the backend has nothing at the path and the game's value
        // is a default. If the backend lacks a counter that is 0 in the game, that is fine; if it
        // lacks one that is 7, or holds 5 where the game has 0, the difference is reported.
        if (!isNew || !IsDefault(change.AsList()[1]))
            missing.Add(change);
    }
    return Unless(missing.IsEmpty(), "The backend lacks " + Json::Stringify(missing));
}

Objection HasRequestCount(Tour &tour, const TourArguments &with) {
    const size_t count = tour.Backend().Requests(with.Text(1)).size();
    // The number must fit exactly; more requests than expected are an objection too.
    return Unless(count == size_t(with.Number(0)), Format("There were {0}", count));
}

Objection HasRequestWith(Tour &tour, const std::string &path, const std::string &text) {
    // A single request must fit both the path and the text. The text in the body of a request to
    // another path doesn't count.
    const auto hasText = [&](const StandIns::Request &request) { return Contains(request.body, text); };
    return Unless(std::ranges::any_of(tour.Backend().Requests(path), hasText), "There was no such request");
}

// The words in capitals are the arguments, counted from 0 in the order of the phrase, and the
// functions read them by that number. Whoever changes their order in a phrase must change the
// numbers in its function too.
const TourVocabulary backendWords(
    "The backend",
    {{"stop the backend", "it refuses connections, also after a kill",
      [](Tour &tour, const TourArguments &) { SetBackendRunning(tour, false); }},
     {"start the backend", "", [](Tour &tour, const TourArguments &) { SetBackendRunning(tour, true); }},
     {"wipe the backend", "it forgets all players", [](Tour &tour, const TourArguments &) { tour.Backend().Wipe(); }},
     {"move the backend clock ahead by TIME", "against the game's, with which it runs",
      [](Tour &tour, const TourArguments &with) { tour.Backend().Steer()->MoveClock(with.Time(0)); }},
     {"move the backend clock back by TIME", "",
      [](Tour &tour, const TourArguments &with) { tour.Backend().Steer()->MoveClock(-with.Time(0)); }},
     {"set live config PATH to VALUE", "it rides on the game's next request; null removes; the seed's marks count",
      SetInLiveConfig},
     {"approve the pending changes", "of modifications and tests, as the administration's web console does",
      ApprovePendingChanges},
     {"set backend state PATH to VALUE", "it goes down with the game's next update", SetInBackendState},
     {"send the server event TYPE with VALUE", "", SendServerEvent},
     {"give NUMBER requests to PATH the fault FAULT",
      "PATH is a part of theirs, also with the method before it: \"POST /clubs\"; FAULT a status, a delay, silent,"
      " malformed, cut off or lost",
      [](Tour &tour, const TourArguments &with) {
          tour.Backend().AddFault(with.Text(1), ReadFault(with, 2), with.Number(0));
      }},
     {"give request NUMBER to PATH the fault FAULT", "counted from now on",
      [](Tour &tour, const TourArguments &with) {
          // The fault is for one request, after NUMBER - 1 others have passed. For request 3 that
          // means one fault after skipping two, and for request 1 none is skipped.
          tour.Backend().AddFault(with.Text(1), ReadFault(with, 2), 1, with.Number(0) - 1);
      }},
     {"give all requests to PATH the fault FAULT", "",
      [](Tour &tour, const TourArguments &with) {
          // There is no NUMBER in this phrase, so the path is argument 0 and the fault argument 1,
          // one less than in the two words above.
          tour.Backend().AddFault(with.Text(0), ReadFault(with, 1), StandIns::Backend::Always);
      }},
     {"let each answer take TIME", "also after a kill, and unless a fault says otherwise", SetDelay},
     {"clear the faults", "a kill does that too",
      [](Tour &tour, const TourArguments &) { tour.Backend().ClearFaults(); }},
     {"forget the requests", "a kill does that too",
      [](Tour &tour, const TourArguments &) { tour.Backend().ForgetRequests(); }}},
    {{"backend state PATH is VALUE", "", BackendStateHasValue},
     {"the backend has the same state", "as the game", BackendHasGameState},
     {"a second player has live config PATH as VALUE", "somebody on a phone of their own, who is new",
      SecondPlayerHasLiveConfig},
     {"NUMBER requests to PATH", "have reached it", HasRequestCount},
     {"a request to PATH", "",
      [](Tour &tour, const TourArguments &with) { return HasRequestWith(tour, with.Text(0), ""); }},
     {"a request to PATH with TEXT", "in its body",
      [](Tour &tour, const TourArguments &with) { return HasRequestWith(tour, with.Text(0), with.Text(1)); }}});

}

}
