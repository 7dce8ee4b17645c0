#pragma once

#include "Game/Player/Boosters.h"

#include "Engine/UI/Screens/UIFlow.h"

#include <deque>

namespace MatchGame {
class BoardController;
class MorphBlock;
}

namespace Norvex {
class AnimatorViewParameter;
}

namespace Tarrowby {

// Gives the player the boosters that were chosen for the level, are free for a while, or were earned with an advert:
// first those that land on the board, then those that play an effect, such as further moves. It has to exist when a
// level is loaded.
class PreGameInventoryBoosterUIFlow : public Target, public Norvex::IUIFlow {
public:
    static constexpr std::string_view EAB_PLACEMENT_HANDLER = "EABPlacementHandler";

    // spawnParameter is the animation with which boosters appear on the board, except those from an advert.
    explicit PreGameInventoryBoosterUIFlow(const Ref<Norvex::AnimatorViewParameter> &spawnParameter);

    void Begin(Action onComplete, std::string source = {}) override;

protected:
    // Collects the boosters that there are to give, and applies them.
    virtual void ProcessBoosters();
    // Calls AddCanvasEffect for a booster that plays an effect, and AddBooster for any other.
    void Add(const TrackableBooster &booster, int32_t count);
    virtual void AddBooster(const TrackableBooster &booster, int32_t count);
    virtual void AddCanvasEffect(const TrackableBooster &booster, int32_t count) {
        canvasEffectsToPlay.push_back({booster, count});
    }
    virtual void Apply();
    virtual int32_t GetBoosterToCanvasEffectType(const TrackableBooster &booster) const;
    virtual void OnBoosterAdded();
    virtual void OnFinished();
    // Lets the booster fly to its block, which changes when it lands.
    virtual void ShowBoardBoosterEffect(MatchGame::MorphBlock &command, MatchGame::BoardController &board,
                                        const Action &onComplete);
    virtual void ShowAdsRewardedBoardBoosterEffect(MatchGame::MorphBlock &command, MatchGame::BoardController &board,
                                                   const Action &onComplete);

private:
    struct Use {
        TrackableBooster booster;
        int32_t count;
    };

    void OnLevelLoaded() { canConsume = true; }
    void OnLevelLost() { canConsume = false; }
    void AddToBoard(Use use);
    void PlayCanvasEffects();

    const Ref<Norvex::AnimatorViewParameter> boosterSpawnParameter;
    std::vector<Use> boosterContainer;
    std::deque<Use> canvasEffectsToPlay;
    // Boosters that are still on their way to the board.
    int32_t numBoosters = 0;
    // False after a loss: boosters that come then have been paid for, and are not taken from the player's stock.
    bool canConsume = false;
    Action onFlowComplete;
};

// Plays the effect that puts boosters on the board, for those that are free for a limited time.
class PreGameTimedBoostersUIFlow final : public Norvex::IUIFlow {
public:
    void Begin(Action onComplete, std::string source = {}) override;
};

}
