/*
 * Joins path parts by trimming the slashes where they meet and adding one back.
 */
#include "GameServices/util/PathUtils.h"

#include "Foundation/Text.h"

namespace gs::util {

std::string PathUtils::CombineFilePath(std::string_view path, std::string_view fileName) {
    if (path.empty() || fileName.empty())
        return std::string(path.empty() ? fileName : path);
    // Slash is a single character without a terminator, hence the explicit length.
    return TrimEnd(path, {&Slash, 1}) + Slash + TrimStart(fileName, {&Slash, 1});
}

// Two empty parts give "/".
std::string PathUtils::CombineDirectoryPath(std::string_view path, std::string_view relative) {
    return TrimEnd(CombineFilePath(path, relative), {&Slash, 1}) + Slash;
}

}
