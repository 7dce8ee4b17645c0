/*
 * Saves and loads named copies of a player's files and checks that neither a full disk nor a kill
 * leaves a mixture. Loading takes two calls: Load on the running app, then FinishLoad, which
 * stands for the next start and works on the data folder alone. PlayerAt describes a player as a
 * map from file name to content, Put and Become write such maps, and Read turns a folder back into
 * one for comparison. For the kill tests MomentsOf runs an action in a traced child process and
 * copies the folder at the calls that may change it. This relies on Linux's ptrace.
 */
#include "Engine/State/SavedStates.h"

#include "Engine/TestClient.h"
#include "Foundation/Files.h"
#include "Foundation/FullDisk.h"
#include "Foundation/Json.h"
#include "Hostside/StageFixture.h"

#include <csignal>
#include <functional>
#include <map>
#include <sys/ptrace.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Norvex {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

using Files = std::map<std::string, std::string>;

// The files of a player who is known to the backend.
Files PlayerAt(int level, int version) {
    const Dictionary tree{{"unlockedLevel", level}};
    const std::string sv = Format("{0}:pid7", version);
    return {{"store/gs.state.LocalState.json", Json::Stringify(Dictionary{{"sid", "pid7"}, {"s", tree}, {"sv", sv}})},
            {"store/gs.state.BaseState.json", Json::Stringify(Dictionary{{"bs", tree}, {"sv", sv}})},
            {"com.kelvane.gs/Kelvane.AuthSdk/token", Format("version {0}", version)},
            {Format("level-{0}", level), "is here"}};
}

// A call that can change files must not be added, or its moment would be missed; openat is absent
// because it can create a file. A harmless call that is absent costs no more than an extra copy.
constexpr long readingCalls[] = {SYS_read,       SYS_fstat, SYS_newfstatat, SYS_statx,   SYS_getdents64, SYS_lseek,
                                 SYS_readlinkat, SYS_mmap,  SYS_munmap,     SYS_madvise, SYS_close,      SYS_futex};

// Copies the folder before each system call in which the action may change something, as a kill would leave it. The
// action runs in its own process, which is stopped at each call.
std::vector<fs::path> MomentsOf(const fs::path &folder, const std::function<void()> &action) {
    const pid_t observed = fork();
    if (observed == 0) {
        ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
        // Waits here until the parent has set its options, so that no call of the action goes
        // unseen.
        std::raise(SIGSTOP);
        action();
        // Leaves without running the exit handlers and destructors inherited from the test
        // process. The exit is itself a call outside the list above, so the finished state is
        // copied as well.
        _exit(0);
    }
    int status = 0;
    waitpid(observed, &status, 0);
    // Marks the stops at system calls as such. Without it the query below would not identify them
    // as entries, and no moment would be recorded.
    ptrace(PTRACE_SETOPTIONS, observed, nullptr, PTRACE_O_TRACESYSGOOD);
    std::vector<fs::path> moments;
    for (;;) {
        ptrace(PTRACE_SYSCALL, observed, nullptr, nullptr);
        waitpid(observed, &status, 0);
        if (!WIFSTOPPED(status))
            break;
        // The process stops before and after each call. Calls that only read are skipped.
        __ptrace_syscall_info call{};
        ptrace(PTRACE_GET_SYSCALL_INFO, observed, sizeof(call), &call);
        if (call.op != PTRACE_SYSCALL_INFO_ENTRY || std::ranges::count(readingCalls, long(call.entry.nr)) > 0)
            continue;
        // The copies lie beside the folder ("data-0", "data-1" and so on), so that later copies
        // don't contain earlier ones.
        moments.push_back(folder.string() + "-" + ToText(moments.size()));
        fs::copy(folder, moments.back(), fs::copy_options::recursive);
    }
    // An exception or a crash in the action ends the child differently and would otherwise just
    // look like fewer moments.
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << status;
    return moments;
}

struct SavedStatesTest : StageTest {
    SavedStatesTest() {
        // Clears what a run that was broken off may have left, since its destructor would not have
        // run.
        fs::remove_all(root);
        Put({{"backend/backend.sqlite", "all players"}, {"phone/photos", "of the owner"}});
        Put(PlayerAt(5, 1));
    }
    ~SavedStatesTest() override { fs::remove_all(root); }

    void Put(const Files &files) const {
        for (const auto &[name, text] : files)
            WriteFile(data / name, text);
    }
    // Removes the player's files first, because Put alone would leave those of the other level
    // behind. The level files are listed by name, so a test with a level other than 5 or 9 has to
    // extend the list.
    void Become(const Files &files) const {
        for (const char *const old : {"store", "com.kelvane.gs", "level-5", "level-9"})
            fs::remove_all(data / old);
        Put(files);
    }
    // Only regular files are collected, so a difference in empty folders goes unnoticed.
    static Files Read(const fs::path &folder) {
        Files files;
        for (const fs::directory_entry &entry : fs::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                files[entry.path().lexically_relative(folder)] = ReadFile(entry);
        return files;
    }
    // The expected files after loading the state of level 5.
    Files Loaded() const {
        const Files present = Read(data);
        Files loaded = Together(PlayerAt(5, 3), Others());
        std::string &local = loaded["store/gs.state.LocalState.json"];
        const Dictionary entry = Json::Parse(local).AsDictionary();
        entry.Set("chosen", true);
        local = Json::Stringify(entry);
        for (const char *const kept : {"store/gs.state.BaseState.json", "com.kelvane.gs/Kelvane.AuthSdk/token"})
            loaded[kept] = present.at(kept);
        return loaded;
    }
    Files Others() const { return {{"backend/backend.sqlite", "all players"}, {"phone/photos", "of the owner"}}; }
    static Files Together(Files files, const Files &more) {
        files.insert(more.begin(), more.end());
        return files;
    }

    const fs::path root = TestFolder();
    const fs::path data = root / "data";
    const SavedStates states{data};
};

TEST_F(SavedStatesTest, EachCopyHasANameOfItsOwn) {
    for (int copy = 0; copy < 3; ++copy)
        states.Save("a");
    EXPECT_THAT(states.Names(), UnorderedElementsAre("a", "a (copy)", "a (copy) (copy)"));
    EXPECT_EQ(Read(states.GetSaveStateFolder("a")), PlayerAt(5, 1)) << "neither the backend nor the phone";

    states.Delete("a (copy)");
    states.Delete("a");
    states.Save("a");
    // "a" was deleted last and is taken again by the new copy, so it returns as "a (copy)". The
    // earlier deleted "a (copy)" is gone for good.
    states.BringBack("a");
    EXPECT_THAT(states.Names(), UnorderedElementsAre("a", "a (copy)", "a (copy) (copy)")) << "only the last one";

    for (const std::string name : {"", ".", "..", "../x", "x/y", "x\\y"}) {
        EXPECT_THROW(states.Save(name), ArgumentError) << name;
        EXPECT_THROW(states.Load(name), ArgumentError) << name;
        EXPECT_THROW(states.Delete(name), ArgumentError) << name;
    }
}

TEST_F(SavedStatesTest, TheBackendTakesALoadedTreeForTheLatestOne) {
    states.Save("five");
    Become(PlayerAt(9, 3));
    const Files loaded = Loaded();
    states.Load("five");
    SavedStates::FinishLoad(data);
    EXPECT_EQ(Read(data), loaded);
    SavedStates::FinishLoad(data);
    EXPECT_EQ(Read(data), loaded) << "only once";
}

TEST_F(SavedStatesTest, AFullDiskChangesNothing) {
    states.Save("five");
    Become(PlayerAt(9, 3));
    const Files present = Read(data);
    {
        // The disk is full until the end of the block. Afterwards the same Load works.
        const FullDisk disk(4);
        EXPECT_ANY_THROW(states.Save("nine"));
        EXPECT_ANY_THROW(states.Load("five"));
    }
    EXPECT_THAT(states.Names(), ElementsAre("five"));
    EXPECT_EQ(Read(data), present);

    // The disk becomes full between the load and the restart.
    states.Load("five");
    {
        const FullDisk disk(4);
        SavedStates::FinishLoad(data);
    }
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("can't be loaded")));
    EXPECT_EQ(Read(data), present);
    // There is room again, but the load that failed is given up and not tried at a later start.
    SavedStates::FinishLoad(data);
    EXPECT_EQ(Read(data), present);
}

TEST_F(SavedStatesTest, AKillLeavesOneStateOrTheOther) {
    states.Save("five");
    Become(PlayerAt(9, 3));
    const Files old = Read(data), loaded = Loaded();
    int loads = 0;
    const std::vector<fs::path> moments = MomentsOf(data, [this] {
        states.Load("five");
        SavedStates::FinishLoad(data);
    });
    for (const fs::path &moment : moments) {
        // Plays the restart after the kill on the copied folder.
        SavedStates::FinishLoad(moment);
        const Files found = Read(moment);
        // The moments are in order: once `loaded` was found, `old` must not be found any more.
        EXPECT_TRUE(found == loaded || (found == old && loads == 0)) << moment << testing::PrintToString(found);
        loads += found == loaded;
    }
    // Both outcomes must occur more than ten times. Otherwise the loop above could pass without
    // having seen the change from one state to the other.
    EXPECT_GT(loads, 10);
    EXPECT_GT(std::ssize(moments) - loads, 10);
}

TEST_F(SavedStatesTest, ACopyThatWasCutOffIsNotListed) {
    int copies = 0;
    // Saved copies lie outside the data folder, so the whole root is observed here.
    for (const fs::path &moment : MomentsOf(root, [this] { states.Save("five"); })) {
        const SavedStates left(moment / "data");
        for (const std::string &name : left.Names()) {
            EXPECT_EQ(Read(left.GetSaveStateFolder(name)), PlayerAt(5, 1)) << moment;
            ++copies;
        }
        // These folders lie beside root, where the destructor of the fixture doesn't reach them.
        fs::remove_all(moment);
    }
    // At least one moment must list the copy, or nothing would have been compared.
    EXPECT_GT(copies, 0);
}

}
}
