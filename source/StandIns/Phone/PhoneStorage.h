#pragma once

#include "Foundation/Value.h"

#include <filesystem>

namespace StandIns {

// What the phone remembers for itself, apart from the game's files: a tree for each name, in a folder that only its
// user can read.
struct PhoneStorage {
    static std::filesystem::path Folder();
    // Empty if there is no such tree, or a damaged one.
    static Dictionary Read(std::string_view name);
    // Throws a FileError.
    static void Write(std::string_view name, const Dictionary &tree);
};

}
