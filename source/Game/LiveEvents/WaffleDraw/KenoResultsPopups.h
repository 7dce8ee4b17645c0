#pragma once

#include "Game/LiveEvents/WaffleDraw/KenoCard.h"
#include "Game/LiveEvents/WaffleDraw/KenoPopups.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/UI/Lists/ListView.h"

#include "Hostside/Canvas/Selectable.h"

namespace Tarrowby {

class GenericRewardTooltip;
class PooledRewardTooltip;
class SimpleTooltip;

// A waffle in the list of results.
class KenoCardResultsScrollObjectData final : public ScrollObjectData {
public:
    using ScrollObjectData::ScrollObjectData;

    Ref<KenoGemModel> KenoModel;
    KenoGemModel::ScoredCard ScoredCard;
    Delegate<void(const KenoGemModel::ScoredCard &card, RectTransform *chest)> OnCardChestTapped;
};

class KenoCardResultsScrollObject final : public ScrollObjectV2 {
public:
    void SetupWithData(const ListItem &item, int itemIndex, bool asDummy) override;
    // Opens the popup that shows this waffle.
    void OnClick() const;
    void OnChestTap() const;

    static void Describe(TypeDescription<KenoCardResultsScrollObject> type);

private:
    const KenoCardResultsScrollObjectData *Result() const {
        return dynamic_cast<const KenoCardResultsScrollObjectData *>(Data().get());
    }
    void EnableChest(bool value) const;
    void ShowRewards(const KenoCardResultsScrollObjectData &result) const;

    Ref<Label> cardNumberText, matchNumberText;
    Ref<RewardHolderView> singleRewardIcon;
    // Shown for several rewards.
    Ref<Image> chestImage;
    Ref<Button> chestButton;
    Ref<RewardContainerProvider> rewardContainerProvider;
};

// Shows the results of all cards that were handed in, the best first. One button claims all their rewards.
class KenoEventResultsPopup final : public KenoPopup<KenoEventResultsPopupConfig> {
public:
    static constexpr std::string_view CLAIM_ALL_KEY = "all_claim_all";
    static constexpr std::string_view CONTINUE_KEY = "continue";

    void OnShowComplete() override;
    void OnHideComplete() override;
    void OnClaimButton();
    void ShowBonusRewardTooltip() const;
    std::string GetPopupCd(std::string_view) const override { return "VoridIzevur_Ui_EventResultsPopup"; }
    // Whether c1 comes before c2.
    static bool ScoredCardComparer(const KenoGemModel::ScoredCard &c1, const KenoGemModel::ScoredCard &c2);

    static void Describe(TypeDescription<KenoEventResultsPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;

private:
    void SetInteractive(bool value) const;
    void ShowCards(const std::vector<KenoGemModel::ScoredCard> &cards);
    void ScrollToIndex(int32_t index);
    void CleanupScrollRoutine() { scrollingRoutine.Stop(); }
    void ShowRewardPreviewTooltip(const KenoGemModel::ScoredCard &scoredCard, RectTransform *position);
    void OnEventCompleteAttemptComplete(bool success);
    bool TryShowRewardsPopup();
    static void ShowErrorMessagePopup(const Action &onComplete);

    Ref<PooledRewardTooltip> bonusRewardTooltip;
    Ref<SceneObject> bonusRewardChest;
    Ref<Image> bonusRewardChestImage;
    Ref<KenoBonusRewardChestProvider> chestSpriteProvider;
    std::shared_ptr<Norvex::RewardSetData> rewardSetData;
    Ref<Label> claimButtonText;
    // A guide that tells that waffles can be tapped.
    Ref<SimpleTooltip> tapCardTooltip;
    Ref<GenericRewardTooltip> rewardPreviewTooltip;
    std::vector<ScrollObjectTypeTemplate> scrollObjectTypeTemplates;
    Ref<ScrollViewControllerV2> scrollViewControllerV2;
    Ref<PooledSingleAxisLayoutContainerV2> containerV2;

    PooledSingleAxisLayoutContainerV2::TemplateMapping containerTemplateDict;
    std::vector<ListItem> scrollObjectDataList;
    // The sources of the rewards that are being claimed. They are kept here, since the event may be gone when the
    // rewards arrive.
    KenoGemModel::KenoRewardSources rewardSources;
    Routine scrollingRoutine;
};

// Shows one card, and how many of its numbers were drawn.
class KenoCardResultsPopup final : public KenoPopup<KenoCardResultsPopupConfig> {
public:
    static constexpr std::string_view MATCH_RESULTS_X_KEY = "voridizevur_matchResults_x";
    static constexpr std::string_view MATCH_RESULTS_1_KEY = "voridizevur_matchResults_1";
    static constexpr std::string_view MATCH_RESULTS_JACKPOT_KEY = "voridizevur_matchResults_jackpot";

    std::string GetPopupCd(std::string_view) const override { return "VoridIzevur_Ui_CardResultsPopup"; }

    static void Describe(TypeDescription<KenoCardResultsPopup> type);

protected:
    bool Setup() override { return Config().ScoredCard && KenoPopup::Setup(); }
    void Initialize() override;

private:
    Ref<KenoCard> card;
    Ref<Label> matchNumberText;
};

}
