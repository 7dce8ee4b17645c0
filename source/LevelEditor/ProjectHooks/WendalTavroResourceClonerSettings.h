#pragma once

#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/LiveOps/PexlarTavroResourceClonerSettings.h"

namespace LevelEditor {

// How this game's resources are cloned: under their names with a suffix, in "Setup", modifications with their own
// copies of their actions, and sales into a campaign's trigger.
class WendalTavroResourceClonerSettings final : public PexlarTavroResourceClonerSettings {
public:
    static constexpr std::string_view SUFFIX_DELIMITER = "_";
    static constexpr int32_t COLUMN_ID = 0, COLUMN_NEW_NAME = 4, COLUMN_CLONED_URL = 6;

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
    struct TemplateSaleSettings {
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

        AssignToTrigger assignToTrigger;

        static void Describe(TypeDescription<TemplateSaleSettings> type);
    };

    ColumnHeaderInfo GetDataTableHeaderInfo() override;
    std::vector<std::string> GetResourceDataRow(const TavroResourcePtr &resource, const std::string &newName) override;
    void GetGSheetData() override {}
    std::vector<std::string> GetNewResourceNames(const TavroResourcePtr &resource, bool isHousedAsset = false) override;
    std::string GetPreviewDescription(const std::string &newResourceName,
                                      const TavroResourcePtr &originalResource) override;
    std::string GetSuccessfulOpLogMessage(ResourceOp op, const TavroResourcePtr &newResource) override;
    ResultFuture CloneTavroResource(const TavroResourcePtr &originalResource, const std::string &newName,
                                    const ResourcesByKind &duplicateNames, const HousedAssets &housedAssets,
                                    LogParents &logParents, int32_t batchLogParentId) override;
    ResultFuture AddToTrigger(const std::vector<std::shared_ptr<TavroAction>> &crmActions) override;
    std::vector<std::string> GetHousedAssetIds(const TavroResourcePtr &resource) override;
    bool IsValidHousedAsset(const TavroResourcePtr &housedResource) override;

    DataUpdateInfo nameUpdateInfo;
    // Parts of names, in any letter case.
    std::vector<std::string> housedResourcesBlacklist;
    ABTestSettings abTestSettings;
    ModSettings modSettings;
    TemplateSaleSettings templateSaleSettings;

    static void Describe(TypeDescription<WendalTavroResourceClonerSettings> type);

private:
    ResultFuture Send(const std::shared_ptr<TavroResource> &clone, bool isUpdate);
    // Once its actions are cloned, the modification gets them.
    ResultFuture SendWithActions(const std::shared_ptr<TavroModification> &clone, bool isUpdate,
                                 const std::vector<ResultFuture> &actions, const LogParents &lines);
    PexlarError ChangeTrigger(Tavro::TavroTrigger &trigger,
                              const std::vector<std::shared_ptr<TavroAction>> &crmActions) const;
};

}
