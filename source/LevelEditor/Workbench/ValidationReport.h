#pragma once

#include "LevelEditor/Files/PexlarAssetDatabase.h"

namespace Hostside {
class Transform;
}

namespace Norvex {
class PexlarConsoleLogger;
}

namespace LevelEditor {

// The window that tells what is wrong with assets.
class ValidationReport {
public:
    explicit ValidationReport(const Transform *origin);

    bool IsOpen() const;
    void Say(std::string_view text) const;
    // Adds the asset's path and the findings to the report. False if there is nothing to add, as for assets without
    // checks.
    bool Check(DataAsset *asset, const std::string &path) const;

private:
    // Shared with the window, which may outlive this object.
    std::shared_ptr<bool> isClosed = std::make_shared<bool>(false);
    Ref<Norvex::PexlarConsoleLogger> console;
};

}
