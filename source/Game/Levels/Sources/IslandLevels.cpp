/*
 * Loads the island's next level together with its board for the second engine, and separately
 * collects header data for the levels that a caller lists. LoadLevel can be overtaken by a newer
 * call while it waits, so the calls share wantedName and compare it with their own name after each
 * wait. LoadHeader fills the header cache, which answers later requests at once, and Keep removes
 * an entry that doesn't fit the level just loaded.
 */
#include "Game/Levels/Sources/IslandLevels.h"

#include "Game/Configuration/DifficultyMappingConfig.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Levels/Sources/PrototypeBoards.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

// Looked up on each call and dereferenced without a check, so the User service and its progression
// component must exist before a level or header is asked for.
static ILevelProgressionManager &Progression() {
    return *Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

Routine IslandLevels::LoadLevel(int32_t unlockedLevelId) {
    const std::string name = Progression().GetLevelBundleMapping(unlockedLevelId);
    // The exchange stores the new name and returns the old one. If they differ, both parts are
    // dropped before the first wait, so that nobody gets the earlier level meanwhile. If the same
    // name is asked for again, they stay available while it loads.
    if (std::exchange(wantedName, name) != name) {
        levelDefinition = nullptr;
        prototypeBoardState = nullptr;
    }
    // The event that this world belonged to has gone.
    if (name.empty())
        co_return;
    const auto definition = LevelDefinition::Load(name);
    co_await definition;
    // A newer call has asked for another level during the wait, so this result must not replace
    // that one's.
    if (wantedName != name)
        co_return;
    if (definition->Value())
        Keep(unlockedLevelId, *definition->Value());
    // The board is found by level number, while the definition is found by bundle name.
    const auto board = LoadPrototypeBoard(unlockedLevelId);
    co_await board;
    if (wantedName == name)
        prototypeBoardState = board->Value();
}

void IslandLevels::Keep(int32_t level, LevelDefinition &definition) {
    levelDefinition = &definition;
    // Drops a header that was read from another asset than the one that is played.
    const auto header = levelHeaderDataCache.find(level);
    // If the header of level 40 came from one bundle and another is now loaded for it, the entry
    // goes, and the next request for level 40 reads it anew.
    if (header != levelHeaderDataCache.end() && header->second.LevelBundleName != definition.Name())
        levelHeaderDataCache.erase(header);
}

bool IslandLevels::HasLoadedLevelDefinition() const { return bool(levelDefinition); }

LevelDefinition *IslandLevels::GetLevelDefinition(int32_t levelId) const {
    // A missing level is only logged. The caller gets null and has to deal with it, as
    // LevelChooser::Choose does by looking for a substitute.
    if (!levelDefinition)
        Console::Error(Format("You've tried to load a Level Definition {0} that is not currently loaded, "
                              "levelDefinition is null, worldType {1}",
                              levelId, Progression().Type()));
    return levelDefinition.Get();
}

void IslandLevels::LoadLevelsForHeaderData(const std::vector<int32_t> &levels, const HeaderCallback &callback) {
    for (const int32_t level : levels) {
        // Cached levels call back before this method returns, and others when their asset has
        // loaded, so the answers can come in another order than the levels.
        if (const auto header = levelHeaderDataCache.find(level); header != levelHeaderDataCache.end())
            callback(level, header->second.DifficultyIndicator);
        else
            LoadHeader(level, callback);
    }
}

static LevelHeaderData HeaderOf(const LevelDefinition &definition, int32_t level) {
    const LevelModel &model = definition.modelPrototype;
    // The values are matched to the fields of LevelHeaderData by position, so a change of order
    // there has to be made here too.
    return {
        model.difficultyIndicator,  DifficultyMappingConfig::LevelDifficultyIndicator(model.difficultyIndicator, level),
        model.GetScoreWithStars(1), model.GetScoreWithStars(2),
        model.GetScoreWithStars(3), definition.Name()};
}

void IslandLevels::LoadHeader(int32_t level, const HeaderCallback &callback) {
    const std::string name = Progression().GetLevelBundleMapping(level);
    // Until this level is made, another one is played in its place.
    if (!AssetServiceExtensions::LevelBundleExists(name))
        return;
    // Copies level, name and callback, since the caller's references may be gone when the load
    // ends.
    const auto onLoaded = [=, this](const Ref<LevelDefinition> &definition) {
        if (definition) {
            // The entry is stored before the callback runs, so the callback already finds it in
            // the cache.
            const LevelHeaderData &header = levelHeaderDataCache[level] = HeaderOf(*definition, level);
            return callback(level, header.DifficultyIndicator);
        }
        // After a failed load nothing is cached and the callback isn't called, so a later request
        // tries again.
        Norvex::AssetService::ClearBundleCacheNextLaunch();
        Console::Error(Format("LoadLevelDefinition levelDef is null for level {0}, worldType {1}, bundle {2}", level,
                              Progression().Type(), name));
    };
    AssetServiceExtensions::LoadLevelDefinition<LevelDefinition>(name)->WithValue({this, onLoaded});
}

void IslandLevels::Describe(TypeDescription<IslandLevels> type) { type.Base<WorldLevels>(); }
DESCRIBED_TYPE(IslandLevels, "Tarrowby.IslandLevels")

}
