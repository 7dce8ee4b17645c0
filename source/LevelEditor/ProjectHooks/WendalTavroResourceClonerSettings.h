#pragma once

#include "Engine/Assets/TextAsset.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/Files/GSheetInfo.h"
#include "LevelEditor/LiveOps/PexlarTavroResourceClonerSettings.h"

namespace LevelEditor {

// How this game's resources are cloned: under their names with a suffix or another date, in "Setup", modifications with
// their own copies of their actions, events at their new times, and sales into a campaign's trigger. A sheet can plan
// sales for many days: then each row makes a clone.
class WendalTavroResourceClonerSettings final : public PexlarTavroResourceClonerSettings {
public:
    static constexpr std::string_view SUFFIX_DELIMITER = "_";
    static constexpr std::string_view GEM_EVENT_ID = "eventId";
    static constexpr int32_t COLUMN_ID = 0, COLUMN_NEW_NAME = 4, COLUMN_CLONED_URL = 6;
    static constexpr int32_t COLUMN_AUX1 = 7, COLUMN_AUX2 = 8, COLUMN_AUX3 = 9;

    enum class DataReplacementMode : int32_t {
        Ignore,
        Append,
        Replace,
        // What follows the last delimiter.
        ReplaceLastSection
    };

    // How a text differs in the clone.
    struct DataUpdateInfo {
        DataReplacementMode updateMode = DataReplacementMode::Append;
        std::string valueSuffix;

        // Without a suffix of its own it takes the other one.
        std::string GetNewData(const std::string &originalData, const std::string &backupSuffix,
                               bool stripNonAlphanumeric) const;

        static void Describe(TypeDescription<DataUpdateInfo> type);
    };
    struct ABTestSettings {
        // Of the players' buckets.
        DataUpdateInfo saltUpdateInfo;

        static void Describe(TypeDescription<ABTestSettings> type);
    };
    struct ModSettings {
        // Otherwise the clone has the same actions.
        bool cloneHousedActions = false;

        static void Describe(TypeDescription<ModSettings> type);
    };
    // All times are in milliseconds since the Unix epoch.
    struct GemSettings {
        DataUpdateInfo gemIdUpdateInfo;
        // Of the event's repetition. Below 1 they stay as they are.
        int64_t dtstart = -1;
        int64_t until = -1;

        std::string ToString() const;
        static void Describe(TypeDescription<GemSettings> type);
    };
    struct QuestActionSettings {
        DataUpdateInfo questIdUpdateInfo;

        static void Describe(TypeDescription<QuestActionSettings> type);
    };
    // A number of 0 leaves what the sale has, and one below takes it out.
    struct TemplateSaleSettings {
        struct CompletedTotals {
            int32_t allTotal = -1;
            int32_t sessionTotal = -1;

            static void Describe(TypeDescription<CompletedTotals> type);
        };
        struct AssignToTrigger : IEnablableItem {
            bool enabled = false;
            std::string triggerName;
            std::string subTriggerType{Tavro::TavroTrigger::SubTrigger::Types::SEQUENTIAL};
            // Takes them out instead.
            bool remove = false;

            bool Enabled() const override { return enabled; }
            std::string ItemId() const override { return triggerName; }

            static void Describe(TypeDescription<AssignToTrigger> type);
        };

        int64_t startTime = -1;
        int64_t endTime = -1;
        // 0 with a new start and end: from the one to the other.
        int64_t runTime = -1;
        // None leaves those of the sale; a single "-1" takes them out.
        std::vector<std::string> expressions;
        CompletedTotals completedLimits;
        CompletedTotals completedCooldowns;
        int32_t maxTimerStarts = -1;
        // "07-14", for names such as "a-b-c-d-e-07-13-h-i".
        std::string templateSaleDate;
        // A JSON object that goes over the sale's data.
        Ref<Norvex::TextAsset> artSettingsJson;
        // A row for each day: "Active", "date", "ActionSuffix", "Art", "UnixStartTime" and "UnixEndTime".
        PexlarUtils::EnablableGSheetInfo gSheetDailyRotatingSchedule;
        AssignToTrigger assignToTrigger;

        TemplateSaleSettings Clone() const { return *this; }
        std::string ToString() const;
        static void Describe(TypeDescription<TemplateSaleSettings> type);
    };
    struct DailyRotationScheduleEntry {
        std::string date;
        std::string actionSuffix;
        // The path of a text with art settings.
        std::string art;
        int64_t unixStartTime = 0;
        int64_t unixEndTime = 0;

        std::string ToString() const;
    };
    using Schedule = Tavro::OrderedMap<DailyRotationScheduleEntry>;

    // What became of a time.
    enum class TimeFieldAction : int32_t { None, Set, Remove };

    ColumnHeaderInfo GetDataTableHeaderInfo() override;
    std::vector<std::string> GetResourceDataRow(const TavroResourcePtr &resource, const std::string &newName) override;
    void GetGSheetData() override;
    std::vector<std::string> GetNewResourceNames(const TavroResourcePtr &resource, bool isHousedAsset = false) override;
    std::string GetPreviewDescription(const std::string &newResourceName,
                                      const TavroResourcePtr &originalResource) override;
    std::string GetSuccessfulOpLogMessage(ResourceOp op, const TavroResourcePtr &newResource) override;
    void BeginRun(PexlarTavroManager &manager) override;
    ResultFuture CloneTavroResource(const TavroResourcePtr &originalResource, const std::string &newName,
                                    const ResourcesByKind &duplicateNames, const HousedAssets &housedAssets,
                                    LogParents &logParents, int32_t batchLogParentId) override;
    ResultFuture AddToTrigger(const std::vector<std::shared_ptr<TavroAction>> &crmActions) override;
    std::vector<std::string> GetHousedAssetIds(const TavroResourcePtr &resource) override;
    bool IsValidHousedAsset(const TavroResourcePtr &housedResource) override;

    // None for actions of other types.
    struct GemInfo {
        std::string eventId;
        // None where it has no such object.
        Dictionary startCadence = nullptr;
    };
    static std::optional<GemInfo> TryGetGemInfo(const TavroAction &action);
    struct QuestInfo {
        // The place of the text, in the action's template.
        Value *questKey;
        Dictionary questData = nullptr;
    };
    static std::optional<QuestInfo> TryGetQuestInfo(const TavroAction &action);
    struct ResourceTypeInfo {
        std::string mainType;
        std::string subType;
        // Part of a campaign.
        bool isCrm;
    };
    ResourceTypeInfo GetResourceTypeInfo(const TavroResource &resource) const;

    // Its suffix also serves where no other one is given.
    DataUpdateInfo nameUpdateInfo;
    // Parts of names, in any letter case.
    std::vector<std::string> housedResourcesBlacklist;
    ABTestSettings abTestSettings;
    ModSettings modSettings;
    GemSettings gemSettings;
    QuestActionSettings questActionSettings;
    TemplateSaleSettings templateSaleSettings;
    std::vector<std::string> crmActionTypes{"gift",       "mapBadge", "prefabSale", "sale",
                                            "storefront", "webLink",  "xpromo",     "crmCustomAction"};

    // By their dates, and by the names of the clones that they are for.
    Schedule dailyRotationScheduleDict;
    Schedule actionNameToScheduleEntryDict;

    static void Describe(TypeDescription<WendalTavroResourceClonerSettings> type);

private:
    std::string GetNewData(const DataUpdateInfo &info, std::string_view original) const {
        return info.GetNewData(std::string(original), nameUpdateInfo.valueSuffix, true);
    }
    void GetNewActionNames(const TavroAction &action, const std::string &defaultNewName,
                           std::vector<std::string> &names);
    std::string GetNameWithNewDate(const TavroAction &action, std::string_view date,
                                   const std::string &defaultNewName) const;

    // The original keeps its template.
    void AdjustAction(TavroAction &action) const;
    void AdjustGemEvent(const TavroAction &action, const GemInfo &gem) const;
    void AdjustTemplateSale(const TavroAction &action) const;
    void MergeArtSettingsJson(const Dictionary &inputs, const Norvex::TextAsset *artSettingsJson) const;

    ResultFuture Send(const std::shared_ptr<TavroResource> &clone, bool isUpdate);
    // Once its actions are cloned, the modification gets them.
    ResultFuture SendWithActions(const std::shared_ptr<TavroModification> &clone, bool isUpdate,
                                 const std::vector<ResultFuture> &actions, const LogParents &lines,
                                 const Norvex::LogOptions &ownLine);
    PexlarError ChangeTrigger(Tavro::TavroTrigger &trigger,
                              const std::vector<std::shared_ptr<TavroAction>> &crmActions) const;

    // Where this run sends its clones.
    std::shared_ptr<PexlarTavroManager> runManager;
    // Of this run, by the originals' ids and the new names: several modifications may need the same one.
    std::map<std::pair<std::string, std::string>, ResultFuture> clonedActions;
};

}
