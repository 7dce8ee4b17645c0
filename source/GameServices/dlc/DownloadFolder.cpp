#include "GameServices/dlc/DownloadFolder.h"

#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Foundation/Uri.h"
#include "Hostside/Device/Folders.h"

#include <algorithm>

namespace gs::dlc {

using std::filesystem::path;

path DownloadFolder::Path() { return Folders::Cache() / "downloads"; }

// Follows symbolic links, as they may lead out of the folder.
static bool IsFileInFolder(const path &file) {
    // canonical fails for a missing file or folder, which counts as not being in the folder.
    std::error_code error;
    const path folder = std::filesystem::canonical(DownloadFolder::Path(), error);
    const path place = error ? path() : std::filesystem::canonical(file, error);
    // Compares whole path steps, not characters, so "/c/downloads2/a" is not inside
    // "/c/downloads".
    return !error && std::ranges::mismatch(folder, place).in1 == folder.end() &&
           std::filesystem::is_regular_file(place, error);
}

path DownloadFolder::Find(std::string_view address) {
    constexpr std::string_view prefix = "file://";
    const std::string_view written = address.substr(std::min(prefix.size(), address.size()));
    // The address is tried as written first, so a file really named "a%20b" is found before "a b".
    for (const std::string &name : {std::string(written), Uri::UnescapeDataString(written)}) {
        if (address.starts_with(prefix) && !Contains(name, std::string_view("\0", 1)) && IsFileInFolder(name))
            return name;
    }
    throw FileError(Format("There is no downloaded file {0}", address));
}

Bytes DownloadFolder::Read(std::string_view address) { return ByteView(ReadFile(Find(address))).Copy(); }

std::optional<path> DownloadFolder::PlaceOf(std::string_view name) {
    // The name may be escaped or not: both mean the same file.
    const std::vector<std::string> steps = SplitNonEmpty(Uri::UnescapeDataString(name), "/");
    // Runs on unescaped steps, so "%2e%2e" is caught as "..". The explicit length 1 matters, as
    // "\0" alone would make an empty view.
    const auto leadsAway = [](const std::string &step) {
        return step == "." || step == ".." || step.size() > 200 || Contains(step, std::string_view("\0", 1));
    };
    if (steps.empty() || std::ranges::any_of(steps, leadsAway))
        return std::nullopt;
    path place = Path();
    // No step begins with a slash, which would make the operator discard the folder and start at
    // the root.
    for (const std::string &step : steps)
        place /= step;
    return place;
}

}
