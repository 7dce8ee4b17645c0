/*
 * Checks how assets are loaded singly, in lists, by bundle and in batches, and how pools and
 * factories make objects from them. The asset tests write small JSON files into a content folder,
 * ask for them and call Step before reading the answers, since most loads finish some frames
 * later. The batch tests use no files: their items record that they were started, and the test
 * itself reports success or failure to the request. Expected errors are collected with TakeErrors.
 */
#include "Engine/Assets/AssetFactory.h"
#include "Engine/Assets/AssetList.h"
#include "Engine/Assets/BatchedAssetLoader.h"
#include "Engine/Assets/PooledAssetFactory.h"
#include "Engine/Assets/PooledFactory.h"
#include "Engine/Utilities/KeyMap.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/ContentFixture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace Norvex {

namespace {

struct Note : DataAsset {
    static void Describe(TypeDescription<Note> type) { type.Base<DataAsset>().Fields<&Note::text>(); }
    std::string text;
};

struct EffectDefinition : DataAsset, ISceneObjectDefinition<int32_t> {
    static void Describe(TypeDescription<EffectDefinition> type) {
        // The JSON key "type" already names the class of the asset, so the field called type is
        // read from "id".
        type.Base<DataAsset>().Field<&EffectDefinition::type>("id").Field<&EffectDefinition::prototype>("template");
    }
    int32_t Type() const override { return type; }
    const WeakReference &Template() const override { return prototype; }

    // A definition without an "id" keeps 0. Two such definitions therefore collide, which the
    // factory test uses.
    int32_t type = 0;
    WeakReference prototype;
};

struct EffectFactory : AssetFactory<int32_t, EffectDefinition> {
    static void Describe(TypeDescription<EffectFactory> type) { type.Base<AssetFactory>(); }
};

struct PooledEffectFactory : Utils::Factory::PooledFactory<int32_t, EffectDefinition> {
    static void Describe(TypeDescription<PooledEffectFactory> type) { type.Base<PooledFactory>(); }
};

struct EffectDictionary : DefinitionDictionary<int32_t, EffectDefinition> {
    static void Describe(TypeDescription<EffectDictionary> type) { type.Base<DefinitionDictionary>(); }
};

struct Names : AssetList<std::string> {
    static void Describe(TypeDescription<Names> type) { type.Base<AssetList>(); }
};

class AssetsTest : public ContentTest {
protected:
    AssetsTest() {
        // The member assets is constructed before this line runs, so it can find the service only
        // later.
        Services::Container().BindInstance(std::make_shared<AssetService>());
        Write("star", R"({"type": "Template", "object": {}})");
        // "#part" is a second asset inside the same file, addressed by the name of the file and
        // "part".
        Write("one", R"({"type": "Tests.Note", "text": "1", "#part": {"type": "Tests.Note", "text": "1b"}})");
        Write("two", R"({"type": "Tests.Note", "text": "2"})");
    }
    // The pool test calls this again and again and relies on being led to the same pool each time.
    SceneObject *Star() { return ContentLoader::Current().Load<SceneObject>("star").Get(); }

    ServiceRef<AssetService> assets;
};

// Finishes loading at once if isAtHand is true, or else when the test says so.
struct Item : Target, ILoadable {
    explicit Item(std::string name) : name(std::move(name)) {}
    void StartLoad() override {
        started.push_back(name);
        LoadContext()->LoadStart(*this);
        if (isAtHand)
            LoadContext()->LoadSuccess(*this);
    }
    // Confirms the cancellation at once, as there is no real work to stop.
    void CancelLoad() override { LoadContext()->LoadCanceled(*this); }
    std::string AnalyticsInfo() const override { return name; }

    std::string name;
    bool isAtHand = false;
    // Shared by the items of all tests, so the fixture has to clear it before a test begins.
    static inline std::vector<std::string> started;
};

struct BatchTest : StageTest {
    BatchTest() {
        Item::started.clear();
        request.OnCompleteSuccess.Add([this] { ++successes; });
        // Copies the context, so that the test can look at it after the callback has returned.
        request.OnCompleteFail.Add([this](const BatchedLoadRequest::Context &context) { reports.push_back(context); });
        for (Item *item : {&a, &b, &c})
            request.Add(*item);
    }
    // Declared before the request, so they outlive it; the request works with these very objects
    // and not with copies.
    Item a{"a"}, b{"b"}, c{"c"};
    BatchedLoadRequest request;
    int successes = 0;
    std::vector<BatchedLoadRequest::Context> reports;
};

}

DESCRIBED_TYPE(Note, "Tests.Note")
DESCRIBED_TYPE(EffectDefinition, "Tests.EffectDefinition")
DESCRIBED_TYPE(EffectFactory, "Tests.EffectFactory")
DESCRIBED_TYPE(PooledEffectFactory, "Tests.PooledEffectFactory")
DESCRIBED_TYPE(EffectDictionary, "Tests.EffectDictionary")
DESCRIBED_TYPE(Names, "Tests.Names")

// --- Loading ---

TEST_F(AssetsTest, EveryLoadIsAnswered) {
    // The requests are made together before any frame passes. A load that fails is answered with
    // null, so nobody waits forever.
    const auto part = assets->Load<Note>(WeakReference("one", "part"));
    const auto missing = assets->Load<Note>("three");
    const auto star = assets->LoadAndInstantiate<SceneObject>(WeakReference("star"));
    const auto nothing = assets->LoadAndInstantiate<SceneObject>(WeakReference("nothing"));
    const auto all = assets->LoadAll<Note>({WeakReference("two"), WeakReference("three"), WeakReference("one")});
    EXPECT_FALSE(part->HasValue());
    Step(3);
    EXPECT_EQ(part->Value()->text, "1b");
    EXPECT_FALSE(missing->Value());
    EXPECT_EQ(star->Value()->Name(), "star(Clone)");
    EXPECT_FALSE(nothing->Value());
    ASSERT_EQ(all->Value().size(), 3u);
    // The results keep the places of the requests: "two" gives "2" at 0, the missing "three" gives
    // null at 1, and "one" gives "1" at 2, hence "21".
    EXPECT_EQ(all->Value()[0]->text + all->Value()[2]->text, "21");
    EXPECT_FALSE(all->Value()[1]);
    EXPECT_THAT(TakeErrors(), testing::Contains(testing::HasSubstr("Failed to load asset with guid 'three'")));
}

TEST_F(AssetsTest, ALoadWithoutANameIsAnsweredAtOnce) {
    // There is no Step before the value is read: the refusal is there when the call returns, as
    // null for a single asset and as an empty list for a bundle.
    EXPECT_FALSE(assets->Load<Note>(WeakReference("", "part"))->Value());
    EXPECT_THAT(assets->LoadAllAssetsInBundle<Note>("")->Value(), IsEmpty());
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("assetGuid is null or empty."),
                                          testing::HasSubstr("Bundle name is null or empty.")));
}

TEST_F(AssetsTest, KnowsWhatThereIs) {
    // A folder below the content root acts as the bundle "notes", and its name becomes the first
    // part of the asset names.
    std::filesystem::create_directory(ContentLoader::Current().Root() / "notes");
    Write("notes/three", R"({"type": "Tests.Note", "text": "3"})");
    // Lies in the same bundle but is no Note, so loading the notes of the bundle yields one asset
    // and not two.
    Write("notes/star", R"({"type": "Template", "object": {}})");
    const auto notes = assets->LoadAllAssetsInBundle<Note>("notes");
    Step(2);
    ASSERT_EQ(notes->Value().size(), 1u);
    EXPECT_EQ(notes->Value()[0]->text, "3");
    EXPECT_TRUE(assets->IsBundleAvailable("notes"));
    EXPECT_TRUE(assets->IsAssetAvailable("notes/three"));
    // "three" lacks its folder, "notes" is a bundle and no asset, and "../star" would lead out of
    // the content folder.
    for (const char *unknown : {"three", "notes", "../star", ""})
        EXPECT_FALSE(assets->IsValidAssetGuid(unknown)) << unknown;
    EXPECT_EQ(assets->LoadSync<Note>(WeakReference("one"))->text, "1");
}

TEST_F(AssetsTest, ListsKeepTheirOrder) {
    EXPECT_THAT(Load<Names>("names", R"({"type": "Tests.Names", "items": ["b", "a"]})")->Items(),
                ElementsAre("b", "a"));
}

TEST_F(AssetsTest, DefinitionsAndNumbersAreFoundByTheirKeys) {
    // "#a" in the list points to the definition that the same file holds under that key.
    auto *effects = Load<EffectDictionary>("effects", R"({"type": "Tests.EffectDictionary",
        "templateDefinitions": ["#a"], "#a": {"type": "Tests.EffectDefinition", "id": 3}})");
    EXPECT_TRUE(effects->ContainsDefinition(3));
    EXPECT_EQ(effects->LookupDefinition(3).Type(), 3);
    EXPECT_FALSE(effects->ContainsDefinition(4));
    // Looking up an unknown key throws, so a caller who isn't sure has to ask ContainsDefinition
    // first. The KeyMap below returns nothing instead.
    EXPECT_THROW(effects->LookupDefinition(4), MissingKeyError);

    const auto *keys = Load<KeyMap>("keys", R"({"type": "Norvex.KeyMap",
        "mappings": [{"stringKey": "gold", "intKey": 7}, {"stringKey": "wood", "intKey": 8}]})");
    EXPECT_EQ(keys->TryGetStringKey(7), "gold");
    EXPECT_EQ(keys->TryGetIntKey("wood"), 8);
    EXPECT_FALSE(keys->TryGetStringKey(9) || keys->TryGetIntKey("iron"));
    // Both mappings leave out their number and so share the default one. The clash is told while
    // the asset loads.
    Load<KeyMap>("doubled", R"({"type": "Norvex.KeyMap", "mappings": [{"stringKey": "a"}, {"stringKey": "b"}]})");
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("twice")));
}

// --- Batches ---

TEST_F(BatchTest, SucceedsWhenAllHave) {
    // Just b finishes by itself; a and c wait until the test reports for them.
    b.isAtHand = true;
    request.Execute();
    // Items start in the reverse order of being added, and an item that finishes at once doesn't
    // end the batch early.
    EXPECT_THAT(Item::started, ElementsAre("c", "b", "a"));
    request.LoadSuccess(a);
    EXPECT_EQ(successes, 0);
    // Of the three items b and a are done and c is missing, which gives 2/3.
    EXPECT_FLOAT_EQ(request.Progress(), 2 / 3.0f);
    request.LoadSuccess(c);
    // A repeated report for the same item must not complete the batch a second time.
    request.LoadSuccess(c);
    EXPECT_EQ(successes, 1);
    // Canceling after the end changes nothing for items that have already succeeded.
    request.Cancel();
    EXPECT_EQ(a.LoadState(), LoadState::Success);

    // Reset lets go of the items, so the Execute below runs an empty batch, which succeeds at
    // once.
    request.Reset();
    EXPECT_EQ(request.Progress(), 0);
    request.Execute();
    EXPECT_EQ(successes, 2);
    EXPECT_THAT(reports, IsEmpty());
}

TEST_F(BatchTest, ReportsHowEachItemEnded) {
    request.Execute();
    request.LoadSuccess(b);
    request.LoadSuccess(a);
    // Two items have ended and one is still open, so there is nothing to report yet.
    EXPECT_THAT(reports, IsEmpty());
    // The third ending completes the batch. One failure among three is enough to send the failure
    // report instead of the success.
    request.LoadFailure(c, "no file");
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_THAT(reports[0].LoadablesAnalyticsInfo, ElementsAre("c", "b", "a"));
    EXPECT_THAT(reports[0].SuccessAnalyticsInfos, ElementsAre("b", "a"));
    EXPECT_THAT(reports[0].FailedAnalyticsInfo, ElementsAre("c"));
    EXPECT_EQ(successes, 0);
    EXPECT_THAT(TakeErrors(), ElementsAre("Batched asset: c, failure: no file"));
}

TEST_F(BatchTest, AFailureCanCancelTheOthersWhichThenNeverStart) {
    // Fails while it is still being started. As it is added last it starts first, so the request
    // has to deal with a failure in the middle of starting its items.
    struct Failing : Item {
        using Item::Item;
        void StartLoad() override {
            Item::StartLoad();
            LoadContext()->LoadFailure(*this, "at once");
        }
    } failing("f");
    request.CancelPendingOnAnyFailure = true;
    request.Add(failing);
    request.Execute();
    EXPECT_THAT(Item::started, ElementsAre("f"));
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_THAT(reports[0].CanceledAnalyticsInfos, ElementsAre("c", "b", "a"));
    // A success that arrives after the cancellation is ignored, and the item stays canceled.
    request.LoadSuccess(a);
    EXPECT_EQ(a.LoadState(), LoadState::Canceled);
    TakeErrors();
}

TEST_F(BatchTest, AnItemBelongsToOneBatch) {
    BatchedLoadRequest other;
    other.Add(a);
    // The item still belongs to the first request, so the second one doesn't take it. Once Reset
    // has released it, Add works.
    EXPECT_EQ(other.Count(), 0);
    request.Reset();
    other.Add(a);
    EXPECT_EQ(a.LoadContext(), &other);
}

TEST_F(AssetsTest, ALoaderCallsBackEverybodyWhoAskedMeanwhile) {
    BatchedAssetLoader<Note> notes({WeakReference("one"), WeakReference("two"), WeakReference("three")});
    std::vector<std::string> heard;
    const auto hear = [&](const std::vector<Ref<Note>> &assets) {
        // Tells in one string what a callback received. The missing third asset is null and adds
        // nothing, so the expected text is "12".
        heard.push_back(assets[0]->text + assets[1]->text + (assets[2] ? "3" : ""));
    };
    notes.GetAssets(hear);
    // Asked a second time while the first load is still running: both callbacks have to be called
    // when it ends.
    notes.GetAssets(hear);
    EXPECT_THAT(heard, IsEmpty());
    Step(2);
    EXPECT_THAT(heard, ElementsAre("12", "12"));
    EXPECT_EQ(TakeErrors().size(), 2u) << "what is missing is told, and is no failure";

    AssetLoader<Note> note(WeakReference("two"));
    const auto hearOne = [&](const Ref<Note> &asset) { heard.push_back(asset->text); };
    note.GetAsset(hearOne);
    // Drops the waiting callback, so the count of heard texts stays at 2 even after the frames in
    // which the load could finish.
    note.ClearCallbacksAndControls();
    Step(2);
    EXPECT_EQ(heard.size(), 2u);
    note.GetAsset(hearOne);
    EXPECT_EQ(heard.back(), "2") << "at once";
}

// --- Pools and factories ---

TEST_F(AssetsTest, APoolHandsOutTheOldestIdleCopyThatStillLives) {
    SceneObjectPool pool;
    pool.Allocate(*Star(), 2);
    // Two copies were made in advance. The third Get exceeds them, and the pool makes another one
    // instead of failing.
    SceneObject *first = pool.Get(*Star()), *second = pool.Get(*Star()), *third = pool.Get(*Star());
    EXPECT_EQ(pool.Count(*Star()), 0u);
    // The copy first is released twice but must be counted once, or it could be handed out to two
    // users. The idle copies are then second, first and third, in this order.
    for (SceneObject *object : {second, first, first, third})
        pool.Release(*object);
    EXPECT_EQ(pool.Count(*Star()), 3u);
    DestroyImmediate(second);
    // The oldest idle copy, second, has been destroyed, so the pool passes over it and hands out
    // first. That leaves third, hence a count of 1.
    EXPECT_EQ(pool.Get(*Star()), first);
    EXPECT_EQ(pool.Count(*Star()), 1u);

    SceneObject *stranger = SceneObject::New("Stranger");
    try {
        pool.Release(*stranger);
        ADD_FAILURE();
    } catch (const ArgumentError &error) {
        EXPECT_EQ(error.Message(), "Trying to release an item not allocated by this pool:Stranger");
    }
    // One copy is in use and one is idle. DestroyAll takes both, while the stranger, which the
    // pool never made, stays alive.
    const Ref<SceneObject> inUse = first, idle = third;
    pool.DestroyAll();
    Step();
    EXPECT_FALSE(inUse || idle);
    EXPECT_TRUE(stranger->IsAlive());
}

TEST_F(AssetsTest, AFactoryMakesWhatItsDefinitionsSay) {
    auto *factory = Load<EffectFactory>("factory", R"({"type": "Tests.EffectFactory", "definitions": ["#star", "#gone"],
        "#star": {"type": "Tests.EffectDefinition", "id": 3, "template": "star"},
        "#gone": {"type": "Tests.EffectDefinition", "id": 4, "template": "gone"}})");
    const auto star = factory->CreateByType(3), gone = factory->CreateByType(4);
    // A type without a definition is an error of the caller and throws at once. Type 4 has a
    // definition whose template is missing, so its request is answered with null later.
    EXPECT_THROW(factory->CreateByType(5), MissingKeyError);
    Step(2);
    EXPECT_EQ(star->Value()->Name(), "star(Clone)");
    EXPECT_FALSE(gone->Value());
    TakeErrors();

    // Neither definition has an id, so both mean 0. The first one keeps the key, and the error
    // names the second one with its file and line.
    auto *doubled = Load<EffectFactory>("doubled", R"({"type": "Tests.EffectFactory", "definitions": ["#a", "#b"],
        "#a": {"type": "Tests.EffectDefinition"}, "#b": {"type": "Tests.EffectDefinition"}})");
    EXPECT_EQ(doubled->GetDefinitionByType(0).Identifier(), "doubled#a");
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("doubled.json:2: #b: 0 belongs to doubled#a already")));
}

TEST_F(AssetsTest, APooledFactoryUsesItsObjectsAgain) {
    struct Dot : IPooledObject {
        SceneObject *ContentRoot() const override { return root; }
        SceneObject *root = nullptr;
    };
    struct DotFactory : PooledFactory<Dot, int32_t, int32_t, EffectDefinition> {
        using PooledFactory::PooledFactory;
        // Take yields the scene object for the key or null, and a null is passed on so that the
        // caller gets no Dot without a root. One Dot is enough because the test uses one at a
        // time.
        Dot *Create(const int32_t &key) override {
            dot.root = Take(key);
            return dot.root ? &dot : nullptr;
        }
        Dot dot;
    };
    auto *definition = Load<EffectDefinition>("definition", R"({"type": "Tests.EffectDefinition", "id": 3})");
    Transform *parent = SceneObject::New("Map")->GetTransform();
    DotFactory factory(parent, std::vector<Ref<EffectDefinition>>{definition}, {{3, Star()}});
    EXPECT_EQ(factory.LookupDefinition(3), definition);
    EXPECT_FALSE(factory.ContainsDefinition(4));
    // Type 4 has neither a definition nor a template; the answer is null and no exception.
    EXPECT_FALSE(factory.AllocateFromPool(4));

    SceneObject *root = factory.AllocateFromPool(3)->root;
    EXPECT_EQ(root->GetTransform()->Parent(), parent);
    // Releasing switches the object off but keeps it, so the next allocation returns the same
    // root, switched on again.
    factory.ReleaseToPool(factory.dot);
    EXPECT_FALSE(root->IsActiveSelf());
    EXPECT_EQ(factory.AllocateFromPool(3)->root, root);
    EXPECT_TRUE(root->IsActiveSelf());
}

TEST_F(AssetsTest, APooledAssetFactoryLoadsATemplateOnce) {
    // The template "late" isn't written yet, so the first request for type 4 has to fail.
    auto *factory = Load<PooledEffectFactory>("factory", R"({"type": "Tests.PooledEffectFactory",
        "definitions": ["#star", "#late"],
        "#star": {"type": "Tests.EffectDefinition", "id": 3, "template": "star"},
        "#late": {"type": "Tests.EffectDefinition", "id": 4, "template": "late"}})");
    const auto first = factory->CreateByType(3), second = factory->CreateByType(3), missing = factory->CreateByType(4);
    Step(2);
    SceneObject *object = first->Value().Get();
    EXPECT_EQ(object->Name(), "star(Clone) (Pooled)");
    // The two requests were made before the template was loaded, and still each gets an object of
    // its own.
    EXPECT_NE(second->Value(), object);
    EXPECT_FALSE(missing->Value());
    TakeErrors();

    factory->Release(*object);
    EXPECT_FALSE(object->IsActiveSelf());
    // The released object is at hand, so the answer comes without a Step. Its name must not get a
    // second "(Pooled)".
    const auto again = factory->CreateByType(3);
    EXPECT_EQ(again->Value(), object) << "at once";
    EXPECT_EQ(object->Name(), "star(Clone) (Pooled)");
    EXPECT_TRUE(object->IsActiveSelf());

    // Now the template exists, and a new request has to try the load again.
    Write("late", R"({"type": "Template", "object": {}})");
    const auto late = factory->CreateByType(4);
    Step(2);
    EXPECT_TRUE(late->Value()) << "a failure is not remembered";
}

}
