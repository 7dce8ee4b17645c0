#pragma once

#include "Game/Boosters/DesperateBuyUIGamePiece.h"
#include "Game/Boosters/GameMoveTweener.h"

#include "Engine/UI/Screens/CanvasEffect.h"
#include "Hostside/Animation/ClipPlayer.h"

#include <string_view>

namespace Tarrowby {

// One number of moves: it appears, flies to the counter of moves, and is gone.
class PlusXMovesEffectMoveCount final : public Component {
public:
    Ref<DesperateBuyUIGamePiece> GamePiece;
    // Shown while the number is in use.
    Ref<SceneObject> Container;

    // Flies the number to the counter, and adds the moves when it lands. It may also make the counter swell, and end a
    // purchase.
    void StartPlayAnimation(const Action &onEffectComplete, int32_t totalMovesToAdd, bool scaleMoveCounter,
                            bool completeDBFlow);

    static void Describe(TypeDescription<PlusXMovesEffectMoveCount> type);

private:
    Routine Appear(Action onLanded);
    void Finish(const Action &onEffectComplete, bool completeDBFlow);

    Ref<GameMoveTweener> gameMoveTweener;
    Ref<ClipPlayer> DbMovesAnimation;
};

// Further moves for a level, from a booster that was chosen before it.
class PlusXMovesEffect : public Norvex::CanvasEffect {
public:
    // The effect of a booster; 0 for those that don't add moves.
    static int32_t TypeFor(std::string_view boosterName);

    Routine Play(Action onEffectComplete, int32_t loopTimes) override;

    static void Describe(TypeDescription<PlusXMovesEffect> type);

protected:
    virtual int32_t GetTotalMovesToAddCount(int32_t loopTimes) const;
    // The moves that each flying number stands for.
    virtual std::vector<int32_t> GetMoveCountsToAdd(int32_t loopTimes) const {
        return {GetTotalMovesToAddCount(loopTimes)};
    }
    virtual bool IsPurchase() const { return false; }

private:
    // The numbers that fly. If there are fewer views than numbers, the first view carries the total.
    std::vector<Ref<PlusXMovesEffectMoveCount>> moveCounts;
    Ref<Norvex::SoundDefinition> introSoundDefinition;
    // In seconds, before each number.
    float delayBetweenMoves = 1;
};

// The moves that the player has bought after running out of them.
class DbPlusMovesEffect : public PlusXMovesEffect {
public:
    static void Describe(TypeDescription<DbPlusMovesEffect> type);

protected:
    int32_t GetTotalMovesToAddCount(int32_t loopTimes) const override;
    std::vector<int32_t> GetMoveCountsToAdd(int32_t loopTimes) const override;
    bool IsPurchase() const override { return true; }
};

class DbPlusMultiMovesEffect final : public DbPlusMovesEffect {
public:
    static void Describe(TypeDescription<DbPlusMultiMovesEffect> type);
};

}
