#pragma once

#include <filesystem>

namespace Hostside {

// The folders in which the program keeps its files. All of them exist.
class Folders {
public:
    // The folder for files that must not get lost, such as saved games.
    static const std::filesystem::path &PersistentData();
    // The folder for files that can be downloaded or made again.
    static const std::filesystem::path &Cache();
    // The files that came with the program. Nothing is written there.
    static const std::filesystem::path &Content();

    // Keeps everything that is written, the preferences too, below this folder: for tests, and for several players on
    // one machine. Call it before anything is read.
    static void SetRoot(const std::filesystem::path &root);
};

}

using namespace Hostside;
