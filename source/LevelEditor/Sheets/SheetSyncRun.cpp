/*
 * Each tab is read again, its resources are built in memory and sent in batches, and their links
 * and states are then written to the sheet. Actions come first, because modifications and tests
 * refer to them by ids that a new action only gets once it is sent. The tabs share one sending
 * path and differ in the builder they pass to it. Builders look names up in data gathered by the
 * Preprocess methods, so those have to run before. The flag hasGivenUp tells the later steps that
 * the run is to stop early. Template and group building also runs without sending, to collect
 * problems.
 */
#include "CommonSdk/Data/Data.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "Game/EventKit/LiveChanges.h"
#include "LevelEditor/Sheets/PexlarTavroGSheetSyncSettings.h"
#include "LevelEditor/Workbench/NumbersAndTexts.h"
#include "LevelEditor/Workbench/Sequences.h"

// The second half of the synchronisation: builds resources from the rows, and sends them.
namespace LevelEditor {

using Kelvane::CommonSdk::Data;
using Kelvane::CommonSdk::LogLevel;
using Norvex::LogOptions;
using Norvex::LogParenting;
using SyncSettings = PexlarTavroGSheetSyncSettings;
using ABTestGroup = TavroABTest::ABTestGroup;
using Range = ABTestGroup::ModulusResult::Range;

// --- Synchronising tabs ---

void SyncSettings::SyncTavroAssets(std::optional<SyncInfoSet> chosen, Action completed, LogAction log) {
    SetLogAction(std::move(log));
    // The old run has to end before validSyncInfos is replaced, since its routines read that set
    // between their waits.
    StopAllRoutines();
    validSyncInfos = std::move(chosen);
    StartRoutine(Sync(std::move(completed)));
}

Routine SyncSettings::Sync(Action completed) {
    // Reported catches what goes wrong in the tabs, so completed is called after a failed sync
    // too.
    co_await Reported(SyncTabs());
    completed();
}

Routine SyncSettings::SyncTabs() {
    if (!BeginRun())
        co_return;
    const auto isReady = PexlarTavroManager::Executor().CreateSettableFuture();
    // The answer may come after StopAllRoutines has ended this routine, so the lambda holds its
    // own handle to the future rather than a reference to a local.
    const auto answer = [isReady](bool is) { isReady->SetValue(is); };
    PexlarTavroManager::InitializeService({environment}, answer, logLevel);
    co_await isReady;
    hasGivenUp = !isReady->Value();
    if (hasGivenUp) {
        LogMessage("The service doesn't answer, or refuses its key.");
    } else {
        LogMessage("Start Synchronizing Tavro assets...", {.logLevel = LogLevel::Info});
        co_await Reported(SyncTavroActions());
    }
    // Modifications and tests refer to actions, so they are only sent if the actions could be sent.
    if (!hasGivenUp) {
        // Both routines are started before either is awaited, so the two tabs progress side by
        // side. Each has its own Reported, so an error in one doesn't keep the other from
        // finishing.
        const Routine mods = StartRoutine(Reported(SyncTavroMods()));
        const Routine tests = StartRoutine(Reported(SyncTavroABTests()));
        co_await mods;
        co_await tests;
    }
    // Read only at the end, because the tabs can set the flag while they are being sent.
    if (hasGivenUp)
        LogMessage("Tavro asset sync is incomplete");
    else
        LogMessage("Tavro asset sync complete", {.logLevel = LogLevel::Info, .success = true});
}

Routine SyncSettings::SyncTavroActions() {
    // Reads the sheet afresh, even straight after a preview. That is why ReasonToWait compares the
    // rows with those the user was shown.
    co_await PreprocessActions();
    const Builder build = [this](const SyncInfoPtr &info) { return CreateOrUpdateTavroAction(info); };
    co_await DoSyncTavroResources(&actionsTab, build);
    DoGSheetUpdate(actionsTab);
}
Routine SyncSettings::SyncTavroMods() {
    // Has to run after the actions were sent: the lookup in here finds the ids of actions that
    // were created moments ago.
    co_await PreprocessMods();
    const Builder build = [this](const SyncInfoPtr &info) {
        // The cast isn't checked. It relies on this tab's map holding nothing but ModSyncInfo
        // objects, as made by the tab's makeInfo.
        return CreateOrUpdateTavroMod(static_cast<const ModSyncInfo &>(*info));
    };
    co_await DoSyncTavroResources(&modsTab, build);
    DoGSheetUpdate(modsTab);
}
Routine SyncSettings::SyncTavroABTests() {
    co_await PreprocessABTests();
    const Builder build = [this](const SyncInfoPtr &info) {
        return CreateOrUpdateTavroABTest(static_cast<const ABTestSyncInfo &>(*info));
    };
    co_await DoSyncTavroResources(&abTestsTab, build);
    DoGSheetUpdate(abTestsTab);
}

// Whether the sheet still has the rows that the user has confirmed.
static bool HasSameRows(const SyncSettings::SyncInfo &shown, const SyncSettings::SyncInfo &now) {
    // Needed because two infos already count as equal when name and class match. Rows are compared
    // pairwise and in order, so an added, removed or moved row counts as a change, just like an
    // edited cell.
    return std::ranges::equal(shown.rowData, now.rowData,
                              [](const Dictionary &a, const Dictionary &b) { return Value(a) == Value(b); });
}

std::string SyncSettings::ReasonToWait(const SyncInfoPtr &info) const {
    // Without a selection there was no preview to compare with, so nothing waits.
    if (!validSyncInfos)
        return "";
    // The result of find is dereferenced unchecked: callers must make sure that the info is in the
    // selection, as DoSyncTavroResources does with contains.
    if (!HasSameRows(**validSyncInfos->find(info), *info))
        return "the sheet has changed since the preview";
    // True if the user chose an action with this name in the same selection. If it is still
    // missing now, sending it has failed or was put off.
    const auto wasToCome = [&](const std::string &action) {
        return std::ranges::any_of(*validSyncInfos, [&](const SyncInfoPtr &shown) {
            return shown->tavroResourceName == action && dynamic_cast<const ActionSyncInfo *>(shown.get());
        });
    };
    // Only missing actions that were chosen hold a resource back. If a modification names "A,B",
    // both are missing and only A was chosen, it waits for A; once A exists, it is sent without B.
    for (const Dictionary &row : info->rowData)
        for (const std::string &action : GetValidDependentResourceIds<TavroAction>(row, COL_ACTION_NAMES).missing)
            if (wasToCome(action))
                return Format("its action \"{0}\" isn't there yet", action);
    return "";
}

// Not a coroutine itself: it sorts the infos at once and hands back the routine that sends them.
// Batches and builder are passed by value, so that routine owns them while it is suspended.
Routine SyncSettings::DoSyncTavroResources(const Tab *tab, Builder build) {
    const std::string kind(tab->resources()->name);
    std::vector<SyncInfoPtr> chosen;
    for (const auto &[name, info] : syncInfoTypeMap[tab->makeInfo()->ClassName()]) {
        const bool isChosen = !validSyncInfos || validSyncInfos->contains(info);
        const std::string reason = isChosen ? ReasonToWait(info) : "";
        // Invalid resources are let through here on purpose: their builder refuses them, and the
        // log then shows the problem instead of a silent gap.
        if (isChosen && reason.empty()) {
            chosen.push_back(info);
            continue;
        }
        // A resource that is held back still gets its link and state refreshed in the sheet if the
        // service already has it. A new one has nothing to write yet.
        info->doGSheetUpdate = info->existingTavroResource != nullptr;
        if (isChosen)
            LogMessage(Format("{0} {1} waits for the next sync: {2}", kind, name, reason),
                       {.logLevel = LogLevel::Warn});
        else
            LogMessage("Skipping " + kind + " not in selected sync infos: " + name, {.logLevel = LogLevel::Trace});
    }
    return SyncTavroResourcePartitions(tab, PexlarUtils::PartitionList(chosen, batchSizePerPartition, true),
                                       std::move(build));
}

Routine SyncSettings::SyncTavroResourcePartitions(const Tab *tab, Batches batches, Builder build) {
    // Keeps a request together with the log line of its resource, because results are only read
    // after the whole batch has been started.
    struct Sent {
        SyncInfoPtr info;
        ResultFuture result;
        std::optional<int32_t> line;
    };
    const std::string kind(tab->resources()->name);
    // Raised when a batch begins, so it counts from 1 and equals batches.size() during the last
    // one.
    size_t number = 0;
    for (const std::vector<SyncInfoPtr> &batch : batches) {
        const LogOptions heading{
            .logLevel = LogLevel::Info, .parentingBehavior = LogParenting::SetAsParent, .timestampFormat = "g"};
        LogMessage(Format("Batch {0}", ++number), heading);
        std::vector<Sent> sent;
        for (const SyncInfoPtr &info : batch) {
            const LogOptions processing{.logLevel = LogLevel::Info,
                                        .parentingBehavior = LogParenting::AttachToParent | LogParenting::SetAsParent,
                                        .parentOverride = heading.parentOverride};
            LogMessage("Processing " + kind + ": " + info->tavroResourceName, processing);
            // A builder returns a null resource when it refuses. That drops just this resource;
            // the others of the batch still go out.
            if (const auto [resource, isNew] = build(info); resource)
                sent.push_back(
                    {info, manager->DoResourceOp(isNew ? ResourceOp::Create : ResourceOp::Update, resource, 500000),
                     processing.parentOverride});
            else
                LogMessage("Failed to create/update " + kind + ": " + info->tavroResourceName +
                               (info->IsValid() ? "" : " (" + info->Problem() + ")"),
                           {.parentingBehavior = LogParenting::AttachToParent});
        }
        // All requests of a batch are under way at the same time. Waiting for every one of them
        // first means that Value() can be read freely in the loops below.
        for (const Sent &each : sent)
            co_await each.result;
        for (const auto &[info, future, line] : sent) {
            const PexlarError result = future->Value();
            const auto *const written = result.data.Unbox<WrittenResource>();
            // An answer without a written resource counts as a failure, even if it reports no
            // error.
            if (!written || !result.NoError()) {
                LogMessage(result.ErrorMessage(),
                           {.parentingBehavior = LogParenting::AttachToParent, .parentOverride = line});
                continue;
            }
            // Takes over the resource as the service returned it. For a new one this brings the id
            // and state that DoGSheetUpdate needs for the link.
            info->existingTavroResource = written->resource;
            info->doGSheetUpdate = true;
            LogMessage(Format("{0} {1}: {2} ({3})", written->op == ResourceOp::Create ? "Create" : "Update", kind,
                              written->resource->Name.value_or(""), written->resource->Id.value_or("")),
                       {.logLevel = LogLevel::Info,
                        .parentingBehavior = LogParenting::OverwriteParent,
                        .success = true,
                        .parentOverride = line});
        }
        // The check for an empty batch matters because all_of is true for an empty list: a batch
        // whose builds all failed would look like a dead connection. One answer of another kind,
        // even a refusal, is enough to go on.
        const bool isUnanswered = !sent.empty() && std::ranges::all_of(sent, [](const Sent &each) {
            return each.result->Value().errorType == PexlarError::ErrorType::TransportException;
        });
        // Without an answer, each further batch might take minutes, so the others aren't sent.
        if (isUnanswered && number < batches.size()) {
            LogMessage("The service doesn't answer. What is left of " + std::string(tab->title) + " isn't sent.");
            // When this happens among the actions, SyncTabs starts neither modifications nor
            // tests. Batches sent earlier still get their links, as DoGSheetUpdate runs after the
            // break.
            hasGivenUp = true;
            break;
        }
    }
}

void SyncSettings::DoGSheetUpdate(const Tab &tab) {
    // Only the columns of the current environment are filled, so a sync to staging leaves the
    // production links and states alone.
    const bool isStaging = environment == EnvironmentType::Staging;
    PexlarUtils::GSheetCells cells;
    for (const auto &[name, info] : syncInfoTypeMap[tab.makeInfo()->ClassName()]) {
        if (!info->doGSheetUpdate || !info->existingTavroResource)
            continue;
        auto &row = cells[name];
        row.emplace(isStaging ? COL_URL_STG : COL_URL_PROD, manager->GetResourceURL(info->existingTavroResource.get()));
        // Actions have no state, so only their link is written.
        if (const std::optional<std::string> state = info->ResourceState())
            row.emplace(isStaging ? COL_STATE_STG : COL_STATE_PROD, *state);
    }
    // Leaving early also matters for the lookup below: at() throws if no columns were recorded for
    // this tab.
    if (cells.empty())
        return;
    if (const std::optional<std::string> problem = UpdateGSheetRows(sheetInfos.at(&tab), cells))
        LogMessage("The sheet can't be updated: " + *problem);
}

// --- Modifications and tests ---

using WarnOfRange = std::function<void(std::string_view problem, const std::string &piece)>;
// Example: "[0,49],[80,99]" is split at "],", into "[0,49" and "[80,99]". Without brackets these
// are "0,49" and "80,99", which give the ranges 0 to 49 and 80 to 99. A wrong piece is reported
// and skipped, and the rest still count.
static std::vector<Range> ParseBucketRanges(const std::string &text, const WarnOfRange &warn) {
    std::vector<Range> ranges;
    for (const std::string &piece : SplitNonEmpty(text, "],")) {
        const std::vector<std::string> ends = SplitNonEmpty(Trim(Replace(Replace(piece, "[", ""), "]", "")), ",");
        if (ends.size() != 2) {
            warn("format", piece);
            continue;
        }
        // Text that isn't a number becomes -1, which fails the check below for either end:
        // "[x,20]" fails start >= 0, and "[50,x]" fails start <= end because 50 is more than -1.
        const int32_t start = TryParse<int32_t>(Trim(ends[0])).value_or(-1);
        const int32_t end = TryParse<int32_t>(Trim(ends[1])).value_or(-1);
        if (start >= 0 && end <= 100 && start <= end)
            ranges.push_back(Range::Create(start, end));
        else
            warn("values", piece);
    }
    return ranges;
}

// Used only when a resource is created, so the date stays that of the creation and isn't moved by
// updates.
static std::string MakeDescription() { return Format("Auto-generated by Pexlar on {0}", ToText(DateTime::Now(), "g")); }

SyncSettings::Built SyncSettings::CreateOrUpdateTavroABTest(const ABTestSyncInfo &info) {
    if (!info.IsValid())
        return {};
    const std::string &name = info.tavroResourceName;
    auto test = std::dynamic_pointer_cast<TavroABTest>(info.existingTavroResource);
    // Also true if the existing resource isn't a test, since the cast then gives null.
    const bool isNew = !test;
    if (isNew)
        test = TavroABTest::Create(manager->GameId().value_or(""), name, PexlarTavroManager::TavroResourceStates::SETUP,
                                   MakeDescription(), std::vector<std::string>{"manual"});
    // Set for existing tests too: one that was found by its link may have another name in the
    // sheet by now. The state isn't touched, so an update keeps it.
    test->Name = name;
    test->Priority = info.priority;
    test->ModulusSalt = info.salt;
    test->ModulusIdentifier = info.identifierMod;
    test->TestIdentifier = info.analyticsTestId;
    // Names of missing cohorts are dropped here without a word. The IsValid check at the top has
    // to stop such a test, because with no cohorts it would be for all players.
    test->Cohorts = GetValidDependentResourceIds<TavroCohort>(info.cohortData, COL_COHORT_NAMES, test.get()).ids;

    test->Groups = GroupsOf(info, test.get(), [this](const std::string &problem) { LogUnderLine(problem); });
    return {test, isNew};
}

// Makes one group per row, and the first row with a variant's name wins. The test is null when
// only the warnings are wanted. A variant whose ranges are all wrong is kept, with an empty list
// of ranges.
Tavro::OrderedMap<ABTestGroup> SyncSettings::GroupsOf(const ABTestSyncInfo &info, const TavroABTest *test,
                                                      const Warn &warn) const {
    const std::string &name = info.tavroResourceName;
    Tavro::OrderedMap<ABTestGroup> groups;
    for (const Dictionary &row : info.rowData) {
        const std::string variant = CellOf(row, COL_VARIANT_NAME), range = CellOf(row, COL_BUCKET_RANGE);
        if (variant.empty() || range.empty() || groups.contains(variant)) {
            const std::string what = groups.contains(variant) ? "repeated" : "invalid";
            warn("Skipping " + what + " variant for ab test " + name + ": " + variant + " (" + range + ")");
            continue;
        }
        const auto warnOfRange = [&](std::string_view problem, const std::string &piece) {
            warn("Invalid range " + std::string(problem) + " for ab test " + name + " variant " + variant + ": " +
                 piece);
        };
        // A row without this cell gives no description at all, while an empty cell gives an empty
        // one.
        const Value *const description = row.Find(COL_BUCKET_DESCRIPTION);
        groups[variant] =
            ABTestGroup::Create(description ? std::optional(CellOf(row, COL_BUCKET_DESCRIPTION)) : std::nullopt,
                                ABTestGroup::ModulusResult::Create(ParseBucketRanges(range, warnOfRange)),
                                GetValidDependentResourceIds<TavroAction>(row, COL_ACTION_NAMES, test).ids);
    }
    return groups;
}

void SyncSettings::MarkLeftOutGroups() {
    // The groups themselves are thrown away; only the warnings count. They are appended, so a
    // second call on the same infos would list each problem twice.
    for (const auto &[name, info] : syncInfoTypeMap[ABTestSyncInfo().ClassName()])
        GroupsOf(static_cast<const ABTestSyncInfo &>(*info), nullptr,
                 [&](const std::string &problem) { info->leftOut.push_back(problem); });
}

SyncSettings::Built SyncSettings::CreateOrUpdateTavroMod(const ModSyncInfo &info) {
    if (!info.IsValid())
        return {};
    auto mod = std::dynamic_pointer_cast<TavroModification>(info.existingTavroResource);
    const bool isNew = !mod;
    if (isNew)
        mod = TavroModification::Create(manager->GameId().value_or(""), info.tavroResourceName,
                                        PexlarTavroManager::TavroResourceStates::SETUP, MakeDescription());
    mod->Name = info.tavroResourceName;
    mod->Priority = info.priority;
    mod->Cohorts = GetValidDependentResourceIds<TavroCohort>(info.cohortData, COL_COHORT_NAMES, mod.get()).ids;
    // Only the first row's actions are used, and front() needs the info to have at least one row.
    mod->Actions = GetValidDependentResourceIds<TavroAction>(info.rowData.front(), COL_ACTION_NAMES, mod.get()).ids;
    return {mod, isNew};
}

// --- Actions ---

static void CheckChanges(const Dictionary &inputs, const std::function<void(const std::string &)> &note) {
    const Value *const deltas = inputs.Find("deltas");
    if (!deltas || !deltas->IsList())
        return;
    // Idle slips are only noted, and the action can still be sent. The first other slip throws,
    // which CreateActionTemplateData turns into a logged error and a null template.
    for (const Tarrowby::LiveChanges::Slip &slip : Tarrowby::LiveChanges::FindSlips(deltas->AsList())) {
        if (!slip.isIdle)
            throw FormatError(slip.problem);
        note(slip.problem);
    }
}

Tavro::Shared<Tavro::Template> SyncSettings::TemplateOf(const std::shared_ptr<ActionSyncInfo> &info,
                                                        const LogAction &log) {
    // Needs the schema of the current run to be set, as it is read without a check. An unknown
    // sub_type gives a null processor, which leads to the end iterator below and so to the first
    // message.
    const ActionProcessor *const processor = schemaInfo->FindProcessor(info->templateProcessorType);
    const auto &templateIds = PexlarConfigTavro::ACTIONTYPE_TO_TEMPLATEID;
    const auto templateId = processor ? templateIds.find(processor->actionType) : templateIds.end();
    if (!info->IsValid() || templateId == templateIds.end())
        log("Invalid action data or template processor not found: " + (info->IsValid() ? info->ToString() : "N/A") +
                ", " + (processor ? processor->subType : "N/A"),
            {});
    else if (templateId->second.empty())
        log("No valid templateId for action type " + processor->actionType + "; cannot create action " +
                info->tavroResourceName,
            {});
    else
        return CreateActionTemplateData(info, *processor, templateId->second, log);
    return nullptr;
}

// A rehearsal of the build: it makes each template, discards it and keeps just the messages.
// Actions that are already invalid are passed over, since they have a problem to show.
void SyncSettings::MarkRefusedActions() {
    for (const auto &[name, info] : syncInfoTypeMap[ActionSyncInfo().ClassName()]) {
        const auto action = std::static_pointer_cast<ActionSyncInfo>(info);
        if (!action->IsValid())
            continue;
        if (!schemaInfo->FindProcessor(action->templateProcessorType)) {
            action->refusal = "no sub_type \"" + action->templateProcessorType + "\"";
            continue;
        }
        std::vector<std::string> reasons;
        // Stands in for the real log and sorts by level: warnings go to leftOut, errors become
        // reasons, the rest is dropped. Errors are cut at the stack trace, so "bad key; Stack:
        // ..." becomes "bad key"; without that mark the whole message stays.
        const LogAction note = [&](std::string_view message, const LogOptions &options) {
            if (options.logLevel == LogLevel::Warn)
                action->leftOut.emplace_back(message);
            else if (options.logLevel == LogLevel::Error)
                reasons.emplace_back(message.substr(0, message.find("; Stack: ")));
        };
        // An empty result of the template function gives null without a message, hence the
        // fallback text.
        if (!TemplateOf(action, note))
            action->refusal = reasons.empty() ? "nothing to send" : Join("; ", reasons);
    }
}

SyncSettings::Built SyncSettings::CreateOrUpdateTavroAction(const SyncInfoPtr &syncInfo) {
    const auto info = std::static_pointer_cast<ActionSyncInfo>(syncInfo);
    // Built before anything else is touched, so a refused action leaves the existing resource
    // unchanged.
    const Tavro::Shared<Tavro::Template> content =
        TemplateOf(info, [this](std::string_view message, const LogOptions &options) { LogMessage(message, options); });
    if (!content)
        return {};
    const std::vector<std::string> subcohorts =
        GetValidDependentResourceIds<TavroSubcohort>(info->subcohortData, COL_SUBCOHORT_NAME).ids;
    // An action links to one subcohort at most; an empty id stands for none.
    const std::string subcohortId = subcohorts.empty() ? "" : subcohorts.front();
    // An update changes name, template and subcohort. The action type is only set on creation.
    if (const auto existing = std::dynamic_pointer_cast<TavroAction>(info->existingTavroResource)) {
        existing->Name = info->tavroResourceName;
        existing->Template = content;
        existing->LinkedSubcohortId = subcohortId;
        return {existing, false};
    }
    // The processor can be used unchecked here: TemplateOf gives a template only if it found one
    // for this sub_type.
    return {TavroAction::Create(manager->GameId().value_or(""), info->tavroResourceName,
                                schemaInfo->FindProcessor(info->templateProcessorType)->actionType, content,
                                Tavro::ActionMetadata{.IsCrm = false}, MakeDescription(), subcohortId),
            true};
}

Tavro::Shared<Tavro::Template> SyncSettings::CreateActionTemplateData(const std::shared_ptr<ActionSyncInfo> &info,
                                                                      const ActionProcessor &processor,
                                                                      const std::string &templateId,
                                                                      const LogAction &log) {
    // The function is called without an object, so it must be static and named with its namespace.
    if (!processor.templateJsonProcessor.IsValid() || !processor.templateJsonProcessor.HasNamespace()) {
        log("Json processor invalid for store " + processor.subType + "; must use static function", {});
        return nullptr;
    }
    try {
        // Shared, because the function fills in the template by changing this very string, which
        // is read again after the call. Without a template file it starts from empty text and has
        // to write everything itself.
        const auto text = std::make_shared<std::string>(processor.templateJson ? processor.templateJson->Text() : "");
        const PexlarError called = processor.templateJsonProcessor.ExecuteStatic(
            {Value::Box(info), Value::Box(text), ToValue(this), Value::Box(log)});
        if (!called.NoError()) {
            log(called.ErrorMessage(), {});
            return nullptr;
        }
        // Any '%' that is left belongs to a placeholder that the function hasn't filled in.
        if (const int32_t count = PexlarUtils::CountChars(*text, '%'); count > 0) {
            log(Format("{0} unreplaced placeholders in json data for action {1}", count, info->ToString()), {});
            return nullptr;
        }
        const Value inputs = Json::Parse(*text);
        // Anything but a filled dictionary, such as "{}" or a list, means that there is nothing to
        // send. It isn't logged as an error.
        if (!inputs.IsDictionary() || inputs.AsDictionary().IsEmpty())
            return nullptr;
        CheckChanges(inputs.AsDictionary(),
                     [&](const std::string &problem) { log(problem, {.logLevel = LogLevel::Warn}); });
        const PexlarConfigTavro *const config = tavroConfig();
        return Tavro::Template::Create(templateId, inputs.AsDictionary(), config ? config->actionTemplateVersion : "0");
    } catch (const std::exception &error) {
        // Catches broken JSON as well as the errors of CheckChanges, so one bad action doesn't end
        // the batch or the preview.
        log(error.what(), {});
        return nullptr;
    }
}

}
