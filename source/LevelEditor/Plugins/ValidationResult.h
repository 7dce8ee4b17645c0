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

// Returns the lines of a check's result, whose data is either such a list or a single line.
ValidationResults GetValidationResultAsList(const PexlarError &validateResults, bool showSuccess = true);
// Returns a text such as "Warning: The board has no exit $$Success".
std::string GetValidationResultStr(const PexlarError &validateResults);

}
