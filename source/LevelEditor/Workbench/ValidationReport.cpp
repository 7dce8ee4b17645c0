/*
 * Opens a dialog with a list, and fills it with the outcome of asset checks. Each check merges the
 * problems found by the asset database with the answer of the configured validation hook, and
 * writes them under the asset's path. The OK button sets a flag that IsOpen reads. Callers should
 * ask IsOpen before they write, as the writing methods use the console without testing it.
 */
#include "LevelEditor/Workbench/ValidationReport.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DialogParts.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Plugins/ValidationResult.h"
#include "LevelEditor/Workbench/Dialogs.h"

#include <algorithm>

namespace LevelEditor {

using Norvex::DialogSettings;

ValidationReport::ValidationReport(const Transform *origin) {
    const std::string ok(DialogSettings::BUTTON_OK);
    DialogSettings report;
    report.title = "Validation Result";
    report.message = "";
    report.canvas = PexlarUtils::TopmostCanvas(origin);
    report.focusButton = ok;
    // The assignment's value is also the result, so the action returns true.
    report.actions = {{ok, Delegate<bool()>([isClosed = isClosed] { return *isClosed = true; })}};
    // Both keys lead to the OK action, so closing by keyboard sets the flag as well.
    report.keyboardButtonNameMapping = {{KeyCode::Return, ok}, {KeyCode::Escape, ok}};
    const PexlarConfigMain &settings = *PexlarConfig::Instance()->MainConfig();
    const Norvex::DesktopDialog *const dialog =
        PexlarUtils::ShowDialog(report, settings.uiSettings.infoListDialogTemplate.Get());
    console = dialog->GetComponentInChildren<Norvex::DialogInfoList>(true)->ConsoleLogger();
    console->Clear();
}

bool ValidationReport::IsOpen() const { return !*isClosed && console; }

void ValidationReport::Say(std::string_view text) const { console->NewLine(std::string(text)); }

bool ValidationReport::Check(DataAsset *asset, const std::string &path) const {
    using enum Norvex::InfoType;
    // Boxed for the hook, which can fill it in during the call; it is read again afterwards.
    const auto found = std::make_shared<PexlarError>(PexlarError::ErrorContext::AssetValidation);
    PexlarUtils::ValidationResults results;
    for (const std::string &problem : PexlarAssetDatabase::FindProblems(path))
        results.push_back({problem, Error});
    const PexlarFuncRPC &hook = PexlarConfig::Instance()->MainConfig()->rpcDefs.validateAssetsRPC;
    PexlarError call;
    // A damaged file is not passed to the hook, so its report rests on the database's problems.
    const bool isAsked = hook.IsValid() && !PexlarAssetDatabase::IsDamaged(path);
    if (isAsked)
        call = hook.ExecuteStatic({ToValue(asset), Value::Box(found), {}});
    // The hook's "unsupported" only counts if the call itself worked.
    const bool isUnsupported = found->errorType == PexlarError::ErrorType::Unsupported && call.NoError();
    // Adds the hook's answer if it was asked and supports the asset. If it wasn't asked, the
    // untouched result is added only when there are no problems: a damaged file with one problem
    // lists just that one.
    if (!isUnsupported && (isAsked || results.empty()))
        std::ranges::copy(PexlarUtils::GetValidationResultAsList(*found, results.empty()), std::back_inserter(results));
    if (!call.NoError())
        results.push_back({call.ErrorMessage(false), Error});
    // Reached with nothing to tell when, for example, the hook doesn't support the asset and the
    // database found no problem. The path is then not written either.
    if (results.empty())
        return false;
    const auto line = console->NewLine(path);
    for (const PexlarUtils::ValidationResultInfo &result : results)
        console->NewLine(result.result, line, result.resultType);
    // True means that lines were written, whatever their type.
    return true;
}

}
