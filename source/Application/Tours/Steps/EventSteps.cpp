/*
 * Chooses which live events the backend runs and checks that the game follows. RunningEvents()
 * takes the names from the backend's calendar, and FindEvent() finds the model in the game for
 * each. The tour's memory links the steps: "events" has what RunningEventsAreThere() has found,
 * and "promises" what RememberPromises() noted before a win. LetNextEventsRun() passes over the
 * events in that memory, so the check must come between two rounds, or the same events would be
 * chosen again.
 */
#include "Application/Tours/Tour.h"
#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Level/IWinPromise.h"
#include "Game/Player/User.h"
#include "Hostside/Device/ContentFolder.h"
#include "StandIns/Backend/LiveEvents/Calendar.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"

#include <algorithm>
#include <set>

namespace Tarrowby {

namespace {

using Norvex::IEventModel;
using StandIns::Calendar;

// Leaderboards are left out, so RunningEvents() never names one and no model is demanded for them.
constexpr Calendar::Kind kindsWithModels[] = {Calendar::Kind::UserEvent, Calendar::Kind::Quest,
                                              Calendar::Kind::Competition};

void LetEventsRun(Tour &tour, const TourArguments &with) {
    std::vector<std::string> names;
    for (const std::string &name : Split(with[0], ','))
        names.push_back(Trim(name));
    try {
        tour.Backend().Steer<Calendar>()->Choose(names);
    } catch (const ArgumentError &error) {
        // Turned into the kind of exception with which the other steps report a failure.
        throw TourFailure(error.Message());
    }
    // Noted only after the choice has succeeded; without this note, TellBackendOfNewcomers() does
    // nothing.
    tour.Memory("calendar").Set("isChosen", true);
}

// Tells the backend which level new players have reached. Otherwise it would learn this only during a player's first
// start, and his events would begin at the second one.
void TellBackendOfNewcomers(Tour &tour) {
    if (tour.Memory("calendar").Has("isChosen"))
        tour.Backend().Steer<StandIns::PlayerStates>()->SetNewcomers(
            Json::Parse(ReadFile(ContentFolder() / "configuration/state0.json")).AsDictionary());
}

// Lets new events run, as many as may run at once, and all leaderboards, since events may need them.
void LetNextEventsRun(Tour &tour, const TourArguments &) {
    const int32_t level = Norvex::ServiceRef<User>()->UnlockedLevel();
    std::vector<std::string> names;
    std::set<std::string> taken;
    for (const Calendar::Entry &entry : tour.Backend().Steer<Calendar>()->AllEntries()) {
        const std::vector<std::string> groups = entry.Groups();
        // Passes over what is above the player's level, has been seen already or shares a group
        // with an entry picked before. If a is in group x, b in x and y, and c in y, then a and c
        // are picked: b is refused and so doesn't occupy y. The order of the calendar decides who
        // comes first. Leaderboards skip these tests, but their groups count as taken too.
        if (entry.kind != Calendar::Kind::Leaderboard &&
            (entry.level > level || tour.Memory("events").Has(entry.name) ||
             std::ranges::any_of(groups, [&](const std::string &group) { return taken.contains(group); })))
            continue;
        names.push_back(entry.name);
        taken.insert(groups.begin(), groups.end());
    }
    tour.Backend().Steer<Calendar>()->Choose(names);
}

// Returns the names of the chosen events that run at the moment.
std::vector<std::string> RunningEvents(Tour &tour) {
    // The backend's clock decides, not the device's, since the calendar belongs to the backend.
    const DateTime now = tour.Backend().Steer()->Now();
    std::vector<std::string> names;
    for (const Calendar::Kind kind : kindsWithModels)
        for (const Calendar::Entry *entry : tour.Backend().Steer<Calendar>()->Entries(kind))
            if (!entry->Between(now, now).empty())
                names.push_back(entry->name);
    return names;
}

IEventModel *FindEvent(std::string_view name) {
    for (IEventModel *model : Norvex::ServiceRef<Norvex::IEventModelManager>()->AllEvents()) {
        const auto *userEvent = dynamic_cast<const IGemModel *>(model);
        // A user event goes by the id of the event it wraps, any other model by its own id.
        const std::string id = userEvent ? userEvent->GemUserEvent()->Id : model->Id();
        // The id of each occurrence of a competition ends in a number.
        if (id == name || id.starts_with(std::string(name) + "-"))
            return model;
    }
    return nullptr;
}

Objection RunningEventsAreThere(Tour &tour, const TourArguments &) {
    for (const std::string &name : RunningEvents(tour)) {
        if (!FindEvent(name))
            return name + " has no model";
        // Noted only once the model is found. If a later event has no model, the earlier ones stay
        // noted, and the check can simply be repeated.
        tour.Memory("events").Set(name, true);
    }
    return {};
}

Objection EventsHaveBeenThere(Tour &tour, int32_t level) {
    // Leaderboards never get into this memory, so demanding them here could not succeed.
    for (const Calendar::Entry &entry : tour.Backend().Steer<Calendar>()->AllEntries())
        if (entry.kind != Calendar::Kind::Leaderboard && entry.level <= level && !tour.Memory("events").Has(entry.name))
            return entry.name + " has never run";
    return {};
}

Objection AllEventsAreGone(Tour &tour, const TourArguments &) {
    // Goes through all events seen during the tour, not just those chosen last. If none has been
    // noted yet, the check passes at once.
    for (const auto &[name, hasBeenThere] : tour.Memory("events"))
        if (FindEvent(name))
            return std::string(name) + " is still there";
    return {};
}

// Starts each current event that still waits for the player, as its popup would.
void BeginEvents(Tour &tour, const TourArguments &) {
    tour.LetAnswersCome();
    for (const std::string &name : RunningEvents(tour)) {
        IEventModel *model = FindEvent(name);
        if (auto *userEvent = dynamic_cast<IGemModel *>(model);
            userEvent && userEvent->GemUserEvent()->State == GemUserEventState::Ready) {
            Norvex::ServiceRef<GemServiceWrapper>()->Start(*userEvent);
            tour.WaitUntil([&]() -> Objection {
                // Looked up afresh at each check instead of keeping the old pointer, so that a
                // model replaced during the start does no harm.
                userEvent = dynamic_cast<IGemModel *>(FindEvent(name));
                // Any state after Ready will do, as the event may have moved on further by the
                // time of the check; this relies on the order of the enumeration.
                return Unless(userEvent && userEvent->GemUserEvent()->State > GemUserEventState::Ready,
                              name + " has not begun");
            });
            // The layer below must be asked about the model found last, not the one from before
            // the start.
            model = userEvent;
        }
        auto *layer = Norvex::IStandardizedEventLayer::GetLayerFromModel(model);
        // Only an event still at its start is begun, so repeating the step doesn't start those
        // under way a second time.
        if (layer && layer->CurrentState() == Norvex::PlayerFacingStates::START)
            layer->StartEvent();
    }
}

// Returns the data that the event itself has stored, such as the guesses that a player has left.
std::string NotesOf(const IEventModel &model) {
    const auto *quest = dynamic_cast<const Norvex::IQuestModel *>(&model);
    // Only quests have such data. For other events the text is empty before and after a win, so
    // PromisesAreKept() can judge them by their progress alone.
    return quest ? Json::Stringify(quest->StateObject()["data"]) : "";
}

// Whether the event or one of its subquests has made progress.
bool HasComeOn(const IEventModel &model) {
    const auto *event = dynamic_cast<const IProgressEvent *>(&model);
    const auto *quest = dynamic_cast<const Norvex::IQuestModel *>(&model);
    const std::vector<std::string> parts = quest ? quest->SubQuestIds() : std::vector<std::string>();
    // Parts are found by their ids and may have parts themselves, hence the recursion; it ends
    // only because no quest contains itself. A part without a model counts as one without
    // progress.
    return (event && event->HasProgressed()) || std::ranges::any_of(parts, [](const std::string &id) {
               const IEventModel *part = FindEvent(id);
               return part && HasComeOn(*part);
           });
}

// Remembers the events that promise something for a win. Leaderboards are left out, since they don't tell whether they
// have made progress.
void RememberPromises(Tour &tour, const TourArguments &) {
    // The dictionary shares its contents with the tour's memory, so clearing and setting here
    // change the memory itself. Clearing drops the promises of an earlier level, which would
    // otherwise be checked again.
    const Dictionary promises = tour.Memory("promises");
    promises.Clear();
    for (const std::string &name : RunningEvents(tour)) {
        const IEventModel *model = FindEvent(name);
        const auto *promise = model ? model->GetComponent<IWinPromise>() : nullptr;
        // The event must be able to report progress, since HasComeOn() asks for that later. The
        // notes are stored along with the name for comparison after the win.
        if (promise && promise->IsMade() && dynamic_cast<const IProgressEvent *>(model))
            promises.Set(name, NotesOf(*model));
    }
}

Objection PromisesAreKept(Tour &tour, const TourArguments &) {
    for (const auto &[name, notes] : tour.Memory("promises")) {
        const IEventModel *model = FindEvent(name);
        // Either sign is enough: progress, or notes that differ from before. A quest whose notes
        // went from {"left":3} to {"left":2} passes even without progress. An event whose model is
        // gone by now is not held against the win.
        if (model && !HasComeOn(*model) && NotesOf(*model) == notes.AsText())
            return "The win has brought nothing to " + std::string(name);
    }
    return {};
}

// "every event has been there" passes the largest int32_t as the level, so no entry is left out
// for being too high.
const TourVocabulary eventWords(
    "Live events",
    {{"let the events NAMES run",
      "at once, whatever their days; a tour begins without any: entries of content/backend/calendar, with commas",
      LetEventsRun},
     {"let the next events run",
      "as many of those that have not been there as may run side by side at the player's level", LetNextEventsRun},
     {"let no events run", "",
      [](Tour &tour, const TourArguments &) { tour.Backend().Steer<Calendar>()->Choose(std::vector<std::string>()); }},
     {"begin the running events", "as their popups do, where they wait for the player", BeginEvents},
     {"remember what a win will bring", "as the card before the level tells it", RememberPromises}},
    {{"the running events are there", "in the game", RunningEventsAreThere},
     {"every event has been there", "",
      [](Tour &tour, const TourArguments &) { return EventsHaveBeenThere(tour, std::numeric_limits<int32_t>::max()); }},
     {"every event of his level has been there", "",
      [](Tour &tour, const TourArguments &) {
          // The level is read when the check runs, so events opened by levels won during the tour
          // are demanded too.
          return EventsHaveBeenThere(tour, Norvex::ServiceRef<User>()->UnlockedLevel());
      }},
     {"all events are gone", "from the game", AllEventsAreGone},
     {"the win has brought what was promised", "", PromisesAreKept}},
    TellBackendOfNewcomers);

}

}
