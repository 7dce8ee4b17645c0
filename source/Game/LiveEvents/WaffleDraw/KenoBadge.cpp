/*
 * Adapts the shared small-game badge to the Waffle Draw by overriding its hooks for the icon, the
 * idle clip, the end text and the notices. The hooks combine the badge's State() with what the
 * model reports at that moment. Without a model they hide the icon, fall back on the base class or
 * return no notices.
 */
#include "Game/EventKit/Badges/SmallGameBadge.h"
#include "Game/LiveEvents/WaffleDraw/IKenoGemModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using enum Norvex::PlayerFacingStates;

// The badge of the draw: it counts tickets, and says when a card can be filled and when the drawing is due.
class KenoBadge final : public StandardEventModelBadge<IKenoGemModel, SmallGameBadgeWithNotices> {
public:
    static void Describe(TypeDescription<KenoBadge> type) {
        type.Base<SmallGameBadgeWithNotices>().Fields<&KenoBadge::warningIcon, &KenoBadge::cardSubmissionReadyClip>();
    }

protected:
    std::string GetAnalyticsItemID() const override { return "VoridIzevur_Badge"; }
    void ShowExtras() override {
        const IKenoGemModel *keno = EventModel();
        warningIcon->Host()->SetActive(keno && !keno->TimeValid());
    }
    const Ref<AnimationClip> &IdleClip() const override {
        const IKenoGemModel *keno = EventModel();
        const bool isPlaying = State() == PROGRESS || State() == LOCKED;
        // The special clip needs a running or locked event and enough tickets for the card. In
        // every other case the base class chooses.
        return isPlaying && keno && keno->CanSubmitCard() ? cardSubmissionReadyClip : SmallGameBadge::IdleClip();
    }

    std::string_view EndKey() const override { return IsDrawing() ? "voridizevur_draw" : SmallGameBadge::EndKey(); }

    std::vector<Notice> Notices() const override {
        IKenoGemModel *keno = EventModel();
        SmallGameGemModel *game = Game();
        if (!keno || !game)
            return {};
        // Each entry pairs a condition with an action that records the notice as shown, so that
        // the condition stops holding: the pick-now action, for example, sets the count of wins
        // back to 0. The drawing notice has no action and applies for as long as IsDrawing() is
        // true.
        return {
            {"kenoStarted", "all_started", BadgeSliderSkin::PURPLE, State() == START && !game->StartSliderShown(),
             [game] { game->SetStartSliderShown(true); }},
            {"kenoPickNow", "voridizevur_pickNow", BadgeSliderSkin::GREEN,
             State() == PROGRESS && keno->CanShowPickNowSlider(), [keno] { keno->SetWinsSincePickNowSliderShown(0); }},
            {"kenoDrawing", "voridizevur_drawingTime", BadgeSliderSkin::PURPLE, IsDrawing(), {}},
            {"kenoServerError", "all_error_server_tooltip", BadgeSliderSkin::RED,
             !keno->TimeValid() && !keno->ServerErrorSliderShown(), [keno] { keno->SetServerErrorSliderShown(true); }},
        };
    }

private:
    // Whether the player can now watch the drawing.
    bool IsDrawing() const { return State() == END && EventModel() && EventModel()->ReadyForDrawing(); }

    // Shown while the servers' time isn't known.
    Ref<Image> warningIcon;
    Ref<AnimationClip> cardSubmissionReadyClip;
};
DESCRIBED_TYPE(KenoBadge, "Tarrowby.KenoBadge")

}
