#pragma once

#include "Game/Debug/IDebugService.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Types.h"

namespace Tarrowby {

class BiscaneWalkQuestModel;

// Follows the walk by a timer that runs as long as it should. Once in each run it writes to the log that the walk has
// ended before its timer.
class BiscaneWalkDebugLogger final : public IBiscaneWalkDebugLogger {
public:
    // For a walk that runs, unless there is one already.
    static void StartTimeboxIfNeeded(const BiscaneWalkQuestModel &walk);
    // The walk has left the calendar.
    static void StopTimebox();
    void LogSnapshot() override;

    static void Describe(TypeDescription<BiscaneWalkDebugLogger> type);

private:
    // None without one that runs.
    static Norvex::ITimeboxService::Timebox IsTimeboxRunning();
    static bool IsEventRunning(const BiscaneWalkQuestModel *walk);
    static std::string Report(const Norvex::ITimeboxEventModel &timer, const BiscaneWalkQuestModel *walk);

    bool alreadyLogged = false;
};

}
