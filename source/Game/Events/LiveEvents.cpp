/*
 * Describes the events of single live events: bingo, chocolate box, tier challenge, piggy bank and
 * tournaments. The tournament events build on TournamentEventBase, so a handler finds EventId,
 * PVPEventId and TournamentStatus in all of them.
 */
#include "Game/Events/LiveEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The constructors of the derived tournament events set TournamentStatus, so a sender needn't: a
// new TournamentPromotionEvent already says "promotion", and a new TournamentDemotionEvent
// "demotion". TournamentEventShowEndFlow has no such constructor and keeps the "none" of its base.
// The quest and model pointers in the other events start as null.
DESCRIBED_TYPE(PreWarmingFinishedEvent, "Tarrowby.PreWarmingFinishedEvent")
DESCRIBED_TYPE(QuestProgressUpdatedEvent, "Tarrowby.QuestProgressUpdatedEvent")
DESCRIBED_TYPE(EventRewardUIFlowAdded, "Tarrowby.EventRewardUIFlowAdded")
DESCRIBED_TYPE(DisplayProgressBarAnimationDone, "Tarrowby.DisplayProgressBarAnimationDone")
DESCRIBED_TYPE(BingoBadgeUpdateEvent, "Tarrowby.BingoBadgeUpdateEvent")
DESCRIBED_TYPE(BingoDaubEvent, "Tarrowby.BingoDaubEvent")
DESCRIBED_TYPE(BingoSubQuestCompleteEvent, "Tarrowby.BingoSubQuestCompleteEvent")
DESCRIBED_TYPE(ChocolateBoxSubQuestCompleteEvent, "Tarrowby.ChocolateBoxSubQuestCompleteEvent")
DESCRIBED_TYPE(BiscaneWalkResetProgression, "Tarrowby.BiscaneWalkResetProgression")
DESCRIBED_TYPE(TierChallengeCakeUpdateEvent, "Tarrowby.TierChallengeCakeUpdateEvent")
DESCRIBED_TYPE(TierChallengeQuestActivatedEvent, "Tarrowby.TierChallengeQuestActivatedEvent")
DESCRIBED_TYPE(RefreshPiggyBankBadge, "Tarrowby.RefreshPiggyBankBadge")
DESCRIBED_TYPE(NewMechanicsRevealBadgeOpenPortalAnimationEvent,
               "Tarrowby.NewMechanicsRevealBadgeOpenPortalAnimationEvent")
DESCRIBED_TYPE(DonutClaimed, "Tarrowby.DonutClaimed")
DESCRIBED_TYPE(TournamentEventBase, "Tarrowby.TournamentEventBase")
DESCRIBED_TYPE(TournamentStatusEvent, "Tarrowby.TournamentStatusEvent")
DESCRIBED_TYPE(TournamentEncourageEvent, "Tarrowby.TournamentEncourageEvent")
DESCRIBED_TYPE(TournamentPromotionEvent, "Tarrowby.TournamentPromotionEvent")
DESCRIBED_TYPE(TournamentDemotionEvent, "Tarrowby.TournamentDemotionEvent")
DESCRIBED_TYPE(TournamentEventShowEndFlow, "Tarrowby.TournamentEventShowEndFlow")

}
