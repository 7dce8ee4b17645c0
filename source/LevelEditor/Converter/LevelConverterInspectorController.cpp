/*
 * Lists the level files of the configured folders and converts the selected ones in a coroutine
 * that works across frames. StartConversion checks the output folder, locks the controls and
 * starts ConvertAll, which takes one level at a time from the list's selection and lets ConvertOne
 * choose a built-in step or a function of the game. Steps hand back a PexlarError; a failed one is
 * logged and the run goes on. Locked ties the parts together: while it is set, the list isn't
 * reloaded, a second start is refused and a stop request is accepted.
 */
#include "LevelEditor/Converter/LevelConverterInspectorController.h"

#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Selectable.h"
#include "LevelEditor/Configuration/GameBeside.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Generators/GeneratedFolder.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"

namespace LevelEditor {

using Converter = LevelConverterInspectorController;
using ConvertType = LevelConverterDefinition::ConvertType;
using Norvex::InfoType;

// --- The levels ---

void Converter::Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams) {
    AbstractInspectorController::Initialize(asset, config, extraParams);
    settingsInspector->InitializeWithParent(assetToEdit.Get(), config, this);
    RegisterSubAssetInspector(settingsInspector.Get());
    levelConverterConfig = config->GetConfig<PexlarConfigLevelConverter>();
    // Edits and undo can change the input folders, so both lead back to LoadLevels through
    // Refresh.
    OnAssetDirty.Add(Delegate(this, &Converter::Refresh));
    OnAssetUndoRedo.Add(Delegate(this, &Converter::Refresh));
    levelListView->restoreCachedSelection = true;
    SetLocked(false);
    CollectMappers();
    LoadLevels();
}

void Converter::OnDestroyed() {
    // The run may belong to the workbench's object, which outlives this one. It has to be stopped
    // here, because ConvertAll goes on using this object's members after each frame.
    run.Stop();
    AbstractInspectorController::OnDestroyed();
}

// Only the settings need saving, and their own inspector does that.
bool Converter::OnSave() { return settingsInspector->OnSave(); }

// Null if the inspected asset is no LevelConverterDefinition. LoadLevels and StartConversion check
// for that; the steps of a run rely on the check that StartConversion has made.
LevelConverterDefinition *Converter::converterSettings() const {
    return dynamic_cast<LevelConverterDefinition *>(settingsInspector->assetToEdit.Get());
}

void Converter::Refresh() {
    // ConvertAll finds its next level through the list's selection, so the items mustn't be
    // replaced during a run. A change made meanwhile shows up at the first refresh after it.
    if (!Locked)
        LoadLevels();
}

// The files of the folder, and then those of the folders within it.
static void ListFiles(const std::string &folder, const std::string &ignored, std::vector<std::string> &paths,
                      std::set<std::string> &known) {
    // Folders found on the way are appended and visited later, so all files of one depth come
    // before deeper ones. The loop uses an index because push_back can move the vector's elements.
    std::vector<std::string> folders{folder};
    for (size_t i = 0; i < folders.size(); ++i) {
        const auto listing = FileMemory::List(PexlarUtils::PlaceOf(folders[i]).string());
        if (!listing)
            continue;
        for (const FileMemory::Folder::Entry &entry : listing->entries) {
            const std::string path = folders[i] + "/" + entry.name;
            // The tests search the whole path, not only its ending, so a folder's name can match
            // too. The ignored text must come in lower case, as it is compared with the lowered
            // path. The insertion into known comes last, so only accepted files are recorded: a
            // file that two input folders reach is listed once, and one ignored under the first
            // folder can still be listed through the second.
            const auto has = [&path](std::string_view part) { return path.find(part) != std::string::npos; };
            if (entry.kind == FileMemory::Folder::Kind::Folder)
                folders.push_back(path);
            else if (entry.kind == FileMemory::Folder::Kind::File && !has(".meta") && (has(".asset") || has(".json")) &&
                     (ignored.empty() || ToLower(path).find(ignored) == std::string::npos) && known.insert(path).second)
                paths.push_back(path);
        }
    }
}

// Takes the file name without folder and extension: "levels/lv12.asset" gives "lv12".
static std::string LevelNameOf(const std::string &path) { return std::filesystem::path(path).stem().string(); }

void Converter::LoadLevels() {
    const LevelConverterDefinition *const settings = converterSettings();
    // Without settings or a known asset type no folder is searched, so paths stays empty and a
    // list shown before is cleared.
    const AssetTypeInfo *const type =
        settings ? editorConfig->MainConfig()->GetAssetTypeInfo(settings->hostsideLevelDefinitionTypeName) : nullptr;
    std::vector<std::string> paths;
    std::set<std::string> known;
    for (const IgnorableEnablableItemInfo &folder :
         type ? settings->inputLevelDirectories : std::vector<IgnorableEnablableItemInfo>()) {
        bool hasMacro = false;
        if (folder.enabled && !folder.itemId.empty())
            ListFiles(TrimEnd(PexlarUtils::ExpandPath(folder.itemId, hasMacro, settings), "/"),
                      ToLower(folder.ignorePattern), paths, known);
    }
    // Only the names are compared, not the folders. The sort is stable, so levels of the same name
    // keep the order in which their folders were searched.
    std::ranges::stable_sort(paths, [](const std::string &a, const std::string &b) {
        return PexlarUtils::LevelNameComparer(LevelNameOf(a), LevelNameOf(b)) < 0;
    });
    // An unchanged list of levels keeps its selection.
    if (paths == listedLevels)
        return;
    listedLevels = std::move(paths);
    const auto items = std::make_shared<Norvex::IconList>();
    items->BeginUpdate();
    // The loop body can use type unchecked: paths are only collected if there is a type, so
    // without one this list is empty.
    for (const std::string &path : listedLevels) {
        // The path goes along as the item's data. ConvertAll reads it back as a std::string, so
        // the two types must stay the same.
        const auto item = std::make_shared<Norvex::IconListItem>(LevelNameOf(path), type->icon.Get(), path);
        item->iconColor = Norvex::DesktopStyle::ColorNamed("dimText");
        items->Add(item);
    }
    items->EndUpdate();
    levelListView->SetOriginalItems(items);
}

// Start and stop elements get opposite states, so a run can be started or stopped, but not both at
// once. InWorkflow reports the same flag.
void Converter::SetLocked(bool is) {
    Locked = is;
    levelListView->SetLocked(is);
    if (settingsGroup)
        settingsGroup->SetInteractable(!is);
    for (const Ref<Selectable> &element : startElements)
        element->SetInteractable(!is);
    for (const Ref<Selectable> &element : stopElements)
        element->SetInteractable(is);
}

// --- Conversion run ---

void Converter::StartConversion() {
    LevelConverterDefinition *const settings = converterSettings();
    if (Locked || !settings)
        return;
    bool hasMacro = false;
    // Trailing slashes are cut, so "out/" becomes "out". A path of slashes alone becomes empty and
    // is refused below.
    const std::string outputFolder =
        TrimEnd(PexlarUtils::ExpandPath(settings->outputDirectory, hasMacro, settings, true), "/");
    if (levelListView->ItemsCount() == 0 || outputFolder.empty()) {
        editorConfig->ShowNotifyAutohide("No input items OR output directory not set!");
        return;
    }
    const std::optional<std::filesystem::path> place = PexlarUtils::PlaceToWrite(outputFolder);
    std::error_code error;
    // A folder that already exists is no error here, so repeated runs can use the same one.
    if (place)
        create_directories(*place, error);
    if (!place || error) {
        // The error code is only set if there was a place to create. If it is clear, the place
        // itself was missing, and the message names the folder instead.
        editorConfig->ShowNotifyAutohide(
            "Can't create output directory: " +
            (error ? error.message() : outputFolder + " lies neither in the content nor in your downloads"));
        return;
    }
    // The settings may have been edited since Initialize, so the mappings are read anew for each
    // run.
    CollectMappers();
    // Locks before the coroutine starts, so a second click finds Locked set and returns at the
    // top.
    SetLocked(true);
    if (levelListView->SelectedIndex() < 0)
        levelListView->SetSelectedIndex(0);
    // Comes after the default selection, so that the cached selection isn't empty when nothing was
    // selected.
    levelListView->CacheSelection();
    settings->Initialize();
    // Runs on the workbench's object, since hiding this tab ends the tab's own routines.
    GameBeside *const workbench = editorConfig->configInjector.Get();
    const Routine newRun = ConvertAll(outputFolder);
    // Whichever object runs the routine, its handle is kept in run, which OnDestroyed needs to
    // stop it.
    run = workbench ? workbench->StartRoutine(newRun) : StartRoutine(newRun);
}

// Only raises a flag, and only during a run. ConvertAll looks at it between levels, so a level in
// progress is finished first.
void Converter::StopConversion() { stopConversion = stopConversion || Locked; }

void Converter::LogFailure(const std::string &what, const PexlarError &result) {
    // Only text is printed as the reason. With other data the line ends after the colon.
    consoleLogger->NewLine(what + ": " + (result.data.IsText() ? std::string(result.data.AsText()) : ""), nullptr,
                           InfoType::Error);
}

// A problem in saving is logged and doesn't prevent the refresh. The frame at the end lets the log
// be drawn.
Routine Converter::SaveAndRefresh() {
    for (const std::string &problem : PexlarAssetDatabase::SaveAssets())
        consoleLogger->NewLine(problem, nullptr, InfoType::Error);
    PexlarAssetDatabase::Refresh();
    co_await NextFrame();
}

// Takes the folder by value: the coroutine goes on after StartConversion has returned, when a
// reference to its local string would dangle.
Routine Converter::ConvertAll(std::string outputFolder) {
    consoleLogger->NewLineTS("Start processing.. ");
    co_await NextFrame();
    // Kept in an optional so that it can be ended at a chosen point, before the controls are
    // unlocked, and not just when the coroutine ends.
    std::optional<GeneratedFolder::QuietProject> quiet(std::in_place);
    convertedFiles.clear();
    stopConversion = false;
    // A copy, so that the first step, the levels and the last step use the same name although
    // frames pass between them.
    const std::string conversion = converterSettings()->convertType;

    // A failure here is only logged; the levels are converted nevertheless.
    if (const PexlarError result = PreProcessOp(conversion); !result.NoError()) {
        LogFailure("Error pre processing " + conversion, result);
        co_await NextFrame();
    }
    bool hasEnded = levelListView->SelectedIndex() < 0;
    while (!hasEnded && !stopConversion) {
        const std::string inputPath = levelListView->SelectedItem()->DataAs<std::string>();
        try {
            const PexlarError result = ConvertOne(conversion, inputPath, outputFolder);
            // Cleared once the first level has returned, whether it succeeded or not, so that
            // later levels see that they aren't the first.
            converterSettings()->initialLevelProcessing = false;
            if (!result.NoError())
                LogFailure("Error converting " + inputPath, result);
        } catch (const std::exception &error) {
            consoleLogger->NewLine(error.what(), nullptr, InfoType::Error);
            // An exception ends the loop for the remaining levels, unlike a returned error. The
            // closing steps below still run, so that finished levels are saved.
            break;
        }
        if (!converterSettings()->cycleAll)
            break;
        // GetNextIdx also sets hasEnded, which ends the loop. Otherwise the new selection carries
        // the position, as the next round reads its path from the selected item.
        const int next = levelListView->GetNextIdx(hasEnded);
        if (!hasEnded) {
            levelListView->SetSelectedIndex(next);
            levelListView->ScrollTo(next);
            // Gives the list time to draw, and the user a chance to stop, before the next level
            // blocks the frame.
            co_await NextFrame();
        }
    }
    quiet->TellChanges();
    // A stopped run skips the closing steps. With _ConvertLegacyJsonToHostside, the levels
    // preprocessed so far are therefore not passed on to the batch conversion.
    if (stopConversion) {
        consoleLogger->NewLineTS("Stopped conversion!");
        quiet.reset();
        SetLocked(false);
        co_return;
    }

    consoleLogger->NewLine("Starting post-process..");
    co_await NextFrame();
    // Saves what the levels have changed before PostProcessOp works on it. That step can change
    // assets as well, so there is another save after it.
    co_await SaveAndRefresh();
    co_await SaveAndRefresh();
    if (const PexlarError result = PostProcessOp(conversion); !result.NoError()) {
        LogFailure("Post process error", result);
        co_await NextFrame();
    }
    consoleLogger->NewLineTS("Save/Refresh assets..");
    co_await NextFrame();
    co_await SaveAndRefresh();
    quiet.reset();
    consoleLogger->NewLineTS("Completed Save/Refresh..");
    co_await NextFrame();
    // Of the conversions, only this one gets its written files' metadata fixed, and only after
    // quiet has ended.
    if (conversion == ConvertType::_LevelBlockMapping) {
        co_await NextFrame();
        UpdateMetaFiles();
    }
    // Unlocking comes last, since from here on Refresh may reload the list and a new run may clear
    // convertedFiles.
    SetLocked(false);
}

// --- Conversion steps ---

static PexlarError Sound() { return {PexlarError::ErrorContext::LevelConversion}; }
static PexlarError Failed(std::string_view message) {
    PexlarError result = Sound();
    result.SetException(message);
    return result;
}
// Turns a step's answer into text for the log. No answer, an empty one or one that can't become
// text all read as "Done".
static std::string AnswerOf(const PexlarError &result) {
    const std::string text = result.data.IsNull() ? "" : TryConvert<std::string>(result.data).value_or("");
    return text.empty() ? "Done" : text;
}
static bool IsBuiltIn(std::string_view conversion) {
    return conversion == ConvertType::_LevelBlockMapping || conversion == ConvertType::_SetSearchMetaData ||
           conversion == ConvertType::_ConvertLegacyJsonToHostside;
}

PexlarError Converter::PreProcessOp(const std::string &conversion) {
    return IsBuiltIn(conversion) ? Sound() : ProcessLevelsCustomPreOp(conversion);
}

PexlarError Converter::ConvertOne(const std::string &conversion, const std::string &inputPath,
                                  const std::string &outputFolder) {
    // The list may be older than the folder's content. A file deleted since then fails alone, and
    // the other levels go on.
    if (!exists(PexlarUtils::PlaceOf(inputPath)))
        return Failed("Input file not found: " + inputPath);
    if (conversion == ConvertType::_SetSearchMetaData)
        return SetSearchMetaData(inputPath);
    if (conversion == ConvertType::_ConvertLegacyJsonToHostside)
        return PreprocessLegacyLevels(inputPath, outputFolder);
    // The two other built-in names are handled above, so any name but the block mapping must be
    // the game's.
    if (conversion != ConvertType::_LevelBlockMapping)
        return ProcessLevelsCustom(conversion, inputPath, outputFolder);
    // MapLevelBlocks reports through its parameter, so the result starts without an error and
    // stays so unless a problem is written to it.
    PexlarError result = Sound();
    MapLevelBlocks(inputPath, outputFolder, result);
    return result;
}

PexlarError Converter::PostProcessOp(const std::string &conversion) {
    // Must be tested before IsBuiltIn, which is true for this conversion too and would skip its
    // batch step.
    if (conversion == ConvertType::_ConvertLegacyJsonToHostside)
        return BatchConvertLegacyLevels();
    return IsBuiltIn(conversion) ? Sound() : ProcessLevelsCustomPostOp(conversion);
}

PexlarError Converter::CallStep(const std::string &conversion, std::string_view ending, std::string_view message) {
    const PexlarFuncRPC *const known = levelConverterConfig ? levelConverterConfig->FindRPC(conversion) : nullptr;
    // An unlisted name is no error here, as ProcessLevelsCustom reports it for the level itself.
    if (!known)
        return Sound();
    // Works on a copy, so the configuration's entry keeps its name for the levels. Only the
    // function name changes: conversion "FixGoals" with the ending "PreOp" calls "FixGoalsPreOp"
    // of the same class.
    PexlarFuncRPC step = *known;
    step.funcName = conversion + std::string(ending);
    PexlarError result = step.ExecuteStatic({ToValue(consoleLogger.Get())}, {}, true);
    if (result.NoError())
        consoleLogger->NewLine(Format(message, conversion, AnswerOf(result)));
    return result;
}
PexlarError Converter::ProcessLevelsCustomPreOp(const std::string &conversion) {
    return CallStep(conversion, "PreOp", "Started {0}: {1}");
}
PexlarError Converter::ProcessLevelsCustomPostOp(const std::string &conversion) {
    return CallStep(conversion, "PostOp", "Completed {0}: {1}");
}

PexlarError Converter::ProcessLevelsCustom(const std::string &conversion, const std::string &inputPath,
                                           const std::string &outputFolder) {
    const PexlarFuncRPC *const known = levelConverterConfig ? levelConverterConfig->FindRPC(conversion) : nullptr;
    // Here a missing function is an error, since the level would otherwise seem converted.
    if (!known)
        return Failed("RPC not found: " + conversion);
    PexlarError result = known->ExecuteStatic({inputPath, outputFolder, ToValue(converterSettings())});
    if (result.NoError())
        consoleLogger->NewLine(Format("Processed {0}:\t{1}\t{2}", inputPath, LevelNameOf(inputPath), AnswerOf(result)));
    return result;
}

PexlarError Converter::PreprocessLegacyLevels(const std::string &inputPath, const std::string &outputFolder) {
    // Without a configuration an empty PexlarFuncRPC stands in, so one validity check covers both
    // a missing configuration and an unset function.
    const PexlarFuncRPC convert =
        levelConverterConfig ? levelConverterConfig->builtInRPCs.preprocessLegacyLevelRPC : PexlarFuncRPC();
    if (!convert.IsValid())
        return Failed("The project has no function that converts old levels");
    PexlarError result =
        convert.ExecuteStatic({inputPath, outputFolder, Value::Box(converterSettings()->convertJsonOptions)});
    if (result.NoError())
        consoleLogger->NewLine("Preprocessed " + inputPath + "...");
    return result;
}
// Called from PostProcessOp, thus after the preprocessed levels have been saved and the project
// refreshed.
PexlarError Converter::BatchConvertLegacyLevels() {
    const PexlarFuncRPC convert =
        levelConverterConfig ? levelConverterConfig->builtInRPCs.convertLegacyLevelRPC : PexlarFuncRPC();
    if (!convert.IsValid())
        return Failed("The project has no function that converts old levels");
    PexlarError result = convert.ExecuteStatic({ToValue(consoleLogger.Get())});
    if (result.NoError())
        consoleLogger->NewLineTS("Completed batch legacy json conversion");
    return result;
}

PexlarError Converter::SetSearchMetaData(const std::string &path) {
    const PexlarFuncRPC &label = editorConfig->MainConfig()->rpcDefs.setAssetSearchLabelRPC;
    if (!label.IsValid())
        return Failed("The project has no function that sets search labels");
    // Labels the asset in place and needs no output folder. A path that loads no asset is passed
    // over without an error.
    if (const Ref<DataAsset> asset = PexlarAssetDatabase::LoadMainAssetAtPath(path))
        label.ExecuteStatic({ToValue(asset.Get())});
    return Sound();
}

void Converter::UpdateMetaFiles() const { PexlarAssetPostprocessor::FixupLevelMeta(convertedFiles); }

void Converter::Describe(TypeDescription<LevelConverterInspectorController> type) {
    type.Base<AbstractInspectorController>()
        .Fields<&Converter::settingsInspector, &Converter::settingsGroup, &Converter::levelListView,
                &Converter::consoleLogger, &Converter::summaryDataTable, &Converter::startElements,
                &Converter::stopElements>()
        .Methods<&Converter::LoadLevels, &Converter::StartConversion, &Converter::StopConversion>();
}
DESCRIBED_TYPE(LevelConverterInspectorController, "LevelEditor.LevelConverterInspectorController")

}
