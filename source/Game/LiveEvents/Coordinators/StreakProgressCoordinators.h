/*
 * Carries the data for a progress coordinator together with the event whose state holds the
 * streak. Wins and losses have the same members but separate types, so that neither can be passed
 * for the other.
 */
#pragma once

#include "Game/LiveEvents/Coordinators/BaseProgressCoordinatorComponent.h"
#include "Game/LiveEvents/IEventTraits.h"

namespace Tarrowby {

// The event whose state holds the streak.
struct WinStreakProgressCoordinatorDataContext : BaseProgressCoordinatorDataContext {
    WinStreakProgressCoordinatorDataContext(Dictionary data, Ref<IHasStateData> stateData)
        : BaseProgressCoordinatorDataContext(std::move(data)), StateData(std::move(stateData)) {}

    Ref<IHasStateData> StateData;
};
struct LoseStreakProgressCoordinatorDataContext : BaseProgressCoordinatorDataContext {
    LoseStreakProgressCoordinatorDataContext(Dictionary data, Ref<IHasStateData> stateData)
        : BaseProgressCoordinatorDataContext(std::move(data)), StateData(std::move(stateData)) {}

    Ref<IHasStateData> StateData;
};

}
