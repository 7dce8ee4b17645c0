/*
 * Clones Tavro resources under new names and adjusts the copies: salts of tests, event ids, quest
 * keys, and the times, limits and art of sales. GetGSheetData reads the sale schedule first,
 * GetNewResourceNames then derives the names and remembers which schedule entry belongs to each,
 * and the table, the preview and the clone look that entry up by name. BeginRun must come before
 * CloneTavroResource, which sends a modification after its housed actions because it needs their
 * ids. AddToTrigger puts sale actions on a trigger or takes them off. Sending is asynchronous,
 * with results passed on as futures.
 */
#include "LevelEditor/ProjectHooks/WendalTavroResourceClonerSettings.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Foundation/Time.h"
#include "LevelEditor/Fields/DatedTime.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"

namespace LevelEditor {

using ClonerSettings = WendalTavroResourceClonerSettings;
using Kelvane::CommonSdk::LogLevel;
using Norvex::LogParenting;
using Tavro::TavroTrigger;
using TemplateSaleSettings = ClonerSettings::TemplateSaleSettings;
using TimeFieldAction = ClonerSettings::TimeFieldAction;

// Times are Unix milliseconds. Zero means that nothing was set, and the caller chooses the word
// for that: the settings say "unchanged", a table cell shows a dash.
static std::string TimeText(int64_t milliseconds, std::string_view none) {
    return milliseconds < 1 ? std::string(none) : ToText(DateTime::FromUnixMilliseconds(milliseconds));
}
// Matches AdjustGemEvent, which writes dtstart and until only if they are above 0.
std::string ClonerSettings::GemSettings::ToString() const {
    return "dtstart: " + TimeText(dtstart, "unchanged") + ", until: " + TimeText(until, "unchanged");
}
std::string TemplateSaleSettings::ToString() const {
    return "start: " + TimeText(startTime, "unchanged") + ", end: " + TimeText(endTime, "unchanged");
}
std::string ClonerSettings::DailyRotationScheduleEntry::ToString() const {
    return Format("Date: {0}, Suffix: {1}, Art: {2}, StartTime: {3}, EndTime: {4}", date, actionSuffix, art,
                  TimeText(unixStartTime, "-"), TimeText(unixEndTime, "-"));
}

// --- Kinds of resources ---

static const Dictionary &InputsOf(const TavroAction &action) {
    // The null dictionary is static because the function returns a reference. Null means that
    // there are no inputs at all, which callers can tell from an empty dictionary.
    static const Dictionary none(nullptr);
    return action.Template ? action.Template->TemplateInputs : none;
}

std::optional<ClonerSettings::GemInfo> ClonerSettings::TryGetGemInfo(const TavroAction &action) {
    if (action.Type != ACTION_TYPE_GEM)
        return std::nullopt;
    const Dictionary &inputs = InputsOf(action);
    const Value *const id = inputs ? inputs.Find(GEM_EVENT_ID) : nullptr;
    // A missing or non-text id becomes an empty text, and startCadence may be null. The action
    // still counts as a gem event, so that AdjustGemEvent can warn about the part that is absent.
    return GemInfo{id && id->IsText() ? std::string(id->AsText()) : "",
                   DictionaryAt(DictionaryAt(DictionaryAt(inputs, "triggers"), "repeat"), "startCadence")};
}

std::optional<ClonerSettings::QuestInfo> ClonerSettings::TryGetQuestInfo(const TavroAction &action) {
    if (action.Type != Tavro::Constants::ActionType::ConfigChange)
        return std::nullopt;
    // Quests have no action type of their own. They are config changes with a delta that is a pair
    // of a path containing "__gs.quests" and a value. The first such pair counts, and deltas of
    // another shape are passed over.
    for (const Value &delta : Lenient<List>(InputsOf(action), "deltas").value_or(List())) {
        const List entry = delta.IsList() ? delta.AsList() : List();
        // questKey points at the key inside the action's own inputs, so that AdjustAction can
        // write through it. It must not outlive those inputs.
        if (entry.Count() == 2 && entry[0].IsText() && Contains(entry[0].AsText(), "__gs.quests"))
            return QuestInfo{&entry[0], entry[1].IsDictionary() ? entry[1].AsDictionary() : Dictionary(nullptr)};
    }
    return std::nullopt;
}

ClonerSettings::ResourceTypeInfo ClonerSettings::GetResourceTypeInfo(const TavroResource &resource) const {
    ResourceTypeInfo info{ResourceKind::ClassOf(resource), "-", false};
    if (const auto *const action = dynamic_cast<const TavroAction *>(&resource)) {
        // A quest is reported under ACTION_TYPE_QUEST instead of its real type and never counts as
        // CRM. Resources that are no actions keep the dash and false.
        const bool isQuest = TryGetQuestInfo(*action).has_value();
        info.subType = isQuest ? std::string(ACTION_TYPE_QUEST) : action->Type.value_or("");
        info.isCrm = !isQuest && std::ranges::find(crmActionTypes, info.subType) != crmActionTypes.end();
    }
    return info;
}

// --- Names ---

std::string ClonerSettings::DataUpdateInfo::GetNewData(const std::string &originalData, const std::string &backupSuffix,
                                                       bool stripNonAlphanumeric) const {
    // The field's own suffix wins over the caller's backup. If the chosen one is blank, the
    // original comes back whatever the mode.
    std::string suffix = Trim(valueSuffix.empty() ? backupSuffix : valueSuffix);
    if (suffix.empty() || updateMode == DataReplacementMode::Ignore)
        return originalData;
    // Just the suffix is stripped, not the original data. The cast matters because isalnum is
    // undefined for negative character values.
    if (stripNonAlphanumeric)
        std::erase_if(suffix, [](char character) { return !std::isalnum(uint8_t(character)); });
    if (updateMode == DataReplacementMode::Replace)
        return suffix;
    std::string base = originalData;
    // With the sections a and b and the suffix c, ReplaceLastSection gives a and c, while Append
    // gives a, b and c. Data without a delimiter, or with its last one at the very start, is kept
    // whole, so the suffix is appended there too.
    if (const size_t end = base.rfind(SUFFIX_DELIMITER);
        updateMode == DataReplacementMode::ReplaceLastSection && end != std::string::npos && end > 0)
        base.resize(end);
    return base + std::string(SUFFIX_DELIMITER) + suffix;
}

void ClonerSettings::GetGSheetData() {
    // Cleared before the check, so that switching the sheet off also drops the entries of an
    // earlier read. An empty schedule makes GetNewActionNames fall back on templateSaleDate.
    dailyRotationScheduleDict.clear();
    actionNameToScheduleEntryDict.clear();
    const PexlarUtils::EnablableGSheetInfo &sheet = templateSaleSettings.gSheetDailyRotatingSchedule;
    if (!sheet.Enabled() || !sheet.IsValid())
        return;
    PexlarUtils::GSheetKeyValueInfo info;
    info.keyColName = "date";
    info.rawColumnStart = "A";
    info.rawColumnEnd = "H";
    InjectGSheetInfo(sheet, info, {"Active", "date", "ActionSuffix", "Art", "UnixStartTime", "UnixEndTime"});
    const auto take = [this](const std::string &date, const Dictionary &row, int32_t) {
        const auto cell = [&row](std::string_view column) {
            const Value *const found = row.Find(column);
            return found && found->IsText() ? std::string(found->AsText()) : "";
        };
        // A time that can't be parsed becomes 0, which leaves the clone's field as it is. If a
        // date comes twice, the later active row replaces the earlier one.
        if (cell("Active") == PexlarUtils::SHEET_VALUE_TRUE)
            dailyRotationScheduleDict[date] = {date, cell("ActionSuffix"), cell("Art"),
                                               TryParse<int64_t>(cell("UnixStartTime")).value_or(0),
                                               TryParse<int64_t>(cell("UnixEndTime")).value_or(0)};
    };
    // A problem is only logged; entries taken before it stay in use.
    if (const auto [problem, count] = ProcessGSheetKeyValueData(info, take); problem)
        LogMessage(*problem);
}

std::vector<std::string> ClonerSettings::GetNewResourceNames(const TavroResourcePtr &resource, bool isHousedAsset) {
    const std::string defaultNewName = nameUpdateInfo.GetNewData(resource->Name.value_or(""), "", false);
    const auto action = std::dynamic_pointer_cast<TavroAction>(resource);
    // A housed action gets exactly one name even if it is a sale, so the schedule doesn't multiply
    // the actions of a modification.
    if (!action || isHousedAsset)
        return {defaultNewName};
    std::vector<std::string> names;
    GetNewActionNames(*action, defaultNewName, names);
    return names;
}

void ClonerSettings::GetNewActionNames(const TavroAction &action, const std::string &defaultNewName,
                                       std::vector<std::string> &names) {
    if (action.Type != ACTION_TYPE_CRM) {
        names.push_back(defaultNewName);
        return;
    }
    // Without a schedule there is one clone, dated by the settings. With one, each entry that has
    // a suffix yields a name of its own, so seven such days make seven names from one action.
    if (dailyRotationScheduleDict.empty())
        names.push_back(GetNameWithNewDate(action, templateSaleSettings.templateSaleDate, defaultNewName));
    for (const auto &[date, entry] : dailyRotationScheduleDict) {
        const std::string suffix = Trim(entry.actionSuffix);
        if (suffix.empty()) {
            LogMessage("Empty suffix in gsheet for entry with date " + date + "; Skipping..");
            continue;
        }
        const std::string dated = GetNameWithNewDate(action, date, defaultNewName);
        // The last section of the dated name gives way to the entry's suffix. If there is no
        // delimiter, rfind returns npos and substr keeps the whole name.
        const std::string name =
            dated.substr(0, dated.rfind(SUFFIX_DELIMITER)) + std::string(SUFFIX_DELIMITER) + suffix;
        names.push_back(name);
        // AdjustTemplateSale, the preview and the table know a clone by its name alone, so this
        // link is how they find its times and art.
        actionNameToScheduleEntryDict[name] = entry;
    }
}

std::string ClonerSettings::GetNameWithNewDate(const TavroAction &action, std::string_view date,
                                               const std::string &defaultNewName) const {
    const std::string name = action.Name.value_or("");
    std::vector<std::string> parts = Split(name, '-');
    const std::vector<std::string> dateParts = Split(date, '-');
    // The name must have nine parts and the date two. With the date 03-15, a-b-c-d-e-01-02-f-g
    // becomes a-b-c-d-e-03-15-f-g, since positions 5 and 6, counted from 0, hold the date. A date
    // with a year has three parts and leads to the default name.
    if (date.empty() || parts.size() != 9 || dateParts.size() != 2)
        return defaultNewName;
    std::ranges::copy(dateParts, parts.begin() + 5);
    const std::string dated = Join("-", parts);
    // CloneTavroResource makes no clone under the original's own name, so a date that changes
    // nothing falls back on the default name.
    if (dated != name)
        return dated;
    LogMessage("New name unchanged from original Action (" + name + "); using default new name",
               {.logLevel = LogLevel::Warn});
    return defaultNewName;
}

std::vector<std::string> ClonerSettings::GetHousedAssetIds(const TavroResourcePtr &resource) {
    const auto mod = std::dynamic_pointer_cast<TavroModification>(resource);
    return mod && modSettings.cloneHousedActions ? Tavro::OrEmpty(mod->Actions) : std::vector<std::string>();
}

bool ClonerSettings::IsValidHousedAsset(const TavroResourcePtr &housedResource) {
    // Case doesn't matter: a blacklist entry Test also excludes a resource called my_test_action.
    // An empty blacklist excludes nothing.
    const std::string name = ToLower(housedResource->Name.value_or(""));
    return std::ranges::none_of(housedResourcesBlacklist,
                                [&](const std::string &part) { return Contains(name, ToLower(part)); });
}

// --- Table rows and messages ---

PexlarTavroResourceClonerSettings::ColumnHeaderInfo ClonerSettings::GetDataTableHeaderInfo() {
    // Titles and widths are parallel lists of ten, and GetResourceDataRow has to return ten cells
    // in the same order. A new column needs a change in both places, and in the COLUMN_ constants
    // if it shifts the columns they refer to.
    return {{"Id", "Type", "SubType", "Original Name", "New Name", "Base URL", "Cloned/Updated URL", "AUX1", "AUX2",
             "AUX3"},
            {70, 120, 120, 250, 250, 400, 400, 140, 140, 140},
            COLUMN_ID,
            COLUMN_NEW_NAME,
            COLUMN_CLONED_URL};
}

std::vector<std::string> ClonerSettings::GetResourceDataRow(const TavroResourcePtr &resource,
                                                            const std::string &newName) {
    const auto [mainType, subType, isCrm] = GetResourceTypeInfo(*resource);
    // Finds an entry only after GetNewResourceNames has run, as that fills the map. For a
    // scheduled clone the AUX columns show the art's file name without folder and extension
    // (Art/summer.json gives summer), the start and the end. The cell for the cloned URL is left
    // empty.
    const DailyRotationScheduleEntry *const entry = actionNameToScheduleEntryDict.Find(newName);
    return {resource->Id.value_or(""),
            mainType,
            (isCrm ? "(CRM) " : "") + subType,
            resource->Name.value_or(""),
            newName,
            PexlarTavroManager::For(tavroEnvironment)->GetResourceURL(resource.get()),
            "",
            entry ? std::filesystem::path(entry->art).stem().string() : "-",
            entry ? TimeText(entry->unixStartTime, "-") : "-",
            entry ? TimeText(entry->unixEndTime, "-") : "-"};
}

std::string ClonerSettings::GetPreviewDescription(const std::string &newResourceName,
                                                  const TavroResourcePtr &originalResource) {
    std::string type = ResourceKind::ClassOf(*originalResource), detail;
    if (const auto action = std::dynamic_pointer_cast<TavroAction>(originalResource)) {
        type += " (" + action->Type.value_or("") + ")";
        // Checks the kinds in the same order as AdjustAction, so the preview names the part that
        // the clone will change. The two have to stay in step when a kind is added.
        if (const auto gem = TryGetGemInfo(*action)) {
            detail = gemSettings.ToString() + ", GemId: " + gem->eventId + " -> " +
                     GetNewData(gemSettings.gemIdUpdateInfo, gem->eventId);
        } else if (const auto quest = TryGetQuestInfo(*action)) {
            const std::string key(quest->questKey->AsText());
            detail = ", Quest Key: " + key + " -> " + GetNewData(questActionSettings.questIdUpdateInfo, key);
        } else if (action->Type == ACTION_TYPE_CRM) {
            // An entry takes precedence over the settings here, as it does in AdjustTemplateSale.
            const DailyRotationScheduleEntry *const entry = actionNameToScheduleEntryDict.Find(newResourceName);
            detail = "Schedule - " + (entry ? entry->ToString() : templateSaleSettings.ToString());
        }
    } else if (const auto test = std::dynamic_pointer_cast<TavroABTest>(originalResource))
        detail = "Salt: " + GetNewData(abTestSettings.saltUpdateInfo, test->ModulusSalt.value_or(""));
    return "[" + type + "]: " + originalResource->Name.value_or("") + " -> " + newResourceName + "\t(" + detail + ")";
}

std::string ClonerSettings::GetSuccessfulOpLogMessage(ResourceOp op, const TavroResourcePtr &newResource) {
    std::string addition;
    // The ids are read from the resource that was written, so after a clone the message shows the
    // new ones.
    if (const auto action = std::dynamic_pointer_cast<TavroAction>(newResource)) {
        if (const auto gem = TryGetGemInfo(*action))
            addition = " with EventId (" + gem->eventId + ")";
        else if (const auto quest = TryGetQuestInfo(*action))
            addition = " with Quest Key (" + std::string(quest->questKey->AsText()) + ")";
    } else if (const auto test = std::dynamic_pointer_cast<TavroABTest>(newResource))
        addition = " with Salt (" + test->ModulusSalt.value_or("") + ")";
    return Format("{0} {1} (id={2}) '{3}' {4}", NameOf(op), ResourceKind::ClassOf(*newResource),
                  newResource->Id.value_or(""), newResource->Name.value_or(""), addition);
}

// --- Actions ---

void ClonerSettings::AdjustAction(TavroAction &action) const {
    if (!action.Template)
        return;
    // Copies of a dictionary share its contents, so copying the template isn't enough: the inputs
    // are cloned too. Otherwise the changes below could reach the original, which may be cloned
    // again under another name. Null inputs become an empty dictionary that can be written to.
    action.Template = std::make_shared<Tavro::Template>(*action.Template);
    Dictionary &inputs = action.Template->TemplateInputs;
    inputs = inputs ? Value(inputs).Clone().AsDictionary() : Dictionary();
    // The infos are taken after the copying because they point into the inputs; taken earlier,
    // they would lead to the old ones. An action gets one of these adjustments at most.
    if (const auto gem = TryGetGemInfo(action))
        AdjustGemEvent(action, *gem);
    else if (const auto quest = TryGetQuestInfo(action))
        *quest->questKey = GetNewData(questActionSettings.questIdUpdateInfo, quest->questKey->AsText());
    else if (action.Type == ACTION_TYPE_CRM)
        AdjustTemplateSale(action);
}

void ClonerSettings::AdjustGemEvent(const TavroAction &action, const GemInfo &gem) const {
    const auto warn = [&](std::string_view missing) {
        LogMessage(Format("Action {0} is missing {1} in template inputs.", action.Name, missing),
                   {.logLevel = LogLevel::Warn});
    };
    // A missing id doesn't keep the times from being changed. A missing startCadence ends the
    // method, since dtstart and until are written into it.
    if (gem.eventId.empty())
        warn("'eventId'");
    else
        InputsOf(action).Set(GEM_EVENT_ID, GetNewData(gemSettings.gemIdUpdateInfo, gem.eventId));
    if (!gem.startCadence)
        return warn("startCadence");
    if (gemSettings.dtstart > 0)
        gem.startCadence.Set("dtstart", gemSettings.dtstart);
    if (gemSettings.until > 0)
        gem.startCadence.Set("until", gemSettings.until);
}

static TimeFieldAction MergeTimeFields(const Dictionary &inputs, std::string_view key, int64_t value) {
    // Zero leaves the field alone, a negative value removes it and a positive one sets it.
    // AdjustTemplateSale uses the same rule for maxTimerStarts, and needs the returned action to
    // decide about the run time.
    if (value == 0)
        return TimeFieldAction::None;
    if (value < 0) {
        inputs.Remove(key);
        return TimeFieldAction::Remove;
    }
    inputs.Set(key, value);
    return TimeFieldAction::Set;
}

static void MergeStringList(const Dictionary &inputs, std::string_view key, const std::vector<std::string> &texts) {
    if (texts.empty())
        return;
    // A single "-1" is the sign to remove the list, in line with negative numbers elsewhere. Other
    // texts replace the old list as a whole, and an empty setting changes nothing.
    if (texts == std::vector<std::string>{"-1"}) {
        inputs.Remove(key);
        return;
    }
    const List list;
    for (const std::string &text : texts)
        list.Add(text);
    inputs.Set(key, list);
}

static void MergeCompletedTotals(const Dictionary &inputs, std::string_view key,
                                 const TemplateSaleSettings::CompletedTotals &totals) {
    if (totals.allTotal < 0 && totals.sessionTotal < 0) {
        inputs.Remove(key);
        return;
    }
    // The new value is built from nothing. A positive total is written, 0 takes over the existing
    // total and a negative one leaves the part out. With all at 5 and session at 2 in the inputs,
    // settings of 0 and -1 give all at 5 alone. Members other than total aren't carried over.
    const Dictionary existing = DictionaryAt(inputs, key), merged;
    for (const auto &[part, wanted] : {std::pair("all", totals.allTotal), {"session", totals.sessionTotal}}) {
        int64_t total = wanted;
        const Dictionary before = DictionaryAt(existing, part);
        if (const Value *const kept = before && wanted == 0 ? before.Find("total") : nullptr; kept && kept->IsNumber())
            total = Convert<int64_t>(*kept);
        if (total >= 1)
            merged.Set(part, Dictionary{{"total", total}});
    }
    if (!merged.IsEmpty())
        inputs.Set(key, merged);
}

// Merges the changes into the target, member by member. Lists are replaced, and nulls change nothing.
static void MergeObjects(const Dictionary &target, const Dictionary &changes) {
    // The target {a: {x: 1, y: 2}, b: [1]} with the changes {a: {y: 3}, b: [2], c: null} becomes
    // {a: {x: 1, y: 3}, b: [2]}. The inner dictionary is changed in place, so it needn't be set
    // again.
    for (const auto &[key, value] : changes) {
        if (const Dictionary inner = DictionaryAt(target, key); inner && value.IsDictionary())
            MergeObjects(inner, value.AsDictionary());
        else if (!value.IsNull())
            target.Set(key, value);
    }
}

void ClonerSettings::MergeArtSettingsJson(const Dictionary &inputs, const Norvex::TextAsset *artSettingsJson) const {
    if (!artSettingsJson)
        return;
    // The text is parsed anew on each call, so two clones don't share parts of the art. If it is
    // no JSON, that is logged and the cloning goes on.
    try {
        const Value art = Json::Parse(artSettingsJson->Text());
        if (const Dictionary data = inputs["data"].AsDictionary())
            MergeObjects(data, art.AsDictionary());
    } catch (const std::exception &error) {
        LogMessage(std::string("Failed to parse art settings json: ") + error.what());
    }
}

void ClonerSettings::AdjustTemplateSale(const TavroAction &action) const {
    const Dictionary &inputs = InputsOf(action);
    // Works on a copy, because a schedule entry replaces values for this one clone and must not
    // alter the settings for the next.
    TemplateSaleSettings sale = templateSaleSettings.Clone();
    if (const DailyRotationScheduleEntry *const entry = actionNameToScheduleEntryDict.Find(action.Name.value_or(""))) {
        // Both times come from the entry even if they are 0. An empty cell then leaves the field
        // as the original has it and doesn't fall back on the settings.
        sale.startTime = entry->unixStartTime;
        sale.endTime = entry->unixEndTime;
        bool hasMacro = false;
        std::filesystem::path path = PexlarUtils::ExpandPath(entry->art, hasMacro);
        if (!path.empty()) {
            // The art cell may omit the extension: Art/summer is loaded as Art/summer.json. If
            // loading fails, the settings' art stays in use.
            if (!path.has_extension())
                path += ".json";
            if (const auto art = PexlarAssetDatabase::LoadAssetAtPath<Norvex::TextAsset>(path.string()))
                sale.artSettingsJson = art;
            else
                LogMessage("Failed to load art settings json at path " + path.string() + " for action " + *action.Name,
                           {.logLevel = LogLevel::Warn});
        }
    }
    const TimeFieldAction start = MergeTimeFields(inputs, "startTime", sale.startTime);
    const TimeFieldAction end = MergeTimeFields(inputs, "endTime", sale.endTime);
    // The run time is derived if the settings leave it at 0 and both ends were written: a start of
    // 1000 and an end of 5000 give 4000 milliseconds. With just one end written, the difference
    // would mean nothing.
    if (start == TimeFieldAction::Set && end == TimeFieldAction::Set && sale.runTime == 0)
        sale.runTime = sale.endTime - sale.startTime;
    MergeTimeFields(inputs, "runTime", sale.runTime);
    MergeTimeFields(inputs, "maxTimerStarts", sale.maxTimerStarts);
    MergeStringList(inputs, "expressions", sale.expressions);
    MergeCompletedTotals(inputs, "completedLimits", sale.completedLimits);
    MergeCompletedTotals(inputs, "completedCooldowns", sale.completedCooldowns);
    MergeArtSettingsJson(inputs, sale.artSettingsJson.Get());
}

// --- Cloning ---

void ClonerSettings::BeginRun(PexlarTavroManager &manager) {
    // Shared ownership keeps the manager alive for continuations that run later. The remembered
    // futures belong to one run; kept longer, they would hand out old results instead of cloning
    // again.
    runManager = manager.shared_from_this();
    clonedActions.clear();
}

ResultFuture ClonerSettings::Send(const std::shared_ptr<TavroResource> &clone, bool isUpdate) {
    return runManager->DoResourceOp(isUpdate ? ResourceOp::Update : ResourceOp::Create, clone);
}

ResultFuture ClonerSettings::CloneTavroResource(const TavroResourcePtr &originalResource, const std::string &newName,
                                                const ResourcesByKind &duplicateNames, const HousedAssets &housedAssets,
                                                LogParents &logParents, int32_t batchLogParentId) {
    const ResourceMap *const taken = duplicateNames.Find(ResourceKind::ClassOf(*originalResource));
    // If the new name is taken, the clone adopts the id of the resource that has it and is sent as
    // an update instead of a create.
    const TavroResourcePtr existing = taken ? taken->Find(newName) : nullptr;
    const std::shared_ptr<TavroResource> clone =
        originalResource->CloneNew(newName, existing ? existing->Id : std::nullopt);
    const Norvex::LogOptions line{.logLevel = LogLevel::Info,
                                  .parentingBehavior = LogParenting::AttachToParent | LogParenting::SetAsParent,
                                  .parentOverride = batchLogParentId};
    LogMessage(Format("Processing {0}: {1} -> {2}", ResourceKind::ClassOf(*clone), originalResource->ToString(),
                      clone->ToString()),
               line);

    const auto logged = [&](const ResultFuture &future) {
        // Links the future to the log line above, so that messages about its result can be placed
        // beneath it. Nothing is stored if the override still holds the batch's id.
        if (line.parentOverride != batchLogParentId)
            logParents[future] = *line.parentOverride;
        return future;
    };
    if (newName == originalResource->Name) {
        // The resource is an action of a modification. It can't be cloned under its own name, so the modification's
        // clone gets the original action.
        LogMessage("The clone of " + newName + " needs another name. The original stays in its place.",
                   {.logLevel = LogLevel::Warn,
                    .parentingBehavior = LogParenting::AttachToParent,
                    .parentOverride = batchLogParentId});
        PexlarError unchanged;
        // Has the form of a successful write, so SendWithActions puts the original's id into the
        // list without a special case.
        unchanged.data = Value::Box(WrittenResource{originalResource, ResourceOp::Update});
        return logged(Kelvane::CommonSdk::CompletedFuture(PexlarTavroManager::Executor(), unchanged));
    }
    // An action housed by two modifications is cloned once under a given name; the second request
    // gets the first one's future, even if that is still pending. The new name is part of the key
    // because one action can have several clones.
    const std::pair place(originalResource->Id.value_or(""), newName);
    if (const auto cloned = clonedActions.find(place); cloned != clonedActions.end())
        return logged(cloned->second);

    if (auto *const container = dynamic_cast<Tavro::ITavroResourceContainer *>(clone.get())) {
        // The clone goes into SETUP whatever state the original is in, and its priority rises by
        // one, from 5 to 6 for example. This holds for updates too.
        container->State = PexlarTavroManager::TavroResourceStates::SETUP;
        ++container->Priority;
    }
    if (const auto test = std::dynamic_pointer_cast<TavroABTest>(clone))
        test->ModulusSalt = GetNewData(abTestSettings.saltUpdateInfo, test->ModulusSalt.value_or(""));
    else if (const auto action = std::dynamic_pointer_cast<TavroAction>(clone))
        AdjustAction(*action);
    // Housed actions go first, through this same method. They are given no housed assets of their
    // own, so the recursion ends after one level. Invalid entries are left out, as are the null
    // futures of a parsing-only run.
    std::vector<ResultFuture> actions;
    LogParents lines;
    const auto *const housed = housedAssets.Find(originalResource->Id.value_or(""));
    for (const auto &[id, info] : housed ? *housed : Tavro::OrderedMap<HousedAssetInfo>()) {
        const ResultFuture action =
            info.IsValid() ? CloneTavroResource(info.OriginalHousedAsset, info.NewHousedAssetName, duplicateNames, {},
                                                lines, line.parentOverride.value_or(batchLogParentId))
                           : nullptr;
        if (action)
            actions.push_back(action);
    }
    // Placed after the adjustments and the housed actions, so that a parsing-only run still goes
    // through them and logs their warnings, but sends nothing. Callers must expect a null future.
    if (debugParsingOnly) {
        LogMessage("Parsing only: " + newName, {.logLevel = LogLevel::Warn});
        return nullptr;
    }
    const auto mod = std::dynamic_pointer_cast<TavroModification>(clone);
    // A modification with housed clones has to wait for their ids. Without them it is sent at
    // once, with the action list it already has.
    const ResultFuture future = mod && !actions.empty()
                                    ? SendWithActions(mod, existing != nullptr, actions, lines, line)
                                    : Send(clone, existing != nullptr);
    if (std::dynamic_pointer_cast<TavroAction>(clone))
        clonedActions[place] = future;
    return logged(future);
}

ResultFuture ClonerSettings::SendWithActions(const std::shared_ptr<TavroModification> &clone, bool isUpdate,
                                             const std::vector<ResultFuture> &actions, const LogParents &lines,
                                             const Norvex::LogOptions &ownLine) {
    // The continuation may run when the caller's locals are gone, so the lists and log options are
    // captured by copy, and the Ref keeps the settings alive.
    return Kelvane::CommonSdk::AllOf(PexlarTavroManager::Executor(), actions)
        ->Then([=, self = Ref<WendalTavroResourceClonerSettings>(this)]() -> ResultFuture {
            std::vector<std::string> ids;
            for (const ResultFuture &action : actions) {
                const PexlarError result = action->Value();
                const auto *const written = result.data.Unbox<WrittenResource>();
                const auto line = lines.find(action);
                Norvex::LogOptions place{.parentingBehavior = LogParenting::OverwriteParent};
                place.parentOverride = line == lines.end() ? std::nullopt : std::optional(line->second);
                // Data of another kind counts as a failure just like an error. It is logged under
                // the action's own line if that is known, and the loop goes on so that the
                // remaining results are reported too.
                if (!written || !result.NoError()) {
                    self->LogMessage("[Housed] Failed to clone/update housed asset for mod '" +
                                         clone->Name.value_or("") +
                                         "': Check http error in Hostside Console: " + result.ErrorMessage(true),
                                     place);
                    continue;
                }
                ids.push_back(written->resource->Id.value_or(""));
                place.logLevel = LogLevel::Info;
                place.success = true;
                self->LogMessage("[Housed]: " + self->GetSuccessfulOpLogMessage(written->op, written->resource), place);
            }
            // All or nothing: with three actions and one failure there are two ids, and the list
            // stays as it was, so that the modification doesn't lose an action. It is sent in
            // either case.
            if (ids.size() == actions.size())
                clone->Actions = std::move(ids);
            else
                self->LogMessage(
                    "Errors with Cloned/Updated housed actions; unchanged actions in mod " + clone->Name.value_or(""),
                    {.parentingBehavior = LogParenting::AttachToParent, .parentOverride = ownLine.parentOverride});
            return self->Send(clone, isUpdate);
        });
}

// --- Sales ---

ResultFuture ClonerSettings::AddToTrigger(const std::vector<std::shared_ptr<TavroAction>> &crmActions) {
    const auto &[enabled, triggerName, subTriggerType, removes] = templateSaleSettings.assignToTrigger;
    // Null tells the caller that there is nothing to wait for, be it for want of settings or of
    // actions.
    if (!enabled || triggerName.empty() || subTriggerType.empty() || crmActions.empty())
        return nullptr;
    return runManager->FindResources<TavroTrigger>({triggerName})
        ->Then([=, manager = runManager,
                self = Ref<WendalTavroResourceClonerSettings>(this)](const PexlarError &found) -> ResultFuture {
            PexlarError result = found;
            if (!result.NoError())
                return Kelvane::CommonSdk::CompletedFuture(PexlarTavroManager::Executor(), result);
            const auto trigger = found.data.Unbox<ResourceMap>()->Find<TavroTrigger>(
                self->templateSaleSettings.assignToTrigger.triggerName);
            if (!trigger)
                result.SetException("Trigger not found");
            else
                result = self->ChangeTrigger(*trigger, crmActions);
            // Text as data is ChangeTrigger's sign that nothing changed. No patch is sent then,
            // and the text itself is the result.
            if (!result.NoError() || result.data.IsText())
                return Kelvane::CommonSdk::CompletedFuture(PexlarTavroManager::Executor(), result);
            return manager->DoResourceOp(ResourceOp::Patch, trigger)->Then([=](PexlarError patched) {
                const auto &how = self->templateSaleSettings.assignToTrigger;
                if (patched.NoError())
                    patched.data =
                        Format("Action(s) {0} trigger ({1}:{2}) successfully; Verify on Tavro web.",
                               how.remove ? "removed from" : "added to", how.triggerName, how.subTriggerType);
                return patched;
            });
        });
}

// Adds the actions to the trigger or, if the settings say so, removes them. If this changes nothing, the result's data
// says so.
PexlarError ClonerSettings::ChangeTrigger(TavroTrigger &trigger,
                                          const std::vector<std::shared_ptr<TavroAction>> &crmActions) const {
    const auto &how = templateSaleSettings.assignToTrigger;
    TavroTrigger::Platform *const platform = trigger.Platforms ? trigger.Platforms->Find("default") : nullptr;
    PexlarError result;
    // A missing platform is an error and isn't created, unlike the lists below, which are filled
    // in so that a first action can be added.
    if (!platform) {
        result.SetException("Trigger [" + how.triggerName + "] does not have 'default' platform");
        return result;
    }
    if (!platform->SubTriggers)
        platform->SubTriggers = std::vector<TavroTrigger::SubTrigger>();
    auto &subTriggers = *platform->SubTriggers;
    auto subTrigger = std::ranges::find(subTriggers, how.subTriggerType, &TavroTrigger::SubTrigger::Type);
    // In a removal this may add an empty sub-trigger, but then the count stays 0 and AddToTrigger
    // sends nothing.
    if (subTrigger == subTriggers.end())
        subTrigger = subTriggers.insert(subTriggers.end(), {.Type = how.subTriggerType});
    if (!subTrigger->Actions)
        subTrigger->Actions = std::vector<TavroTrigger::SubTrigger::ActionInfo>();
    auto &listed = *subTrigger->Actions;
    // One call either adds or removes, so an equal count at the end means no change. An action
    // that is already listed isn't added twice, while a removal takes out every entry with its id.
    const size_t count = listed.size();
    for (const auto &action : crmActions) {
        if (how.remove)
            std::erase_if(listed, [&](const auto &each) { return each.Id == action->Id; });
        else if (std::ranges::find(listed, action->Id, &TavroTrigger::SubTrigger::ActionInfo::Id) == listed.end())
            listed.push_back({action->Id, how.subTriggerType == TavroTrigger::SubTrigger::Types::RANDOM
                                              ? std::optional(1)
                                              : std::nullopt});
    }
    if (listed.size() == count)
        result.data = "Trigger actions unchanged";
    return result;
}

// --- Files ---

using DataReplacementMode = ClonerSettings::DataReplacementMode;
// A new mode needs its text here as well as a branch in GetNewData, which treats a mode that it
// doesn't know like Append.
DESCRIBED_ENUM(DataReplacementMode, "LevelEditor.WendalTavroResourceClonerSettings.DataReplacementMode",
               {"Ignore", DataReplacementMode::Ignore}, {"Append", DataReplacementMode::Append},
               {"Replace", DataReplacementMode::Replace},
               {"ReplaceLastSection", DataReplacementMode::ReplaceLastSection})

void ClonerSettings::DataUpdateInfo::Describe(TypeDescription<DataUpdateInfo> type) {
    type.Fields<&DataUpdateInfo::updateMode, &DataUpdateInfo::valueSuffix>();
}
void ClonerSettings::ABTestSettings::Describe(TypeDescription<ABTestSettings> type) {
    type.Fields<&ABTestSettings::saltUpdateInfo>();
}
void ClonerSettings::ModSettings::Describe(TypeDescription<ModSettings> type) {
    type.Fields<&ModSettings::cloneHousedActions>();
}
void ClonerSettings::GemSettings::Describe(TypeDescription<GemSettings> type) {
    // Both times are Unix milliseconds and carry DatedTime, unlike the fields that are described
    // as plain values.
    type.Fields<&GemSettings::gemIdUpdateInfo>()
        .Field<&GemSettings::dtstart>("dtstart", DatedTime())
        .Field<&GemSettings::until>("until", DatedTime());
}
void ClonerSettings::QuestActionSettings::Describe(TypeDescription<QuestActionSettings> type) {
    type.Fields<&QuestActionSettings::questIdUpdateInfo>();
}
void TemplateSaleSettings::Describe(TypeDescription<TemplateSaleSettings> type) {
    using Self = TemplateSaleSettings;
    // The start and the end are points in time and get DatedTime; runTime is the span between them
    // and stays a plain number.
    type.Field<&Self::startTime>("startTime", DatedTime())
        .Field<&Self::endTime>("endTime", DatedTime())
        .Fields<&Self::runTime, &Self::expressions, &Self::completedLimits, &Self::completedCooldowns,
                &Self::maxTimerStarts, &Self::templateSaleDate, &Self::artSettingsJson,
                &Self::gSheetDailyRotatingSchedule, &Self::assignToTrigger>();
}
void TemplateSaleSettings::CompletedTotals::Describe(TypeDescription<CompletedTotals> type) {
    type.Fields<&CompletedTotals::allTotal, &CompletedTotals::sessionTotal>();
}
void TemplateSaleSettings::AssignToTrigger::Describe(TypeDescription<AssignToTrigger> type) {
    type.Fields<&AssignToTrigger::enabled, &AssignToTrigger::triggerName, &AssignToTrigger::subTriggerType,
                &AssignToTrigger::remove>();
}
void ClonerSettings::Describe(TypeDescription<WendalTavroResourceClonerSettings> type) {
    // The schedule maps, the manager and the remembered futures are left out on purpose of a run:
    // GetGSheetData, GetNewResourceNames and BeginRun fill them again.
    type.Base<PexlarTavroResourceClonerSettings>()
        .Fields<&ClonerSettings::nameUpdateInfo, &ClonerSettings::housedResourcesBlacklist,
                &ClonerSettings::abTestSettings, &ClonerSettings::modSettings, &ClonerSettings::gemSettings,
                &ClonerSettings::questActionSettings, &ClonerSettings::templateSaleSettings,
                &ClonerSettings::crmActionTypes>();
}
DESCRIBED_TYPE(ClonerSettings, "LevelEditor.WendalTavroResourceClonerSettings")

}
