/*
 * Gathers the findings of a running check in one PexlarError and turns such a result into lines or
 * text. AssertValidator adds to the result that CurrentCheck holds, and the two Get functions read
 * the list back.
 */
#include "LevelEditor/Plugins/ValidationResult.h"

#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"

namespace LevelEditor::PexlarUtils {

static constinit ProcessWide<std::shared_ptr<PexlarError>> currentCheck;
std::shared_ptr<PexlarError> &CurrentCheck() { return currentCheck.Get(); }

bool AssertValidator(bool condition, const std::string &message, Norvex::InfoType infoType) {
    PexlarError *const result = CurrentCheck().get();
    // Without a running check nothing is recorded, but the return value still tells whether the
    // condition failed.
    if (condition || !result)
        return !condition;
    const auto *const lines = result->data.Unbox<ValidationResults>();
    ValidationResults all = lines ? *lines : ValidationResults();
    all.push_back({message, infoType});
    // Null data means that this is the first line. It marks the result as failed whatever its
    // infoType, so a single warning is enough.
    if (result->data.IsNull())
        result->errorType = PexlarError::ErrorType::Exception;
    result->data = Value::Box(std::move(all));
    return true;
}

ValidationResults GetValidationResultAsList(const PexlarError &validateResults, bool showSuccess) {
    if (const auto *list = validateResults.data.Unbox<ValidationResults>())
        return *list;
    if (!validateResults.NoError())
        return {{validateResults.data.IsNull() ? "" : Convert<std::string>(validateResults.data)}};
    return showSuccess ? ValidationResults{{"Success"}} : ValidationResults();
}

// The enum value is the index, so the names must stay in the order of Norvex::InfoType.
static std::string_view NameOf(Norvex::InfoType type) {
    constexpr std::string_view names[] = {"Normal", "Warning", "Error", "Success", "None"};
    return names[size_t(type)];
}

std::string GetValidationResultStr(const PexlarError &validateResults) {
    std::vector<std::string> lines;
    for (const auto &[result, resultType] : GetValidationResultAsList(validateResults))
        lines.push_back(resultType == Norvex::InfoType::Normal ? result
                                                               : std::string(NameOf(resultType)) + ": " + result);
    return Join(" $$", lines);
}

}
