#pragma once

#include "GameServices/OptionalText.h"

#include <vector>

namespace gs::crm::v3 {

// Downloads the pictures, fonts and videos of campaigns ahead of time.
class AssetManager {
public:
    virtual ~AssetManager() = default;

    // The files are given by their URLs.
    virtual void LoadAssets(const std::vector<std::string> &files) = 0;
    // Returns the URL from which a file is read: "file://..." if it was downloaded.
    virtual OptionalText resolvePath(const OptionalText &path) = 0;
};

}
