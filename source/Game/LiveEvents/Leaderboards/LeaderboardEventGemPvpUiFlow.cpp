/*
 * Decides which popups a ranking event opens for its current state, and in which order.
 * CreateQueue queues copies of the start and main configs, and GetNext hands them out, checking
 * the state again each time. The two share wasRunning, which records whether the contest was in
 * progress when the queue was built.
 */
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/LiveEvents/Leaderboards/ILeaderboardModels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

class LeaderboardEventGemPvpUiFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    static void Describe(TypeDescription<LeaderboardEventGemPvpUiFlow> type) {
        using Self = LeaderboardEventGemPvpUiFlow;
        type.Base<EventPopupUIFlow>().Fields<&Self::startPopupConfig, &Self::mainPopupConfig>();
    }

private:
    void CreateQueue() override {
        using enum PlayerFacingStates;
        const std::optional<PlayerFacingStates> state = StateOfLayer();
        const auto model = ModelAs<ILeaderboardEventGemPvpModel>();
        wasRunning = state == PROGRESS;
        // The invitation is queued first, so that the ranking comes after it.
        if (state == PROGRESS && model && NeedsStartPopup(*model))
            EnqueueCopyOf(startPopupConfig);
        // A locked event gets a single popup: the ranking once the prerequisite score is complete,
        // else the invitation.
        if (state == PROGRESS || state == CLAIM || state == END)
            EnqueueCopyOf(mainPopupConfig);
        else if (state == LOCKED && model)
            EnqueueCopyOf(model->PrerequisiteScoreComplete() ? mainPopupConfig : startPopupConfig);
        else if (state && state != LOCKED)
            ReportUnhandled(*state);
    }

    // Skips the ranking if the contest has ended during the invitation, and the player has no points.
    Config GetNext() override {
        const Config next = EventPopupUIFlow::GetNext();
        const auto model = ModelAs<ILeaderboardEventGemPvpModel>();
        const bool isOver = wasRunning && StateOfLayer() == PlayerFacingStates::END;
        return isOver && model && model->CurrentScore() < 1 ? nullptr : next;
    }

    static bool NeedsStartPopup(const ILeaderboardEventGemPvpModel &model) {
        // With a score of 5, an unseen invitation shows only if BlockStartPopupAfterScore is
        // false; with 0 it shows either way.
        return !model.StartPopupSeen() && (model.CurrentScore() < 1 || !model.BlockStartPopupAfterScore());
    }

    PopupTemplate startPopupConfig;
    PopupTemplate mainPopupConfig;
    bool wasRunning = false;
};
DESCRIBED_TYPE(LeaderboardEventGemPvpUiFlow, "Tarrowby.LeaderboardEventGemPvpUiFlow")

}
