/*
 * Compares a board with the editor's list of block definitions: how many of each block may lie on
 * it, which configurations and shared assets the level needs for them, and how deep the board must
 * be. Blocks that spawners can create count as needed too, so the factories are walked as well as
 * the board. The list is fetched once, in the constructor, and without it the checks report
 * nothing and no asset is needed. The object keeps references to the board and the context text,
 * so both must outlive it.
 */
#include "LevelEditor/Board/Checks/ElementChecks.h"

#include "LevelEditor/Board/Checks/BoardContents.h"
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Files/SubAssets.h"

namespace LevelEditor {

using namespace MatchGame;
using Editing = PexlarProjectHelpers_LevelEditing;

ElementChecks::ElementChecks(const BoardModel &board, const std::string &context)
    : board(board), context(context), config(PexlarConfigBoardInspector::Current()) {}

// A block of the right name counts only if it lies at its definition's default depth.
int32_t ElementChecks::CountOnBoard(const BlockDefinition &definition) const {
    int32_t count = 0;
    for (const BlockModel *block : board.GetBlocksWithName(definition.Id()))
        count += block->Depth() == definition.DefaultDepth();
    return count;
}

void ElementChecks::CheckLimits() const {
    if (!config)
        return;
    for (const BlockDefInfo &info : config->blockDefinitions) {
        // A maximum below 1 means that there is no limit, so 0 doesn't forbid a block.
        if (info.maxAllowed < 1 || !info.definition)
            continue;
        const int32_t count = CountOnBoard(*info.definition);
        Editing::AssertValidator(count <= info.maxAllowed, Format("({0}); {1} max number exceeded ({2}, allowed: {3})",
                                                                  context, info.Name(), count, info.maxAllowed));
    }
}

// The names of the blocks that the board's spawners create.
static std::set<NameId> SpawnedKinds(const BoardModel &board) {
    std::set<NameId> kinds;
    std::set<const BlockModelFactoryDefinition *> walked;
    const auto walk = [&](const auto &self, const BlockModelFactoryDefinition *factory) -> void {
        // Factories may refer to each other in a circle, and several tiles may share one. The
        // insertion fails for a factory that was seen before, which ends the recursion and saves
        // repeated walks.
        if (!factory || !walked.insert(factory).second)
            return;
        for (const FactoryBlock &made : BlocksOf(*factory, true))
            kinds.insert(IdOf(made.block->blockDefinition));
        for (const BlockModelFactoryDefinition *each : FactoriesOf(*factory))
            self(self, each);
    };
    for (const TileModel &tile : board.Tiles())
        walk(walk, tile.spawnerFactory);
    return kinds;
}

std::set<const DataAsset *> ElementChecks::NeededAssets() const {
    std::set<const DataAsset *> needed;
    const std::set<NameId> spawned = SpawnedKinds(board);
    // The conditional yields a temporary vector, which the loop keeps alive until it ends. Without
    // the editor's list that vector is empty, and so is the result.
    for (const BlockDefInfo &info : config ? config->blockDefinitions : std::vector<BlockDefInfo>()) {
        if (info.definition && (CountOnBoard(*info.definition) > 0 || spawned.contains(info.definition->Id())))
            std::ranges::transform(info.dependentAssets, std::inserter(needed, needed.end()), &Ref<DataAsset>::Get);
    }
    return needed;
}

// Works in two steps. First it groups the listed blocks by the exact type of configuration they
// need, then it compares for each type whether the level has such a configuration with whether it
// has such a block.
void ElementChecks::CheckConfigs(const DataAsset &mainAsset, const BoardStateDefinition &state,
                                 int32_t factoryUsers) const {
    if (!config)
        return;
    struct Users {
        const Type *configType;
        std::vector<const BlockDefinition *> blocks;
    };
    // Types of configurations with the blocks that need them, in the order of the editor's list.
    std::vector<Users> configs;
    // Adds a block to the entry of its configuration's type, or opens a new entry at the end. Each
    // type is thus judged once, together with all blocks that need it.
    const auto note = [&](const DataAsset &asset, const BlockDefInfo &info) {
        const Type &type = Type::OfObject(asset);
        auto known = std::ranges::find(configs, &type, &Users::configType);
        if (known == configs.end())
            known = configs.insert(configs.end(), {&type, {}});
        known->blocks.push_back(info.definition.Get());
    };
    for (const BlockDefInfo &info : config->blockDefinitions) {
        if (!info.definition)
            continue;
        for (const Ref<ConfigDefinition> &dependent : info.dependentConfigs) {
            // AssertValidator returns true when its condition fails, so only a set reference is
            // followed here.
            if (!Editing::AssertValidator(bool(dependent), "Null dependent config: " + info.definition->Name()))
                note(*dependent, info);
        }
        // Shared assets may be of other types. The cast gives null for those, and they play no
        // part in this check.
        for (const Ref<DataAsset> &shared : info.dependentAssets) {
            if (dynamic_cast<const ConfigDefinition *>(shared.Get()))
                note(*shared, info);
        }
    }

    const std::set<NameId> spawned = SpawnedKinds(board);
    for (const auto &[type, blocks] : configs) {
        int32_t configCount = PexlarUtils::GetSubAssetCount(&mainAsset, *type);
        // Adds the listed configurations that lie in other files, which several levels share.
        const PexlarUtils::SubAssets own = PexlarUtils::FindSubAssets(&mainAsset, *type);
        // A listed configuration that is also a sub-asset of the level was counted above. With one
        // sub-asset that is listed too, and one of the same type from another file, the count is 1
        // + 0 + 1 = 2.
        for (const Ref<DataAsset> &listed : state.definitions)
            configCount += listed && &Type::OfObject(*listed) == type && !Includes(own, listed);
        // For factories the caller's number decides, and the blocks noted for this type are
        // ignored.
        int32_t blockCount = type == &Type::Of<FactoriesConfigDefinition>() ? factoryUsers : 0;
        if (type != &Type::Of<FactoriesConfigDefinition>()) {
            // A block that can be spawned adds 1 to its count on the board, so 3 on the board and
            // a spawner for it give 4. Later only the difference between 0 and more matters.
            for (const BlockDefinition *block : blocks)
                blockCount += CountOnBoard(*block) + int32_t(spawned.contains(block->Id()));
        }
        const std::string name(type->Name());
        const auto isAlone = [&](const Ref<DataAsset> &listed) {
            return listed && &Type::OfObject(*listed) == type &&
                   Includes(HouseRules::Current().names.configsWithoutBlocks, listed->Identifier());
        };
        // One listed configuration that the house rules allow without blocks exempts its whole
        // type from both reports below.
        if (std::ranges::any_of(state.definitions, isAlone))
            continue;
        // Reported apart from the general mismatch to give a clearer message. The continue keeps
        // the same problem from being reported twice.
        if (configCount > 0 && blockCount < 1) {
            Editing::AssertValidator(false, Format("({0}) No block needs the {1}", context, name));
            continue;
        }
        // Passes if exactly one side is true: 0 blocks with 0 configurations, or 4 blocks with 1.
        // It fails for 4 blocks with 0 configurations. The two numbers needn't be equal.
        Editing::AssertValidator((blockCount < 1) != (configCount > 0),
                                 Format("({0}) Config mismatch potential error ({1}): config#({2}), # on board({3})",
                                        context, name, configCount, blockCount));
    }
}

// The size must be greater than the configured depth, not just equal: a depth of 5 asks for at
// least 6 layers.
void ElementChecks::CheckDepth() const {
    Editing::AssertValidator(!config || board.Size().z > config->MaxBoardDepth(),
                             Format("({0}) Board depth too low: {1}", context, board.Size().z),
                             Norvex::InfoType::Error);
}

}
