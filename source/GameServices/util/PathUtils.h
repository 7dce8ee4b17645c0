#pragma once

#include <string>
#include <string_view>

namespace gs::util {

// Joins the parts of paths and URLs with exactly one slash.
class PathUtils {
public:
    static constexpr char Slash = '/';

    // If one part is empty, returns the other unchanged.
    static std::string CombineFilePath(std::string_view path, std::string_view fileName);
    // The result ends in one slash.
    static std::string CombineDirectoryPath(std::string_view path, std::string_view relative);
};

}
