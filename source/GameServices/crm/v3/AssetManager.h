#pragma once

#include "GameServices/OptionalText.h"

#include <vector>

namespace gs::crm::v3 {

// Fetches the pictures, fonts and films of campaigns ahead of time.
class AssetManager {
public:
    virtual ~AssetManager() = default;

    // By their addresses.
    virtual void LoadAssets(const std::vector<std::string> &files) = 0;
    // From where a file is read: "file://..." where it was downloaded.
    virtual OptionalText resolvePath(const OptionalText &path) = 0;
};

}
