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

// Elements that can't share a cell (blacklist), and elements that need another one there (whitelist). The key is the
// name of the block or modifier that is to be placed.
struct Blocklist {
    using Names = std::map<std::string, std::vector<std::string>, std::less<>>;
    Names blacklist;
    Names whitelist;
};

// Configures the board editor: which boards it creates, all that can stand on them, and how that is shown.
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

    // Names of the game's functions that the board editor calls.
    struct RPCs {
        // Called with (BoardInspectorController, GridCellInfo) after a successful edit.
        PexlarFuncRPC AddBlockCallback;
        PexlarFuncRPC RemoveBlockCallback;
        // Called with (BoardInspectorController) before playing and saving.
        PexlarFuncRPC SyncDefinitionsCallback;
        // These name no functions, but static fields that hold lists of texts.
        PexlarFuncRPC pregameBoosterListRPC;
        PexlarFuncRPC ingameBoosterListRPC;
        // Called with (BoardInspectorController, whether loading had to mend the board).
        PexlarFuncRPC CustomBoardPostLoadRPC;
        // Called with (PexlarBoardViewer) when a viewer has been set up.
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
    // Only the first one is used.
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
    // Read from blockListJson by Initialize.
    Blocklist blockList;
    Ref<Norvex::TextAsset> blockListJson;
    GanLevelGenerationSettings ganLevelGenerationSettings;
    MatchGame::BlockRemapGroup blockRemapGroup;
    // Spawners that all levels share. Tiles may use them beside the level's own.
    std::vector<Ref<MatchGame::BlockModelFactoryDefinition>> sharedSpawners;
    // Colour factories that all levels share.
    std::vector<Ref<MatchGame::BlockModelFactoryDefinition>> sharedColorFactories;

    // The board editor's configuration in the workbench, or null.
    static PexlarConfigBoardInspector *Current();

    std::string_view ConfigKey() const override { return "PexlarConfigBoardInspector"; }
    void Initialize() override;
    void KeepEntries() override;
    void ForgetContent() override;

    MatchGame::BoardDefinition *FirstBoardDefinition() const;
    int32_t DefaultDepth() const { return MatchGame::DepthOf(defaultBoardDepth); }
    // The highest layer that a block belongs to.
    int32_t MaxBoardDepth() const;

    // Finds the element by its definition, or by its name: that of the definition, or the one that the editor shows
    // instead.
    BlockDefInfo *FindBlockDefInfo(const MatchGame::BlockDefinition *definition);
    BlockDefInfo *FindBlockDefInfo(std::string_view name);
    ModifierDefInfo *FindModifierDefInfo(const MatchGame::ModifierDefinition *definition);
    ModifierDefInfo *FindModifierDefInfo(std::string_view name);
    BoardElementInfo *FindBoardElementInfo(std::string_view name);
    // The first element that spawners may create. T is BlockDefInfo or ModifierDefInfo.
    template <typename T>
    T *GetDefaultSpawnableDef();

    void ClearAllBoardElementInspectors(int32_t groupHash);

    // Returns an item for lists, whose data is the BoardElementInfo *. Null if there is no picture.
    Item GetBoardElementItemDescription(BoardElementInfo *info, std::optional<Vector2> preferredSize = {},
                                        int32_t variantIndex = 0);
    // Lists the elements with any of the flags, sorted by group and name.
    std::shared_ptr<Norvex::IconList> GetBoardElementList(BoardElementInfo::SettingFlags flags, bool modifiers = false,
                                                          bool separators = false, bool tile = false,
                                                          std::optional<Vector2> preferredSize = {});

    // The identifiers by name; "<None>" stands for null.
    static const std::map<std::string, Ref<MatchGame::TileMetaDataId>> &TILE_META_DATA_DB();
    // Contains a single empty text if the game has no such list.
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
