#include "LevelEditor/Inspectors/AbstractInspectorController.h"

#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"

#include <algorithm>

namespace LevelEditor {

using State = SaveUndoHelper::State;

void AbstractInspectorController::Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &) {
    assetToEdit = asset;
    editorConfig = config;
    ValidateAsset();
}
void AbstractInspectorController::InitializeWithParent(DataAsset *asset, PexlarConfig *config,
                                                       AbstractInspectorController *parent,
                                                       const std::vector<Value> &extraParams) {
    parentInspector = parent;
    Initialize(asset, config, extraParams);
}

void AbstractInspectorController::OnStart() {
    if (saveUndoMount) {
        Transform *const mount = SaveUndoMountOverride ? SaveUndoMountOverride.Get() : saveUndoMount.Get();
        saveUndoInstance = Instantiate(editorConfig->MainConfig()->uiSettings.saveUndoTemplate, mount);
        saveUndoInstance->Hide();
        if (saveUndoFirstSibling)
            saveUndoInstance->GetTransform()->SetAsFirstSibling();
        saveUndoInstance->RegisterSaveUndo({this, [this] { OnSave(); }}, {this, [this] { OnUndo(); }},
                                           {this, [this] { OnRedo(); }});
    }
    StartRoutine(WaitAndExecute(0.01f, {this, [this] { PostInit(); }}));
}

Routine AbstractInspectorController::WaitAndExecute(float waitTime, Action action) {
    co_await (waitTime > 0 ? WaitForSeconds(waitTime) : WaitForEndOfFrame());
    action();
}

bool AbstractInspectorController::AnySubInspectorDirty() const {
    return std::ranges::any_of(registeredSubInspectors, [](const auto &sub) { return sub && sub->Dirty(); });
}

AbstractInspectorController::Snapshot AbstractInspectorController::CurrentAssetState() const {
    return currentStackLevel < 0 ? nullptr : undoRedoStack[size_t(currentStackLevel)];
}

void AbstractInspectorController::PushUndoState(Snapshot state) {
    undoRedoStack.resize(size_t(currentStackLevel + 1));
    undoRedoStack.push_back(std::move(state));
    ++currentStackLevel;
}

void AbstractInspectorController::SetDirty() {
    if (DisableDirtying)
        return;
    if (undoRedoStack.size() >= MAX_UNDO_STACK) {
        editorConfig->ShowNotifyAutohide("Undo stack limit reached!");
        return;
    }
    PushUndoState(CloneAssetState(nullptr));
    if (saveUndoInstance)
        saveUndoInstance->SetState(State::Save | State::Undo);
    OnAssetDirty.Raise();
}

static bool IsCommandHeld() { return Input::IsHeld(KeyCode::LeftCommand) || Input::IsHeld(KeyCode::RightCommand); }

void AbstractInspectorController::OnUndo() {
    if (currentStackLevel > 0)
        GoTo(IsCommandHeld() ? 0 : currentStackLevel - 1);
}
void AbstractInspectorController::OnRedo() {
    const int32_t last = int32_t(undoRedoStack.size()) - 1;
    if (currentStackLevel < last)
        GoTo(IsCommandHeld() ? last : currentStackLevel + 1);
}
void AbstractInspectorController::GoTo(int32_t level) {
    currentStackLevel = level;
    RestoreState(undoRedoStack[size_t(level)]);
    SetSaveUndoEnabled(true);
    OnAssetUndoRedo.Raise();
}

void AbstractInspectorController::ResetUndoRedo(bool selfOnly) {
    if (currentStackLevel > 0) {
        undoRedoStack.resize(1);
        currentStackLevel = 0;
    }
    if (!selfOnly) {
        for (const auto &sub : registeredSubInspectors) {
            if (sub)
                sub->ResetUndoRedo();
        }
    }
    OnAssetUndoRedo.Raise();
}

void AbstractInspectorController::SetSaveUndoEnabled(bool enabled) {
    if (!saveUndoInstance)
        return;
    State state = State::All_Off;
    if (enabled && DirtySelf())
        state = State::Save | State::Undo;
    if (enabled && AnySubInspectorDirty())
        state = state | State::Save;
    if (enabled && currentStackLevel + 1 < int32_t(undoRedoStack.size()))
        state = state | State::Redo;
    saveUndoInstance->SetState(state);
}

bool AbstractInspectorController::OnSave() {
    const auto &hooks = editorConfig->MainConfig()->rpcDefs;
    const Value asset = ToValue(assetToEdit.Get());
    if (hooks.assetPreSaveRPC.IsValid())
        hooks.assetPreSaveRPC.ExecuteStatic({asset}).ShowNotification(*editorConfig, true);
    if (hooks.setAssetSearchLabelRPC.IsValid())
        hooks.setAssetSearchLabelRPC.ExecuteStatic({asset});
    if (const std::string problem = CommitAssetSave(); !problem.empty()) {
        editorConfig->ShowNotifyAutohide(problem, 3, Norvex::NotifySequence::None, Norvex::InfoType::Error);
        return false;
    }
    // What has been saved is the new bottom.
    undoRedoStack.clear();
    currentStackLevel = -1;
    PushUndoState(CloneAssetState(nullptr));
    OnAssetUndoRedo.Raise();
    bool areAllSaved = true;
    for (const auto &sub : registeredSubInspectors)
        areAllSaved = (!sub || sub->OnSave()) && areAllSaved;
    if (parentInspector)
        parentInspector->OnAnyChildAssetSaved();
    OnAssetSaved.Raise(*this);
    SetSaveUndoEnabled(!areAllSaved);
    return areAllSaved;
}

void AbstractInspectorController::OnAnyChildAssetSaved() {
    if (parentInspector)
        parentInspector->OnAnyChildAssetSaved();
}

void AbstractInspectorController::RegisterSubAssetInspector(AbstractInspectorController *subInspector) {
    if (!subInspector || std::ranges::find(registeredSubInspectors, subInspector) != registeredSubInspectors.end())
        return;
    registeredSubInspectors.push_back(subInspector);
    subInspector->parentInspector = this;
    subInspector->OnAssetDirty.Add({this, &AbstractInspectorController::OnSubInspectorDirty});
    subInspector->OnAssetUndoRedo.Add({this, &AbstractInspectorController::OnSubInspectorUndoRedo});
}
void AbstractInspectorController::UnRegisterAllSubAssetInspectors() {
    for (const auto &sub : registeredSubInspectors) {
        if (sub) {
            sub->OnAssetDirty.Clear();
            sub->OnAssetUndoRedo.Clear();
        }
    }
    registeredSubInspectors.clear();
}
void AbstractInspectorController::OnSubInspectorDirty() {
    SetSaveUndoEnabled(true);
    OnAssetDirty.Raise();
}
void AbstractInspectorController::OnSubInspectorUndoRedo() {
    SetSaveUndoEnabled(true);
    OnAssetUndoRedo.Raise();
}

void AbstractInspectorController::Describe(TypeDescription<AbstractInspectorController> type) {
    type.Base<Component>()
        .Fields<&AbstractInspectorController::releaseNotes, &AbstractInspectorController::assetToEdit,
                &AbstractInspectorController::saveUndoMount, &AbstractInspectorController::saveUndoFirstSibling>();
}
DESCRIBED_TYPE(AbstractInspectorController, "LevelEditor.AbstractInspectorController")

}
