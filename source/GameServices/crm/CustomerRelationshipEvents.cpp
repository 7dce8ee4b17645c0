/*
 * Presents the events of one trigger, either a single one or a series, and reports what the player
 * does with them. SetCurrent chooses the event that the getters, seen() and complete() refer to,
 * and BuildPopup connects its popup to seen() and OnButtonClick. The analytics values are shared
 * state: seen() starts them with a new click id, a click may exchange them for those of an offer,
 * and complete() sends what is there by then. In a series, hasNext() moves on to the next event.
 */
#include "GameServices/crm/CustomerRelationshipEvents.h"

#include "Foundation/Lenient.h"
#include "GameServices/analytics/CRMv2AnalyticsInnerTracker.h"
#include "GameServices/crm/CustomerRelationshipManagerV2.h"

namespace gs::crm {

using analytics::CRMv2Event;
using data::Data;

BaseCustomerRelationshipEvent::BaseCustomerRelationshipEvent(CustomerRelationshipManagerV2 &manager,
                                                             system::SystemServices &sys, std::string trigger,
                                                             popup::PopupFactory &popupFactory)
    : manager(&manager), sys(sys), _trigger(std::move(trigger)), popupFactory(&popupFactory) {}

void BaseCustomerRelationshipEvent::SetCurrent(const std::string &eventId, const Dictionary &event) {
    currentId = eventId;
    currentEvent = event;
    const Dictionary own = DictionaryAt(event, "data");
    // An event without "data" gets an empty dictionary, so that seen() can write to it; only
    // without an event does the data stay null.
    currentData = own || !event ? own : Dictionary();
    link = Lenient<std::string>(currentData, "link");
}

int64_t BaseCustomerRelationshipEvent::expireAt() const { return Lenient<int64_t>(currentEvent, "ts").value_or(-1); }

std::string BaseCustomerRelationshipEvent::type() const {
    return Lenient<std::string>(currentEvent, "type").value_or("");
}

popup::Popup *BaseCustomerRelationshipEvent::BuildPopup() {
    if (!currentEvent || !currentEvent.Has("popup"))
        return nullptr;
    try {
        popup::Popup *popup = popupFactory->build(currentId, currentEvent);
        // A popup without a display object is returned all the same, but its showing and its
        // clicks aren't reported.
        if (popup && popup->hasDisplayObject()) {
            popup->onPopupShown.Add(Delegate(this, &BaseCustomerRelationshipEvent::seen));
            // Keeps the id and the event by value: in a series, another event may be the current
            // one by the time the button is clicked.
            popup->onButtonClick.Add({this, [this, eventId = currentId, event = currentEvent](const auto &args) {
                                          OnButtonClick(eventId, event, args.id);
                                      }});
        }
        return popup;
    } catch (...) {
        LoggerFactory::GetLogger("gs.crm.CustomerRelationshipEvent")
            .Error("Error during popup initialization on trigger {0} and event {1}", _trigger, currentId,
                   std::current_exception());
        return nullptr;
    }
}

void BaseCustomerRelationshipEvent::seen() {
    if (!currentEvent || !manager)
        return;
    const std::string clickId = Format("{0}-{1}", sys.EpochMilliseconds(), sys.RandomString(16));
    // Drops the values of an earlier showing, including those taken over from an offer.
    analytics = {{"click_id", clickId}};
    // Starts from the stored link, so a second showing replaces the click id instead of adding
    // another. "page" becomes "page?click_id=...", and "page?x=1" becomes "page?x=1&click_id=...".
    if (link)
        currentData.Set("link", *link + (link->find('?') == std::string::npos ? "?click_id=" : "&click_id=") + clickId);
    manager->markSeen(_trigger, currentId, analytics);
}

void BaseCustomerRelationshipEvent::complete() {
    if (!currentEvent || !manager)
        return;
    // Works on a copy, so that "comp_id" doesn't get into later reports.
    const Dictionary values = Data::Clone(analytics);
    // A sale reports "comp_sale". A deep link of the type "web_url" reports "comp_reeng" if its
    // link equals its "deeplink", and "comp_install" if they differ or there is no link. Other
    // events get no "comp_id". The comparison uses the link without the click id, as it would
    // never match otherwise.
    if (type() == "sale")
        values.Set("comp_id", "comp_sale");
    else if (type() == "deep_link" && Lenient<std::string>(currentData, "type") == "web_url")
        values.Set("comp_id",
                   link && link == Lenient<std::string>(currentData, "deeplink") ? "comp_reeng" : "comp_install");
    manager->markComplete(_trigger, currentId, values, ValueAt(currentEvent, "actionIds"));
}

void BaseCustomerRelationshipEvent::OnButtonClick(const std::string &eventId, const Dictionary &event,
                                                  const std::string &buttonId) {
    if (!manager)
        return;
    const std::string type = Lenient<std::string>(event, "type").value_or("");
    // In these events the id of a button is also the key of an offer in "data". The offer's own
    // analytics values replace the current ones, and stay for a later complete(); only the click
    // id of the showing is carried over. Cancelling or closing chooses no offer and changes
    // nothing.
    if (type.starts_with("more_") && buttonId != "cancel" && buttonId != "close") {
        const Value clickId = ValueAt(analytics, "click_id");
        const Dictionary offer = DictionaryAt(DictionaryAt(event, "data"), buttonId);
        const Dictionary ofOffer = DictionaryAt(offer, "analytics");
        analytics = ofOffer ? ofOffer : Dictionary();
        analytics.Set("click_id", clickId);
    }
    const Dictionary values = Data::Clone(analytics);
    // For a "map_badge", each button is reported as "open_popup".
    values.Set("button_id", type == "map_badge" ? "open_popup" : buttonId);
    manager->AnalyticsHelper().TrackEvent(CRMv2Event::PROMO_CLICKED, _trigger, eventId, event, values);
}

// --- A single event ---

HostsideCustomerRelationshipEvent::HostsideCustomerRelationshipEvent(
    CustomerRelationshipManagerV2 &manager, system::SystemServices &sys, const std::string &trigger,
    const std::string &eventId, const Dictionary &event, popup::PopupFactory &popupFactory)
    : BaseCustomerRelationshipEvent(manager, sys, trigger, popupFactory) {
    // Called for its check alone; the value isn't needed here.
    Data::Get<std::string>(event, "type");
    SetCurrent(eventId, event);
}

popup::Popup *HostsideCustomerRelationshipEvent::popup() {
    if (!isBuilt) {
        _popup = BuildPopup();
        // A failed building is tried again at the next call. After a success it isn't repeated, so
        // a popup that was destroyed later gives null and isn't built anew.
        isBuilt = bool(_popup);
    }
    return _popup.Get();
}

// --- Several events ---

WaterfallCustomerRelationshipEvent::WaterfallCustomerRelationshipEvent(CustomerRelationshipManagerV2 &manager,
                                                                       system::SystemServices &sys,
                                                                       const std::string &trigger,
                                                                       std::deque<Dictionary> events,
                                                                       popup::PopupFactory &popupFactory)
    : BaseCustomerRelationshipEvent(manager, sys, trigger, popupFactory), events(std::move(events)) {}

bool WaterfallCustomerRelationshipEvent::hasNext() {
    // Must be read before setupNext(), which takes an event off the list. With two events the
    // calls return true, true and false, and the third leaves no current event.
    const bool isAnyLeft = !events.empty();
    setupNext();
    return isAnyLeft;
}

void WaterfallCustomerRelationshipEvent::setupNext() {
    // Clears the last event first, so nothing of it remains when the list is empty or the next
    // event has no "__id".
    SetCurrent("", nullptr);
    currentPopup = nullptr;
    if (events.empty())
        return;
    const auto id = Data::Get<std::string>(events.front(), "__id");
    SetCurrent(id, events.front());
    events.pop_front();
    // An event that appears twice in the series uses the same popup again. It is built anew only
    // if the building failed before or the popup is gone.
    if (!popups[id])
        popups[id] = BuildPopup();
    currentPopup = popups[id];
}

}
