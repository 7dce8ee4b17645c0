#pragma once

#include "Game/Retention/IIncentivizedUpdateService.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Rewards/RewardSource.h"
#include "Engine/UI/Screens/PopupWatch.h"
#include "Hostside/Text/Label.h"

// The request to update the app, and the thanks for it.
namespace Tarrowby {

using IncentivizedUpdatePopupConfig = PlainPopupConfig<CanvasViewType::INCENTIVIZED_UPDATE>;

class IncentivizedUpdateService final : public Target, public IIncentivizedUpdateService, public Norvex::IRewardSource {
public:
    static void Describe(TypeDescription<IncentivizedUpdateService> type);

    std::optional<std::string> Id() const override { return "IncentivizedUpdate"; }
    std::optional<std::string> DisplayName() const override { return std::nullopt; }
    std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    std::optional<StoreVersion> Version() const override;
    bool IsRequired() const override;
    bool IsOptional() const override;
    bool IsUpdated() const override;
    std::string UpdateUrl() const override;
    Norvex::RewardModels Rewards() const override;
    void GrantRewards() override;

    void ShowPopup() override;
    bool IsShowing() const override { return isShowing; }

private:
    Norvex::PopupWatch watch;
    bool isShowing = false;
    // Whether the rewards were granted in this run, so that the popup still has to show them.
    bool isGranted = false;
};

// A required update can't be skipped: the popup then has no way out.
class IncentivizedUpdatePopup final : public BasePopup<IncentivizedUpdatePopupConfig> {
public:
    enum class Mode : int32_t { Update, Reward };

    // Called by the main button.
    void OnClick();
    void UpdateGame();
    void ClaimRewards();

    static void Describe(TypeDescription<IncentivizedUpdatePopup> type);

protected:
    bool Setup() override;
    void OnCanvasViewShowComplete(Norvex::CanvasViewShowComplete &event) override;
    void OnAndroidBackButton() override;

    void DispatchPopupDisplayedEvent() override;
    void OnButtonClickedForTracking(Button &button) override;
    void DispatchAndroidBackButtonEvent() override;

private:
    void Track(Norvex::TrackedPopupEvent &event) const;

    Ref<Label> title;
    Ref<Label> description;
    Ref<Label> update;
    Ref<SceneObject> closeButton;
    Mode mode = Mode::Update;
};

}
