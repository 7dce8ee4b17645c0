#pragma once

#include "Foundation/Bytes.h"

#include <filesystem>
#include <optional>

namespace gs::dlc {

// Where the platform's downloader keeps its files. No other file is ever read by a "file://" address, whoever has
// written that.
struct DownloadFolder {
    // It need not exist.
    static std::filesystem::path Path();

    static bool IsFileAddress(std::string_view address) { return address.starts_with("file:"); }
    // The path may be escaped or not. A file that is missing, or lies elsewhere, is a FileError.
    static std::filesystem::path Find(std::string_view address);
    static Bytes Read(std::string_view address);

    // The place of a downloaded file, whose name may be a whole address too. None where the name would lead out of the
    // folder.
    static std::optional<std::filesystem::path> PlaceOf(std::string_view name);
};

}
