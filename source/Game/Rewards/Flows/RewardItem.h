#pragma once

#include "Game/Rewards/IRewardItem.h"

#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Layout.h"

namespace Tarrowby {

// One reward that can fly: its icon, and its amount on a plate. Only the child `tweener` moves, so the item keeps its
// place in a layout.
class RewardItem : public Norvex::CoreBehaviour, public IRewardItem {
public:
    struct AnchorAndPivot {
        void ApplyTo(RectTransform &rectangle) const;
        static void Describe(TypeDescription<AnchorAndPivot> type);

        Vector2 min{0.5f, 0.5f};
        Vector2 max{0.5f, 0.5f};
        Vector2 pivot{0.5f, 0.5f};
    };
    // How one kind of reward is laid out.
    struct RewardConfig {
        static void Describe(TypeDescription<RewardConfig> type);

        AnchorAndPivot rewardPos;
        AnchorAndPivot counterPos;
        Ref<Sprite> counterSprite;
    };

    // Whether an "x" or a plus stands before the amount, for owners that write the amount themselves.
    bool ShowX = false;
    bool ShowPlus = false;

    std::string Key() const { return rewardData ? rewardData->Key : ""; }
    const std::optional<Norvex::RewardModel> &RewardData() const { return rewardData; }
    Image *GetImage() const { return image.Get(); }
    Image *GetCounterImage() const { return counterBacking.Get(); }
    Label *ValueText() const { return valueText.Get(); }
    Hostside::CanvasGroup *CanvasGroup() const { return canvasGroup.Get(); }
    Hostside::LayoutElement *LayoutElement() const { return layoutElement.Get(); }

    // Sets the reward. Nothing is drawn before UpdateView.
    void Setup(const Norvex::RewardModel &reward) override { rewardData = reward; }
    void Setup(std::nullptr_t) { rewardData.reset(); }
    void SetupAndAutoDetectRewardType(const Norvex::RewardModel &reward);
    void SetAsCoinReward() override { ApplyRewardConfig(coinReward, true); }
    void SetAsTimedReward() override { ApplyRewardConfig(timedReward, false); }
    void SetAsNormalReward() override { ApplyRewardConfig(normalReward, false); }
    void SetCounterAlignment(const AnchorAndPivot &alignment);
    void SetCounterSprite(Sprite *sprite);
    // Draws the reward. An amount below 1 is not shown.
    void UpdateView(bool showValueText, RewardHolderView::RewardTextFormat format) override;
    void Hide();

    void ApplyTransformToTweener(const Transform &target);
    void TweenToRoot(float duration, float delay);
    // Lets the item fly to the target and fade there.
    void TweenToTransform(const Transform &target, float duration, float delay, Action onComplete);
    void KillTweens();
    void ResetTransform();
    void ActivateRewardVFX();
    void ResetRewardVFX();

    static void Describe(TypeDescription<RewardItem> type);

protected:
    void OnCreated() override { ResetRewardVFX(); }

private:
    void ApplyRewardConfig(const RewardConfig &config, bool isCoin);

    Ref<Image> image;
    // A note for designers, unused by the code.
    int32_t quantityAmount = 0;
    Ref<Label> valueText;
    Ref<Image> counterBacking;
    Ref<Hostside::CanvasGroup> canvasGroup;
    Ref<Hostside::LayoutElement> layoutElement;
    Ref<RectTransform> tweener;
    RewardConfig normalReward;
    RewardConfig coinReward;
    RewardConfig timedReward;
    Ref<RewardHolderViewABTester> rewardHolderViewAbTester;

    std::optional<Norvex::RewardModel> rewardData;
    // The number of the latest request for an icon. Icons of earlier requests are ignored.
    uint32_t iconRequest = 0;
};

}
