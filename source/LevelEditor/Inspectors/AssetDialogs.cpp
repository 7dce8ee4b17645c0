/*
 * Shows dialogs about a single asset: its inspector, or a question for the new name under which it
 * is renamed or duplicated. The inspector comes from the template that FindInspector picks, and
 * leaving that dialog goes through LeaveAssetInspectorDialog, so that unsaved changes are dealt
 * with first. Both naming workflows share AskForName, whose callbacks run later and therefore own
 * what they need: the node, the prefix and the permitted characters. If the file operation fails,
 * a notification is shown and the caller's follow-up action isn't run.
 */
#include "LevelEditor/Inspectors/AssetDialogs.h"

#include "Engine/UI/Desktop/DialogParts.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/TextField.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetOperations.h"
#include "LevelEditor/Files/TreeNode.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/Workbench/Dialogs.h"

#include <algorithm>

namespace LevelEditor::PexlarUtils {

using Norvex::DesktopDialog;
using Norvex::DialogSettings;

static PexlarConfig &Config() { return *PexlarConfig::Instance(); }
static PexlarConfigMain &Settings() { return *Config().MainConfig(); }

const AbstractInspectorController *FindInspector(const DataAsset &asset) {
    // The second entry is the fallback. It is also reached if the asset's own type is known but
    // has no inspector set, hence the two checks for each entry.
    for (const AssetTypeInfo *const type :
         {Settings().GetAssetTypeInfo(&asset), Settings().GetAssetTypeInfo("DataAsset")}) {
        if (type && type->inspector)
            return type->inspector.Get();
    }
    return nullptr;
}

DesktopDialog *ShowAssetInspectorDialog(const Transform *parentTransform, DataAsset &assetToEdit,
                                        const SubInspectorContainer::ButtonActions &buttonsActions,
                                        bool useDialogSaveUndoMount, AbstractInspectorController *parentInspector) {
    const AbstractInspectorController *const model = FindInspector(assetToEdit);
    if (!model)
        return nullptr;
    const std::string ok(DialogSettings::BUTTON_OK);
    DialogSettings settings;
    settings.canvas = TopmostCanvas(parentTransform);
    settings.title = assetToEdit.Name() + " (" + std::string(Type::OfObject(assetToEdit).Name()) + ")";
    settings.message = "";
    settings.actions = buttonsActions;
    settings.focusButton = buttonsActions.empty() ? ok : buttonsActions.front().first;
    settings.keyboardButtonNameMapping = {{KeyCode::Escape, ""}};
    if (!buttonsActions.empty())
        settings.keyboardButtonNameMapping.emplace(KeyCode::Return, ok);
    DesktopDialog *const dialog = ShowDialog(settings, Settings().uiSettings.assetInspectorDialogTemplate.Get());
    auto *const inspector = dialog->GetComponentInChildren<DialogAssetInspector>(true);
    inspector->Init(*model, &assetToEdit, useDialogSaveUndoMount ? inspector->SaveUndoMount() : nullptr,
                    parentInspector);
    // The question returns false because LeaveAssetInspectorDialog itself arranges for the dialog
    // to close, once the user has decided about unsaved changes.
    dialog->SetQuestion({dialog, [dialog] {
                             LeaveAssetInspectorDialog(*dialog);
                             return false;
                         }});
    return dialog;
}

void LeaveAssetInspectorDialog(DesktopDialog &dialog, std::vector<Ref<AbstractInspectorController>> decided) {
    OpenInspectors::Leave(OpenInspectors::All(&dialog), {&dialog, &DesktopDialog::Close}, {}, true, std::move(decided));
}

// --- Names ---

char32_t ValidateAssetName(std::string_view, int32_t, char32_t addedChar, const AllowedPunctuation *allowed) {
    // The list holds strings, so the character is converted to text before the comparison. If the
    // list contains just "_", then "a", "7" and "_" pass, while "-" gives 0.
    std::string added;
    AppendCharacter(added, addedChar);
    const bool isAllowed =
        !allowed || IsLetter(addedChar) || IsDigit(addedChar) || std::ranges::find(*allowed, added) != allowed->end();
    return isAllowed ? addedChar : 0;
}

// Asks for a new name, for renaming or duplicating, and calls the action with it.
static void AskForName(const Transform *transform, const TreeNode &node, std::string_view title,
                       std::string_view prefix, std::string_view confirm, const AllowedPunctuation *punctuation,
                       std::function<void(const std::string &name)> action) {
    const std::string name = node.NodeName(), cancel(DialogSettings::BUTTON_CANCEL);
    // The prefix is cut off by its length below, which is right only if the name begins with it.
    // With the prefix "Lvl_", the name "Lvl_12" is offered as "12_copy", and the prefix is put
    // back in front of what the user enters.
    if (!name.starts_with(prefix)) {
        Config().ShowNotifyAutohide("Asset prefix mismatch: prefix(" + std::string(prefix) + ") assetName(" + name +
                                    "); Contact dev.");
        return;
    }
    // The buttons need the text field, but are given to the dialog before it exists. So they share a reference that is
    // set later.
    const auto field = std::make_shared<Ref<TextField>>();
    // Runs when the user confirms, so it holds the prefix as a string of its own: the parameter is
    // a view of text that may be gone by then. Input that is blank after trimming is refused, so
    // the action never gets the bare prefix as a name.
    const auto take = [field, prefix = std::string(prefix), action = std::move(action)] {
        const std::string text = Trim((*field)->Text());
        if (text.empty())
            Config().ShowNotifyAutohide("Please use valid name");
        else
            action(prefix + text);
        return true;
    };
    DialogSettings settings;
    settings.canvas = TopmostCanvas(transform);
    settings.icon = Settings().uiSettings.warningIcon;
    settings.title = title;
    settings.message = "Enter new name";
    settings.focusButton = confirm;
    settings.actions = {{std::string(confirm), Delegate<bool()>(take)}, {cancel, {}}};
    settings.keyboardButtonNameMapping = {{KeyCode::Return, std::string(confirm)}, {KeyCode::Escape, cancel}};
    DesktopDialog *const dialog = ShowDialog(settings, Settings().uiSettings.renameDialogTemplate.Get());
    *field = dialog->GetComponent<Norvex::DialogInputHelper>()->inputFields.front();

    // If the asset's type has no list either, this stays null and the filter accepts every
    // character.
    if (!punctuation)
        punctuation = Settings().GetAllowedPunctuation(node.ObjectToEdit().Get());
    // The filter outlives this call, while the pointer may lead to a list of the caller. So the
    // filter gets a copy.
    const std::optional<AllowedPunctuation> allowed = punctuation ? std::optional(*punctuation) : std::nullopt;
    (*field)->SetCharacterFilter([allowed](const std::string &text, int32_t index, char32_t added) {
        return ValidateAssetName(text, index, added, allowed ? &*allowed : nullptr);
    });
    (*field)->SetTextWithoutNotify(name.substr(prefix.size()) + "_copy");
}

void DoRenameAssetWorkflow(const Transform *transform, std::shared_ptr<const TreeNode> assetNode,
                           std::string_view title, std::string_view assetPrefix,
                           std::function<void(const std::string &newName)> postRenameAction,
                           const AllowedPunctuation *allowedPunctuation) {
    AskForName(transform, *assetNode, title, assetPrefix, DialogSettings::BUTTON_CHANGE, allowedPunctuation,
               [assetNode, postRenameAction = std::move(postRenameAction)](const std::string &name) {
                   // The name includes the prefix again here, as AskForName has joined them.
                   const PexlarError result = RenameAsset(*assetNode, name);
                   if (!result.NoError())
                       result.ShowNotification(Config());
                   else if (postRenameAction)
                       postRenameAction(name);
               });
}

void DoDuplicateAssetWorkflow(const Transform *transform, std::shared_ptr<const TreeNode> assetNode,
                              std::string_view title, std::string_view assetPrefix,
                              std::function<void(const PexlarError &result)> postRenameAction,
                              const AllowedPunctuation *allowedPunctuation) {
    AskForName(transform, *assetNode, title, assetPrefix, DialogSettings::BUTTON_DUPLICATE, allowedPunctuation,
               [assetNode, postRenameAction = std::move(postRenameAction)](const std::string &name) {
                   // On an error the workflow ends: neither the type's post-processor nor the
                   // caller's action runs for a copy that wasn't made.
                   const PexlarError result = DuplicateAsset(*assetNode, name);
                   if (!result.NoError())
                       return result.ShowNotification(Config());
                   const AssetTypeInfo *const type = Settings().GetAssetTypeInfo(assetNode->ObjectToEdit().Get());
                   // Runs before the caller's action, which therefore finds the post-processing
                   // done.
                   if (type && type->addDeletePostProcessor.IsValid())
                       type->addDeletePostProcessor.ExecuteStatic({result.data, true});
                   if (postRenameAction)
                       postRenameAction(result);
               });
}

}
