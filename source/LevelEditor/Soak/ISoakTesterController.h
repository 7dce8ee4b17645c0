#pragma once

#include <string>
#include <vector>

namespace LevelEditor {

// The inspector of a soak test, for tools that open one for levels of their own.
class ISoakTesterController {
public:
    virtual ~ISoakTesterController() = default;
    // Their paths. Where somebody edits them, unsaved changes count too.
    virtual void InjectLevels(const std::vector<std::string> &paths) = 0;
};

}
