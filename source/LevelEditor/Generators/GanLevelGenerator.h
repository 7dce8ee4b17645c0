#pragma once

#include "Hostside/Drawing/Texture.h"
#include "Hostside/Scene/Component.h"
#include "LevelEditor/Generators/WorkingBoard.h"
#include "MatchGame/Levels/LevelDefinition.h"

namespace LevelEditor {

class TreeNode;

// Makes levels from pictures: copies of a template, with the board resized to the picture and without the cells whose
// pixels are black. Pixels and cells both begin at the lower left.
class GanLevelGenerator {
public:
    using Level = MatchGame::AbstractLevelDefinition;
    using LayoutTexture = Ref<const Texture2D>;

    static constexpr std::string_view DEFAULT_NAME = "gan-level";

    // Makes a level for each picture, in the folder of the node. Empty names stand for the default template and
    // DEFAULT_NAME.
    static Routine Generate(const Component &owner, std::shared_ptr<TreeNode> node,
                            std::vector<LayoutTexture> levelDatas, std::string levelTemplateName, std::string baseName);

    // Returns the path of the new file; empty if the level couldn't be copied.
    static std::string CreateDuplicateLevelAsset(const TreeNode &nodeAtPathToAdd, const std::string &newName,
                                                 const DataAsset &level, bool subAsset = false);
    static Ref<Level> InitializeLevelAsset(const std::string &createdLevelPath);
    // Gives the level the layout of the picture, and saves the level.
    static void Process(const Level &def, const Texture2D &layoutTexture);
    static void Carve(MatchGame::BoardStateDefinition &state, const Texture2D &layoutTexture,
                      PexlarConfigBoardInspector &config);

    static bool IsBlank(const Color &pixel);
    // Counts the empty columns or rows from `start` up to the first one that isn't empty.
    static int CountEmptyColumns(int start, int increment, const Texture2D &layoutTexture);
    static int CountEmptyRows(int start, int increment, const Texture2D &layoutTexture);

private:
    static void TryResizeBoard(const Texture2D &layoutTexture, BoardModelEditor &editor,
                               const PexlarConfigBoardInspector &config);
};

}
