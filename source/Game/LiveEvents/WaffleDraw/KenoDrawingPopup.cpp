#include "Game/LiveEvents/WaffleDraw/KenoDrawingPopup.h"

#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/UI/Motion/SpriteRendererFader.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- A ball ---

void KenoBall::Setup(int32_t number, const Transform &startPos, const Color &color) const {
    ballImage->SetColor(color);
    numberText->SetText(ToText(number));
    GetTransform()->SetLocalScale(Vector3::Zero);
    GetTransform()->SetPosition(startPos.Position());
    Host()->SetActive(true);
    for (const Ref<ParticleSystem> &effect : {sparklesVfx, showVfx, defaultVfx})
        effect->Stop();
}

void KenoBall::PlaySparkleVfx() const {
    showVfx->Play();
    sparklesVfx->Play();
}

void KenoBall::PlayDefaultVfx() const {
    showVfx->Stop();
    defaultVfx->Play();
}

// --- Opening and closing ---

void KenoDrawingPopup::Initialize() {
    tweenSequence = {};
    fetchingJackpot = isSkipping = false;
    inShowAnimation = true;
    for (const Ref<KenoBall> &ball : kenoBalls)
        ball->Host()->SetActive(false);
    continueButton->SetActive(false);
    descriptionText->SetText("");
    SetDescriptionAlpha(0);
    SetTapToSkipEnabled(true);
    characterAnimator->SetTrigger("spininit");
    spriteRendererFader->SetFadedOut();
    spriteRendererFader->FadeIn(0.1f);
}

void KenoDrawingPopup::OnShowComplete() {
    KenoPopup::OnShowComplete();
    characterAnimator->SetTrigger("spin");
    StartRoutine(BeginDrawing());
}

// Begins the drawing if the crier's clip, which usually does so, fails to.
Routine KenoDrawingPopup::BeginDrawing() {
    const Delegate<bool()> hasBegun(this, [this] { return !inShowAnimation; });
    co_await WaitForContent(hasBegun, "the crier's drum");
    PlayDrawingTween();
}

void KenoDrawingPopup::Close() {
    if (inShowAnimation)
        PlayDrawingTween();
    if (tweenSequence.IsPlaying())
        return SkipDrawing();
    if (fetchingJackpot)
        return;
    if (Keno()) {
        Keno()->UpdateMatchStats();
        if (!Keno()->HasSubmittedCard())
            Keno()->CompleteEvent();
    }
    spriteRendererFader->SetFadedOut();
    KenoPopup::Close();
}

void KenoDrawingPopup::SkipDrawing() {
    isSkipping = true;
    tweenSequence.Complete();
}

// --- The drawing ---

void KenoDrawingPopup::SetTapToSkipEnabled(bool value) const {
    tapToSkip->SetActive(value);
    tapToSkipText->Host()->SetActive(value);
}

void KenoDrawingPopup::SetDescriptionAlpha(float alpha) {
    Color color = descriptionText->Color();
    color.a = alpha;
    descriptionText->SetColor(color);
}

void KenoDrawingPopup::PlayDrawingTween() {
    if (!Keno())
        return KenoPopup::Close();
    if (!std::exchange(inShowAnimation, false))
        return;
    SetTapToSkipEnabled(true);
    const KenoGemModel::Indices &numbers = Keno()->Numbers(), matches = Keno()->GetTotalMatches();
    const size_t count = std::min({numbers.size(), kenoBalls.size(), ballTweenGoals.size()});
    tweenSequence = {};
    for (size_t i = 0; i < count; ++i) {
        const Color color = ballColors.empty() ? Color::White : ballColors[size_t(numbers[i]) % ballColors.size()];
        kenoBalls[i]->Setup(numbers[i] + 1, *ballTweenStart, color);
        AppendBall(*kenoBalls[i], ballTweenGoals[i], matches[i], i + 1 == numbers.size());
    }
    tweenSequence.LinkTo(Host()).OnComplete(Action(this, &KenoDrawingPopup::CompleteSequence));
}

// Follows the transforms instead of fixed positions, since all three move when the screen is turned.
static TweenStep FlyBetween(const Ref<Transform> &ball, const Ref<Transform> &from, const Ref<Transform> &to,
                            float duration) {
    const auto place = [ball, from, to](float part) {
        if (ball && from && to)
            ball->SetPosition(Math::Lerp(from->Position(), to->Position(), part));
    };
    return TweenStep::Number(0, 1, duration, place);
}

void KenoDrawingPopup::AppendBall(const KenoBall &ball, const Ref<Transform> &goal, int32_t numMatches, bool isLast) {
    Transform *const moved = ball.GetTransform();
    const TweenStep show = FlyBetween(moved, ballTweenStart, ballTweenShow, 0.25f);
    const TweenStep rest = FlyBetween(moved, ballTweenShow, goal, 0.35f);
    if (numMatches < 1) {
        tweenSequence.Append(TweenStep::Scale(moved, Vector3::One, 0.25f))
            .Join(show)
            .Append(FlyBetween(moved, ballTweenShow, ballTweenShow, 0.35f))
            .Append(TweenStep::Punch(moved, "scale", Vector3::One, 0.5f, 1))
            .Join(rest);
        return;
    }
    // Wraps an action, so that it does nothing if the player skips the drawing. He then sees only the final state.
    const auto unlessSkipped = [this](const Action &action) -> Action {
        return {this, [this, action] {
                    if (!isSkipping)
                        action();
                }};
    };
    const Delegate<void(float)> fade(this, &KenoDrawingPopup::SetDescriptionAlpha);
    tweenSequence.AppendCallback(unlessSkipped({this, [this, numMatches, isLast] { ShowMatches(numMatches, isLast); }}))
        .AppendCallback(unlessSkipped(Action(&ball, &KenoBall::PlaySparkleVfx)))
        .Append(TweenStep::Scale(moved, Vector3::One * 2.25f, 0.25f))
        .Join(show)
        .Join(TweenStep::Number(0, 1, 0.75f, fade))
        .AppendCallback(unlessSkipped(Action(&ball, &KenoBall::PlayDefaultVfx)))
        .Append(FlyBetween(moved, ballTweenShow, ballTweenShow, 1))
        .Append(TweenStep::Scale(moved, Vector3::One, 0.25f))
        .Append(TweenStep::Number(1, 0, 0.15f, fade))
        .Join(rest);
}

void KenoDrawingPopup::SetNumMatchesText(int32_t numMatches) const {
    const auto texts = Services::Translation();
    descriptionText->SetText(numMatches == 1 ? texts->Translate(MATCHES_MADE_KEY_1)
                                             : texts->Translate(MATCHES_MADE_KEY_X, numMatches));
}

void KenoDrawingPopup::ShowMatches(int32_t numMatches, bool isLast) const {
    const int32_t jackpots = isLast && Keno() ? Keno()->NumJackpots() : 0;
    if (jackpots < 1) {
        SetNumMatchesText(numMatches);
        if (!isLast)
            matchHaptics->Vibrate();
        return;
    }
    const auto texts = Services::Translation();
    descriptionText->SetText(jackpots == 1 ? texts->Translate(JACKPOT_MADE_KEY_1)
                                           : texts->Translate(JACKPOT_MADE_KEY_X, jackpots));
    jackpotHaptics->Vibrate();
}

// --- After the drawing ---

void KenoDrawingPopup::CompleteSequence() {
    tweenSequence = {};
    SetTapToSkipEnabled(false);
    if (!Keno())
        return Close();
    fetchingJackpot = true;
    Keno()->GetJackpotWinners(Delegate(this, &KenoDrawingPopup::GetJackpotWinnersSuccess),
                              Delegate(this, &KenoDrawingPopup::GetJackpotWinnersFail));
}

// Goes on to the jackpot's popup if anybody has won it. The player's own win counts even if `winners` is empty, as when
// the leaderboard can't be read.
void KenoDrawingPopup::GetJackpotWinnersSuccess(const KenoGemModel::JackpotWinners &winners) {
    fetchingJackpot = false;
    if (!Keno())
        return Close();
    if (!winners.empty() || Keno()->GotJackpot())
        ShowJackpotPopup(winners, Keno()->GotJackpot());
    else if (Keno()->HasSubmittedCard())
        ShowEventResultsPopup();
    else
        DisplayContinueButton();
}

void KenoDrawingPopup::ShowJackpotPopup(const KenoGemModel::JackpotWinners &winners, bool wonJackpot) {
    GoOnToJackpot(winners, wonJackpot);
    Close();
}

void KenoDrawingPopup::ShowEventResultsPopup() {
    GoOnTo<KenoEventResultsPopupConfig>();
    Close();
}

void KenoDrawingPopup::DisplayContinueButton() {
    continueButton->SetActive(true);
    descriptionText->SetText(Services::Translation()->Translate(KenoGemModel::NO_CARDS_SUBMITTED_TEXT_KEY));
    SetDescriptionAlpha(1);
}

void KenoBall::Describe(TypeDescription<KenoBall> type) {
    using Self = KenoBall;
    type.Base<Component>()
        .Fields<&Self::ballImage, &Self::numberText, &Self::sparklesVfx, &Self::showVfx, &Self::defaultVfx>()
        .Methods<&Self::PlayShowVfx>();
}
void KenoDrawingPopup::Describe(TypeDescription<KenoDrawingPopup> type) {
    using Self = KenoDrawingPopup;
    type.Base<KenoPopup>()
        .Fields<&Self::kenoBalls, &Self::ballTweenGoals, &Self::ballTweenStart, &Self::ballTweenShow,
                &Self::continueButton, &Self::descriptionText, &Self::tapToSkip, &Self::tapToSkipText,
                &Self::characterAnimator, &Self::spriteRendererFader, &Self::ballColors, &Self::matchHaptics,
                &Self::jackpotHaptics>()
        .Methods<&Self::PlayDrawingTween>();
}
DESCRIBED_TYPE(KenoBall, "Tarrowby.KenoBall")
DESCRIBED_TYPE(KenoDrawingPopup, "Tarrowby.KenoDrawingPopup")

}
