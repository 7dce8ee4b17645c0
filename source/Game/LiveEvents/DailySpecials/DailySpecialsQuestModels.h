#pragma once

#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/DailySpecials/IDailySpecialsModels.h"

namespace Tarrowby {

// One of the older daily specials, with the task that was drawn for it (DailySpecialsManager.h). Its definition counts,
// and pays the task's reward.
class DailySpecialsSubQuestModel final : public BaseTBQuestModel, public IDailySpecialsSubQuestModel {
public:
    // The name of the class of its kind; empty without a task.
    std::string Type() const override { return GetStateData<std::string>("type", ""); }
    void SetType(const std::string &type) { SetStateData("type", type); }
    std::string Group() const { return GetStateData<std::string>("group", ""); }
    void SetGroup(const std::string &group) { SetStateData("group", group); }
    int32_t TargetValue() const override { return GetStateData<int32_t>("targetValue", 0); }
    void SetTargetValue(int32_t value) { SetStateData("targetValue", value); }
    // {"type", "amount"}, and what the kind needs to count. Both may be none.
    Dictionary Reward() const { return GetStateData<Dictionary>("reward", nullptr); }
    void SetReward(const Dictionary &reward) { SetStateData("reward", reward); }
    Dictionary Data() const override { return GetStateData<Dictionary>("data", nullptr); }
    void SetData(const Dictionary &data) { SetStateData("data", data); }

    // Leaves it without a task.
    void Reset();
    bool IsValid() const { return Reward() && !Type().empty() && !Group().empty(); }
    // Begins it once more, with a task that is drawn in between.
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
    // It is shown after a won level.
    bool DailySpecialToggle() const { return ConfigData<bool>("daily_special_toggle", true); }
    // It ends with the day.
    bool UnifiedResetTimeToggle() const { return ConfigData<bool>("unifiedResetTimeToggle", true); }
    // Kinds of tasks, by the names of their classes.
    List DisableDailySpecialDefs() const { return ConfigData<List>("disableDailySpecialDef", List()); }

    void UpdateNextResetTimeOnVars();

    static void Describe(TypeDescription<DailySpecialsQuestModel> type);
};

}
