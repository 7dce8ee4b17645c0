#pragma once

#include "Game/Debug/IDebugService.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Foundation/Types.h"

namespace Tarrowby {

class BiscaneWalkQuestModel;

// Starts a timebox that lasts as long as the walk should. If the walk ends before the timebox, an error is logged once
// in each run of the app.
class BiscaneWalkDebugLogger final : public IBiscaneWalkDebugLogger {
public:
    // Does nothing if the walk doesn't run, or a timebox runs already.
    static void StartTimeboxIfNeeded(const BiscaneWalkQuestModel &walk);
    // Removes the timebox. Called when the walk has left the calendar.
    static void StopTimebox();
    void LogSnapshot() override;

    static void Describe(TypeDescription<BiscaneWalkDebugLogger> type);

private:
    // Null if no timebox runs.
    static Norvex::ITimeboxService::Timebox IsTimeboxRunning();
    static bool IsEventRunning(const BiscaneWalkQuestModel *walk);
    static std::string Report(const Norvex::ITimeboxEventModel &timer, const BiscaneWalkQuestModel *walk);

    bool alreadyLogged = false;
};

}
