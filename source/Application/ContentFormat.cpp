/*
 * Brings JSON files into one form by parsing each and writing it again, and carries on after a
 * file that fails.
 */
#include "Application/ContentFormat.h"

#include "Foundation/ContentText.h"
#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Device/ContentFolder.h"

#include <cstdio>

namespace Tarrowby {

namespace fs = std::filesystem;

static void AddFiles(const fs::path &place, std::vector<fs::path> &files) {
    // Anything that isn't a folder is taken as it is, whatever its extension, so a wrong path only
    // shows when it is read.
    if (!is_directory(place))
        return files.push_back(place);
    for (const fs::path &file : fs::recursive_directory_iterator(place)) {
        if (file.extension() == ".json")
            files.push_back(file);
    }
}

bool FormatContent(const std::vector<std::string> &places) {
    std::vector<fs::path> files;
    if (places.empty())
        AddFiles(ContentFolder(), files);
    for (const std::string &place : places)
        AddFiles(place, files);

    bool isWhole = true;
    for (const fs::path &file : files) {
        try {
            const std::string before = ReadFile(file);
            const std::string text = ToContentText(Json::Parse(before));
            // An unchanged file isn't written, which also keeps its time of change, on which
            // ContentFiles::digest depends.
            if (text == before)
                continue;
            WriteFile(file, text);
            std::puts(file.c_str());
        } catch (const Error &error) {
            std::fprintf(stderr, "%s: %s\n", file.c_str(), error.what());
            isWhole = false;
        }
    }
    return isWhole;
}

}
