#pragma once

#include "LevelEditor/Inspectors/SubInspectorContainer.h"
#include "LevelEditor/Plugins/PexlarError.h"

#include <functional>
#include <memory>

namespace LevelEditor {

struct AssetTypeInfo;
class TreeNode;

// The dialogs about one asset. They are shown on the canvas that the transform stands on.
namespace PexlarUtils {

// The template of the asset's inspector: that of its type, or else the one for any asset.
const AbstractInspectorController *FindInspector(const DataAsset &asset);
// In its inspector. None where there is none.
Norvex::DesktopDialog *ShowAssetInspectorDialog(const Transform *parentTransform, DataAsset &assetToEdit,
                                                const SubInspectorContainer::ButtonActions &buttonsActions = {},
                                                bool useDialogSaveUndoMount = true,
                                                AbstractInspectorController *parentInspector = nullptr);
// Closes it once the user has decided about all unsaved changes in it, each file by itself. Until then he may still
// stay.
void LeaveAssetInspectorDialog(Norvex::DesktopDialog &dialog,
                               std::vector<Ref<AbstractInspectorController>> decided = {});
// The page that the type's notes lead to, or else the notes themselves, among the user's settings.
void ShowReleaseNotes(const AssetTypeInfo *assetTypeInfo, bool openURL = true);

// Asks for another name, and gives it to the asset, or to a copy. The prefix belongs to the name, but isn't shown.
// Which characters besides letters and digits may be typed, the asset's type says, unless they are given.
using AllowedPunctuation = std::vector<std::string>;
void DoRenameAssetWorkflow(const Transform *transform, std::shared_ptr<const TreeNode> assetNode,
                           std::string_view title, std::string_view assetPrefix = {},
                           std::function<void(const std::string &newName)> postRenameAction = {},
                           const AllowedPunctuation *allowedPunctuation = nullptr);
void DoDuplicateAssetWorkflow(const Transform *transform, std::shared_ptr<const TreeNode> assetNode,
                              std::string_view title, std::string_view assetPrefix = {},
                              std::function<void(const PexlarError &result)> postRenameAction = {},
                              const AllowedPunctuation *allowedPunctuation = nullptr);
// The filter for such a name: 0 for what may not be typed. Without a list everything may.
char32_t ValidateAssetName(std::string_view text, int32_t index, char32_t addedChar,
                           const AllowedPunctuation *allowedPunctuation);

}

}
