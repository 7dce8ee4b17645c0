#pragma once

#include "Engine/Assets/TextAsset.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Inspectors/SaveUndoHelper.h"

namespace LevelEditor {

// The base of all inspectors: what edits one asset, remembers its states for undo and redo, and saves it. Those of
// sub-assets are chained to that of their asset, which then saves them too, and is dirty as long as one of them is.
//
// A derived one pushes the first state when it begins, and calls SetDirty after each change. The bottom of the history
// is the asset as its file has it.
class AbstractInspectorController : public Component {
public:
    // A copy of the asset, or whatever else the inspector can restore.
    using Snapshot = std::shared_ptr<Object>;
    static constexpr size_t MAX_UNDO_STACK = 1000;

    virtual void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {});
    virtual void InitializeWithParent(DataAsset *asset, PexlarConfig *config, AbstractInspectorController *parent,
                                      const std::vector<Value> &extraParams = {});
    virtual void Refresh() {}

    virtual bool DirtySelf() const { return currentStackLevel > 0; }
    bool AnySubInspectorDirty() const;
    bool Dirty() const { return DirtySelf() || AnySubInspectorDirty(); }
    virtual bool InWorkflow() const { return false; }
    Snapshot CurrentAssetState() const;

    // Takes down the present state as a change, unless DisableDirtying is set.
    void SetDirty();
    void PushUndoState(Snapshot state);
    // With a command key: to the very first or last state.
    void OnUndo();
    void OnRedo();
    // Forgets all states but the first.
    void ResetUndoRedo(bool selfOnly = false);

    // False, and the user has been told why, when it couldn't be written. Then everything stays as it was.
    virtual bool OnSave();
    virtual void OnAnyChildAssetSaved();
    void SetSaveUndoEnabled(bool enabled);

    void RegisterSubAssetInspector(AbstractInspectorController *subInspector);
    void UnRegisterAllSubAssetInspectors();

    virtual void OnProjectTabSelect() {}
    virtual void OnProjectTabDeselect() {}
    virtual void OnShowReleaseNotes() {}

    // Calls the action a little later: after the time, or at the end of the frame for 0 seconds.
    Routine WaitAndExecute(float waitTime, Action action);
    template <typename T, typename F>
    Routine WaitAndExecute(float waitTime, F action, T argument) {
        return WaitAndExecute(
            waitTime, Action([action = std::move(action), argument = std::move(argument)] { action(argument); }));
    }

    Signal<AbstractInspectorController, AbstractInspectorController &> OnAssetSaved;
    Signal<AbstractInspectorController> OnAssetDirty;
    Signal<AbstractInspectorController> OnAssetUndoRedo;
    Signal<AbstractInspectorController> OnWorkflowComplete;

    Ref<Norvex::TextAsset> releaseNotes;
    Ref<DataAsset> assetToEdit;
    Ref<PexlarConfig> editorConfig;
    Ref<SaveUndoHelper> saveUndoInstance;
    // Takes the place of the mount from the template.
    Ref<Transform> SaveUndoMountOverride;
    bool Locked = false;
    bool DisableDirtying = false;

    static void Describe(TypeDescription<AbstractInspectorController> type);

protected:
    void OnStart() override;
    virtual void PostInit() {}
    virtual Snapshot CloneAssetState(Object *stateObj) { return nullptr; }
    virtual void RestoreState(const Snapshot &state) {}
    virtual void ValidateAsset() {}
    // Writes the asset. What went wrong comes back as text for the user.
    virtual std::string CommitAssetSave() = 0;

    Ref<AbstractInspectorController> parentInspector;

private:
    void OnSubInspectorDirty();
    void OnSubInspectorUndoRedo();
    void GoTo(int32_t level);

    Ref<Transform> saveUndoMount;
    bool saveUndoFirstSibling = false;
    std::vector<Snapshot> undoRedoStack;
    int32_t currentStackLevel = -1;
    std::vector<Ref<AbstractInspectorController>> registeredSubInspectors;
};

}
