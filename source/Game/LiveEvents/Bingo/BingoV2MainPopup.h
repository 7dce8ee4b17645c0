#pragma once

#include "Game/LiveEvents/Bingo/BingoV2Board.h"
#include "Game/LiveEvents/Bingo/BingoV2PopupParts.h"
#include "Game/LiveEvents/Bingo/BingoV2Popups.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/UI/Guides/SimpleReparentingTutorialScrim.h"

#include "Engine/Sound/SoundService.h"
#include "Hostside/Canvas/Canvas.h"

namespace Tarrowby {

class MultiRowLayoutManager;
class SimpleTooltip;
class SmallGameStandingView;

// The popup in which Truffle Bingo is played. Its button draws balls, which fly to their spaces on the card, or to a
// spoon if they miss. A full spoon lets the player mark a space. The event has the results before the first ball drops,
// so the popup may be closed at any time.
class BingoV2MainPopup final : public BingoV2Popup<BingoV2MainPopupConfig> {
public:
    static constexpr std::string_view TWEEN_ID = BINGO_V2_TWEEN_ID;
    static constexpr int32_t MAX_BINGO_BALLS = 10;
    // In seconds: the delay from ball to ball, the wait before hits fly to the card, and that before misses fly to the
    // wild meter.
    static constexpr float TWEEN_STAGGER = 0.02f, BASE_BALL_DELAY = 0.5f, BEFORE_WILD_DELAY = 0.25f;

    void OnShowComplete() override;
    void OnHideComplete() override;
    // After the event's end the popup first asks the servers to pay, and closes when they have answered.
    void Close() override;

    void OnSpinButton();
    void OnInfoButton() const;
    void SelectWildSpace(int32_t row, int32_t col);

    static void Describe(TypeDescription<BingoV2MainPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;

private:
    using Step = void (BingoV2MainPopup::*)();
    struct Tip {
        Ref<SimpleTooltip> tooltip;
        Ref<Label> text;
        static void Describe(TypeDescription<Tip> type);
    };

    bool IsHiddenOrClosing() const { return !IsShowing() || Hiding() || !GemModel(); }
    // Returns a callback that runs the step, unless the popup has closed by then.
    Action Next(Step step);

    // --- Display ---
    void RefreshUI();
    void RefreshSpinCounter() const;
    Vector3 BackgroundBallPosition() const;
    void MoveBackgroundBalls() const;
    Routine CountScoreUp();

    // --- Drawing balls, step by step ---
    void Spin();
    void DropBalls();
    void OnAllBallsDisplayed();
    Routine FlyWhenTreatsAreGiven(std::shared_ptr<int32_t> treats);
    void TweenBallsToBoard();
    void OnBallAtSpace(size_t index, bool isLast);
    void TweenBallsToWildMeter();
    void ProcessSpinResults(bool playWildMeterAnimation);
    void OnBingoCelebrationComplete();
    void OnSpinSequenceComplete();

    // --- Marking a space of one's choice ---
    void ShowWildSpaceSelector(bool playStarAnimation);
    void OnStarLanded();
    void EnableWildSpaceSelection();
    void ShowWildCharges() const;
    void StopDaubAudio();

    // --- Completion and rewards ---
    void CompleteStayingOpen();
    bool TryShowRewards();
    void ShowErrorMessage();

    // --- Tooltips ---
    template <typename... Arguments>
    void ShowTip(const Tip &tip, std::string_view key, const Arguments &...arguments) const;
    void ShowWildMeterTooltip();
    void ShowScoreTooltip();
    void ShowBoardTooltip();
    void ShowSpinMeterTooltip();

    // --- The guide for beginners ---
    void ShowFTUESpinButton();
    void EndFTUESpinButton();
    void ShowFTUETokens();
    void ShowFTUEScore();
    void EndFTUE();

    Ref<SmallGameStandingView> standing;
    Ref<Label> spinsText;
    std::vector<Ref<Label>> spinButtonMultiplierTexts;
    Ref<BingoV2SpinButtonStateController> spinButtonStateController;
    // The picture of the spin button, which differs if the player has no spins.
    Ref<Image> spinButtonImage;
    Ref<Sprite> spinButtonSprite, noSpinsButtonSprite;
    Ref<Label> scoreText;
    Ref<BingoV2BingoBoard> boardUI;
    Ref<BingoV2ScoreMeter> scoreUI;
    std::vector<Ref<BingoV2Ball>> bingoBalls;
    Ref<MultiRowLayoutManager> bingoBallTweenTargetLayout;
    Ref<Transform> bingoBallTweenYOrigin;
    std::vector<BingoV2Ball::Skin> bingoBallSkins;
    Ref<ClipPlayer> noSpinsLeftAnimation;
    Ref<AnimationClip> noSpinsLeftAnimationClip;
    // Hides the balls outside their tray while they drop.
    Ref<RectMask> ballMask;
    Ref<BingoV2BingoCelebrationUI> celebrationUI;
    Ref<Button> infoButton;

    // The pile of the remaining balls. It sinks as their number falls.
    Ref<ClipPlayer> backgroundAnim;
    Ref<Transform> backgroundBallContainer;
    float maxBackgoundBallYPos = -58;
    float minBackgoundBallYPos = -476;

    Ref<BingoV2WildMeter> wildMeter;
    Ref<ClipPlayer> wildSpaceSelectionAnimation;
    Ref<AnimationClip> showWildSpaceSelectorAnim, hideWildSpaceSelectorAnim;
    Ref<CanvasGroup> wildMeterSelectorCanvas;
    Ref<Transform> wildStarTweenObject;
    Ref<Label> wildSelectorText;
    Ref<SceneObject> wildStarTrail;
    Ref<ParticleSystem> wildStarImpactPfx;

    // A copy of the event's source of the final prize. The event itself may be gone when the prize is shown.
    BingoV2GemModel::BingoV2RewardSource prizeSource{"BoardComplete"};

    Tip wildMeterTooltip, scoreTooltip, boardTooltip, spinMeterTooltip, lastChanceTooltip;
    Ref<Button> spinMeterTooltipButton;

    Ref<Norvex::SoundDefinition> freeDaubAmbientSfx, wildMeterFillSFX;

    Ref<SimpleReparentingTutorialScrim> ftueScrim;
    Ref<Transform> scoreMeterFtueObj, spinButtonFtueObj, tokenCounterFtueObj;
    Ref<SceneObject> spinButtonFtueMessage, tokenCounterShine;

    Ref<Norvex::VibrationDefinition> spinHapticsDefinition, wildStarImpactHapticsDefinition,
        selectWildSpaceVibrationDefinition;

    std::shared_ptr<Norvex::RewardSetData> rewardSetData, blackoutRewardSetData;
    Ref<RewardContainerProvider> containerProvider;

    // The results being shown: of the last press of the spin button, or of the spaces that the player marks with the
    // wild meter.
    std::vector<BingoV2GemModel::SpinResult> lastSpinResults;
    // inFTUE is true while the guide explains the first draw, isGuiding while it shows the tooltips after that.
    bool inFTUE = false;
    bool isGuiding = false;
    Norvex::SoundService::Wrapper freeDaubSfxWrapper;
    bool errorPopupShown = false;
};

}
