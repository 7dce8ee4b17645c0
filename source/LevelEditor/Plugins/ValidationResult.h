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

// The result of the check that runs, or none.
std::shared_ptr<PexlarError> &CurrentCheck();
// True for a condition that fails: the check that runs has a line more.
bool AssertValidator(bool condition, const std::string &message, Norvex::InfoType infoType);

// The data of a check's result may be such a list already; else it is one line.
ValidationResults GetValidationResultAsList(const PexlarError &validateResults, bool showSuccess = true);
// "Warning: The board has no exit $$Success"
std::string GetValidationResultStr(const PexlarError &validateResults);

}
