/*
 * Keeps one report's id, url and data fixed from construction on, next to a handler for its
 * outcome that can be detached. Persist writes the id, url and data to a dictionary but not the
 * handler, so a report read back from that dictionary can't get its handler from there.
 */
#pragma once

#include "GameServices/crm/v3/tracking/ActionEventTracker.h"

#include <memory>

namespace gs::crm::v3::tracking {

// A report that waits to be sent.
class TrackingEvent {
public:
    TrackingEvent(std::string id, std::string url, Dictionary data, TrackingEventHandler onResolved)
        : id(std::move(id)), url(std::move(url)), data(std::move(data)),
          onTrackingEventResolved(std::move(onResolved)) {}
    static std::shared_ptr<TrackingEvent> Create(std::string id, std::string url, Dictionary data,
                                                 TrackingEventHandler onResolved) {
        return std::make_shared<TrackingEvent>(std::move(id), std::move(url), std::move(data), std::move(onResolved));
    }
    static std::shared_ptr<TrackingEvent> FromObj(const Dictionary &persistedData);
    Dictionary Persist() const { return {{"i", id}, {"u", url}, {"d", data}}; }

    const std::string &Url() const { return url; }
    const Dictionary &Data() const { return data; }

    void NotifyTrackingResolvedResult(bool succeeded);
    void RemoveTrackingEventResponseHandler() { onTrackingEventResolved = {}; }

    // The data and the handler don't count: two events with the same id and url are equal even if
    // their data differ.
    bool operator==(const TrackingEvent &other) const { return id == other.id && url == other.url; }

private:
    const std::string id;
    const std::string url;
    const Dictionary data;
    TrackingEventHandler onTrackingEventResolved;
};

}
