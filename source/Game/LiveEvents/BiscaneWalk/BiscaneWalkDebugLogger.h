#pragma once

namespace Tarrowby {

class BiscaneWalkQuestModel;

// Follows the walk by a timer that runs as long as it should.
struct BiscaneWalkDebugLogger {
    // For a walk that runs, unless there is one already.
    static void StartTimeboxIfNeeded(const BiscaneWalkQuestModel &walk);
};

}
