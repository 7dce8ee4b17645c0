#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

namespace Norvex {
class IEventModel;
}

// Events that single live events send to their screens and to each other.
namespace Tarrowby {

class IBingoChallengeQuestModel;
class BingoChallengeSubQuestModel;
class ChocolateBoxSubQuestModel;

// A FeaturePreWarmer has prepared all screens of the live event.
struct PreWarmingFinishedEvent : FlowEvent<PreWarmingFinishedEvent> {
    Norvex::IEventModel *EventModel = nullptr;
};
struct QuestProgressUpdatedEvent : FlowEvent<QuestProgressUpdatedEvent> {};
// Sent when a flow that shows a live event's rewards has been queued.
struct EventRewardUIFlowAdded : FlowEvent<EventRewardUIFlowAdded> {
    std::string EventId;
};

// The progress bar on the map has finished showing what the last level has brought.
struct DisplayProgressBarAnimationDone : FlowEvent<DisplayProgressBarAnimationDone> {};

struct BingoBadgeUpdateEvent : FlowEvent<BingoBadgeUpdateEvent> {
    // Null stands for the first active bingo quest.
    IBingoChallengeQuestModel *QuestModel = nullptr;
};
// More cells of the bingo board have been marked. Amount says how many.
struct BingoDaubEvent : FlowEvent<BingoDaubEvent> {
    int32_t Amount = 0;
};
struct BingoSubQuestCompleteEvent : FlowEvent<BingoSubQuestCompleteEvent> {
    BingoChallengeSubQuestModel *SubQuestModel = nullptr;
};
struct ChocolateBoxSubQuestCompleteEvent : FlowEvent<ChocolateBoxSubQuestCompleteEvent> {
    ChocolateBoxSubQuestModel *SubQuestModel = nullptr;
};

struct BiscaneWalkResetProgression : FlowEvent<BiscaneWalkResetProgression> {};
struct TierChallengeCakeUpdateEvent : FlowEvent<TierChallengeCakeUpdateEvent> {};
struct TierChallengeQuestActivatedEvent : FlowEvent<TierChallengeQuestActivatedEvent> {};
struct RefreshPiggyBankBadge : FlowEvent<RefreshPiggyBankBadge> {};
struct NewMechanicsRevealBadgeOpenPortalAnimationEvent : FlowEvent<NewMechanicsRevealBadgeOpenPortalAnimationEvent> {
    std::string EventId;
};
struct DonutClaimed : FlowEvent<DonutClaimed> {};

// What all events about a tournament have. A status is "none", "encourage", "promotion" or "demotion".
struct TournamentEventBase : FlowEvent<TournamentEventBase> {
    std::string EventId;
    std::string PVPEventId;
    std::string TournamentStatus = "none";
};
// The player's new status is CurTournamentStatus; TournamentStatus is always "encourage".
struct TournamentStatusEvent : FlowEvent<TournamentStatusEvent, TournamentEventBase> {
    TournamentStatusEvent() { TournamentStatus = "encourage"; }

    std::string PrevTournamentStatus = "none";
    std::string CurTournamentStatus = "none";
    int32_t CurProgress = 0;
    int32_t CurPosition = 0;
    int32_t PromotePosition = 0;
    bool IsLocalUser = false;
};
struct TournamentEncourageEvent : FlowEvent<TournamentEncourageEvent, TournamentEventBase> {
    TournamentEncourageEvent() { TournamentStatus = "encourage"; }

    std::string EncourageTournamentStatus;
    int32_t Position = 0;
    int32_t PromotePosition = 0;
};
struct TournamentPromotionEvent : FlowEvent<TournamentPromotionEvent, TournamentEventBase> {
    TournamentPromotionEvent() { TournamentStatus = "promotion"; }
};
struct TournamentDemotionEvent : FlowEvent<TournamentDemotionEvent, TournamentEventBase> {
    TournamentDemotionEvent() { TournamentStatus = "demotion"; }
};
struct TournamentEventShowEndFlow : FlowEvent<TournamentEventShowEndFlow, TournamentEventBase> {};

}
