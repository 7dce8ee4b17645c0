#pragma once

#include "Hostside/Scene/SceneObject.h"
#include "LevelEditor/Fields/BlockSnapshotTaker.h"
#include "LevelEditor/MoveAI/MoveAISettings.h"
#include "LevelEditor/Plugins/PexlarFuncRPC.h"
#include "MatchGame/Board/Directions.h"
#include "MatchGame/Mechanics/Matching/MovesHelper.h"

#include <array>
#include <map>
#include <unordered_map>

namespace LevelEditor {

// The overlays that the editor can draw over a board.
struct BoardInspectorOverlaySettings {
    struct OverlayEntry {
        std::string displayName;
        bool enabled = false;
        // The function that draws the overlay. Without a namespace it is a member of the overlay manager.
        PexlarFuncRPC func;
        std::vector<std::string> funcData;
        // Only one of the overlays with this flag is shown at a time.
        bool mutex = false;
        float zPos = -1;
        // The template that is copied for each cell with something to show.
        Ref<BoardElementOverlay> overlayTemplate;
        std::vector<Color> colors;
        std::vector<Ref<Sprite>> icons;
        int32_t priority = 0;

        // Whether the overlay is shown now, while `enabled` tells whether the user can choose it.
        bool enableOverlay = false;

        Sprite *icon() const { return icons.empty() ? nullptr : icons.front().Get(); }
        Color color() const { return GetColor(0); }
        Color GetColor(int32_t index, const Color &defaultColor = Color::Black) const;
        static void Describe(TypeDescription<OverlayEntry> type);
    };
    struct SpawnerOverlaySetting {
        // The class name of the factory that creates the spawner's pieces.
        std::string spawnerType;
        Color overlayColor;
        static void Describe(TypeDescription<SpawnerOverlaySetting> type);
    };

    // In the order in which they are drawn.
    std::vector<OverlayEntry> overlayEntries;
    std::vector<SpawnerOverlaySetting> spawnerOverlaySettings;
    float gridCellSize = 1;
    std::vector<std::string> defaultSpawnerNames;
    Color selectorColor = Color::Black;

    void ResetOverlayVisibilty();
    // Whether defaultSpawnerNames has this name. Ignores case, and a prefix such as "Board1_".
    bool IsDefaultSpawner(std::string_view name) const;
    // Returns false, and green as the colour, if none is set for the type.
    bool TryGetSpawnerOverlayColor(std::string_view spawnerType, Color &color) const;

    static void Describe(TypeDescription<BoardInspectorOverlaySettings> type);
};

struct MoveAIOverrideInfo {
    std::string gameMode;
    Ref<MoveAISettings> moveAIOverride;
    static void Describe(TypeDescription<MoveAIOverrideInfo> type);
};

struct BoardGoalSetting {
    // The folder of the block detectors, each of which can be a goal.
    std::string BlockDetectorPath;
    Ref<MoveAISettings> defaultMoveAISettings;
    std::vector<MoveAIOverrideInfo> moveAIOverrides;
    Ref<MatchGame::AvailableBoardMovesHelperDefinition> availableBoardMovesHelperDefinition;

    MoveAISettings *GetMoveAISettings(std::string_view gameMode) const;
    // Creates an AI that plays as well as the user has set; without settings, one that moves at random.
    std::unique_ptr<MoveAI> CreateMoveAI(std::string_view gameMode) const;

    static void Describe(TypeDescription<BoardGoalSetting> type);
};

// Chooses the variant of each block in a path that a designer draws, by the direction of the stroke.
struct DirectionToVariantMaps {
    enum class BlockType : int32_t { Body, Start, End, Count };

    struct DirMapInfo {
        // The directions in which the designer's stroke enters and leaves the block; only one for a straight block.
        std::vector<MatchGame::Directions::Key> fromDirections;
        Ref<MatchGame::VariantDefinition> toVariant;
        static void Describe(TypeDescription<DirMapInfo> type);
    };
    struct BlockDirectionMapper {
        Ref<MatchGame::BlockDefinition> blockDef;
        std::vector<DirMapInfo> mappingInfo;
        std::vector<DirMapInfo> startMappingInfo;
        std::vector<DirMapInfo> endMappingInfo;
        // Called with (BlockType, GridCellInfo, variant or null) before each piece of a path is placed.
        PexlarFuncRPC customRPC;
        static void Describe(TypeDescription<BlockDirectionMapper> type);
    };
    using Variants = std::unordered_map<int32_t, Ref<MatchGame::VariantDefinition>>;

    std::vector<BlockDirectionMapper> blockDirectionRawMaps;
    // The variants by the name of the block, the type of piece, and the hash of the stroke's directions.
    std::map<std::string, std::array<Variants, size_t(BlockType::Count)>, std::less<>> blockDirectionMap;

    void Initialize();
    bool HasBlockName(std::string_view blockName) const { return blockDirectionMap.contains(blockName); }
    // Null if no variant fits.
    MatchGame::VariantDefinition *GetVariantDef(std::string_view blockName, const std::vector<Vector2Int> &directions,
                                                BlockType blockType) const;
    const PexlarFuncRPC *GetCustomRPC(std::string_view blockName) const;
    static int32_t GetDirHash(const std::vector<Vector2Int> &directions);

    static void Describe(TypeDescription<DirectionToVariantMaps> type);
};

// Settings for how the board is shown while it is edited.
struct BoardInspectorUISettings {
    Color cameraBackgroundColor{0, 0, 0, 0};
    Vector2 cameraZoomRange{5, 25};
    bool isCameraOrthographic = true;
    // Half the visible height in cells, or the field of view of a perspective camera.
    float cameraInitialSizeOrFOV = 15;
    float cameraDefaultZPos = -3;
    bool flippedBoard = false;
    Ref<SceneObject> boardViewerLightTemplate;
    float cameraZoomSpeed = 5;
    DirectionToVariantMaps directionVariantMapping;
    bool disableBMFDynamicWeights = false;
    bool createBoardTileMask = false;
    // Whether the level of a liquid can be set in hundredths of a row.
    bool allowPartialLiquidLevels = false;

    static void Describe(TypeDescription<BoardInspectorUISettings> type);
};

struct BoardViewerFixups {
    // A template for the game's hooks. The workbench itself doesn't use it.
    Ref<SceneObject> spreadModeMaskTemplate;
    static void Describe(TypeDescription<BoardViewerFixups> type);
};

struct AbstractsLevelSettings {
    int32_t maxGeneratedLevels = 500;
    bool liquidGeneration = false;
    static void Describe(TypeDescription<AbstractsLevelSettings> type);
};

struct GanLevelGenerationSettings {
    std::string trainingDataHashFilePath;
    static void Describe(TypeDescription<GanLevelGenerationSettings> type);
};

}
