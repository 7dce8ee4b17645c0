#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Value.h"

#include <set>
#include <string>
#include <vector>

namespace Foundation {
class AssetLoader;
}

// The configuration that comes with the game: one file of the content ("base.json"), or all folders of one name
// ("roots"), where each file is named after its root key. Files with the same root key are merged in the order of their
// paths, so that each feature can keep its part of a common root. A list can be gathered from all folders: see
// GatheredLists.h.
namespace Norvex {

// The message names the file and the line.
class ConfigurationFileError : public FormatError {
    using FormatError::FormatError;
};

// Throws if a file is missing or invalid. If the source is a folder name and onlyRoots isn't empty, reads only these
// roots.
Dictionary ReadBaseConfiguration(const AssetLoader &content, std::string_view source,
                                 const std::set<std::string> &onlyRoots = {});
// Returns the paths of the files, with their extensions.
std::vector<std::string> BaseConfigurationFiles(const AssetLoader &content, std::string_view folderName);
Value ReadConfigurationFile(const AssetLoader &content, std::string_view file);

}
