/*
 * Draws three bingo badges: the challenge's status, its balls, and the spins of the second bingo
 * event. The status badge keeps a quest model that update events replace, while the ball badge
 * looks up the running challenge at each refresh. The spins badge reads the model it is bound to.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/EventKit/Gem/IGemModel.h"
#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/Map/Badges/ModelBadges.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

static IBingoChallengeQuestModel *RunningBingoChallenge() {
    const ServiceRef<IQuestModelManager> quests;
    return quests ? quests->GetFirstActiveQuest<IBingoChallengeQuestModel>() : nullptr;
}

// Says that the player may join, how much time there is left, or that he has finished.
class BingoChallengeQuestBadge final : public BaseEventBadge {
public:
    static void Describe(TypeDescription<BingoChallengeQuestBadge> type) { type.Base<BaseEventBadge>(); }

protected:
    void OnCreated() override {
        Services::Event()->AddEventHandler<BingoBadgeUpdateEvent>(this, &BingoChallengeQuestBadge::OnUpdate);
        BaseEventBadge::OnCreated();
    }
    void OnStart() override {
        BaseEventBadge::OnStart();
        // An empty event makes OnUpdate look up the running challenge, so the badge has a model
        // before the first update is dispatched.
        OnUpdate({});
    }
    void UpdateQuestBadgeTimer() override {
        // Without a challenge the base timer is not run, since GetTimerText reads questModel
        // without a check.
        if (questModel)
            BaseEventBadge::UpdateQuestBadgeTimer();
    }
    std::string GetTimerText() const override {
        // Granted rewards are tested before the time, so a player who has finished sees the
        // completed text even after the time has run out.
        if (questModel->OptedIn() && questModel->State() == QuestModelState::RewardsGranted)
            return Services::Translation()->Translate("multiple_events_completed");
        if (TimeFormat::HasEnded(questModel->TimeLeft()))
            return BaseEventBadge::GetTimerText();
        // TimeLeft is in milliseconds and the formatter takes seconds: 90500 becomes 90.
        return questModel->OptedIn() ? TimeFormat::SecondsToHumanReadable(questModel->TimeLeft() / 1000)
                                     : Services::Translation()->Translate("bingo_opt_in_start");
    }

private:
    void OnUpdate(const BingoBadgeUpdateEvent &event) {
        // A model sent with the event takes precedence. With neither that nor a running challenge,
        // questModel becomes null and the timer update is skipped.
        questModel = event.QuestModel ? event.QuestModel : RunningBingoChallenge();
        UpdateQuestBadgeTimer();
    }

    Ref<IBingoChallengeQuestModel> questModel;
};

// Shows the balls that the last win has brought, or that the next win would bring.
class BingoChallengeEventProgressBadge final : public BaseEventProgressBadge {
public:
    void Refresh() override { progressCountText->SetText(ToText(BallCount())); }

    static void Describe(TypeDescription<BingoChallengeEventProgressBadge> type) {
        type.Base<BaseEventProgressBadge>().Fields<&BingoChallengeEventProgressBadge::progressCountText>();
    }

protected:
    // The slider before a level follows the same rule as the win display, so the two can't
    // disagree.
    bool CanShowContextPreGameSlider(IEventModel &model) override { return CanShowWinProgress(model); }
    bool CanShowLoseProgress(IEventModel &) override { return false; }

private:
    int32_t BallCount() const {
        const IBingoChallengeQuestModel *bingo = RunningBingoChallenge();
        if (!bingo)
            return 0;
        // After a level, an inventory of 7 that was 4 before shows 3. Elsewhere the win is limited
        // by the room under the cap: with 3 balls per win, a cap of 24, 20 on the board and 2 in
        // the inventory, it shows 2.
        return Context() == ProgressBadgeContext::ACHIEVEMENTS
                   ? bingo->BallsInventory() - bingo->PreLevelBallCount()
                   : std::min(bingo->BallsEarnedOnWin(),
                              bingo->BallsCap() - bingo->BallsOnBoard() - bingo->BallsInventory());
    }

    Ref<Label> progressCountText;
};

// Shows the spins that a win at the first attempt brings.
class BingoV2EventProgressBadge final : public BaseEventProgressBadge {
public:
    void Refresh() override {
        // If the bound model is of another kind, the text is left as it was.
        if (const auto *bingo = ModelAs<IBingoV2GemModel>())
            text->SetText(ToText(bingo->SpinsPerWinFirstAttempt()));
    }

    static void Describe(TypeDescription<BingoV2EventProgressBadge> type) {
        type.Base<BaseEventProgressBadge>().Fields<&BingoV2EventProgressBadge::text>();
    }

protected:
    bool CanShowWinProgress(IEventModel &) override { return false; }
    bool CanShowLoseProgress(IEventModel &model) override {
        const auto *userEvent = dynamic_cast<const IGemModel *>(&model);
        const ServiceRef<User> user;
        const auto *levels = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
        // The badge belongs to the lose display, so the level must have been attempted, and an
        // attempt count of 2 or more hides it. The null checks on userEvent and levels must stay
        // ahead of the calls that use them.
        return userEvent && userEvent->GemUserEvent()->State == Kelvane::GemSdk::GemUserEventState::InProgress &&
               model.IsActiveWithTimeLeft() && levels && !levels->IsSideContentActive() && levels->LevelAttempted() &&
               levels->CurrentModel().Levels()[levels->CurrentLevel()].Attempts() < 2;
    }

private:
    Ref<Label> text;
};

DESCRIBED_TYPE(BingoChallengeQuestBadge, "Tarrowby.BingoChallengeQuestBadge")
DESCRIBED_TYPE(BingoChallengeEventProgressBadge, "Tarrowby.BingoChallengeEventProgressBadge")
DESCRIBED_TYPE(BingoV2EventProgressBadge, "Tarrowby.BingoV2EventProgressBadge")

}
