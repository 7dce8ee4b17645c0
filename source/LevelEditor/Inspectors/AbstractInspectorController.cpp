#include "LevelEditor/Inspectors/AbstractInspectorController.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/Background.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/ContentSlips.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Inspectors/AssetDialogs.h"
#include "LevelEditor/Inspectors/InspectorKeys.h"
#include "LevelEditor/Inspectors/OpenInspectors.h"
#include "LevelEditor/Project/IProjectInspectorManager.h"
#include "LevelEditor/Workbench/Dialogs.h"
#include "LevelEditor/Workbench/PexlarHotKeyManager.h"
#include "MatchGame/Levels/LevelDefinition.h"

#include <algorithm>
#include <set>

namespace LevelEditor {

using Hostside::Input;
using State = SaveUndoHelper::State;

AbstractInspectorController::AbstractInspectorController() = default;
AbstractInspectorController::~AbstractInspectorController() = default;

void AbstractInspectorController::Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &) {
    OpenInspectors::Add(*this);
    editorConfig = config;
    assetToEdit = asset;
    ownFile.reset();
    const std::string path = PexlarAssetDatabase::GetAssetPath(asset);
    if (!path.empty() && !AssetStore::Current().EditedWith(*asset)) {
        ownFile = std::make_unique<EditedFile>(path);
        // Shows a copy of the asset for editing. A damaged file has no copies, so what was loaded from it earlier stays
        // in view.
        if (const Ref<DataAsset> copy = ownFile->CopyOf(*asset))
            assetToEdit = copy;
        AddOnce(PexlarAssetPostprocessor::PostProcessAllAssetsDelegate(),
                {this, &AbstractInspectorController::OnProjectChanged});
    }
    history = std::make_shared<History>();
    const EditedFile *const file = FileOfAsset();
    for (const auto &each : file ? OpenInspectors::Editing(*file) : std::vector<Ref<AbstractInspectorController>>()) {
        if (each != this && each->assetToEdit == assetToEdit && typeid(*each) == typeid(*this))
            history = each->history;
    }
    hotKeyManager = PexlarUtils::GetHotKeyManager(GetTransform());
    ValidateAsset();
}
void AbstractInspectorController::InitializeWithParent(DataAsset *asset, PexlarConfig *config,
                                                       AbstractInspectorController *parent,
                                                       const std::vector<Value> &extraParams) {
    parentInspector = parent;
    Initialize(asset, config, extraParams);
}

void AbstractInspectorController::OnStart() {
    Host()->GetOrAddComponent<InspectorKeys>();
    if (saveUndoMount) {
        Transform *const mount = SaveUndoMountOverride ? SaveUndoMountOverride.Get() : saveUndoMount.Get();
        saveUndoInstance = Instantiate(editorConfig->MainConfig()->uiSettings.saveUndoTemplate, mount);
        if (saveUndoFirstSibling)
            saveUndoInstance->GetTransform()->SetAsFirstSibling();
        saveUndoInstance->RegisterSaveUndo({this, [this] { OnSave(); }}, {this, [this] { OnUndo(); }},
                                           {this, [this] { OnRedo(); }});
        SetSaveUndoEnabled(true);
    }
    StartRoutine(WaitAndExecute(0.01f, {this, [this] { PostInit(); }}));
}

void AbstractInspectorController::OnLateUpdate() {
    if (Input::Touches().empty())
        history->dragged.clear();
    ShowChangesElsewhere();
}

void AbstractInspectorController::OnDestroyed() {
    // The notice may lie outside the inspector, in a row of the tab, so it has to be destroyed separately.
    Destroy(notice);
}

// --- Unsaved changes in other copies of the file ---

AbstractInspectorController *AbstractInspectorController::ChangedElsewhere() const {
    const EditedFile *const file = FileOfAsset();
    return file ? OpenInspectors::Changing(file->Path(), file) : nullptr;
}

void AbstractInspectorController::ShowChangesElsewhere() {
    // False in a hidden tab or a disabled part. Nothing can be edited there, so changes elsewhere needn't be shown.
    const bool isReached = CanvasGroup::AllowInteraction(*this);
    // A tool's inspector, which has no CurrentAssetState(), doesn't look for changes made elsewhere: the inspector of
    // the tool's settings does that.
    const AbstractInspectorController *const other = isReached && CurrentAssetState() ? ChangedElsewhere() : nullptr;
    // Once another inspector has saved its changes to the file, this one stays disabled until it has reloaded the file.
    if (isResting && !other && !followingFile.IsOver() && !isHeldBack)
        return;
    if (bool(other) != isResting) {
        isResting = other;
        std::vector<Ref<SceneObject>> parts = editingParts;
        if (parts.empty()) {
            for (const Transform *const child : GetTransform()->Children())
                parts.emplace_back(child->Host());
        }
        if (saveUndoInstance)
            parts.emplace_back(saveUndoInstance->GetTransform()->Parent()->Host());
        for (const Ref<SceneObject> &part : parts)
            part->GetOrAddComponent<CanvasGroup>()->SetInteractable(!isResting);
    }
    // A surrounding inspector already shows the notice for the whole file.
    const AbstractInspectorController *const around = OpenInspectors::Around(*this);
    if (around && around->CurrentAssetState() && around->FileOfAsset() == FileOfAsset())
        return;
    if (other)
        ShowNotice(OpenInspectors::PlaceOf(*other), true);
    else if (isReached && noticeMount && isHeldBack && assetToEdit && !IsThere() &&
             !PexlarAssetDatabase::IsDamaged(assetPath()))
        ShowNotice(assetToEdit->Name() + " is gone. This closes as soon as nothing would be lost", false);
    else
        Destroy(std::exchange(notice, nullptr));
}

void AbstractInspectorController::ShowNotice(const std::string &text, bool leadsElsewhere) {
    if (!notice) {
        Transform *const own = saveUndoInstance ? saveUndoInstance->GetTransform()->Parent()->Parent() : GetTransform();
        notice = Instantiate(ContentLoader::Current().Load<SceneObject>("pexlar/inspectors/Notice"),
                             noticeMount ? noticeMount.Get() : own);
        notice->GetComponentInChildren<Button>(true)->Clicked.Add(
            {this, &AbstractInspectorController::GoToChangesElsewhere});
    }
    notice->GetComponentInChildren<Label>(true)->SetText(text);
    notice->GetComponentInChildren<Button>(true)->Host()->SetActive(leadsElsewhere);
}

bool AbstractInspectorController::MayChange() const { return !isResting && CanvasGroup::AllowInteraction(*this); }

void AbstractInspectorController::GoToChangesElsewhere() {
    if (AbstractInspectorController *const other = ChangedElsewhere())
        Shown().StartRoutine(LeadTo(other));
}

Routine AbstractInspectorController::LeadTo(Ref<AbstractInspectorController> other) {
    // Closes the dialogs that would hide the other inspector. The user may decide to stay in one, to keep his changes.
    while (const Ref<Norvex::DesktopDialog> dialog = Norvex::DesktopDialog::Topmost()) {
        if (!other || other->GetTransform()->IsChildOf(dialog->GetTransform()))
            break;
        dialog->Dismiss();
        while (OpenInspectors::IsAsking())
            co_await NextFrame();
        // Until the frame ends, the inspectors of a closed dialog still exist, and would count as open.
        co_await NextFrame();
        if (dialog && dialog == Norvex::DesktopDialog::Topmost())
            co_return;
    }
    if (!other)
        co_return;
    other->editorConfig->ProjectInspectorMgr->SelectTabOf(*other);
    other->ComeOut();
}

void AbstractInspectorController::ComeOut() {
    if (!parentInspector)
        return;
    parentInspector->ComeOut();
    parentInspector->BringOut(*this);
}

// --- The asset ---

EditedFile *AbstractInspectorController::FileOfAsset() const {
    if (ownFile)
        return ownFile.get();
    return assetToEdit ? AssetStore::Current().EditedWith(*assetToEdit) : nullptr;
}

bool AbstractInspectorController::IsEditing(const DataAsset *asset) const {
    const EditedFile *const file = FileOfAsset();
    return asset && assetToEdit && (assetToEdit == asset || (file && file->CopyOf(*asset) == assetToEdit));
}

std::string AbstractInspectorController::assetPath() const {
    // FileOfAsset knows the current path, even if the file has been moved.
    const EditedFile *const file = FileOfAsset();
    if (file)
        return PexlarAssetDatabase::AssetPathToGUID(file->Path()).empty() ? "" : file->Path();
    return PexlarAssetDatabase::GetAssetPath(assetToEdit.Get());
}

bool AbstractInspectorController::IsThere() const {
    const std::string path = assetPath();
    return !path.empty() && !PexlarAssetDatabase::IsDamaged(path) &&
           std::ranges::any_of(PexlarAssetDatabase::LoadAllAssetsAtPath(path),
                               [this](const Ref<DataAsset> &asset) { return IsEditing(asset.Get()); });
}

Ref<DataAsset> AbstractInspectorController::GetMainAsset() const {
    if (const EditedFile *const file = FileOfAsset(); file && file->Main())
        return file->Main();
    return PexlarAssetDatabase::GetMainAsset(assetToEdit.Get());
}

Component &AbstractInspectorController::Shown() {
    Component *const canvas = PexlarUtils::TopmostCanvas(GetTransform());
    return canvas ? *canvas : *this;
}

void AbstractInspectorController::OnProjectChanged(const PexlarAssetPostprocessor::Paths &paths) {
    if (!ownFile || paths.size() < 3)
        return;
    const auto isAmong = [&](size_t kind) { return std::ranges::count(paths[kind], ownFile->Path()) > 0; };
    const bool hasNews = isAmong(0) || isAmong(2);
    // While this inspector saves the file, the save itself finds changes by others, so they are ignored here.
    if (hasNews && !ownFile->IsSaving())
        ownFile->SetOutdated();
    if ((hasNews || isAmong(1)) && followingFile.IsOver())
        followingFile = Shown().StartRoutine(FollowFile(this));
}

Routine AbstractInspectorController::FollowFile(Ref<AbstractInspectorController> owner) {
    // Whether the file has to be reloaded or has gone, and the inspector is still open. A closed inspector exists until
    // the frame ends, but has no parent.
    const auto isBehind = [&owner] {
        return owner && owner->GetTransform()->Parent() && owner->ownFile &&
               (owner->ownFile->IsOutdated() || owner->assetPath().empty());
    };
    // Changes that were just undone still count as unsaved, as the user may want to redo them. They don't count while
    // another copy of the file has changes, since they can't be redone then.
    bool hadChanges = false;
    const auto hasChanges = [&] {
        return std::ranges::any_of(OpenInspectors::Editing(*owner->ownFile), [hadChanges](const auto &each) {
            return each->DirtySelf() || (hadChanges && !each->ChangedElsewhere() &&
                                         each->HistoryPlace() + 1 < int32_t(each->States().size()));
        });
    };
    // Waits a frame, as the inspector may already be closing, or the file may come back: the workbench closes
    // inspectors of files that it deletes itself, and a deleted file may be restored at once.
    co_await NextFrame();
    bool isGone = false;
    while (isBehind()) {
        // Reports at once that the file is gone, since a dialog may hide the notice on the page. If several tabs show
        // the file, only one of them reports it.
        const bool wasGone = std::exchange(isGone, owner->assetPath().empty());
        if (isGone && !wasGone &&
            AssetStore::Current().FindEdited(*AssetStore::Below(owner->ownFile->Path())) == owner->ownFile.get())
            owner->editorConfig->ShowNotifyAutohide("The file of " + owner->GetMainAsset()->Name() + " is gone", 8,
                                                    Norvex::NotifySequence::None, Norvex::InfoType::Warning);
        hadChanges = hasChanges();
        if (owner->MayReadAnew() && !hadChanges)
            break;
        owner->isHeldBack = true;
        co_await NextFrame();
    }
    if (owner)
        owner->isHeldBack = false;
    if (!isBehind())
        co_return;
    if (!owner->assetPath().empty()) {
        owner->ReadAnew();
        co_return;
    }
    for (const Ref<AbstractInspectorController> &each : OpenInspectors::Editing(*owner->ownFile)) {
        if (each)
            each->LeaveGoneAsset();
    }
}

bool AbstractInspectorController::MayReadAnew() const {
    // Text that is still being typed isn't a change yet, but would be lost, too.
    const TextField *const typed = TextField::Focused();
    return std::ranges::none_of(OpenInspectors::Editing(*FileOfAsset()), [typed](const auto &each) {
        const auto *const work = dynamic_cast<const Norvex::IWorksUnseen *>(each.Get());
        // If the asset is gone, reloading the file closes the inspector with everything in it. That must wait while
        // tools within it are at work or have results, or inspectors within it have changes.
        const auto shown = each->Host()->template GetComponentsInChildren<AbstractInspectorController>(true);
        const auto tools = each->Host()->template GetComponentsInChildren<Norvex::IWorksUnseen>(true);
        const bool isMissed =
            !each->IsThere() &&
            (std::ranges::any_of(tools, [](const auto *tool) { return tool->IsAtWork() || tool->HasResults(); }) ||
             std::ranges::any_of(shown, &AbstractInspectorController::DirtySelf));
        return isMissed || each->DirtySelf() || each->IsPlaying() || each->InWorkflow() || (work && work->IsAtWork()) ||
               (typed && typed->GetTransform()->IsChildOf(each->GetTransform()));
    });
}

void AbstractInspectorController::ReadAnew() {
    EditedFile *const file = FileOfAsset();
    if (!file || assetPath().empty() || PexlarAssetDatabase::IsDamaged(file->Path()))
        return;
    std::vector<std::pair<Ref<AbstractInspectorController>, std::string>> editing;
    for (const Ref<AbstractInspectorController> &each : OpenInspectors::Editing(*file))
        editing.emplace_back(each, each->assetToEdit->Name());
    file->Revert();
    for (const auto &[each, name] : editing) {
        // The refresh of a surrounding inspector may have closed this one.
        if (!each)
            continue;
        if (!each->assetToEdit) {
            if (!OpenInspectors::Around(*each))
                editorConfig->ShowNotifyAutohide(name +
                                                     " is gone: somebody else has deleted it, or given it another name",
                                                 8, Norvex::NotifySequence::None, Norvex::InfoType::Warning);
            each->LeaveGoneAsset();
            continue;
        }
        each->history->hasLastingChange = false;
        each->Refresh();
        each->BeginHistory();
    }
}

void AbstractInspectorController::LeaveGoneAsset() {
    const AbstractInspectorController *const around = OpenInspectors::Around(*this);
    auto *const dialog = GetComponentInParent<Norvex::DesktopDialog>(true);
    const bool isOwnDialog = dialog && (!around || dialog->GetTransform()->IsChildOf(around->GetTransform()));
    if (isOwnDialog)
        dialog->Close();
    else if (around)
        Host()->SetActive(false);
    else
        OnAssetGone.Raise();
}

Routine AbstractInspectorController::WaitAndExecute(float waitTime, Action action) {
    co_await (waitTime > 0 ? WaitForSeconds(waitTime) : WaitForEndOfFrame());
    action();
}

bool AbstractInspectorController::AnySubInspectorDirty() const {
    return std::ranges::any_of(registeredSubInspectors, [](const auto &sub) { return sub && sub->Dirty(); });
}

AbstractInspectorController::Snapshot AbstractInspectorController::CurrentAssetState() const {
    return history->place < 0 ? nullptr : history->states[size_t(history->place)];
}

void AbstractInspectorController::TakeContent(const Object &state) {
    const std::string name = assetToEdit->Name();
    CopyContext context;
    context.Add(state, *assetToEdit);
    CopyFields(Instance::Of(*assetToEdit), Instance::Of(const_cast<Object &>(state)), context);
    assetToEdit->SetName(name);
}

void AbstractInspectorController::TellChange() {
    SetSaveUndoEnabled(true);
    const EditedFile *const file = FileOfAsset();
    for (const auto &each : file ? OpenInspectors::Editing(*file) : std::vector<Ref<AbstractInspectorController>>()) {
        if (each != this && each->history == history) {
            each->Refresh();
            each->OnSubInspectorUndoRedo();
        }
        each->OnFileChanged();
    }
}

void AbstractInspectorController::BeginStates() {
    if (history->states.empty())
        PushUndoState(CloneAssetState(nullptr));
}

void AbstractInspectorController::PushUndoState(Snapshot state) {
    history->states.resize(size_t(history->place + 1));
    history->states.push_back(std::move(state));
    if (++history->place == 0)
        history->saved = CurrentAssetState();
}

void AbstractInspectorController::SetDirty(const std::string &draggedPlace) {
    if (DisableDirtying)
        return;
    if (!draggedPlace.empty() && draggedPlace == history->dragged) {
        ExtendLastChange();
        return TellChange();
    }
    if (history->states.size() >= MAX_UNDO_STACK) {
        editorConfig->ShowNotifyAutohide("Undo stack limit reached!");
        // The undo stack is full, so this change can't be undone. It still has to be saved.
        return NoteLastingChange();
    }
    PushUndoState(CloneAssetState(nullptr));
    history->dragged = draggedPlace;
    TellChange();
    OnAssetDirty.Raise();
}

void AbstractInspectorController::ExtendLastChange() {
    if (history->place > 0)
        history->states[size_t(history->place)] = CloneAssetState(nullptr);
}

static bool IsCommandHeld() { return Input::IsHeld(KeyCode::LeftCommand) || Input::IsHeld(KeyCode::RightCommand); }

void AbstractInspectorController::OnUndo() {
    if (history->place > 0 && MayChange())
        GoTo(IsCommandHeld() ? 0 : history->place - 1);
}
void AbstractInspectorController::OnRedo() {
    const int32_t last = int32_t(history->states.size()) - 1;
    if (history->place < last && MayChange())
        GoTo(IsCommandHeld() ? last : history->place + 1);
}
void AbstractInspectorController::GoTo(int32_t place) {
    history->place = place;
    history->dragged.clear();
    RestoreState(CurrentAssetState());
    TellChange();
    OnAssetUndoRedo.Raise();
}

void AbstractInspectorController::NoteLastingChange() {
    history->hasLastingChange = true;
    TellChange();
}

void AbstractInspectorController::ReturnTo(const Snapshot &state) {
    if (state == CurrentAssetState())
        return;
    PushUndoState(state);
    GoTo(history->place);
}

void AbstractInspectorController::GiveUp() {
    ReturnTo(history->saved);
    history->hasLastingChange = false;
}

void AbstractInspectorController::ResetUndoRedo(bool selfOnly) {
    history->hasLastingChange = false;
    if (history->place > 0) {
        history->states.resize(1);
        history->place = 0;
        history->dragged.clear();
    }
    history->saved = CurrentAssetState();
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
    if (enabled && Dirty())
        state = State::Save;
    if (enabled && history->place > 0)
        state = state | State::Undo;
    if (enabled && history->place + 1 < int32_t(history->states.size()))
        state = state | State::Redo;
    saveUndoInstance->SetState(state);
}

bool AbstractInspectorController::OnSave() {
    const EditedFile *const file = FileOfAsset();
    std::vector<Ref<AbstractInspectorController>> editing =
        file ? OpenInspectors::Editing(*file) : std::vector{Ref(this)};
    // If nothing has changed here, nothing is written: there may be changes in another copy, or the file may be gone.
    if (std::ranges::none_of(editing, [](const auto &each) { return each->DirtySelf(); }))
        editing.clear();
    std::vector<Ref<AbstractInspectorController>> saved = editing;
    std::erase_if(saved, [this](const auto &each) { return each != this && !each->Dirty(); });
    const auto &hooks = editorConfig->MainConfig()->rpcDefs;
    std::set<const DataAsset *> told;
    for (const auto &each : saved) {
        each->BeforeSave();
        // Two inspectors may show different parts of one asset, for which the hooks are called only once.
        const Value asset = ToValue(each->assetToEdit.Get());
        const bool isNews = told.insert(each->assetToEdit.Get()).second;
        if (isNews && hooks.assetPreSaveRPC.IsValid())
            hooks.assetPreSaveRPC.ExecuteStatic({asset}).ShowNotification(*editorConfig, true);
        if (isNews && hooks.setAssetSearchLabelRPC.IsValid())
            hooks.setAssetSearchLabelRPC.ExecuteStatic({asset});
    }
    // Puts this inspector and its sub-inspectors first: they clear their undo history before other inspectors that
    // share it are updated.
    std::ranges::stable_partition(editing, [this](const auto &each) { return each->IsChainedTo(*this); });
    const bool isSaved = editing.empty() || CommitAssetSave();
    for (const auto &each : isSaved ? editing : std::vector<Ref<AbstractInspectorController>>()) {
        each->history->hasLastingChange = false;
        each->BeginHistory(!each->IsChainedTo(*this));
    }
    for (const auto &each : saved) {
        if (isSaved)
            each->OnAssetUndoRedo.Raise();
        each->AfterSave(isSaved);
        if (isSaved && told.erase(each->assetToEdit.Get()) > 0)
            each->TellFindings();
    }
    if (!isSaved)
        return false;
    for (const auto &each : saved) {
        if (each->parentInspector)
            each->parentInspector->OnAnyChildAssetSaved();
        each->OnAssetSaved.Raise(*each);
    }
    // Chained inspectors may edit other files, which are saved now.
    bool areAllSaved = true;
    for (const auto &sub : registeredSubInspectors)
        areAllSaved = (!sub || !sub->Dirty() || sub->OnSave()) && areAllSaved;
    SetSaveUndoEnabled(true);
    return areAllSaved;
}

bool AbstractInspectorController::IsChainedTo(const AbstractInspectorController &other) const {
    return this == &other || (parentInspector && parentInspector->IsChainedTo(other));
}

void AbstractInspectorController::BeginHistory(bool keepsUndo) {
    if (!keepsUndo)
        history->place = -1;
    // If the user is still dragging a value, his next change begins a new undo step.
    history->dragged.clear();
    if (history->place < 0)
        PushUndoState(CloneAssetState(nullptr));
    else
        history->states[size_t(history->place)] = CloneAssetState(nullptr);
    history->saved = CurrentAssetState();
    SetSaveUndoEnabled(true);
}

// Saved files that haven't been checked for slips yet. The paths begin below the content folder.
static constinit ProcessWide<std::set<std::string>> savedFiles;

// Adds probable mistakes in the file's levels, as FindDoubts reports them. Call this only on the main thread.
static void AddDoubts(const std::string &file, std::vector<std::string> &slips) {
    for (const AssetLoader::Part &part : AssetStore::Current().Load(file)) {
        const auto *const level = dynamic_cast<const MatchGame::AbstractLevelDefinition *>(part.asset.Get());
        if (!level)
            continue;
        try {
            for (const MatchGame::LevelDoubt &doubt : level->FindDoubts())
                slips.push_back(file + ": " + doubt.text);
        } catch (const Error &) {
            // The error is ignored here, as the user sees it when he tries to play the level.
        }
    }
}

// Reports slips in the files that were just saved. Files that were saved in the same frame are checked together.
static Routine TellSlips(PexlarConfig &config) {
    co_await NextFrame();
    const std::set<std::string> saved = std::exchange(savedFiles.Get(), {});
    if (saved.empty())
        co_return;
    std::future<std::vector<std::string>> search = InBackground([saved] { return FindContentSlips(saved); });
    co_await WaitUntil([&] { return search.wait_for(std::chrono::seconds(0)) != std::future_status::timeout; });
    std::vector<std::string> slips;
    try {
        slips = search.get();
    } catch (const std::exception &) {
        // Ignores a failed search for slips, as when another file is deleted while it is being read: the next save of
        // these files checks them again.
    }
    for (const std::string &file : saved)
        AddDoubts(file, slips);
    // Keeps only slips about the saved files. A slip about an id that two files share names both, so the saved file may
    // come second.
    std::erase_if(slips, [&](const std::string &slip) {
        return std::ranges::none_of(saved, [&](const std::string &file) {
            return slip.starts_with(file + ":") || Contains(slip, " " + file + " ");
        });
    });
    constexpr size_t mostShown = 5;
    if (slips.size() > mostShown) {
        const size_t others = slips.size() - mostShown;
        slips.resize(mostShown);
        slips.push_back(Format("and {0} more", others));
    }
    for (const std::string &slip : slips)
        config.ShowNotifyAutohide(slip, 8, Norvex::NotifySequence::None, Norvex::InfoType::Warning);
}

bool AbstractInspectorController::CommitAssetSave() {
    EditedFile *const file = FileOfAsset();
    if (!file)
        return true;
    // Rebuilds the project's trees only if the file was missing, or if assets in it were added, removed or renamed.
    IProjectInspectorManager *const trees = editorConfig->ProjectInspectorMgr.Get();
    const bool isNew = PexlarAssetDatabase::AssetPathToGUID(file->Path()).empty();
    if (trees)
        trees->DisableHierarchyReload();
    const AssetFile::Outcome outcome = file->Save(stayingVersion);
    if (trees)
        trees->EnableHierarchyReload(isNew || outcome.hasOtherParts);
    if (outcome.isContested || !outcome.needs.empty()) {
        AskWhichVersionStays(outcome.needs);
        return false;
    }
    if (!outcome.problem.empty()) {
        editorConfig->ShowNotifyAutohide(outcome.problem, 8, Norvex::NotifySequence::None, Norvex::InfoType::Error);
        return false;
    }
    // The routine runs on the canvas, so the user is told even if he has left the inspector.
    Canvas *const canvas = PexlarUtils::TopmostCanvas(GetTransform());
    if (outcome.hasWritten && FindContentSlips && canvas) {
        savedFiles.Get().insert(file->Path().substr(file->Path().find('/') + 1));
        canvas->StartRoutine(TellSlips(*editorConfig));
    }
    return true;
}

void AbstractInspectorController::AskWhichVersionStays(const std::string &needs) {
    const auto keepMine = [this] {
        stayingVersion = AssetFile::Version::Mine;
        OnSave();
        stayingVersion.reset();
        return true;
    };
    const auto takeTheirs = [this] {
        EditedFile *const file = FileOfAsset();
        const std::string problem = file ? file->Save(AssetFile::Version::Theirs).problem : "";
        // If others have deleted the file, it stays deleted. The user's version now lies in the trash, so his changes
        // no longer count as unsaved.
        if (file && problem.empty() && assetPath().empty()) {
            for (const Ref<AbstractInspectorController> &each : OpenInspectors::Editing(*file))
                each->ResetUndoRedo(true);
        }
        // Reloading may close this inspector, so it waits until the dialog that calls this function has closed.
        if (problem.empty())
            Shown().StartRoutine(WaitAndExecute(0, {this, [this] { ReadAnew(); }}));
        else
            editorConfig->ShowNotifyAutohide(problem, 8, Norvex::NotifySequence::None, Norvex::InfoType::Error);
        return true;
    };
    const std::string mine = "Keep mine", theirs = "Take theirs", cancel(Norvex::DialogSettings::BUTTON_CANCEL);
    Norvex::DialogSettings settings;
    settings.title = "Which version stays?";
    settings.message =
        FileOfAsset()->Path() +
        " has been changed elsewhere since you opened it.\nThe version that gives way goes to the trash." + needs;
    settings.actions = {{mine, {this, keepMine}}, {theirs, {this, takeTheirs}}, {cancel, {}}};
    settings.focusButton = cancel;
    settings.keyboardButtonNameMapping = {{KeyCode::Escape, cancel}};
    settings.canvas = PexlarUtils::TopmostCanvas(GetTransform());
    OpenInspectors::ShowQuestion(settings);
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

// --- Web addresses ---

void AbstractInspectorController::OnShowReleaseNotes() {
    if (const AssetTypeInfo *const type = editorConfig->MainConfig()->GetAssetTypeInfo(assetToEdit.Get()))
        PexlarUtils::ShowReleaseNotes(type);
}

void AbstractInspectorController::OnDataTableOpenURL(Norvex::PexlarDataTable &dataTable, int32_t rowIndex,
                                                     int32_t columnIndex) {
    if (rowIndex < 0 || rowIndex >= dataTable.ItemsCount())
        return;
    const auto &fields = (*dataTable.DataSource())[rowIndex]->fields;
    if (columnIndex < 0 || size_t(columnIndex) >= fields.size())
        return;
    const std::string text = fields[size_t(columnIndex)]->ToString();
    if (text.find("http") != std::string::npos)
        Device::OpenAddress(text);
}

void AbstractInspectorController::Describe(TypeDescription<AbstractInspectorController> type) {
    type.Base<Component>()
        .Fields<&AbstractInspectorController::releaseNotes, &AbstractInspectorController::assetToEdit,
                &AbstractInspectorController::saveUndoMount, &AbstractInspectorController::saveUndoFirstSibling,
                &AbstractInspectorController::editingParts>();
}
DESCRIBED_TYPE(AbstractInspectorController, "LevelEditor.AbstractInspectorController")

}
