#pragma once

#include <filesystem>

namespace Hostside {

// Where the program keeps its files. The folders exist.
class Folders {
public:
    // What must not get lost, such as saved games.
    static const std::filesystem::path &PersistentData();
    // What can be fetched or made again.
    static const std::filesystem::path &Cache();
    // What came with the program. Nothing is written there.
    static const std::filesystem::path &Content();

    // Keeps all that is written, the preferences too, below this folder: for tests, and for several players on one
    // machine. Call it before anything is read.
    static void SetRoot(const std::filesystem::path &root);
};

}

using namespace Hostside;
