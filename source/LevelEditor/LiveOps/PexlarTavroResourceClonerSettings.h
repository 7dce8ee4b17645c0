#pragma once

#include "LevelEditor/Configuration/PexlarCommonSettings.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"

namespace LevelEditor {

// The cloner's settings. The game's subclass says how clones are named and changed, and what is cloned along with them.
class PexlarTavroResourceClonerSettings : public PexlarCommonURLSettings {
public:
    static constexpr std::string_view ACTION_TYPE_GEM = "gemEvent";
    static constexpr std::string_view ACTION_TYPE_CRM = "prefabSale";
    static constexpr std::string_view ACTION_TYPE_QUEST = "quest";

    using ResourceOp = PexlarTavroManager::ResourceOp;

    // The columns of the table of clones. -1 stands for a column that the table doesn't have.
    struct ColumnHeaderInfo {
        std::vector<std::string> headerLabels;
        std::vector<int32_t> columnWidths;
        // Columns for the original's id, for the clone's name, and for its link, once that is known.
        int32_t idColumnIndex = -1;
        int32_t newNameColumnIndex = -1;
        int32_t clonedUrlColumnIndex = -1;
    };

    // A resource that is cloned along with the one that links to it.
    struct HousedAssetInfo {
        TavroResourcePtr OriginalHousedAsset;
        std::string NewHousedAssetName;

        bool IsValid() const { return OriginalHousedAsset && !NewHousedAssetName.empty(); }
    };
    // The first key is the id of a resource, the second the id of an asset that it links to.
    using HousedAssets = Tavro::OrderedMap<Tavro::OrderedMap<HousedAssetInfo>>;
    // For each clone, the number of the console's line that its result replaces.
    using LogParents = std::map<ResultFuture, int32_t>;

    virtual ColumnHeaderInfo GetDataTableHeaderInfo() = 0;
    // Returns the texts of the table's row for this resource and its clone.
    virtual std::vector<std::string> GetResourceDataRow(const TavroResourcePtr &resource,
                                                        const std::string &newName) = 0;
    // Reads the sheet on which the clones' names may depend. Called before GetNewResourceNames.
    virtual void GetGSheetData() = 0;
    // Returns one name for each clone of the resource.
    virtual std::vector<std::string> GetNewResourceNames(const TavroResourcePtr &resource,
                                                         bool isHousedAsset = false) = 0;
    virtual std::string GetPreviewDescription(const std::string &newResourceName,
                                              const TavroResourcePtr &originalResource) = 0;
    virtual std::string GetSuccessfulOpLogMessage(ResourceOp op, const TavroResourcePtr &newResource) = 0;
    // Begins a run, whose clones are sent with this manager.
    virtual void BeginRun(PexlarTavroManager &manager) {}
    // Sends a clone of the resource, or updates the resource of the same kind and name if duplicateNames has one. The
    // payload is a WrittenResource; there is none if nothing is sent.
    virtual ResultFuture CloneTavroResource(const TavroResourcePtr &originalResource, const std::string &newName,
                                            const ResourcesByKind &duplicateNames, const HousedAssets &housedAssets,
                                            LogParents &logParents, int32_t batchLogParentId) = 0;
    // Adds the cloned sales to a trigger, after the last batch of clones. Returns null if there is nothing to do.
    virtual ResultFuture AddToTrigger(const std::vector<std::shared_ptr<TavroAction>> &crmActions) = 0;
    virtual std::vector<std::string> GetHousedAssetIds(const TavroResourcePtr &resource) = 0;
    virtual bool IsValidHousedAsset(const TavroResourcePtr &housedResource) = 0;

    bool debugParsingOnly = false;
    int32_t batchSizePerPartition = 10;

    static void Describe(TypeDescription<PexlarTavroResourceClonerSettings> type);
};

}
