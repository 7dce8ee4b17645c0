#include "GameServices/system/SystemServices.h"

#include <algorithm>

namespace gs::system {

Foundation::Connection SystemServices::DeeplinkEvent::Add(const Handler &handler) {
    for (const std::string &link : std::vector(deeplinks))
        handler(link);
    return signal.Add(handler);
}

void SystemServices::DeeplinkEvent::AddForEach(const Handler &handler) {
    repeated.Add(handler);
    Add(handler);
}

void SystemServices::AddDeeplink(const std::string &link, bool announce) {
    const bool isKnown = std::ranges::count(OnDeeplink.deeplinks, link) > 0;
    if (!isKnown)
        OnDeeplink.deeplinks.push_back(link);
    if (announce)
        (isKnown ? OnDeeplink.repeated : OnDeeplink.signal).Raise(link);
}

void SystemServices::RegisterGSEventHandler(std::string_view eventId, const GSEventHandler &handler) {
    if (handler)
        registeredEvents[std::string(eventId)].Add(handler);
}

void SystemServices::NotifyEvent(std::string_view eventId) const {
    if (const auto found = registeredEvents.find(eventId); found != registeredEvents.end())
        found->second.Raise({std::string(eventId)});
}

}
