/*
 * Answers questions about a quest by asking the backend's quest manager under the model's id at
 * each call, so the model keeps no copy that could go stale. Initialize must come first, because
 * the getters follow the pointers that it stores. Payments go through PaidOnce under the quest's
 * id and the prize's name.
 */
#include "Engine/LiveEvents/Quests/AbstractQuestModel.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/quest/QuestConstants.h"
#include "GameServices/quest/QuestManager.h"

namespace Norvex {

using gs::quest::QuestConstants;

// Replaces null by an empty dictionary, so that callers may look up keys without a test.
static Dictionary EmptyForNone(Dictionary found) { return found ? found : Dictionary(); }

// A requirement without readable progress counts as 0. For example, 40 and 75 give 40, or 0.4 if
// normalized. Since the search starts at 100, a single requirement at 130 gives 100.
float QuestUtil::GetLowestProgress(const Dictionary &quest, bool normalized) {
    float lowest = 100;
    if (quest)
        for (const auto &[name, requirement] : quest)
            lowest = std::min(lowest, Lenient<float>(requirement.AsDictionary(), "progress").value_or(0));
    return normalized ? lowest / 100 : lowest;
}

void AbstractQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                    QuestModelManager &questModelManager) {
    SetId(id);
    manager = &questManager;
    models = &questModelManager;
}

gs::quest::QuestManager &AbstractQuestModel::questManager() const { return *manager; }
QuestModelManager &AbstractQuestModel::questModelManager() const { return *models; }
const IQuestModelManager &AbstractQuestModel::Quests() const { return *models; }

Dictionary AbstractQuestModel::Config() const { return EmptyForNone(manager->GetQuestConfig(Id())); }
Dictionary AbstractQuestModel::StateObject() const { return EmptyForNone(manager->GetQuestState(Id())); }

// A missing or unreadable state counts as 0, which is Locked.
QuestModelState AbstractQuestModel::State() const {
    return QuestModelState(Lenient<int32_t>(StateObject(), QuestConstants::State).value_or(0));
}

// A quest that only waits to be completed is still active here, unlike in HasActiveQuest.
bool AbstractQuestModel::IsActive() const {
    const QuestModelState state = State();
    return state == QuestModelState::InProgress || state == QuestModelState::AbleToComplete;
}

float AbstractQuestModel::Progress() const { return QuestUtil::GetLowestProgress(manager->GetProgress(Id()), true); }
int64_t AbstractQuestModel::TimeLeft() const { return manager->GetTimeToExpiration(Id()); }

std::vector<std::string> AbstractQuestModel::SubQuestIds() const {
    std::vector<std::string> ids;
    for (const Value &id : Lenient<List>(Config(), QuestConstants::Subquests).value_or(List()))
        ids.push_back(Convert<std::string>(id));
    return ids;
}

Norvex::RewardInfo AbstractQuestModel::RewardInfo() const {
    Norvex::RewardInfo info;
    info.FromObject(Config());
    return info;
}

// The rewards are applied in the callback, so PaidOnce decides whether that happens at all.
void AbstractQuestModel::Pay(std::string_view name, const RewardModels &rewards, int32_t seed, IRewardSource *source) {
    PaidOnce::PayQuest(
        Id(), name, [&] { ServiceRef<IRewardService>()->ApplyAll(rewards, source ? source : RewardSource(), seed); });
}

void AbstractQuestModel::Describe(TypeDescription<AbstractQuestModel> type) { type.Base<AbstractEventModel>(); }

}
