#pragma once

#include "LevelEditor/Inspectors/SubInspectorContainer.h"
#include "LevelEditor/Plugins/PexlarError.h"

#include <functional>
#include <memory>

namespace LevelEditor {

struct AssetTypeInfo;
class TreeNode;

// Dialogs about one asset. They are shown on the canvas that contains the given transform.
namespace PexlarUtils {

// Returns the template of the inspector for the asset's type, or else of the one for any asset.
const AbstractInspectorController *FindInspector(const DataAsset &asset);
// Opens the asset's inspector in a dialog. Returns null if there is no inspector for the asset.
Norvex::DesktopDialog *ShowAssetInspectorDialog(const Transform *parentTransform, DataAsset &assetToEdit,
                                                const SubInspectorContainer::ButtonActions &buttonsActions = {},
                                                bool useDialogSaveUndoMount = true,
                                                AbstractInspectorController *parentInspector = nullptr);
// Asks the user about the unsaved changes in the dialog, file by file, except those of the inspectors in `decided`.
// Then closes it, unless he prefers to stay.
void LeaveAssetInspectorDialog(Norvex::DesktopDialog &dialog,
                               std::vector<Ref<AbstractInspectorController>> decided = {});
// Opens the web page with the type's release notes. Without a page, or if openURL is false, shows the notes on a tab of
// the settings dialog.
void ShowReleaseNotes(const AssetTypeInfo *assetTypeInfo, bool openURL = true);

// The characters besides letters and digits that a name may contain.
using AllowedPunctuation = std::vector<std::string>;
// Asks for a new name and renames the asset; DoDuplicateAssetWorkflow gives the name to a copy instead. The prefix is
// part of the name, but isn't shown. Without allowedPunctuation, that of the asset's type is used.
void DoRenameAssetWorkflow(const Transform *transform, std::shared_ptr<const TreeNode> assetNode,
                           std::string_view title, std::string_view assetPrefix = {},
                           std::function<void(const std::string &newName)> postRenameAction = {},
                           const AllowedPunctuation *allowedPunctuation = nullptr);
void DoDuplicateAssetWorkflow(const Transform *transform, std::shared_ptr<const TreeNode> assetNode,
                              std::string_view title, std::string_view assetPrefix = {},
                              std::function<void(const PexlarError &result)> postRenameAction = {},
                              const AllowedPunctuation *allowedPunctuation = nullptr);
// The character filter for asset names: returns 0 for a character that isn't allowed. Without a list, all characters
// are allowed.
char32_t ValidateAssetName(std::string_view text, int32_t index, char32_t addedChar,
                           const AllowedPunctuation *allowedPunctuation);

}

}
