#pragma once

#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/popup/PopupFactory.h"

#include <deque>

namespace gs::crm {

class CustomerRelationshipManagerV2;

// The base class of single events and series of events. Builds an event's popup, and tells the manager when it is seen,
// clicked and completed. Once the manager is destroyed, nothing is reported any more.
class BaseCustomerRelationshipEvent : public CustomerRelationshipEvent, public Target {
public:
    Dictionary data() const override { return currentData; }
    std::string eventId() const override { return currentId; }
    std::string trigger() const override { return _trigger; }
    int64_t expireAt() const override;
    std::string type() const override;
    void seen() override;
    void complete() override;

protected:
    BaseCustomerRelationshipEvent(CustomerRelationshipManagerV2 &manager, system::SystemServices &sys,
                                  std::string trigger, popup::PopupFactory &popupFactory);

    // Makes this event the current one. The manager must have prepared it. If `event` is null, there is no current
    // event any more.
    void SetCurrent(const std::string &eventId, const Dictionary &event);
    // Builds the popup of the current event. Returns null if the event has none, or if the building fails, which is
    // logged.
    popup::Popup *BuildPopup();

private:
    void OnButtonClick(const std::string &eventId, const Dictionary &event, const std::string &buttonId);

    const Ref<CustomerRelationshipManagerV2> manager;
    system::SystemServices &sys;
    const std::string _trigger;
    const Ref<popup::PopupFactory> popupFactory;

    std::string currentId;
    Dictionary currentEvent = nullptr;
    Dictionary currentData = nullptr;
    // The event's link without a click id: each showing adds a new one.
    OptionalText link;
    // Analytics values that this event reports. Each seen() makes a new "click_id", which later reports repeat.
    Dictionary analytics;
};

// A single event, not a series.
class HostsideCustomerRelationshipEvent final : public BaseCustomerRelationshipEvent {
public:
    // Throws a DataError if the event has no type.
    HostsideCustomerRelationshipEvent(CustomerRelationshipManagerV2 &manager, system::SystemServices &sys,
                                      const std::string &trigger, const std::string &eventId, const Dictionary &event,
                                      popup::PopupFactory &popupFactory);

    popup::Popup *popup() override;
    bool hasNext() override { return !std::exchange(nextCalled, true); }

private:
    Ref<popup::Popup> _popup;
    bool isBuilt = false;
    bool nextCalled = false;
};

// Several events, shown one after the other. Each hasNext() makes the next event the current one, so it must also be
// called before the first.
class WaterfallCustomerRelationshipEvent final : public BaseCustomerRelationshipEvent {
public:
    // Each of `events` must have its id as "__id".
    WaterfallCustomerRelationshipEvent(CustomerRelationshipManagerV2 &manager, system::SystemServices &sys,
                                       const std::string &trigger, std::deque<Dictionary> events,
                                       popup::PopupFactory &popupFactory);

    popup::Popup *popup() override { return currentPopup.Get(); }
    bool hasNext() override;

private:
    void setupNext();

    std::deque<Dictionary> events;
    std::map<std::string, Ref<popup::Popup>, std::less<>> popups;
    Ref<popup::Popup> currentPopup;
};

}
