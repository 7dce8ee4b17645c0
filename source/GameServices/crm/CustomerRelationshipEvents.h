#pragma once

#include "GameServices/crm/CustomerRelationshipManager.h"
#include "GameServices/popup/PopupFactory.h"

#include <deque>

namespace gs::crm {

class CustomerRelationshipManagerV2;

// What both kinds of events do: they build the popup, and tell the manager once it was seen, clicked and completed. An
// event that is kept beyond the client's end tells nobody any more.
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

    // Prepared by the manager; none where nothing is current any more.
    void SetCurrent(const std::string &eventId, const Dictionary &event);
    // For the current event. One that cannot be built is logged, and there is none.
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
    // Without a click id: a badge is shown again and again.
    OptionalText link;
    // Of the last showing, with the "click_id" that ties together what comes of it.
    Dictionary analytics;
};

// One event.
class HostsideCustomerRelationshipEvent final : public BaseCustomerRelationshipEvent {
public:
    // Without a type it is a DataError.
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

// Several events, one after the other. Nothing is current before the first hasNext().
class WaterfallCustomerRelationshipEvent final : public BaseCustomerRelationshipEvent {
public:
    // Each event has its id as "__id".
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
