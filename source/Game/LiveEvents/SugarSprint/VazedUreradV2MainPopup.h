/*
 * Declares the popup that takes a race from its start to the payment of its rewards, and the small
 * component that plays the countdown inside it. The two refer to each other: the popup starts the
 * countdown, and the countdown reports its end back. Many steps of the popup are public because
 * buttons and animations call them, while the private ones decide what follows. What must survive
 * from one call to the next is held in the last few members of the popup.
 */
#pragma once

#include "Game/EventKit/Popups/PopupOfModel.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradPopupConfigs.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"

#include "Engine/Rewards/RewardSetData.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Hostside {
class ParticleSystem;
class ScrollView;
}
namespace Norvex {
class ScrollAlignment;
}

namespace Tarrowby {

class GenericOverlayScreen;
class GenericRewardTooltip;
class PanToMapViewComponent;
class RequestPlayLevelPopupComponent;
class RewardContainerProvider;
class VazedUreradV2MainPopup;
class VazedUreradV2PlayerManager;
class VazedUreradV2SharedAssets;

// The countdown before a race's first start. Its clip calls OnStartAnimationComplete at the end.
class VazedUreradV2StartAnimation final : public Component {
public:
    // Hides the countdown until Play() is called.
    void Setup() const;
    // The popup calls this when the enter animations are over.
    void Play() const;
    // Passes the end of the clip on to the popup, which then opens the players' tooltips.
    void OnStartAnimationComplete() const;

    static void Describe(TypeDescription<VazedUreradV2StartAnimation> type);

private:
    Ref<VazedUreradV2MainPopup> mainPopup;
    Ref<ClipPlayer> startAnimation;
    // The parts that Setup() scales to zero; the clip has to scale them up again.
    std::vector<Ref<Transform>> startAnimationTransforms;
};

// Shows a race of the sugar sprint: its start, and everybody's progress since the last look. At the end, pays the
// rewards, and leads to the next race or repeats a lost one.
class VazedUreradV2MainPopup final : public PopupOfModel<VazedUreradV2QuestModel, VazedUreradV2MainPopupConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;
    // Also refreshes the map after a won race and turns off the idle effects, so every way out
    // should go through here.
    void Close() override;

    // --- Buttons ---

    void OnPlayButton();
    void OnXButton();
    void OnInfoButton();
    // trophyIndex is relative to the current race: 0 is its own trophy, -1 that of the race before, 1 that of the next
    // race.
    void ShowTrophyTooltip(int32_t trophyIndex) const;

    // --- Called at the end of animations ---

    // Minimizes the popup, to show on the map where the finish is.
    void Minimize();
    // Pans the map to the finish, then closes through OnMapPanAnimationComplete().
    void OnMinimizeComplete();
    void OnMapPanAnimationComplete() { Close(); }
    // Gives input back and lets the play button settle the race.
    void OnRaceEndAnimationComplete();
    void PlayWinFullscreenAnimation() const;
    void PlayLossFullscreenAnimation() const;
    void OnFullscreenAnimationComplete() const;
    void OnTryAgainAnimationComplete();
    void OnEnterAnimationComplete() const;
    void OnStartAnimationComplete() const;

    static void Describe(TypeDescription<VazedUreradV2MainPopup> type);

protected:
    void Initialize() override;
    void OnAndroidBackButton() override;

private:
    static constexpr std::string_view playKey = "play";
    static constexpr std::string_view continueKey = "continue";
    static constexpr std::string_view tryAgainKey = "try_again";
    static constexpr std::string_view claimKey = "claim";
    static constexpr std::string_view tryAgainExclamationKey = "all_try_again_exclamation";
    static constexpr std::string_view goodLuckKey = "all_good_luck";
    static constexpr std::string_view descKey = "sugar_sprint_v2_main_desc";
    static constexpr std::string_view descFinalKey = "sugar_sprint_v2_main_desc_final";
    static constexpr std::string_view descInProgressKey = "sugar_sprint_v2_main_desc_in_progress";
    // Used without a number when exactly one level is left; the plural text gets the number of
    // levels.
    static constexpr std::string_view descInProgressSingularKey = "sugar_sprint_v2_main_desc_in_progress_1";
    static constexpr std::string_view descInProgressFinalKey = "sugar_sprint_v2_main_desc_in_progress_final";
    static constexpr std::string_view descInProgressFinalSingularKey = "sugar_sprint_v2_main_desc_in_progress_final_1";
    static constexpr std::string_view descEndKey = "sugar_sprint_v2_main_desc_end";
    static constexpr std::string_view descWinKey = "sugar_sprint_v2_main_desc_win";
    static constexpr std::string_view descWinFinalKey = "sugar_sprint_v2_main_desc_win_final";
    // The three loss texts receive the player's rank as their argument.
    static constexpr std::string_view descLossKey = "sugar_sprint_v2_main_desc_loss";
    static constexpr std::string_view descLossFinalKey = "sugar_sprint_v2_main_desc_loss_final";
    static constexpr std::string_view descLossEndKey = "sugar_sprint_v2_main_desc_loss_end";

    // Trigger names, which must match those in the animators. The "win" and "lose" triggers go to
    // fullscreenAnimationController, the two above them serve as the popup's show trigger, and the
    // first two go to its own Animator.
    static constexpr NameHash minimizeHash = "Minimize";
    static constexpr NameHash fullscreenAnimationCompleteHash = "FullscreenAnimationComplete";
    static constexpr NameHash showWinFullscreenHash = "ShowWinFullscreen";
    static constexpr NameHash showLossFullscreenHash = "ShowLossFullscreen";
    static constexpr NameHash winHash = "win";
    static constexpr NameHash lossHash = "lose";

    using RewardLook = std::shared_ptr<Norvex::RewardSetData>;

    // Takes the model as non-const, because it uses up the start animation and marks the popup as
    // shown.
    void SetupUI(VazedUreradV2QuestModel &race);
    // Reading the mark clears it, so a second call for the same start yields false. Call it once
    // per setup.
    void ArmStartAnimation(VazedUreradV2QuestModel &race) {
        inStartAnimationSequence = race.ConsumeRaceStartAnimation();
    }
    void ChooseShowTrigger(const VazedUreradV2QuestModel &race);
    void SetupPlayButton(const VazedUreradV2QuestModel &race) const;
    void SetupDescription(const VazedUreradV2QuestModel &race) const;
    static std::string DescriptionOf(const VazedUreradV2QuestModel &race);
    void SetupTrophies(const VazedUreradV2QuestModel &race) const;
    void ShowTrophyRow(const VazedUreradV2QuestModel &race) const;
    void ShowQuickWin() const;
    void HideCurrentTrophy() const { currentTrophyImage->SetEnabled(false); }

    void EnableOverlayInputBlocker() const { overlayCanvas->SetBlocksRaycasts(true); }
    void DisableOverlayInputBlocker() const { overlayCanvas->SetBlocksRaycasts(false); }

    void PlayEnterAnimation();
    void EndRace();
    // Runs next when the reward screen is done, or at once if there is nothing to show. It reads
    // claimed, which must be set before.
    void ShowRewards(const RewardLook &look, int32_t rank, void (VazedUreradV2MainPopup::*next)());
    void PostClaimAnimation();
    void PlayTryAgainSequence();
    void ShowEndPopup();
    template <typename TConfig>
    std::shared_ptr<TConfig> PopupOfThisEvent() const;

    Ref<RequestPlayLevelPopupComponent> playLevelPopupComponent;
    Ref<VazedUreradV2SharedAssets> sharedAssets;
    Ref<Label> descriptionText, goalText, playButtonText, raceText, tryAgainBannerText;
    Ref<VazedUreradV2PlayerManager> playerManager;
    Ref<VazedUreradV2StartAnimation> startAnimation;
    Ref<GenericOverlayScreen> infoScreen;
    Ref<CanvasGroup> overlayCanvas;
    Ref<PanToMapViewComponent> panner;
    Ref<Animator> fullscreenAnimationController;
    Ref<CanvasGroup> fullscreenAnimationCanvasGroup;
    Ref<SceneObject> tryAgainContainer;

    // In both lists, the race closest to the current one comes first.
    std::vector<Ref<Image>> previousTrophyImages, upcomingTrophyImages;
    // Matches previousTrophyImages index by index.
    std::vector<Ref<SceneObject>> previousTrophyCheckmarks;
    Ref<Image> currentTrophyImage;
    Ref<Hostside::ParticleSystem> currentTrophyPfx;
    Ref<Transform> trophyContainer;
    // Only its width is used, as the distance between two neighbouring trophies.
    Ref<RectTransform> referenceTrophy;
    Ref<SceneObject> winTrophyContainer, winTrophyEndContainer;
    Ref<Image> winTrophyImage, winTrophyEndImage;
    Ref<GenericRewardTooltip> trophyTooltip;
    Ref<Hostside::ScrollView> trophyScrollContainer;
    Ref<Norvex::ScrollAlignment> trophyScrollAligner;

    Ref<Image> raceBackingImage, backgroundImage;
    std::vector<Color> backgroundColors;
    // Looks of the reward screen for ranks 1, 2, 3 and the rest. Each may be null, and they are
    // copied before use.
    RewardLook firstRewardSetData, secondRewardSetData, thirdRewardSetData, fourthPlusRewardSetData;
    Ref<RewardContainerProvider> rewardContainerProvider;

    // Written only by ArmStartAnimation(). It stays true after the countdown, until the next
    // setup, and so also affects the button's label and the back button.
    bool inStartAnimationSequence = false;
    // Whether the play button may settle the race: its end has been shown, now or on an earlier
    // visit.
    bool raceEndAnimationComplete = false;
    // The reward from the last EndRace(), null if there was none. It must outlive the reward flow,
    // which gets a raw pointer.
    std::shared_ptr<Norvex::IRewardSource> claimed;
    // The running pan of the map after the popup was minimized.
    Routine mapPan;
};

}
