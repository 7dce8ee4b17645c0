/*
 * Grants rewards that count as progress in live events and quests. Rewards bound to an event bring
 * each way of granting down to Apply with a count, and an EventTokenReward then checks its event
 * before it gives anything. GenericQuestReward instead looks for a quest, in the reward model's
 * data or in the source, adds to a counter in that quest's state, and hands the reward on to
 * ClientRewardStrategy.
 */
#include "Game/EventKit/EventRewards.h"

#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/EventKit/Quests/PaidSeasons.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

// Null if there is no manager, no quest with this id, or a quest that isn't an IBaseQuestModel.
static IBaseQuestModel *QuestWithId(std::string_view id) {
    const ServiceRef<IQuestModelManager> quests;
    return quests ? dynamic_cast<IBaseQuestModel *>(quests->GetById(id)) : nullptr;
}

void EventBoundReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    Apply(model.Quantity, source, fallbackList);
}

bool EventBoundReward::ApplyQuantity(int32_t count, RewardModels &fallbackList) {
    IEventModel *event = FindEvent();
    // Calls Apply even without an event, with a null source, so that a derived class can still put
    // the reward into fallbackList.
    Apply(count, event ? event->RewardSource() : nullptr, fallbackList);
    return false;
}

void EventTokenReward::Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) {
    // Generates without validation because the model is needed in both cases: as the entry in
    // fallbackList and for the announcement. With validation, an event that has ended would give
    // null here.
    const std::shared_ptr<RewardModel> granted = Generate(count, false);
    if (!Validate())
        return fallbackList.push_back(*granted);
    // FindEvent can be dereferenced because Validate has just found an event. The announcement
    // follows only here, so a reward that went to fallbackList isn't announced as granted.
    GiveTo(*FindEvent(), count);
    DispatchRewardGranted(granted, source);
}

bool EventTokenReward::Validate(const std::string &) {
    IEventModel *event = FindEvent();
    // An event can still be active when players already see its end, so both conditions are
    // needed.
    return event && event->IsActive() &&
           event->Find<IPlayerFacingStateProvider>()->CurrentState() != PlayerFacingStates::END;
}

std::shared_ptr<RewardModel> EventTokenReward::Generate(int32_t count, bool doValidation) {
    return doValidation && !Validate() ? nullptr : EventBoundReward::Generate(count, doValidation);
}

// --- Counters of quests ---

void GenericQuestReward::Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) {
    // A source that is null or no quest gives null here: nothing is counted, but the base class
    // still gets the reward.
    if (auto *quest = dynamic_cast<IBaseQuestModel *>(source))
        AddToCounter(*quest, count);
    ClientRewardStrategy::Apply(count, source, fallbackList);
}

void GenericQuestReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    // For example, a quiz pays 0 bonus tickets if no answer was right.
    if (model.Quantity == 0)
        return;
    const bool activeOnly = GetIsActiveOnly(model);
    // The type takes precedence if the data has both keys. Without a text under either, this
    // method counts nothing itself and only calls the base class.
    const Value type = ValueAt(model.Data, RewardModelQuestTypeKey), id = ValueAt(model.Data, RewardModelQuestIdKey);
    if (type.IsText())
        TryApplyQuestStateReward(model, GetQuestModelFromTypeName(type.AsText(), activeOnly), activeOnly,
                                 RewardModelQuestTypeKey, type.AsText());
    else if (id.IsText())
        TryApplyQuestStateReward(model, QuestWithId(id.AsText()), activeOnly, RewardModelQuestIdKey, id.AsText());
    ClientRewardStrategy::Apply(model, source, fallbackList);
}

bool GenericQuestReward::GetIsActiveOnly(const RewardModel &model) {
    // Only the value true admits inactive quests; if the key is absent, the quest must be active.
    return ValueAt(model.Data, AllowInactiveQuestsIdKey) != Value(true);
}

IBaseQuestModel *GenericQuestReward::GetQuestModelFromTypeName(std::string_view questType, bool activeOnly) {
    const ServiceRef<IQuestModelManager> quests;
    if (!quests)
        return nullptr;
    for (IComponentHolder *model : quests->GetByTypeName(questType)) {
        // Skips inactive quests instead of stopping at the first one. If the first of two has
        // ended and the second is active, the second is returned, or the first if inactive ones
        // are allowed.
        if (auto *quest = dynamic_cast<IBaseQuestModel *>(model); quest && (!activeOnly || quest->IsActive()))
            return quest;
    }
    return nullptr;
}

void GenericQuestReward::TryApplyQuestStateReward(const RewardModel &model, IBaseQuestModel *quest, bool activeOnly,
                                                  std::string_view method, std::string_view keyValue) const {
    // Matters for quests found by id, as QuestWithId doesn't look at activity. The search by type
    // has already left out inactive quests, so there the same situation arrives as null.
    if (quest && (!activeOnly || quest->IsActive()))
        return AddToCounter(*quest, model.Quantity);
    // A season token for a quest id that isn't found is handed to PaidSeasons instead of being
    // logged as an error. An inactive quest doesn't count as not found.
    if (!quest && key == PaidSeasons::TOKEN && method == RewardModelQuestIdKey)
        return PaidSeasons::Keep(keyValue, model.Quantity);
    Services::GetLogger<GenericQuestReward>().Error(
        quest ? Format("Target quest for Generic Quest Reward was inactive and an active quest was expected. Method: "
                       "{0} Value: {1}",
                       method, keyValue)
              : Format("No target quest found for Generic Quest Reward. Method: {0} Value: {1} ActiveOnly: {2}", method,
                       keyValue, activeOnly));
}

void GenericQuestReward::AddToCounter(IBaseQuestModel &quest, int32_t count) const {
    // A counter that doesn't exist yet starts at 0. The sum is formed in 64 bits: a stored 7 and a
    // count of 3 give 10.
    quest.SetStateData(key, quest.GetStateData<int64_t>(key, 0) + count);
}

void EventBoundReward::Describe(TypeDescription<EventBoundReward> type) { type.Base<ClientRewardStrategy>(); }
void EventTokenReward::Describe(TypeDescription<EventTokenReward> type) { type.Base<EventBoundReward>(); }
DESCRIBED_STRATEGY(GenericQuestReward, ClientRewardStrategy)

}
