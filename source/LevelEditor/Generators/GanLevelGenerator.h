#pragma once

#include "Hostside/Drawing/Texture.h"
#include "Hostside/Scene/Component.h"
#include "LevelEditor/Generators/WorkingBoard.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

class TreeNode;

// Makes levels of pictures with a pixel for each cell, from the lower left: black ones are no part of the board, any
// others are. Everything else is that of a template, whose board first gets the size of the picture.
class GanLevelGenerator {
public:
    using Level = MatchGame::AbstractLevelDefinition;
    using LayoutTexture = Ref<const Texture2D>;

    static constexpr std::string_view DEFAULT_NAME = "gan-level";

    // One level for each picture, in the folder of the node. Without names, the usual template and DEFAULT_NAME.
    static Routine Generate(const Component &owner, std::shared_ptr<TreeNode> node,
                            std::vector<LayoutTexture> levelDatas, std::string levelTemplateName, std::string baseName);

    // The path of the new file, or none.
    static std::string CreateDuplicateLevelAsset(const TreeNode &nodeAtPathToAdd, const std::string &newName,
                                                 const DataAsset &level, bool subAsset = false);
    static Ref<Level> InitializeLevelAsset(const std::string &createdLevelPath);
    // The level is saved with that.
    static void Process(const Level &def, const Texture2D &layoutTexture);
    static void Carve(MatchGame::BoardStateDefinition &state, const Texture2D &layoutTexture,
                      PexlarConfigBoardInspector &config);

    static bool IsBlank(const Color &pixel);
    // Of the picture, from the start on, as long as there is nothing in them.
    static int CountEmptyColumns(int start, int increment, const Texture2D &layoutTexture);
    static int CountEmptyRows(int start, int increment, const Texture2D &layoutTexture);

private:
    static void TryResizeBoard(const Texture2D &layoutTexture, BoardModelEditor &editor,
                               const PexlarConfigBoardInspector &config);
};

}
