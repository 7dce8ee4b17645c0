#pragma once

#include "Game/LiveEvents/DadavUvori/DadavUvoriQuestModel.h"
#include "Game/LiveEvents/DadavUvori/DadavUvoriSharedAssets.h"
#include "Game/Profile/PlayerIconComponent.h"
#include "Game/Themes/ThemedImage.h"

#include "Engine/UI/Motion/MotionController.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/LayoutGroup.h"
#include "Hostside/Text/Label.h"

// The track of the doughnut race: doughnuts roll up their lanes, and a cup of coffee waits at the end of the leader's.
namespace Tarrowby {

class DadavUvoriPopup;

// One lane. Its doughnut begins where the player has seen it last, and rolls on from there.
class DadavUvoriPlayerProgression final : public Component {
public:
    PlayerIconComponent &Icon() const { return *PlayerIcon; }
    Sprite *AvatarSprite() const { return avatarImage ? avatarImage->Sprite() : nullptr; }
    void SetAvatarSprite(Sprite *sprite) const;
    // Shows the lane's doughnut, or hides it after its win, since the coffee cup then shows it.
    void SetPreWinState(bool isPreWin) const { avatarCanvasGroup->SetAlpha(isPreWin ? 1 : 0); }
    void BindThemeData(const DadavUvoriQuestModel &model, const DadavUvoriThemeData &themeData, bool isPlayer);

    void SetScore(int32_t previousScore, int32_t score, int32_t maxScore);
    void SetScoreImmediate(int32_t score, int32_t maxScore) const;
    void PlayTween();
    // Shows the new score. Called by content when the lane's doughnut has stopped rolling.
    void UpdateScoreText() const { scoreText->SetText(ToText(targetScore)); }
    void AddTweenEndCallback(const Action &callback);

    static void Describe(TypeDescription<DadavUvoriPlayerProgression> type);

private:
    void SetTargetYPosition(Transform &target, int32_t score, int32_t maxScore) const;
    void OnTweenEnd() { TweenEnded.Raise(); }

    Ref<Label> scoreText;
    Ref<PlayerIconComponent> PlayerIcon;
    Ref<Image> avatarImage;
    Ref<DadavUvoriSharedAssets> dadavUvoriSharedAssets;
    // A doughnut's positions without any win, and at the goal.
    Ref<Transform> minPosition, maxPosition;
    Ref<Norvex::MotionController> tweener;
    Ref<Transform> tweenDestination;
    Ref<CanvasGroup> avatarCanvasGroup;
    ThemedImage avatarThemedImage;

    Signal<DadavUvoriPlayerProgression> TweenEnded;
    bool hearsTweenEnd = false;
    bool TweenReady = false;
    int32_t targetScore = 0;
};

// The winner's doughnut drops into this cup, and out comes the chest, which the player can claim if it is his.
class DadavUvoriCoffeeCup final : public Component {
public:
    enum class State : int32_t { NoWinner, PlayerWon, CompetitorWon };

    Signal<DadavUvoriCoffeeCup> OnClaim;

    void Setup(const DadavUvoriQuestModel &model, const Transform &startingPos,
               const DadavUvoriPlayerProgression *winner, bool isWinnerPlayer, bool alreadyWon);
    void BindThemeData(const DadavUvoriQuestModel &model, const DadavUvoriThemeData &themeData);
    // direction is 0 for a move to the right, and 1 for one to the left.
    void PlayLaneChangeTween(Transform &destination, int32_t direction);
    // Called when the cup has moved. Lets the winner's doughnut drop, if there is one.
    void OnCoffeeCupMoveComplete() const;
    bool HasWinner() const { return state != State::NoWinner; }
    void SetGiftBoxOpenState(bool open) const;
    void PlayCoffeeCupAnimation(const Ref<AnimationClip> &clip) const;
    void OnClaimButton() { OnClaim.Raise(); }

    static void Describe(TypeDescription<DadavUvoriCoffeeCup> type);

private:
    Ref<Norvex::MotionController> coffeeCupTweener;
    Ref<ClipPlayer> coffeeCupAnimation;
    Ref<AnimationClip> coffeeCupIdleAnim, coffeeCupLoseAnim, coffeeCupWinAnim, coffeeCupShowGiftAnim,
        coffeeCupShowGiftAnimNoClaim, coffeeCupShowGiftAnimOpened;
    Ref<Image> coffeeCupDonut, coffeeCupFrontImage, coffeeCupBackImage;
    Ref<Sprite> defaultCoffeeCupFrontSprite, defaultCoffeeCupBackSprite;
    Ref<Sprite> donutDuelCoffeeCupFrontSprite, donutDuelCoffeeCupBackSprite;
    Ref<Image> giftBoxClosed, giftBoxOpen;
    Ref<CanvasGroup> claimButtonCanvasGroup;
    Ref<DadavUvoriSharedAssets> dadavUvoriSharedAssets;
    ThemedImage coffeeCupFrontThemedImage, coffeeCupBackThemedImage, donutThemedImage;

    State state = State::NoWinner;
};

// The whole track. The player has the first lane, and his rivals the others.
class DadavUvoriPlayerManager final : public Component {
public:
    void Setup(DadavUvoriQuestModel *model, DadavUvoriPopup &popup);
    void BindThemeData(const DadavUvoriQuestModel &model, const DadavUvoriThemeData &themeData) const;
    // Rolls the doughnuts of all who have got further.
    void PlayProgressAnimations() const;
    Transform &LaneEnd(int32_t laneIndex) const;
    // Called by clips when the winner's doughnut has left his lane.
    void OnMatchWon() const;

    static void Describe(TypeDescription<DadavUvoriPlayerManager> type);

protected:
    void OnStart() override;

private:
    struct Leader {
        int32_t lane = 0;
        int32_t previous = 0;
        int32_t score = 0;
    };
    Leader SetupLanes();
    void SetupBotLane(size_t lane, Leader &leader) const;
    void TryPlayCoffeeCupTween();

    Ref<DadavUvoriSharedAssets> dadavUvoriSharedAssets;
    Ref<LayoutGroup> playerLayoutGroup;
    std::vector<Ref<DadavUvoriPlayerProgression>> players;
    std::vector<Ref<SceneObject>> laneDividers;
    Ref<LayoutGroup> laneEndLayoutGroup;
    std::vector<Ref<Transform>> laneEndLocations;
    Ref<DadavUvoriCoffeeCup> coffeeCup;
    // The doughnut of a rival if DonutDuelEnabled is set.
    Ref<Sprite> plainDonutSprite;

    int32_t targetCoffeeCupLane = 0;
    bool coffeeCupTweenHandled = false;
    Ref<DadavUvoriPlayerProgression> winner;
    Ref<DadavUvoriQuestModel> dadavUvoriModel;
};

}
