#pragma once

#include "Game/Events/BoosterEvents.h"
#include "MatchGame/Simulator/Input.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/AssetInstaller.h"

#include <deque>

namespace MatchGame {
class IBoardController;
class ILevelManager;
struct LevelLoadComplete;
}

namespace Tarrowby {

// Places boosters on the board, such as those chosen before the level. Each waits until the one before it is done.
class BoardBoosterController final : public Target {
public:
    // A booster's name, and the input by which the board's mechanics receive it.
    struct BoosterData {
        std::string name;
        Ref<MatchGame::InputDefinition> input;
        static void Describe(TypeDescription<BoosterData> type);
    };
    struct Config {
        std::vector<BoosterData> data;
        static void Describe(TypeDescription<Config> type);
    };

    BoardBoosterController(const Config &config, MatchGame::ILevelManager &levelManager);

    static void Describe(TypeDescription<BoardBoosterController> type);

private:
    struct QueueData {
        const Type *inputType;
        AddBoosterToBoard booster;
        // Whether the booster brings a random special piece instead of the one that it is named after.
        bool generic;
    };

    void OnLevelLoadComplete(MatchGame::LevelLoadComplete &event);
    void OnLevelUnloadComplete();
    void OnAddBoosterToBoard(AddBoosterToBoard &event);
    void ProcessNextPreGameBooster();
    void OnResolved(const Action &onComplete);

    const Config config;
    MatchGame::ILevelManager &levelManager;
    std::deque<QueueData> queue;
    bool processing = false;
    Norvex::BusHandlers handlers;
};

class BoardBoosterControllerInstaller final : public Norvex::AbstractServiceInstaller<BoardBoosterController> {
public:
    static void Describe(TypeDescription<BoardBoosterControllerInstaller> type);

protected:
    void BindDependencies() override { bindServiceNonLazy = true; }
    void SetConfigurationObject() override;

private:
    BoardBoosterController::Config config;
};

}
