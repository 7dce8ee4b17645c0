/*
 * Answers the flow's question whether a lost level is played again. PerformAction keeps the
 * animator and picks a branch by the current world's type. Each branch ends in Affirmative or
 * Close, at once or, for the Biscane walk, after its popup. Both lead to Answer, which sets the
 * replay flag and one trigger.
 */
#include "Game/Flow/DisplayLoseLevelPopup.h"

#include "Game/Flow/IGameController.h"
#include "Game/LiveEvents/IslandStroll/IBiscaneWalkQuestModel.h"
#include "Game/LiveEvents/NewMechanicsReveal/INewMechanicsRevealQuestModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void DisplayLoseLevelPopup::PerformAction(Animator &animator) {
    // Has to come before the switch: most branches answer at once, and Answer does nothing without
    // an animator.
    asker = &animator;
    animator.ResetTrigger(GameControllerState::AFFIRMATIVE);
    animator.ResetTrigger(GameControllerState::NEGATIVE);
    switch (Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>()->Type()) {
    case WorldType::DEFAULT:
    case WorldType::RAINBOW_RUN:
        return ShowDefaultLoseLevel();
    case WorldType::BISCANE_WALK:
        return ShowBiscaneWalkLose();
    case WorldType::TIER_CHALLENGE:
        return ShowTierChallengeLose();
    case WorldType::FLEXIBLE_SIDE_CONTENT:
        return ShowFlexibleSideContentLose();
    }
    // A type outside the cases still gets an answer, since the flow would otherwise wait in this
    // state.
    Norvex::Services::GetLogger<DisplayLoseLevelPopup>().Error("Unable to show lose level for your current WorldType");
    Close();
}

void DisplayLoseLevelPopup::ShowDefaultLoseLevel() {
    if (INewMechanicsRevealQuestModel::ShouldSkipTryAgainPopup())
        Close();
    else
        Affirmative();
}

void DisplayLoseLevelPopup::ShowBiscaneWalkLose() {
    const Norvex::ServiceRef<Norvex::IQuestModelManager> quests;
    const auto walk = quests ? quests->GetFirstActiveQuest<IBiscaneWalkQuestModel>() : nullptr;
    // Without the quest service or an active walk there is no popup to wait for, so the answer is
    // given now.
    if (!walk)
        return Close();
    const std::shared_ptr<Norvex::PopupConfig> config = walk->NewFailurePopupConfig();
    // The flag is ignored: shown or not, the popup leads to Close.
    watch.Begin(config, {this, [this](bool) { Close(); }});
    Norvex::Services::Popup()->DisplayImmediate(config);
}

void DisplayLoseLevelPopup::Answer(bool replays) {
    // Emptying asker first means that a second answer in the same visit finds null and sets
    // nothing.
    const Ref<Animator> animator = std::exchange(asker, {});
    if (!animator)
        return;
    // The flag goes before the trigger, so that it is already right when the trigger moves the
    // flow on.
    animator->SetBool(GameControllerState::REPLAY_LEVEL, replays);
    animator->SetTrigger(replays ? GameControllerState::AFFIRMATIVE : GameControllerState::NEGATIVE);
}

void DisplayLoseLevelPopup::Describe(TypeDescription<DisplayLoseLevelPopup> type) { type.Base<AbstractStateAction>(); }
DESCRIBED_TYPE(DisplayLoseLevelPopup, "Tarrowby.DisplayLoseLevelPopup")

}
