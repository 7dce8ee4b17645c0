#pragma once

#include "Game/Boosters/DesperateBuyUIGamePiece.h"
#include "Game/Boosters/GameMoveTweener.h"

#include "Engine/UI/Screens/CanvasEffect.h"
#include "Hostside/Animation/ClipPlayer.h"

#include <string_view>

namespace Tarrowby {

// A number of added moves: it appears, flies to the counter of moves, and is gone.
class PlusXMovesEffectMoveCount final : public Component {
public:
    Ref<DesperateBuyUIGamePiece> GamePiece;
    // The visible part of the number. Hidden until the number's animation starts.
    Ref<SceneObject> Container;

    // Flies the number to the counter, and adds the moves when it lands. With completeDBFlow, then reports their
    // purchase as complete.
    void StartPlayAnimation(const Action &onEffectComplete, int32_t totalMovesToAdd, bool scaleMoveCounter,
                            bool completeDBFlow);

    static void Describe(TypeDescription<PlusXMovesEffectMoveCount> type);

private:
    Routine Appear(Action onLanded);
    void Finish(const Action &onEffectComplete, bool completeDBFlow);

    Ref<GameMoveTweener> gameMoveTweener;
    Ref<ClipPlayer> DbMovesAnimation;
};

// Adds the moves of a booster that was chosen before the level: their number flies to the counter.
class PlusXMovesEffect : public Norvex::CanvasEffect {
public:
    // The WendalCanvasEffectType of the booster's effect; 0 for a booster that doesn't add moves.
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
    // The objects that fly to the counter, each with one number from GetMoveCountsToAdd. If there are more numbers than
    // objects, only the first object flies, with the total.
    std::vector<Ref<PlusXMovesEffectMoveCount>> moveCounts;
    Ref<Norvex::SoundDefinition> introSoundDefinition;
    // The pause before each number of added moves appears, in seconds.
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
