/*
 * Awards a gold medal for winning a level at the first attempt. The level events move a state kept
 * in the current world's medal data: loading takes it from NotAttempted to Attempted, a win from
 * there to Success, and a loss, a quit or a second load to Failed. Only the win pays, and it also
 * sets the flag that asks for the celebration.
 */
#include "Game/LiveEvents/GoldMedals/GoldMedalQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// Null if the current world's model keeps no gold medals. Looked up at each call, so the result
// follows a change of world.
IGoldMedalData *GoldMedalQuestModel::Medals() const {
    auto *world = dynamic_cast<IGoldMedalProgression *>(&levelProgressionManager->CurrentModel());
    return world ? &world->GoldMedalData() : nullptr;
}

bool GoldMedalQuestModel::CanMakeProgressOnLevelWin() const {
    const IGoldMedalData *medals = CountedMedals();
    // True during the first attempt: OnLevelLoadComplete sets this state, and a win, a loss or
    // another load ends it.
    return medals && medals->GetCurrentGoldMedalState() == GoldMedalStateEnum::Attempted;
}
bool GoldMedalQuestModel::ShowGoldMedalCelebration() const {
    const IGoldMedalData *medals = Medals();
    return medals && medals->ShowGoldMedalCelebration;
}

void GoldMedalQuestModel::Reward(int32_t quantity) {
    // The payment is labelled with the world's type and the level, so for level 12 the label ends
    // with "/12".
    Pay(Format("{0}/{1}", levelProgressionManager->Type(), levelProgressionManager->CurrentLevel()),
        {{"GoldMedal", quantity}});
    // Once paid, the rewards of this source are taken out of the reward flow, if there is one.
    if (const ServiceRef<IRewardFlowManager> shown; shown)
        shown->RemoveRewards(*RewardSource());
}

void GoldMedalQuestModel::AddEventListeners() {
    using Self = GoldMedalQuestModel;
    BaseTBQuestModel::AddEventListeners();
    handlers.Add<MatchGame::LevelLoadComplete>(this, &Self::OnLevelLoadComplete);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &Self::OnLevelWin);
    handlers.Add<MatchGame::LevelLoseEvent>(this, &Self::OnLevelLose);
    // Quitting costs the medal just as losing does.
    handlers.Add<MatchGame::LevelQuitEvent>(this, &Self::OnLevelLose);
}

void GoldMedalQuestModel::OnLevelLoadComplete() {
    IGoldMedalData *medals = CountedMedals();
    if (!medals)
        return;
    // Beginning a second attempt means that the first has failed.
    const GoldMedalStateEnum state = medals->GetCurrentGoldMedalState();
    // The state is read once and moves by one step per load. Two separate checks that each read it
    // again would take a fresh level straight to Failed. Success and Failed stay as they are.
    if (state == GoldMedalStateEnum::NotAttempted || state == GoldMedalStateEnum::Attempted)
        medals->ChangeState(state == GoldMedalStateEnum::NotAttempted ? GoldMedalStateEnum::Attempted
                                                                      : GoldMedalStateEnum::Failed);
}

void GoldMedalQuestModel::OnLevelWin() {
    IGoldMedalData *medals = CountedMedals();
    if (!medals)
        return;
    const GoldMedalStateEnum state = medals->GetCurrentGoldMedalState();
    const bool isEarned = state == GoldMedalStateEnum::NotAttempted || state == GoldMedalStateEnum::Attempted;
    // Written for wins without a medal too, so that the flag of an earlier win doesn't bring up
    // another celebration.
    medals->ShowGoldMedalCelebration = isEarned;
    if (!isEarned)
        return;
    // Leaving the earning states before paying means that a second win event for the same level
    // finds Success and pays nothing.
    medals->ChangeState(GoldMedalStateEnum::Success);
    medals->SetGoldMedalCount(medals->GoldMedalCount() + 1);
    Reward(1);
}

void GoldMedalQuestModel::OnLevelLose() {
    IGoldMedalData *medals = CountedMedals();
    if (!medals)
        return;
    medals->ShowGoldMedalCelebration = false;
    // A medal already won stays won: only a running first attempt can fail.
    if (medals->GetCurrentGoldMedalState() == GoldMedalStateEnum::Attempted)
        medals->ChangeState(GoldMedalStateEnum::Failed);
}

void GoldMedalQuestModel::Describe(TypeDescription<GoldMedalQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
DESCRIBED_TYPE(GoldMedalQuestModel, "Tarrowby.GoldMedalQuestModel")

}
