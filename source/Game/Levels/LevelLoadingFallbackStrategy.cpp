/*
 * Picks substitute levels from a shuffled list and moves on by one draw for each substitute won.
 * Both generators start from fixed seeds, and the user's offset counts the wins, so the
 * constructor can return to the same place by repeating that many draws.
 */
#include "Game/Levels/LevelLoadingFallbackStrategy.h"

#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

static constexpr int32_t SEED = 672310;
static constexpr int32_t LEVEL_SEED = 1370277;
static constexpr size_t NUMBER_OF_FALLBACK_LEVELS = 400;

LevelLoadingFallbackStrategy::LevelLoadingFallbackStrategy(User &user) : user(user), random(SEED) {
    // With an offset of 0 nothing is drawn and currentRandom stays 0, which selects the first
    // entry of the shuffled list.
    for (int32_t won = 0; won < user.FallbackLevelOffset(); ++won)
        DrawNext();
    if (Platform::IsWeb && user.FallbackLevelOffset() > 1)
        Logger().Warn("LevelLoadingFallbackStrategy: FallbackLevelOffset: {0}, currentRandom: {1}",
                      user.FallbackLevelOffset(), currentRandom);
    GenerateFallbackLevels();
    Norvex::Services::Event()->AddEventHandler<MatchGame::LevelPreWinEvent>(
        this, &LevelLoadingFallbackStrategy::OnLevelPreWin);
}

Norvex::TypedLogger &LevelLoadingFallbackStrategy::Logger() {
    return Norvex::Services::GetLogger<LevelLoadingFallbackStrategy>();
}

void LevelLoadingFallbackStrategy::GenerateFallbackLevels() {
    const auto *mapping = Norvex::Services::Config()->Get<LevelMappingConfig>();
    if (!mapping) {
        Logger().Error("GenerateFallbackLevels: LevelMappingConfig is null, cannot generate fallback levels.");
        fallbackLevels = {"lv12397d"};
        return;
    }
    fallbackLevels = mapping->LevelNames();
    // Shuffled before it is cut, so that the list can hold any mapped level and not just the first
    // 400.
    Norvex::Randomizer(LEVEL_SEED).ShuffleList(fallbackLevels);
    if (fallbackLevels.size() > NUMBER_OF_FALLBACK_LEVELS)
        fallbackLevels.resize(NUMBER_OF_FALLBACK_LEVELS);
}

std::string LevelLoadingFallbackStrategy::CurrentLevelDefinition() const {
    // With 400 levels, a draw of 1005 selects index 205.
    return fallbackLevels.empty() ? "" : fallbackLevels[currentRandom % fallbackLevels.size()];
}

std::vector<std::string> LevelLoadingFallbackStrategy::Substitutes() const {
    std::vector<std::string> names = fallbackLevels;
    // Keeps the cyclic order: A B C D with C as the current level becomes C D A B.
    std::ranges::rotate(names, std::ranges::find(names, CurrentLevelDefinition()));
    return names;
}

void LevelLoadingFallbackStrategy::OnLevelPreWin() {
    if (!InUse)
        return;
    // The offset and the draw must advance together, as the constructor makes one draw per counted
    // win.
    user.SetFallbackLevelOffset(user.FallbackLevelOffset() + 1);
    user.ApplyChanges();
    DrawNext();
    Logger().Error("OnLevelPreWin: Fallback strategy InUse, FallbackLevelOffset incremented: {0}, currentRandom: {1}",
                   user.FallbackLevelOffset(), currentRandom);
}

}
