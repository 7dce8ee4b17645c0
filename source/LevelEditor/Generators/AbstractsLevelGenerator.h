#pragma once

#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Generators/BlockCombos.h"
#include "LevelEditor/Generators/GeneratedFolder.h"
#include "LevelEditor/Generators/IAbstractsLevelGenerator.h"
#include "LevelEditor/Generators/WorkingBoard.h"

#include "Hostside/Scene/Component.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

// Generates levels from one with placeholders, in a folder beside it: one for each combination of real blocks that can
// take their places. Each can also get mirrored and turned copies.
class AbstractsLevelGenerator final : public Component, public IAbstractsLevelGenerator {
public:
    using AbstractsBlockerDefinition = MatchGame::AbstractsBlockerDefinition;
    using AbstractsConfig = MatchGame::AbstractsConfig;
    using Mirror = AbstractsConfig::Mirror;
    using Level = MatchGame::AbstractLevelDefinition;

    static constexpr std::string_view STRIPPED_LEVEL_PREFIX = "StrippedLevel_{0}";
    static constexpr std::string_view GENERATED_LEVEL_PREFIX = "{0}_{1}{2}";
    static constexpr std::string_view ROTATE_POSTFIX = "{0}_Rotated_{1}";
    static constexpr std::string_view MIRROR_POSTFIX = "{0}_Mirrored_{1}";
    static constexpr std::string_view ASSET_FULL_PATH = "{0}/{1}.json";
    // The name of the placeholder blocks that GenerateLevels replaces.
    static constexpr std::string_view ABSTRACTS_BLOCK = "Abstracts";

    void GenerateLevels(const Level &level) override;
    bool IsAtWork() const override { return isRunning; }

    // The steps of GenerateLevels. Between Init and StartGenerating the configuration and the folder have to be set.
    void Init(const Level &level);
    void Cleanup();
    void StartGenerating();
    BlockCombos GetBlockCombosToProcess(bool includePartialCombos) const { return {CurrentABDs, includePartialCombos}; }
    static bool PassesRequiredGoalsCheck(const BlockCombo &combo) { return true; }
    static std::string GetGeneratedLevelName(const Level &level, const BlockCombo &combo, int32_t levelNum);
    void FindABDsUsedInLevel(const Level &level);
    static void StripABDsFromLevel(const Level &level);
    // Null if the file can't be written.
    Ref<Level> CreateDuplicateLevelAsset(const std::string &newName, const Level &level) const;

    using ABDs = BlockCombos::Definitions;
    Ref<const Level> LevelDefinition;
    Ref<AbstractsConfig> CurrentAbstractsConfig;
    // The placeholders' definitions by id, in the order in which they were found.
    ABDs CurrentABDs;
    std::string GeneratedPath;

    // The new position on a mirrored or turned board. Positions are those of north-west corners. Rotations are
    // clockwise.
    static Vector2Int GetBoardPositionAfterMirroring(const Vector2Int &position, const Vector2Int &boardSize,
                                                     const Vector2Int &pieceSizeDelta, Mirror mirror);
    static Vector2Int GetBoardPositionAfterRotation(const Vector2Int &position, const Vector2Int &boardSize,
                                                    const Vector2Int &pieceSizeDelta, int32_t rotation);
    static void MirrorBoard(MatchGame::BoardStateDefinition &state, Mirror mirror, PexlarConfigBoardInspector &config);
    static void RotateBoard(MatchGame::BoardStateDefinition &state, int32_t rotation,
                            PexlarConfigBoardInspector &config);

    // Whether the asset contains an AbstractsConfig or an AbstractsBlockerDefinition.
    static bool IsAbstractsRelated(const DataAsset *asset) { return BoardEditingUtil::IsAbstractsRelated(asset); }
    // The folder and the assets of the blockers that all levels share.
    static const std::string &GlobalAbstractsDefinitionPath() { return BoardEditingUtil::GlobalAbstractsFolder(); }
    static std::vector<Ref<AbstractsBlockerDefinition>> GetGlobalAbstractsDefinitionAssets() {
        return BoardEditingUtil::GlobalAbstractsBlockers();
    }

    static void Describe(TypeDescription<AbstractsLevelGenerator> type);

protected:
    void OnDestroyed() override { EndRun(); }

private:
    using LevelAction = std::function<void(MatchGame::BoardStateDefinition &state)>;

    Routine ProcessLevel();
    void MakeLevels(const Level &generated, const BlockCombo &combo);
    void ReplaceBlocks(const Level &generatedLevel, const BlockCombo &combo) const;
    void ReplaceBlocks(MatchGame::BoardStateDefinition &state, const BlockCombo &combo) const;
    void CreateAndMirror(const Level &levelToCopy, Mirror mirror);
    void CreateAndRotate(const Level &levelToCopy, int32_t rotation);
    void CreateChanged(const Level &levelToCopy, const std::string &name, const LevelAction &action);
    static void ProcessLevelAction(const Level &level, const LevelAction &action);
    void EndRun();

    static PexlarConfigBoardInspector &Config() { return *PexlarConfigBoardInspector::Current(); }

    // The level with its placeholders, but without their definitions.
    Ref<Level> strippedLevel;
    int32_t generatedLevelCount = 0;
    int32_t total = 0;
    bool isRunning = false;
    std::unique_ptr<GeneratedFolder::QuietProject> quiet;
};

}
