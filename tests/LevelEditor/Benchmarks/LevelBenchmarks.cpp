#include "Foundation/ProcessState.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Board/Checks/HouseRules.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Plugins/ValidationResult.h"
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelGames.h"

#include <benchmark/benchmark.h>

// Benchmarks for what the board editor finds out about whole levels.
namespace LevelEditor {

namespace {

// Measures the thousand games of level 57 that the editor plays. The first game should be over after at most 300 ms,
// and all games after 3 s.
void QuickWinRate(benchmark::State &state) {
    const MatchGame::BaseBoardServices services;
    const auto level = ContentLoader::Current().Load<MatchGame::AbstractLevelDefinition>("levels/057");
    for (auto _ : state) {
        const MatchGame::RunningLevelGames games({level.Get(), MatchGame::SimplePlayer::Greedy, 1000, 1});
        while (games.Count() < state.range(0))
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}
BENCHMARK(QuickWinRate)->ArgName("games")->Arg(1)->Arg(1000)->Unit(benchmark::kMillisecond)->UseRealTime();

// All checks should take at most 3 s, including loading.
void CheckAllLevels(benchmark::State &state) {
    for (auto _ : state) {
        const Owned<PexlarConfig> config = CreateAsset<PexlarConfig>();
        config->configDB = {ContentLoader::Current().Load<HouseRules>("pexlar/board/HouseRules"),
                            ContentLoader::Current().Load<PexlarConfigBoardInspector>("pexlar/board/Editor")};
        PexlarConfig::SetInstance(config.get());
        for (const std::string &guid : PexlarAssetDatabase::FindAssets("t:LevelDefinition", {"content/levels"})) {
            const auto result = std::make_shared<PexlarError>(PexlarError::ErrorContext::AssetValidation);
            PexlarProjectHelpers::ValidateAsset(
                PexlarAssetDatabase::LoadMainAssetAtPath(PexlarAssetDatabase::GUIDToAssetPath(guid)), result,
                std::nullopt);
        }
    }
    ResetProcessState();
}
BENCHMARK(CheckAllLevels)->Unit(benchmark::kMillisecond)->Iterations(1);

}

}
