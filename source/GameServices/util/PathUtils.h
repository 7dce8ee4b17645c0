#pragma once

#include <string>
#include <string_view>

namespace gs::util {

// Joins the parts of paths and addresses with exactly one slash.
class PathUtils {
public:
    static constexpr char Slash = '/';

    // Where one is empty, the other as it stands.
    static std::string CombineFilePath(std::string_view path, std::string_view fileName);
    // Ends in one slash.
    static std::string CombineDirectoryPath(std::string_view path, std::string_view relative);
};

}
