#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// Shows the popup that explains an event, while the event is active.
class BaseEventInfoUIFlow : public EventPopupUIFlow, public IEventUIFlow {
public:
    static void Describe(TypeDescription<BaseEventInfoUIFlow> type);

protected:
    void CreateQueue() override;
    // Returns this event's own copy of the popup's config; null if designers have set none.
    std::shared_ptr<EventPopupConfig> InfoPopupConfig() { return InstanceOf(infoPopupConfig); }

private:
    PopupTemplate infoPopupConfig;
};

// The flow that the event's badge opens. Other code finds it by this class.
class DefaultEventInfoUIFlow : public BaseEventInfoUIFlow, public IDefaultPopupFlow {
public:
    static void Describe(TypeDescription<DefaultEventInfoUIFlow> type);
};

// Introduces the event, once. CanBegin is true until the popup was shown.
class DefaultEventActivateUIFlow final : public BaseEventInfoUIFlow, public IActivateEventUIFlow {
public:
    bool CanBegin() const override;

    static void Describe(TypeDescription<DefaultEventActivateUIFlow> type);

protected:
    void Exit() override;
};

// The flow that the info button of the event's tile on the welcome screen opens. The tile finds it by this class.
class DefaultEventStandaloneInfoUIFlow : public BaseEventInfoUIFlow {
public:
    static void Describe(TypeDescription<DefaultEventStandaloneInfoUIFlow> type);
};

// A flow that opens the card of the next level at its end.
class DefaultEventStandaloneInfoToPreLevelUIFlow final : public DefaultEventStandaloneInfoUIFlow {
public:
    static void Describe(TypeDescription<DefaultEventStandaloneInfoToPreLevelUIFlow> type);

protected:
    void Exit() override;
};

}
