#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Game/Levels/Help/AbstractHintModule.h"

namespace MatchGame {
class ResolveEnd;
class ResolveStart;
}

namespace Norvex {
class EventService;
}

namespace Tarrowby {

class HintController;

class HintControllerServiceInstaller final : public Norvex::AbstractServiceInstaller<HintController> {
public:
    struct Config {
        std::vector<Ref<AbstractHintModuleDefinition>> hintModules;
        static void Describe(TypeDescription<Config> type);
    };

    static void Describe(TypeDescription<HintControllerServiceInstaller> type);

protected:
    void SetConfigurationObject() override;

private:
    Config config;
};

// Helps a player who hesitates. Each kind of hint is a module. This class tells the modules how the level goes, so that
// they show hints only while the player could act, and never during a tutorial.
class HintController final : public Target {
public:
    HintController(const HintControllerServiceInstaller::Config &config, Norvex::EventService &eventService,
                   MatchGame::ILevelManager &levelManager);

    // Whether a level is being played.
    bool CanTriggerHint() const { return canTriggerHint; }
    bool TriggerHintsDisabled() const { return disableHint || isResolving; }

    bool canTriggerHint = false;
    bool disableHint = false;
    bool isResolving = false;

    static void Describe(TypeDescription<HintController> type);

private:
    void OnLevelLoadComplete();
    void OnLevelUnloadComplete();
    // Adds or removes the handlers of events that matter only while a level is loaded.
    void ListenToEvents(bool listens);

    void OnLevelStart();
    void OnLevelEnd();
    void OnDisableBoardHints();
    void OnEnableBoardHints() { disableHint = false; }
    void OnAdvanceNextBoard();
    void OnInputChange(MatchGame::InputStateChangeEvent &event);
    void OnResolveStart(MatchGame::ResolveStart &command);
    void OnResolveEnd(MatchGame::ResolveEnd &) { isResolving = false; }

    Norvex::EventService &eventService;
    MatchGame::ILevelManager &levelManager;
    std::vector<std::unique_ptr<AbstractHintModule>> hintModules;
    Norvex::BusHandlers handlers;
};

}
