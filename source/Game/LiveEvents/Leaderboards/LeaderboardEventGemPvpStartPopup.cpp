/*
 * Runs the popup that invites the player to a ranking, and a variant that also hands over a start
 * gift. Initialize marks the popup as seen and fills its texts and pictures; the main button
 * closes it and asks for the level popup. The variant overrides Close to pay a gift that is still
 * open, and takes the seen mark back until the gift is paid. AvailableStartReward is the one test
 * behind both display and payment, which keeps a paid gift from being paid again.
 */
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpStartPopup.h"

#include "Game/EventKit/Coordinators/LeaderboardProgressCoordinators.h"
#include "Game/Events/PopupEvents.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;
using PvpStartPopup = LeaderboardEventGemPvpStartPopup;
using CakeStartPopup = RainbowCakeLeaderboardGemPvpStartPopup;

void PvpStartPopup::Initialize() {
    LeaderboardEventGemPvpModel &model = *EventModel();
    model.SetStartPopupSeen(true);
    const auto translated = [](std::string_view key) { return Services::Translation()->Translate(key); };
    titleText->SetText(translated(model.LeaderboardTitleKey()));
    // Without view data both images keep the sprites they already have.
    if (const LeaderboardEventGemPvpProgressViewData *look = model.TryGetViewData()) {
        progressImage->SetSprite(look->ProgressSprite.Get());
        backgroundImage->SetSprite(look->StartPopupBackgroundSprite.Get());
    }
    // A prerequisite score changes both the button's text and the coordinator that words the
    // description. If that coordinator is missing, the description keeps its present text.
    const bool opensLater = model.HasPrerequisiteScoreReq();
    buttonText->SetText(translated(opensLater ? PRE_REQ_BUTTON_KEY : NO_PRE_REQ_BUTTON_KEY));
    if (opensLater) {
        if (const auto *first = model.TryGetLeaderboardPrerequisiteProgressCoordinator())
            descriptionText->SetText(first->GetStartPrerequisiteDescriptionText(model.PrerequisiteScoreReq()));
    } else if (const auto *coordinator = model.TryGetLeaderboardProgressCoordinator()) {
        descriptionText->SetText(coordinator->GetStartDescriptionText());
    }
}

void PvpStartPopup::OnPlayButtonClick() {
    // Close is virtual, so in the gift popup this runs CakeStartPopup::Close, which stops the
    // sounds before the level popup is requested.
    Close();
    requestPlayLevelPopupComponent->RequestPlayLevelPopup();
}

// --- The start popup with a gift ---

static constexpr std::string_view START_PRIZE = "start";

RainbowCakeLeaderboardGemPvpModel *CakeStartPopup::Contest() const {
    return dynamic_cast<RainbowCakeLeaderboardGemPvpModel *>(Model());
}

std::optional<RewardModel> CakeStartPopup::AvailableStartReward() const {
    const RainbowCakeLeaderboardGemPvpModel *contest = Contest();
    // Either sign is enough to withhold the gift: the claimed flag or a payment recorded under
    // START_PRIZE. A model of another type has no gift either, so a value returned here proves
    // that Contest() isn't null.
    return contest && !contest->StartRewardClaimed() && !contest->HasPaid(START_PRIZE) ? contest->StartReward()
                                                                                       : std::nullopt;
}

void CakeStartPopup::Initialize() {
    // The base must go first: it marks the popup as seen and sets up the progress image, and both
    // are changed again below.
    LeaderboardEventGemPvpStartPopup::Initialize();
    swirlSoundPlayer->SetActive(true);
    Services::Sound()->PlaySound(humSound.Get(), 0.5f);
    progressImage->Host()->SetActive(false);
    const std::optional<RewardModel> reward = AvailableStartReward();
    minorRewardFlowContainer->Host()->SetActive(reward.has_value());
    if (!reward)
        return;
    // Lets the popup open again until the gift is taken.
    Contest()->SetStartPopupSeen(false);
    minorRewardFlowContainer->ResetImmediate();
    minorRewardFlowContainer->UpdateViewData(*reward);
    minorRewardFlowContainer->Display();
}

void CakeStartPopup::Grant(const RewardModel &reward) const {
    // If Pay refuses, the contest isn't marked as claimed and the popup isn't marked as seen.
    if (!Contest()->Pay(START_PRIZE, {reward}))
        return;
    Contest()->SetStartRewardClaimed(true);
    Contest()->SetStartPopupSeen(true);
}

void CakeStartPopup::StopSounds() const {
    swirlSoundPlayer->SetActive(false);
    Services::Sound()->StopSounds();
}

void CakeStartPopup::OnPlayButtonClick() {
    const auto ranking = std::make_shared<LeaderboardEventGemPvpMainPopupConfig>();
    ranking->type = CanvasViewType::RAINBOW_CAKE_LEADERBOARD_GEM_PVP_MAIN;
    ranking->ID = EventId();
    // The ranking is queued before this popup closes and ahead of the branch below, so it follows
    // with or without a gift.
    EnqueuePopupForSequencer next;
    next.SequencerID = "MapIdle";
    next.PopupConfig = ranking;
    Services::Event()->Dispatch(next);

    const std::optional<RewardModel> reward = AvailableStartReward();
    if (!reward)
        return LeaderboardEventGemPvpStartPopup::OnPlayButtonClick();
    // Paid before the animation, so the gift doesn't depend on the animation reaching its end.
    // Close, handed over as the callback, pays only if a gift is still available then.
    Grant(*reward);
    StopSounds();
    minorRewardFlowContainer->PlayRewardAnimation(Delegate(this, &CakeStartPopup::Close));
}

void CakeStartPopup::Close() {
    StopSounds();
    // Pays a player who closes the popup without pressing the button. Once Grant has succeeded
    // there is no reward left here, so closing again pays nothing.
    if (const std::optional<RewardModel> reward = AvailableStartReward())
        Grant(*reward);
    LeaderboardEventGemPvpStartPopup::Close();
}

void PvpStartPopup::Describe(TypeDescription<LeaderboardEventGemPvpStartPopup> type) {
    type.Base<LeaderboardEventGemPvpPopup>()
        .Fields<&PvpStartPopup::titleText, &PvpStartPopup::descriptionText, &PvpStartPopup::buttonText,
                &PvpStartPopup::progressImage, &PvpStartPopup::backgroundImage,
                &PvpStartPopup::requestPlayLevelPopupComponent>()
        .Methods<&PvpStartPopup::OnPlayButtonClick>();
}
void CakeStartPopup::Describe(TypeDescription<RainbowCakeLeaderboardGemPvpStartPopup> type) {
    type.Base<LeaderboardEventGemPvpStartPopup>()
        .Fields<&CakeStartPopup::minorRewardFlowContainer, &CakeStartPopup::swirlSoundPlayer,
                &CakeStartPopup::humSound>();
}
DESCRIBED_TYPE(LeaderboardEventGemPvpStartPopup, "Tarrowby.LeaderboardEventGemPvpStartPopup")
DESCRIBED_TYPE(RainbowCakeLeaderboardGemPvpStartPopup, "Tarrowby.RainbowCakeLeaderboardGemPvpStartPopup")

}
