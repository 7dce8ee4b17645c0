/*
 * Plays the badge's landing animations and then slides out at most one notice. NextNotice chooses
 * from the event's current state each time it is asked, so the waiting time and the notice shown
 * both follow that state.
 */
#include "Game/EventKit/Badges/SmallGameBadge.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// The badge of Truffle Bingo. It shows its notices only after the balls of the last level have landed.
class BingoV2Badge final : public StandardEventModelBadge<IBingoV2GemModel, SmallGameBadge> {
public:
    void PlayMapAnimations() override {
        // Asks the base class directly, because the override below also reports time for a notice
        // when nothing is going to land. In that case the notice is told at once.
        if (SmallGameBadge::GetAnimationTimeInternal() > 0)
            SmallGameBadge::PlayMapAnimations();
        else
            TellNotice();
    }

    static void Describe(TypeDescription<BingoV2Badge> type) {
        type.Base<SmallGameBadge>().Fields<&BingoV2Badge::progressAnimationClip>();
    }

protected:
    int32_t ClaimCount() const override { return 1; }
    float GetAnimationTimeInternal() const override {
        return NextNotice().isPlayable ? 1.7f : SmallGameBadge::GetAnimationTimeInternal();
    }
    void OnIconLanded() override {
        // A clip that is still playing isn't restarted when another icon lands.
        if (progressAnimationClip && !badgeAnimation->IsPlaying(progressAnimationClip->Name()))
            badgeAnimation->Play(progressAnimationClip->Name());
    }
    void OnAllLanded() override {
        PlayIdleClip(true);
        TellNotice();
    }

private:
    Notice NextNotice() const {
        IBingoV2GemModel *bingo = EventModel();
        // The last chance goes first when both notices apply. The other one's level count is reset
        // only by its own callback, so it isn't used up meanwhile.
        if (bingo && bingo->CanShowLastChanceSlider())
            return {"", "all_last_chance", BadgeSliderSkin::RED, true,
                    [bingo] { bingo->SetLastChanceSliderShown(true); }};
        if (bingo && bingo->CanShowDrawNowSlider())
            return {"", "bingodrop_drawNow", BadgeSliderSkin::GREEN, true,
                    [bingo] { bingo->ResetDrawNowSliderLevelCount(); }};
        return {};
    }
    void TellNotice() {
        const Notice notice = NextNotice();
        if (notice.isPlayable)
            notice.SlideOut(*sliderController, IsOnTheRight(), SlidesInLater());
    }

    Ref<AnimationClip> progressAnimationClip;
};
DESCRIBED_TYPE(BingoV2Badge, "Tarrowby.BingoV2Badge")

}
