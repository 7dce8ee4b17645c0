/*
 * Checks tree nodes, the favorites cache and the editor's file operations against a small content
 * folder in the temporary directory. The fixture writes the files, points the content loader at
 * them and gives the tree the asset types that its nodes are matched with. The tests then look
 * nodes up by name, change them and compare the tree, the stored favorites and the disk. The last
 * test is one long chain, in which later names depend on the earlier steps.
 */
#include "LevelEditor/Files/AssetOperations.h"
#include "LevelEditor/Files/FavoritesCacheManager.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Files/TreeNode.h"

#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Foundation/Preferences.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "LevelEditor/Configuration/PexlarConfig.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

using namespace PexlarUtils;
using testing::ElementsAre;
using Problem = PexlarError::ErrorType;

struct ProjectNodesTest : testing::Test {
    ProjectNodesTest() {
        Folders::SetRoot(root / "editor");
        // The key with "#" holds a second asset inside the same file. It becomes the node "more",
        // without the sign.
        Write("notes/bees/Text", R"({"type": "TextAsset", "#more": {"type": "TextAsset"}})");
        Write("notes/Main", R"({"type": "PexlarConfigMain"})");
        std::filesystem::create_directories(root / "content/notes/empty");
        ContentLoader::SetFolder(root / "content");
        // The most general type comes first in this list. It still only gets assets for which none of the others fits.
        settings->assetTypes = {TypeNamed("DataAsset"), TypeNamed("TextAsset"), TypeNamed("folder")};
        config->configDB = {settings.get()};
        PexlarConfig::SetInstance(config.get());
        // The filters are pointers into the settings' own list. The loop therefore needs the
        // reference, and the list must not grow or be replaced afterwards, or the pointers would
        // dangle.
        for (const AssetTypeInfo &type : settings->assetTypes)
            tree->assetFilters.push_back(&type);
    }
    ~ProjectNodesTest() override { std::filesystem::remove_all(root); }

    void Write(const std::string &name, std::string_view text) {
        WriteFile(root / "content" / (name + ".json"), ToContentText(Json::Parse(text)));
    }
    AssetTypeInfo TypeNamed(const std::string &name) {
        AssetTypeInfo type;
        type.assetType = name;
        type.editCapability = {AssetEditCapability::Inspectable};
        type.icon = icon.get();
        return type;
    }
    static std::vector<std::string> Names(TreeNode &node) {
        std::vector<std::string> names;
        for (const auto &child : node.ChildNodes())
            names.push_back(child->NodeName());
        // Sorting makes the result independent of the tree's own order. Capitals come first, so
        // "Main" stands before "bees".
        std::ranges::sort(names);
        return names;
    }
    // Marks the tree dirty so that the search takes in what earlier steps did to the files. A path
    // that leads to no node gives the root of the tree, not null.
    TreeNode &Node(const std::vector<std::string> &names) {
        tree->IsDirty = true;
        bool isFound = false;
        TreeNode *node = tree->FindNode(names, isFound);
        return node ? *node : *tree;
    }
    bool Exists(const std::string &path) const { return exists(root / path); }

    const std::filesystem::path root = testing::TempDir() + "ProjectNodes";
    const Owned<Sprite> icon = Foundation::CreateAsset<Sprite>();
    const Owned<PexlarConfigMain> settings = Foundation::CreateAsset<PexlarConfigMain>();
    const Owned<PexlarConfig> config = Foundation::CreateAsset<PexlarConfig>();
    const std::shared_ptr<TreeNode> tree = std::make_shared<TreeNode>("content/notes");
};

}

TEST_F(ProjectNodesTest, TheTreeShowsFoldersAssetsAndTheirParts) {
    EXPECT_THAT(Names(*tree), ElementsAre("Main", "bees", "empty"));
    TreeNode &text = Node({"bees", "Text"});
    EXPECT_EQ(text.AssetPath(), "content/notes/bees/Text.json");
    EXPECT_EQ(text.GetAssetTypeInfo()->assetType, "TextAsset");
    EXPECT_EQ(Node({"Main"}).GetAssetTypeInfo()->assetType, "DataAsset");
    EXPECT_THAT(Names(Node({"bees", "Text"})), ElementsAre("more"));
    EXPECT_EQ(Node({"bees", "Text", "more"}).TreeNodeType(), TreeNode::NodeType::SubAsset);
    // Starts as true so that the check below proves that a miss sets it to false.
    bool isFound = true;
    EXPECT_EQ(tree->FindNode({"bees", "Missing"}, isFound), nullptr);
    EXPECT_FALSE(isFound);
}

TEST_F(ProjectNodesTest, FavoritesAreKeptForTheProject) {
    CacheProjectName();
    const std::string key = projectName() + ".pexlar.favorites.v1";
    // The old list names an asset, something that does not exist and a folder, marked by its
    // slash. Initialize drops the missing entry, sorts the rest and moves the list to the
    // project's key.
    Preferences::Current().SetText(FavoritesCacheManager::LEGACY_KEY,
                                   R"(["notes/bees/Text", "notes/Gone", "notes/bees/"])");
    FavoritesCacheManager &favorites = FavoritesCacheManager::Instance();
    favorites.Initialize();
    EXPECT_EQ(Preferences::Current().GetText(key), R"(["notes/bees/","notes/bees/Text"])");
    EXPECT_FALSE(Preferences::Current().Has(FavoritesCacheManager::LEGACY_KEY));
    EXPECT_THAT(favorites.GetGuidsByType("TextAsset"), ElementsAre("notes/bees/Text"));
    EXPECT_FALSE(favorites.AddFavorites({"notes/bees/Text"}));

    const auto root = std::make_shared<TreeNode>(std::string(TreeNode::FAVORITES_FOLDER));
    root->assetFilters = tree->assetFilters;
    EXPECT_THAT(Names(*root), ElementsAre("Text", "bees"));
    // One favorite is this folder and the other lies inside it, so a single deletion leaves
    // nothing for the validation to keep.
    EXPECT_TRUE(DeleteAsset("content/notes/bees").NoError());
    EXPECT_TRUE(favorites.ValidateFavorites());
    EXPECT_EQ(favorites.FavoritesCount(), 0);
}

TEST_F(ProjectNodesTest, NodesAreMadeRenamedCopiedAndDeleted) {
    EXPECT_EQ(CreateFolder(*tree, "new").data, Value("notes/new/"));
    EXPECT_EQ(CreateFolder(*tree, "new").errorType, Problem::InvalidFilename);
    EXPECT_TRUE(CreateAsset(Type::Of<Norvex::TextAsset>(), Node({"new"}), "Fresh").NoError());
    EXPECT_THAT(CreateAsset(Type::Of<Norvex::TextAsset>(), Node({"new"}), "Fresh").ErrorMessage(),
                testing::HasSubstr("is there already"));
    EXPECT_EQ(CreateAsset(Type::Of<Norvex::TextAsset>(), Node({"new"}), "").errorType, Problem::InvalidFilename);

    // Unlike CreateAsset, this accepts an empty name and picks one itself, here Text-2. The copy
    // of the folder made next takes that file along.
    EXPECT_TRUE(DuplicateAsset(Node({"bees", "Text"}), "").NoError());
    EXPECT_TRUE(DuplicateAsset(Node({"bees"}), "wasps").NoError());
    EXPECT_TRUE(Exists("content/notes/wasps/Text-2.json"));
    EXPECT_EQ(DuplicateAsset(Node({"bees"}), "bees").errorType, Problem::InvalidFilename);
    // The copy of a part stays in the same file, and only the name behind "#" differs.
    const PexlarError part = DuplicateAsset(Node({"bees", "Text", "more"}), "most");
    EXPECT_EQ(Convert<Ref<DataAsset>>(part.data)->Identifier(), "notes/bees/Text#most");
    EXPECT_EQ(DuplicateAsset(Node({"bees", "Text", "more"}), "most").errorType, Problem::InvalidFilename);

    EXPECT_EQ(RenameAsset(Node({"bees", "Text", "more"}), "most").data, Value("Name used already; try another"));
    // The renaming goes from the inside outwards, so each path still uses the old names of what
    // lies above it. Both parts must survive the renaming of their file and folder.
    EXPECT_TRUE(RenameAsset(Node({"bees", "Text", "more"}), "less").NoError());
    EXPECT_TRUE(RenameAsset(Node({"bees", "Text"}), "Words").NoError());
    EXPECT_TRUE(RenameAsset(Node({"bees"}), "hive").NoError());
    EXPECT_THAT(Names(Node({"hive", "Words"})), ElementsAre("less", "most"));

    EXPECT_TRUE(DeleteAsset(Node({"hive", "Words", "most"})).NoError());
    EXPECT_THAT(Names(Node({"hive", "Words"})), ElementsAre("less"));
    EXPECT_TRUE(DeleteAsset(Node({"hive"})).NoError());
    EXPECT_FALSE(Exists("content/notes/hive"));
    EXPECT_EQ(DeleteAsset(TreeNode("")).errorType, Problem::NoObjectExists);
}

}
