#pragma once

#include "Hostside/Scene/ContentLoader.h"

#include <gtest/gtest.h>
#include <set>

// Lets a fixture load the game's content with some levels as they once were, so that tests can rely on them whatever
// designers do. Must be the fixture's first base class. Its tests must not save any content: all tests of the process
// share one folder.
struct FrozenLevels {
    FrozenLevels() {
        static const Folder folder;
        ContentLoader::SetFolder(folder.path);
    }

private:
    struct Folder {
        Folder() {
            namespace fs = std::filesystem;
            fs::create_directory(path);
            // These folders are copied, not linked, since the workbench's database ignores links.
            const std::set<std::string> found{"board", "levels", "pets", "powers"};
            for (const fs::directory_entry &entry : fs::directory_iterator(fs::absolute("content"))) {
                const fs::path own = path / entry.path().filename();
                if (found.contains(own.filename()))
                    fs::copy(entry, own, fs::copy_options::recursive);
                else
                    fs::create_symlink(entry, own);
            }
            fs::copy("tests/tours/content/frozen-levels", path,
                     fs::copy_options::recursive | fs::copy_options::overwrite_existing);
        }

        // Deleted with the folder of the run.
        const std::filesystem::path path = testing::TempDir() + "FrozenLevels";
    };
};
