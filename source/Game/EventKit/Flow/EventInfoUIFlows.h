#pragma once

#include "Game/EventKit/Flow/EventUIFlow.h"

namespace Tarrowby {

// Shows the popup that explains an event, while that is active.
class BaseEventInfoUIFlow : public EventPopupUIFlow, public IEventUIFlow {
public:
    static void Describe(TypeDescription<BaseEventInfoUIFlow> type);

protected:
    void CreateQueue() override;
    // This event's own; none where designers have set none.
    std::shared_ptr<EventPopupConfig> InfoPopupConfig() { return InstanceOf(infoPopupConfig); }

private:
    PopupTemplate infoPopupConfig;
};

// What the event's badge opens, and what others may ask for by this class.
class DefaultEventInfoUIFlow : public BaseEventInfoUIFlow, public IDefaultPopupFlow {
public:
    static void Describe(TypeDescription<DefaultEventInfoUIFlow> type);
};

// Introduces the event. Who asks CanBegin first shows it once for each event.
class DefaultEventActivateUIFlow final : public BaseEventInfoUIFlow, public IActivateEventUIFlow {
public:
    bool CanBegin() const override;

    static void Describe(TypeDescription<DefaultEventActivateUIFlow> type);

protected:
    void Exit() override;
};

// The same as their base, as a component that an event can be asked for by its class.
class DefaultEventStandaloneInfoUIFlow : public BaseEventInfoUIFlow {
public:
    static void Describe(TypeDescription<DefaultEventStandaloneInfoUIFlow> type);
};

// The card of the next level follows.
class DefaultEventStandaloneInfoToPreLevelUIFlow final : public DefaultEventStandaloneInfoUIFlow {
public:
    static void Describe(TypeDescription<DefaultEventStandaloneInfoToPreLevelUIFlow> type);

protected:
    void Exit() override;
};

}
