#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Inspectors/AssetFields.h"

#include "Hostside/Device/Folders.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

// One of each class that the content has. Nothing is written that nobody has changed.
TEST(EveryAssetTest, CanBeShownWithoutBeingChanged) {
    Folders::SetRoot(testing::TempDir() + "EveryAsset");
    std::set<const Type *> seen;
    for (const auto &[path, known] : AssetStore::Current().Index().All()) {
        // What the backend delivers refers to assets that are only there then.
        if (!known.type || path.starts_with("backend/") || !path.ends_with(".json") || !seen.insert(known.type).second)
            continue;
        const EditedFile file(AssetStore::ProjectPath(path));
        ASSERT_TRUE(file.Main()) << path;
        AssetFields fields;
        fields.Show(*file.Main(), &file);
        // That unfolds everything.
        fields.SetFilter("e");
        EXPECT_EQ(fields.Write(), "") << path;
        EXPECT_EQ(fields.TakeProblem(), "") << path;
        EXPECT_FALSE(file.HasChanges()) << path;
    }
    EXPECT_GT(seen.size(), 100);
}

}
