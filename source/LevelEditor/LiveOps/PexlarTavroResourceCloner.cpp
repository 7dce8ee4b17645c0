#include "LevelEditor/LiveOps/PexlarTavroResourceCloner.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Settings/ObjectEditor.h"
#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"
#include "LevelEditor/Workbench/Sequences.h"

#include <set>

namespace LevelEditor {

using Norvex::LogParenting;
using Norvex::PexlarConsoleLogger;

static constexpr SearchOptions byId{.columnName = "id", .useIdAsKey = true, .timeoutMs = 60000, .chunkSize = 80};
static constexpr SearchOptions byName{.columnName = "name", .useIdAsKey = false, .timeoutMs = 60000, .chunkSize = 80};

static std::string NameAndId(const TavroResource &resource) {
    return resource.Name.value_or("") + ":" + resource.Id.value_or("");
}
// Returns the clone's key. Two clones with the same key would overwrite each other.
static std::string PlaceOf(const TavroResource &original, const std::string &newName) {
    return ResourceKind::ClassOf(original) + "_" + newName;
}
static TavroResourcePtr FindTaken(const ResourcesByKind &duplicateNames, const TavroResource &original,
                                  const std::string &newName) {
    const ResourceMap *const ofKind = duplicateNames.Find(ResourceKind::ClassOf(original));
    return ofKind ? ofKind->Find(newName) : nullptr;
}

// --- Available resources ---

void PexlarTavroResourceCloner::PrepareView() {
    if (!CurrentSettings())
        return;
    dataTableHeaderInfo = CurrentSettings()->GetDataTableHeaderInfo();
    dataTable->SetHeaderLabels(dataTableHeaderInfo.headerLabels, &dataTableHeaderInfo.columnWidths);
    dataTable->rowDoubleClickAction = {this, &PexlarTavroResourceCloner::OnDataTableOpenURL};
}

void PexlarTavroResourceCloner::LogFailure(std::string_view what, const PexlarError &result) {
    LogMessage(std::string(what) + ": " + result.ErrorMessage(true));
}

void PexlarTavroResourceCloner::OnRefreshTavroResources() {
    if (!CurrentSettings())
        return;
    tavroResourcesDB = {};
    const std::vector<std::string> ids = PexlarUtils::ExtractTavroResourceIds(CurrentSettings()->currentUrls());
    PexlarTavroManager &manager = SelectEnvironment();
    if (ids.empty()) {
        UpdateResourceListView();
        LogMessage("No Tavro resource URLs provided.", {.logLevel = LogLevel::Info});
        return;
    }
    SetElementsInteractable(false);
    manager.FindAllResources(ids, TavroResourceTypeFlags::AllExceptCohorts, byId)
        ->Then(IfOpen([this](const PexlarError &result) {
            if (const auto *const found = result.data.Unbox<ResourceMap>(); found && result.NoError())
                tavroResourcesDB = *found;
            else
                LogFailure("The resources can't be listed", result);
            CurrentSettings()->GetGSheetData();
            UpdateResourceListView();
        }));
}

void PexlarTavroResourceCloner::UpdateResourceListView() {
    PreviewList clones;
    std::vector<Norvex::PexlarDataTableRow> rows;
    for (const auto &[id, original] : tavroResourcesDB) {
        const std::vector<std::string> names = CurrentSettings()->GetNewResourceNames(original);
        if (names.empty())
            LogMessage("No new name generated for resource " + NameAndId(*original) + ". Skipping.",
                       {.logLevel = LogLevel::Warn});
        for (const std::string &name : names) {
            if (name.empty()) {
                LogMessage("Invalid new name for resource " + NameAndId(*original) + ". Skipping.",
                           {.logLevel = LogLevel::Warn});
                continue;
            }
            if (name == original->Name) {
                LogMessage("The clone of " + NameAndId(*original) + " needs another name. Skipping.",
                           {.logLevel = LogLevel::Warn});
                continue;
            }
            clones.emplace_back(name, original);
            const auto row = std::make_shared<Norvex::PexlarDataTableItem>();
            for (std::string &text : CurrentSettings()->GetResourceDataRow(original, name))
                row->fields.push_back(std::make_shared<Norvex::GenericDataField<std::string>>(std::move(text)));
            rows.push_back(row);
        }
    }
    dataTable->DataSource()->Replace(std::move(rows));
    SearchForNameConflictsAndContinue(clones, [this, clones](const ResourcesByKind *duplicateNames) {
        if (duplicateNames && !duplicateNames->empty()) {
            dataTable->DataSource()->BeginUpdate();
            for (const auto &[name, original] : clones) {
                if (const TavroResourcePtr taken = FindTaken(*duplicateNames, *original, name))
                    UpdateClonedURLInDataRow(*taken);
            }
            dataTable->DataSource()->EndUpdate();
        }
        SetElementsInteractable(true);
    });
}

void PexlarTavroResourceCloner::UpdateClonedURLInDataRow(const TavroResource &resource) {
    const auto &[labels, widths, idColumn, nameColumn, urlColumn] = dataTableHeaderInfo;
    if (idColumn < 0 || urlColumn < 0) {
        LogMessage("Can't update cloned URL in data row; column indices not set.", {.logLevel = LogLevel::Warn});
        return;
    }
    for (const Norvex::PexlarDataTableRow &row : *dataTable->DataSource()) {
        if (row->fields.at(size_t(nameColumn))->ToString() != resource.Name)
            continue;
        row->fields.at(size_t(urlColumn)) =
            std::make_shared<Norvex::GenericDataField<std::string>>(Manager().GetResourceURL(&resource));
        dataTable->DataSource()->OnChanged();
        return;
    }
}

// --- Name conflicts ---

void PexlarTavroResourceCloner::SearchForNameConflictsAndContinue(const PreviewList &previewList,
                                                                  NameSearchCompletion completion) {
    if (previewList.empty())
        return completion(nullptr);
    housedAssetsPerResource.clear();
    std::vector<std::string> names, housedIds;
    for (const auto &[name, original] : previewList) {
        names.push_back(name);
        for (const std::string &id : CurrentSettings()->GetHousedAssetIds(original)) {
            housedAssetsPerResource[original->Id.value_or("")][id] = {};
            if (std::ranges::find(housedIds, id) == housedIds.end())
                housedIds.push_back(id);
        }
    }
    if (housedIds.empty())
        return FindNames(names, completion);
    Manager()
        .FindAllResources(housedIds, TavroResourceTypeFlags::AllExceptCohorts, byId)
        ->Then(IfOpen([this, names, completion](const PexlarError &result) {
            const auto *const housed = result.data.Unbox<ResourceMap>();
            if (!housed || !result.NoError()) {
                LogFailure("The resources within these can't be listed", result);
                return completion(nullptr);
            }
            std::vector<std::string> allNames = names;
            TakeHousedAssets(*housed, allNames);
            FindNames(allNames, completion);
        }));
}

void PexlarTavroResourceCloner::TakeHousedAssets(const ResourceMap &housed, std::vector<std::string> &names) {
    for (const auto &[id, resource] : housed) {
        if (!CurrentSettings()->IsValidHousedAsset(resource))
            continue;
        const std::vector<std::string> newNames = CurrentSettings()->GetNewResourceNames(resource);
        if (newNames.empty())
            continue;
        if (newNames.front().empty()) {
            LogMessage("Invalid new name for housed asset " + NameAndId(*resource) + ". Skipping.",
                       {.logLevel = LogLevel::Warn});
            continue;
        }
        names.push_back(newNames.front());
        for (auto &[original, assets] : housedAssetsPerResource) {
            if (Settings::HousedAssetInfo *const info = assets.Find(id); info && !info->OriginalHousedAsset)
                *info = {resource, newNames.front()};
        }
    }
}

// Leaves out the clone of a housed asset (one that a cloned resource links to) if another clone of its kind gets the
// same name. The link to the original asset then stays.
void PexlarTavroResourceCloner::KeepHousedAssetsApart(const PreviewList &previewList) {
    std::map<std::string, std::optional<std::string>> originals;
    for (const auto &[name, original] : previewList)
        originals.try_emplace(PlaceOf(*original, name), original->Id);
    for (const auto &[name, original] : previewList) {
        auto *const assets = housedAssetsPerResource.Find(original->Id.value_or(""));
        if (!assets || originals[PlaceOf(*original, name)] != original->Id)
            continue;
        for (auto &[id, info] : *assets) {
            if (!info.IsValid())
                continue;
            const TavroResource &asset = *info.OriginalHousedAsset;
            const auto place = originals.try_emplace(PlaceOf(asset, info.NewHousedAssetName), asset.Id).first;
            if (place->second != asset.Id)
                info.NewHousedAssetName = asset.Name.value_or("");
        }
    }
}

void PexlarTavroResourceCloner::FindNames(const std::vector<std::string> &names,
                                          const NameSearchCompletion &completion) {
    Manager()
        .FindAllResources(names, TavroResourceTypeFlags::AllExceptCohorts, byName)
        ->Then(IfOpen([this, completion](const PexlarError &result) {
            const auto *const taken = result.data.Unbox<ResourcesByKind>();
            if (taken && result.NoError())
                return completion(taken);
            LogFailure("The names that are taken can't be listed", result);
            completion(nullptr);
        }));
}

// --- The preview ---

void PexlarTavroResourceCloner::OnPreview() {
    if (!CurrentSettings() || !IsInteractable())
        return;
    const auto &rows = *dataTable->DataSource();
    std::vector<Norvex::PexlarDataTableRow> chosen = dataTable->SelectedItems();
    if (chosen.empty())
        chosen = rows.Items();
    PreviewList previewList;
    for (const Norvex::PexlarDataTableRow &row : chosen) {
        const auto textAt = [&row](int32_t column) { return row->fields.at(size_t(column))->ToString(); };
        if (const TavroResourcePtr original = tavroResourcesDB.Find(textAt(dataTableHeaderInfo.idColumnIndex)))
            previewList.emplace_back(textAt(dataTableHeaderInfo.newNameColumnIndex), original);
    }
    if (previewList.empty())
        LogMessage("No resources selected for Clone preview.", {.logLevel = LogLevel::Info});
    else
        CreatePreview(previewList);
}

void PexlarTavroResourceCloner::CreatePreview(const PreviewList &previewList) {
    if (previewList.empty()) {
        LogMessage("No valid resources to preview clones. Check suffix and input resource identifiers.",
                   {.logLevel = LogLevel::Warn});
        return;
    }
    LockSettings();
    SearchForNameConflictsAndContinue(previewList, [this, previewList](const ResourcesByKind *found) {
        if (!found)
            return SetElementsInteractable(true);
        const ResourcesByKind duplicateNames = *found;
        KeepHousedAssetsApart(previewList);
        const auto onOk = [this, previewList, duplicateNames] { Run(ExecuteCloneOps(previewList, duplicateNames)); };
        LogPreviewResults(Confirm("Cloning Resources. Click OK to continue..", "Continue?", {this, onOk}), previewList,
                          duplicateNames);
    });
}

void PexlarTavroResourceCloner::LogPreviewResults(PexlarConsoleLogger &console, const PreviewList &previewList,
                                                  const ResourcesByKind &duplicateNames) const {
    using Line = PexlarConsoleLogger::Line;
    const auto add = [&](const TavroResourcePtr &original, const std::string &name, const std::string &mark,
                         bool isTooLate, const Line &parent) {
        const std::string description = CurrentSettings()->GetPreviewDescription(name, original);
        const size_t detail = std::min(description.find('\t'), description.size());
        const std::string what = mark + description.substr(0, detail);
        const Line line =
            console.NewLine(isTooLate || name == original->Name          ? "[SKIP] " + what + ": it needs another name"
                            : FindTaken(duplicateNames, *original, name) ? "[UPDATE] " + what
                                                                         : "[CREATE] " + what,
                            parent);
        // The line has no room for details such as the new times, so each gets a line below it.
        for (const std::string &part : SplitNonEmpty(Trim(description.substr(detail), "\t()"), ", "))
            console.NewLine(part, line);
        return line;
    };
    std::set<std::string> known;
    console.NewLine(Format("Previewing {0} resources to clone..", previewList.size()));
    for (const auto &[name, original] : previewList) {
        const bool isTooLate = !known.insert(PlaceOf(*original, name)).second;
        const Line line = add(original, name, "", isTooLate, nullptr);
        if (isTooLate)
            continue;
        const auto *const housed = housedAssetsPerResource.Find(original->Id.value_or(""));
        int32_t count = 0;
        for (const auto &[id, info] : housed ? *housed : Tavro::OrderedMap<Settings::HousedAssetInfo>())
            if (info.IsValid())
                add(info.OriginalHousedAsset, info.NewHousedAssetName, Format("<Housed:{0}> ", ++count), false, line);
    }
}

// --- Cloning ---

// Begins a clone. If the game's settings throw for the resource, returns a failed result, so that the other resources
// are still cloned.
static ResultFuture Sound(const std::function<ResultFuture()> &begin) {
    const auto failure = [](const std::exception_ptr &error) {
        PexlarError result;
        result.SetException(MessageOf(error));
        return result;
    };
    try {
        return begin();
    } catch (const std::exception &) {
        return Kelvane::CommonSdk::CompletedFuture(PexlarTavroManager::Executor(), failure(std::current_exception()));
    }
}
static PexlarError ResultOf(const ResultFuture &future) {
    if (const std::exception_ptr error = future->Exception()) {
        PexlarError result;
        result.SetException(MessageOf(error));
        return result;
    }
    return future->Value();
}

static bool IsUnanswered(const std::vector<ResultFuture> &clones) {
    return !clones.empty() && std::ranges::all_of(clones, [](const ResultFuture &clone) {
        return ResultOf(clone).errorType == PexlarError::ErrorType::TransportException;
    });
}

Routine PexlarTavroResourceCloner::ExecuteCloneOps(PreviewList previewList, ResourcesByKind duplicateNames) {
    LockSettings();
    LogMessage("Start cloning resources...", {.logLevel = LogLevel::Info});
    co_await NextFrame();
    try {
        co_await CloneBatches(std::move(previewList), std::move(duplicateNames));
    } catch (const std::exception &error) {
        LogMessage(error.what());
    }
    SetElementsInteractable(true);
}

Routine PexlarTavroResourceCloner::CloneBatches(PreviewList previewList, ResourcesByKind duplicateNames) {
    CurrentSettings()->BeginRun(Manager());
    std::vector<std::shared_ptr<TavroAction>> crmActions;
    std::set<std::string> known;
    size_t number = 0;
    const std::vector<PreviewList> batches =
        PexlarUtils::PartitionList(previewList, CurrentSettings()->batchSizePerPartition, true);
    for (const PreviewList &batch : batches) {
        const LogOptions heading{
            .logLevel = LogLevel::Info, .parentingBehavior = LogParenting::SetAsParent, .timestampFormat = "g"};
        LogMessage(Format("Batch {0}", ++number), heading);
        const int32_t batchLine = heading.parentOverride.value_or(-1);
        co_await NextFrame();

        Settings::LogParents lines;
        std::vector<ResultFuture> clones;
        for (const auto &[name, original] : batch) {
            // A second clone with this name would overwrite the first one.
            const std::string key = PlaceOf(*original, name);
            if (!known.insert(key).second) {
                LogMessage("Trying to create resource with identical name and type: " + key,
                           {.logLevel = LogLevel::Warn,
                            .parentingBehavior = LogParenting::AttachToParent,
                            .parentOverride = batchLine});
                continue;
            }
            const auto clone = [&] {
                return CurrentSettings()->CloneTavroResource(original, name, duplicateNames, housedAssetsPerResource,
                                                             lines, batchLine);
            };
            if (ResultFuture future = Sound(clone))
                clones.push_back(std::move(future));
        }
        for (const ResultFuture &clone : clones) {
            co_await clone;
            const auto line = lines.find(clone);
            // The result replaces the line that announced the clone.
            const LogOptions place{.parentingBehavior = line == lines.end() ? LogParenting::AttachToParent
                                                                            : LogParenting::OverwriteParent,
                                   .parentOverride = line == lines.end() ? batchLine : line->second};
            const PexlarError result = ResultOf(clone);
            const auto *const written = result.data.Unbox<WrittenResource>();
            if (!written || !result.NoError()) {
                LogMessage(result.ErrorMessage(true), place);
                continue;
            }
            LogOptions success = place;
            success.logLevel = LogLevel::Info;
            success.success = true;
            LogMessage(CurrentSettings()->GetSuccessfulOpLogMessage(written->op, written->resource), success);
            if (known.contains(PlaceOf(*written->resource, written->resource->Name.value_or(""))))
                UpdateClonedURLInDataRow(*written->resource);
            if (const auto action = std::dynamic_pointer_cast<TavroAction>(written->resource);
                action && action->Type == Settings::ACTION_TYPE_CRM)
                crmActions.push_back(action);
        }
        if (number < batches.size() && IsUnanswered(clones)) {
            LogMessage("The service doesn't answer. What is left isn't cloned.");
            break;
        }
    }

    const ResultFuture trigger = Sound([&] { return CurrentSettings()->AddToTrigger(crmActions); });
    if (!trigger)
        co_return;
    const LogOptions heading{.logLevel = LogLevel::Info, .parentingBehavior = LogParenting::SetAsParent};
    LogMessage("Processing Trigger CRM actions...", heading);
    co_await trigger;
    const PexlarError result = ResultOf(trigger);
    LogMessage(result.ErrorMessage(true), {.logLevel = result.NoError() ? LogLevel::Info : LogLevel::Error,
                                           .parentingBehavior = LogParenting::AttachToParent,
                                           .success = result.NoError(),
                                           .parentOverride = heading.parentOverride});
}

void PexlarTavroResourceCloner::Describe(TypeDescription<PexlarTavroResourceCloner> type) {
    type.Base<ToolInspector>()
        .Fields<&PexlarTavroResourceCloner::dataTable>()
        .Methods<&PexlarTavroResourceCloner::OnPreview>();
}
DESCRIBED_TYPE(PexlarTavroResourceCloner, "LevelEditor.PexlarTavroResourceCloner")

void PexlarTavroResourceClonerSettings::Describe(TypeDescription<PexlarTavroResourceClonerSettings> type) {
    using Self = PexlarTavroResourceClonerSettings;
    using Kelvane::CommonSdk::ObjectEditorProperty;
    type.Base<PexlarCommonURLSettings>()
        .Field<&Self::debugParsingOnly>(
            "debugParsingOnly",
            ObjectEditorProperty{.Tooltip = "If true, only do parsing and do not perform Tavro create/update"})
        .Field<&Self::batchSizePerPartition>(
            "batchSizePerPartition",
            ObjectEditorProperty{.Tooltip = "Max Number of resources to process in each partitioned batch",
                                 .MinValue = 2,
                                 .MaxValue = 30});
}
DESCRIBED_TYPE(PexlarTavroResourceClonerSettings, "LevelEditor.PexlarTavroResourceClonerSettings")

}
