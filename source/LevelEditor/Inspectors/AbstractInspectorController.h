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

// The base of all inspectors: what edits one asset, remembers its states for undo and redo, and saves it. Those of
// sub-assets are chained to that of their asset, which then saves them too, and is dirty as long as one of them is.
//
// What is edited is a copy, beside copies of all other assets in its file; the live ones follow with the save. An
// inspector that gets such a copy shares it with the one that made it. Whichever of them is asked to save, the file is
// saved as a whole.
//
// The history belongs to the copy: inspectors of one type share it wherever they show that, and an undo in one shows in
// all. A derived one calls BeginStates when it begins, and SetDirty after each change. A save begins the history of the
// inspector that was asked to anew, with those chained to it. The others of the file keep theirs, and know which state
// the file has.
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
    // The asset has taken over what its file says now, or another inspector has changed it.
    virtual void Refresh() {}

    virtual bool DirtySelf() const { return CurrentAssetState() != history->saved || history->hasLastingChange; }
    bool AnySubInspectorDirty() const;
    bool Dirty() const { return DirtySelf() || AnySubInspectorDirty(); }
    virtual bool InWorkflow() const { return false; }
    // What is edited is being played, and stays as it is until the end. Whoever leaves isn't asked about it.
    virtual bool IsPlaying() const { return false; }
    Snapshot CurrentAssetState() const;

    // Whether it edits this asset, be it given as the live one or as a copy.
    bool IsEditing(const DataAsset *asset) const;
    // In the project; empty for an asset that no file has.
    std::string assetPath() const;
    // Its file still has it, as far as that can be read.
    bool IsThere() const;
    // Of the file: the one that is edited, if that is it.
    Ref<DataAsset> GetMainAsset() const;
    // The copies that the asset is one of; none where no file has it.
    EditedFile *FileOfAsset() const;

    // Takes down the present state as a change, unless DisableDirtying is set. Where the place of a value is given that
    // can be dragged, all its changes are one until the pointer is released.
    void SetDirty(const std::string &draggedPlace = {});
    // The last change goes on, as while something is dragged: both are undone together.
    void ExtendLastChange();
    // With a command key: to the very first or last state.
    void OnUndo();
    void OnRedo();
    // Among the states, from 0 on. Whoever has taken its history into his own goes there.
    int32_t HistoryPlace() const { return history->place; }
    void GoTo(int32_t place);
    const std::vector<Snapshot> &States() const { return history->states; }
    // No undo takes it back, and it is still to be saved: such as a part of the file that is new, or gone.
    void NoteLastingChange();
    // Forgets all states but the first.
    void ResetUndoRedo(bool selfOnly = false);
    bool SharesHistoryWith(const AbstractInspectorController &other) const { return history == other.history; }
    // Goes to a former state, as a change that can be undone. The file may have been saved since.
    void ReturnTo(const Snapshot &state);
    const Snapshot &SavedState() const { return history->saved; }
    // Goes back to what the file has. Lasting changes go with the place that the user leaves.
    void GiveUp();

    // The copies take over what others have written as soon as nobody loses anything by it.
    bool MayReadAnew() const;
    // The inspector that has unsaved changes in another copy of the file. Until they are saved or undone, nothing can
    // be changed here, and a line at the top leads there.
    AbstractInspectorController *ChangedElsewhere() const;
    bool MayChange() const;
    // False, and the user has been told why, when it couldn't be written. Then everything stays as it was. Where
    // somebody else has changed the file, he is asked which version stays, and the save goes on with his answer.
    virtual bool OnSave();
    virtual void OnAnyChildAssetSaved();
    void SetSaveUndoEnabled(bool enabled);

    void RegisterSubAssetInspector(AbstractInspectorController *subInspector);
    void UnRegisterAllSubAssetInspectors();
    bool IsChainedTo(const AbstractInspectorController &other) const;

    virtual void OnProjectTabSelect() {}
    virtual void OnProjectTabDeselect() {}
    virtual void OnShowReleaseNotes();
    // Opens what stands in the cell, if that is an address.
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
    // Its file no longer has the asset. A dialog closes by itself.
    Signal<AbstractInspectorController> OnAssetGone;

    Ref<Norvex::TextAsset> releaseNotes;
    Ref<DataAsset> assetToEdit;
    Ref<PexlarConfig> editorConfig;
    Ref<SaveUndoHelper> saveUndoInstance;
    // The nearest one at or above the inspector.
    Ref<PexlarHotKeyManager> hotKeyManager;
    // Takes the place of the mount from the template.
    Ref<Transform> SaveUndoMountOverride;
    // The row that its notices cover, so that nothing moves. Without one, that of its "Save", as long as this is off.
    Ref<Transform> noticeMount;
    bool Locked = false;
    bool DisableDirtying = false;
    // The one around it has its steps among its own, and undoes them.
    bool IsPartOfParent = false;

    static void Describe(TypeDescription<AbstractInspectorController> type);

protected:
    void OnStart() override;
    void OnLateUpdate() override;
    void OnDestroyed() override;
    virtual void PostInit() {}
    // With the first one, unless others show the copy already.
    void BeginStates();
    virtual Snapshot CloneAssetState(Object *stateObj) { return nullptr; }
    virtual void RestoreState(const Snapshot &state) {}
    // Writes all of it into the edited asset but the name, which is no part of the states.
    void TakeContent(const Object &state);
    // Here, or in another inspector of the same copies.
    virtual void OnFileChanged() {}
    virtual void ValidateAsset() {}
    // Its file is about to be saved with what has changed here, whoever was asked to.
    virtual void BeforeSave() {}
    virtual void AfterSave(bool isSaved) {}
    // Called after a save for one of the inspectors that show the asset.
    virtual void TellFindings() {}
    bool CommitAssetSave();
    // Shows one that is chained to this, where others have taken its place.
    virtual void BringOut(AbstractInspectorController &inspector) {}
    // What the user has been asked to do is done, or given up.
    void EndWorkflow() { OnWorkflowComplete.Raise(); }

    Ref<AbstractInspectorController> parentInspector;

private:
    struct History {
        std::vector<Snapshot> states;
        int32_t place = -1;
        // What the file has. It may have left the states.
        Snapshot saved;
        bool hasLastingChange = false;
        // What the last change has been made to since the pointer was pressed.
        std::string dragged;
    };

    void PushUndoState(Snapshot state);
    void TellChange();
    void ShowChangesElsewhere();
    void ShowNotice(const std::string &text, bool leadsElsewhere);
    void GoToChangesElsewhere();
    static Routine LeadTo(Ref<AbstractInspectorController> other);
    // From behind others within its page.
    void ComeOut();
    void OnSubInspectorDirty();
    void OnSubInspectorUndoRedo();
    // The file has the present state.
    void BeginHistory(bool keepsUndo = false);
    void AskWhichVersionStays(const std::string &needs);
    // Objects in a tab behind another one are off, and their routines end.
    Component &Shown();
    void OnProjectChanged(const PexlarAssetPostprocessor::Paths &paths);
    // Takes over what others have written, or closes what they have deleted, as soon as nobody loses anything by it.
    static Routine FollowFile(Ref<AbstractInspectorController> owner);
    void ReadAnew();
    void LeaveGoneAsset();

    Ref<Transform> saveUndoMount;
    bool saveUndoFirstSibling = false;
    // What changes its file. Without any, everything does.
    std::vector<Ref<SceneObject>> editingParts;
    // As long as its file has unsaved changes elsewhere.
    bool isResting = false;
    // Says where these are, or why it is still open.
    Ref<SceneObject> notice;
    std::shared_ptr<History> history = std::make_shared<History>();
    std::vector<Ref<AbstractInspectorController>> registeredSubInspectors;
    // Unless another inspector has made the copies.
    std::unique_ptr<EditedFile> ownFile;
    Routine followingFile;
    // That waits until nobody loses anything by it.
    bool isHeldBack = false;
    std::optional<AssetFile::Version> stayingVersion;
};

}
