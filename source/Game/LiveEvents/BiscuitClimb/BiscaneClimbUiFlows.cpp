/*
 * Chooses the popups to queue for a climb event, with one flow for the badge, one for a won level
 * and one for progress on the map. CreateQueue in the shared base finds the climb's current tier
 * and passes both to the flow's CreateQueueFor, which turns the tier's task state into a list of
 * popup templates. The order of the enqueue calls is the order of the popups. The badge and
 * level-won flows only read the models, while the map flow also updates the tier and sets seen
 * flags for some of its popups.
 */
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbUiFlows.h"

#include "Game/UI/Sequences/UnaskedPopups.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Null fails the cast as well, so a model set earlier stays in place and can't be cleared through
// this call.
void BaseBiscaneClimbUiFlow::SetEventModel(IEventModel *model) {
    if (dynamic_cast<IBiscaneClimbQuestModel *>(model))
        EventPopupUIFlow::SetEventModel(model);
}

// Queues the info popup first, but only for a player who hasn't seen it. The other two follow in
// any case, even if the model isn't a climb.
void BaseBiscaneClimbUiFlow::AddOptedInUiFlow() {
    if (const auto climb = ModelAs<IBiscaneClimbQuestModel>(); climb && !climb->SeenInfoPopup())
        EnqueueCopyOf(infoPopupConfig);
    EnqueueCopyOf(findPlayersPopupConfig);
    EnqueueCopyOf(mainPopupConfig);
}

// Final, so that a flow can't skip the null checks: CreateQueueFor takes references and relies on
// both objects being there.
void BaseBiscaneClimbUiFlow::CreateQueue() {
    const auto climb = ModelAs<IBiscaneClimbQuestModel>();
    if (IBiscaneClimbSubQuestModel *tier = climb ? climb->TryGetCurrentSubQuestModel() : nullptr)
        CreateQueueFor(*climb, *tier);
}

void BaseBiscaneClimbUiFlow::Describe(TypeDescription<BaseBiscaneClimbUiFlow> type) {
    type.Base<EventPopupUIFlow>()
        .Fields<&BaseBiscaneClimbUiFlow::startPopupConfig, &BaseBiscaneClimbUiFlow::infoPopupConfig,
                &BaseBiscaneClimbUiFlow::findPlayersPopupConfig, &BaseBiscaneClimbUiFlow::mainPopupConfig>();
}
DESCRIBED_TYPE(BaseBiscaneClimbUiFlow, "Tarrowby.BaseBiscaneClimbUiFlow")

class BadgeBiscaneClimbUiFlow final : public BaseBiscaneClimbUiFlow, public IDefaultPopupFlow {
public:
    static void Describe(TypeDescription<BadgeBiscaneClimbUiFlow> type) {
        type.Base<BaseBiscaneClimbUiFlow>()
            .Fields<&BadgeBiscaneClimbUiFlow::claimRewardsPopupConfig, &BadgeBiscaneClimbUiFlow::endPopupConfig,
                    &BadgeBiscaneClimbUiFlow::championLockedPopupConfig>();
    }

private:
    // The tests run from top to bottom and at most one of the first four branches applies. Invalid
    // needs the two extra checks because it covers both a tier still locked and a climb already
    // finished. In Prerequisite, or in Invalid with an unlocked tier and no earlier win, nothing
    // is queued.
    void CreateQueueFor(IBiscaneClimbQuestModel &climb, IBiscaneClimbSubQuestModel &tier) override {
        using enum EventTaskState;
        const EventTaskState state = tier.CurrentModelTaskState();
        if (state == Locked || state == NotStarted)
            EnqueueCopyOf(startPopupConfig);
        else if (state == InProgress || state == Lost || state == Won)
            EnqueueCopyOf(mainPopupConfig);
        else if (state == Invalid && !tier.Unlocked())
            EnqueueCopyOf(championLockedPopupConfig);
        else if (state == Invalid && climb.TryGetPreviouslyWonSubQuestModel())
            EnqueueCopyOf(endPopupConfig);
        // Won has already queued the main popup above, so the full order is main, claim rewards,
        // end.
        if (state == Won) {
            EnqueueCopyOf(claimRewardsPopupConfig);
            EnqueueCopyOf(endPopupConfig);
        }
    }

    PopupTemplate claimRewardsPopupConfig;
    PopupTemplate endPopupConfig;
    PopupTemplate championLockedPopupConfig;
};
DESCRIBED_TYPE(BadgeBiscaneClimbUiFlow, "Tarrowby.BadgeBiscaneClimbUiFlow")

class LevelWonBiscaneClimbUiFlow final : public BaseBiscaneClimbUiFlow, public ILevelWonEvenUIFlow {
public:
    static void Describe(TypeDescription<LevelWonBiscaneClimbUiFlow> type) {
        using Self = LevelWonBiscaneClimbUiFlow;
        type.Base<BaseBiscaneClimbUiFlow>().Fields<&Self::claimRewardsPopupConfig, &Self::endPopupConfig>();
    }

private:
    // Queues the main popup only if there is something new to show. With last progress 2 and
    // current progress 3 it opens; with 3 and 3 it doesn't, unless the tier is won.
    void CreateQueueFor(IBiscaneClimbQuestModel &, IBiscaneClimbSubQuestModel &tier) override {
        using enum EventTaskState;
        const EventTaskState state = tier.CurrentModelTaskState();
        if (state == Won || (state == InProgress && tier.CurrentProgressInt() > tier.LastProgressInt()))
            EnqueueCopyOf(mainPopupConfig);
        // When the rewards popup may not be shown, a won tier gets the main popup alone.
        if (state == Won && tier.CanShowRewardsPopup()) {
            EnqueueCopyOf(claimRewardsPopupConfig);
            EnqueueCopyOf(endPopupConfig);
        }
    }

    PopupTemplate claimRewardsPopupConfig;
    PopupTemplate endPopupConfig;
};
DESCRIBED_TYPE(LevelWonBiscaneClimbUiFlow, "Tarrowby.LevelWonBiscaneClimbUiFlow")

class MapProgressEventBiscaneClimbUiFlow final : public BaseBiscaneClimbUiFlow, public IMapProgressEventUIFlow {
public:
    static void Describe(TypeDescription<MapProgressEventBiscaneClimbUiFlow> type) {
        type.Base<BaseBiscaneClimbUiFlow>()
            .Fields<&MapProgressEventBiscaneClimbUiFlow::championUnlockedPopupConfig,
                    &MapProgressEventBiscaneClimbUiFlow::championLockedPopupConfig,
                    &MapProgressEventBiscaneClimbUiFlow::championAdPopupConfig>();
    }

private:
    using Climb = IBiscaneClimbQuestModel;
    using Tier = IBiscaneClimbSubQuestModel;

    void CreateQueueFor(Climb &climb, Tier &tier) override {
        using enum EventTaskState;
        // Has to come before the state is read, since the update may move the tier to another
        // state and the choices below depend on it.
        tier.UpdateEventTaskSequencer();
        const EventTaskState state = tier.CurrentModelTaskState();
        // Invalid stands for a locked climb, but also for a finished champions' climb, which is unlocked.
        if (state == Invalid && !tier.Unlocked() && PassesChampionLockStatusValidation(climb, tier))
            EnqueueCopyOf(championLockedPopupConfig);
        // Invalid and Prerequisite have no further popups. Those of the other states wait for a later return to the map
        // when no more unasked popups are allowed.
        if (state == Invalid || state == Prerequisite || UnaskedPopups::Left() < 1)
            return;
        // An invitation ends the method, so the advert is never queued in the same pass as the
        // start popup.
        if (state == NotStarted && TryInvite(climb, tier))
            return EnqueueCopyOf(startPopupConfig);
        if (PassesChampionClimbAdCheck(climb, tier)) {
            EnqueueCopyOf(championAdPopupConfig);
            // Set together with queueing, because PassesChampionClimbAdCheck refuses once this
            // flag is set.
            climb.SetChampionAdAutoPopSeen();
        }
    }

    // Returns whether to show the start popup. Each reason for it counts only once: the champions' climb is unlocked, a
    // player who never joined can start, or the reminder is due.
    bool TryInvite(const Climb &climb, Tier &tier) {
        // The first reason that holds wins, so one call sets at most one seen flag. If both the
        // start and the reminder are due, the start flag is set now and the reminder can still
        // invite on a later call. This branch also queues the unlocked popup, which therefore
        // comes before the caller's start popup.
        if (PassesChampionLockStatusValidation(climb, tier))
            EnqueueCopyOf(championUnlockedPopupConfig);
        else if (!climb.Participated() && PassesAutoPopOnStartTask(tier))
            tier.SetAutoPopOnStartTaskSeen();
        else if (PassesAutoPopOnOptInPeriod(tier))
            tier.SetAutoPopOnStartTaskOptInReminderSeen();
        else
            return false;
        return true;
    }

    // Serves both the locked and the unlocked popup; the caller's task state decides which of them
    // is meant. It needs a player who has taken part before, and fails when only the champions'
    // climb is running.
    static bool PassesChampionLockStatusValidation(const Climb &climb, const Tier &tier) {
        return tier.SubQuestModelType() == BiscaneClimbSubQuestType::Champion && !climb.SeenChampionPopupFlow() &&
               climb.Participated() && !climb.ChampionClimbOnlyRunning();
    }

    static bool PassesAutoPopOnStartTask(const Tier &tier) {
        return tier.AutoPopupOnTaskStart() && !tier.AutoPopOnStartTaskSeen();
    }

    // A remind time below 1 turns the reminder off. With an opt-in start of 1,000,000 and a remind
    // time of 60,000 milliseconds, it is due from 1,060,000 on.
    static bool PassesAutoPopOnOptInPeriod(const Tier &tier) {
        return tier.OptInRemindTimeMs() >= 1 && !tier.AutoPopOnStartTaskOptInReminderSeen() &&
               DateTimeUtil::GetUnixTimeInMilliseconds() >= tier.CurrentOptInStartedVal() + tier.OptInRemindTimeMs();
    }

    static bool PassesChampionClimbAdCheck(const Climb &climb, const Tier &tier) {
        const Tier *champion = climb.TryGetSubQuestModelOfType(BiscaneClimbSubQuestType::Champion);
        // An offset below 1 turns the advert off, and a player already on the champions' tier
        // doesn't need it.
        if (!champion || tier.SubQuestModelType() == BiscaneClimbSubQuestType::Champion ||
            climb.ChampionAdAutoPopOffset() < 1)
            return false;
        const int64_t untilStart = champion->StartTimeMs() - DateTimeUtil::GetUnixTimeInMilliseconds();
        // Counts the whole opt-in windows left before the start, rounded down. With 2,500 ms to go
        // and windows of 1,000 ms the result is 2, so an offset of 2 passes and an offset of 1
        // doesn't. A window length of 0 would divide by zero; it yields 0 instead, which meets any
        // offset that got this far.
        const int64_t windows = tier.OptInVal() == 0 ? 0 : untilStart / tier.OptInVal();
        // Nothing is advertised once the champions' climb has begun.
        return untilStart > 0 && windows <= climb.ChampionAdAutoPopOffset() && !climb.ChampionAdAutoPopSeen();
    }

    PopupTemplate championUnlockedPopupConfig;
    PopupTemplate championLockedPopupConfig;
    PopupTemplate championAdPopupConfig;
};
DESCRIBED_TYPE(MapProgressEventBiscaneClimbUiFlow, "Tarrowby.MapProgressEventBiscaneClimbUiFlow")

}
