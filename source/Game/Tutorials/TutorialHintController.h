#pragma once

#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Hostside/Scene/Component.h"

#include <map>

namespace MatchGame {
class BlockView;
class BoardDepthId;
class ResolveStart;
}

namespace Norvex {
class View;
}

namespace Tarrowby {

// Makes the blocks that a tutorial wants moved wiggle again and again, until the player makes a move. Until then the
// usual hints are off.
class TutorialHintController final : public Component {
public:
    void StartHintAnimation(int32_t blockKey) { TriggerHint(blockKey, true); }
    void StopHintAnimation(int32_t blockKey) { TriggerHint(blockKey, false); }

    static void Describe(TypeDescription<TutorialHintController> type);

private:
    void OnCreated() override;

    void OnLevelLoadComplete();
    void OnLevelUnloadComplete() { hintTimer.Stop(); }
    void OnShowTutorialBoardHint(Norvex::ShowTutorialBoardHint &event);
    void OnResolveStart(MatchGame::ResolveStart &command);

    Routine RepeatHints();
    void TriggerHint(int32_t blockKey, bool start);
    void ShowEffect(int32_t blockKey, const MatchGame::BlockView &block);
    void DiscardEffect(int32_t blockKey);

    Ref<MatchGame::BoardDepthId> depthId;
    // In seconds.
    float interval = 1;
    // The animator parameter that ends the wiggling; null if the blocks come to rest by themselves.
    Ref<Norvex::AnimatorViewParameter> animIdle;
    Ref<Norvex::AnimatorViewParameter> animWiggle;
    // An effect on each of the wiggling blocks; may be null.
    Ref<Norvex::View> hintEffect;

    std::vector<Vector2Int> hintBlocks;
    std::map<int32_t, Ref<Norvex::View>> activeEffects;
    Routine hintTimer;
};

}
