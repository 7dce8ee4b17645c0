/*
 * Runs a key-value store that keeps its entries as JSON files against a temporary folder and
 * checks what lands on disk, and when. The tests open stores on one shared TestDevice, so a second
 * Open stands for a restart of the app. In the foreground a set value waits in memory until a
 * commit and the next Step, WriteStoreToDocuments, going to the background or quitting writes it
 * to "a.json", while the previous content becomes "a.bak". The tests compare these raw files with
 * what the store returns and with the errors it reported. Several of them damage, block or remove
 * files between the calls.
 */
#include "Engine/State/DeviceLocalStore.h"
#include "Engine/State/FileStoreV3.h"

#include "Engine/EngineFixture.h"
#include "Engine/TestClient.h"
#include "Foundation/Files.h"

#include <thread>

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace fs = std::filesystem;

namespace Norvex {

namespace {

class FileStoreTest : public EngineTest {
protected:
    // The settings folder lies under root too, so settings written by a test are removed together
    // with its entries.
    FileStoreTest() {
        fs::create_directories(root);
        Preferences::SetCurrentFolder(root / "settings");
        device.olderFolders = {root / "older"};
    }
    ~FileStoreTest() override { RemoveTestFolder(root); }

    // One device fills all four roles, so a test can steer folder, free space, debug flags and
    // startup information through the same object.
    std::unique_ptr<FileStoreV3> Open() { return std::make_unique<FileStoreV3>(device, device, &device, device); }
    // A missing file and an empty one both give "", so the result alone can't tell them apart.
    std::string Read(const std::string &name) const { return fs::exists(files / name) ? ReadFile(files / name) : ""; }
    // Creates a folder with the file's name, so that the file can't be written.
    void Block(const std::string &name) const { fs::create_directories(files / name / "obstacle"); }
    // This also removes a plain file of that name, which is needed before Block can put a folder
    // in the place of an existing backup.
    void Unblock(const std::string &name) const { fs::remove_all(files / name); }

    // Must be declared before files and device, which are built from it: members are initialized
    // in the order of their declaration.
    const fs::path root = TestFolder();
    const fs::path files = root / "data" / "store";
    TestDevice device{root / "data"};
};

Dictionary Entry(int number) { return {{"n", number}}; }
std::string Text(const Value &value) { return Json::Stringify(value); }

}

TEST_F(FileStoreTest, ACommitWritesAtTheEndOfTheFrameWhatIsSetByThen) {
    auto store = Open();
    store->Commit();
    // The commit above found nothing to write and must not carry over to this value, although both
    // happen in the same frame.
    store->SetValue("early", Entry(1));
    Step();
    EXPECT_EQ(Read("early.json"), "") << "nothing was there to commit";

    const Dictionary changing = Entry(2);
    store->SetValue("changing", changing);
    store->Commit();
    store->Commit();
    // The store still refers to this dictionary and turns it into text only during Step, so the
    // file gets 3 and not the 2 that was there at the commit.
    changing.Set("n", 3);
    store->SetValue("late", Entry(4));
    EXPECT_EQ(Read("changing.json"), "");
    Step();
    store->SetValue("uncommitted", Entry(5));
    // "uncommitted" was set after the frame of the last commit, and destroying the store does not
    // write it. The committed files are read after this point, when their writing must be over.
    store.reset();
    EXPECT_EQ(Read("early.json"), R"({"n":1})");
    EXPECT_EQ(Read("changing.json"), R"({"n":3})");
    EXPECT_EQ(Read("late.json"), R"({"n":4})");
    EXPECT_EQ(Read("uncommitted.json"), "");
}

TEST_F(FileStoreTest, AValueThatChangesDuringTheWritingStaysReadableAndLandsLast) {
    const auto store = Open();
    for (int i = 0; i < 200; ++i) {
        store->SetValue("a", Entry(i));
        // No Step in this loop: new values arrive while earlier ones may still be on their way to
        // the disk, and reading must return the newest one at once.
        store->CommitAsync();
        ASSERT_EQ(Text(store->GetValue("a")), Text(Entry(i)));
    }
    // Gives the writing at least a minute before the test fails, but ends as soon as 199, the last
    // value, is in the file.
    for (int i = 0; i < 60'000 && Read("a.json") != Text(Entry(199)); ++i) {
        Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(Read("a.json"), Text(Entry(199)));
    // Which earlier number ended up in the backup is left open, so just the beginning of the text
    // is compared.
    EXPECT_EQ(Read("a.bak").substr(0, 5), R"({"n":)");
    EXPECT_EQ(Text(store->GetValue("a")), Text(Entry(199)));
}

TEST_F(FileStoreTest, InTheBackgroundNothingWaits) {
    const auto store = Open();
    store->SetValue("a", Entry(1));
    // Value 1 was never committed, and no Step follows. Going to the background must have written
    // it by the time this call returns, and while there, SetValue writes at once too.
    device.GoToBackground();
    EXPECT_EQ(Read("a.json"), R"({"n":1})");
    store->SetValue("a", Entry(2));
    EXPECT_EQ(Read("a.json"), R"({"n":2})");
    device.ComeToForeground();
    // Back in the foreground values wait again, so the file keeps 2 until Quit writes the 3.
    store->SetValue("a", Entry(3));
    EXPECT_EQ(Read("a.json"), R"({"n":2})");
    device.Quit();
    EXPECT_EQ(Read("a.json"), R"({"n":3})");
}

// Whichever write fails, the entry's file and backup stay unchanged, the value can still be read, and a later commit
// tries again.
TEST_F(FileStoreTest, AFailedWriteLosesNothingAndIsTriedAgain) {
    // The second pass starts with the files the first one left behind, which is why the backup is
    // removed before the obstacle takes its place.
    for (const std::string obstacle : {"a.new", "a.bak"}) {
        SCOPED_TRACE(obstacle);
        auto store = Open();
        store->SetValue("a", Entry(1));
        EXPECT_TRUE(store->WriteStoreToDocuments());
        Unblock("a.bak");
        Block(obstacle);

        store->SetValue("a", Entry(2));
        store->SetValue("b", Entry(3));
        EXPECT_FALSE(store->WriteStoreToDocuments());
        EXPECT_EQ(Read("a.json"), R"({"n":1})");
        EXPECT_EQ(Read("b.json"), R"({"n":3})") << "one entry must not keep the others back";
        EXPECT_EQ(Text(store->GetValue("a")), R"({"n":2})");
        EXPECT_FALSE(store->WriteStoreToDocuments());
        // Two writes failed but one error is reported. The exact match also shows in the second
        // pass that the report from the previous start does not come again.
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Unable to write to store (1024 MB available)")))
            << "once is enough";
        int timesLow = 0;
        store->OnStorageLow.Add([&](gs::store::Store &) { ++timesLow; });
        EXPECT_EQ(timesLow, 1) << "who comes late still hears of it";

        Unblock(obstacle);
        // No value is set anew here: the entry whose write failed is still pending, and a plain
        // commit is enough to write it.
        store->Commit();
        Step();
        store.reset();
        EXPECT_EQ(Read("a.json"), R"({"n":2})");
        // The failure is remembered across the restart and reported with its key, even though the
        // later write succeeded.
        Open();
        EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Failed write key: a. Error: Unable to write")));
    }
}

TEST_F(FileStoreTest, DamagedAndLostEntriesFallBackToTheirBackupAndAreSetAside) {
    constexpr std::string_view good = R"({"n":1})", broken = R"({"n":)";
    struct Case {
        std::string_view entry;
        std::string_view backup;
        bool isRead;
        std::vector<std::string_view> setAside;
    };
    // "none" stands for a missing file, while "" is an empty one. setAside lists the contents
    // expected in "a.damaged-1", "a.damaged-2" and so on, so {broken, "7"} means that the entry
    // was moved away first and the backup second.
    const Case cases[] = {
        {good, broken, true, {}},          {broken, good, true, {broken}},      {"", good, true, {""}},
        {"none", good, true, {}},          {"{}", good, true, {"{}"}},          {"null", good, true, {"null"}},
        {broken, "none", false, {broken}}, {broken, "7", false, {broken, "7"}}, {"none", "{}", false, {"{}"}},
    };
    // One store serves all cases. It must read the files again each time instead of returning the
    // 2 that the previous case set.
    const auto store = Open();
    for (const Case &test : cases) {
        SCOPED_TRACE(std::string(test.entry) + " " + std::string(test.backup));
        fs::remove_all(files);
        for (const auto &[name, text] : {std::pair("a.json", test.entry), std::pair("a.bak", test.backup)})
            if (text != "none")
                WriteFile(files / name, text);
        EXPECT_TRUE(store->HasValue("a"));
        // The check makes valid JSON count as damaged if it lacks "n", which is why "{}" is set
        // aside like a text that was cut off.
        const Value read = store->GetValue("a", [](const Dictionary &entry) { return entry.Has("n"); });
        EXPECT_EQ(Text(read), test.isRead ? good : "null");
        // Falling back to the backup is silent. An error is due only when neither file could be
        // used.
        EXPECT_EQ(TakeErrors().size(), !test.isRead);
        // Reading also repairs: the text of the backup is in the entry's file again before
        // anything is written.
        EXPECT_EQ(Read("a.json"), test.isRead ? good : "");
        EXPECT_EQ(Read("a.bak"), test.isRead ? test.backup : "") << "a sound backup is there for the next damage";

        store->SetValue("a", Entry(2));
        store->WriteStoreToDocuments();
        // The entry that was read, not the broken one, becomes the backup. After a total loss
        // there is nothing to back up, so none appears.
        EXPECT_EQ(Read("a.bak"), test.isRead ? good : "");
        for (size_t i = 0; i < test.setAside.size(); ++i)
            EXPECT_EQ(ReadFile(files / Format("a.damaged-{0}", i + 1)), test.setAside[i]);
    }
    // Three cases lost their entry, but the next start reports the key once.
    Open();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Failed read key: a. Error: Unable to read")));
}

TEST_F(FileStoreTest, ADeletedEntryStaysAwayThoughItsBackupIsKept) {
    const auto write = [&](int number) {
        const auto store = Open();
        store->SetValue("a", Entry(number));
        store->WriteStoreToDocuments();
    };
    write(1);
    write(2);
    // After the two writes the file holds 2 and the backup 1. Deleting must be remembered across
    // restarts, or the next store would bring the 1 back from the backup.
    Open()->DelValue("a");
    EXPECT_FALSE(Open()->HasValue("a"));
    write(3);
    // Removing the file by hand leaves no record of a deletion, so the backup counts. It still
    // holds 1, because write(3) found no entry file to turn into a backup.
    fs::remove(files / "a.json");
    EXPECT_EQ(Text(Open()->GetValue("a")), R"({"n":1})") << "this time nobody deleted it";
}

TEST_F(FileStoreTest, WarnsAtTheStartWhereNothingCanBeWritten) {
    WriteFile(files, "in place of the folder");
    bool isWarned = false;
    Open()->OnStorageLow.Add([&](auto &...) { isWarned = true; });
    EXPECT_TRUE(isWarned);
}

TEST_F(FileStoreTest, EntriesOfOlderInstallationsMoveInUntilTheStoreIsCleared) {
    WriteFile(root / "older" / "a.json", R"({"n":1})");
    WriteFile(root / "older" / "b.json", R"({"n":2})");
    // Besides the older folders, the folder right above the store's own is searched as well.
    WriteFile(root / "data" / "c.json", R"({"n":3})");
    const auto store = Open();
    // Asking for an entry moves it out of the older folder. "b" is not asked for before Clear and
    // therefore stays where it is.
    EXPECT_TRUE(store->HasValue("a"));
    EXPECT_EQ(Text(store->GetValue("c")), R"({"n":3})");
    EXPECT_FALSE(fs::exists(root / "older" / "a.json"));

    store->Clear();
    for (const char *key : {"a", "b", "c"})
        EXPECT_FALSE(store->HasValue(key));
    EXPECT_TRUE(fs::exists(root / "older" / "b.json")) << "only the store's own files are its to delete";
}

TEST_F(FileStoreTest, AKeyCannotLeaveTheFolder) {
    const auto store = Open();
    // The last key needs its length, because a plain literal would end at the null character and
    // become the valid key "a".
    for (const std::string_view key : std::initializer_list<std::string_view>{"", "../a", "a/b", "a\\b", {"a\0b", 3}}) {
        EXPECT_THROW(store->SetValue(key, Entry(1)), ArgumentError) << key;
        EXPECT_THROW(store->GetValue(key), ArgumentError) << key;
        EXPECT_THROW(store->DelValue(key), ArgumentError) << key;
    }
    device.folder = "";
    EXPECT_THROW(Open(), Error);
}

TEST_F(FileStoreTest, AnotherBackendResetsTheStore) {
    struct Case {
        const char *oldUrl;
        const char *newUrl;
        bool isReset;
    };
    // Ports and paths don't count, just the host. Moving between subdomains of the former and the
    // current domain keeps the entries, whereas another host within the former domain or a
    // "staging" host resets them. "notnew.com" ends with "new.com" but is not a subdomain of it.
    const Case cases[] = {
        {nullptr, "https://a.new.com", false},
        {"https://a.new.com/1", "https://a.new.com:99/2", false},
        {"http://[::1]", "http://[::1]:99", false},
        {"https://a.old.com", "https://b.new.com", false},
        {"https://b.new.com", "https://a.old.com", false},
        {"https://a.old.com", "https://b.old.com", true},
        {"https://a.old.com", "https://notnew.com", true},
        {"https://staging.old.com", "https://b.new.com", true},
        {"https://a.new.com", nullptr, true},
    };
    device.startupInfo = Json::Parse(R"({"storeDomains":{"former":"old.com","current":"new.com"}})").AsDictionary();
    const auto setUrl = [&](const char *url) {
        device.startupInfo.Set("http", url ? Dictionary{{"url", url}} : Dictionary());
    };
    for (const Case &test : cases) {
        SCOPED_TRACE(test.newUrl ? test.newUrl : "none");
        // The first Open of a case works on an empty folder and must not report a reset, even if
        // the case before used another URL: the errors counted below include those of both
        // openings.
        fs::remove_all(files);
        setUrl(test.oldUrl);
        auto store = Open();
        store->SetValue("a", Entry(1));
        store->WriteStoreToDocuments();
        setUrl(test.newUrl);
        // The new store is created before the old one is destroyed, so the entry has to be on disk
        // by now.
        store = Open();
        EXPECT_EQ(store->HasValue("a"), !test.isReset);
        EXPECT_EQ(TakeErrors().size(), test.isReset);
    }
}

TEST_F(FileStoreTest, DevelopersAndTheStartupInformationCanAskForAReset) {
    auto store = Open();
    const auto hasEntryAfterRestart = [&] {
        store->SetValue("a", Entry(1));
        store->WriteStoreToDocuments();
        store = Open();
        return store->HasValue("a");
    };
    EXPECT_TRUE(hasEntryAfterRestart());
    device.SetDebug(gs::debug::DebugFlags::NVM_RESET, true);
    EXPECT_TRUE(store->HasValue("a")) << "not before the next start";
    EXPECT_FALSE(hasEntryAfterRestart());
    // The flag is used up by the reset it caused, so one more restart keeps the entry.
    EXPECT_TRUE(hasEntryAfterRestart());

    // The launch count has to survive the reset that removes the entry.
    DeviceLocalStore::IncrementLaunchCount();
    device.startupInfo.Set("reset", true);
    EXPECT_FALSE(hasEntryAfterRestart());
    EXPECT_EQ(DeviceLocalStore::LaunchCount(), 1);
}

TEST_F(FileStoreTest, LateSubscribersHearWhatHolds) {
    // Has to be set before Open, since both events are already due when the handlers are added and
    // are then delivered in the order of subscription.
    device.freeBytes = 5000;
    const auto store = Open();
    std::vector<std::string> heard;
    store->OnStorageInitialized.Add([&](gs::store::Store &) { heard.push_back("initialized"); });
    store->OnStorageLow.Add([&](gs::store::Store &) { heard.push_back("low"); });
    EXPECT_THAT(heard, ElementsAre("initialized", "low"));
}

}
