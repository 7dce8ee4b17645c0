#pragma once

#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"
#include "Game/Rewards/RewardContainers.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Hostside {
class ClipPlayer;
}

namespace Tarrowby {

class PlayerIconComponent;

// What to show in one presentation of the ranking.
struct BattleLeaderboardGemPresentationContext {
    Ref<IBattleLeaderboardGemModel> Model;
    BattleLeaderboardGemPresentationState State = BattleLeaderboardGemPresentationState::Unknown;
    // The record whose rank and score are shown, if any.
    std::optional<BattleLeaderboardGemCustomRewardRecord> PresentationCustomRewardRecord;
    // Whether State and the record were chosen in the debug tools.
    bool IsDebugMode = false;

    // For the log.
    std::string ToString() const;
};

// Tells the player the result of a step or of the whole event, and gives him his prize. There is one clip for each kind
// of result.
class BattleLeaderboardGemRewardOverlay final : public Component {
public:
    using PresentationContext = BattleLeaderboardGemPresentationContext;

    void Initialize(IBattleLeaderboardGemModel &model);
    void Cleanup();
    // Calls onComplete when the overlay has been hidden.
    void ShowOverlay(PresentationContext newContext, Action onComplete);
    void HideOverlay();

    static void Describe(TypeDescription<BattleLeaderboardGemRewardOverlay> type);

protected:
    void OnCreated() override;

private:
    using ButtonHandler = void (BattleLeaderboardGemRewardOverlay::*)();

    // The rank to show, counted from 1.
    int32_t ShownOrdinal() const;
    const BattleLeaderboardGemCustomRewardRecord *Record() const;
    void Play(std::string_view clip) const;

    void ShowStep(std::string_view clip, std::string_view descriptionKey, bool isClaimable, ButtonHandler handler);
    void ShowFinal(std::string_view clip, std::string_view titleKey, std::string_view buttonKey, ButtonHandler handler);
    void ShowOwnVictory() const;
    void SetupFinalCompetitorIconComponent() const;

    void OnStepButtonClicked() { (this->*stepButtonHandler)(); }
    void OnFinalButtonClicked() { (this->*finalButtonHandler)(); }
    void OnEliminatedClaimButtonClicked();
    void OnEliminatedContinueButtonClicked();
    void OnSurvivalClaimButtonClicked();
    void OnSurvivalContinueButtonClicked();
    void OnFinalRankFirstPlaceButtonClicked();
    void OnFinalRankContinueButtonClicked();
    void OnClaimRewardsButtonClicked();

    void MarkStepAcknowledged(void (IBattleLeaderboardGemElimination::*mark)()) const;
    void TryAcknowledgeFinalPresentation() const;
    void Claim(int32_t ordinal);

    Ref<SceneObject> root;

    Ref<SceneObject> eliminationStepOverlayParent;
    Ref<Label> eliminationStepUpperLabel, eliminationStepRankTemp, eliminationStepLowerLabel;
    Ref<PlayerIconComponent> eliminationStepPlayerIconComponent;
    Ref<Image> eliminationStepGiftboxImage;
    Ref<Button> eliminationStepButton;
    Ref<Label> eliminationStepButtonLabel;

    Ref<SceneObject> finalRankOverlayParent;
    Ref<Label> finalRankTopLabel, finalRankYouPlacedLabel, finalRankRankLabel, finalRankLowerLabel;
    // The player's own icon is in the middle, the winner's on the panel.
    Ref<PlayerIconComponent> finalRankCenterPlayerIconComponent, finalRankPanelPlayerIconComponent;
    Ref<Label> finalRankFirstPlaceScoreLabel;
    Ref<Image> finalRankGiftboxImage;
    Ref<Button> finalRankButton;
    Ref<Label> finalRankButtonLabel;

    Ref<ClipPlayer> rewardAnim;
    std::shared_ptr<Norvex::RewardSetData> rewardSetData = std::make_shared<Norvex::RewardSetData>();
    Ref<RewardContainerProvider> rewardContainerProvider;

    Ref<IBattleLeaderboardGemModel> battleLeaderboardGemModel;
    PresentationContext context;
    Action onShowComplete;
    ButtonHandler stepButtonHandler = &BattleLeaderboardGemRewardOverlay::HideOverlay;
    ButtonHandler finalButtonHandler = &BattleLeaderboardGemRewardOverlay::HideOverlay;
};

}
