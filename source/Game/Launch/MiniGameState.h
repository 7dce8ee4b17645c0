#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Animation/AnimatorBehaviour.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

class MiniGameConfig;

// Lets some new players begin with a small game of its own. For all others, the state sets "Affirmative" at once.
class MiniGameState final : public AnimatorBehaviour {
public:
    // How likely a new player gets the small game: the latest timed probability that has begun, or else the plain one.
    // 1 if config is null.
    static float EnablingProbability(const MiniGameConfig *config);

    static void Describe(TypeDescription<MiniGameState> type);

private:
    void OnStateEntered(Animator &animator, const AnimatorStateInfo &state) override;
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;
    static bool IsMiniGameEnabled();
    void OnLoaded(const Ref<SceneObject> &model);

    WeakReference miniGameTemplate;
    Ref<SceneObject> miniGame;
};

// Called by the mini game's template when the game is over.
class MiniGameEndedDispatcher final : public Component {
public:
    void OnEnded() const;

    static void Describe(TypeDescription<MiniGameEndedDispatcher> type);
};

}
