/*
 * Keeps the saved state of a walk: the level the player stands on, the unlocked level, the best
 * scores and whether a walk back is due. Activate puts both levels at 1 silently, while Reset also
 * restarts the quest and dispatches an event, on which the island loads its unlocked level again.
 * Scores sit in one dictionary keyed by level number as text, and ResetProgression leaves them
 * alone. A tracking class at the end reads the same model for analytics.
 */
#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/Sources/EventLevelMappingComponents.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkDebugLogger.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/EventService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Foundation/TimeLeft.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

void BiscaneWalkQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                       QuestModelManager &questModelManager) {
    BaseRandomLevelPoolQuestModel::Initialize(id, questManager, questModelManager);
    // The key must stay the same as in RoundInProgress and SetRoundInProgress.
    AtStake::GiveUp(*this, "roundInProgress");
}

void BiscaneWalkQuestModel::Activate() {
    BaseRandomLevelPoolQuestModel::Activate();
    ResetProgression(false);
    SetAttemptCount(AttemptCount() + 1);
    BiscaneWalkDebugLogger::StartTimeboxIfNeeded(*this);
}

void BiscaneWalkQuestModel::OnQuestModelRemoved(QuestModelRemoved &event) {
    // The event can be about another quest, whose removal must not stop this walk's timebox.
    if (event.QuestModel == this)
        BiscaneWalkDebugLogger::StopTimebox();
    BaseRandomLevelPoolQuestModel::OnQuestModelRemoved(event);
}

bool BiscaneWalkQuestModel::CanMakeProgressOnLevelWin() const {
    // Replaying an earlier level makes no progress: with level 3 unlocked, a win on level 2 gives
    // false.
    return levelProgressionManager->Type() == WorldType::BISCANE_WALK && IsActive() &&
           levelDataPayload->CurrentLevel() == levelDataPayload->UnlockedLevel();
}

std::string BiscaneWalkQuestModel::GetLevelMapping(int32_t levelId) const {
    auto *levels = GetComponent<EventLevelMappingComponent>();
    return levels ? levels->GetLevelMapping(levelId) : "";
}

bool BiscaneWalkQuestModel::CanShowIntroPopup() {
    // The comparison is strict: with the default cooldown, 21600 seconds after the last showing is
    // still too early.
    return IntroPopupCooldown() < TimeSince(IntroPopupSeenAt(), DateTimeUtil::GetUnixTime());
}

// --- Scores ---

int32_t BiscaneWalkQuestModel::CurrentScore() const {
    return Lenient<int32_t>(Scores(), ToText(CurrentLevel())).value_or(0);
}
void BiscaneWalkQuestModel::SetCurrentScore(int32_t score) {
    if (!Scores())
        SetScores(Dictionary());
    if (const Dictionary scores = Scores())
        scores.Set(ToText(CurrentLevel()), score);
}
// Entries that don't convert to a number count as 0, so scores of 300, 450 and an unreadable one
// give 750.
int32_t BiscaneWalkQuestModel::TotalScore() const {
    int32_t total = 0;
    if (const Dictionary scores = Scores())
        for (const auto &[level, score] : scores)
            total += TryConvert<int32_t>(score).value_or(0);
    return total;
}
void BiscaneWalkQuestModel::SaveScore(int32_t score) {
    // Marked even if the score turns out to be no new best.
    SetMilestoneReached(true);
    if (score <= CurrentScore())
        return;
    SetCurrentScore(score);
    user->ApplyChanges();
}

// --- Restarting ---

void BiscaneWalkQuestModel::ResetProgression(bool dispatchEvent) {
    SetUnlockedLevel(1);
    SetCurrentLevel(1);
    SetWantFlowReset(false);
    // Done before the dispatch, so that listeners already find level 1 unlocked.
    user->ApplyChanges();
    if (dispatchEvent)
        Services::Event()->Dispatch<BiscaneWalkResetProgression>();
}

void BiscaneWalkQuestModel::Reset() {
    questManager().ResetQuest(Id());
    ResetProgression(true);
    // Progress is refreshed only once the levels are back at 1, and the state check comes last, so
    // that both see the restarted walk.
    RefreshLastProgress();
    ServiceRef<QuestStateController>()->Check();
}

void BiscaneWalkQuestModel::Describe(TypeDescription<BiscaneWalkQuestModel> type) {
    type.Base<BaseRandomLevelPoolQuestModel>().Mark(
        EventSettings().Has<int32_t>("worldId", "levelCount", "popupCooldown"));
}
DESCRIBED_TYPE(BiscaneWalkQuestModel, "Tarrowby.BiscaneWalkQuestModel")

// Reports the walk to analytics, with the level that the player stands on.
class BiscaneWalkQuestTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(IEventModel &) const override { return "piewalk"; }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *walk = dynamic_cast<const BiscaneWalkQuestModel *>(&model);
        return walk ? walk->LevelCount() : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *walk = dynamic_cast<const BiscaneWalkQuestModel *>(&model);
        return walk ? walk->CurrentLevel() : 0;
    }
    // Based on the level stood on, not on levels won: level 2 of 5 gives 40, and level 5 of 5
    // gives 100 before it is won. Halves go to the even number, so 1 of 8, which is 12.5, gives
    // 12.
    int32_t GetCompletionRate(IEventModel &model) const override {
        const int32_t levels = GetRequiredQuantity(model);
        return levels > 0 ? int32_t(RoundHalfEven(float(*GetCurrentQuantity(model)) / float(levels) * 100)) : 0;
    }

    static void Describe(TypeDescription<BiscaneWalkQuestTracking> type) { type.Base<BaseQuestTracking>(); }
};
DESCRIBED_TYPE(BiscaneWalkQuestTracking, "Tarrowby.BiscaneWalkQuestTracking")

}
