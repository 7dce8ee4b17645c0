#pragma once

#include "Game/Boosters/BoardBoosterTweener.h"
#include "Game/Boosters/GameMoveTweener.h"

#include "Engine/UI/Screens/CanvasEffect.h"
#include "Hostside/Canvas/Image.h"

// Effects at the start of a level that put free boosters on the board, besides those that the player has chosen.
namespace Tarrowby {

// An effect that places boosters. It ends when its clip has ended and all its boosters have landed.
class BoosterPlacingEffect : public Norvex::CanvasEffect {
public:
    static void Describe(TypeDescription<BoosterPlacingEffect> type);

protected:
    bool ProcessingComplete() const override { return numAnims == 0; }
    // Counts a booster whose flight begins, and returns the action to call when it has landed.
    Action BeginFlight();
    void Place(const std::string &boosterName, const std::string &boosterConst, const Action &onComplete,
               std::string_view flightStyle = {});

private:
    // Moves the boosters to their places on the board. If null, they just appear.
    Ref<BoardBoosterTweener> boardBoosterTweener;
    int32_t numAnims = 0;
};

// Places what the player's wins in a row have earned.
class WinStreakPreGameEffect : public BoosterPlacingEffect {
public:
    // Called by the clip.
    void AddBoardBoosters();

    static void Describe(TypeDescription<WinStreakPreGameEffect> type);

protected:
    void OnCreated() override;
    virtual bool GoesOnBoard(std::string_view boosterName) const { return boosterName != "PlusTwoMovesBooster"; }
    static void RecordUse(std::string_view boosterName);

    Ref<GameMoveTweener> gameMoveTweener;
    std::vector<std::string> winStreakBoosters;
};

class SugarStreakPreGameEffect final : public WinStreakPreGameEffect {
public:
    // Called by the clip. Adds one move, if the tier has the booster for moves.
    void AddMove();

    static void Describe(TypeDescription<SugarStreakPreGameEffect> type);

protected:
    void OnCreated() override;

private:
    // A picture of the mascot for each tier.
    std::vector<Ref<Sprite>> zededAprites;
    Ref<Image> superMascot;
};

class SurfStreakPreGameEffect final : public WinStreakPreGameEffect {
public:
    Routine Play(Action onEffectComplete, int32_t loopTimes) override;

    static void Describe(TypeDescription<SurfStreakPreGameEffect> type);

protected:
    bool GoesOnBoard(std::string_view boosterName) const override;
};

// Places one of each booster that is unlimited now.
class TimedBoostersPreGameEffect final : public BoosterPlacingEffect {
public:
    // A booster's name, and the other name by which the board knows it.
    struct BoosterNameToConstMap {
        std::string name;
        std::string toConst;
        static void Describe(TypeDescription<BoosterNameToConstMap> type);
    };

    Routine Play(Action onEffectComplete, int32_t loopTimes) override;
    // Called by the clip.
    void AddTimedBoosters();

    static void Describe(TypeDescription<TimedBoostersPreGameEffect> type);

protected:
    void OnCreated() override;

private:
    Ref<Component> hourGlass;
    std::vector<BoosterNameToConstMap> boosterNameToConstList;
    bool hasShow = true;
};

// Drops one booster on the board, by default a rainbow cake.
class SrcDropCanvasEffect final : public BoosterPlacingEffect {
public:
    Routine Play(Action onEffectComplete, int32_t loopTimes) override;

    static void Describe(TypeDescription<SrcDropCanvasEffect> type);

private:
    std::string pregameBoosterType = "RainbowCakeBooster";
    // Seconds from the landing until the effect reports its end, and from then until it is destroyed.
    float timeTillNextCanvasEffect = 1;
    float timeTillDestroy = 2;
};

}
