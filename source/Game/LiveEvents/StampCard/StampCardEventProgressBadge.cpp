/*
 * Picks the one thing about a stamp card that is most worth showing on a badge, and switches the
 * badge's images and texts to match. The state is calculated from the card when the badge is
 * initialized and again when a popup closes, and is kept in between. The heart's looping animation
 * depends on that kept state and on the popup that is open, so it is also refreshed whenever a
 * popup is displayed.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemConstants.h"
#include "Game/LiveEvents/StampCard/StampCardEventGemModel.h"
#include "Game/OutOfMoves/DesperateBuyPopupV2.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// Shows what is at stake on a stamp card: its next spot, its grand prize, or its hearts.
class StampCardEventProgressBadge final : public BaseEventProgressBadge {
public:
    enum class ProgressBadgeState : int32_t { NONE, LAST_STAMP, LAST_HEART, LAST_X_HEARTS, LAST_X_STAMPS };

    using BaseEventProgressBadge::Initialize;
    void Initialize(IEventModel &model, int32_t context) override {
        BaseEventProgressBadge::Initialize(model, context);
        // Initialize can run more than once on the same badge. Without this, each further run
        // would register the handlers again.
        StopListening();
        handlers.Add<PopupDisplayedEvent>(this, &StampCardEventProgressBadge::RefreshHeartBreaking);
        handlers.Add<PopupClosedEvent>(this, &StampCardEventProgressBadge::OnPopupClosed);
        UpdateBadgeState();
    }

    static void Describe(TypeDescription<StampCardEventProgressBadge> type) {
        using Self = StampCardEventProgressBadge;
        type.Base<BaseEventProgressBadge>()
            .Fields<&Self::spotIndex, &Self::coinAmount, &Self::grandPrice, &Self::icon, &Self::stamp, &Self::heart,
                    &Self::heartBreakingAnimation, &Self::redCross, &Self::rewardSpotIcon, &Self::noRewardSpotIcon>();
    }

protected:
    bool CanShowContextDesperateBuy(IEventModel &model) override {
        // Asks the same four questions as CalculateBadgeState, so the badge is offered just when
        // that state would not be NONE. A condition added to one must be added to the other. A
        // missing progression service doesn't prevent the offer, but active side content does.
        const auto *card = dynamic_cast<const StampCardEventGemModel *>(&model);
        const auto *progression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
        if (!card || !card->StampCardGameInProgress() || (progression && progression->IsSideContentActive()))
            return false;
        return card->IsPlayerAtLastHeart() || card->HasXStampsAwayFromWin() || card->HasLastXHeartsLeft() ||
               card->IsPlayerWorkingOnLastStamp();
    }
    void OnDestroyed() override {
        StopListening();
        BaseEventProgressBadge::OnDestroyed();
    }

private:
    void StopListening() { handlers.Remove(); }
    void OnPopupClosed(PopupClosedEvent &event) {
        // The closing of the popup that offers more moves is left out, so the badge keeps the
        // state it had while that popup was open.
        if (!dynamic_cast<const DesperateBuyPopupV2 *>(event.Popup))
            UpdateBadgeState();
    }

    static ProgressBadgeState CalculateBadgeState(const StampCardEventGemModel &card) {
        using enum ProgressBadgeState;
        // The first match wins, so the order is a ranking. A player who is on the last stamp and
        // also has one heart left gets LAST_STAMP, which shows the grand prize without the red
        // cross.
        return card.IsPlayerWorkingOnLastStamp() ? LAST_STAMP
               : card.IsPlayerAtLastHeart()      ? LAST_HEART
               : card.HasLastXHeartsLeft()       ? LAST_X_HEARTS
               : card.HasXStampsAwayFromWin()    ? LAST_X_STAMPS
                                                 : NONE;
    }

    void UpdateBadgeState() {
        using enum ProgressBadgeState;
        const auto *card = ModelAs<StampCardEventGemModel>();
        if (!card)
            return;
        // Must be set before the lines below and before RefreshHeartBreaking, which all read it.
        state = CalculateBadgeState(*card);
        // The spot that the next win stamps. With 3 wins the badge shows number 4, and the icon
        // tells whether spot 4 has a reward.
        const int32_t next = card->CurrentWinCount() + 1;
        spotIndex->Host()->SetActive(state == LAST_X_STAMPS);
        spotIndex->SetText(ToText(next));
        coinAmount->SetText(ToText(card->GrandPrice()));
        grandPrice->SetActive(state == LAST_STAMP || state == LAST_HEART);
        icon->SetSprite((card->GetReward(next) ? rewardSpotIcon : noRewardSpotIcon).Get());
        icon->Host()->SetActive(state == LAST_X_STAMPS);
        stamp->Host()->SetActive(state != LAST_HEART);
        heart->Host()->SetActive(state == LAST_X_HEARTS);
        redCross->Host()->SetActive(state == LAST_HEART);
        RefreshHeartBreaking();
    }

    // Repeats the breaking of the heart while the player is offered more moves.
    void RefreshHeartBreaking() {
        const auto popup = Services::Popup()->CurrentPopupConfig();
        if (state == ProgressBadgeState::LAST_X_HEARTS && popup && popup->type == CanvasViewType::DESPERATE_BUY_V2) {
            heartBreakingAnimation->Play(StampCardEventGemConstants::LIFE_LOST_LOOPING);
            return;
        }
        // Goes back to the start of the clip and applies that pose before stopping, since stopping
        // alone could leave the heart half broken.
        heartBreakingAnimation->Rewind();
        heartBreakingAnimation->Sample();
        heartBreakingAnimation->Stop();
    }

    Ref<Label> spotIndex;
    Ref<Label> coinAmount;
    Ref<SceneObject> grandPrice;
    Ref<Image> icon;
    Ref<Image> stamp;
    Ref<Image> heart;
    Ref<ClipPlayer> heartBreakingAnimation;
    Ref<Image> redCross;
    Ref<Sprite> rewardSpotIcon;
    Ref<Sprite> noRewardSpotIcon;

    ProgressBadgeState state = ProgressBadgeState::NONE;
    BusHandlers handlers;
};
DESCRIBED_TYPE(StampCardEventProgressBadge, "Tarrowby.StampCardEventProgressBadge")

}
