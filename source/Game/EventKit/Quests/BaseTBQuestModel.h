#pragma once

#include "Game/EventKit/Quests/BaseQuestModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

class BaseUser;
class FeatureServiceHelper;
class ILevelDataPayload;
class ILevelProgressionManager;
class Inventory;
class Stats;

// The base of the game's own quests. Such a quest only becomes active when its feature's content is ready, and then
// loads its UI templates.
class BaseTBQuestModel : public BaseQuestModel {
public:
    ~BaseTBQuestModel() override;

    static constexpr int64_t defaultStartTime = 0;
    static constexpr int64_t defaultEndTime = 0;
    static constexpr std::string_view ROUNDS_AT_START = "roundsAtStart";

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;

    bool IsActive() const override { return IsBaseActive() && FeatureServiceReady(); }
    // Whether the quest is active, be its feature ready or not.
    bool IsBaseActive() const { return BaseQuestModel::IsActive(); }
    // Whether the feature's content is ready. Also true if there is no feature to wait for.
    bool FeatureServiceReady() const;

    // Only a win on the newest level of the main map counts.
    bool CanMakeProgressOnLevelWin() const override;
    // Whether the level that the player has chosen or played last was never lost.
    bool FirstAttemptWinOnLevel() const;

    // How many rounds the player had played when the quest was last activated.
    virtual int32_t RoundsAtStart() const { return GetStateData<int32_t>(ROUNDS_AT_START, 0); }
    virtual void SetRoundsAtStart(int32_t value) { SetStateData(ROUNDS_AT_START, value); }
    virtual int32_t RoundsSinceStart() const;

    // In Unix milliseconds. A quest without times of its own has those of its main quest; 0 if there is none.
    virtual int64_t StartTime() const;
    virtual int64_t EndTime() const;
    // A date such as "2026-12-24".
    virtual std::string StartDate() const { return MillisecondsToDateString(StartTime()); }
    virtual std::string EndDate() const { return MillisecondsToDateString(EndTime()); }
    static std::string MillisecondsToDateString(int64_t ms);

    // The seed for the quest's rewards: the same for this player on every device and after a restart.
    virtual int32_t RewardSeed(std::initializer_list<std::string_view> parameters = {}) const;

    static void Describe(TypeDescription<BaseTBQuestModel> type);

protected:
    void InitializeServices() override;
    void RemoveEventListeners() override;

    // The key of the start time in the quest's variables.
    std::string startTimeId = "startTime";
    ILevelProgressionManager *levelProgressionManager = nullptr;
    ILevelDataPayload *levelDataPayload = nullptr;
    BaseUser *user = nullptr;
    Inventory *inventory = nullptr;
    Stats *stats = nullptr;

private:
    void LoadComponentResources();
    void OnFeatureStateChange();
    int64_t AskMainQuest(int64_t (BaseTBQuestModel::*time)() const) const;

    // The component that knows whether the feature's content is ready. Null if there is no feature to wait for.
    const FeatureServiceHelper *featureServiceHelper = nullptr;
    mutable bool isAskingMainQuest = false;
    mutable bool hasReportedCircle = false;
    Norvex::BusHandlers featureHandlers;
};

}
