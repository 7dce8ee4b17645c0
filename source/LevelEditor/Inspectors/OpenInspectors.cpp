/*
 * Keeps a list of the open inspectors for the whole process, and settles what becomes of their
 * unsaved changes before they are closed. Leave finds the changes that would be lost and has Ask
 * put one question at a time. After each answer it runs again with that inspector among the
 * decided ones, until there is nothing left to ask. Then it undoes what was refused and lets the
 * caller go on. Questions go to the outermost inspector of a chain, as that one saves those within
 * it.
 */
#include "LevelEditor/Inspectors/OpenInspectors.h"

#include "Engine/UI/Desktop/DesktopDialog.h"
#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Project/IProjectInspectorManager.h"
#include "LevelEditor/Workbench/Dialogs.h"

#include <algorithm>

namespace LevelEditor::OpenInspectors {

using Norvex::DesktopDialog;
using Norvex::DialogSettings;
using Norvex::IWorksUnseen;

// Inspectors aren't taken out when they close. Their references turn null, so code that walks the
// list has to check each one.
static constinit ProcessWide<std::vector<Ref<AbstractInspectorController>>> opened;
static constinit ProcessWide<Ref<DesktopDialog>> question;

void Add(AbstractInspectorController &inspector) {
    std::vector<Ref<AbstractInspectorController>> &all = opened.Get();
    std::erase(all, nullptr);
    if (std::ranges::count(all, &inspector) == 0)
        all.emplace_back(&inspector);
}

// The search starts at the parent, as the inspector would otherwise find itself.
AbstractInspectorController *Around(const AbstractInspectorController &inspector) {
    const Transform *const above = inspector.GetTransform()->Parent();
    return above ? above->GetComponentInParent<AbstractInspectorController>(true) : nullptr;
}

// The inspector that saves this one, and asks about its changes.
static AbstractInspectorController *RootOf(AbstractInspectorController &inspector) {
    // Climbs while each inspector is chained to the one around it. If C is chained to B, but B
    // isn't chained to A around it, the root of C is B.
    AbstractInspectorController *const around = Around(inspector);
    return around && inspector.IsChainedTo(*around) ? RootOf(*around) : &inspector;
}

Inspectors All(const Component *place) {
    Inspectors all = opened.Get();
    // Inspectors whose asset is gone have nothing to save.
    std::erase_if(all, [place](const auto &each) {
        // The null check has to come first, as the other tests use the inspector.
        return !each || !each->assetToEdit || (place && !each->GetTransform()->IsChildOf(place->GetTransform())) ||
               RootOf(*each) != each;
    });
    // The partition is stable, so both groups keep the order in which the inspectors were added.
    std::ranges::stable_partition(
        all, [](const auto &each) { return each->template GetComponentInParent<DesktopDialog>(true); });
    return all;
}

Inspectors Editing(const EditedFile &file) {
    Inspectors editing = opened.Get();
    // Inspectors within others stay in, unlike in All. Files are compared by address, so another
    // EditedFile with the same path doesn't match.
    std::erase_if(editing,
                  [&](const auto &each) { return !each || !each->assetToEdit || each->FileOfAsset() != &file; });
    return editing;
}

// Doesn't stop at the first match, because changes in the caller's own copies may come later in
// the list and make the answer null.
AbstractInspectorController *Changing(const std::string &path, const EditedFile *own) {
    AbstractInspectorController *found = nullptr;
    for (const Ref<AbstractInspectorController> &each : opened.Get()) {
        const EditedFile *const file = each && each->assetToEdit && each->DirtySelf() ? each->FileOfAsset() : nullptr;
        if (file && file == own)
            return nullptr;
        if (file && file->Path() == path)
            found = each.Get();
    }
    return found;
}

// The inspector must edit a file, as those returned by Changing do.
std::string PlaceOf(const AbstractInspectorController &changing) {
    return changing.FileOfAsset()->Path() + " has unsaved changes in " +
           changing.editorConfig->ProjectInspectorMgr->TabOf(changing);
}

bool IsAtWork(const AbstractInspectorController &inspector, bool isClosing) {
    // Work counts as lost if it is running, may not be left, and isn't of the kind that may end
    // with its tab while the tab is closing.
    const auto isLost = [isClosing](const IWorksUnseen *work) {
        return work->IsAtWork() && !work->MayBeLeft() && !(isClosing && work->MayEndWithItsTab());
    };
    return inspector.InWorkflow() ||
           std::ranges::any_of(inspector.Host()->GetComponentsInChildren<IWorksUnseen>(true), isLost);
}

bool TellWork(const AbstractInspectorController &inspector, bool isClosing) {
    if (!IsAtWork(inspector, isClosing))
        return false;
    inspector.editorConfig->ShowNotifyAutohide(inspector.assetToEdit->Name() + " isn't done yet");
    return true;
}

// Returns the inspectors that can save this one's changes. There are several if the asset is open in several places.
static Inspectors PlacesOf(const AbstractInspectorController &inspector) {
    Inspectors places;
    for (const Ref<AbstractInspectorController> &each : opened.Get()) {
        // The same root may be entered twice if two inspectors within it share the history. This
        // does no harm, as the callers only test whether a place is among others.
        if (each && each->SharesHistoryWith(inspector))
            places.emplace_back(RootOf(*each));
    }
    return places;
}

// The result refers to the given list, which must therefore outlive it.
static auto IsAmong(const Inspectors &places) {
    return [&places](const auto &each) { return std::ranges::count(places, each) > 0; };
}

void Leave(const Inspectors &place, Action goOn, Action stay, bool isClosing, Inspectors decided) {
    Inspectors lost = opened.Get();
    // A change is lost only if all places that can save it are being left. If an asset is open in
    // tabs 1 and 2 and only tab 1 closes, tab 2 still has the change.
    std::erase_if(lost, [&](const auto &each) {
        return !each || !each->assetToEdit || !each->DirtySelf() ||
               !std::ranges::all_of(PlacesOf(*each), IsAmong(place));
    });
    // A root is asked about if at least one of its lost changes has no decided place yet. If A and
    // B show the same asset and A has been answered, B isn't asked about it again.
    const auto isToAsk = [&](const auto &root) {
        return std::ranges::any_of(lost, [&](const auto &each) {
            return RootOf(*each) == root && std::ranges::none_of(PlacesOf(*each), IsAmong(decided));
        });
    };
    // Work in progress is looked for before any question, so that the user doesn't decide about
    // changes only to learn that the place can't be left.
    auto next = std::ranges::find_if(place, [&](const auto &each) { return each && IsAtWork(*each, isClosing); });
    if (next == place.end())
        next = std::ranges::find_if(place, isToAsk);
    // The lost changes are collected anew in each call, so those saved in the meantime are no
    // longer among them.
    if (next == place.end()) {
        // Undoes the changes that the user doesn't want to save. Otherwise the page behind a closed dialog might still
        // show them.
        for (const Ref<AbstractInspectorController> &each : lost) {
            if (each)
                each->GiveUp();
        }
        return goOn();
    }
    (*next)->editorConfig->ProjectInspectorMgr->SelectTabOf(**next);
    if (TellWork(**next, isClosing))
        return stay();
    Inspectors answered = decided;
    answered.push_back(*next);
    // The callback holds copies of the lists, since it runs after this call has returned. Ask gets
    // the earlier decisions without this inspector, whose own changes would otherwise be taken for
    // refused ones and left out of the save.
    Ask(**next, [=] { Leave(place, goOn, stay, isClosing, answered); }, stay, decided);
}

void ShowQuestion(const DialogSettings &settings) { question.Get() = PexlarUtils::ShowDialog(settings); }
bool IsAsking() { return question.Get() && question.Get()->IsShown(); }
// Returns true if no question is open, as there is nothing to press then.
bool Answer(std::string_view button) { return !IsAsking() || question.Get()->Press(button); }

// Brings back the changes that the user doesn't want to save, once the file has been saved without them. If the save
// asks a question, waits for the answer, since "Keep mine" saves again.
static Routine
BringBack(std::vector<std::pair<Ref<AbstractInspectorController>, AbstractInspectorController::Snapshot>> refused) {
    while (IsAsking())
        co_await NextFrame();
    // An inspector or its asset may have gone during the wait.
    for (const auto &[each, state] : refused) {
        if (each && each->assetToEdit)
            each->ReturnTo(state);
    }
}

void Ask(AbstractInspectorController &inspector, Action goOn, Action stay, const Inspectors &decided) {
    const auto save = [edited = Ref(&inspector), decided] {
        // A save writes the whole file. So changes that the user has refused to save are undone for the moment, and
        // come back after the save.
        std::vector<std::pair<Ref<AbstractInspectorController>, AbstractInspectorController::Snapshot>> refused;
        const EditedFile *const file = edited ? edited->FileOfAsset() : nullptr;
        for (const Ref<AbstractInspectorController> &each : file ? Editing(*file) : Inspectors()) {
            // Saved inspectors are no longer dirty, so one that was decided about and still has
            // changes is one whose changes were refused.
            if (each->DirtySelf() && std::ranges::any_of(PlacesOf(*each), IsAmong(decided))) {
                // The state is kept before the inspector returns to the saved one, or there would
                // be nothing to bring back.
                refused.emplace_back(each, each->CurrentAssetState());
                each->ReturnTo(each->SavedState());
            }
        }
        // An inspector that is gone or has no changes left counts as saved, so the user isn't held
        // up.
        const bool isSaved = !edited || !edited->Dirty() || edited->OnSave();
        // Runs on the canvas and not on the inspector, which goOn may close while the routine
        // still waits. This also happens after a failed save, so the refused changes aren't
        // dropped then.
        if (!refused.empty())
            PexlarUtils::TopmostCanvas(edited->GetTransform())->StartRoutine(BringBack(std::move(refused)));
        return isSaved;
    };
    // Makes a button's action from a function that tells whether to go on. "Save" goes on only if
    // the save succeeded, "Don't save" goes on in any case, and cancelling leads to stay.
    const auto answer = [=](const Delegate<bool()> &mayGoOn) {
        return DialogSettings::Action([=] {
            // The question counts as answered from here on, as the callbacks may ask the next one.
            question.Get() = nullptr;
            (mayGoOn() ? goOn : stay)();
            return true;
        });
    };
    const std::string yes = "Save", cancel(DialogSettings::BUTTON_CANCEL);
    DialogSettings settings;
    settings.title = "Unsaved changes";
    const Ref<DataAsset> asset = inspector.assetToEdit, main = inspector.GetMainAsset();
    // An inspector within another page doesn't show what kind of file it edits, so the question names the kind.
    const AssetTypeInfo *const type =
        Around(inspector) ? inspector.editorConfig->MainConfig()->GetAssetTypeInfo(asset.Get()) : nullptr;
    const std::string name =
        (type ? "the settings of the " + ToLower(type->DisplayName()) + " " : std::string()) + asset->Name();
    // An asset that is part of a larger one can't be saved alone, so the message also names the
    // main asset.
    settings.message = "Do you want to save what you have changed in " + name + "?" +
                       (!main || main == asset ? "" : "\nAll of " + main->Name() + " is saved with it.");
    settings.canvas = PexlarUtils::TopmostCanvas(inspector.GetTransform());
    settings.icon = inspector.editorConfig->MainConfig()->uiSettings.warningIcon;
    settings.focusButton = yes;
    settings.actions = {
        {yes, answer(save)}, {"Don't save", answer([] { return true; })}, {cancel, answer([] { return false; })}};
    settings.keyboardButtonNameMapping = {{KeyCode::Return, yes}, {KeyCode::Escape, cancel}};
    ShowQuestion(settings);
}

}
