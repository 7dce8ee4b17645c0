#pragma once

#include "LevelEditor/Configuration/PexlarCommonSettings.h"
#include "LevelEditor/Economy/EconomyRewardHelper.h"
#include "LevelEditor/Fields/EnablableItemInfo.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

namespace LevelEditor {

// Reports the offers and rewards in the listed modifications and A/B tests of the live configuration, or how they
// differ from the planning sheets. A report is a text with tabs, for spreadsheets. It also goes to the clipboard.
class EconomyTesterSettings final : public PexlarCommonURLSettings, private RoutineOwner {
public:
    static constexpr std::string_view ACTION_REWARD_TYPE_QUEST = "__gs.quests.";
    static constexpr std::string_view ACTION_REWARD_TYPE_STORE_1 = "store.";
    // The start of the configuration paths of the game's own products. Escaped dots are part of a key, the others
    // separate keys.
    static constexpr std::string_view ACTION_REWARD_TYPE_STORE_2 = "store.com\\.pelloq\\.tarrowby\\.";
    // The start of configuration paths that say where and when packs are offered. Reports skip these, since they give
    // nothing.
    static constexpr std::string_view ACTION_PLACE_TYPE = "offers.";
    static constexpr std::string_view TEST_ACTION_DELIMITER = EconomyRewardHelper::TEST_ACTION_DELIMITER;

    enum class ReportType : int32_t {
        // A tree: the resource, its cohorts, its groups, their actions and offers.
        TavroDataFormatA,
        // A table with a line for each offer: its resource, group and action, and its rewards.
        TavroDataFormatB,
        // A table of the differences between the live offers and the planning sheets.
        CompareTavroToPmData
    };

    // A group of offers and its planning sheet. itemId is an A/B test's variant, or "mod" for all modifications of the
    // live configuration.
    struct TestVariantEnablableItemInfo : EnablableItemInfo {
        PexlarUtils::GSheetInfo gSheetInfo;

        static void Describe(TypeDescription<TestVariantEnablableItemInfo> type);
    };

    // Calls resultAction later, and only if there is a report.
    void GenerateReport(ResultAction resultAction, LogAction logAction);
    void ClearDataCache();

    ReportType reportType = ReportType::TavroDataFormatA;
    // Whether the report TavroDataFormatB lists only the first store item of each action, and only the first lemonade
    // sale of each group.
    bool filterOutRepeatData = false;
    std::vector<TestVariantEnablableItemInfo> validTestGroups;
    int32_t cohortSizeLimit = 100;
    int32_t actionSizeLimit = 1000;

    static void Describe(TypeDescription<EconomyTesterSettings> type);

private:
    using SkuValues = EconomyRewardHelper::RewardFormatter::SkuValues;
    struct Container {
        TavroResourcePtr resource;
        Tavro::ITavroResourceContainer *content;
        // The resource's name, and its page in the console.
        std::string name, url;
    };
    using Containers = std::vector<Container>;

    Routine _GenerateReportGetResources(std::vector<std::string> containerIds);
    // Adds the answer to the cache. If the service doesn't answer, logs that and returns false.
    bool TakeResources(const PexlarError &result, ResourceMap &cache);
    Containers FindContainers(const std::vector<std::string> &ids);
    void WriteReport(const Containers &containers);

    void _GenerateTavroReportFormatA(const Containers &containers);
    void AppendCohorts(const Container &container);
    void AppendActions(const std::vector<std::string> &actionIds);

    // Writes the report for one group; if testGroup is null, for all groups.
    void _GenerateTavroReportFormatB(const Containers &containers, const std::string *testGroup = nullptr);
    std::string GetCohortSegmentationInfo(const Container &container);
    void AppendActions(const std::vector<std::string> &actionIds, const std::string &groupBase,
                       const Container &container);

    void _GenerateComparisonReport(const Containers &containers);
    SkuValues ReadPlan(const PexlarUtils::GSheetKeyValueInfo &sheet);
    void CompareEconomyData(const SkuValues &tavroData, const SkuValues &plannedData, const std::string &testGroup);

    // Adds a line for each offer, after indentLevel tabs.
    void ParseActionRewards(const TavroAction &action, size_t indentLevel, std::string &text,
                            bool addFirstStoreItemOnly = false, SkuValues *values = nullptr);
    void ParseStoreReward(const std::string &key, const Dictionary &value, const TavroAction &action,
                          int32_t storeCounter, const std::string &indent, std::string &text, SkuValues *values);
    void ParseQuestReward(const std::string &key, const Dictionary &value, const TavroAction &action,
                          const std::string &indent, std::string &text, SkuValues *values);

    std::shared_ptr<TavroCohort> FindCohort(const std::string &id) const;
    std::string UrlOf(const TavroResource &resource) const { return manager->GetResourceURL(&resource); }
    EconomyRewardHelper::RewardFormatter::RewardLogger RowLogger() const;

    std::shared_ptr<PexlarTavroManager> manager;
    EconomyRewardHelper _rewardHelper;
    ResourceMap _resourcesCache, _resourceContainersCache;
    // The groups' sheets, by the names of the groups in lower case.
    Tavro::OrderedMap<PexlarUtils::GSheetKeyValueInfo> _validTestGroupSet;
    std::string _sb;
    SkuValues _tavroEconomyData;
    std::map<std::string, Container> _actionNameToResourceContainer;
};

}
