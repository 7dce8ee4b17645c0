/*
 * Keeps a drawn task in the state of its quest, and lets the main quest find its tasks, switch off
 * kinds of tasks and store when the day ends. Initialize() must run the base class first, since
 * the list of disabled kinds comes from the quest's config. After a won level, the flow at the end
 * reads the main quest to decide whether the popup comes before the rewards.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialsQuestModels.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Flow/EventProgressUIFlows.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsManager.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/quest/QuestManager.h"

namespace Tarrowby {

using namespace Norvex;

// --- A task ---

void DailySpecialsSubQuestModel::Reset() {
    // With the type, the group and the reward gone, IsValid() returns false until a new task is
    // drawn.
    SetType("");
    SetGroup("");
    SetTargetValue(0);
    SetReward(nullptr);
    SetData(nullptr);
}
void DailySpecialsSubQuestModel::BeginAgain(const Action &drawTask) {
    // The reset comes first so that drawTask writes into a quest that is already reset, and the
    // quest is activated only once its new task is in place.
    questManager().ResetQuest(Id());
    drawTask();
    questManager().ActivateQuest(Id());
}

// --- Tasks of the day ---

void DailySpecialsQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                         QuestModelManager &questModelManager) {
    BaseTBQuestModel::Initialize(id, questManager, questModelManager);
    const ServiceRef<IDailySpecialsManager> manager;
    // Entries that aren't text, or that name no known kind, are skipped. Kinds are only switched
    // off here: dropping a name from the list doesn't switch its kind on again.
    for (const Value &name : DisableDailySpecialDefs())
        if (auto *kind = name.IsText() && manager
                             ? dynamic_cast<BaseDailySpecialsDefinition *>(manager->GetDefinition(name.AsText()))
                             : nullptr)
            kind->SetAvailable(false);
}
std::vector<IDailySpecialsSubQuestModel *> DailySpecialsQuestModel::SubQuests() const {
    std::vector<IDailySpecialsSubQuestModel *> tasks;
    // Ids without a model of the right class are left out, so a position in the result may differ
    // from the position in SubQuestIds().
    for (const std::string &id : SubQuestIds())
        if (auto *task = dynamic_cast<DailySpecialsSubQuestModel *>(questModelManager().GetById(id)))
            tasks.push_back(task);
    return tasks;
}
bool DailySpecialsQuestModel::HasProgressed() const {
    return std::ranges::any_of(SubQuests(), [](const IDailySpecialsSubQuestModel *task) {
        // The cast to a reference can't throw, because SubQuests() returns only objects of this
        // class.
        return dynamic_cast<const DailySpecialsSubQuestModel &>(*task).HasProgressed();
    });
}
void DailySpecialsQuestModel::UpdateNextResetTimeOnVars() {
    const ServiceRef<IDailySpecialsManager> service;
    const auto *manager = dynamic_cast<const DailySpecialsManager *>(service.Get());
    if (!UnifiedResetTimeToggle() || !manager)
        return;
    // Scales seconds to milliseconds: 1700000000 becomes 1700000000000.
    const int64_t expiresAt = manager->NextResetTime() * 1000;
    // Writes only a changed time. A missing one reads as 0 and so is replaced by the first real
    // time.
    if (GetVarsData<int64_t>("expiresAt", 0) != expiresAt)
        SetVarsData("expiresAt", expiresAt);
}

// --- After a won level ---

class DailySpecialsProgressUIFlow final : public DefaultEventProgressUIFlow {
public:
    static void Describe(TypeDescription<DailySpecialsProgressUIFlow> type) { type.Base<DefaultEventProgressUIFlow>(); }

protected:
    void CreateQueue() override {
        const auto *specials = dynamic_cast<const DailySpecialsQuestModel *>(EventModel());
        // The popup needs a reason to appear: a reached milestone or rewards to show. The rewards
        // view is added in either case, and always after the popup.
        if (specials && specials->IsActive() && specials->DailySpecialToggle() &&
            (specials->MilestoneReached() || HasRewardsToShow()))
            EnqueueInfo();
        AddRewardsView();
    }
};

void DailySpecialsSubQuestModel::Describe(TypeDescription<DailySpecialsSubQuestModel> type) {
    type.Base<BaseTBQuestModel>().Mark(EventSettings());
}
void DailySpecialsQuestModel::Describe(TypeDescription<DailySpecialsQuestModel> type) {
    // These names must match the ones that the accessors pass to ConfigData().
    type.Base<BaseTBQuestModel>().Mark(EventSettings()
                                           .Has<int64_t>("DailyCooldownResetOffsetSec")
                                           .Has<bool>("daily_special_toggle", "unifiedResetTimeToggle")
                                           .Has<List>("disableDailySpecialDef"));
}
DESCRIBED_TYPE(DailySpecialsSubQuestModel, "Tarrowby.DailySpecialsSubQuestModel")
DESCRIBED_TYPE(DailySpecialsQuestModel, "Tarrowby.DailySpecialsQuestModel")
DESCRIBED_TYPE(DailySpecialsProgressUIFlow, "Tarrowby.DailySpecialsProgressUIFlow")

}
