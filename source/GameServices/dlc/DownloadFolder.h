#pragma once

#include "Foundation/Bytes.h"

#include <filesystem>
#include <optional>

namespace gs::dlc {

// The folder of the platform's downloader. As anybody may have written a "file://" address, it only gives access to
// files in this folder.
struct DownloadFolder {
    // The folder's path, even if there is no such folder yet.
    static std::filesystem::path Path();

    static bool IsFileAddress(std::string_view address) { return address.starts_with("file:"); }
    // Returns the path of the file at a "file://" address, which may be escaped or not. Throws a FileError if the file
    // is missing, or lies outside the folder.
    static std::filesystem::path Find(std::string_view address);
    static Bytes Read(std::string_view address);

    // Returns the path for a downloaded file, whose name may also be a whole URL. Returns nullopt if the name would
    // lead out of the folder.
    static std::optional<std::filesystem::path> PlaceOf(std::string_view name);
};

}
