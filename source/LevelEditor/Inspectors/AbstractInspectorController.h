#pragma once

#include "Engine/Assets/TextAsset.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/AssetFile.h"
#include "LevelEditor/Files/PexlarAssetPostprocessor.h"
#include "LevelEditor/Inspectors/SaveUndoHelper.h"

#include <optional>

namespace Norvex {
class PexlarDataTable;
}

namespace LevelEditor {

class EditedFile;
class PexlarHotKeyManager;

// The base class of all inspectors. An inspector edits a copy of an asset, with undo and redo. A save writes the
// asset's whole file, and updates the live assets.
//
// If Initialize gets the live asset, the inspector makes a copy of its own. If it gets another inspector's copy, both
// edit that one. Inspectors of the same type then share the undo history, too.
//
// A derived class calls BeginStates when it is set up, and SetDirty after each change.
//
// An inspector also saves those that are registered with it (RegisterSubAssetInspector), and is dirty as long as one of
// them is. The save clears their undo history and its own. The file's other inspectors can still undo, which counts as
// an unsaved change.
class AbstractInspectorController : public Component {
public:
    // A copy of the asset, or whatever else the inspector can restore.
    using Snapshot = std::shared_ptr<Object>;
    static constexpr size_t MAX_UNDO_STACK = 1000;

    AbstractInspectorController();
    ~AbstractInspectorController() override;

    virtual void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {});
    virtual void InitializeWithParent(DataAsset *asset, PexlarConfig *config, AbstractInspectorController *parent,
                                      const std::vector<Value> &extraParams = {});
    // Called when the asset has taken over what its file says now, or when another inspector has changed the asset.
    virtual void Refresh() {}

    virtual bool DirtySelf() const { return CurrentAssetState() != history->saved || history->hasLastingChange; }
    bool AnySubInspectorDirty() const;
    bool Dirty() const { return DirtySelf() || AnySubInspectorDirty(); }
    virtual bool InWorkflow() const { return false; }
    // Whether the edited asset is being played. Until the game ends, the asset isn't reloaded from its file. The user
    // can leave without being asked.
    virtual bool IsPlaying() const { return false; }
    Snapshot CurrentAssetState() const;

    // Whether the inspector edits this asset, which may be given as the live one or as a copy.
    bool IsEditing(const DataAsset *asset) const;
    // The path in the project; empty if the asset has no file.
    std::string assetPath() const;
    // Whether the file still contains the asset; false if the file is damaged.
    bool IsThere() const;
    // The main asset of the file, which may be the edited one.
    Ref<DataAsset> GetMainAsset() const;
    // The file of the edited asset, with copies of all assets in it. Null if the asset has no file.
    EditedFile *FileOfAsset() const;

    // Stores the present state as a change, unless DisableDirtying is set. While a value is being dragged, draggedPlace
    // names it: all its changes until the pointer is released are undone together.
    void SetDirty(const std::string &draggedPlace = {});
    // Adds the present state to the last change, so that both are undone together.
    void ExtendLastChange();
    // While a command key is held, these go to the very first or last state.
    void OnUndo();
    void OnRedo();
    // The index of the present state in States. GoTo restores the state at an index, for other inspectors whose undo
    // includes the changes made here.
    int32_t HistoryPlace() const { return history->place; }
    void GoTo(int32_t place);
    const std::vector<Snapshot> &States() const { return history->states; }
    // Notes an unsaved change that undo can't take back, such as a part that was added to the file or removed.
    void NoteLastingChange();
    // Forgets all states but the first, also in the sub-inspectors unless selfOnly is set.
    void ResetUndoRedo(bool selfOnly = false);
    bool SharesHistoryWith(const AbstractInspectorController &other) const { return history == other.history; }
    // Goes to an earlier state, as a new change that can be undone. This also works if the file has been saved since.
    void ReturnTo(const Snapshot &state);
    const Snapshot &SavedState() const { return history->saved; }
    // Goes back to the saved state when the user leaves without saving. Changes that undo can't take back stay until
    // the edited copy of the file is deleted.
    void GiveUp();

    // Whether the file can be reloaded without losing any unsaved work.
    bool MayReadAnew() const;
    // The inspector that has unsaved changes in another copy of the file; null if there is none. Until they are saved
    // or undone, nothing can be changed here, and a notice at the top leads to that inspector.
    AbstractInspectorController *ChangedElsewhere() const;
    bool MayChange() const;
    // Saves the file. If it can't be written, the user is told why, everything stays as it was, and false is returned.
    // If somebody else has changed the file, the user is asked which version stays, and his answer continues the save.
    virtual bool OnSave();
    virtual void OnAnyChildAssetSaved();
    void SetSaveUndoEnabled(bool enabled);

    void RegisterSubAssetInspector(AbstractInspectorController *subInspector);
    void UnRegisterAllSubAssetInspectors();
    bool IsChainedTo(const AbstractInspectorController &other) const;

    virtual void OnProjectTabSelect() {}
    virtual void OnProjectTabDeselect() {}
    virtual void OnShowReleaseNotes();
    // Opens the cell's text in the browser if it is a web address.
    void OnDataTableOpenURL(Norvex::PexlarDataTable &dataTable, int32_t rowIndex, int32_t columnIndex);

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
    // Raised when the file no longer contains the asset. Not raised by an inspector in a dialog of its own, which
    // closes then, or by one within another inspector, which hides.
    Signal<AbstractInspectorController> OnAssetGone;

    Ref<Norvex::TextAsset> releaseNotes;
    Ref<DataAsset> assetToEdit;
    Ref<PexlarConfig> editorConfig;
    Ref<SaveUndoHelper> saveUndoInstance;
    // The nearest hot-key manager at or above the inspector.
    Ref<PexlarHotKeyManager> hotKeyManager;
    // If set, the buttons for saving and undo are put here, not into saveUndoMount.
    Ref<Transform> SaveUndoMountOverride;
    // The row that notices cover, so that they need no space of their own. If null, they cover the row with the "Save"
    // button, which is disabled while they are shown.
    Ref<Transform> noticeMount;
    bool Locked = false;
    bool DisableDirtying = false;
    // Whether the surrounding inspector keeps this one's states within its own history, and undoes them.
    bool IsPartOfParent = false;

    static void Describe(TypeDescription<AbstractInspectorController> type);

protected:
    void OnStart() override;
    void OnLateUpdate() override;
    void OnDestroyed() override;
    virtual void PostInit() {}
    // Stores the first state for undo, unless another inspector that shares the history has already done so.
    void BeginStates();
    virtual Snapshot CloneAssetState(Object *stateObj) { return nullptr; }
    virtual void RestoreState(const Snapshot &state) {}
    // Copies the state's fields into the edited asset, which keeps its present name, even in an undo.
    void TakeContent(const Object &state);
    // Called after each change or undo in any inspector of the edited file, this one included.
    virtual void OnFileChanged() {}
    virtual void ValidateAsset() {}
    // Called before changes of this inspector are saved, whichever inspector of the file was asked to save.
    virtual void BeforeSave() {}
    virtual void AfterSave(bool isSaved) {}
    // Called after a save, for only one of the inspectors that show the asset, to report problems.
    virtual void TellFindings() {}
    bool CommitAssetSave();
    // Shows an inspector that is chained to this one, and hidden behind others.
    virtual void BringOut(AbstractInspectorController &inspector) {}
    // Called when the user has completed or cancelled a task, such as choosing a cell.
    void EndWorkflow() { OnWorkflowComplete.Raise(); }

    Ref<AbstractInspectorController> parentInspector;

private:
    struct History {
        std::vector<Snapshot> states;
        int32_t place = -1;
        // The state that was last loaded or saved. Undo and redo may no longer reach it.
        Snapshot saved;
        bool hasLastingChange = false;
        // The value that is being dragged, by the name that SetDirty got; empty if there is none.
        std::string dragged;
    };

    void PushUndoState(Snapshot state);
    void TellChange();
    void ShowChangesElsewhere();
    void ShowNotice(const std::string &text, bool leadsElsewhere);
    void GoToChangesElsewhere();
    static Routine LeadTo(Ref<AbstractInspectorController> other);
    // Makes the inspector visible if other inspectors on its page hide it.
    void ComeOut();
    void OnSubInspectorDirty();
    void OnSubInspectorUndoRedo();
    // Called when the file has been saved or reloaded. Clears the undo states, unless keepsUndo is set.
    void BeginHistory(bool keepsUndo = false);
    void AskWhichVersionStays(const std::string &needs);
    // The topmost canvas, on which routines are started: on an object in a hidden tab they would end.
    Component &Shown();
    void OnProjectChanged(const PexlarAssetPostprocessor::Paths &paths);
    // Takes over what others have written to the file, or closes the inspectors if it was deleted. Both wait until no
    // unsaved work would be lost.
    static Routine FollowFile(Ref<AbstractInspectorController> owner);
    void ReadAnew();
    void LeaveGoneAsset();

    Ref<Transform> saveUndoMount;
    bool saveUndoFirstSibling = false;
    // The parts that are disabled while the file can't be changed here. If empty, all parts are.
    std::vector<Ref<SceneObject>> editingParts;
    // True while the file has unsaved changes in another copy, so that nothing can be changed here.
    bool isResting = false;
    // The notice that another inspector has unsaved changes to the file, or that the asset is gone; null while none is
    // shown.
    Ref<SceneObject> notice;
    std::shared_ptr<History> history = std::make_shared<History>();
    std::vector<Ref<AbstractInspectorController>> registeredSubInspectors;
    // The copies of the file's assets; null if another inspector has made them.
    std::unique_ptr<EditedFile> ownFile;
    Routine followingFile;
    // True while the file has changed on disk, but isn't reloaded because unsaved work would be lost.
    bool isHeldBack = false;
    std::optional<AssetFile::Version> stayingVersion;
};

}
