#pragma once

#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"
#include "Game/LiveEvents/LadderSales/LadderData.h"

#include "Foundation/Signal.h"

namespace Tarrowby {

struct UnawaitedItemGranted;

// "Sweet steps", a sale in which taking a bundle opens the next one. Each costs nothing, coins or money. The last ones
// come again and again, so the sale never runs out.
//
// Its quest's "data" has the ladders under "laddersConfig", by any names (LadderData.h), and
//
// | "displayThreeTiersMode" | true: three bundles are shown at once, else six |
// | "underAgeSafe" | true: children may see it too |
// | "analyticsCohortName" | what analytics call the sale's version |
class LadderSalesQuestModel final : public BaseStandardizedQuestModel, public IUnderAgeSafe {
public:
    using Tier = LadderData::Tier;

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;

    bool IsUnderAgeSafe() const override;
    bool IsActive() const override;
    bool DisplayThreeTiersMode() const { return ConfigData<bool>("displayThreeTiersMode", false); }
    std::string AnalyticsCohortName() const { return ConfigData<std::string>("analyticsCohortName", "defaultCohort"); }

    // --- The ladder. Indices count from 0 through the whole sale. ---

    int32_t CurrentIndex() const { return GetStateData<int32_t>("currentIndex", 0); }
    // Null if the sale has no such index.
    Tier GetLadderTierDataForIndex(int32_t index) const;
    // Returns up to numToBuild bundles from beginningIndex on.
    std::vector<Tier> BuildLadderTierDataQueue(int32_t beginningIndex, int32_t numToBuild) const;
    // Goes on to the next bundle. Call this once the player has been given the current one.
    void CollectCurrentLadderTier(int32_t collectedIndex);
    // Raised when the current bundle was paid after the popup had stopped waiting for it.
    Signal<LadderSalesQuestModel> onPaidLate;

    // Never null: the setters refuse null.
    const std::shared_ptr<LadderData> &InitialLadderData() const { return initialLadderData; }
    void SetInitialLadderData(std::shared_ptr<LadderData> data);
    const std::shared_ptr<LadderData> &RepeatedLadderData() const { return repeatedLadderData; }
    void SetRepeatedLadderData(std::shared_ptr<LadderData> data);

    // --- What the player sees ---

    // Whether the sale's popup has been shown, which calls StartEvent. Also true for a sale that was already running
    // when the game started.
    bool EventActivationProcessed = true;
    void StartEvent() override { EventActivationProcessed = true; }
    bool MustPopOnActivate() const override { return IsActive() && AutoPopupOnActivate() && !EventActivationProcessed; }
    bool MustPopOnDeactivate() const override { return false; }
    // CLAIM if the current bundle costs nothing.
    Norvex::PlayerFacingStates CurrentState() const override;
    bool EventComplete() const override { return false; }
    void TerminateEvent() override {}
    bool HasTerminationBlockers() const override { return false; }

    // --- For analytics ---

    std::string AnalyticsEventName() const { return DisplayThreeTiersMode() ? "ladder_sales" : "conveyor_sales"; }
    // "defaultCohort_Repeated_2_3" is bundle 2 of the repeated ladder in round 3, both counted from 0.
    std::string GetSubEventIdAnalytics() const;
    std::string GetCurrentTaskId() const;
    int32_t GetCurrentLoopsNumOnRepeatLadder() const;

    static void Describe(TypeDescription<LadderSalesQuestModel> type);

private:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

    void OnUnawaitedItemGranted(UnawaitedItemGranted &event);
    void ParseConfigData();
    void ParseLadder(const Value &ladder);
    const ManualLadderData *GetManualLadderData(int32_t index) const;

    std::shared_ptr<LadderData> initialLadderData = std::make_shared<LadderData>();
    std::shared_ptr<LadderData> repeatedLadderData = std::make_shared<LadderData>();
    // Sorted by StartIndex.
    std::vector<ManualLadderData> manualLadderDataList;
};

}
