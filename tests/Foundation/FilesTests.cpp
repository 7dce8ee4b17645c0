/*
 * Tests the file functions against real files in a temporary folder: whole-file reading and
 * writing, replacing, copying, streams, the memory of files already read and the search for the
 * user's folders. The fixture gives each test a folder that doesn't exist yet, so the functions
 * must create what they need or fail. Failures are provoked with missing files, folders in place
 * of files and a device that is always full.
 */
#include "Foundation/Files.h"

#include "Foundation/FileMemory.h"
#include "Foundation/FileStream.h"

#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <pwd.h>
#include <thread>
#include <unistd.h>

namespace fs = std::filesystem;

struct Files : testing::Test {
    // Removing the folder here too clears what a run that was cut off left behind.
    Files() { fs::remove_all(folder); }
    ~Files() override { fs::remove_all(folder); }

    const fs::path folder = testing::TempDir() + "FoundationFiles";
};

TEST_F(Files, ReadsAndReplacesWholeFiles) {
    const fs::path file = folder / "deep" / "file";
    // The length 9 is needed, or the text would end at its zero byte. The empty text then replaces
    // a longer one, so nothing of the old content may remain.
    for (const std::string &content : {std::string("one\0two\r\n", 9), std::string()}) {
        WriteFile(file, content);
        EXPECT_EQ(ReadFile(file), content);
    }
    // No temporary file may be left beside the written one.
    EXPECT_EQ(std::distance(fs::directory_iterator(file.parent_path()), {}), 1);

    EXPECT_THROW(ReadFile(folder / "missing"), FileError);
    EXPECT_THROW(ReadFile(folder), FileError);
    EXPECT_THROW(WriteFile(file / "below a file", "x"), FileError);
    EXPECT_THROW(WriteFile(folder, "in place of a folder"), FileError);
}

TEST_F(Files, ReplacingKeepsTheOldFileAsTheBackup) {
    const fs::path file = folder / "file", backup = folder / "backup", fresh = folder / "fresh";
    WriteFile(file, "1");
    // The first round leaves "1" as the backup, and the second must overwrite it with "2".
    for (const std::string content : {"2", "3"}) {
        WriteFile(fresh, content);
        ReplaceFile(fresh, file, backup);
        EXPECT_EQ(ReadFile(file), content);
    }
    EXPECT_EQ(ReadFile(backup), "2");
    EXPECT_FALSE(fs::exists(fresh));
    // The new file was moved away by the last call. The failure must leave the current file as it
    // was.
    EXPECT_THROW(ReplaceFile(fresh, file, backup), FileError);
    EXPECT_EQ(ReadFile(file), "3");
}

TEST_F(Files, TouchesComparesAndLooksForFiles) {
    const fs::path file = folder / "a" / "file";
    // Touching creates a missing file, but not its folder.
    EXPECT_FALSE(TouchFile(file));
    fs::create_directories(file.parent_path());
    EXPECT_TRUE(IsEmptyDirectory(folder));
    EXPECT_TRUE(TouchFile(file));
    EXPECT_FALSE(IsEmptyDirectory(folder));

    // An hour back, so that the new time is surely later without waiting.
    const auto longAgo = fs::file_time_type::clock::now() - std::chrono::hours(1);
    fs::last_write_time(file, longAgo);
    EXPECT_TRUE(TouchFile(file));
    EXPECT_GT(fs::last_write_time(file), longAgo);

    // The paths are compared without regard to case and after resolving "..", and needn't exist.
    EXPECT_TRUE(EqualsPath("/a/b/../c", "/A/C"));
    EXPECT_FALSE(EqualsPath("/a/b", "/a/c"));
}

TEST_F(Files, CopiesADirectoryButOverwritesNothing) {
    WriteFile(folder / "from" / "a", "1");
    CompressToFile("2", folder / "from" / "deep" / "b");
    EXPECT_THROW(CopyDirectory(folder / "from", folder / "flat"), FileError) << "the destination must exist";
    // A shallow copy leaves out the folder "deep". The second copy into the same place fails
    // because the files are already there.
    for (const bool deep : {false, true}) {
        const fs::path to = folder / (deep ? "all" : "flat");
        fs::create_directory(to);
        CopyDirectory(folder / "from", to, deep);
        EXPECT_EQ(ReadFile(to / "a"), "1");
        EXPECT_EQ(fs::exists(to / "deep"), deep);
        EXPECT_THROW(CopyDirectory(folder / "from", to, deep), FileError);
    }
    EXPECT_EQ(DecompressFromFile(folder / "all" / "deep" / "b"), Bytes{'2'});
    // This file holds the plain text "1", which isn't compressed data.
    EXPECT_THROW(DecompressFromFile(folder / "all" / "a"), FormatError);
}

TEST_F(Files, AreStreams) {
    const fs::path file = folder / "file";
    WriteFile(file, "what was there before");
    // Twice the buffer, so that one piece can't fit into it and is written between two small ones.
    const std::string large(2 * FileStream::bufferSize, 'x');
    FileStream writer(file, FileMode::Write);
    for (const std::string &piece : {std::string("one"), large, std::string("two")})
        writer.Write(piece);
    // The length counts all that was given to the writer, with 3 + 3 bytes for the small pieces.
    EXPECT_EQ(writer.Length(), large.size() + 6);
    writer.SetPosition(1);
    writer.Write("N");
    // As long as the writer is open, the file can be opened neither for writing nor for reading.
    // Further down, two readers share it.
    EXPECT_THROW(FileStream(file, FileMode::Write), SharingViolationError);
    EXPECT_THROW(FileStream(file, FileMode::Read), SharingViolationError);
    writer.Close();

    FileStream reader(file, FileMode::Read);
    EXPECT_EQ(ByteView(reader.ReadBytes(2)).Text(), "oN");
    EXPECT_EQ(ByteView(reader.ReadToEnd()).Text(), "e" + large + "two");
    EXPECT_EQ(FileStream(file, FileMode::Read).Length(), large.size() + 6);
    EXPECT_THROW(FileStream(folder / "missing", FileMode::Read), FileError);

    // The device opens normally but refuses all data. A single byte waits in the buffer, so the
    // error shows only in Close.
    FileStream full("/dev/full", FileMode::Write);
    full.Write("x");
    EXPECT_THROW(full.Close(), FileError);
}

TEST_F(Files, AreRememberedUntilTheyChange) {
    const fs::path file = folder / "file";
    const auto read = [&] { return FileMemory::Read(file); };
    const auto count = [&] { return FileMemory::List(folder)->entries.size(); };
    EXPECT_EQ(read(), std::nullopt);
    for (const std::string content : {"1", "2"}) {
        WriteFile(file, content);
        EXPECT_EQ(read(), content);
        EXPECT_EQ(count(), 1);
        // Waits, since files that have just been written aren't cached yet.
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        // By now the content may come from memory. The next round then writes a new text, which
        // must be noticed.
        EXPECT_EQ(read(), content);
        EXPECT_EQ(count(), 1);
    }
    // Writes into the existing file without WriteFile. The new text is as long as the old one, so
    // the size alone doesn't reveal the change.
    std::ofstream(file) << "3";
    WriteFile(folder / "another", "");
    EXPECT_EQ(read(), "3");
    EXPECT_EQ(count(), 2);
    fs::remove(file);
    EXPECT_EQ(read(), std::nullopt);
    EXPECT_EQ(count(), 1);
    // A file isn't a folder, so there is no list at all, not an empty one.
    EXPECT_EQ(FileMemory::List(file), nullptr);
}

TEST(UserFolders, LieInTheHomeThatTheSystemKnowsWhereTheEnvironmentNamesNone) {
    const char *const home = getenv("HOME");
    // Copied, since setenv may make the pointer from getenv invalid. Later the pointer is only
    // compared with null.
    const std::string before = home ? home : "";
    setenv("HOME", "/home/ann", 1);
    EXPECT_EQ(UserFolder("NO_SUCH_HOME", ".cache"), "/home/ann/.cache/tarrowby");
    const passwd *const user = getpwuid(getuid());
    // An empty or relative HOME counts as none, and the system's user database is asked. A user id
    // may have no entry there, as in some containers, and then there is no folder to give.
    for (const std::string none : {"", "relative"}) {
        setenv("HOME", none.c_str(), 1);
        if (user)
            EXPECT_EQ(UserFolder("NO_SUCH_HOME", ".cache"), fs::path(user->pw_dir) / ".cache/tarrowby");
        else
            EXPECT_THROW(UserFolder("NO_SUCH_HOME", ".cache"), FileError);
    }
    // The environment belongs to the whole process, so later tests need it back, with an unset
    // HOME unset again and not empty.
    home ? setenv("HOME", before.c_str(), 1) : unsetenv("HOME");
}
