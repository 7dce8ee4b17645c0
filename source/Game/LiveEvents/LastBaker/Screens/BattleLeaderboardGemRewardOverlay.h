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

// What one showing of the ranking is about.
struct BattleLeaderboardGemPresentationContext {
    Ref<IBattleLeaderboardGemModel> Model;
    BattleLeaderboardGemPresentationState State = BattleLeaderboardGemPresentationState::Unknown;
    // Whose rank and score are shown, or none.
    std::optional<BattleLeaderboardGemCustomRewardRecord> PresentationCustomRewardRecord;
    // Developers have asked for it.
    bool IsDebugMode = false;

    // For the log.
    std::string ToString() const;
};

// Tells the player how a step or the whole event has ended for him, and gives him his prize. Its clips show what
// belongs to each outcome.
class BattleLeaderboardGemRewardOverlay final : public Component {
public:
    using PresentationContext = BattleLeaderboardGemPresentationContext;

    void Initialize(IBattleLeaderboardGemModel &model);
    void Cleanup();
    // Calls back when it has been hidden.
    void ShowOverlay(PresentationContext newContext, Action onComplete);
    void HideOverlay();

    static void Describe(TypeDescription<BattleLeaderboardGemRewardOverlay> type);

protected:
    void OnCreated() override;

private:
    using ButtonHandler = void (BattleLeaderboardGemRewardOverlay::*)();

    // From 1.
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
    // In the middle is the player, on the panel the winner.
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
