#pragma once

#include "Game/LiveEvents/WaffleDraw/KenoPopups.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
class VibrationDefinition;
}

namespace Tarrowby {

// The ball with a drawn number.
class KenoBall final : public Component {
public:
    void Setup(int32_t number, const Transform &startPos, const Color &color) const;
    void PlaySparkleVfx() const;
    void PlayShowVfx() const { showVfx->Play(); }
    void PlayDefaultVfx() const;

    static void Describe(TypeDescription<KenoBall> type);

private:
    Ref<Image> ballImage;
    Ref<Label> numberText;
    Ref<ParticleSystem> sparklesVfx, showVfx, defaultVfx;
};

// A crier draws the numbers, one by one, and calls out how many of the player's cards (waffles) have the number, if
// any. A tap skips the drawing. Then come the jackpot's winners and the player's results, if there are any.
class KenoDrawingPopup final : public KenoPopup<KenoDrawingPopupConfig> {
public:
    static constexpr std::string_view MATCHES_MADE_KEY_1 = "voridizevur_matchesMade_1";
    static constexpr std::string_view MATCHES_MADE_KEY_X = "voridizevur_matchesMade_x";
    static constexpr std::string_view JACKPOT_MADE_KEY_1 = "voridizevur_jackpotMade_1";
    static constexpr std::string_view JACKPOT_MADE_KEY_X = "voridizevur_jackpotMade_x";

    void OnShowComplete() override;
    // Before the drawing: begins and skips it. During the drawing: skips it. Afterwards: closes the popup.
    void Close() override;
    // Called by the clip in which the crier turns his drum.
    void PlayDrawingTween();
    std::string GetPopupCd(std::string_view) const override { return "VoridIzevur_Ui_DrawingPopup"; }

    static void Describe(TypeDescription<KenoDrawingPopup> type);

protected:
    void Initialize() override;

private:
    Routine BeginDrawing();
    void AppendBall(const KenoBall &ball, const Ref<Transform> &goal, int32_t numMatches, bool isLast);
    void ShowMatches(int32_t numMatches, bool isLast) const;
    void SetNumMatchesText(int32_t numMatches) const;
    void SetTapToSkipEnabled(bool value) const;
    void SetDescriptionAlpha(float alpha);
    void SkipDrawing();
    void CompleteSequence();
    void GetJackpotWinnersSuccess(const KenoGemModel::JackpotWinners &winners);
    void GetJackpotWinnersFail(KenoGemModel::LeaderboardFailureType) { GetJackpotWinnersSuccess({}); }
    void ShowJackpotPopup(const KenoGemModel::JackpotWinners &winners, bool wonJackpot);
    void ShowEventResultsPopup();
    void DisplayContinueButton();

    std::vector<Ref<KenoBall>> kenoBalls;
    // The places where the balls come to rest. Each ball becomes a child of its place, so that it stays there when the
    // screen is turned.
    std::vector<Ref<Transform>> ballTweenGoals;
    Ref<Transform> ballTweenStart, ballTweenShow;
    // Shown only to a player without waffles.
    Ref<SceneObject> continueButton;
    Ref<Label> descriptionText;
    Ref<SceneObject> tapToSkip;
    Ref<Label> tapToSkipText;
    Ref<Animator> characterAnimator;
    // Fades what is made of sprites, since the popup's own fading doesn't affect them.
    Ref<SpriteRendererFader> spriteRendererFader;
    std::vector<Color> ballColors;
    Ref<Norvex::VibrationDefinition> matchHaptics, jackpotHaptics;

    TweenSequence tweenSequence;
    bool isSkipping = false;
    bool fetchingJackpot = false;
    // True until the drawing begins.
    bool inShowAnimation = false;
};

}
