#pragma once

#include "Engine/UI/Screens/CanvasEffect.h"
#include "Hostside/Text/Label.h"

#include <string_view>

namespace Norvex {
class SoundDefinition;
class Tweener;
}

namespace Tarrowby {

// Further moves for a level: their number appears and flies to the moves counter.
class PlusXMovesEffect final : public Norvex::CanvasEffect {
public:
    // The effect of a booster; 0 for those that don't add moves.
    static int32_t TypeFor(std::string_view boosterName);

    Routine Play(Action onEffectComplete, int32_t loopTimes) override;

    static void Describe(TypeDescription<PlusXMovesEffect> type);

private:
    int32_t GetTotalMovesToAddCount(int32_t loopTimes) const;
    void OnLanded(int32_t moves, const Action &onEffectComplete);

    Ref<Label> count;
    // What flies.
    Ref<Transform> token;
    Ref<Norvex::Tweener> tweener;
    Ref<Norvex::SoundDefinition> introSoundDefinition;
    // In seconds, until the number flies.
    float delayBetweenMoves = 1;
};

}
