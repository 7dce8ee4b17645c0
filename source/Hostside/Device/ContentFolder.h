#pragma once

#include <filesystem>

namespace Hostside {

// The folder that the content loader reads. It stays the same when the process state is reset. Until the program sets
// another one, it is "content" below the working directory.
inline std::filesystem::path &ContentFolder() {
    static std::filesystem::path folder = "content";
    return folder;
}

}

using namespace Hostside;
