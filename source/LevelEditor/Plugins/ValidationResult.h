#pragma once

#include "LevelEditor/Plugins/PexlarError.h"

namespace LevelEditor::PexlarUtils {

// A line of what a check has found.
struct ValidationResultInfo {
    std::string result;
    Norvex::InfoType resultType = Norvex::InfoType::Normal;

    bool operator==(const ValidationResultInfo &) const = default;
};
using ValidationResults = std::vector<ValidationResultInfo>;

// The result of the check that is running, or null.
std::shared_ptr<PexlarError> &CurrentCheck();
// If the condition is false, adds a line to the running check's result, and returns true.
bool AssertValidator(bool condition, const std::string &message, Norvex::InfoType infoType);

// Returns the lines of a check's result. A result without lines gives its error text or, with showSuccess, "Success".
ValidationResults GetValidationResultAsList(const PexlarError &validateResults, bool showSuccess = true);
// Returns the lines of a check's result as one text, such as "Warning: Few moves $$Error: No exit".
std::string GetValidationResultStr(const PexlarError &validateResults);

}
