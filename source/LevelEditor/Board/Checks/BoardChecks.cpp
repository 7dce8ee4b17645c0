/*
 * Checks a level's start position and reports through AssertValidator what is wrong or badly
 * tuned. ValidateBoardStateDef drives the work: it builds a BoardModel from the stored state,
 * checks the default colour factory and the goals, and then runs the checks that need the built
 * board, from particular blocks and dry columns to goal counts, runtime colours and portals.
 * AssertValidator returns true when its condition fails, and several functions use that to stop
 * before they rely on a wrong value. Names and limits come from HouseRules::Current(), where an
 * empty name or a negative level can turn a rule off.
 */
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"

#include "Foundation/Text.h"
#include "LevelEditor/Board/Checks/BoardContents.h"
#include "LevelEditor/Board/Checks/ElementChecks.h"
#include "LevelEditor/Board/Checks/LevelNames.h"
#include "LevelEditor/Board/PexlarConfigBoardInspector.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/SubAssets.h"
#include "MatchGame/Board/DryColumns.h"
#include "MatchGame/Board/PortalKey.h"
#include "MatchGame/Effects/GoalTargetRules.h"
#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Difficulty/RuntimeColorWeight.h"
#include "MatchGame/Mechanics/Spawners/SpawnOnCollect.h"

namespace LevelEditor {

using namespace MatchGame;
using Editing = PexlarProjectHelpers_LevelEditing;
using Norvex::InfoType;
using Key = BlockDataField::Key;

// Reports two kinds of trouble: a failed Validate() and an Error thrown while the board is built.
// A failed Validate() alone does not stop the attempt, so a board can still come back and get the
// later checks. The result is null after an Error or when the state has no board definition, so
// the caller must test it.
static std::unique_ptr<BoardModel> TryCreateBoard(const BoardStateDefinition &state, const std::string &context) {
    try {
        Editing::AssertValidator(state.Validate(), "(" + context + ") Failed validation");
        return CreateWholeBoard(state);
    } catch (const Error &error) {
        Editing::AssertValidator(false, "(" + context + ") Failed validation: " + error.Message());
    }
    return nullptr;
}

// --- Colours and goals ---

Editing::RareColors Editing::CheckBoardDynamicColorWeights(const BlockModelFactory *colorFactory,
                                                           const std::string &qualifiedAssetName, float minSpawnRate,
                                                           bool isRareColorDue) {
    // Sorts colours into two lists by their share of the summed weights, one for the dynamic and
    // one for the base weights. minSpawnRate is a fraction; only the message turns it into a
    // percentage. The lists stay empty for a missing factory, which is reported, and for one that
    // isn't random, which is not.
    RareColors rare;
    if (AssertValidator(colorFactory != nullptr, "(" + qualifiedAssetName + ") No default color factory"))
        return rare;
    const auto *const random = dynamic_cast<const RandomBlockModelFactory *>(colorFactory);
    if (!random)
        return rare;
    // Entries() isn't const, but changes nothing.
    const auto &entries = const_cast<RandomBlockModelFactory *>(random)->Entries();
    // Disabled entries add nothing to the totals, so they don't make the other colours look rarer
    // than they are.
    int32_t total = 0, totalDynamic = 0;
    for (const RandomBlockModelFactory::Entry &entry : entries) {
        if (entry.enabled)
            total += entry.weight, totalDynamic += entry.dynamicWeight;
    }
    // The limit itself still counts as rare: weight 1 in a sum of 4 is 0.25 and is rare at a
    // minSpawnRate of 0.25. A sum of 0 makes nothing rare and is tested first to avoid dividing by
    // zero.
    const auto isRare = [&](int32_t weight, int32_t sum) {
        return sum != 0 && float(weight) / float(sum) <= minSpawnRate;
    };
    for (const RandomBlockModelFactory::Entry &entry : entries) {
        if (isRare(entry.dynamicWeight, totalDynamic))
            rare.dynamic.push_back(entry.block->FirstVariantIndex());
        if (isRare(entry.weight, total))
            rare.base.push_back(entry.block->FirstVariantIndex());
    }
    // When a rare colour is due, at least one dynamic share must be at or below the limit. A
    // dynamic total of 0 fails here, since it leaves the list empty.
    AssertValidator(!isRareColorDue || !rare.dynamic.empty(),
                    Format("({0}) Not enough DWt under {1:0.##}%: {2}", qualifiedAssetName, minSpawnRate * 100,
                           rare.dynamic.size()));
    return rare;
}

void Editing::ValidateColorFactoryTunings(const BlockModelFactory *colorFactory, const BlockGoalSet &goals,
                                          const std::string &context, bool isRareColorDue) {
    // Gathers the colours and keys of the goals in one pass and then compares the colours with the
    // rare ones, because a colour that a goal asks for has to appear often enough. Only the first
    // block of a detector decides its colour and key.
    const RareColors rare = CheckBoardDynamicColorWeights(colorFactory, context, MIN_GOAL_SPAWN_PCT, isRareColorDue);
    const HouseRules::Names &names = HouseRules::Current().names;
    VariantSet goalColors;
    NameSet seen, reported;
    for (const BlockGoal &goal : goals.Goals()) {
        const BlockDetector *const detector = goal.blockDetector.Get();
        const std::string detectorName = detector ? detector->Name() : "";
        const bool grows = Includes(names.growingGoals, detectorName);
        // A goal in growingGoals may start at 0 if a mechanic raises it later, so it gets a
        // warning instead of an error. The test comes before the detector is examined, so goals
        // without a detector are covered too.
        AssertValidator(goal.count > 0,
                        "(" + context + ") Zero goal count" +
                            (grows ? ", make sure it goes with relating dynamic goal update mechanic" : ""),
                        grows ? InfoType::Warning : InfoType::Error);
        if (!detector || detector->blocks.empty())
            continue;
        const BlockDetector::Block &first = detector->blocks.front();
        std::string key = first.definition ? first.definition->Name() : first.modifier ? first.modifier->Name() : "";
        if (key == names.piece)
            goalColors.insert(first.variantIndex);
        if (!names.collectible.empty() && key == names.collectible) {
            AssertValidator(Includes(names.collectibleGoals, detectorName),
                            "(" + context + ") Not using " + Join(" or ", names.collectibleGoals));
        }
        // For these names the variant makes a goal distinct: variants 1 and 2 give keys ending in
        // 1 and 2, which are no duplicates. The number is added this late because the comparisons
        // above need the plain name.
        if (Includes(names.goalsByVariant, key))
            key += ToText(first.variantIndex);
        // The first goal with a key enters seen, the second enters reported and causes the
        // message, and a third finds its key in both and stays silent.
        if (!seen.Add(key) && reported.Add(key))
            AssertValidator(false, "(" + context + ") Duplicate goal: " + key);
    }
    // Used after the loop, when goalColors is complete. A colour can be reported twice, once for
    // its dynamic and once for its base share.
    const auto report = [&](const std::vector<int32_t> &colors, std::string_view what) {
        for (const int32_t color : colors)
            AssertValidator(!goalColors.contains(color),
                            Format("({0}) Goal block {1} has inadequate {2}", context, color, what), InfoType::Error);
    };
    report(rare.dynamic, "DCW");
    report(rare.base, "spawn rate");
}

// Checks that runtime colour weights can be computed for this board and that they keep the colours
// of the default table. state.boardDefinition must be set, which holds once a board has been
// built. Without tableColors the weights are still computed, but the colours aren't compared.
static void CheckRuntimeColors(BoardModel &board, const BoardStateDefinition &state, const std::string &context,
                               const std::optional<Editing::VariantSet> &tableColors) {
    const auto *const mechanic = dynamic_cast<const MechanicDefinitionOf<RuntimeColorWeight> *>(
        state.boardDefinition->runtimeColorWeightMechanicDefinition.Get());
    if (!mechanic || !HouseRules::Current().boards.checksRuntimeColors)
        return;
    const RuntimeColorWeight weights(mechanic->prototype);
    // Both calls below get the same list, so a single warning shows their errors together.
    RuntimeColorWeight::Errors errors;
    weights.ValidateColorRatios(state.runtimeColorInfo, false, &errors);
    const RuntimeColorWeight::WeightTable table = weights.GetColorTableWeights(
        board.ColorFactoryDefinition(), state.runtimeColorInfo, &board, &state.blockGoalSet, &errors);
    // The table is compared only if no errors came up, as a missing colour could otherwise be a
    // mere result of the trouble already reported.
    if (Editing::AssertValidator(errors.empty(), "(" + context + ") RuntimeColor: [" + Join(", ", errors) + "]",
                                 InfoType::Warning) ||
        !tableColors)
        return;
    // A row with a base weight of 0 counts as missing, just like no row at all. One such colour is
    // enough for the message.
    const bool isMissing = std::ranges::any_of(*tableColors, [&](int32_t color) {
        const auto found = table.find(color);
        return found == table.end() || found->second.base == 0;
    });
    Editing::AssertValidator(!isMissing,
                             "RuntimeColorWeight: generated color mismatch; disable RCW for this level to preserve WR");
}

// --- Particular blocks ---

static void CheckCover(const BoardModel &board, const BlockModel &cover, const std::string &name) {
    const HouseRules::Names &names = HouseRules::Current().names;
    // The grid key is a corner of the cover, from which x grows and y shrinks. A cover at 2, 5
    // with size 2 by 3 is checked at x 2 and 3 and y 5, 4 and 3, so six cells need a block at
    // coveredDepth.
    const Vector2Int corner = cover.GridKey(), size = cover.GridSize();
    for (int32_t x = corner.x; x < corner.x + size.x; ++x) {
        for (int32_t y = corner.y; y > corner.y - size.y; --y)
            Editing::AssertValidator(board.HasBlockModel({x, y, names.coveredDepth}),
                                     Format("({0}) {1} covers empty cell at {2}, {3}", name, names.cover, x, y));
    }
}

// Checks that the factory for the block's content exists and never runs out.
static void CheckFilling(const BlockModel &block, const FactoriesConfigDefinition &config, const std::string &name) {
    const std::string &word = HouseRules::Current().names.filledBlock;
    const int32_t id = block.GetDataField(Key::FactoryId, false);
    // The range is tested before the id becomes an index, and the entry itself may be null. With 3
    // factories only 0, 1 and 2 can pass.
    if (Editing::AssertValidator(id >= 0 && id < std::ssize(config.factories) && config.factories[size_t(id)],
                                 Format("({0}) Invalid factory id for {1}: {2}", name, ToLower(word), id)))
        return;
    const BlockModelFactoryDefinition *factory = config.factories[size_t(id)].Get();
    // Follows the last factory of nested lists, as that one decides whether the blocks run out: in
    // a list of A and B only B is examined. The set ends the walk if a list leads back to itself.
    // That case and an empty list return without a message.
    std::set<const BlockModelFactoryDefinition *> walked;
    while (const auto *const list = dynamic_cast<const Editing::DefinitionOf<BlockModelFactoryList> *>(factory)) {
        if (list->prototype.factories.empty() || !walked.insert(factory).second)
            return;
        factory = list->prototype.factories.back().Get();
    }
    const std::string place = CellText(block.GridKey());
    // A sequence runs out unless it repeats, and a spawner needs a fallback factory. Other types
    // of factory get no message here.
    if (const auto *const sequence = dynamic_cast<const Editing::DefinitionOf<SequenceBlockModelFactory> *>(factory))
        Editing::AssertValidator(sequence->prototype.repeat,
                                 Format("({0}) {1} at {2} uses non-repeating Sequence factory", name, word, place),
                                 InfoType::Error);
    else if (const auto *const spawner = dynamic_cast<const Editing::DefinitionOf<SpawnerBlockModelFactory> *>(factory))
        Editing::AssertValidator(bool(spawner->prototype.fallbackFactoryDefinition),
                                 Format("({0}) {1} at {2} uses null fallback factory", name, word, place),
                                 InfoType::Error);
}

// Checks that the block's field `key` is the index of an entry. If the block doesn't set the field, it is 0. Deleted
// entries are null.
static void CheckEntry(const BlockModel &block, Key key, const auto &entries, const std::string &name) {
    // The inspector's description is consulted because a block may leave out a field that its type
    // has. Such a block still refers to entry 0 and must be checked. Without an inspector only
    // fields set on the block itself are seen.
    PexlarConfigBoardInspector *const editor = PexlarConfigBoardInspector::Current();
    const BlockDefInfo *const info = editor ? editor->FindBlockDefInfo(block.name.Text()) : nullptr;
    if (!block.HasDataField(key, true) && (!info || !HasDataField(info->dataFields, key)))
        return;
    const int32_t id = block.GetDataField(key, true);
    // The order of the tests matters: a negative id must be refused before it is converted to
    // size_t, and one past the end before the entry is read.
    Editing::AssertValidator(id >= 0 && id < std::ssize(entries) && entries[size_t(id)],
                             Format("({0}) Nothing is listed for {1} at {2}: {3} {4}", name, block.name.Text(),
                                    CellText(block.GridKey()), NameOf(key), id));
}

void Editing::DoPerBlockTypeValidation(BoardModel &board, const BoardStateDefinition &state,
                                       const std::string &qualifiedAssetName) {
    // Runs the checks that depend on a block's name or data fields. The three configurations are
    // looked up once before the walk over the blocks, and the checks that need one are skipped if
    // the board doesn't have it.
    const HouseRules::Names &names = HouseRules::Current().names;
    for (const std::string &retired : names.retiredBlocks)
        AssertValidator(board.CountBlocksWithName(NameId(retired)) == 0,
                        "(" + qualifiedAssetName + ") " + retired + " used");

    // Without a configured cover name the list stays empty, which also satisfies the spawn zone
    // check below.
    const Blocks covers = names.cover.empty() ? Blocks() : board.GetBlocksWithName(NameId(names.cover));
    for (const BlockModel *cover : covers)
        CheckCover(board, *cover, qualifiedAssetName);
    // One tile with a spawn zone above 0 is enough, wherever it lies on the board.
    AssertValidator(covers.empty() ||
                        std::ranges::any_of(board.Tiles(), [](const TileModel &tile) { return tile.spawnZone > 0; }),
                    "(" + qualifiedAssetName + ") " + names.cover + " used but no spawn zones defined");

    const auto *const factories = board.TryGetDefinitionOfType<FactoriesConfigDefinition>();
    const auto *const containers = board.TryGetDefinitionOfType<GoalContainerConfigDefinition>();
    const auto *const placeholders = board.TryGetDefinitionOfType<AbstractsConfig>();
    board.ForEachBlock([&](const BlockModel &block) {
        if (factories && Includes(names.filledBlocks, block.name.Text()))
            CheckFilling(block, *factories, qualifiedAssetName);
        if (containers)
            CheckEntry(block, Key::GoalContainerId, containers->goalDetectors, qualifiedAssetName);
        if (placeholders)
            CheckEntry(block, Key::AbstractsId, placeholders->abstractsBlockerDefinitions, qualifiedAssetName);
    });
}

// --- Portals ---

namespace {

// Pairs portal inlets with outlets by PortalKey. The constructor collects the blocks and Run
// checks them. The object keeps a reference to the context and pointers to the board's blocks, so
// both must outlive it; CheckBoardPortalPairing uses it only as a temporary.
class PortalCheck {
public:
    PortalCheck(const BoardModel &board, const std::string &context) : context(context) {
        const HouseRules::Names &names = HouseRules::Current().names;
        // A block counts if its name merely contains the configured word. The words are tested for
        // being empty first, because an empty word is part of any name and would turn each block
        // into a portal.
        board.ForEachBlock([&](const BlockModel &block) {
            const std::string &name = block.name.Text();
            if (!names.portalInlet.empty() && Contains(name, names.portalInlet))
                inlets.push_back(&block);
            if (!names.portalOutlet.empty() && Contains(name, names.portalOutlet))
                outlets.push_back(&block);
        });
    }

    void Run() const {
        if (inlets.empty() && outlets.empty())
            return;
        // The last step relies on equal counts: if the inlet keys are distinct and there are as
        // many outlets, an inlet can be left over only if some outlet finds no partner. So it is
        // enough to go through the outlets there.
        if (Fails(inlets.size() == outlets.size(),
                  Format("Portal Count Mismatch; In:{0}, Out:{1}", inlets.size(), outlets.size())))
            return;
        // Inlets that still have no outlet.
        std::set<PortalKey> waiting;
        // Goes through the whole list so that each repeated key is reported with its cell. Only
        // afterwards does the smaller size of the set end the run.
        for (const BlockModel *inlet : inlets)
            Fails(waiting.insert(PortalKey(*inlet)).second,
                  Format("Portal inlet variant already used ({0})", CellText(inlet->GridKey())));
        if (waiting.size() < inlets.size())
            return;
        // An outlet uses up its inlet. With inlets A and B and outlets A and A, the second outlet
        // finds nothing left to erase and is reported.
        for (const BlockModel *outlet : outlets) {
            if (waiting.erase(PortalKey(*outlet)) == 0)
                TellUnpaired(*outlet);
        }
    }

private:
    using Portals = std::vector<const BlockModel *>;

    // Returns true when the condition fails, like AssertValidator, so that Run can leave early.
    bool Fails(bool condition, const std::string &message) const {
        return Editing::AssertValidator(condition, "(" + context + "): " + message);
    }

    // Chooses the message by comparing the outlet with the inlets. If one has the same variant but
    // another key, the message is about the id; otherwise it names the variant.
    void TellUnpaired(const BlockModel &outlet) const {
        const PortalKey key(outlet);
        const std::string cell = CellText(outlet.GridKey());
        const bool hasOtherNumber = std::ranges::any_of(inlets, [&](const BlockModel *inlet) {
            return inlet->VariantIndex() == key.variantIndex && PortalKey(*inlet) != key;
        });
        Fails(false, hasOtherNumber ? Format("Portal outlet doesn't have matching inlet id ({0})", cell)
                                    : Format("Portal outlet ({0}) doesn't have matching inlet variant idx ({1})", cell,
                                             key.variantIndex));
    }

    const std::string &context;
    Portals inlets, outlets;
};

}

void Editing::CheckBoardPortalPairing(const BoardModel &board, const std::string &qualifiedAssetName) {
    PortalCheck(board, qualifiedAssetName).Run();
}

std::vector<Vector2Int> Editing::ValidateBlockOverlaps(const BoardModel &board,
                                                       const std::vector<std::set<std::string>> &invalidBlockSets) {
    // Looks through the depths of each cell for blocks of a forbidden combination. A cell is added
    // once for each set that it fills, so it can occur more than once in the result.
    std::vector<Vector2Int> cells;
    for (const Vector2Int &cell : GridCells(board.GridSize())) {
        for (const std::set<std::string> &names : invalidBlockSets) {
            size_t count = 0;
            for (int depth = 0; depth < board.Size().z; ++depth) {
                const BlockModel *const block = board.GetBlockModel(cell, depth);
                count += block && names.contains(block->name.Text());
            }
            // An empty set is excluded because a count of 0 would already reach its size in every
            // cell.
            if (!names.empty() && count >= names.size())
                cells.push_back(cell);
        }
    }
    return cells;
}

// --- Goals that can't be reached ---

// Whether one of the board's configurations can bring new blocks for the goal during the game. A configuration that
// doesn't list its blocks counts if it is one of the dependentConfigs of the goal's block.
static bool ComesAnew(const BoardStateDefinition &state, const Ref<BlockDetector> &detector) {
    // The detector must have at least one block, and only the first one decides the kind.
    const BlockDefinition *const kind = detector->blocks.front().definition.Get();
    PexlarConfigBoardInspector *const editor = PexlarConfigBoardInspector::Current();
    const BlockDefInfo *const info = editor ? editor->FindBlockDefInfo(kind) : nullptr;
    return std::ranges::any_of(state.definitions, [&](const Ref<DataAsset> &definition) {
        // Configurations that list what they bring are judged by their lists alone, even if the
        // inspector also names them in dependentConfigs.
        if (const auto *const tins = dynamic_cast<const GoalContainerConfigDefinition *>(definition.Get()))
            return Includes(tins->goalDetectors, detector);
        if (const auto *const listed = dynamic_cast<const SpawnOnCollectConfigDefinition *>(definition.Get()))
            return std::ranges::any_of(listed->spawnData,
                                       [&](const auto &entry) { return entry.block.blockDefinition == kind; });
        // Types are compared instead of objects, because a level has its own copy of the
        // configuration that the inspector names as a model.
        return definition && info && std::ranges::any_of(info->dependentConfigs, [&](const auto &config) {
                   return config && &Type::OfObject(*config) == &Type::OfObject(*definition);
               });
    });
}

// Checks that no goal asks for more than the board has, unless spawners or configurations bring more. Goals with
// collectAll must ask for exactly as many.
static void CheckGoals(const Tarrowby::LevelDefinition &level, const BoardStateDefinition &state,
                       const BoardModel &board, const std::string &context) {
    NameSet brought;
    Editing::VariantSet colors;
    Editing::GetSpawnerBlocks(level, brought, colors);
    const Editing::GoalCounts counts = Editing::GetBoardGoalCounts(state, &board, context);
    for (const BlockGoal &goal : state.blockGoalSet.Goals()) {
        // A goal without a detector, or whose detector has no entry in the counts, can't be
        // compared and is passed over.
        const auto count = goal.blockDetector ? counts.find(goal.blockDetector->Name()) : counts.end();
        if (count == counts.end())
            continue;
        // One block of the detector that keeps coming is enough. Blocks named BLOCK_TYPE_NAME()
        // count as brought without a look at the spawners, and an entry with neither definition
        // nor modifier is treated as one of them.
        const bool isBrought = ComesAnew(state, goal.blockDetector) ||
                               std::ranges::any_of(goal.blockDetector->blocks, [&](const BlockDetector::Block &block) {
                                   const std::string &name = block.definition ? block.definition->Name()
                                                             : block.modifier ? block.modifier->Name()
                                                                              : Editing::BLOCK_TYPE_NAME();
                                   return name == Editing::BLOCK_TYPE_NAME() || brought.Contains(name);
                               });
        // With 10 on the board, a goal of 10 passes and one of 12 fails unless more are brought.
        // With collectAll both 9 and 11 fail, and new blocks make no difference.
        Editing::AssertValidator(
            goal.collectAll ? goal.count == count->second : isBrought || goal.count <= count->second,
            Format("({0}) {1}: {2} asked for, {3} on the board", context, count->first, goal.count, count->second));
    }
}

// --- The whole board ---

void Editing::ValidateBoardStateDef(const BoardStateDefinition &state, const std::string &parentAssetName) {
    // A failed build doesn't end the checks at once, because the colour factory and the goals can
    // be judged from the stored state alone. The parent's name serves only to make messages
    // clearer, in the form Parent:Board.
    const std::string context = parentAssetName.empty() ? state.Name() : parentAssetName + ":" + state.Name();
    const std::unique_ptr<BoardModel> board = TryCreateBoard(state, context);
    const std::vector<AssetLoader::Part> parts = AssetStore::Current().PartsBeside(state);
    // The last part is taken as the main asset of the file. If it isn't a level, level stays null
    // and number stays -1, and CheckGoals is skipped.
    const DataAsset *const main = parts.empty() ? nullptr : parts.back().asset.Get();
    const auto *const level = dynamic_cast<const Tarrowby::LevelDefinition *>(main);
    const int32_t number = level ? LevelNames::GetLevelContainer(level, false).levelIdx : -1;
    const HouseRules::Boards &rules = HouseRules::Current().boards;

    // Filled only together with the board. The uses further down depend on the return for a null
    // board.
    std::optional<ElementChecks> elements;
    if (board)
        elements.emplace(*board, context).CheckLimits();

    // The cast turns a factory of an unrelated type into null, which is then reported as a missing
    // default factory. With rareColorFromLevel at 50, number 49 needs no rare colour and 50 does.
    // A board without a level number is treated as if it needed one, and a negative setting turns
    // the rule off.
    const std::unique_ptr<BlockModelFactory> colors = state.colorFactory ? state.colorFactory->Create() : nullptr;
    ValidateColorFactoryTunings(dynamic_cast<const RandomBlockModelFactory *>(colors.get()), state.blockGoalSet,
                                context,
                                rules.rareColorFromLevel >= 0 && (number < 0 || number >= rules.rareColorFromLevel));
    // This reads the stored definition, not the factory created from it. Random and spawner
    // factories have separate definition types, so each needs its own cast. For other types
    // tableColors stays unset, and CheckRuntimeColors then leaves out its comparison.
    std::optional<VariantSet> tableColors;
    const std::string tableName = "(" + context + ":" + std::string(DEFAULT_COLOR_TABLE) + ")";
    if (const auto *const table = dynamic_cast<const DefinitionOf<RandomBlockModelFactory> *>(state.colorFactory.Get()))
        tableColors = ValidateRandomBMFPrototype(table->prototype, tableName, true);
    else if (const auto *const spawner =
                 dynamic_cast<const DefinitionOf<SpawnerBlockModelFactory> *>(state.colorFactory.Get()))
        tableColors = ValidateRandomBMFPrototype(spawner->prototype, tableName, true);
    else
        AssertValidator(false, "(" + context + " Invalid default color factory");
    if (!board)
        return;

    // The board's own blocks come first and are the only ones counted in anyColors. Blocks from
    // factories are appended later.
    std::vector<const BlockModel *> blocks;
    int32_t anyColors = 0;
    board->ForEachBlock([&](const BlockModel &block) {
        blocks.push_back(&block);
        anyColors += block.name.Text() == BLOCK_TYPE_NAME() && IsAnyColor(block);
    });
    // With a minimum of 3 and only 2 such blocks, the warning appears unless the level sets
    // pregameBoostersAtMove above 0.
    AssertValidator(anyColors >= rules.fewestAnyColors || (level && level->modelPrototype.pregameBoostersAtMove > 0),
                    Format("({0}) Fewer than {1} Any blocks ({2}); Use pregameBoostersAtMove!", context,
                           rules.fewestAnyColors, anyColors),
                    InfoType::Warning);

    // Blocks made by factories in the same file can refer to factories themselves, so they join
    // the list as models. Entries without a definition can't become models and are passed over,
    // and the blocks of interval factories are left out.
    for (const auto &[name, factory] : PexlarUtils::GetSubAssetMap<BlockModelFactoryDefinition>(&state)) {
        for (const FactoryBlock &made : BlocksOf(*factory, false)) {
            if (made.block->blockDefinition)
                blocks.push_back(&made.block->blockDefinition->CreateModel(*made.block, *board));
        }
    }
    // Counts the blocks that need a factory, for CheckConfigs below. A negative id is reported and
    // not counted; an id of 0 or more counts whatever the block's name is.
    int32_t factoryUsers = 0;
    for (const BlockModel *block : blocks) {
        const bool isFilled = Includes(HouseRules::Current().names.filledBlocks, block->name.Text());
        // A filled block without this field uses the first factory, so it also counts as a user of factories.
        if (!block->HasDataField(Key::FactoryId))
            factoryUsers += isFilled;
        else if (!AssertValidator(block->GetDataField(Key::FactoryId, true) >= 0,
                                  Format("({0}) No FactoryId set on {1}; Layer: {2}", context,
                                         CellText(block->GridKey()), block->Depth())))
            ++factoryUsers;
    }

    DoPerBlockTypeValidation(*board, state, context);
    // The result is a text for the message, and an empty one means that no dry column was found.
    const std::string dryColumns = FindDryColumns(*board);
    AssertValidator(dryColumns.empty(), "(" + context + ") " + dryColumns);
    if (level)
        CheckGoals(*level, state, *board, context);
    CheckRuntimeColors(*board, state, context, tableColors);
    // Only for a board that belongs to another main asset, whose configurations are then checked.
    // elements is certain to be filled here, as a missing board has already returned.
    if (main && main != &state)
        elements->CheckConfigs(*main, state, factoryUsers);
    CheckBoardPortalPairing(*board, context);
    elements->CheckDepth();
}

}
