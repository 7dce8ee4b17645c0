/*
 * Checks how state objects reach their two destinations, the client's state tree and the local
 * file store, and how they come back after a restart or a replaced tree. The fixture builds store,
 * persistence and client on top of each other in Start and takes them down in Close, so that a
 * test can run several app sessions on the same files. The tests write through sessions, users,
 * handlers, wrappers or storage modules and then compare the resulting JSON text. Dictionaries are
 * shared and not copied when they are handed over, so a write deep in a handler is visible in the
 * dictionary the test holds.
 */
#include "Engine/State/DefaultUser.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/State/StorageModule.h"
#include "Engine/State/UntypedDictionaryWrapper.h"

#include "Engine/EngineFixture.h"
#include "Engine/TestClient.h"
#include "Foundation/Files.h"
#include "Foundation/Preferences.h"
#include "Hostside/Device/AppVersion.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace Norvex {

namespace {

Dictionary Tree(std::string_view json) { return Json::Parse(json).AsDictionary(); }

// An app that can be closed and restarted with the same files.
class StateTest : public EngineTest {
protected:
    StateTest() {
        Preferences::SetCurrentFolder(root / "settings");
        // Create resolves this factory, so it has to be bound before a test asks for a state
        // object.
        services.Bind<IStateHandlerFactory, StateHandlerFactory>();
        Start("1.0");
    }
    // Close may already have been called by the test; the second call finds the pointers empty. It
    // comes before the folder is removed, since quitting can still write files.
    ~StateTest() override {
        Close();
        RemoveTestFolder(root);
    }

    // An app that is still open has to be closed first, as the persistence refers to the store
    // that is replaced here. The version is set before anything is created that might read it.
    void Start(const std::string &version) {
        AppVersion::Set(version);
        store = std::make_unique<FileStoreV3>(device, device, nullptr, device);
        persistence = std::make_unique<StorePersistenceV3>(*store);
        client = std::make_shared<TestClient>(*persistence);
        services.BindInstance<gs::Client>(client);
    }
    void Close() {
        // Quitting comes first, while the store still exists to write what is pending. The
        // persistence goes before the store it refers to.
        device.Quit();
        persistence.reset();
        store.reset();
    }
    template <typename T>
    std::shared_ptr<T> Create() {
        return services.Resolve<IStateHandlerFactory>()->Create<T>();
    }

    const std::filesystem::path root = TestFolder();
    // Declared before the store, which refers to it and must be destroyed first.
    TestDevice device{root};
    std::unique_ptr<FileStoreV3> store;
    std::unique_ptr<StorePersistenceV3> persistence;
    std::shared_ptr<TestClient> client;
};

}

TEST_F(StateTest, TheFirstSessionIsStoredInThisVeryForm) {
    clock.SetUtcNow(DateTime::FromUnixSeconds(1'700'000'000));
    const auto sessions = Create<DefaultSessions>();
    EXPECT_EQ(sessions->SessionCount(), 1);
    Step(1, TimeSpan());
    persistence->Commit();
    Step(1, TimeSpan());
    Close();
    // Compared as text on purpose: the file name, the keys, the date in Unix seconds and the
    // version entry "!v!" are what later sessions have to find again.
    EXPECT_EQ(ReadFile(root / "store" / "Norvex.State.DefaultSessions.json"),
              R"({"lastAppVersion":"1.0","localInstallDate":1700000000,"sessionCount":1,"!v!":1})");
}

TEST_F(StateTest, SessionsTellInstallUpdateAndNormalStartsApart) {
    clock.SetUtcNow(DateTime::FromUnixSeconds(100));
    const auto start = [&](const char *version) {
        Start(version);
        const auto sessions = Create<DefaultSessions>();
        // Collected before the rating is set below, so HasRated tells what an earlier session left
        // behind.
        const auto facts = std::tuple(sessions->SessionType(), sessions->SessionCount(), sessions->FirstSession(),
                                      sessions->InstallDate(), sessions->HasRated());
        sessions->SetLastRatedVersion("1.1");
        Step();
        Close();
        return facts;
    };
    // Ends the app that the constructor started. No sessions object was created in it, so it does
    // not count as a session.
    Close();
    EXPECT_EQ(start("1.0"), std::tuple(SessionType::Install, 1, true, 100, false));
    // A day later the install date must still be 100, as it is stored and not taken from the clock
    // again.
    clock.Advance(TimeSpan::FromDays(1));
    EXPECT_EQ(start("1.0"), std::tuple(SessionType::Normal, 2, false, 100, false));
    // The earlier sessions stored "1.1" as the rated version. It did not count for "1.0", but now
    // it matches the running version.
    EXPECT_EQ(start("1.1"), std::tuple(SessionType::Update, 3, false, 100, true));
}

TEST_F(StateTest, AFrameOfWritesIsOneFlushAndOneClientUpdate) {
    client->state = Tree(R"({"hasPaid":0})");
    DefaultUser user;
    int changes = 0;
    user.AddListener([&](Observable &) { ++changes; });
    user.SetHasPaid(50);
    user.SetHasPaid(60);
    user.SetPreferredLocale("de");
    user.Tutorials().MarkCompleted("swap");
    // Four writes, three notifications: completing a tutorial does not reach the listeners of the
    // user.
    EXPECT_EQ(changes, 3);
    EXPECT_EQ(client->updates, 0);
    EXPECT_FALSE(store->HasValue("Norvex.State.DefaultTutorials"));
    Step(2);
    EXPECT_EQ(client->updates, 1);
    // The two payments go different ways: "hasPaid" keeps the first amount, 50, while the
    // identifier "purchasedAt" gets the later 60 as text.
    EXPECT_EQ(Json::Stringify(client->state), R"({"hasPaid":50,"preferredLocale":"de"})");
    EXPECT_EQ(Json::Stringify(client->identifiers["purchasedAt"]), R"("60")");
    EXPECT_EQ(Json::Stringify(store->GetValue("Norvex.State.DefaultTutorials")), R"({"swap":true,"!v!":1})");

    // Replaces the client's tree only. The locale follows it and the missing "hasPaid" becomes 0,
    // but the tutorials live in the local store and stay completed.
    client->state = Tree(R"({"preferredLocale":"fr"})");
    user.Reinitialize();
    EXPECT_EQ(user.PreferredLocale(), "fr");
    EXPECT_EQ(user.HasPaid(), 0);
    EXPECT_TRUE(user.Tutorials().HasCompleted("swap"));
    user.Tutorials().Reset();
    EXPECT_FALSE(user.Tutorials().HasCompleted("swap"));
}

TEST_F(StateTest, HandlersFollowAReplacedState) {
    struct Parent : StateHandler {
        // Hands the child the parent's callback and state, so that a change in the child reaches
        // the parent's listeners and lands under the parent's key.
        std::shared_ptr<StateHandler> AddChild(const std::string &key) {
            return Services::Container().Resolve<IStateHandlerFactory>()->CreateAndRegisterAsChild<StateHandler>(
                children, Delegate(static_cast<StateHandler *>(this), &Parent::NotifyListenersCallback), state, key);
        }
    };
    const Dictionary first;
    Parent parent;
    parent.SetKey("a");
    parent.Setup(first);
    const auto child = parent.AddChild("b");
    int changes = 0;
    parent.AddListener([&](Observable &) { ++changes; });
    child->SetValue("n", int32_t(7));
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Json::Stringify(first), R"({"a":{"b":{"n":7}}})");

    // Going through text gives a separate tree with equal content, so the test can tell which of
    // the two is written to from now on.
    const Dictionary second = Tree(Json::Stringify(first));
    parent.Reinitialize(second);
    EXPECT_EQ(child->GetValue<int32_t>("n", 0), 7) << "the text made it a 64-bit number";
    // 2^40 doesn't fit into 32 bits. Unlike the 7 above it can't be converted, and the read throws
    // instead of cutting it off or returning the default.
    child->SetValue("n", int64_t(1) << 40);
    EXPECT_THROW(child->GetValue<int32_t>("n", 0), CastError);
    EXPECT_THROW(child->GetValue<std::string>("n", ""), CastError);
    // The child the test already held now writes to the second tree, so the first one still has
    // the 7.
    EXPECT_EQ(Json::Stringify(first), R"({"a":{"b":{"n":7}}})");

    EXPECT_THROW(parent.Reinitialize(Tree(R"({"a":5})")), CastError);
    EXPECT_THROW(services.Resolve<IStateHandlerFactory>()->Create(Type::Of<AsyncService>()), ArgumentError);
}

TEST_F(StateTest, ReadsConvertOrFallBackToTheDefault) {
    const Dictionary dict = Tree(R"({"whole":7,"text":" 12 ","word":"abc","half":3.5,"even":2.5,"big":4294967296,
                                     "null":null,"two":2,"yes":true,"list":[]})");
    using Helper = UntypedDictionaryHelper;
    // Halves are rounded to the even neighbour: 3.5 becomes 4, but 2.5 becomes 2. 4294967296 is
    // 2^32 and too large for the type, so it gives the default just like a word, a list or null.
    const std::pair<const char *, int32_t> numbers[] = {
        {"whole", 7}, {"text", 12}, {"word", -1}, {"half", 4},  {"even", 2},
        {"big", -1},  {"null", -1}, {"yes", 1},   {"list", -1}, {"missing", -1},
    };
    for (const auto &[key, expected] : numbers)
        EXPECT_EQ(Helper::Get<int32_t>(dict, key, -1), expected) << key;
    // For text, null is a value and becomes "", whereas the number above fell back to its default.
    EXPECT_EQ(Helper::Get<std::string>(dict, "null", "default", true), "");
    EXPECT_EQ(Helper::Get<std::string>(dict, "half", ""), "3.5");
    // A 2 is read as false, although the default passed here is true.
    EXPECT_FALSE(Helper::GetIntBool(dict, "two", true));
    EXPECT_TRUE(Helper::GetIntBool(dict, "yes", false));
    EXPECT_EQ(Helper::Get<int32_t>(nullptr, "whole", 5, true), 5);

    // The last argument makes the default stay in the dictionary, so the second read finds 3 and
    // ignores its own default of 4.
    EXPECT_EQ(Helper::Get<int32_t>(dict, "new", 3, true), 3);
    EXPECT_EQ(Helper::Get<int32_t>(dict, "new", 4, true), 3);
    // With false, the 7 is left alone and no dictionary comes back. SetAtPath below is less
    // careful and replaces the 7 by a dictionary.
    EXPECT_FALSE(Helper::GetSubDictionary(dict, "whole", false));
    EXPECT_EQ(Helper::GetAtPath<int32_t>(dict, "absent", "x", 9), 9);
    EXPECT_FALSE(dict.Has("absent"));
    Helper::SetAtPath(dict, "whole", "x", 1);
    EXPECT_EQ(Json::Stringify(dict["whole"]), R"({"x":1})");
}

TEST_F(StateTest, AWrapperFollowsTheStateAsLongAsItLives) {
    {
        StateDictionaryWrapper wrapper({"x", "y"});
        wrapper.Set("n", 1);
        EXPECT_EQ(Json::Stringify(client->state), R"({"x":{"y":{"n":1}}})");
        // The wrapper keeps hold of the old tree and reads 1 until the event tells it to look up
        // its path in the new one.
        client->state = Tree(R"({"x":{"y":{"n":2}}})");
        EXPECT_EQ(wrapper.Get<int32_t>("n", 0), 1);
        Services::Event()->Dispatch<FinishUserStateChangeEvent>();
        EXPECT_EQ(wrapper.Get<int32_t>("n", 0), 2);
    }
    // The wrapper is gone by now, so the event must leave the empty tree without "x" and "y".
    client->state = Dictionary();
    Services::Event()->Dispatch<FinishUserStateChangeEvent>();
    EXPECT_EQ(Json::Stringify(client->state), "{}");
}

TEST_F(StateTest, StorageModulesMakeTheirWayFromTheTop) {
    // Stands in for the owner of the modules: it provides the tree and records the calls it
    // receives.
    struct Player : IStorageService, IModuleRemover {
        const Dictionary &StateData() const override { return state; }
        void ApplyChanges() override { ++applied; }
        void RemoveModule(const Type &type) override { removed.push_back(&type); }
        Dictionary state;
        int applied = 0;
        std::vector<const Type *> removed;
    };
    Player player;
    StorageModule outfits("outfits");
    StorageModule hat("hat", &outfits);
    for (StorageModule *module : {&outfits, &hat})
        module->SetOwner(&player);

    // A read that finds nothing must not create the path on its way, as the next line checks.
    EXPECT_EQ(hat.TryGetRelativeValue<int32_t>("a", "b"), std::nullopt);
    EXPECT_EQ(Json::Stringify(player.state), "{}");
    hat.SetRelativeValue(int32_t(5), "a", "b");
    EXPECT_EQ(Json::Stringify(player.state), R"({"outfits":{"hat":{"a":{"b":5}}}})");
    EXPECT_EQ(hat.GetRelativeValue<int32_t>("a", "b"), 5);
    // The path starts at the module, so the outer one reaches the same value through "hat".
    // Reading the number as 64 bits works, while text is answered as if the key were missing.
    EXPECT_EQ(outfits.GetRelativeValue<int64_t>("hat", "a", "b"), 5);
    EXPECT_THROW(hat.GetRelativeValue<std::string>("a", "b"), MissingKeyError);

    // "b" holds the number 5 and can't contain "c". Nothing is applied, so the counter stays at 1.
    hat.SetRelativeValue(1, "a", "b", "c");
    EXPECT_EQ(player.applied, 1) << "a number is in the way";
    hat.ResetStorage();
    EXPECT_EQ(Json::Stringify(player.state), R"({"outfits":{}})");
    EXPECT_EQ(player.applied, 2);
    // The owner is told the type of the module, not its name.
    outfits.Detach();
    EXPECT_THAT(player.removed, ElementsAre(&Type::Of<StorageModule>()));
}

TEST_F(StateTest, PersistablesGetBackWhatIsStoredWithItsVersion) {
    struct Record : gs::persist::Persistable {
        uint32_t PersistableVersion() const override { return 4; }
        void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override {
            recovered = key + " " + ToText(storedVersion) + " " + Json::Stringify(data);
        }
        Dictionary Persist(const std::string &) override { return data; }
        std::string recovered;
        // Null rather than an empty dictionary, so that the first Persist below has nothing to
        // store.
        Dictionary data = nullptr;
    };
    store->SetValue("wallet", Tree(R"({"coins":1,"!v!":3})"));
    store->SetValue("number", 5);
    Record record;
    const auto handle = persistence->Register(record, "wallet");
    // Register hands over the stored data at once, with the stored version 3 and not the record's
    // own 4.
    EXPECT_EQ(record.recovered, R"(wallet 3 {"coins":1,"!v!":3})");
    handle->Persist();
    // A null result replaces the stored wallet instead of leaving the old coins in place.
    EXPECT_TRUE(store->GetValue("wallet").IsNull());
    record.data = Tree(R"({"coins":2})");
    persistence->Flush(record);
    // The record supplies just the coins; its version 4 is added while writing.
    EXPECT_EQ(Json::Stringify(store->GetValue("wallet")), R"({"coins":2,"!v!":4})");
    EXPECT_THROW(persistence->Register(record, "number"), CastError);
    EXPECT_THROW(persistence->Flush("wallet"), Error);
    handle->Unregister();
    EXPECT_THROW(persistence->Flush(record), MissingKeyError);
    EXPECT_TRUE(handle->Ok());
}

}
