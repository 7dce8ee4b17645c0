/*
 * Answers questions about the events and purchases that have arrived in the backend's analytics
 * database. Counting looks at all events, whereas the search for a later event moves through them:
 * each hit is noted in the tour's "analytics" memory, and the next search considers only what was
 * tracked after it. A tour can thus check an order of events by asking for one after the other.
 */
#include "Application/Tours/Tour.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "StandIns/Backend/Analytics/AnalyticsCollector.h"

namespace Tarrowby {

namespace {

// The sort key for the order in which events were tracked, which may not be the order in which they arrived.
std::pair<std::string, int64_t> PlaceOf(const Dictionary &event) {
    // Pairs compare by session first and by number only within the same session. The number is
    // converted to an integer so that 9 comes before 10, which it would not as text.
    return {Convert<std::string>(event["session"]), Convert<int64_t>(event["number"])};
}

// A subset test: each wanted field must be there with an equal value, and further fields in the
// data don't matter. With no wanted fields it holds for any data.
bool HasFields(const Dictionary &data, const Dictionary &fields) {
    for (const auto &[key, value] : fields) {
        const Value *found = data.Find(key);
        if (!found || *found != value)
            return false;
    }
    return true;
}

// Looks only at events after the one that was found last.
Objection HasLaterEvent(Tour &tour, const std::string &id, const Dictionary &fields) {
    const Dictionary memory = tour.Memory("analytics");
    const Value *last = memory.Find("last");
    std::string others;
    for (const Dictionary &event : tour.Backend().Steer<StandIns::AnalyticsCollector>()->Events()) {
        // The event found last is skipped too, so the same one can't be found twice. If number 7
        // was the last, 5 and 7 of that session are passed over and 8 is looked at.
        if (last && PlaceOf(event) <= PlaceOf(last->AsDictionary()))
            continue;
        const std::string name(event["id"].AsText());
        const Dictionary data = event["data"].AsDictionary();
        if (name == id && HasFields(data, fields)) {
            // The mark moves only on a hit, so a failed search can be repeated. A hit also leaves
            // behind whatever was tracked before it: after finding number 9, a search no longer
            // finds number 8.
            memory.Set("last", Dictionary{{"session", event["session"]}, {"number", event["number"]}});
            return {};
        }
        // An event of the right name got here because its fields differ, so its data is listed as
        // well; for others the name is enough.
        others += "\n" + name + (name == id ? " " + Json::Stringify(data) : "");
    }
    return "The backend's database only goes on with:" + others;
}

Objection HasReportedTimes(Tour &tour, const TourArguments &with) {
    const std::vector<Dictionary> events = tour.Backend().Steer<StandIns::AnalyticsCollector>()->Events();
    const auto count = std::ranges::count_if(
        events, [id = Value(with.Text(0))](const Dictionary &event) { return event["id"] == id; });
    return Unless(count == with.Number(1), Format("It was {0} times", count));
}

Objection HasRecordedPurchase(Tour &tour, const TourArguments &with) {
    for (const Dictionary &purchase : tour.Backend().Steer<StandIns::AnalyticsCollector>()->Purchases()) {
        if (purchase["product"] == Value(with.Text(0)))
            return {};
    }
    return "The backend's database has no such purchase";
}

const TourVocabulary analyticsWords(
    "Analytics", {},
    {{"event ID was reported NUMBER times", "by what the backend's database has", HasReportedTimes},
     {"a recorded purchase of PRODUCT", "for money", HasRecordedPurchase},
     {"a later event ID", "is in its database, after the last one that was found",
      [](Tour &tour, const TourArguments &with) { return HasLaterEvent(tour, with.Text(0), Dictionary()); }},
     {"a later event ID with VALUE", "that has these fields among others", [](Tour &tour, const TourArguments &with) {
          return HasLaterEvent(tour, with.Text(0), with.Json(1).AsDictionary());
      }}});

}

}
