#pragma once

#include "Game/LiveEvents/EventUIFlow.h"

namespace Tarrowby {

// Shows the popup that explains an event, while that is active.
class BaseEventInfoUIFlow : public EventPopupUIFlow, public IEventUIFlow {
public:
    static void Describe(TypeDescription<BaseEventInfoUIFlow> type);

protected:
    void CreateQueue() override;

private:
    PopupTemplate infoPopupConfig;
};

// The same, as a component that an event can be asked for by its class.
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
