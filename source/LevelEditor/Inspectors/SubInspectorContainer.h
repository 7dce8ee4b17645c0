#pragma once

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"

namespace LevelEditor {

// Beside a dialog: shows an asset in its inspector. That is kept as long as the asset is the same.
class DialogAssetInspector final : public Component {
public:
    AbstractInspectorController *Init(const AbstractInspectorController &inspectorTemplate, DataAsset *assetToEdit,
                                      Transform *saveUndoMountOverride = nullptr,
                                      AbstractInspectorController *parentInspector = nullptr,
                                      const std::vector<Value> &extraInspectorParams = {});
    // The asset is gone, and its inspector with it.
    void Clear();
    void OnShowReleaseNotes();

    AbstractInspectorController *AssetInspector() const { return assetInspectorInstance.Get(); }
    DataAsset *CachedAssetToEdit() const { return cachedAssetToEdit.Get(); }
    // Where the dialog has room for the buttons that save and undo.
    Transform *SaveUndoMount() const { return saveUndoMount.Get(); }

    static void Describe(TypeDescription<DialogAssetInspector> type);

private:
    Ref<Transform> inspectorContainer;
    Ref<Transform> saveUndoMount;

    Ref<AbstractInspectorController> assetInspectorInstance;
    Ref<DataAsset> cachedAssetToEdit;
};

// Such a dialog that stands in its place all the time, for instance an editor within another one.
class SubInspectorContainer final : public Norvex::DesktopDialog {
public:
    using ButtonActions = std::vector<std::pair<std::string, Norvex::DialogSettings::Action>>;

    // None, and nothing is shown, where the type of the asset has no inspector.
    AbstractInspectorController *ShowAssetInspector(DataAsset &assetToEdit, const std::string &title,
                                                    const ButtonActions &buttonsActions = {},
                                                    bool showCloseButton = true, bool useDialogSaveUndoMount = true,
                                                    AbstractInspectorController *parentInspector = nullptr,
                                                    const std::vector<Value> &extraInspectorParams = {});

    // Hides it, and ends the inspector.
    void CloseInspector();
    AbstractInspectorController *AssetInspectorController() const;
    DataAsset *CurrentAsset() const;

    static void Describe(TypeDescription<SubInspectorContainer> type);

protected:
    void OnCreated() override;
    void Return() override;

private:
    // Then it is only hidden, and the inspector stays for the next time.
    bool deactivateOnClose = false;
};

}
