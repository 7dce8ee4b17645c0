/*
 * Puts an inspector for one asset at a time into a dialog, and keeps it for as long as the same
 * asset is asked for. SubInspectorContainer finds a template for the asset, shows itself, and
 * leaves the rest to the DialogAssetInspector on the same object, which it needs to have. That one
 * owns the instance and remembers its asset; the two are set and cleared together.
 */
#include "LevelEditor/Inspectors/SubInspectorContainer.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"
#include "LevelEditor/Workbench/SceneTree.h"

namespace LevelEditor {

void DialogAssetInspector::Describe(TypeDescription<DialogAssetInspector> type) {
    type.Base<Component>()
        .Fields<&DialogAssetInspector::inspectorContainer, &DialogAssetInspector::saveUndoMount>()
        .Methods<&DialogAssetInspector::OnShowReleaseNotes>();
}
DESCRIBED_TYPE(DialogAssetInspector, "LevelEditor.DialogAssetInspector")

AbstractInspectorController *DialogAssetInspector::Init(const AbstractInspectorController &inspectorTemplate,
                                                        DataAsset *assetToEdit, Transform *saveUndoMountOverride,
                                                        AbstractInspectorController *parentInspector,
                                                        const std::vector<Value> &extraInspectorParams) {
    // The same asset only gets a refresh. The template, mount, parent and extra parameters of this
    // call are then ignored; to apply new ones, call Clear first.
    if (assetInspectorInstance && cachedAssetToEdit == assetToEdit) {
        assetInspectorInstance->Refresh();
        return assetInspectorInstance.Get();
    }
    Clear();
    // Clear empties only inspectorContainer, so what an earlier inspector left in the mount has to
    // be removed separately.
    if (saveUndoMountOverride)
        PexlarUtils::DestroyChildrenImmediate(*saveUndoMountOverride);
    cachedAssetToEdit = assetToEdit;
    assetInspectorInstance = Instantiate(&inspectorTemplate, inspectorContainer.Get());
    // Set before the initialization, so that the inspector already knows its mount while it builds
    // itself.
    assetInspectorInstance->SaveUndoMountOverride = saveUndoMountOverride;
    assetInspectorInstance->InitializeWithParent(assetToEdit, PexlarConfig::Instance(), parentInspector,
                                                 extraInspectorParams);
    return assetInspectorInstance.Get();
}

// Can be called repeatedly: without an instance, the container's children are left alone.
void DialogAssetInspector::Clear() {
    if (assetInspectorInstance)
        PexlarUtils::DestroyChildrenImmediate(*inspectorContainer);
    assetInspectorInstance = nullptr;
    cachedAssetToEdit = nullptr;
}

void DialogAssetInspector::OnShowReleaseNotes() {
    if (assetInspectorInstance)
        assetInspectorInstance->OnShowReleaseNotes();
}

void SubInspectorContainer::Describe(TypeDescription<SubInspectorContainer> type) {
    type.Base<DesktopDialog>().Fields<&SubInspectorContainer::deactivateOnClose>();
}
DESCRIBED_TYPE(SubInspectorContainer, "LevelEditor.SubInspectorContainer")

void SubInspectorContainer::OnCreated() {
    DesktopDialog::OnCreated();
    SetModal(false);
}

AbstractInspectorController *SubInspectorContainer::AssetInspectorController() const {
    return GetComponent<DialogAssetInspector>()->AssetInspector();
}

// Unlike Return, this destroys the inspector whatever deactivateOnClose says, so the next
// ShowAssetInspector builds a new one.
void SubInspectorContainer::CloseInspector() {
    GetComponent<DialogAssetInspector>()->Clear();
    Host()->SetActive(false);
}

DataAsset *SubInspectorContainer::CurrentAsset() const {
    return GetComponent<DialogAssetInspector>()->CachedAssetToEdit();
}

AbstractInspectorController *SubInspectorContainer::ShowAssetInspector(DataAsset &assetToEdit, const std::string &title,
                                                                       const ButtonActions &buttonsActions,
                                                                       bool showCloseButton,
                                                                       bool useDialogSaveUndoMount,
                                                                       AbstractInspectorController *parentInspector,
                                                                       const std::vector<Value> &extraInspectorParams) {
    // Looked up before anything is changed, so that a missing inspector leaves the panel and its
    // current asset as they were.
    const AbstractInspectorController *const model = PexlarUtils::FindInspector(assetToEdit);
    if (!model)
        return nullptr;
    hider.Show(*Host());
    Norvex::DialogSettings settings;
    settings.title = title;
    settings.message.clear();
    settings.actions = buttonsActions;
    settings.focusButton = Norvex::DialogSettings::BUTTON_OK;
    settings.showCloseButton = showCloseButton;
    Show(settings);
    auto *inspector = GetComponent<DialogAssetInspector>();
    return inspector->Init(*model, &assetToEdit, useDialogSaveUndoMount ? inspector->SaveUndoMount() : nullptr,
                           parentInspector, extraInspectorParams);
}

void SubInspectorContainer::ShowAgain() {
    hider.Show(*Host());
    DesktopDialog::ShowAgain();
}

// With deactivateOnClose, the inspector and its asset stay cached. Showing the same asset again
// then ends in the refresh at the start of Init.
void SubInspectorContainer::Return() {
    if (deactivateOnClose)
        hider.Hide(*Host());
    else
        DesktopDialog::Return();
}

}
