/*
 * Detects a walk that vanishes too early by comparing it with a timebox that was started beside
 * it. StartTimeboxIfNeeded stores the walk's id and remaining time in the timebox; LogSnapshot
 * later logs an error if the timebox still runs while the walk doesn't. The stored id lets Report
 * look up the configuration of a walk that is gone. StopTimebox ends the comparison.
 */
#include "Game/LiveEvents/IslandStroll/BiscaneWalkDebugLogger.h"

#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Time.h"
#include "GameServices/Client.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using Norvex::Services;

Norvex::ITimeboxService::Timebox BiscaneWalkDebugLogger::IsTimeboxRunning() {
    const Norvex::ServiceRef<Norvex::ITimeboxService> timeboxes;
    const auto timer = timeboxes ? timeboxes->GetEvent(TimeboxEventType::BISCANEWALK_TIMER) : nullptr;
    // A timebox that is still stored but has less than 1 left counts as not running.
    return timer && timer->TimeLeft() >= 1 ? timer : nullptr;
}

bool BiscaneWalkDebugLogger::IsEventRunning(const BiscaneWalkQuestModel *walk) {
    return walk && walk->IsActiveWithTimeLeft();
}

// TimeLeft() is in milliseconds and the duration in seconds. The division rounds down, so 90,500
// gives 90, and rounding can't make the timebox outlast the walk.
void BiscaneWalkDebugLogger::StartTimeboxIfNeeded(const BiscaneWalkQuestModel &walk) {
    const Norvex::ServiceRef<Norvex::ITimeboxService> timeboxes;
    // Waits for the servers' time, without which the timebox could outlast the walk.
    if (ServersTime::IsKnown() && timeboxes && IsEventRunning(&walk) && !IsTimeboxRunning())
        timeboxes->AddEvent({.Id = std::string(TimeboxEventType::BISCANEWALK_TIMER),
                             .Duration = walk.TimeLeft() / 1000,
                             .Data = {{"Id", walk.Id()}}});
}

void BiscaneWalkDebugLogger::StopTimebox() {
    if (const Norvex::ServiceRef<Norvex::ITimeboxService> timeboxes; timeboxes)
        timeboxes->RemoveEvent(TimeboxEventType::BISCANEWALK_TIMER);
}

// True if the player has finished a round, and the next one hasn't begun. It begins when he visits the walk.
static bool IsBetweenRounds(const Norvex::QuestModelManager &quests) {
    const auto *walk = quests.GetFirstQuest<BiscaneWalkQuestModel>();
    // Between rounds the walk needn't be active although it has time left. Without this test
    // LogSnapshot could take it for a walk that has vanished.
    return walk && walk->State() == Norvex::QuestModelState::RewardsGranted && walk->TimeLeft() > 0;
}

void BiscaneWalkDebugLogger::LogSnapshot() {
    // Before the servers have told the time, the walk may be missing without having ended.
    if (alreadyLogged || !ServersTime::IsKnown())
        return;
    try {
        const auto timer = IsTimeboxRunning();
        const Norvex::ServiceRef<Norvex::QuestModelManager> quests;
        const auto *walk = quests ? quests->GetFirstActiveQuest<BiscaneWalkQuestModel>() : nullptr;
        if (!timer || IsEventRunning(walk) || (quests && IsBetweenRounds(*quests)))
            return;
        Services::GetLogger<BiscaneWalkDebugLogger>().Error(Report(*timer, walk));
        // Set only after the report has gone out. If building it throws, the flag stays false and
        // a later snapshot tries again.
        alreadyLogged = true;
    } catch (...) {
        Norvex::CaughtExceptionLogger::Error<BiscaneWalkDebugLogger>();
    }
}

std::string BiscaneWalkDebugLogger::Report(const Norvex::ITimeboxEventModel &timer, const BiscaneWalkQuestModel *walk) {
    const Value *stored = timer.Data() ? timer.Data().Find("Id") : nullptr;
    const std::string id(stored && stored->IsText() ? stored->AsText() : "");
    const std::string report = Format("BWTBid:{0}, BWTBleft:{1}", id, timer.TimeLeft());
    if (walk)
        return report +
               Format("BWQMid:{0}, BWQMactive:{1}, BWQMleft:{2}", walk->Id(), walk->IsActive(), walk->TimeLeft());
    // Without an id there is nothing to look up in the configuration.
    if (id.empty())
        return report;
    const auto client = Services::Client();
    const auto yesOrNo = [](bool is) { return is ? 'Y' : 'N'; };
    // Without a "quests" entry this is empty, and CFG becomes N.
    const Dictionary configured = Kelvane::CommonSdk::Data::Opt<Dictionary>(client->Config(), "quests", nullptr);
    // QMCFG tells whether the quest manager has a configuration for the id, CFG whether the
    // client's configuration has one. N and Y together mean that the entry exists, but the quest
    // manager doesn't give it.
    return report + Format(", BWQM:null, ID:{0}, QMCFG:{1}, CFG:{2}", id,
                           yesOrNo(bool(client->QuestManager().GetQuestConfig(id))),
                           yesOrNo(configured && configured.Find(id)));
}

void BiscaneWalkDebugLogger::Describe(TypeDescription<BiscaneWalkDebugLogger> type) {
    type.Interface<IBiscaneWalkDebugLogger>().Constructor<>();
}
DESCRIBED_TYPE(BiscaneWalkDebugLogger, "Tarrowby.BiscaneWalkDebugLogger")

}
