/*
 * Takes the flow from a won level through its celebrations and on towards the next level. Each
 * action does its work and then sets a trigger on the animator, which picks the next state. The
 * two celebrations set theirs from a callback given to PlayCanvasEffect, while the post-win
 * actions set theirs directly. The world's type, the stamp card, the gold medal and the live
 * configuration decide which effect, trigger or event is chosen. The actions keep no state between
 * runs, apart from the effect numbers in their described fields.
 */
#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Flow/StateActions.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/StampCard/IStampCardEventGemModel.h"
#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"

// Actions from the last move of a won level to the way back to the map. Their fields for effects hold numbers from
// WendalCanvasEffectType.
namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;

// Needs a player who has the progression component, as neither is checked for null. Call it only
// from states that follow a level.
static ILevelProgressionManager &WinnersProgression() {
    return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

// Plays the celebration that fits the world. Then sets the trigger "Completed", or "StampCardEventIsRunning" if a full
// card has a prize.
class PlayWinCelebrationEffect final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<PlayWinCelebrationEffect> type) {
        using Self = PlayWinCelebrationEffect;
        type.Base<AbstractStateAction>()
            .Fields<&Self::defaultWinEffect, &Self::rainbowRunEffect, &Self::rudoEffect,
                    &Self::stampCardDefaultWinEffect, &Self::stampCardRainbowRunWinEffect,
                    &Self::flexibleSideContentWinEffect>();
    }

private:
    void PerformAction(Animator &animator) override {
        // A "Completed" left from an earlier state would let the flow move on while the effect
        // still plays.
        animator.ResetTrigger(GameControllerState::COMPLETED);
        // Looks up the card when the callback runs, not when the effect starts, so the trigger
        // fits the card's state at that time. It holds the animator by reference, so the animator
        // must still exist then.
        const auto answer = [&animator] {
            const IStampCardEventGemModel *card = IStampCardEventGemModel::InProgress();
            // InProgress gives null when no card is running, hence the check first. A running card
            // without a grand prize flow also leads to "Completed".
            animator.SetTrigger(card && card->HasGrandPriceRewardFlow()
                                    ? GameControllerState::STAMP_CARD_EVENT_IS_RUNNING
                                    : GameControllerState::COMPLETED);
        };
        ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(Effect(), Action(&animator, answer));
    }
    // The card changes the effect only in Rainbow Run and in worlds without a case of their own.
    // For example, RAINBOW_RUN with a card in progress gives stampCardRainbowRunWinEffect, and
    // without one rainbowRunEffect. BISCANE_WALK shares defaultWinEffect with the default case,
    // but ignores the card.
    int32_t Effect() const {
        switch (WinnersProgression().Type()) {
        case WorldType::BISCANE_WALK:
            return defaultWinEffect;
        case WorldType::RAINBOW_RUN:
            return IStampCardEventGemModel::InProgress() ? stampCardRainbowRunWinEffect : rainbowRunEffect;
        case WorldType::TIER_CHALLENGE:
            return rudoEffect;
        case WorldType::FLEXIBLE_SIDE_CONTENT:
            return flexibleSideContentWinEffect;
        // A world type added later lands here until it gets its own case.
        default:
            return IStampCardEventGemModel::InProgress() ? stampCardDefaultWinEffect : defaultWinEffect;
        }
    }

    int32_t defaultWinEffect = 0;
    int32_t rainbowRunEffect = 0;
    // Played in worlds of type TIER_CHALLENGE.
    int32_t rudoEffect = 0;
    int32_t stampCardDefaultWinEffect = 0;
    int32_t stampCardRainbowRunWinEffect = 0;
    int32_t flexibleSideContentWinEffect = 0;
};
DESCRIBED_TYPE(PlayWinCelebrationEffect, "Tarrowby.PlayWinCelebrationEffect")

// Celebrates a gold medal that has just been earned. Sets the trigger "Completed" in any case.
class PlayGoldMedalEffect final : public Norvex::AbstractStateAction {
public:
    static void Describe(TypeDescription<PlayGoldMedalEffect> type) {
        type.Base<AbstractStateAction>().Fields<&PlayGoldMedalEffect::defaultWinEffect>();
    }

private:
    void PerformAction(Animator &animator) override {
        animator.ResetTrigger(GameControllerState::COMPLETED);
        // Made before the check because both ways need it: as the effect's callback, or called
        // directly when there is no medal to celebrate.
        const Action answer = AnswerWith(animator, GameControllerState::COMPLETED);
        if (IsMedalEarned())
            ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(defaultWinEffect, answer);
        else
            answer();
    }
    static bool IsMedalEarned() {
        // The cast gives null for worlds that have no gold medals, and the result is then false.
        // Otherwise the medal must be active, flagged for celebration and in the state Success,
        // all three. The flag is only read here, not cleared.
        auto *world = dynamic_cast<IGoldMedalProgression *>(&WinnersProgression().CurrentModel());
        const IGoldMedalData *medals = world ? &world->GoldMedalData() : nullptr;
        return medals && medals->IsGoldMedalActive() && medals->ShowGoldMedalCelebration &&
               medals->GetCurrentGoldMedalState() == GoldMedalStateEnum::Success;
    }

    int32_t defaultWinEffect = 0;
};
DESCRIBED_TYPE(PlayGoldMedalEffect, "Tarrowby.PlayGoldMedalEffect")

// Sets the trigger "Affirmative" if the live configuration leaves out the popup after a win, else "Negative".
STATE_ACTION(PostFlowV2Action, animator) {
    // Both are cleared although one is set below: a leftover of the other would offer the flow two
    // ways out.
    animator.ResetTrigger(GameControllerState::AFFIRMATIVE);
    animator.ResetTrigger(GameControllerState::NEGATIVE);
    const bool isOn = Services::Config()->Get<WendalSmallFeatureConfig>()->postFlowV2;
    animator.SetTrigger(isOn ? GameControllerState::AFFIRMATIVE : GameControllerState::NEGATIVE);
}

// The parameter is there to fit the callback of Play. Its value is ignored, so the player goes on
// in the same way whatever the advert reports.
static void RequestWayToNextLevel(bool) {
    const ILevelProgressionManager &progression = WinnersProgression();
    // With level 41 just played and 42 unlocked, the airship is requested; with 42 played and 42
    // unlocked, it isn't.
    if (ServiceRef<ILevelDataPayload>()->CurrentLevel() < progression.UnlockedLevel())
        Services::Event()->Dispatch<RequestAirShipFlow>();
    // Independent of the check above, so both events can go out, the airship's first. Side content
    // never asks for the popup here.
    if (!progression.IsSideContentActive() &&
        Services::Config()->Get<WendalSmallFeatureConfig>()->enablePreGameScreenPostLevelFlow)
        Services::Event()->Dispatch<RequestPreLevelPopup>();
}

// Does what the green button of the popup after a win would do. Sets the trigger "Completed" at once, even if an advert
// follows.
STATE_ACTION(PostFlowEndAction, animator) {
    animator.SetTrigger(GameControllerState::COMPLETED);
    const ServiceRef<IVideoAdService> adverts;
    // Comes before CanPlay and Play because neither of them is told the placement.
    adverts->SetPlacement(WendalVideoAdsPlacements::PTG, true);
    // A WIN placement already marked as watched means no second advert for the same win. Then, or
    // if no advert can play, the way to the next level is requested directly.
    if (!VideoAdPlacementWatchedRegistry::Has(WendalVideoAdsPlacements::WIN) && adverts->CanPlay())
        adverts->Play(RequestWayToNextLevel);
    else
        RequestWayToNextLevel(false);
    // Clears the mark so that it counts for one win only. It must stay below the check, which
    // would otherwise never find it.
    VideoAdPlacementWatchedRegistry::Unregister(WendalVideoAdsPlacements::WIN);
}

}
