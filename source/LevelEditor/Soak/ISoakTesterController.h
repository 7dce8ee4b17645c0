#pragma once

#include <string>
#include <vector>

namespace LevelEditor {

// The inspector of a soak test, for tools that open it and tell it which levels to test.
class ISoakTesterController {
public:
    virtual ~ISoakTesterController() = default;
    // Sets the levels to test, by their paths. If the test is opened in the editor of a level, unsaved changes of that
    // level are tested, too.
    virtual void InjectLevels(const std::vector<std::string> &paths) = 0;
    // Starts the test with the levels as they are now. If the test runs already, it ends first.
    virtual void StartAnew() = 0;
};

}
