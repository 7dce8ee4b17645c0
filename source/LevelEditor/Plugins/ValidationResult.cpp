#include "LevelEditor/Plugins/ValidationResult.h"

#include "Foundation/Text.h"

namespace LevelEditor::PexlarUtils {

ValidationResults GetValidationResultAsList(const PexlarError &validateResults, bool showSuccess) {
    if (const auto *list = validateResults.data.Unbox<ValidationResults>())
        return *list;
    if (!validateResults.NoError())
        return {{validateResults.data.IsNull() ? "" : Convert<std::string>(validateResults.data)}};
    return showSuccess ? ValidationResults{{"Success"}} : ValidationResults();
}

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
