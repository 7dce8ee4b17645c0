/*
 * Decides on entering an animator state whether the player gets the mini game. OnStateEntered
 * either fires the trigger AFFIRMATIVE at once or starts a load that ends in OnLoaded. Once the
 * game is shown, MiniGameEndedDispatcher::OnEnded fires the same trigger, and OnStateExited
 * destroys the instance.
 */
#include "Game/Launch/MiniGameState.h"

#include "Game/Configuration/MiniGameConfig.h"
#include "Game/Flow/IGameController.h"
#include "Game/Launch/TitleScreenController.h"
#include "Game/Player/User.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Random.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Stage.h"

namespace Tarrowby {

static void LeaveMiniGame() {
    Norvex::ServiceRef<IGameController>()->StateAnimator().SetTrigger(GameControllerState::AFFIRMATIVE);
}

float MiniGameState::EnablingProbability(const MiniGameConfig *config) {
    if (!config)
        return 1;
    const int64_t now = Norvex::DateTimeUtil::GetUnixTime();
    std::optional<int32_t> latest;
    for (const auto &[start, probability] : config->TimedProbabilities) {
        // An empty optional is less than any value, so the first start that has passed needs no
        // special case. With starts at 100 and 200, the time 150 gives 100, and so does 200
        // itself; from 201 on it is 200.
        if (start < now && start > latest)
            latest = start;
    }
    return latest ? *config->TimedProbabilities.Find(*latest) : config->ProbabilityEnabled;
}

bool MiniGameState::IsMiniGameEnabled() {
    User &user = *Norvex::ServiceRef<User>();
    const auto *config = FindConfig<MiniGameConfig>();
    // The config is tested before its fields are read. The random number comes last, so it is
    // drawn only if all the other conditions hold, and anew at each entry into the state.
    return user.Sessions().FirstSession() && user.UnlockedLevel() == 1 && config && config->Enabled &&
           config->FirstSessionMiniGameEnabled && SharedRandom().NextFloat() <= EnablingProbability(config);
}

void MiniGameState::OnStateEntered(Animator &, const AnimatorStateInfo &) {
    if (!IsMiniGameEnabled())
        return LeaveMiniGame();
    Norvex::Services::Asset()
        ->Load<SceneObject>(miniGameTemplate, Norvex::AssetLoadPriority::High)
        ->WithValue(Delegate(this, &MiniGameState::OnLoaded));
}

void MiniGameState::OnLoaded(const Ref<SceneObject> &model) {
    // With no model there is no game that could call OnEnded, so the state has to be left here.
    if (!model)
        return LeaveMiniGame();
    miniGame = Instantiate(model);
    // The title screens are switched off only once the mini game exists, so they stay visible
    // while it loads.
    for (const TitleScreenController *title : Stage::Current().FindComponents<TitleScreenController>())
        title->Host()->SetActive(false);
}

void MiniGameState::OnStateExited(Animator &, const AnimatorStateInfo &) { Destroy(miniGame); }

void MiniGameEndedDispatcher::OnEnded() const { LeaveMiniGame(); }

void MiniGameState::Describe(TypeDescription<MiniGameState> type) {
    type.Base<AnimatorBehaviour>().Fields<&MiniGameState::miniGameTemplate>();
}
void MiniGameEndedDispatcher::Describe(TypeDescription<MiniGameEndedDispatcher> type) {
    // Described as a method so that the template can call it.
    type.Base<Component>().Methods<&MiniGameEndedDispatcher::OnEnded>();
}
DESCRIBED_TYPE(MiniGameState, "Tarrowby.MiniGameState")
DESCRIBED_TYPE(MiniGameEndedDispatcher, "Tarrowby.MiniGameEndedDispatcher")

}
