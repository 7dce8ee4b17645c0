#pragma once

#include "Engine/Assets/TextAsset.h"
#include "Engine/UI/Desktop/IconListItem.h"
#include "LevelEditor/Board/BoardElementInfo.h"
#include "LevelEditor/Board/BoardInspectorSettings.h"
#include "LevelEditor/Configuration/PexlarAbstractConfig.h"
#include "MatchGame/Board/BoardDefinition.h"
#include "MatchGame/Mechanics/Areas/BlockRemapping.h"

namespace LevelEditor {

struct AssetTypeInfo;

// Which elements can't share a cell, and which need another one there: names of blocks and modifiers, by the name of
// the one that is to be placed.
struct Blocklist {
    using Names = std::map<std::string, std::vector<std::string>, std::less<>>;
    Names blacklist;
    Names whitelist;
};

// Drives the board editor: which boards it makes, all that can stand on them, and how that is shown.
class PexlarConfigBoardInspector final : public PexlarAbstractConfig {
public:
    using BoardElementInfo = LevelEditor::BoardElementInfo;
    using BlockDefInfo = LevelEditor::BlockDefInfo;
    using ModifierDefInfo = LevelEditor::ModifierDefInfo;
    using TileEditSettings = LevelEditor::TileEditSettings;
    using VariantUnrollMethod = LevelEditor::VariantUnrollMethod;
    using BoardInspectorOverlaySettings = LevelEditor::BoardInspectorOverlaySettings;
    using BoardGoalSetting = LevelEditor::BoardGoalSetting;
    using MoveAIOverrideInfo = LevelEditor::MoveAIOverrideInfo;
    using UISettings = BoardInspectorUISettings;
    using DirectionToVariantMaps = LevelEditor::DirectionToVariantMaps;
    using BoardViewerFixups = LevelEditor::BoardViewerFixups;
    using AbstractsLevelSettings = LevelEditor::AbstractsLevelSettings;
    using GanLevelGenerationSettings = LevelEditor::GanLevelGenerationSettings;
    using Item = std::shared_ptr<Norvex::IconListItem>;

    // The game's hooks.
    struct RPCs {
        // (BoardInspectorController, GridCellInfo), after an edit that succeeded.
        PexlarFuncRPC AddBlockCallback;
        PexlarFuncRPC RemoveBlockCallback;
        // (BoardInspectorController), before playing and saving.
        PexlarFuncRPC SyncDefinitionsCallback;
        // Name lists of texts.
        PexlarFuncRPC pregameBoosterListRPC;
        PexlarFuncRPC ingameBoosterListRPC;
        // (BoardInspectorController, whether loading had to mend the board)
        PexlarFuncRPC CustomBoardPostLoadRPC;
        // (PexlarBoardViewer)
        PexlarFuncRPC FixupBoardViewer;

        static void Describe(TypeDescription<RPCs> type);
    };

    struct BoardDefInfo {
        std::string type;
        Ref<MatchGame::BoardDefinition> boardDefinitions;
        static void Describe(TypeDescription<BoardDefInfo> type);
    };

    // Columns and rows.
    Vector2Int minBoardSize;
    Vector2Int maxBoardSize;
    RPCs rpcDefs;
    // The first one counts.
    std::vector<BoardDefInfo> boardDefinitions;
    Ref<MatchGame::BoardDepthId> defaultBoardDepth;
    std::string levelDefinitionTypeName;
    std::vector<std::string> levelTypeTags;
    std::vector<BlockDefInfo> blockDefinitions;
    std::vector<ModifierDefInfo> modifierDefinitions;
    TileEditSettings tileEditSettings;
    BoardInspectorOverlaySettings overlaySettings;
    BoardGoalSetting goalSettings;
    UISettings boardInspectorUiSettings;
    BoardViewerFixups boardViewerFixups;
    AbstractsLevelSettings abstractsLevelsSettings;
    // What Initialize has read from the text.
    Blocklist blockList;
    Ref<Norvex::TextAsset> blockListJson;
    GanLevelGenerationSettings ganLevelGenerationSettings;
    MatchGame::BlockRemapGroup blockRemapGroup;
    // What all levels have in common, and tiles may name beside the level's own.
    std::vector<Ref<MatchGame::BlockModelFactoryDefinition>> sharedSpawners;
    // The same for the colours of a level.
    std::vector<Ref<MatchGame::BlockModelFactoryDefinition>> sharedColorFactories;

    // The workbench's, or none.
    static PexlarConfigBoardInspector *Current();

    std::string_view ConfigKey() const override { return "PexlarConfigBoardInspector"; }
    void Initialize() override;
    void KeepEntries() override;
    void ForgetContent() override;

    MatchGame::BoardDefinition *FirstBoardDefinition() const;
    int32_t DefaultDepth() const { return MatchGame::DepthOf(defaultBoardDepth); }
    // The highest that a block belongs to.
    int32_t MaxBoardDepth() const;

    // Names are those of the definitions, or those that stand in their place.
    BlockDefInfo *FindBlockDefInfo(const MatchGame::BlockDefinition *definition);
    BlockDefInfo *FindBlockDefInfo(std::string_view name);
    ModifierDefInfo *FindModifierDefInfo(const MatchGame::ModifierDefinition *definition);
    ModifierDefInfo *FindModifierDefInfo(std::string_view name);
    BoardElementInfo *FindBoardElementInfo(std::string_view name);
    // Of BlockDefInfo or ModifierDefInfo: the first that spawners may bring.
    template <typename T>
    T *GetDefaultSpawnableDef();

    void ClearAllBoardElementInspectors(int32_t groupHash);

    // For lists. The item's data is the BoardElementInfo *. None for what has no picture.
    Item GetBoardElementItemDescription(BoardElementInfo *info, std::optional<Vector2> preferredSize = {},
                                        int32_t variantIndex = 0);
    // Those with any of the flags, by group and name.
    std::shared_ptr<Norvex::IconList> GetBoardElementList(BoardElementInfo::SettingFlags flags, bool modifiers = false,
                                                          bool separators = false, bool tile = false,
                                                          std::optional<Vector2> preferredSize = {});

    // By name; "<None>" is none.
    static const std::map<std::string, Ref<MatchGame::TileMetaDataId>> &TILE_META_DATA_DB();
    // One empty text where the game tells none.
    static std::vector<std::string> PreGameBoosters(bool useProperty = false);
    static std::vector<std::string> InGameBoosters(bool useProperty = false);
    static std::vector<std::string> AvailableLevelTypeTags();
    const AssetTypeInfo *LevelAssetTypeInfo() const;

    static void Describe(TypeDescription<PexlarConfigBoardInspector> type);
};

template <typename T>
T *PexlarConfigBoardInspector::GetDefaultSpawnableDef() {
    const auto find = [](auto &infos) -> T * {
        for (T &info : infos) {
            if (info.IsSettingEnabled(BoardElementInfo::SettingFlags::Spawnable))
                return &info;
        }
        return nullptr;
    };
    if constexpr (std::same_as<T, BlockDefInfo>)
        return find(blockDefinitions);
    else if constexpr (std::same_as<T, ModifierDefInfo>)
        return find(modifierDefinitions);
    else
        return nullptr;
}

}
