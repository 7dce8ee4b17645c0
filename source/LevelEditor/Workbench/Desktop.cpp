/*
 * Shows a path in the system's file browser: a folder itself, or else the parent folder, provided
 * that it exists.
 */
#include "LevelEditor/Workbench/Desktop.h"

#include "Hostside/Device/Device.h"
#include "LevelEditor/Files/ProjectPaths.h"

namespace LevelEditor {

void OpenInFileBrowser::Open(const std::string &path) {
    const std::filesystem::path place = PexlarUtils::PlaceOf(path);
    const std::filesystem::path folder = is_directory(place) ? place : place.parent_path();
    if (is_directory(folder))
        Device::OpenFolder(folder.string());
}

}
