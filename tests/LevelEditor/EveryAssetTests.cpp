/*
 * Two sweeps over real data instead of hand-made samples: one opens indexed assets in the
 * inspector's fields and checks that showing them leaves them as they were, the other walks the
 * field types reachable from the classes derived from Object and reports enums without names. Both
 * keep a set of the types they have met, which avoids repeated work and lets the count at the end
 * show that the sweep really ran.
 */
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Inspectors/AssetFields.h"

#include "Foundation/FieldKinds.h"
#include "Hostside/Device/Folders.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace LevelEditor {

// Opens one asset of each class in the content. Values that nobody has changed aren't written.
TEST(EveryAssetTest, CanBeShownWithoutBeingChanged) {
    Folders::SetRoot(testing::TempDir() + "EveryAsset");
    std::set<const Type *> seen;
    // The insertion into seen comes last in the condition, so a path skipped for another reason
    // doesn't use up its type, and a later asset of that type is still tried.
    for (const auto &[path, known] : AssetStore::Current().Index().All()) {
        // Assets from the backend refer to others that only exist once it has delivered them.
        if (!known.type || path.starts_with("backend/") || !path.ends_with(".json") || !seen.insert(known.type).second)
            continue;
        const EditedFile file(AssetStore::ProjectPath(path));
        ASSERT_TRUE(file.Main()) << path;
        AssetFields fields;
        fields.Show(*file.Main(), &file);
        // Any filter unfolds everything.
        fields.SetFilter("e");
        EXPECT_EQ(fields.Write(), "") << path;
        EXPECT_EQ(fields.TakeProblem(), "") << path;
        EXPECT_FALSE(file.HasChanges()) << path;
    }
    EXPECT_GT(seen.size(), 100);
}

namespace {

using namespace Foundation::Detail;

// Finds enums without names for their values, which files couldn't hold.
struct NamelessEnums {
    std::set<const std::type_info *> seen;
    std::set<std::string> found;

    void LookInto(const Type &type) {
        // Marked before its fields are visited, so that types which refer to themselves or to one
        // another don't lead to endless recursion.
        if (!type.IsDescribed() || !seen.insert(&type.Info()).second)
            return;
        type.ForEachField([&](const Field &field) {
            if (!field.isState)
                LookAt(*field.type, type.FullName() + "." + std::string(field.name));
        });
    }
    // Goes through containers down to what they hold while place stays the same, so a nameless
    // enum inside a list of maps is reported under the field that declares it.
    void LookAt(const FieldType &type, const std::string &place) {
        if (const auto *const list = dynamic_cast<const ListField *>(&type))
            LookAt(list->ElementType(), place);
        else if (const auto *const map = dynamic_cast<const MapField *>(&type))
            LookAt(map->KeyType(), place), LookAt(map->ElementType(), place);
        else if (const auto *const optional = dynamic_cast<const OptionalField *>(&type))
            LookAt(optional->ContentType(), place);
        else if (const auto *const owner = dynamic_cast<const OwnerField *>(&type))
            LookInto(owner->Declared());
        else if (dynamic_cast<const RecordField *>(&type))
            LookInto(Type::Of(type.Info()));
        else if (dynamic_cast<const EnumField *>(&type) && !EnumType::Find(type.Info()))
            found.insert(place);
    }
};

}

TEST(EveryAssetTest, NamesTheValuesOfItsEnumerations) {
    NamelessEnums enums;
    for (const Type *const type : Type::AllDerivedFrom(Type::Of<Object>()))
        enums.LookInto(*type);
    EXPECT_THAT(enums.found, testing::IsEmpty());
    EXPECT_GT(enums.seen.size(), 1000);
}

}
