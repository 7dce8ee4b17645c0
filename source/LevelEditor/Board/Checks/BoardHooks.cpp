/*
 * Keeps a level's definitions and goal counts in step with its blocks while the board is edited.
 * Adding a block lists the shared assets that it depends on and, for a level's board, copies
 * missing configurations into the file. A later sync removes shared assets that are no longer
 * needed; listedForBlocks links the two steps by remembering what was added here. Changes of the
 * definitions are passed on through OnDefinitionsChanged, except when no editor has the board open
 * and it is saved directly. The smaller hooks set a painted field or an overlay text.
 */
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/Checks/ElementChecks.h"
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/SubAssets.h"
#include "LevelEditor/Plugins/Hooks.h"

// The game's hooks that the board editor calls while it edits a level.
namespace LevelEditor {

using namespace MatchGame;
using BoardHooks = PexlarProjectHelpers_LevelEditing;

// --- Blocks ---

namespace {

// Searches the definitions as well as the file, since a configuration can be in the file without
// being listed. In the definitions the types must be exactly equal, so a derived type isn't a
// match.
bool HasOfKind(const BoardStateDefinition &state, const ConfigDefinition &config) {
    const auto isSame = [&](const Ref<DataAsset> &each) { return each && typeid(*each) == typeid(config); };
    return std::ranges::any_of(state.definitions, isSame) ||
           !PexlarUtils::GetSubAssetMap(Type::OfObject(config), &state).empty();
}

// Adds a copy of the model to the level's file. Null if the level has such a configuration already, or another asset
// with the same name.
Ref<DataAsset> AddConfig(const BoardStateDefinition &state, const ConfigDefinition &model) {
    const PexlarConfig &workbench = *PexlarConfig::Instance();
    const AssetTypeInfo *const type = workbench.MainConfig()->GetAssetTypeInfo(&model);
    // The default name of the asset type is preferred; without one the copy gets the model's name.
    const std::string name = type && !type->DefaultAssetNameRaw().empty() ? type->DefaultAssetName() : model.Name();
    const std::set<std::string> taken = PexlarUtils::GetSubAssetNameSet<DataAsset>(&state);
    // Both names are tested, so an asset named like the model prevents the copy even if the copy
    // would get the default name.
    if (HasOfKind(state, model) || taken.contains(model.Name()) || taken.contains(name))
        return nullptr;
    const Owned<DataAsset> copy = CopyOf(static_cast<const DataAsset &>(model));
    copy->SetName(name);
    // An empty text means success. The asset is then looked up by name in the file, so the caller
    // gets that reference and not the local copy.
    const std::string problem = PexlarAssetDatabase::AddObjectToAsset(*copy, state);
    if (problem.empty())
        return PexlarUtils::GetSubAssetMap<DataAsset>(&state)[copy->Name()];
    PexlarConfig::Instance()->ShowNotifyAutohide(problem);
    return nullptr;
}

}

// The identifiers of boards, and of the shared assets that the editor itself has added to their definitions. Only these
// assets are removed automatically, not what designers add.
static constinit ProcessWide<std::set<std::pair<std::string, std::string>>> listedForBlocks;

// Removes shared assets from the board's definitions if the editor has added them for blocks that are gone.
static bool UnlistUnneeded(const BoardInspectorController &inspector, BoardStateDefinition &state) {
    // An asset is removed only if no block needs it, the saved board doesn't list it and the
    // editor added it. This needs a saved version to compare with, so nothing happens if none is
    // loaded or if it is the very object being edited.
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    const auto *const saved = ContentLoader::Current().Load<BoardStateDefinition>(state.Identifier()).Get();
    if (!config || !saved || saved == &state)
        return false;
    const std::string context;
    const std::set<const DataAsset *> needed =
        ElementChecks(inspector.editorBoardController()->Board(), context).NeededAssets();
    bool hasChanged = false;
    for (const BlockDefInfo &info : config->blockDefinitions) {
        for (const Ref<DataAsset> &shared : info.dependentAssets) {
            // With |= UnlistShared is called for later assets even after a first change; a
            // short-circuiting || would skip them.
            if (shared && !needed.contains(shared.Get()) && std::ranges::count(saved->definitions, shared) == 0 &&
                listedForBlocks.Get().contains({state.Identifier(), shared->Identifier()}))
                hasChanged |= BoardDefinitions::UnlistShared(state, *shared, inspector.OriginalBoard());
        }
    }
    return hasChanged;
}

void BoardHooks::OnAddBlockToBoard(Editor boardController, Cell cellInfo) {
    // A block that the inspector's configuration doesn't describe has no known dependencies, so
    // nothing is done for it.
    BoardStateDefinition *const state = boardController->BoardState();
    const Ref<BlockDefinition> &block = cellInfo->selectedBlockData->blockDefinition;
    PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    const BlockDefInfo *const info = block && config ? config->FindBlockDefInfo(block.Get()) : nullptr;
    if (!state || !info)
        return;
    bool hasChanged = false;
    for (const Ref<DataAsset> &shared : info->dependentAssets) {
        if (!shared || !BoardDefinitions::ListShared(*state, *shared, boardController->OriginalBoard()))
            continue;
        // Noted only after ListShared has made a change. An asset that was listed before thus
        // doesn't become one that UnlistUnneeded may remove.
        listedForBlocks.Get().emplace(state->Identifier(), shared->Identifier());
        hasChanged = true;
    }
    std::string created;
    int32_t count = 0;
    // Only the board of a level gets configurations automatically.
    const bool isOfLevel = PexlarAssetDatabase::IsSubAsset(state);
    for (const Ref<ConfigDefinition> &dependent : info->dependentConfigs) {
        // AddConfig returns null if the level has such a configuration already, so a second block
        // of the same kind creates nothing.
        const Ref<DataAsset> added = isOfLevel && dependent ? AddConfig(*state, *dependent) : nullptr;
        if (!added)
            continue;
        boardController->AddWithLastChange(*added);
        created += (created.empty() ? "" : ", ") + added->Name();
        count++;
    }
    if (!hasChanged && count == 0)
        return;
    // The new configurations are in the file but may not be in the definitions yet, so ListOwn has
    // to run before the controller is told of the change.
    BoardDefinitions::ListOwn(*state);
    boardController->OnDefinitionsChanged();
    boardController->ExtendLastChange();
    // If only shared assets were listed, no asset was created and there is nothing to announce.
    if (count == 0)
        return;
    PexlarConfig::Instance()->ShowNotifyAutohide(Format("{0} new asset(s) created: {1}", count, created));
    boardController->UpdateEmbeddedConfigTabs();
}

// Writes the field for other block types too, so an earlier true value doesn't remain. A block
// without an Origin field is left as it is.
void BoardHooks::BlockPaintSetOriginFirstBlock(int32_t blockType, Cell cellInfo, Ref<VariantDefinition>) {
    const bool isStart = DirectionToVariantMaps::BlockType(blockType) == DirectionToVariantMaps::BlockType::Start;
    if (BlockDataField *const origin =
            FindDataField(cellInfo->selectedBlockData->dataFields, BlockDataField::Key::Origin))
        origin->value = isStart;
}

void BoardHooks::DoVariantOverlayCollectible(Ref<Label> textComp, Data blockData) {
    textComp->SetText(std::to_string(blockData->FirstVariantIndex()));
}

// Sets a text only if the first variant has exactly 3 hp; otherwise the label keeps its text.
// Index 0 gives H and any other index gives V. The list is tested for being empty first, as
// front() needs an element.
void BoardHooks::DoVariantOverlayChocoRabbit(Ref<Label> textComp, Data blockData) {
    if (!blockData->variants.empty() && blockData->variants.front().hp == 3)
        textComp->SetText(blockData->FirstVariantIndex() == 0 ? "H" : "V");
}

// --- Configurations ---

void BoardHooks::OnSyncBoardDefinitions(Editor boardController) {
    BoardStateDefinition *const state = boardController->BoardState();
    if (!state || !boardController->editorBoardController())
        return;
    // Both steps must run, so the result of the removal is stored first and ListOwn stands on the
    // left of the ||, where it can't be skipped. The goals are counted last, once the definitions
    // are settled.
    const bool isShorter = UnlistUnneeded(*boardController, *state);
    if (BoardDefinitions::ListOwn(*state) || isShorter)
        boardController->OnDefinitionsChanged();
    UpdateGoalCounts(*state, &boardController->editorBoardController()->Board());
}

void BoardHooks::CustomBoardPostLoad(Editor boardController, bool setDirty) {
    // If the file was merged as text, the counts of its goals may be wrong, so they are updated.
    const bool isAsInFile = boardController->HistoryPlace() <= 0;
    // The && keeps UpdateGoalCounts from running at a later place in the history, where the counts
    // stay as they are.
    const bool isMiscounted = isAsInFile && UpdateGoalCounts(*boardController->BoardState(),
                                                             &boardController->editorBoardController()->Board());
    if (isMiscounted)
        boardController->ShowGoals();
    // If another tab has unsaved changes of the file, no change is noted here: that tab will save the new counts.
    if ((isMiscounted || setDirty) && !boardController->ChangedElsewhere())
        boardController->NoteLastingChange();
}

void BoardHooks::OnConfigAddedDeleted(Ref<DataAsset> asset, bool) {
    const Ref<BoardStateDefinition> board = asset ? BoardDefinitions::OnlyBoardBeside(*asset) : nullptr;
    // The order matters: ListOwn updates the board even if an editor has it open, and only the
    // saving is then left to that editor. If the definitions were already complete, nothing is
    // saved.
    if (!board || !BoardDefinitions::ListOwn(*board) || AssetStore::Current().EditedWith(*board))
        return;
    // The board is saved at once, as no open editor will save it.
    PexlarAssetDatabase::SetAssetDirty(board.Get());
    // Problems with saving are shown but don't prevent the refresh that follows.
    for (const std::string &problem : PexlarAssetDatabase::SaveAssets())
        PexlarConfig::Instance()->ShowNotifyAutohide(problem);
    PexlarAssetDatabase::Refresh();
}

void BoardHooks::Describe(TypeDescription<BoardHooks> type) {
    // The hooks are given as pointers to methods, so a method that is renamed must be changed here
    // too, and a new one is marked only if it is added to this list.
    type.Mark(Hooks<&BoardHooks::OnAddBlockToBoard, &BoardHooks::OnRemoveBlockToBoard,
                    &BoardHooks::OnSyncBoardDefinitions, &BoardHooks::CustomBoardPostLoad,
                    &BoardHooks::OnConfigAddedDeleted, &BoardHooks::OnGoalDefinitionAddedDeleted,
                    &BoardHooks::OnGoalDefinitionPreDelete, &BoardHooks::DoVariantOverlayCollectible,
                    &BoardHooks::DoVariantOverlayChocoRabbit, &BoardHooks::BlockPaintSetOriginFirstBlock>());
}
DESCRIBED_TYPE(PexlarProjectHelpers_LevelEditing, "LevelEditor.PexlarProjectHelpers_LevelEditing")

}
