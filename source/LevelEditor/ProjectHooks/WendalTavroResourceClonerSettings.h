#pragma once

#include "Engine/Assets/TextAsset.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/Files/GSheetInfo.h"
#include "LevelEditor/LiveOps/PexlarTavroResourceClonerSettings.h"

namespace LevelEditor {

// Clones resources of the live configuration, such as modifications and sales, with the changes that are set below.
// Cloned modifications and A/B tests begin in the state "Setup".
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
        // Replaces the text after the last delimiter.
        ReplaceLastSection
    };

    // How a text differs in the clone.
    struct DataUpdateInfo {
        DataReplacementMode updateMode = DataReplacementMode::Append;
        std::string valueSuffix;

        // Returns the clone's text. backupSuffix is used if valueSuffix is empty.
        std::string GetNewData(const std::string &originalData, const std::string &backupSuffix,
                               bool stripNonAlphanumeric) const;

        static void Describe(TypeDescription<DataUpdateInfo> type);
    };
    struct ABTestSettings {
        // The salt of the test, which decides into which buckets the players fall.
        DataUpdateInfo saltUpdateInfo;

        static void Describe(TypeDescription<ABTestSettings> type);
    };
    struct ModSettings {
        // Whether the clone gets copies of the actions. Otherwise it has the same actions as the original.
        bool cloneHousedActions = false;

        static void Describe(TypeDescription<ModSettings> type);
    };
    // How the clone's user event differs. Times are in milliseconds since the Unix epoch.
    struct GemSettings {
        DataUpdateInfo gemIdUpdateInfo;
        // The start and the end of the event's repetition. Values below 1 change nothing.
        int64_t dtstart = -1;
        int64_t until = -1;

        std::string ToString() const;
        static void Describe(TypeDescription<GemSettings> type);
    };
    struct QuestActionSettings {
        DataUpdateInfo questIdUpdateInfo;

        static void Describe(TypeDescription<QuestActionSettings> type);
    };
    // How a sale's clone differs from it. For each number, 0 keeps the sale's value, and a negative number removes it.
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
            // Whether to remove the sales from the trigger instead of adding them.
            bool remove = false;

            bool Enabled() const override { return enabled; }
            std::string ItemId() const override { return triggerName; }

            static void Describe(TypeDescription<AssignToTrigger> type);
        };

        int64_t startTime = -1;
        int64_t endTime = -1;
        // The duration in milliseconds; -1 removes it. With a new start and end, 0 stands for the time between them.
        int64_t runTime = -1;
        // With an empty list, the clone keeps the sale's expressions. A single "-1" removes them.
        std::vector<std::string> expressions;
        CompletedTotals completedLimits;
        CompletedTotals completedCooldowns;
        int32_t maxTimerStarts = -1;
        // The new date in the sale's name: "07-14" turns "a-b-c-d-e-07-13-h-i" into "a-b-c-d-e-07-14-h-i".
        std::string templateSaleDate;
        // A JSON object that is merged into the sale's data.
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
        // The path of the text file with the art settings.
        std::string art;
        int64_t unixStartTime = 0;
        int64_t unixEndTime = 0;

        std::string ToString() const;
    };
    using Schedule = Tavro::OrderedMap<DailyRotationScheduleEntry>;

    // What was done to a time of the sale.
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

    // The user event that a TavroAction starts.
    struct GemInfo {
        std::string eventId;
        // The event's repetition, with its start ("dtstart") and its end ("until"); null if the action has none.
        Dictionary startCadence = nullptr;
    };
    static std::optional<GemInfo> TryGetGemInfo(const TavroAction &action);
    struct QuestInfo {
        // Points into the action's template, so that the key can be changed there.
        Value *questKey;
        Dictionary questData = nullptr;
    };
    static std::optional<QuestInfo> TryGetQuestInfo(const TavroAction &action);
    struct ResourceTypeInfo {
        std::string mainType;
        std::string subType;
        // Whether the resource is part of a campaign.
        bool isCrm;
    };
    ResourceTypeInfo GetResourceTypeInfo(const TavroResource &resource) const;

    // How the clone's name differs. Its suffix is also used for every other DataUpdateInfo that has none.
    DataUpdateInfo nameUpdateInfo;
    // The actions that a modification houses aren't cloned with it if their names contain one of these texts, in any
    // letter case.
    std::vector<std::string> housedResourcesBlacklist;
    ABTestSettings abTestSettings;
    ModSettings modSettings;
    GemSettings gemSettings;
    QuestActionSettings questActionSettings;
    TemplateSaleSettings templateSaleSettings;
    std::vector<std::string> crmActionTypes{"gift",       "mapBadge", "prefabSale", "sale",
                                            "storefront", "webLink",  "xpromo",     "crmCustomAction"};

    // The schedule of a sale's daily clones, once by date and once by the clone's name.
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

    // Gives a cloned action its own template, adapted to the clone. Until then, it shares the original's.
    void AdjustAction(TavroAction &action) const;
    void AdjustGemEvent(const TavroAction &action, const GemInfo &gem) const;
    void AdjustTemplateSale(const TavroAction &action) const;
    void MergeArtSettingsJson(const Dictionary &inputs, const Norvex::TextAsset *artSettingsJson) const;

    ResultFuture Send(const std::shared_ptr<TavroResource> &clone, bool isUpdate);
    // Sends the modification with its cloned actions, once these are there.
    ResultFuture SendWithActions(const std::shared_ptr<TavroModification> &clone, bool isUpdate,
                                 const std::vector<ResultFuture> &actions, const LogParents &lines,
                                 const Norvex::LogOptions &ownLine);
    PexlarError ChangeTrigger(Tavro::TavroTrigger &trigger,
                              const std::vector<std::shared_ptr<TavroAction>> &crmActions) const;

    // The manager that sends the clones of this run.
    std::shared_ptr<PexlarTavroManager> runManager;
    // This run's clones, by the originals' ids and the new names. Several modifications may need the same one.
    std::map<std::pair<std::string, std::string>, ResultFuture> clonedActions;
};

}
