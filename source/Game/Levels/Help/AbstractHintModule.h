#pragma once

#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Asset.h"
#include "Hostside/Frames/Routine.h"

namespace MatchGame {
class BoardController;
class ILevelManager;
struct InputStateChangeEvent;
}

namespace Tarrowby {

class HintController;

// One kind of hint. It has a timer of its own, which runs while the board waits for the player.
class AbstractHintModule : public Target {
public:
    struct Settings {
        // The seconds between two hints.
        float interval = 0;
        // The states of the input in which the timer runs.
        std::vector<int32_t> activeInputs;
        static void Describe(TypeDescription<Settings> type);
    };

    // In seconds. The first hint is delayed by a random time up to this.
    static constexpr float RANDOM_TIME_OFFSET = 2;

    AbstractHintModule(const Settings &settings, HintController &hintController,
                       MatchGame::ILevelManager &levelManager);

    // A disabled module reacts only to the loading and unloading of a level.
    bool Enabled = true;

    void OnLevelLoadComplete();
    void OnLevelStart();
    void OnResolveStart();
    void OnInputChange(const MatchGame::InputStateChangeEvent &event);
    // Hides the hint. The timer goes on.
    void StopHint();
    void OnLevelEnd();
    void OnLevelUnloadComplete();

protected:
    virtual void Reset() {}
    virtual void DoLevelLoadComplete() {}
    virtual void DoResolveStart() {}
    // Called when the timer starts, and when it stops.
    virtual void DoStartHint() {}
    virtual void DoStopHint() {}
    // Shows the hint. Called by the timer.
    virtual Routine DoHint() { co_return; }

    // Null between levels.
    MatchGame::BoardController *Board() const;

    MatchGame::ILevelManager &levelManager;
    // Not the board's randomizer: hints change nothing in how a level goes.
    Norvex::Randomizer randomizer{Norvex::Randomizer::RandomSeed()};

private:
    void StartHintTimer();
    void StopHintTimer();
    Routine HintTimer();

    const Settings timing;
    HintController &hintController;
    Routine timerRoutine;
};

class AbstractHintModuleDefinition : public DataAsset {
public:
    virtual std::unique_ptr<AbstractHintModule> CreateModule(HintController &hintController,
                                                             MatchGame::ILevelManager &levelManager) const = 0;
    static void Describe(TypeDescription<AbstractHintModuleDefinition> type);
};

template <typename Module>
class HintModuleDefinitionOf final : public AbstractHintModuleDefinition {
public:
    typename Module::Settings prototype;

    std::unique_ptr<AbstractHintModule> CreateModule(HintController &hintController,
                                                     MatchGame::ILevelManager &levelManager) const override {
        return std::make_unique<Module>(prototype, hintController, levelManager);
    }
    static void Describe(TypeDescription<HintModuleDefinitionOf> type) {
        type.template Base<AbstractHintModuleDefinition>().template Field<&HintModuleDefinitionOf::prototype>(
            "prototype");
    }
};

}
