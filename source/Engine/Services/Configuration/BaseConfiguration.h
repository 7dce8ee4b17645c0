#pragma once

#include "Foundation/Errors.h"
#include "Foundation/Value.h"

#include <set>
#include <string>
#include <vector>

namespace Foundation {
class AssetLoader;
}

// The configuration that comes with the game. Its source is one file of the content ("base.json"), or the name of
// folders that may lie anywhere in it ("roots") and hold a file for each root key. Several files for one root are laid
// over each other in the order of their paths, so that each feature can keep its part of a common root. A list can be
// gathered from all folders: see GatheredLists.h.
namespace Norvex {

// Names the file and the line.
class ConfigurationFileError : public FormatError {
    using FormatError::FormatError;
};

// A file that is missing or broken throws. Of folders, only the named roots are read, if there are any.
Dictionary ReadBaseConfiguration(const AssetLoader &content, std::string_view source,
                                 const std::set<std::string> &onlyRoots = {});
// With their extensions.
std::vector<std::string> BaseConfigurationFiles(const AssetLoader &content, std::string_view folderName);
// One of them.
Value ReadConfigurationFile(const AssetLoader &content, std::string_view file);

}
