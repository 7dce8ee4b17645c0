#pragma once

#include <filesystem>

namespace Hostside {

// Where the content loader begins, also after the process state has been reset. Until the program says otherwise, it is
// "content" below the working directory.
inline std::filesystem::path &ContentFolder() {
    static std::filesystem::path folder = "content";
    return folder;
}

}

using namespace Hostside;
