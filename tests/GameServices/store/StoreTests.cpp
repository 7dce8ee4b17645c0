/*
 * Drives the store, and the persistence built on it, and judges them mainly by the files left in
 * the persistent data folder. Some tests go through a started client, others build a store
 * directly on a fake device whose free space they control. Values are set first and reach the disk
 * through Commit, the passing of time or a pause of the stage, so the order of these calls decides
 * what a file holds. Files written before a start stand for what an earlier run left, whether
 * whole, damaged or in an older place.
 */
#include "GameServices/debug/Debug.h"
#include "GameServices/environment/DefaultEnvironment.h"
#include "GameServices/file/NullFileSystem.h"
#include "GameServices/persist/StorePersistence.h"
#include "GameServices/state/StateFixture.h"
#include "GameServices/store/FileStore.h"
#include "GameServices/store/MemoryStores.h"
#include "GameServices/system/NullSystemServices.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace gs::store {

namespace {

struct ClientStoreTest : StateSyncTest {
    // Switches persistence off, so that only the test writes into the store.
    ClientStoreTest() { Use("gs.persist.Persistence", "gs.persist.NullPersistence"); }

    // Looks the service up anew on each call, so after a reset and a new start it reaches the new
    // store. The cast to a reference throws std::bad_cast if the configured store is no
    // AbstractStore.
    AbstractStore &TheStore() { return dynamic_cast<AbstractStore &>(Service<Store>()); }
    void Set(std::string_view key, int number, const Store::Callback &callback = {}) {
        TheStore().SetValue(key, Dictionary{{"n", number}}, callback);
    }
    std::string Get(std::string_view key) { return Text(TheStore().GetValue(key)); }
    static std::filesystem::path File(std::string_view name) { return Folders::PersistentData() / name; }
    // A missing file gives "none", so two results can be joined and compared in one go: "nonenone"
    // means that neither file exists.
    static std::string OnDisk(std::string_view name) {
        return exists(File(name)) ? Replace(ReadFile(File(name)), "\"", "'") : "none";
    }
    static void LeaveAndReturn() {
        Stage::Current().SetPaused(true);
        Stage::Current().SetPaused(false);
    }
};

// One object plays three roles, which is why the tests pass the same device several times to
// MakeService.
struct SmallDevice : system::NullSystemServices, environment::DefaultEnvironment, file::NullFileSystem {
    SmallDevice() { Init({{"identifier", "small"}}); }
    bool CanStoreFiles() const override { return true; }
    std::filesystem::path PersistentDataPath() const override { return Folders::PersistentData(); }
    std::vector<std::filesystem::path> AlternativePersistentDataPaths() const override {
        return {PersistentDataPath() / "older"};
    }
    int64_t SpaceAvailable() const override { return freeBytes; }
    int64_t freeBytes = 100;
};

// Version 1 data count tenfold, so the result shows which version Recover was given: a stored n of
// 3 becomes 30 from version 1 and stays 3 from version 2.
struct Counter : persist::Persistable {
    uint32_t PersistableVersion() const override { return 2; }
    void Recover(const std::string &, uint32_t version, const Dictionary &data) override {
        count = Convert<int>(data["n"]) * (version == 1 ? 10 : 1);
    }
    Dictionary Persist(const std::string &) override {
        ++saves;
        return {{"n", count}};
    }
    int count = 0;
    int saves = 0;
};

}

TEST_F(ClientStoreTest, ABurstIsWrittenAfterItsEndOrAfterFiveSeconds) {
    ASSERT_TRUE(Start());
    // Writes whatever the start may have left pending, so that the burst begins with the first
    // change of "a".
    TheStore().Commit();
    // The changes come 0.9 seconds apart, the last one at 5.4 seconds. The earlier gaps of that
    // length led to no write, so the file found after the last gap is owed to the time limit.
    for (int change = 0; change <= 6; ++change) {
        Set("a", change);
        EXPECT_EQ(OnDisk("a.json"), "none");
        Wait(0.9);
    }
    EXPECT_EQ(OnDisk("a.json"), "{'n':6}");
    // While paused, a change is on disk as soon as Set returns, with no Commit or wait. The former
    // file lives on as the backup, which DelValue must remove too.
    Stage::Current().SetPaused(true);
    Set("a", 7);
    EXPECT_EQ(OnDisk("a.json") + OnDisk("a.bak"), "{'n':7}{'n':6}");
    TheStore().DelValue("a");
    EXPECT_EQ(OnDisk("a.json") + OnDisk("a.bak"), "nonenone");
    // Keys become file names, so one that leads out of the folder, an empty one and the name of
    // the store's own status file are refused.
    for (const char *key : {"../a", "", "migrationStatus"})
        EXPECT_THROW(Set(key, 1), ArgumentError);
}

TEST_F(ClientStoreTest, AFailedWriteKeepsTheFileAndIsRepeatedWhenTheAppReturns) {
    ASSERT_TRUE(Start());
    Listen(TheStore().OnStorageFailure, "failure");
    for (const int number : {1, 2}) {
        Set("a", number);
        TheStore().Commit();
    }
    // A folder that is not empty takes the name under which the new file is first written, so the
    // write fails before a.json is touched.
    create_directories(File("a.new") / "in the way");
    Set("a", 3, [&](bool isWritten) { heard.push_back("a " + ToText(isWritten)); });
    Set("b", 4, [&](bool isWritten) { heard.push_back("b " + ToText(isWritten)); });
    TheStore().Commit();
    remove_all(File("a.new"));
    // The obstacle is gone, yet this commit writes nothing: after a failure the store holds its
    // changes back until the app returns. That is why "b" is never told False, while "a" hears of
    // both its attempts.
    TheStore().Commit();
    EXPECT_EQ(OnDisk("a.json") + OnDisk("b.json"), "{'n':2}none");
    LeaveAndReturn();
    EXPECT_EQ(OnDisk("a.json") + OnDisk("b.json"), "{'n':3}{'n':4}");
    EXPECT_THAT(heard, ElementsAre("failure", "a False", "a True", "b True"));
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Unable to write to store")));
}

TEST_F(ClientStoreTest, AWriteThatLeavesAnEmptyFileHasFailed) {
    struct LosingStore : FileStore {
        using FileStore::FileStore;
        void WriteToFile(const Path &file, const Value &value) override {
            // Only dictionaries are lost. Other values, such as the text in migrationStatus.json,
            // are still written properly.
            value.IsDictionary() ? WriteText(file, "") : FileStore::WriteToFile(file, value);
        }
    };
    WriteFile(File("a.json"), R"({"n":1})");
    SmallDevice device;
    const auto store = di::MakeService<LosingStore>(device, device, nullptr, device);
    store->SetValue("a", Dictionary(), [&](bool isWritten) { heard.push_back(ToText(isWritten)); });
    store->Commit();
    EXPECT_THAT(heard, ElementsAre("False"));
    EXPECT_EQ(OnDisk("a.json"), "{'n':1}");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Unable to write to store")));
}

TEST_F(ClientStoreTest, WhatCannotBeReadComesFromItsBackupOrIsMissing) {
    WriteFile(File("a.json"), "{");
    WriteFile(File("a.bak"), R"({"n":1})");
    WriteFile(File("b.json"), "{");
    WriteFile(File("c.dat"), "older");
    ASSERT_TRUE(Start());
    EXPECT_EQ(Get("a"), "{'n':1}");
    // Without a backup a damaged entry reads as null, and the unreadable c.dat is left where it
    // is.
    EXPECT_EQ(Get("b") + Get("c") + OnDisk("c.dat"), "nullnullolder");
    EXPECT_EQ(TakeErrors().size(), 3u);
}

TEST_F(ClientStoreTest, AValueIsFetchedFromAnOlderFolderAndEachShortageOfRoomIsToldOnce) {
    WriteFile(File("older/a.json"), R"({"n":1})");
    SmallDevice device;
    const auto store = di::MakeService<FileStore>(device, device, nullptr, device);
    EXPECT_EQ(Text(store->GetValue("a")), "{'n':1}");
    // The value has been moved, not copied: the older folder no longer has it.
    EXPECT_EQ(OnDisk("older/a.json") + OnDisk("a.json"), "none{'n':1}");

    store->OnStorageLow.Add([&](Store &) { heard.push_back(ToText(device.freeBytes)); });
    // 15 is still enough and 14 is told. 3 is silent because that shortage is already known, 100
    // ends it, and so 9 is told again.
    for (const int64_t freeBytes : {15, 14, 3, 100, 9}) {
        device.freeBytes = freeBytes;
        store->SetValue("a", Tree("{n: 2}"));
        store->Commit();
    }
    EXPECT_THAT(heard, ElementsAre("14", "9"));
}

TEST_F(ClientStoreTest, AStoreInMemoryOutlivesItselfOnceItHasBeenCleared) {
    SmallDevice device;
    // Builds a new store on every call, so a value that is found later must have been kept outside
    // the store that took it.
    const auto open = [&] { return di::MakeService<PersistentMemoryStore>(device, device, nullptr); };
    open()->SetValue("a", Dictionary());
    EXPECT_FALSE(open()->HasValue("a"));
    open()->Clear();
    open()->SetValue("a", Dictionary());
    EXPECT_TRUE(open()->HasValue("a"));
}

TEST_F(ClientStoreTest, TheFirstFormatSurvivesDamageAndIsTakenOverOnceThereIsRoom) {
    Use("gs.store.Store", "gs.store.FileStoreV1");
    ASSERT_TRUE(Start());
    Set("a", 1);
    // Gives the first value time to be written before the second replaces it, so that the copy
    // used after the damage holds 1.
    Wait(0.2);
    Set("a", 2);
    GS::Reset();
    WriteFile(File("gsFileStore.json"), "{");
    ASSERT_TRUE(Start());
    EXPECT_EQ(Get("a"), "{'n':1}");
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Unable to read FileStore")));

    Use("gs.store.Store", "gs.store.FileStore");
    // Blocks the takeover: the old value can be read, but no status is written. Once the way is
    // free and the app returns, the value set meanwhile is stored together with the status 'v2'.
    create_directories(File("a.new") / "in the way");
    ASSERT_TRUE(Restart());
    EXPECT_EQ(Get("a") + OnDisk("migrationStatus.json"), "{'n':1}none");
    Set("a", 3);
    remove_all(File("a.new"));
    LeaveAndReturn();
    EXPECT_EQ(OnDisk("a.json") + OnDisk("migrationStatus.json"), "{'n':3}'v2'");
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Store was reactivated")));
}

TEST_F(ClientStoreTest, ItForgetsEverythingWhenItIsAnotherBackendsOrDevices) {
    descriptor.Set("storeDomains", Tree("{former: 'old.example', current: 'new.example'}"));
    descriptor.Set("isSimulator", true);
    const auto useHost = [&](std::string host) {
        return [this, host] { descriptor["http"].AsDictionary().Set("url", "http://" + host + "/gs/"); };
    };
    // The steps build on each other, as each start is compared with the run before it. Another
    // port, or a move from the former to the current domain, keeps the store. The empty step shows
    // that NVM_RESET works for one start and is not repeated.
    const struct {
        std::function<void()> change;
        bool isKept;
    } steps[] = {
        {useHost("a.old.example:81"), true},
        {useHost("b.new.example"), true},
        {useHost("staging.old.example"), false},
        {useHost("staging.other.example"), false},
        {[&] { descriptor.Set("deviceIdentifier", "device-2"); }, false},
        {[&] { Api().Debug(debug::DebugFlags::NVM_RESET, true); }, false},
        {[] {}, true},
        {[&] { descriptor.Set("reset", true); }, false},
    };
    useHost("a.old.example")();
    WriteFile(File("cache/other.json"), "1");
    GS::Init(descriptor, [] {});
    for (const auto &step : steps) {
        // Set anew in each pass, because the step before may have emptied the store.
        Set("a", 1);
        step.change();
        GS::Reset();
        GS::Init(descriptor, [] {});
        EXPECT_EQ(TheStore().HasValue("a"), step.isKept) << &step - steps;
    }
    EXPECT_EQ(OnDisk("cache/other.json"), "1");
    EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("reset store by identifier change")));
}

TEST_F(ClientStoreTest, AnEntryIsWrittenAnewWhenItIsMissingDamagedOrOlder) {
    ASSERT_TRUE(Start());
    const auto persistence = di::MakeService<persist::StorePersistence>(TheStore());
    // An entry of the current version is taken as it is, with no save. One of version 1 is
    // recovered and saved again, and one that cannot be used leaves the count at 0 and is
    // replaced.
    const struct {
        Value entry;
        int count;
        int saves;
    } cases[] = {{Tree("{v: 2, d: {n: 3}}"), 3, 0},
                 {Tree("{v: 1, d: {n: 3}}"), 30, 1},
                 {Tree("{v: 'x', d: {n: 3}}"), 0, 1},
                 {nullptr, 0, 1},
                 {"no dictionary", 0, 1}};
    for (const auto &[entry, count, saves] : cases) {
        TheStore().SetValue("counter", entry);
        Counter counter;
        const auto handle = persistence->Register(counter, "counter");
        EXPECT_EQ(std::pair(counter.count, counter.saves), std::pair(count, saves)) << Text(entry);
        EXPECT_EQ(Get("counter"), Format("{{'v':2,'d':{{'n':{0}}}}}", count));
        EXPECT_THROW(persistence->Register(counter, "counter"), APIError);
        // Frees the key for the next pass, since a second registration under a taken key throws.
        // The counter also ends with this pass and must not stay registered.
        handle->Unregister();
        EXPECT_THROW(handle->Persist(), APIError);
    }
    Counter counter;
    // The version is right but n is missing, so the recovery fails. Register does not throw then;
    // the handle says so through Ok.
    TheStore().SetValue("counter", Tree("{v: 2, d: {}}"));
    EXPECT_FALSE(persistence->Register(counter, "counter")->Ok());
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("recover(): k=counter")));
}

TEST_F(ClientStoreTest, DelayedFlushesOfOneTickAreOne) {
    ASSERT_TRUE(Start());
    MemoryStore memory;
    const auto persistence =
        di::MakeService<persist::DelayedStorePersistence>(memory, Service<system::SystemServices>());
    Counter counter;
    persistence->Register(counter, "a.b");
    counter.count = 4;
    persistence->Flush("a.b");
    persistence->Flush("a.b");
    persistence->Flush();
    EXPECT_THROW(persistence->Flush("c"), APIError);
    Wait(0.1);
    // One save comes from registering, as the entry was missing, and one from the three flushes
    // together.
    EXPECT_EQ(counter.saves, 2);
    EXPECT_EQ(memory.GetValue<int>("a.b.d.n"), 4);
}

}
