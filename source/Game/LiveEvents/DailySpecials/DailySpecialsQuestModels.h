#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"

namespace Tarrowby {

// A quest in the older version of the daily specials, with the task that DailySpecialsManager chose for it. The quest's
// definition counts the progress, and pays the task's reward.
class DailySpecialsSubQuestModel final : public BaseTBQuestModel, public IDailySpecialsSubQuestModel {
public:
    // The class name of the task's kind; empty without a task.
    std::string Type() const override { return GetStateData<std::string>("type", ""); }
    void SetType(const std::string &type) { SetStateData("type", type); }
    std::string Group() const { return GetStateData<std::string>("group", ""); }
    void SetGroup(const std::string &group) { SetStateData("group", group); }
    int32_t TargetValue() const override { return GetStateData<int32_t>("targetValue", 0); }
    void SetTargetValue(int32_t value) { SetStateData("targetValue", value); }
    // Reward() returns {"type", "amount"}, and Data() the parameters that tell what to count. Both may be null.
    Dictionary Reward() const { return GetStateData<Dictionary>("reward", nullptr); }
    void SetReward(const Dictionary &reward) { SetStateData("reward", reward); }
    Dictionary Data() const override { return GetStateData<Dictionary>("data", nullptr); }
    void SetData(const Dictionary &data) { SetStateData("data", data); }

    // Removes the task.
    void Reset();
    bool IsValid() const { return Reward() && !Type().empty() && !Group().empty(); }
    // Resets the quest, lets drawTask choose its new task, and activates the quest.
    void BeginAgain(const Action &drawTask);

    static void Describe(TypeDescription<DailySpecialsSubQuestModel> type);
};

class DailySpecialsQuestModel final : public BaseTBQuestModel, public IDailySpecialsQuestModel {
public:
    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    bool HasProgressed() const override;
    std::vector<IDailySpecialsSubQuestModel *> SubQuests() const override;

    int64_t ResetTimeInSecondsFromMidnight() const { return ConfigData<int64_t>("DailyCooldownResetOffsetSec", 28800); }
    // Whether the popup is shown after a won level.
    bool DailySpecialToggle() const { return ConfigData<bool>("daily_special_toggle", true); }
    // Whether the event ends with the day.
    bool UnifiedResetTimeToggle() const { return ConfigData<bool>("unifiedResetTimeToggle", true); }
    // The class names of the kinds of tasks that are disabled.
    List DisableDailySpecialDefs() const { return ConfigData<List>("disableDailySpecialDef", List()); }

    void UpdateNextResetTimeOnVars();

    static void Describe(TypeDescription<DailySpecialsQuestModel> type);
};

}
