/*
 * Gives validator tests a bingo model whose properties are plain facts, which a case can set by
 * name without running an event.
 */
#pragma once

#include "Game/EventKit/EventOfFacts.h"

#include "Game/LiveEvents/Bingo/IBingoModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

struct FakeBingo : EventOfFacts, IBingoV2GemModel {
    static void Describe(TypeDescription<FakeBingo>) {}
    FACT(Norvex::PlayerFacingStates, CurrentState)
    FACT(bool, IsStartPopupDue)
    FACT(bool, EndAutoPopDisabled)
    FACT(bool, HasInteractions)
    FACT(int32_t, CoinPayout)
};

}
