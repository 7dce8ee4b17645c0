#pragma once

#include "Engine/Analytics/AnalyticsDataSource.h"

// How the difficulty of the level was tuned to its player.
namespace Tarrowby {

// The changes of the moves by the player's recent history, and what they go by.
class EveryoneHardDeltaDataSource final : public Norvex::AnalyticsDataSource {
public:
    EveryoneHardDeltaDataSource();
    static void Describe(TypeDescription<EveryoneHardDeltaDataSource> type);

private:
    void ProvideModifiers();
    void ProvideStatistics();
};

// What the server has tuned, and how each move went.
class DTEDataSource final : public Norvex::AnalyticsDataSource {
public:
    DTEDataSource();
    static void Describe(TypeDescription<DTEDataSource> type);

private:
    static Dictionary DTE();
    static Dictionary MoveByMove();
};

}
