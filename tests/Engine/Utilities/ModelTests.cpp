/*
 * Tests the data side of the engine: models, components and modules looked up by type, constants
 * and members reached through type descriptions, and a few helpers for hashing, rounding, lists
 * and localised texts. The small types at the top describe themselves and get their names from the
 * DESCRIBED_TYPE lines, which is how JSON content and lookups by name find them. Several tests put
 * an exact type beside one of its subclasses, since some lookups accept subclasses and others
 * don't.
 */
#include "Engine/Utilities/Constants.h"
#include "Engine/Utilities/Extensions.h"
#include "Engine/Utilities/LocalizationData.h"
#include "Engine/Utilities/ModelManager.h"
#include "Engine/Utilities/Modules.h"
#include "Engine/Utilities/Reflection.h"

#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Hostside/ContentFixture.h"

using testing::ElementsAre;
using testing::SizeIs;

namespace Norvex {

namespace {

struct Icon : DataAsset {
    static void Describe(TypeDescription<Icon> type) { type.Base<DataAsset>().Fields<&Icon::size>(); }
    int32_t size = 1;
};

struct Quest : AssetComponentHolder {
    static void Describe(TypeDescription<Quest> type) { type.Base<AssetComponentHolder>(); }
};
struct DailyQuest : Quest {
    static void Describe(TypeDescription<DailyQuest> type) { type.Base<Quest>(); }
};

// Makes the calls that change the store public, so that a test can fill it directly.
struct Models : AbstractModelManager {
    using AbstractModelManager::RemoveModel;
    using AbstractModelManager::SetModel;
};

struct IPet {
    virtual ~IPet() = default;
};
struct Pet : IPet, ModuleOwner<IPet> {};
struct Trick : IOwnedModule<IPet> {
    IPet *Owner() const override { return owner; }
    void SetOwner(IPet *newOwner) override { owner = newOwner; }
    void Attach() override {}
    // Counts each detaching and also removes itself from its owner, so an owner that is detaching
    // all modules has its collection changed under way. The cast goes sideways from IPet to
    // another base of the same object, and throws if the owner has no such base.
    void Detach() override {
        ++detached;
        dynamic_cast<IModuleRemover &>(*owner).RemoveModule(Type::OfObject(*this));
    }
    IPet *owner = nullptr;
    int detached = 0;
};
struct Jump : Trick {};

// A class with named constants, to which its subclasses add more.
struct Boosters {
    static void Describe(TypeDescription<Boosters> type) {
        // Count is a number between two texts, to show that asking for strings passes over it.
        type.Constant("Hammer", "hammer").Constant("Count", int32_t(2)).Constant("Shuffle", "shuffle");
    }
};
struct TimedBoosters : Boosters {
    static void Describe(TypeDescription<TimedBoosters> type) { type.Base<Boosters>().Constant("Glove", "glove"); }
};
struct RareBoosters : TimedBoosters {
    static void Describe(TypeDescription<RareBoosters> type) { type.Base<TimedBoosters>().Constant("Comet", "comet"); }
};

struct Wallet {
    static void Describe(TypeDescription<Wallet> type) {
        type.Fields<&Wallet::coins, &Wallet::icons, &Wallet::limits>();
    }
    int64_t coins = 5;
    std::vector<Ref<Icon>> icons;
    std::map<std::string, int32_t> limits{{"gold", 3}};
};

}

DESCRIBED_TYPE(Icon, "Tests.Icon")
DESCRIBED_TYPE(Quest, "Tests.Quest")
DESCRIBED_TYPE(DailyQuest, "Tests.DailyQuest")
DESCRIBED_TYPE(Boosters, "Tests.Boosters")
DESCRIBED_TYPE(TimedBoosters, "Tests.TimedBoosters")
DESCRIBED_TYPE(RareBoosters, "Tests.RareBoosters")
DESCRIBED_TYPE(Wallet, "Tests.Wallet")

TEST(ModelManager, FindsModelsByIdClassAndName) {
    Models models;
    const auto quest = std::make_shared<Quest>();
    const auto daily = std::make_shared<DailyQuest>();
    models.SetModel("q", quest);
    models.SetModel("d", daily);
    // Given a Type, the lookup wants exactly that class and leaves out daily; the template form
    // below accepts subclasses too. Both models are found there in the order they were set.
    EXPECT_THAT(models.GetByType(Type::Of<Quest>()), ElementsAre(quest.get()));
    EXPECT_THAT(models.GetByType<Quest>(), ElementsAre(quest.get(), daily.get()));
    EXPECT_EQ(models.GetFirstByTypeName("DailyQuest"), daily.get());
    EXPECT_FALSE(models.GetFirstByTypeName("dailyquest"));
    EXPECT_EQ(models.GetById<DailyQuest>("d"), daily.get());
    // A known id of the wrong class throws, while an unknown id, as after the removal below, gives
    // null.
    EXPECT_THROW(models.GetById<DailyQuest>("q"), CastError);
    models.RemoveModel("d");
    EXPECT_FALSE(models.GetById("d"));
}

TEST_F(ContentTest, EveryComponentHolderHasComponentsOfItsOwn) {
    // The name "#icon" refers to an object within the same content, given beside the definition
    // list.
    const auto model = Load<Quest>("quest", R"({"type": "Tests.Quest", "componentDefinitions": ["#icon"],
                                               "#icon": {"type": "Tests.Icon", "size": 4}})");
    const Owned<Quest> copy = CopyOf(*model);
    ASSERT_THAT(copy->Components(), SizeIs(1));
    EXPECT_EQ(copy->GetComponent<Icon>()->size, 4);
    // The copy must make its own Icon; with a shared one, a change to the copy would reach the
    // loaded asset.
    EXPECT_NE(copy->GetComponent<Icon>(), model->GetComponent<Icon>());
    EXPECT_FALSE(copy->GetComponent<Quest>());
}

TEST(ModuleOwner, KeepsOneModuleForEachType) {
    Pet pet, other;
    const auto jump = std::make_shared<Jump>();
    pet.AttachModule(jump);
    EXPECT_EQ(jump->owner, &pet);
    // GetModule also finds a module by a base class, so Trick gives the Jump. TryGetModule wants
    // the type it was attached under and finds nothing.
    EXPECT_EQ(pet.GetModule<Trick>(), jump.get());
    EXPECT_FALSE(pet.TryGetModule<Trick>());
    EXPECT_THROW(other.AttachModule(jump), ArgumentError);
    const auto refused = std::make_shared<Jump>();
    EXPECT_THROW(pet.AttachModule(refused), DuplicateKeyError);
    // The refused module is left without an owner, so it could still be attached elsewhere.
    EXPECT_FALSE(refused->owner);

    // The same module now stands under two types, Jump and Trick. Detaching all calls Detach once
    // for each entry, which is why the count is 2.
    pet.AttachModuleAsAdditionalSubtype<Trick>(jump);
    pet.DetachAllModules();
    EXPECT_EQ(jump->detached, 2);
    EXPECT_FALSE(pet.GetModule<Trick>());
}

TEST(Constants, AreListedForAClassItsBasesOrItsFamily) {
    const Type &type = Type::Of<Boosters>();
    EXPECT_THAT(ConstantsUtil::GetValues<std::string>(type, false), ElementsAre("hammer", "shuffle"));
    // With the bases included, a class's own constants come before the inherited ones.
    EXPECT_THAT(ConstantsUtil::GetValues<std::string>(Type::Of<TimedBoosters>(), true),
                ElementsAre("glove", "hammer", "shuffle"));
    EXPECT_THAT(ConstantsUtil::GetValuesOfFamily<std::string>(type),
                ElementsAre("hammer", "shuffle", "comet", "glove", "comet"));
    EXPECT_EQ(Json::Stringify(ConstantsUtil::GetNameValueDictionary(type)),
              R"({"Hammer":"hammer","Count":2,"Shuffle":"shuffle"})");
}

TEST(Reflection, ReachesMembersByPath) {
    const Owned<Icon> icon = CreateAsset<Icon>();
    Wallet wallet;
    // The null entry lets a path lead into a missing object, as "icons[0].size" does below.
    wallet.icons = {nullptr, icon.get()};
    const Instance root = Instance::Of(wallet);
    // The text is converted to the field's type, int64_t; "many" further down can't be converted
    // and is refused.
    EXPECT_TRUE(ReflectionExtensions::TrySetValue(root, "coins", "12"));
    EXPECT_EQ(wallet.coins, 12);
    EXPECT_TRUE(ReflectionExtensions::TrySetValue(root, "icons[1].size", 7));
    EXPECT_EQ(ReflectionExtensions::GetObject(root, "icons[1].size"), Value(int32_t(7)));
    EXPECT_EQ(ReflectionExtensions::GetObject(root, "limits[gold]"), Value(int32_t(3)));
    // Each of these fails at a different point: an empty path, an unknown member, a null element,
    // an index that is no number, too large or negative, a member of a number, and a missing key.
    // Reading gives null and writing gives false; neither throws.
    for (const char *nowhere :
         {"", "gems", "icons[0].size", "icons[x].size", "icons[9].size", "coins.size", "icons[-1]", "limits[lead]"}) {
        EXPECT_TRUE(ReflectionExtensions::GetObject(root, nowhere).IsNull()) << nowhere;
        EXPECT_FALSE(ReflectionExtensions::TrySetValue(root, nowhere, 1)) << nowhere;
    }
    EXPECT_FALSE(ReflectionExtensions::TrySetValue(root, "coins", "many"));
    // The list includes the class itself and follows the names, so DailyQuest comes before Quest.
    EXPECT_THAT(Reflection::GetConcreteTypes(Type::Of<Quest>()),
                ElementsAre(&Type::Of<DailyQuest>(), &Type::Of<Quest>()));
}

TEST(Extensions, HashesAndRoundsTheSameEverywhere) {
    // The number is spelled out to pin the hash, which must not vary between platforms or runs as
    // std::hash may.
    EXPECT_EQ(Extensions::DeterministicHash("abc"), 825241657);
    // A seed is the first two parts, each followed by a colon, and then the extras joined by
    // colons. An empty second part still keeps its colon, as in "u::a:2".
    EXPECT_EQ(Extensions::RewardSeed("u", "s"), Extensions::DeterministicHash("u:s:"));
    EXPECT_EQ(Extensions::RewardSeed("u", "", {"a", "2"}), Extensions::DeterministicHash("u::a:2"));
    // Halves go to the even neighbour: 12.5 gives 12 and 37.5 gives 38. Both fractions are exact
    // in a float, so no rounding error decides the case.
    EXPECT_EQ(DataExtension::ToPercent(0.125f), 12);
    EXPECT_EQ(DataExtension::ToPercent(0.375f), 38);
    std::vector<int> numbers{4, 7};
    // An index out of range gives the default value instead of failing.
    EXPECT_EQ(Extensions::TryGet(numbers, -1), 0);
    EXPECT_EQ(Extensions::Pop(numbers), 7);
    EXPECT_THAT(numbers, ElementsAre(4));
}

TEST_F(ContentTest, TextsUnderOneKeyAreAllKept) {
    const auto texts = Load<LocalizationData>("texts", R"({"type": "Norvex.LocalizationData", "translations": [
        {"Key": "title", "Value": "a"}, {"Key": "title", "Value": "b"}]})");
    // The second text keeps its value under a changed key, and the error names that new key.
    EXPECT_EQ(Json::Stringify(texts->TranslationData()), R"({"title":"a","title-Duplicate":"b"})");
    EXPECT_THAT(TakeErrors(), ElementsAre("Duplicate Key Detected:title-Duplicate"));
}

}
