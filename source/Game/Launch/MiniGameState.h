#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Animation/AnimatorBehaviour.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

class MiniGameConfig;

// Starts some new players with a mini game. For all others, triggers "Affirmative" at once, which leaves this state.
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

// Leaves MiniGameState when the mini game's template calls OnEnded.
class MiniGameEndedDispatcher final : public Component {
public:
    void OnEnded() const;

    static void Describe(TypeDescription<MiniGameEndedDispatcher> type);
};

}
