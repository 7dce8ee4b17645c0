#include "Game/EventKit/EventRewards.h"
#include "Game/EventKit/Gem/IGemModel.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/RewardPath.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Game/EventKit/Quests/GameActiveQuestHelper.h"
#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/Bingo/IBingoRewards.h"
#include "Game/LiveEvents/HintWords/IHintWordTries.h"
#include "Game/LiveEvents/HintWords/IHintWordsQuestModel.h"
#include "Game/LiveEvents/Pegfall/IPegfallModels.h"
#include "Game/LiveEvents/TierChallenge/IBakingOptInSource.h"
#include "Game/LiveEvents/TierChallenge/ITierChallengeModels.h"
#include "Game/LiveEvents/ZozivAdUvuvire/IZozivAdUvuvireModels.h"

namespace Tarrowby {

using namespace Norvex;

template <typename Quest>
static Quest *FirstActiveQuest() {
    const ServiceRef<IQuestModelManager> quests;
    return quests ? quests->GetFirstActiveQuest<Quest>() : nullptr;
}

template <typename Quest>
static Quest *QuestWithId(std::string_view id) {
    const ServiceRef<IQuestModelManager> quests;
    return quests ? dynamic_cast<Quest *>(quests->GetById(id)) : nullptr;
}

// Null where there is no dictionary, or no such entry.
static Value EntryOf(const Value &dictionary, std::string_view name) {
    const Value *entry = dictionary.IsDictionary() ? dictionary.AsDictionary().Find(name) : nullptr;
    return entry ? *entry : Value();
}

void EventBoundReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    Apply(model.Quantity, source, fallbackList);
}

bool EventBoundReward::ApplyQuantity(int32_t count, RewardModels &fallbackList) {
    IEventModel *event = FindEvent();
    Apply(count, event ? event->RewardSource() : nullptr, fallbackList);
    return false;
}

void BakingOptInReward::Apply(int32_t count, IRewardSource *source, RewardModels &) {
    if (dynamic_cast<IBakingOptInSource *>(source))
        DispatchRewardGranted(Generate(count, true), source);
}

IEventModel *BakingOptInReward::FindEvent() const {
    return GameActiveQuestHelper::GetActiveQuestByType<ITierChallengeOptInQuestModel>();
}

void BingoMarkerReward::Apply(int32_t count, IRewardSource *source, RewardModels &) {
    auto *challenge = dynamic_cast<IBingoBallHolder *>(source);
    if (!challenge)
        return;
    challenge->SetBallsEarned(challenge->BallsEarned() + count);
    DispatchRewardGranted(Generate(count, true), source);
}

IEventModel *BingoMarkerReward::FindEvent() const { return FirstActiveQuest<IBingoChallengeQuestModel>(); }

IEventModel *BingoV2SpinTokenReward::FindEvent() const {
    const ServiceRef<IGemModelManager> events;
    return events ? events->GetFirst<IBingoV2GemModel>() : nullptr;
}

void BingoV2SpinTokenReward::GiveTo(IEventModel &event, int32_t count) const {
    if (auto *spins = event.Find<IBingoSpinHolder>())
        spins->AddSpinReward(count);
}

IEventModel *HintWordGuessReward::FindEvent() const { return FirstActiveQuest<IHintWordsQuestModel>(); }

void HintWordGuessReward::GiveTo(IEventModel &event, int32_t count) const {
    if (auto *tries = event.Find<IHintWordTries>())
        tries->SetTryAmount(tries->TryAmount() + count);
}

void EventTokenReward::Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) {
    const std::shared_ptr<RewardModel> granted = Generate(count, false);
    if (!Validate())
        return fallbackList.push_back(*granted);
    GiveTo(*FindEvent(), count);
    DispatchRewardGranted(granted, source);
}

bool EventTokenReward::Validate(const std::string &) {
    IEventModel *event = FindEvent();
    return event && event->IsActive() &&
           event->Find<IPlayerFacingStateProvider>()->CurrentState() != PlayerFacingStates::END;
}

std::shared_ptr<RewardModel> EventTokenReward::Generate(int32_t count, bool doValidation) {
    return doValidation && !Validate() ? nullptr : EventBoundReward::Generate(count, doValidation);
}

// Tickets

void ZozivAdUvuvireTicketReward::Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) {
    KeepTask(source);
    ClientRewardStrategy::Apply(count, source, fallbackList);
}

void ZozivAdUvuvireTicketReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    KeepTask(source);
    ClientRewardStrategy::Apply(model, source, fallbackList);
}

void ZozivAdUvuvireTicketReward::KeepTask(IRewardSource *source) {
    if (dynamic_cast<IZauTicketHolder *>(source))
        zauSubQuestModel = source;
}

bool ZozivAdUvuvireTicketReward::ApplyQuantity(int32_t count, RewardModels &) {
    if (auto *task = dynamic_cast<IZauTicketHolder *>(zauSubQuestModel.Get()))
        task->SetZauTickets(task->ZauTickets() + count);
    return true;
}

// The counters of quests

void GenericQuestReward::Apply(int32_t count, IRewardSource *source, RewardModels &fallbackList) {
    if (auto *quest = dynamic_cast<IBaseQuestModel *>(source))
        AddToCounter(*quest, count);
    ClientRewardStrategy::Apply(count, source, fallbackList);
}

void GenericQuestReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &fallbackList) {
    const bool activeOnly = GetIsActiveOnly(model);
    const Value type = EntryOf(model.Data, RewardModelQuestTypeKey), id = EntryOf(model.Data, RewardModelQuestIdKey);
    if (type.IsText())
        TryApplyQuestStateReward(model, GetQuestModelFromTypeName(type.AsText(), activeOnly), activeOnly,
                                 RewardModelQuestTypeKey, type.AsText());
    else if (id.IsText())
        TryApplyQuestStateReward(model, QuestWithId<IBaseQuestModel>(id.AsText()), activeOnly, RewardModelQuestIdKey,
                                 id.AsText());
    ClientRewardStrategy::Apply(model, source, fallbackList);
}

bool GenericQuestReward::GetIsActiveOnly(const RewardModel &model) {
    return EntryOf(model.Data, AllowInactiveQuestsIdKey) != Value(true);
}

IBaseQuestModel *GenericQuestReward::GetQuestModelFromTypeName(std::string_view questType, bool activeOnly) {
    const ServiceRef<IQuestModelManager> quests;
    if (!quests)
        return nullptr;
    for (IComponentHolder *model : quests->GetByTypeName(questType)) {
        if (auto *quest = dynamic_cast<IBaseQuestModel *>(model); quest && (!activeOnly || quest->IsActive()))
            return quest;
    }
    return nullptr;
}

void GenericQuestReward::TryApplyQuestStateReward(const RewardModel &model, IBaseQuestModel *quest, bool activeOnly,
                                                  std::string_view method, std::string_view keyValue) const {
    if (quest && (!activeOnly || quest->IsActive()))
        return AddToCounter(*quest, model.Quantity);
    if (ILogProvider *log = Services::GetLogger<GenericQuestReward>().Error())
        log->Log(quest
                     ? Format("Target quest for Generic Quest Reward was inactive and an active quest was expected. "
                              "Method: {0} Value: {1}",
                              method, keyValue)
                     : Format("No target quest found for Generic Quest Reward. Method: {0} Value: {1} ActiveOnly: {2}",
                              method, keyValue, activeOnly));
}

void GenericQuestReward::AddToCounter(IBaseQuestModel &quest, int32_t count) const {
    quest.SetStateData(key, quest.GetStateData<int64_t>(key, 0) + count);
}

// What a ball has won

void RewardTableLookUpReward::Apply(const RewardModel &model, IRewardSource *source, RewardModels &) {
    const Value entry = FindWonReward(model);
    if (entry.IsNull())
        return;
    RewardModel won;
    won.FromObject(entry);
    if (const RewardPathStep step{openTasks, Convert<std::string>(model.Data[RewardModelQuestIdKey])})
        ServiceRef<IRewardService>()->Apply(won, source);
}

Value RewardTableLookUpReward::FindWonReward(const RewardModel &model) const {
    const Value taskId = EntryOf(model.Data, RewardModelQuestIdKey);
    const auto *task = taskId.IsText() ? QuestWithId<IPegfallTaskQuestModel>(taskId.AsText()) : nullptr;
    const auto *attempt = task ? QuestWithId<IRecurringTaskAttemptQuestModel>(task->ActionQuestId()) : nullptr;
    if (!attempt)
        return {};
    const int32_t index = TryConvert<int32_t>(EntryOf(attempt->Vars(), RewardIndexKey)).value_or(0);
    const auto tableId = TryConvert<std::string>(EntryOf(task->MainQuestCurrentTask(), RewardTableIdKey));
    const Value tables = EntryOf(task->MainQuestConfigData(), MainQuestRewardTableId);
    const Value rewards = tableId ? EntryOf(EntryOf(tables, *tableId), RewardListId) : Value();
    return rewards.IsList() && index >= 0 && size_t(index) < rewards.AsList().Count() ? rewards.AsList()[index]
                                                                                      : Value();
}

void EventBoundReward::Describe(TypeDescription<EventBoundReward> type) { type.Base<ClientRewardStrategy>(); }
void EventTokenReward::Describe(TypeDescription<EventTokenReward> type) { type.Base<EventBoundReward>(); }
DESCRIBED_STRATEGY(BakingOptInReward, EventBoundReward)
DESCRIBED_STRATEGY(BingoMarkerReward, EventBoundReward)
DESCRIBED_STRATEGY(BingoV2SpinTokenReward, EventTokenReward)
DESCRIBED_STRATEGY(HintWordGuessReward, EventTokenReward)
DESCRIBED_STRATEGY(ZozivAdUvuvireTicketReward, ClientRewardStrategy)
DESCRIBED_STRATEGY(GenericQuestReward, ClientRewardStrategy)

void RewardTableLookUpReward::Describe(TypeDescription<RewardTableLookUpReward> type) {
    type.Base<ClientRewardStrategy>()
        .Field<&RewardTableLookUpReward::RewardModelQuestIdKey>("RewardModelQuestIdKey")
        .Field<&RewardTableLookUpReward::RewardIndexKey>("RewardIndexKey")
        .Field<&RewardTableLookUpReward::RewardTableIdKey>("RewardTableIdKey")
        .Field<&RewardTableLookUpReward::MainQuestRewardTableId>("MainQuestRewardTableId")
        .Field<&RewardTableLookUpReward::RewardListId>("RewardListId");
}
DESCRIBED_TYPE(RewardTableLookUpReward, "Tarrowby.RewardTableLookUpReward")

}
