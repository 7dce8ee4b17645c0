#include "LevelEditor/ProjectHooks/WendalTavroResourceClonerSettings.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Settings/ObjectEditor.h"
#include "Foundation/Text.h"

namespace LevelEditor {

using ClonerSettings = WendalTavroResourceClonerSettings;
using Kelvane::CommonSdk::LogLevel;
using Norvex::LogParenting;
using Tavro::TavroTrigger;

// --- Names ---

std::string ClonerSettings::DataUpdateInfo::GetNewData(const std::string &originalData, const std::string &backupSuffix,
                                                       bool stripNonAlphanumeric) const {
    std::string suffix = Trim(valueSuffix.empty() ? backupSuffix : valueSuffix);
    if (suffix.empty() || updateMode == DataReplacementMode::Ignore)
        return originalData;
    if (stripNonAlphanumeric)
        std::erase_if(suffix, [](char character) { return !std::isalnum(uint8_t(character)); });
    if (updateMode == DataReplacementMode::Replace)
        return suffix;
    std::string base = originalData;
    if (const size_t end = base.rfind(SUFFIX_DELIMITER);
        updateMode == DataReplacementMode::ReplaceLastSection && end != std::string::npos && end > 0)
        base.resize(end);
    return base + std::string(SUFFIX_DELIMITER) + suffix;
}

std::vector<std::string> ClonerSettings::GetNewResourceNames(const TavroResourcePtr &resource, bool) {
    return {nameUpdateInfo.GetNewData(resource->Name.value_or(""), "", false)};
}

std::vector<std::string> ClonerSettings::GetHousedAssetIds(const TavroResourcePtr &resource) {
    const auto mod = std::dynamic_pointer_cast<TavroModification>(resource);
    return mod && modSettings.cloneHousedActions ? Tavro::OrEmpty(mod->Actions) : std::vector<std::string>();
}

bool ClonerSettings::IsValidHousedAsset(const TavroResourcePtr &housedResource) {
    const std::string name = ToLower(housedResource->Name.value_or(""));
    return std::ranges::none_of(housedResourcesBlacklist,
                                [&](const std::string &part) { return Contains(name, ToLower(part)); });
}

// --- What is said of them ---

PexlarTavroResourceClonerSettings::ColumnHeaderInfo ClonerSettings::GetDataTableHeaderInfo() {
    return {{"Id", "Type", "SubType", "Original Name", "New Name", "Base URL", "Cloned/Updated URL"},
            {60, 110, 90, 140, 200, 300, 300},
            COLUMN_ID,
            COLUMN_NEW_NAME,
            COLUMN_CLONED_URL};
}

std::vector<std::string> ClonerSettings::GetResourceDataRow(const TavroResourcePtr &resource,
                                                            const std::string &newName) {
    const auto action = std::dynamic_pointer_cast<TavroAction>(resource);
    return {resource->Id.value_or(""),
            ResourceKind::ClassOf(*resource),
            action ? action->Type.value_or("") : "-",
            resource->Name.value_or(""),
            newName,
            PexlarTavroManager::For(tavroEnvironment)->GetResourceURL(resource.get()),
            ""};
}

std::string ClonerSettings::GetPreviewDescription(const std::string &newResourceName,
                                                  const TavroResourcePtr &originalResource) {
    std::string type = ResourceKind::ClassOf(*originalResource), detail;
    if (const auto action = std::dynamic_pointer_cast<TavroAction>(originalResource))
        type += " (" + action->Type.value_or("") + ")";
    if (const auto test = std::dynamic_pointer_cast<TavroABTest>(originalResource))
        detail =
            "\t(Salt: " +
            abTestSettings.saltUpdateInfo.GetNewData(test->ModulusSalt.value_or(""), nameUpdateInfo.valueSuffix, true) +
            ")";
    return "[" + type + "]: " + originalResource->Name.value_or("") + " -> " + newResourceName + detail;
}

std::string ClonerSettings::GetSuccessfulOpLogMessage(ResourceOp op, const TavroResourcePtr &newResource) {
    const auto test = std::dynamic_pointer_cast<TavroABTest>(newResource);
    return Format("{0} {1} (id={2}) '{3}'{4}", NameOf(op), ResourceKind::ClassOf(*newResource),
                  newResource->Id.value_or(""), newResource->Name.value_or(""),
                  test ? " with Salt (" + test->ModulusSalt.value_or("") + ")" : std::string());
}

// --- Cloning ---

ResultFuture ClonerSettings::Send(const std::shared_ptr<TavroResource> &clone, bool isUpdate) {
    return PexlarTavroManager::For(tavroEnvironment)
        ->DoResourceOp(isUpdate ? ResourceOp::Update : ResourceOp::Create, clone);
}

ResultFuture ClonerSettings::CloneTavroResource(const TavroResourcePtr &originalResource, const std::string &newName,
                                                const ResourcesByKind &duplicateNames, const HousedAssets &housedAssets,
                                                LogParents &logParents, int32_t batchLogParentId) {
    const ResourceMap *const taken = duplicateNames.Find(ResourceKind::ClassOf(*originalResource));
    const TavroResourcePtr existing = taken ? taken->Find(newName) : nullptr;
    const std::shared_ptr<TavroResource> clone =
        originalResource->CloneNew(newName, existing ? existing->Id : std::nullopt);
    const Norvex::LogOptions line{.logLevel = LogLevel::Info,
                                  .parentingBehavior = LogParenting::AttachToParent | LogParenting::SetAsParent,
                                  .parentOverride = batchLogParentId};
    LogMessage(
        Format("Processing {0}: {1} -> {2}", ResourceKind::ClassOf(*clone), originalResource->ToString(), newName),
        line);

    if (auto *const container = dynamic_cast<Tavro::ITavroResourceContainer *>(clone.get())) {
        container->State = PexlarTavroManager::TavroResourceStates::SETUP;
        ++container->Priority;
    }
    if (const auto test = std::dynamic_pointer_cast<TavroABTest>(clone))
        test->ModulusSalt =
            abTestSettings.saltUpdateInfo.GetNewData(test->ModulusSalt.value_or(""), nameUpdateInfo.valueSuffix, true);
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
    if (debugParsingOnly) {
        LogMessage("Parsing only: " + newName, {.logLevel = LogLevel::Warn});
        return nullptr;
    }
    const auto mod = std::dynamic_pointer_cast<TavroModification>(clone);
    const ResultFuture future = mod && !actions.empty() ? SendWithActions(mod, existing != nullptr, actions, lines)
                                                        : Send(clone, existing != nullptr);
    if (line.parentOverride != batchLogParentId)
        logParents[future] = *line.parentOverride;
    return future;
}

ResultFuture ClonerSettings::SendWithActions(const std::shared_ptr<TavroModification> &clone, bool isUpdate,
                                             const std::vector<ResultFuture> &actions, const LogParents &lines) {
    return Kelvane::CommonSdk::AllOf(PexlarTavroManager::Executor(), actions)
        ->Then([=, self = Ref<WendalTavroResourceClonerSettings>(this)]() -> ResultFuture {
            std::vector<std::string> ids;
            for (const ResultFuture &action : actions) {
                const PexlarError result = action->Value();
                const auto *const written = result.data.Unbox<WrittenResource>();
                const auto line = lines.find(action);
                Norvex::LogOptions place{.parentingBehavior = LogParenting::OverwriteParent};
                place.parentOverride = line == lines.end() ? std::nullopt : std::optional(line->second);
                if (!written || !result.NoError()) {
                    self->LogMessage("[Housed] Failed to clone/update housed asset for mod '" +
                                         clone->Name.value_or("") + "': " + result.ErrorMessage(true),
                                     place);
                    continue;
                }
                ids.push_back(written->resource->Id.value_or(""));
                place.logLevel = LogLevel::Info;
                place.success = true;
                self->LogMessage("[Housed]: " + self->GetSuccessfulOpLogMessage(written->op, written->resource), place);
            }
            if (ids.size() == actions.size())
                clone->Actions = std::move(ids);
            else
                self->LogMessage("Errors with Cloned/Updated housed actions; unchanged actions in mod " +
                                 clone->Name.value_or(""));
            return self->Send(clone, isUpdate);
        });
}

// --- Sales ---

ResultFuture ClonerSettings::AddToTrigger(const std::vector<std::shared_ptr<TavroAction>> &crmActions) {
    const auto &[enabled, triggerName, subTriggerType, removes] = templateSaleSettings.assignToTrigger;
    if (!enabled || triggerName.empty() || subTriggerType.empty() || crmActions.empty())
        return nullptr;
    const auto manager = PexlarTavroManager::For(tavroEnvironment);
    return manager->FindResources<TavroTrigger>({triggerName})
        ->Then([=, self = Ref<WendalTavroResourceClonerSettings>(this)](const PexlarError &found) -> ResultFuture {
            PexlarError result = found;
            if (!result.NoError())
                return Kelvane::CommonSdk::CompletedFuture(PexlarTavroManager::Executor(), result);
            const auto trigger = found.data.Unbox<ResourceMap>()->Find<TavroTrigger>(
                self->templateSaleSettings.assignToTrigger.triggerName);
            if (!trigger)
                result.SetException("Trigger not found");
            else
                result = self->ChangeTrigger(*trigger, crmActions);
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

// Gives a text where nothing has to be sent.
PexlarError ClonerSettings::ChangeTrigger(TavroTrigger &trigger,
                                          const std::vector<std::shared_ptr<TavroAction>> &crmActions) const {
    const auto &how = templateSaleSettings.assignToTrigger;
    TavroTrigger::Platform *const platform = trigger.Platforms ? trigger.Platforms->Find("default") : nullptr;
    PexlarError result;
    if (!platform) {
        result.SetException("Trigger [" + how.triggerName + "] does not have 'default' platform");
        return result;
    }
    if (!platform->SubTriggers)
        platform->SubTriggers = std::vector<TavroTrigger::SubTrigger>();
    auto &subTriggers = *platform->SubTriggers;
    auto subTrigger = std::ranges::find(subTriggers, how.subTriggerType, &TavroTrigger::SubTrigger::Type);
    if (subTrigger == subTriggers.end())
        subTrigger = subTriggers.insert(subTriggers.end(), {.Type = how.subTriggerType});
    if (!subTrigger->Actions)
        subTrigger->Actions = std::vector<TavroTrigger::SubTrigger::ActionInfo>();
    auto &listed = *subTrigger->Actions;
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
void ClonerSettings::TemplateSaleSettings::Describe(TypeDescription<TemplateSaleSettings> type) {
    type.Fields<&TemplateSaleSettings::assignToTrigger>();
}
void ClonerSettings::TemplateSaleSettings::AssignToTrigger::Describe(TypeDescription<AssignToTrigger> type) {
    type.Fields<&AssignToTrigger::enabled, &AssignToTrigger::triggerName, &AssignToTrigger::subTriggerType,
                &AssignToTrigger::remove>();
}
void ClonerSettings::Describe(TypeDescription<WendalTavroResourceClonerSettings> type) {
    type.Base<PexlarTavroResourceClonerSettings>()
        .Fields<&ClonerSettings::nameUpdateInfo, &ClonerSettings::housedResourcesBlacklist,
                &ClonerSettings::abTestSettings, &ClonerSettings::modSettings, &ClonerSettings::templateSaleSettings>();
}
DESCRIBED_TYPE(ClonerSettings, "LevelEditor.WendalTavroResourceClonerSettings")

}
