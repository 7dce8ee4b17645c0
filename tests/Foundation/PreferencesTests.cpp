/*
 * Checks that preferences survive in a folder from one object to the next, cope with a damaged
 * file and an unusable folder, and can be shared by threads. The tests write through one object
 * and read through a fresh one on the same folder, so that the answers come from the file.
 */
#include "Foundation/Files.h"
#include "Foundation/Preferences.h"

#include <gtest/gtest.h>

#include <cmath>
#include <thread>

namespace fs = std::filesystem;

// Clears the folder before and after each test, so that leftovers of an aborted run cannot leak
// in.
struct StoredPreferences : testing::Test {
    StoredPreferences() { fs::remove_all(folder); }
    ~StoredPreferences() override { fs::remove_all(folder); }

    const fs::path folder = testing::TempDir() + "FoundationPreferences";
};

TEST_F(StoredPreferences, OutliveTheProgram) {
    {
        // There is no Flush in this block: the values must be stored by the time the destructor
        // returns.
        Preferences first(folder);
        first.SetInt("count", -7);
        first.SetFloat("volume", 0.1f);
        first.SetFloat("whole", 2);
        // JSON has no number for NaN; storing one must not spoil the other entries.
        first.SetFloat("odd", NAN);
        first.SetText("name", "größer \"x\"\n");
        first.SetInt("gone", 1);
        first.Delete("gone");
    }
    const Preferences second(folder);
    EXPECT_EQ(second.GetInt("count"), -7);
    EXPECT_EQ(second.GetFloat("volume"), 0.1f);
    EXPECT_EQ(second.GetFloat("whole"), 2);
    EXPECT_EQ(second.GetText("name"), "größer \"x\"\n");
    EXPECT_FALSE(second.Has("gone"));
    EXPECT_EQ(second.GetInt("gone", 5), 5);
    EXPECT_EQ(second.GetInt("name", 5), 5);
}

TEST_F(StoredPreferences, StartEmptyWithABrokenFileAndReportWhatCannotBeWritten) {
    // The text breaks off after a complete "a", but even that entry is not taken over.
    WriteFile(folder / "preferences.json", R"({"a":1,"b":[)");
    Preferences preferences(folder);
    EXPECT_FALSE(preferences.Has("a"));
    preferences.SetInt("a", 2);
    preferences.Flush();
    EXPECT_EQ(Preferences(folder).GetInt("a"), 2);

    // The path names an existing file, so no folder can be made there.
    Preferences homeless(folder / "preferences.json");
    homeless.SetInt("a", 2);
    EXPECT_THROW(homeless.Flush(), FileError);
}

TEST_F(StoredPreferences, WorkFromManyThreads) {
    Preferences preferences(folder);
    std::vector<std::thread> threads;
    for (int t = 0; t < 4; ++t)
        threads.emplace_back([&, t] {
            for (int i = 0; i < 50; ++i) {
                // The keys run from 0 to 199 without overlap, so each lost write shows up below.
                preferences.SetText(std::to_string(t * 50 + i), std::string(40, 'x'));
                preferences.Flush();
            }
        });
    for (std::thread &thread : threads)
        thread.join();
    const Preferences stored(folder);
    for (int i = 0; i < 200; ++i)
        EXPECT_TRUE(stored.Has(std::to_string(i)));
}
