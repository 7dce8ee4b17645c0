#pragma once

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

namespace LevelEditor {

// A component of dialogs that shows an asset in its inspector. The inspector is kept until another asset is shown.
class DialogAssetInspector final : public Component {
public:
    AbstractInspectorController *Init(const AbstractInspectorController &inspectorTemplate, DataAsset *assetToEdit,
                                      Transform *saveUndoMountOverride = nullptr,
                                      AbstractInspectorController *parentInspector = nullptr,
                                      const std::vector<Value> &extraInspectorParams = {});
    // Forgets the asset, and destroys its inspector.
    void Clear();
    void OnShowReleaseNotes();

    AbstractInspectorController *AssetInspector() const { return assetInspectorInstance.Get(); }
    DataAsset *CachedAssetToEdit() const { return cachedAssetToEdit.Get(); }
    // The part of the dialog that holds the buttons for saving and undo.
    Transform *SaveUndoMount() const { return saveUndoMount.Get(); }

    static void Describe(TypeDescription<DialogAssetInspector> type);

private:
    Ref<Transform> inspectorContainer;
    Ref<Transform> saveUndoMount;

    Ref<AbstractInspectorController> assetInspectorInstance;
    Ref<DataAsset> cachedAssetToEdit;
};

// Shows an asset's inspector in a panel at a fixed place on a page, for instance an editor within another one.
class SubInspectorContainer final : public Norvex::DesktopDialog {
public:
    using ButtonActions = std::vector<std::pair<std::string, Norvex::DialogSettings::Action>>;

    // Returns null, and shows nothing, if there is no inspector for the asset.
    AbstractInspectorController *ShowAssetInspector(DataAsset &assetToEdit, const std::string &title,
                                                    const ButtonActions &buttonsActions = {},
                                                    bool showCloseButton = true, bool useDialogSaveUndoMount = true,
                                                    AbstractInspectorController *parentInspector = nullptr,
                                                    const std::vector<Value> &extraInspectorParams = {});

    // Hides the panel, and destroys the inspector.
    void CloseInspector();
    AbstractInspectorController *AssetInspectorController() const;
    DataAsset *CurrentAsset() const;
    void ShowAgain() override;

    static void Describe(TypeDescription<SubInspectorContainer> type);

protected:
    void OnCreated() override;
    void Return() override;

private:
    // If true, closing only hides the panel, and the inspector stays for the next time. Its work goes on.
    bool deactivateOnClose = false;
    Norvex::WorkplaceHider hider;
};

}
