#pragma once

#include "Engine/Analytics/AnalyticsDataSource.h"

// Data for analytics about how the difficulty of the level was tuned to its player.
namespace Tarrowby {

// How the player's recent history has changed the number of moves, and the figures behind that.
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
